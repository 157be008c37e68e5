// Skills of mutants, and of players in matches against monsters: they are reported when they begin and end.

#include "character/achievements.h"
#include "cheat/checks.h"
#include "data/host_tables.h"
#include "data/nano_character_bute.h"
#include "engine/host_table.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "player/slot_weapon.h"
#include "protocol/nano.h"
#include "protocol/skills.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <optional>

namespace {

// Skills that do more than their price says.
constexpr int kLeaps[] = {0, 1, kHardSkin};
// These skip CheckUseNanoSkill when they are reported, and so neither wait for the cooldown nor
// start it.
constexpr int kFreeSkills[] = {kThrowSkill, kParasiteSkill};
constexpr int kNearSkills[] = {2, kBoostSkill, kWeaponSkill};  // seen by all where the player is
// A skill in neither of these two lists isn't announced at all. Skill 0, for one, only arms the
// movement window.
constexpr int kFarSkills[] = {3, kHardSkin};                   // or in front of him

constexpr float kFarSkillDistance = 560;
// Points needed to start a boost. More than this brings nothing extra, because the start sets them
// to zero.
constexpr int kBoostCost = 9000;
constexpr float kSkillTime = 15;  // seconds

template <std::size_t kCount>
constexpr bool IsAmong(const int (&skills)[kCount], int skill) {
    return std::ranges::find(skills, skill) != std::end(skills);
}

/// Mutants of kGameTypeNano3 that use another skill than their record has.
struct SkillOfNano {
    int m_nNanoId;
    int m_nSkill;
};
// An entry here goes before the mutant's record: in kGameTypeNano3 kind 13 needs skill 9, whatever
// its record says, while kind 5 isn't listed and needs the one from its record.
constexpr SkillOfNano kNano3Skills[] = {{2, 1}, {4, 1}, {7, 2}, {10, 3}, {13, 9}, {25, 56}};

/// -1 is a mutant's own as well: it has none. Null: any skill will do.
std::optional<int> GetRequiredSkill(int gameType, int nanoId, const NanoCharacterBute& mutant) {
    if (gameType == kGameTypeNano) return mutant.NanoSkill;
    if (gameType != kGameTypeNano3) return {};
    const auto own = std::ranges::find(kNano3Skills, nanoId, &SkillOfNano::m_nNanoId);
    return own != std::end(kNano3Skills) ? own->m_nSkill : mutant.NanoSkill;
}

/// Only a mutant whose own skill it is, and who isn't hard already.
bool MayHarden(CPlayerObj& player) {
    // The dead and those who are no mutants get no record here, and so fail the test below.
    const NanoCharacterBute* const mutant =
        player.m_bNano && player.m_bAlive ? GetNanoCharacterBute(player.m_nNanoCharacterId) : nullptr;
    // UpdateTimedModifier stands last so that it is called only for a mutant who owns the skill.
    return mutant && mutant->NanoSkill == kHardSkin && !player.UpdateTimedModifier();
}

/// Some clients report a throw after it. It has had its price then.
bool HasJustThrown(const CPlayerObj& player, int skill) {
    constexpr std::uint32_t kReportTime = 2000;  // ms
    // Zero means that no throw is on record. The difference is unsigned and so stays right when
    // the clock wraps. After a throw at 5000, a report at 6999 still belongs to it, but one at
    // 7000 doesn't.
    return skill == kThrowSkill && player.m_bNano && player.m_nLastThrownSkill != 0 &&
           g_pServer->Milliseconds() - player.m_nLastThrownSkill < kReportTime;
}

// The base of 15 seconds goes through the player's bonus and then becomes milliseconds: 15000 if
// the bonus changes nothing.
std::uint32_t GetSkillTime(const CPlayerObj& player) {
    return ToMilliseconds(ApplyStatBonusByType(*player.m_pAchieve, kAchieveSkillTime, kSkillTime));
}

}  // namespace

