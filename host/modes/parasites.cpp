// Mutants who also throw parasites. Soldiers shoot them out of each other, and one can become the human boss; then a
// mutant may be the terminator.
#include "host/modes/mutants.h"
#include "protocol/nano.h"
#include "protocol/player_requests.h"
#include "protocol/roles.h"
#include "protocol/round.h"
#include "protocol/skills.h"

#include <utility>

namespace host {

namespace {

constexpr std::uint16_t kParasite = 18;  // a weapon; another grenade is left from when he was a soldier
constexpr double kThrowInterval = 6;     // seconds

class Parasites : public Mutants {
public:
    using Mutants::Mutants;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        // The base class clears the kinds at a round start and handles the plain mutant notice.
        // What follows adds the state that only this mode has.
        Mutants::HearEverybody(number, message);
        switch (number) {
            case MSG_SC_ROUNDSTART:
                m_Infected = {};
                m_nBoss = kNoPlayer;
                m_bBossDue = false;
                break;
            case MSG_SC_ZEDA4EX_NANOGHOST_INDEX: {
                const auto news = Read<GAMEPROTO_SC_ZEDA4EX_NANOGHOST_INDEX>(message);
                Transform(news.m_nPlayer, news.m_nNanoId);
                // Whoever turns into a mutant no longer counts as a carrier. Transform checks the
                // slot for itself, but this index needs its own check.
                if (news.m_nPlayer < kMaxPlayers) m_Infected[news.m_nPlayer] = false;
                break;
            }
            case MSG_SC_NANO_TRANSFORM: {
                const auto grown = Read<GAMEPROTO_SC_NANO_TRANSFORM>(message);
                // The kind is written directly, without Transform, so growing is never announced.
                // That is why the slot is checked here.
                if (grown.m_nPlayer < kMaxPlayers) m_Kind[grown.m_nPlayer] = grown.m_nNanoId;
                break;
            }
            case MSG_SC_ZEDA4EX_PARASITE_INFECTION_INDEX: HearOfParasite(message); break;
            case MSG_SC_HUMANBOSS_TRANSFORM_INFO: {
                const auto stage = Read<GAMEPROTO_SC_HUMANBOSS_TRANSFORM_INFO>(message);
                // The boss is due once the steps reach the stage, as with 3 of 3. Each notice sets
                // the flag anew, so a later one with fewer steps takes it back.
                m_bBossDue = stage.m_nSteps >= stage.m_nStage;
                break;
            }
            case MSG_SC_ZEDA4_HUMANBOSS_INDEX:
                m_nBoss = Read<GAMEPROTO_SC_HUMANBOSS_INDEX>(message).m_nPlayer;
                m_Ground.tell(m_Ground.NameOf(m_nBoss) + " becomes the human boss.");
                break;
            case MSG_SC_ZEDA4EX_APPEAR_ARCH_DEVIL_TERMINATOR:
                m_Ground.tell(m_Ground.NameOf(static_cast<int>(message.ReadBits(8))) + " is the terminator.");
                break;
        }
    }

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader) override {
        if (number == MSG_SC_ZEDA4EX_ACTIVATE_ARCH_DEVIL_TERMINATOR)
            player.Say(MSG_CS_ZEDA4EX_SWITCH_ARCH_DEVIL_TERMINATOR);
    }

    bool Act(MadeUpPlayer& player) override {
        if (!m_Ground.isRoundRunning) return false;
        if (IsMutant(player))
            TakeParasite(player);
        else if (std::exchange(m_bBossDue, false) && m_nBoss == kNoPlayer)
            player.Say(MSG_CS_ZEDA4_TRANSFORM_HUMANBOSS, GAMEPROTO_CS_TRANSFORM_HUMANBOSS{});
        return false;
    }

    bool OnlyStrikes(const MadeUpPlayer& player) override {
        // A mutant may do more than strike only while he holds a parasite to throw. The boss only
        // strikes, whatever he carries.
        return player.Slot() == m_nBoss || (IsMutant(player) && !HasParasite(player));
    }
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) override {
        // This isn't mutual. A healthy soldier takes an infected comrade for an enemy, but the
        // infected one doesn't take the healthy one for his. For mutants the base rule alone
        // counts.
        return Mutants::AreEnemies(player, other) || (!IsMutant(player) && m_Infected[other.Slot()]);
    }

private:
    static bool HasParasite(const MadeUpPlayer& player) { return player.WeaponIn(kTargetSlotThrowable1) == kParasite; }
    void HearOfParasite(MessageReader message) {
        const auto news = Read<GAMEPROTO_SC_ZEDA4EX_PARASITE_INFECTION_INDEX>(message);
        // A notice that changes nothing is dropped, so each infection and each cure is told once.
        if (news.m_nPlayer >= kMaxPlayers || m_Infected[news.m_nPlayer] == news.m_bInfected) return;
        m_Infected[news.m_nPlayer] = news.m_bInfected;
        m_Ground.tell(m_Ground.NameOf(news.m_nPlayer) +
                      (news.m_bInfected ? " has a parasite." : " is free of the parasite."));
    }

    void TakeParasite(MadeUpPlayer& player) {
        const int kind = m_Kind[player.Slot()];
        double& next = m_NextThrow[player.Slot()];
        // Only kinds 22 to 24 take parasites, and only with none in hand. Once it is thrown,
        // HasParasite turns false and he may take another when the interval is over.
        if (kind < 22 || kind > 24 || HasParasite(player) || player.Time() < next) return;
        // The interval runs from taking, not from throwing: after taking one at 10 seconds he
        // takes no other before 16.
        next = player.Time() + kThrowInterval;
        player.Say(MSG_CS_NANO_REPORT_ACTIVE_SKILL,
                   GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL{{.m_nSkill = kParasiteSkill}});
        MessageWriter change = Pack(MSG_CS_NANO3_CHANGEWEAPON);
        // The change is three values of 8 bits each, in this order: slot, skill, kind. For slot 5
        // and kind 23 that is 5, the skill, 23. The casts to int give the list a single type.
        for (const int value : {int{player.Slot()}, int{kParasiteSkill}, kind})
            change.WriteBits(static_cast<std::uint32_t>(value), 8);
        player.Say(change);
    }

    std::array<bool, kMaxPlayers> m_Infected{};
    std::array<double, kMaxPlayers> m_NextThrow{};
    // The value kNoPlayer means that there is no boss in this round; Act asks for one only then.
    std::uint8_t m_nBoss = kNoPlayer;
    bool m_bBossDue = false;
};

const ModeFor<Parasites> kParasites({kGameTypeZeda4Expansion});

}  // namespace

}  // namespace host
