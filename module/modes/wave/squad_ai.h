// A squad of soldiers: an object that nobody sees. It leads them along their path and tells them whom to attack.
#pragma once

#include "engine/object.h"
#include "modes/wave/squad_command.h"
#include "shell/utils.h"

#include <optional>
#include <vector>

class WaveSquadAI : public BaseClass, public WaveSquadCommand {
public:
    WaveSquadAI();
    ~WaveSquadAI() override;

    void OnCommand(int command, MessageReader message) override;

    /// Of the soldier with that number: an offset from the squad, or where he stands in an attack. Zero for none.
    LTVector GetFormationSlot(int member) const;
    std::optional<LTVector> GetPathPointPosition() const;  ///< where the squad goes; nothing at the end of its path

    int m_nSquadNumber = 0;
    HOBJECT m_hTarget;
    int m_nTargetType = kTargetOther;  ///< a TargetKind; kTargetOther for none
    LTVector m_vHeading;               ///< from the last point of its path to the next one
    std::vector<LTVector> m_vecFormationSlots;
};