void CPlayerObj::OnNanoReportActiveSkill(const GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL& report) {
    const int skill = report.m_nSkill;
    // Hard skin is refused before anything is started, paid or announced.
    if (skill == kHardSkin && !MayHarden(*this)) return;
    StartTimedNanoSkill(skill);
    // Hard skin has its price also while other skills cool down.
    if (IsAmong(kFreeSkills, skill) || CheckUseNanoSkill(skill) || skill == kHardSkin) {
        if (!HasJustThrown(*this, skill)) {
            DrainNanoHealth(skill);
            // Zero is the cleared value of the start time, so a clock reading of 0 is stored as 1.
            if (m_bNano && IsAmong(kFreeSkills, skill)) m_nSkillWeaponStart = std::max(g_pServer->Milliseconds(), 1u);
        }
        SendAIScore();
    } else {
        // This must come before SetBoostingDamageAI, which may set the points to zero.
        HackEdit::CheckBoostingDamage(this, skill, m_Boost.m_nPoints);
        SetBoostingDamageAI(skill);
    }
    // Both branches end here, so a skill that failed its check is still passed on to
    // SendUsedSkill.
    SendUsedSkill(skill, true);
}

bool CPlayerObj::OnNanoReportEndSkill(MessageReader message) { return HandleNanoReportEndSkill(message); }

bool CPlayerObj::HandleNanoReportEndSkill(MessageReader message) {
    GAMEPROTO_CS_NANO_REPORT_END_SKILL report;
    if (!report.Read(message)) return false;
    CheckMessageSequence(report.m_nSequence);
    const int type = GetGameType();
    if (HasMutants(type)) {
        // The claws come back here only if the throw ends while the cooldown is still marked as
        // running.
        if (m_bNano && report.m_nSkill == kThrowSkill && !m_NanoSkillTimer.m_bDone) ReturnClaws(*this);
    } else if (IsAIGameType(type) && report.m_nSkill == kBoostSkill) {
        // The whole state goes: points gathered so far, the active flag and the timer.
        m_Boost = {};
        PrintLogMsg(kLogSkillEndReported, GetName(), kBoostSkill);
    } else if (IsAIGameType(type) && report.m_nSkill == kWeaponSkill) {
        m_bSkillWeapon = false;
        m_nSkillWeaponStart = m_nSkillWeaponDuration = 0;
    }
    return true;
}

void CPlayerObj::StartTimedNanoSkill(int skill) {
    // Every report passes through here, but only kWeaponSkill has a duration to keep.
    if (skill != kWeaponSkill) return;
    m_bSkillWeapon = true;
    m_nSkillWeaponStart = g_pServer->Milliseconds();
    m_nSkillWeaponDuration = GetSkillTime(*this);
}

void CPlayerObj::SetBoostingDamageAI(int skill) {
    // Skills 30 and 35 are left out without a word. Other skills that give no boost are logged as
    // a mismatch.
    if (!IsAIGameType(GetGameType()) || IsOneOf(skill, 30, 35)) return;
    if (!IsOneOf(skill, kBoostSkill, kWeaponSkill)) return PrintLogMsg(kLogBoostMismatch, GetName(), m_Boost.m_nPoints);
    // With 8999 points nothing happens. With 12000 the boost starts and the 3000 left over are
    // lost as well.
    if (m_Boost.m_nPoints < kBoostCost) return;
    m_Boost.m_bActive = true;
    m_Boost.m_nPoints = 0;
    m_Boost.m_Timer.Start(GetSkillTime(*this));
}

bool CPlayerObj::SendUsedSkill(int skill, bool /*flag*/) {
    // Only a mutant leaves a launch on record, under the weapon index of his kind and from where
    // he stands now.
    if (const NanoCharacterBute* const mutant = m_bNano ? GetNanoCharacterBute(m_nNanoCharacterId) : nullptr)
        NoteLaunch(*this, {.weaponId = mutant->NanoSkillWeaponIndex, .start = GetPosition(), .repeats = true});
    if (IsAmong(kLeaps, skill)) {
        // The window is armed but its time doesn't run yet. That begins with the first call of
        // IsSkillMoveWindowOpen, and clearing the started flag lets a new leap begin a new window.
        m_bSkillMoveArmed = true;
        m_bSkillMoveStarted = false;
    }
    if (skill == kHardSkin) StartTimedModifier(skill);

    GAMEPROTO_SC_USED_SKILL notice{.m_nTarget = tCharacterIndex, .m_nSkillType = static_cast<std::uint16_t>(skill)};
    if (IsAmong(kFarSkills, skill)) {
        LTRotation rotation;
        g_pServer->GetRotation(m_hObject, rotation);
        // The effect is shown 560 units along the way he faces. Near skills leave this position at
        // its default.
        notice.m_vPosition = GetPosition() + GetRotationForward(rotation) * kFarSkillDistance;
    } else if (!IsAmong(kNearSkills, skill)) {
        // False tells the caller that no client was notified. The launch and the leap noted above
        // remain.
        return false;
    }
    SendToClient(Pack(MSG_SC_USED_SKILL, notice), {});
    return true;
}

