// The supply boxes of the AI maps. One object; only some maps have it.
#pragma once

#include "engine/object.h"

#include <cstdint>

class CPlayerObj;
struct GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX;

class AIDropBoxHandler : public BaseClass {
public:
    AIDropBoxHandler();
    ~AIDropBoxHandler() override;

    /// The box's kind, 0 when the player can't have it.
    virtual std::uint32_t OnBoxPickedUp(std::uint32_t boxId, std::uint8_t player, bool removeOnly);
    virtual void ApplySpecialBox(CPlayerObj* player, const GAMEPROTO_CS_TOUCH_DISTRIBUTIONBOX& touch);  ///< of kind 10
    LTVector GetBoxSpotPosition(std::uint32_t boxId) const;  ///< the zero vector for an unknown box
};

AIDropBoxHandler* GetDropBoxHandler();  ///< null where the map has none

void SendBoxTouchRefused(std::uint8_t player);  ///< for all kinds of supply boxes
