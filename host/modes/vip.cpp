// One team hunts a VIP, and the other one protects him. Once he is dead, the hunters run for their helicopter.
#include "host/headless_engine.h"
#include "host/mode_play.h"
#include "protocol/ai.h"
#include "protocol/escape.h"
#include "protocol/skills.h"

namespace host {

namespace {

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
        } else if (number == MSG_SC_ESCAPE_TEAMMATCH_AIVIP_ANIMATION && !m_hVip && m_nStage < kVipDead) {
            const auto vip = Read<GAMEPROTO_SC_ESCAPE_TEAMMATCH_AIVIP_ANIMATION>(message);
            player.Say(MSG_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ,
                       GAMEPROTO_CS_ESCAPE_TEAMMATCH_AIVIP_ADD_REQ{.m_nAIIndex = vip.m_nAIIndex});
        }
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        const bool hunts = player.Who().team == 0;
        if (hunts && m_nStage >= kVipDead) return GoTo("EscapeBL0", true);
        if (hunts && m_nStage == kWaiting) return GoTo("Moving0", player.Slot() % 3 == 0);
        if (!hunts && player.Slot() % 4 == 3) return GoTo("EscapeVIP0", true);  // they keep the boat ready
        const std::optional<LTVector> vip = m_Ground.MiddleOf(m_hVip);
        if (!vip || player.Slot() % 4 > 1) return {};
        return Errand{*vip, false};
    }

private:
    enum Stage { kWaiting = 1, kVipMoves = 2, kVipEscaped = 3, kVipDead = 4, kExitOpen = 5 };

    void Begin(const GAMEPROTO_SC_ESCAPE_TEAMMATCH_STAGE& stage) {
        m_nStage = stage.m_nStage;
        switch (m_nStage) {
            case kVipMoves: m_Ground.tell(m_Ground.NameOf(stage.m_nPlayer) + " makes the VIP run."); break;
            case kVipEscaped: m_Ground.tell("The VIP escapes."); break;
            case kExitOpen: m_Ground.tell("The helicopter takes people in."); break;
        }
    }

    std::optional<Errand> GoTo(std::string_view region, bool isUrgent) const {
        const std::optional<LTVector> place = FindPlace(region);
        return place ? std::optional(Errand{*place, isUrgent}) : std::nullopt;
    }

    HOBJECT m_hVip;
    int m_nStage = 0;
};

const ModeFor<VipEscape> kVip({kGameTypeEscapeTeamMatch});

}  // namespace

}  // namespace host
