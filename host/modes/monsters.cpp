// All players fight monsters together, from level to level.
#include "host/headless_engine.h"
#include "host/mode_play.h"
#include "protocol/ai.h"
#include "protocol/ai_rounds.h"
#include "protocol/boss.h"
#include "protocol/monster_notices.h"
#include "protocol/player.h"
#include "protocol/skills.h"

#include <algorithm>

namespace host {

namespace {

class Monsters : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        switch (number) {
            case MSG_SC_LEVELEND: {
                GAMEPROTO_SC_LEVELEND level;
                level.Read(message);
                m_Ground.tell("Level " + std::to_string(level.m_nLevel) + ": " + std::to_string(level.m_nGoal) +
                              " monsters have to die.");
                break;
            }
            case MSG_SC_PLAYERDIE: m_Ground.ForgetMonster(Read<GAMEPROTO_SC_PLAYERDIE>(message).m_nAIIndex); break;
            case MSG_SC_AI_REMOVE: m_Ground.ForgetMonster(Read<GAMEPROTO_SC_AI_REMOVE>(message).m_nAIIndex); break;
        }
    }

    /// Who comes late hears of each monster alone. Each client also says what it sees of the bosses' skills.
    void Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) override {
        switch (number) {
            case MSG_SC_AI_ADD: {
                const auto monster = Read<GAMEPROTO_SC_AI_ADD>(message);
                return m_Ground.AddMonster({.object = monster.m_hObject, .aiIndex = monster.m_nAIIndex});
            }
            case MSG_SC_USED_SKILL: {
                const auto skill = Read<GAMEPROTO_SC_USED_SKILL>(message);
                WatchLaser(player, skill);
                return ReportSockets(player, skill);
            }
            case MSG_SC_FRAGMEN_CATAPULT: return ReportImpacts(player, Read<GAMEPROTO_SC_FRAGMEN_CATAPULT>(message));
            case MSG_SC_PASSIVEWEAK_DESTROY: {
                GAMEPROTO_SC_PASSIVEWEAKNESS_DESTORY_REQ report;
                report.m_nAIIndex = Read<MonsterNotice>(message).m_nAIIndex;
                return player.Say(MSG_CS_PASSIVEWEAK_DESTROY_REQ, report);
            }
        }
    }

    bool Act(MadeUpPlayer& player) override {
        std::erase_if(m_Lasers, [&player](const Laser& laser) {
            if (laser.slot != player.Slot() || player.Time() < laser.end) return false;
            player.Say(MSG_CS_END_SKILL, laser.report);
            return true;
        });
        return false;
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        std::optional<Errand> nearest;
        float least = 0;
        for (const Monster& monster : m_Ground.monsters) {
            const std::optional<LTVector> place = m_Ground.MiddleOf(monster.object);
            const float distance = place ? vectors::Length(*place - player.Middle()) : 0;
            if (!place || (nearest && distance >= least)) continue;
            nearest = Errand{*place, false};
            least = distance;
        }
        return nearest;
    }

private:
    /// Only clients know when it has swept through the level.
    struct Laser {
        std::uint8_t slot;  ///< who watches it
        double end;
        GAMEPROTO_SC_ENDSKILL_REQ report;
    };

    void WatchLaser(const MadeUpPlayer& player, const GAMEPROTO_SC_USED_SKILL& skill) {
        constexpr double kSweepTime = 4;  // seconds
        if (!IsOneOf(skill.m_nSkillType, 17, 18, 28, 29)) return;
        Laser& laser = m_Lasers.emplace_back(player.Slot(), player.Time() + kSweepTime);
        laser.report.m_nSkill = static_cast<std::int16_t>(skill.m_nSkillType);
        laser.report.m_nAIIndex = skill.m_nAIIndex;
    }

    static void ReportSockets(MadeUpPlayer& player, const GAMEPROTO_SC_USED_SKILL& skill) {
        constexpr int kCatapult = 34, kFragments = 43;
        const LTVector socket = skill.m_vPosition + LTVector{0, 200, 0};
        if (skill.m_nSkillType == kCatapult) {
            GAMEPROTO_CS_CATAPULT_SOCKET report{.m_nAIIndex = skill.m_nAIIndex};
            report.m_vSockets.fill(socket);
            player.Say(MSG_CS_CATAPULT_SOCKET, report);
        } else if (skill.m_nSkillType == kFragments) {
            GAMEPROTO_CS_FRAGMEN_SOCKET report{.m_nAIIndex = skill.m_nAIIndex};
            report.m_vSockets.fill(socket);
            player.Say(MSG_CS_FRAGMEN_SOCKET, report);
        }
    }

    static void ReportImpacts(MadeUpPlayer& player, const GAMEPROTO_SC_FRAGMEN_CATAPULT& volley) {
        for (const int fragment : volley.m_nFragments)
            if (fragment != -1)
                player.Say(MSG_CS_FRAGMEN_CATAPULT_BOOM, GAMEPROTO_CS_FRAGMEN_CATAPULT_BOOM{
                                                             .m_nAIIndex = volley.m_nAIIndex, .m_nFragment = fragment});
    }

    std::vector<Laser> m_Lasers;
};

const ModeFor<Monsters> kMonsters({kGameTypeAI});

}  // namespace

}  // namespace host
