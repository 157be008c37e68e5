// Somebody tries his weapons, on dummies where there are some, and says when he has had enough.
#include "host/mode_play.h"
#include "protocol/player.h"
#include "protocol/round.h"

namespace host {

namespace {

constexpr double kLesson = 40;  // seconds

class Training : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_PLAYERRESPAWN) {
            const auto life = Read<GAMEPROTO_SC_PLAYERRESPAWN>(message);
            // Whoever appears in a slot without a made-up player counts as a dummy, and is kept
            // among the monsters until MSG_SC_PLAYERDIE names him.
            if (!m_Ground.InSlot(life.m_nPlayer)) m_Ground.monsters.push_back({.object = life.m_hPlayer});
        } else if (number == MSG_SC_PLAYERDIE) {
            m_Ground.ForgetMonster(Read<GAMEPROTO_SC_PLAYERDIE>(message).m_hVictim);
        }
    }

    bool Act(MadeUpPlayer& player) override {
        // The flag belongs to the mode and not to a player, so the first one whose time reaches 40
        // s ends the lesson for all.
        if (m_bOver || player.Time() < kLesson) return false;
        m_bOver = true;
        m_Ground.tell(player.Who().name + " has had enough.");
        player.Say(MSG_CS_TUTORIAL_END, GAMEPROTO_CS_TUTORIAL_END{});
        return true;
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        if (m_Ground.monsters.empty()) return {};
        // The first dummy is the goal. Once it is forgotten, the next one in the list takes its
        // place. Without a known position there is no errand.
        const std::optional<LTVector> dummy = m_Ground.MiddleOf(m_Ground.monsters.front().object);
        return dummy ? std::optional(Errand{*dummy, false}) : std::nullopt;
    }

private:
    bool m_bOver = false;
};

const ModeFor<Training> kTraining({kGameTypeTutorial, kGameTypeWeaponTraining});

}  // namespace

}  // namespace host
