// What mutants of the expansion can do: skills that cool down, the parasite grenade, and rest.

#include "character/nano_steps.h"
#include "data/nano_character_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/nano/expansion_player.h"
#include "modes/nano/expansion_rule.h"
#include "modes/nano/skill_cool_down.h"
#include "player/slot_weapon.h"
#include "protocol/nano.h"
#include "protocol/presence.h"
#include "protocol/skills.h"
#include "shell/globals.h"

#include <algorithm>
#include <utility>

namespace {

constexpr std::uint32_t kFirstSkillDelay = 100;  // ms
constexpr float kRegainWait = 3;                 // seconds
constexpr int kQuickRegainWeapon = 2;            // level of the special weapon that shortens the wait

GameRule_Zeda4ModeExpansion& Rule() { return GameRule_Zeda4ModeExpansion::GetInstance(); }

/// Whether a skill is as in the other modes. Hard skin is, and cools down here, too.
bool IsLeftToOthers(int skill, TimeController& coolDown) {
    // A skill without a row gets no cool-down here and goes to the base class. Hard skin starts
    // the shared timer and goes there as well.
    if (!FindSkill(skill)) return true;
    if (skill == kHardSkin) CoolDown(coolDown, skill);
    return skill == kHardSkin;
}

}  // namespace

bool GamePlayer_Zeda4ModeExpansion::ThrowsParasites() const {
    // For other mutants, and for soldiers, StartsSkill and TakesSkillWeapon return true at once,
    // so the limits of this file do not hold them up.
    return m_bNano && m_nNanoCharacterId >= 22 && m_nNanoCharacterId <= 24;
}

bool GamePlayer_Zeda4ModeExpansion::IsSkillReady() {
    // The timer moves only when it is asked, so m_bDone may be out of date without this. All
    // skills of the level mutants share it: a cool-down begun by one holds back the others.
    m_SkillTimer.Update(g_pServer->Milliseconds());
    return m_SkillTimer.m_bDone;
}

bool GamePlayer_Zeda4ModeExpansion::SendNanoAbilityAndSkill(int nanoId) {
    // When it fails, the timers keep their state.
    if (!TellNanoSkill(*this, nanoId, kParasiteSkill)) return false;
    m_NanoSkillTimer = {};
    m_NanoSkillTimer.Start(kFirstSkillDelay);
    m_SkillTimer = kReady;
    return true;
}

void GamePlayer_Zeda4ModeExpansion::DrainNanoHealth(int skill) {
    if (skill != kParasiteSkill) return CPlayerObj::DrainNanoHealth(skill);
    if (m_bNano) DrainHealth(*this, Rule().Tuning().m_nParasiteSkillHealth);
}

// ---- Skills

bool GamePlayer_Zeda4ModeExpansion::StartsSkill(int skill) {
    // True passes the report on to the base class; false leaves OnNanoReportActiveSkill with
    // StartTimedNanoSkill alone.
    if (!ThrowsParasites()) return true;
    if (!IsSkillReady()) return false;
    if (skill == kParasiteSkill) {
        m_SkillTimer = kReady;
        // True for the first report only. Until TakesSkillWeapon clears the flag, a repeated one
        // finds it set and does not reach the base class again.
        return !std::exchange(m_bParasiteSkillArmed, true);
    }
    return IsLeftToOthers(skill, m_SkillTimer);
}

void GamePlayer_Zeda4ModeExpansion::OnNanoReportActiveSkill(const GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL& report) {
    if (StartsSkill(report.m_nSkill)) return CPlayerObj::OnNanoReportActiveSkill(report);
    StartTimedNanoSkill(report.m_nSkill);
}

bool GamePlayer_Zeda4ModeExpansion::HandleNanoReportEndSkill(MessageReader message) {
    GAMEPROTO_CS_NANO_REPORT_END_SKILL report;
    if (!report.Read(message)) return false;
    CheckMessageSequence(report.m_nSequence);
    // The message was read and is dealt with, even if it does not concern him; false is kept for
    // one that cannot be read.
    if (!m_bNano || !IsOneOf(report.m_nSkill, kThrowSkill, kParasiteSkill)) return true;
    if (!m_NanoSkillTimer.m_bDone) ReturnClaws(*this);
    // MayThrowGrenade may have begun the cool-down already, and starting again would lengthen it.
    // With a duration of 10000, a throw at 0 and an end reported at 500, it still ends at 10000,
    // not at 10500.
    if (ThrowsParasites() && IsSkillReady()) CoolDown(m_SkillTimer, report.m_nSkill);
    return true;
}

// ---- The weapon of a skill

bool GamePlayer_Zeda4ModeExpansion::TakesSkillWeapon(int skill) {
    if (!ThrowsParasites()) return true;
    // Checked before the flag is touched: a refusal for lack of parasites or for the cool-down
    // leaves the skill armed for a later request.
    if (skill != kParasiteSkill || m_nParasitesLeft < 1 || !IsSkillReady()) return false;
    m_SkillTimer = kReady;
    // Each armed skill yields one weapon; a second request finds the flag cleared.
    return std::exchange(m_bParasiteSkillArmed, false);
}

