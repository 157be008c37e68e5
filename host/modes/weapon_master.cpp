// Everybody hunts for the next level.
#include "protocol/weapon_master.h"
#include "host/mode_play.h"

#include <array>
#include <string>
#include <utility>
#include <vector>

namespace host {

namespace {

// Collects news in HearEverybody and hands it out in Act, which only empties the list and returns
// false. m_Levels keeps the level last heard of each player, so that a rise can be told from a
// repeated score.
class WeaponMaster : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_WEAPONMASTER_PLAYER_SCOREDATA) {
            for (const auto& row : Read<GAMEPROTO_SC_WEAPONMASTER_PLAYER_SCOREDATA>(message).m_Rows) {
                // The number comes from a message and is used as an index below, so a row outside
                // the array is skipped.
                if (row.m_nPlayer < 0 || row.m_nPlayer >= kMaxPlayers) continue;
                int& level = m_Levels[static_cast<std::size_t>(row.m_nPlayer)];
                // The first level is no news: a stored 0 followed by 1 is silent, 0 followed by 2
                // is told. A fall from 3 to 2 is silent too but is stored, so climbing back to 3
                // is told again.
                if (row.m_nLevel > std::max(level, 1))
                    m_News.push_back(m_Ground.NameOf(row.m_nPlayer) + " is at level " + std::to_string(row.m_nLevel) +
                                     ".");
                level = row.m_nLevel;
            }
        } else if (number == MSG_SC_WEAPONMASTER_WINTEAM_INFO) {
            const auto end = Read<GAMEPROTO_SC_WEAPONMASTER_WINTEAM_INFO>(message);
            m_News.push_back(m_Ground.NameOf(end.m_nWinner) +
                             (end.m_bByKill ? " is the weapon master." : " has come furthest."));
        }
    }

    bool Act(MadeUpPlayer&) override {
        for (const std::string& news : std::exchange(m_News, {})) m_Ground.tell(news);
        return false;
    }

    int GetEagerness(const MadeUpPlayer&) override { return 100; }

private:
    std::array<int, kMaxPlayers> m_Levels{};
    std::vector<std::string> m_News;  ///< told after the kill that has brought it, of which the server speaks later
};

const ModeFor<WeaponMaster> kWeaponMaster({kGameTypeWeaponMaster});

}  // namespace

}  // namespace host
