// Ghosts against people, who only see them when they are near. Whoever is killed may come back on the other side.
#include "host/mode_play.h"
#include "protocol/roles.h"

#include <array>

namespace host {

namespace {

class ChangingGhosts : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number != MSG_SC_FURYGHOST_INDEX) return;
        const auto news = Read<GAMEPROTO_SC_FURYGHOST_INDEX>(message);
        if (news.m_nPlayer < kMaxPlayers) m_bGhost[news.m_nPlayer] = news.m_bFuryGhost;
    }
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) override {
        constexpr float kVisible = 400;
        return IsGhost(player) != IsGhost(other) && (IsGhost(player) || IsNear(player, other.Feet(), kVisible));
    }
    int GetEagerness(const MadeUpPlayer& player) override { return IsGhost(player) ? 100 : 50; }

private:
    bool IsGhost(const MadeUpPlayer& player) const {
        return m_Ground.gameType == kGameTypeGhostInjection ? m_bGhost[player.Slot()] : player.Who().team == 0;
    }

    std::array<bool, kMaxPlayers> m_bGhost{};
};

const ModeFor<ChangingGhosts> kChangingGhosts({kGameTypeGhostElimination, kGameTypeGhostInjection});

}  // namespace

}  // namespace host
