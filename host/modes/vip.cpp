// One team hunts a VIP, and the other one protects him. Once he is dead, the hunters run for their helicopter.
#include "character/damage_types.h"
#include "host/headless_engine.h"
#include "host/mode_play.h"
#include "protocol/ai.h"
#include "protocol/escape.h"
#include "protocol/player.h"
#include "protocol/skills.h"

#include <algorithm>

namespace host {

namespace {

// Follows the match through its stage and the VIP's object, which all players share. ChooseErrand
// reads both and spreads the players over the map by team and slot.
class VipEscape : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        switch (number) {
            case MSG_SC_ESCAPE_TEAMMATCH_STAGE: {
                GAMEPROTO_SC_ESCAPE_TEAMMATCH_STAGE stage;
                stage.Read(message);
                Begin(stage);
                break;
            }
            case MSG_SC_ESCAPE_TEAMMATCH_AIVIP_REMOVE:
                m_Ground.ForgetMonster(static_cast<int>(message.ReadBits(32)));
                break;
            case MSG_SC_ESCAPE_TEAMMATCH_AIVIP_DIE: {
                const auto death = Read<GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_DIE>(message);
                m_Ground.ForgetMonster(death.m_nAIIndex);
                // Without the object, ChooseErrand finds no place for him any more and sends
                // nobody there.
                m_hVip = {};
                m_Ground.tell(m_Ground.NameOf(death.m_nAttacker) + " kills the VIP.");
                break;
            }
        }
    }

    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        if (number == MSG_SC_ESCAPE_TEAMMATCH_AIVIP_ADD) {
            const auto vip = Read<GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_ADD>(message);
            m_hVip = vip.m_hObject;
            m_Ground.AddMonster({.object = vip.m_hObject, .team = vip.m_nTeam, .aiIndex = vip.m_nAIIndex});
        } else if (number == MSG_SC_ESCAPE_TEAMMATCH_AIVIP_ANIMATION && !m_hVip && m_nStage < kEscapeVipDead) {
            // An animation of a VIP who hasn't been announced: the player asks for him by his
            // index. The answer sets m_hVip, which ends the asking. The object is empty after his
            // death too, and there the stage keeps players from asking again.
            const auto vip = Read<GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_ANIMATION>(message);
            player.Say(MSG_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ,
                       GAMEPROTO_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ{.m_nAIIndex = vip.m_nAIIndex});
        }
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        const bool hunts = player.Who().team == 0;
        const bool staysBehind = player.Slot() % 4 == 3;  // at the boat, or where the helicopter will land
        // Comes before the look at the stage, so these protectors keep their place even after the
        // VIP's death.
        if (!hunts && staysBehind) return GoTo("EscapeVIP0", true);
        // Needs the stages to be numbered in their order, with all that follow his death above
        // kEscapeVipDead. Only the hunters are in a hurry then.
        if (m_nStage >= kEscapeVipDead) return GoTo("EscapeBL0", hunts);
        // While the VIP waits, all hunters go to the same place, but only slots 0, 3, 6 and so on
        // do so urgently.
        if (hunts && m_nStage == kEscapeWaiting) return GoTo("Moving0", player.Slot() % 3 == 0);
        if (hunts && staysBehind) return GoTo("EscapeBL0", true);
        const std::optional<LTVector> vip = m_Ground.MiddleOf(m_hVip);
        // Of those left over, slots 0, 1, 4, 5 and so on go to the VIP. Slots 2, 6 and so on get
        // no errand from here, nor does anybody while the VIP's place is unknown.
        if (!vip || player.Slot() % 4 > 1) return {};
        return Errand{*vip, false};
    }

    /// The VIP is told by his number among all VIPs, as if he was one of the hunters. But they don't hurt each other.
    std::string NameKiller(const GAMEPROTO_SC_PLAYERDIE& death) override {
        constexpr int kHunters = 8;  // their slots go up to there
        // Both slots have to be below 8. A shot by 2 that kills 5 is the VIP's; one by 10 that
        // kills 3 is not, since the greater slot is 10.
        const bool isVip =
            death.m_nDamageType == kDamageShot && std::max(death.m_nAttacker, death.m_nVictim) < kHunters;
        return isVip ? "The VIP" : ModePlay::NameKiller(death);
    }

private:
    void Begin(const GAMEPROTO_SC_ESCAPE_TEAMMATCH_STAGE& stage) {
        // Stored for every stage, also for those that have no line below, as ChooseErrand depends
        // on it.
        m_nStage = stage.m_nStage;
        switch (m_nStage) {
            case kEscapeVipMoves: m_Ground.tell(m_Ground.NameOf(stage.m_nPlayer) + " makes the VIP run."); break;
            case kEscapeVipEscaped: m_Ground.tell("The VIP escapes."); break;
            case kEscapeExitOpen: m_Ground.tell("The helicopter takes people in."); break;
        }
    }

    std::optional<Errand> GoTo(std::string_view region, bool isUrgent) const {
        const std::optional<LTVector> place = FindPlace(region);
        // A map without this region gives no errand.
        return place ? std::optional(Errand{*place, isUrgent}) : std::nullopt;
    }

    HOBJECT m_hVip;
    int m_nStage = 0;
};

const ModeFor<VipEscape> kVip({kGameTypeEscapeTeamMatch});

}  // namespace

}  // namespace host
