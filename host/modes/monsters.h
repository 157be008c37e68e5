// All players fight monsters together. Modes in which they do more derive from this.
#pragma once

#include "host/mode_play.h"
#include "protocol/monster_notices.h"
#include "protocol/skills.h"

#include <cstdint>
#include <optional>
#include <vector>

namespace host {

class Monsters : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override;
    /// Who comes late hears of each monster alone. Each client also says what it sees of the bosses' skills.
    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override;
    bool Act(MadeUpPlayer& player) override;
    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override;

protected:
    std::optional<LTVector> FindMonsterNear(const LTVector& place) const;  ///< the nearest one

private:
    /// Only clients know when it has swept through the level.
    struct Laser {
        std::uint8_t slot;  ///< who watches it
        double end;
        GAMEPROTO_SC_ENDSKILL_REQ report;
    };

    void WatchLaser(const MadeUpPlayer& player, const GAMEPROTO_SC_USED_SKILL& skill);

    std::vector<Laser> m_Lasers;
};

}  // namespace host