bool GamePlayer_Zeda4ModeExpansion::OnNano3ChangeWeapon(MessageReader message) {
    int skill = 0;
    const NanoCharacterBute* const mutant = ReadNanoWeaponRequest(*this, message, skill);
    // TakesSkillWeapon has to come last, since it spends the armed flag; a mutant without a weapon
    // record must not lose it. A refused request still counts as handled.
    if (!mutant || !GetWeaponBute(mutant->NanoSkillWeaponIndex) || !TakesSkillWeapon(skill)) return true;

    CWeapon* const weapon = ProvideNanoWeapon(*this, mutant->NanoSkillWeaponIndex);
    if (!weapon) return true;
    Refill(*this, *weapon);
    weapon->SetClipAmmo(1);
    // With 3 left, 1 is in the clip and 2 are behind it. The count itself falls only in
    // OnGrenadeThrown.
    weapon->m_nThrowMagazine = m_nParasitesLeft - 1;  // how many more there are
    TakeInsteadOfClaws(*this, *weapon);
    return true;
}

// ---- Throwing it

bool GamePlayer_Zeda4ModeExpansion::ThrowsBySkill() const {
    const NanoCharacterBute* const mutant = m_bNano ? GetNanoCharacterBute(m_nNanoCharacterId) : nullptr;
    return mutant && (mutant->NanoSkill == kThrowSkill || ThrowsParasites());
}

bool GamePlayer_Zeda4ModeExpansion::MayThrowGrenade() {
    // Asked first, so that a throw refused by the base class costs no cool-down.
    if (!CPlayerObj::MayThrowGrenade()) return false;
    if (!ThrowsParasites()) return true;
    if (!IsSkillReady()) return false;
    // For level mutants a yes starts the cool-down, so asking twice for one throw would refuse it
    // the second time, given a duration above 0.
    CoolDown(m_SkillTimer, kParasiteSkill);
    return true;
}

void GamePlayer_Zeda4ModeExpansion::OnGrenadeThrown(std::uint16_t weaponId) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (!ThrowsBySkill() || !weapon || weapon->TargetSlot != kTargetSlotThrowable1) return;
    if (weapon->WeaponClass == kWeaponClassGrenade && weapon->SubType == kParasiteGrenade)
        Rule().AddParasiteGrenade(tCharacterIndex);
    // The parasite is spent even when AddParasiteGrenade adds nothing because an earlier grenade
    // is still listed.
    if (ThrowsParasites()) m_nParasitesLeft = std::max(m_nParasitesLeft - 1, 0);
    Rule().AddExpansionStat(ExpansionStat::GrenadesThrown);
}

void GamePlayer_Zeda4ModeExpansion::EndThrowSkill(const WeaponBute& thrown) {
    if (!ThrowsParasites()) return CPlayerObj::EndThrowSkill(thrown);
    // Their cool-down began in MayThrowGrenade, so only the claws are left to give back.
    ReturnClaws(*this);
}

// ---- Rest

bool GamePlayer_Zeda4ModeExpansion::OnNanoRegainHpStart(MessageReader message) {
    GAMEPROTO_CS_NANO_REGAIN_HP_START request;
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    // Ignored until WaitToRegain has seen him in the same place twice and begun the wait.
    if (!m_bStandsStill) return true;
    m_RegainTimer.Update(g_pServer->Milliseconds());
    // After the wait, regaining starts at once. A request that comes too early is remembered, and
    // WaitToRegain acts on it when the time is up.
    if (m_RegainTimer.m_bDone)
        StartLifeTimer();
    else
        m_bRegainRequested = true;
    return true;
}

void GamePlayer_Zeda4ModeExpansion::WaitToRegain(const LTVector& position) {
    // One step for each velocity report: a new position cancels everything, the first repeated one
    // begins the wait, and later ones look whether a remembered request is due. The comparison is
    // exact, so the smallest move starts it over.
    if (position != m_vStill) {
        m_bRegainRequested = m_bStandsStill = false;
        m_vStill = position;
    } else if (!m_bStandsStill) {
        const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
        if (!weapon) return;
        const bool isQuick = m_nSpecialWeaponLevel == kQuickRegainWeapon;
        // With the special weapon at level 2 and a reduction of 1, the wait is 3 - 1 = 2 s, which
        // starts the timer with 2000 ms.
        const float wait = kRegainWait - (isQuick ? weapon->HPRecoveryStartTimeReduce : 0);
        if (!(wait > 0)) return;
        m_bStandsStill = true;
        m_RegainTimer.Start(static_cast<std::uint32_t>(TruncateToInt32(wait * 1000.0)));
    } else if (m_bRegainRequested) {
        m_RegainTimer.Update(g_pServer->Milliseconds());
        if (!m_RegainTimer.m_bDone) return;
        // A life timer that runs already is not started again; the request is used up either way.
        if (!m_tNanoTimer.m_bRunning) StartLifeTimer();
        m_bRegainRequested = false;
    }
}

void GamePlayer_Zeda4ModeExpansion::SendVelocity(const LTVector& position, const LTVector& velocity, bool flagA,
                                                 bool flagB, bool hasVelocity) {
    // Rest advances only with these reports; without one, a remembered request is not looked at.
    if (m_bNano) WaitToRegain(position);
    CPlayerObj::SendVelocity(position, velocity, flagA, flagB, hasVelocity);
}
