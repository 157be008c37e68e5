// Items that lie at fixed spots of a level and give a timed effect to the player who takes them.
#pragma once

#include "engine/types.h"

#include <cstdint>

struct InGameItemSpot;

class CInGameItem {
public:
    void Spawn(int kind, std::uint8_t index, const LTVector& position, HCLIENT client);  ///< null client: all
    void PlaceAtSpot(std::uint8_t index, InGameItemSpot& spot, HCLIENT client);
    void OnPickUp(std::uint8_t slot);

    bool m_bActive = false;
    std::uint32_t m_nTime = 0;  ///< milliseconds, when it was placed or taken
    int m_nKind = 0;            ///< 0 to 7; 0 helps the weaker players more
    std::uint8_t m_nIndex = 0xFF;
    LTVector m_vPosition;
};

/// At the level's next spot, up to 21. No match has items: a mode that wants some calls this.
void AddInGameItem();
CInGameItem* GetInGameItem(int index);  ///< null for a bad index
void SendInGameItems(HCLIENT client);
void ClearInGameItems();
