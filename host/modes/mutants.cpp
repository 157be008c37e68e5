// Some people become mutants, who infect the others with their claws.
#include "host/mode_play.h"
#include "protocol/roles.h"
#include "protocol/round.h"

namespace host {

namespace {

constexpr int kHeroForms[] = {17, 20};

class Mutants : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_ROUNDSTART) m_Mutant = {};
        if (number != MSG_SC_NANOGHOST_INDEX) return;
        const auto news = Read<GAMEPROTO_SC_NANOGHOST_INDEX>(message);
        if (news.m_nPlayer >= kMaxPlayers || std::ranges::find(kHeroForms, news.m_nNanoId) != std::end(kHeroForms))
            return;
        m_Mutant[news.m_nPlayer] = true;
        m_Ground.tell(m_Ground.NameOf(news.m_nPlayer) + " becomes a mutant.");
    }

    bool OnlyStrikes(const MadeUpPlayer& player) override { return m_Mutant[player.Slot()]; }
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) override {
        return m_Mutant[player.Slot()] != m_Mutant[other.Slot()];
    }

private:
    std::array<bool, kMaxPlayers> m_Mutant{};
};

const ModeFor<Mutants> kMutants{
    {kGameTypeNano, kGameTypeNano3, kGameTypeZeda4Expansion, kGameTypeZeda4, kGameTypeVazu6, kGameTypeNanoSpecial}};

}  // namespace

}  // namespace host
