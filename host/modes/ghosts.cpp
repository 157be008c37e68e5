// Ghosts against people. Whoever is killed comes back on the other side.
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
        return m_bGhost[player.Slot()] != m_bGhost[other.Slot()];
    }

private:
    std::array<bool, kMaxPlayers> m_bGhost{};
};

const ModeFor<ChangingGhosts> kChangingGhosts({kGameTypeGhostInjection});

}  // namespace

}  // namespace host