bool CPlayerObj::OnNanoSpecialWeaponReq(MessageReader message) {
    GAMEPROTO_CS_NANO_SPECIALWEAPON_REQ request;
    request.Read(message);
    CheckMessageSequence(request.m_nSequence);
    if (IsTransformationGameType(GetGameType()) && m_bAlive && m_bNano) {
        m_nSpecialWeaponLevel = request.m_nWeapon;
        SendNanoSpecialWeapon({});
    }
    return true;
}

// ---- What mutants may do

bool CPlayerObj::CheckUseNanoSkill(int skill) {
    const int type = GetGameType();
    // Without mutants the answer is false, and that is what leads a report in a match against
    // monsters on to the boost.
    if (!HasMutants(type)) return false;
    const NanoCharacterBute* const mutant = m_bNano ? GetNanoCharacterBute(m_nNanoCharacterId) : nullptr;
    if (!mutant) return false;
    // When no skill is required, value_or puts in the reported one, so the comparison can't fail.
    if (skill != GetRequiredSkill(type, m_nNanoCharacterId, *mutant).value_or(skill)) {
        PrintLogMsg(type == kGameTypeNano ? kLogWrongNanoSkill : kLogWrongNano3Skill, GetName(), m_nNanoCharacterId,
                    skill);
        return false;
    }
    // The timer has to be brought up to date before its done flag is read, or a finished cooldown
    // would still look as if it were running.
    m_NanoSkillTimer.Update(g_pServer->Milliseconds());
    if (!m_NanoSkillTimer.m_bDone) {
        PrintLogMsg(kLogNanoSkillTooEarly, GetName(), m_nNanoCharacterId, skill);
        return false;
    }
    // A new cooldown starts only after a permitted use, so early attempts don't prolong the old
    // one. A negative time becomes 0 instead of wrapping to a huge unsigned value.
    m_NanoSkillTimer.Start(static_cast<std::uint32_t>(std::max(HackItemAbuse::GetMaxNanoSkillTime(), 0)));
    return true;
}

void CPlayerObj::StartSkillMoveWindow() {
    const NanoCharacterBute* const mutant = GetNanoCharacterBute(m_nNanoCharacterId);
    const HostTable* const skills = g_pServer->GetHostTable(kSkillTable);
    // Without a record, table or row nothing is started, and the started flag stays false.
    const HostRow skill = mutant && skills ? skills->FindRowById(mutant->NanoSkill) : HostRow{};
    if (!skill) return;
    // The skill's own duration is extended by the allowance from HackEscapeWarp. The sum is made
    // in double, so it can't overflow an int on the way.
    const double duration = static_cast<double>(HackEscapeWarp::GetMaxNanoSkillTime()) + skill.Int("duration");
    m_SkillMoveTimer.Start(static_cast<std::uint32_t>(std::max(TruncateToInt32(duration), 0)));
    m_bSkillMoveStarted = true;
}

bool CPlayerObj::IsSkillMoveWindowOpen() {
    if (!IsTransformationGameType(GetGameType()) || !m_bNano || !m_bSkillMoveArmed) return false;
    const NanoCharacterBute* const mutant = GetNanoCharacterBute(m_nNanoCharacterId);
    if (!mutant || !IsAmong(kLeaps, mutant->NanoSkill)) return false;
    if (!m_bSkillMoveStarted) StartSkillMoveWindow();
    m_SkillMoveTimer.Update(g_pServer->Milliseconds());
    // The window closes itself: once the time is over it is disarmed, and further calls fail at
    // the first check until another leap arms it.
    m_bSkillMoveArmed = !m_SkillMoveTimer.m_bDone;
    return m_bSkillMoveArmed;
}

void CPlayerObj::ClearSkillWeaponState() {
    // This also drops an armed round kick, which OnNanoReportEndSkill leaves alone.
    m_bRoundKickArmed = m_bSkillWeapon = false;
    m_nSkillWeaponDuration = m_nSkillWeaponStart = 0;
}
