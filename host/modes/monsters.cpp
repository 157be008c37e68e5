// All players fight monsters together, from level to level.
#include "host/modes/monsters.h"

#include "host/headless_engine.h"
#include "protocol/ai.h"
#include "protocol/ai_rounds.h"
#include "protocol/boss.h"
#include "protocol/player.h"
#include "protocol/skills.h"

#include <algorithm>

namespace host {

namespace {

// Answers two kinds of skill and ignores the others. There is no real model to measure, so all
// sockets get one point 200 above the skill's position: (10, 0, 30) becomes (10, 200, 30).
void ReportSockets(MadeUpPlayer& player, const GAMEPROTO_SC_USED_SKILL& skill) {
    const LTVector socket = skill.m_vPosition + LTVector{0, 200, 0};
    if (skill.m_nSkillType == kSkillCatapult) {
        GAMEPROTO_CS_CATAPULT_SOCKET report{.m_nAIIndex = skill.m_nAIIndex};
        report.m_vSockets.fill(socket);
        player.Say(MSG_CS_CATAPULT_SOCKET, report);
    } else if (skill.m_nSkillType == kSkillFragmen) {
        GAMEPROTO_CS_FRAGMEN_SOCKET report{.m_nAIIndex = skill.m_nAIIndex};
        report.m_vSockets.fill(socket);
        player.Say(MSG_CS_FRAGMEN_SOCKET, report);
    }
}

void ReportImpacts(MadeUpPlayer& player, const GAMEPROTO_SC_FRAGMEN_CATAPULT& volley) {
    // An entry of -1 holds no fragment. With 4, -1 and 7 in the volley, two impacts are reported,
    // for 4 and for 7.
    for (const int fragment : volley.m_nFragments)
        if (fragment != -1)
            player.Say(MSG_CS_FRAGMEN_CATAPULT_BOOM,
                       GAMEPROTO_CS_FRAGMEN_CATAPULT_BOOM{.m_nAIIndex = volley.m_nAIIndex, .m_nFragment = fragment});
}

const ModeFor<Monsters> kMonsters({kGameTypeAI});

}  // namespace

void Monsters::HearEverybody(std::uint32_t number, MessageReader message) {
    switch (number) {
        case MSG_SC_LEVELEND: {
            GAMEPROTO_SC_LEVELEND level;
            level.Read(message);
            constexpr int kBonusRound = 1;  // of the tower, whose penguin is told of
            if (level.m_nKind != kBonusRound) m_Ground.tell("Level " + std::to_string(level.m_nLevel) + " begins.");
            break;
        }
        case MSG_SC_PLAYERDIE: m_Ground.ForgetMonster(Read<GAMEPROTO_SC_PLAYERDIE>(message).m_nAIIndex); break;
        case MSG_SC_AI_REMOVE: m_Ground.ForgetMonster(Read<GAMEPROTO_SC_AI_REMOVE>(message).m_nAIIndex); break;
    }
}

void Monsters::Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) {
    switch (number) {
        case MSG_SC_AI_ADD: {
            const auto monster = Read<GAMEPROTO_SC_AI_ADD>(message);
            // This runs for each player who is told of the monster, so AddMonster can be given the
            // same one several times.
            return m_Ground.AddMonster({.object = monster.m_hObject,
                                        .aiIndex = monster.m_nAIIndex,
                                        .name = m_Ground.NameOfKind(monster.m_nAIKind)});
        }
        case MSG_SC_USED_SKILL: {
            const auto skill = Read<GAMEPROTO_SC_USED_SKILL>(message);
            WatchLaser(player, skill);
            return ReportSockets(player, skill);
        }
        case MSG_SC_FRAGMEN_CATAPULT: return ReportImpacts(player, Read<GAMEPROTO_SC_FRAGMEN_CATAPULT>(message));
        case MSG_SC_PASSIVEWEAK_DESTROY: {
            GAMEPROTO_SC_PASSIVEWEAKNESS_DESTORY_REQ report;
            // Only the monster's index is needed from the notice; it goes straight back in the
            // request.
            report.m_nAIIndex = Read<MonsterNotice>(message).m_nAIIndex;
            return player.Say(MSG_CS_PASSIVEWEAK_DESTROY_REQ, report);
        }
    }
}

bool Monsters::Act(MadeUpPlayer& player) {
    // The condition also does the work: it sends the report when the time is up and then has the
    // entry erased, so each laser is ended once. Lasers of other slots are kept, because the
    // report must come from the player who watched.
    std::erase_if(m_Lasers, [&player](const Laser& laser) {
        if (laser.slot != player.Slot() || player.Time() < laser.end) return false;
        player.Say(MSG_CS_END_SKILL, laser.report);
        return true;
    });
    return false;
}

std::optional<LTVector> Monsters::FindMonsterNear(const LTVector& place) const {
    std::optional<LTVector> nearest;
    float least = 0;
    for (const Monster& monster : m_Ground.monsters) {
        const std::optional<LTVector> middle = m_Ground.MiddleOf(monster.object);
        const float distance = middle ? vectors::Length(*middle - place) : 0;
        // A monster without a position is skipped, and its distance of 0 is never compared. The
        // value of least counts only once there is a nearest, so the first monster with a position
        // is taken at any distance; of two equally far ones the earlier stays.
        if (!middle || (nearest && distance >= least)) continue;
        nearest = middle;
        least = distance;
    }
    return nearest;
}

std::optional<Errand> Monsters::ChooseErrand(MadeUpPlayer& player) {
    // If no monster has a position, the player gets no errand.
    const std::optional<LTVector> monster = FindMonsterNear(player.Middle());
    return monster ? std::optional(Errand{*monster, false}) : std::nullopt;
}

void Monsters::WatchLaser(const MadeUpPlayer& player, const GAMEPROTO_SC_USED_SKILL& skill) {
    constexpr double kSweepTime = 4;  // seconds
    // Other skills leave no entry, so Act has nothing to end for them.
    if (!IsOneOf(skill.m_nSkillType, kSkillMultiLaser, kSkillRollingLaser, kSkillRollingLaser2, kSkillMultiLaser2))
        return;
    // Each use gets its own entry, so several lasers can run side by side. One seen at 10 seconds
    // is ended on this player's first turn at 14 or later. The reference holds only until the
    // vector grows again.
    Laser& laser = m_Lasers.emplace_back(player.Slot(), player.Time() + kSweepTime);
    laser.report.m_nSkill = static_cast<std::int16_t>(skill.m_nSkillType);
    laser.report.m_nAIIndex = skill.m_nAIIndex;
}

}  // namespace host
