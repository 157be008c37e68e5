// Kills as a player books them, what mutants may do, and small questions about a player's weapons, items and state.

#include "character/character_mgr.h"
#include "cheat/checks.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/nano_character_bute.h"
#include "data/table_searches.h"
#include "data/weapon_bute.h"
#include "equipment/armor.h"
#include "equipment/weapon.h"
#include "player/item_ability.h"
#include "player/player_obj.h"
#include "protocol/match_notices.h"
#include "protocol/player_health.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// At this count no further steals are added until a release attack resets them.
constexpr int kMostEnergySteals = 3;
constexpr int kEnergyRelease = 13;  // the attack that uses them up

constexpr float kGhostKillTime = 60;               // seconds
// Compared with VectorDistanceSqr, which avoids a square root. 2320 squared is 5,382,400, which a
// float holds exactly.
constexpr float kGhostKillDistance = 2320 * 2320;  // squared

// Abilities of items.
constexpr int kAbilityScan = 60;
constexpr int kAbilityMarker = 61;
constexpr int kAbilityReplacement = 67;

constexpr int kSubWeapon = 2;        // "LinkWeaponModeCheck"
constexpr int kSpecialLinkKind = 6;  // last value of "LinkWeaponIndex"

// Tells CheckUseNanoSkill to skip the comparison of skills.
constexpr int kAnySkill = -1;

/// Mutants of game type 12 that use another skill than their record has.
struct SkillOfNano {
    int m_nNanoId;
    int m_nSkill;
};
// Each pair is the mutant's id and then its skill: mutant 13 must ask for skill 9.
constexpr SkillOfNano kNano3Skills[] = {{2, 1}, {4, 1}, {7, 2}, {10, 3}, {13, 9}, {25, 56}};

// kGameTypeNano goes by the mutant's record. kGameTypeNano3 looks in the table first and falls
// back to the record, so mutant 7 needs skill 2 while mutant 8 needs its NanoSkill. Other game
// types accept any skill.
int GetRequiredSkill(int gameType, int nanoId, const NanoCharacterBute& mutant) {
    if (gameType == kGameTypeNano) return mutant.NanoSkill;
    if (gameType != kGameTypeNano3) return kAnySkill;
    const auto own = std::ranges::find(kNano3Skills, nanoId, &SkillOfNano::m_nNanoId);
    return own != std::end(kNano3Skills) ? own->m_nSkill : mutant.NanoSkill;
}

// Only mutants with one of these skills can have a skill move window.
bool IsMoveSkill(int skill) { return IsOneOf(skill, 0, 1, 10); }

// Adding one half before truncating rounds positive values to the nearest whole number: 2.4 gives
// 2, 2.5 gives 3.
int Round(float value) { return TruncateToInt32(value + 0.5); }

// Rounds to whole seconds before scaling, so 1.6 becomes 2000 and 0.4 becomes 0. The fraction is
// lost on purpose of the order: scaling first would keep it.
std::uint32_t RoundToMilliseconds(float seconds) { return static_cast<std::uint32_t>(Round(seconds)) * 1000; }

/// Whether the weapon of a bag brings the other one along.
bool Grants(std::uint16_t bagWeapon, const CWeapon& weapon) {
    // The record may be null; the loop is then skipped and only the ids at the end are compared.
    const WeaponBute* const record = GetWeaponBute(bagWeapon);
    // Type and target weapon sit at the same index in two lists, so LinkWeaponModeIndex must be at
    // least as long as LinkWeaponModeCheck.
    for (std::size_t i = 0; record && i < record->LinkWeaponModeCheck.size(); ++i)
        if (record->LinkWeaponModeCheck[i] == kSubWeapon && record->LinkWeaponModeIndex[i] == weapon.m_nWeaponId)
            return true;
    // Also matches a weapon whose link source is the one in the bag: bag weapon 50 grants a weapon
    // with m_nLinkSource 50.
    return bagWeapon == weapon.m_nWeaponId || bagWeapon == weapon.m_nLinkSource;
}

}  // namespace

// ---- Kills

void CPlayerObj::CountKill(const KillRecord& kill) {
    // The base class books the kill first; energy steals, the AI score and team totals follow.
    CCharacter::CountKill(kill);
    UpdateEnergyStealCount(kill);
    SendAIScore();
    if (g_pRoundMgr) {
        CRoundTeamTable& teams = g_pRoundMgr->m_TeamTable;
        const std::uint8_t team = teams.GetTeamOfPlayer(tCharacterIndex);
        if (kill.m_bPoints) {
            // A kill with points adds that many to the team of the killer, so 3 points count as 3
            // round deaths. Without points it counts once, and not at all in AI game types.
            teams.AddRoundDeaths(team, kill.m_nPoints);
        } else if (!IsAIGameType(GetGameType())) {
            teams.AddRoundDeath(team);
        }
    }
    // The range check keeps a negative or too large bag number from writing outside the array.
    if (IsOneOf(GetGameType(), kGameTypeSuperSoldierTD, kGameTypeSuperSoldierTM) && m_nBag >= 0 && m_nBag < kBagCount)
        ++m_anBagKills[m_nBag];
}

// Keeps the count between 0 and 3. Kills with the VVIP buff add one up to the limit; at 3, only a
// kill of type 13, in either the damage type or the attack kind, changes it, back to 0. A release
// kill at 2 is no reset, but adds one if it has the buff.
void CPlayerObj::UpdateEnergyStealCount(const KillRecord& kill) {
    const bool isFull = m_nEnergySteals >= kMostEnergySteals;
    if (isFull && IsOneOf(kEnergyRelease, kill.m_nDamageType, kill.m_nAttackKind)) {
        m_nEnergySteals = 0;
    } else if (!isFull && kill.m_bVVIPBuff) {
        ++m_nEnergySteals;
    } else {
        // Leaves before the broadcast, so clients hear only of real changes.
        return;
    }
    BroadcastEnergyStealCount();
}

void CPlayerObj::BroadcastEnergyStealCount() {
    SendToClient(Pack(MSG_SC_SET_ENERGY_STEAL_CNT,
                      GAMEPROTO_SC_SET_ENERGY_STEAL_CNT{.m_nPlayer = tCharacterIndex, .m_nCount = m_nEnergySteals}),
                 {});
}

// A fury ghost's kill counts while the round play time is below 60 seconds, and needs a round
// manager. Any other ghost needs a victim farther away than 2320 units; exactly 2320 does not
// count.
void CPlayerObj::CountGhostMatchKill(CCharacter* victim) {
    const bool counts = m_bFuryGhost
                            ? g_pRoundMgr && g_pRoundMgr->m_fRoundPlayTime < kGhostKillTime
                            : victim && VectorDistanceSqr(GetPosition(), victim->GetPosition()) > kGhostKillDistance;
    // The bool adds 1 or 0.
    m_nLifeGhostKills += counts;
}

void CPlayerObj::SetWeaponKillRecords(const WeaponKillRecords& records) { m_WeaponKills = records; }

// Counts in the first record of the bag; bag numbers out of range are ignored.
void CPlayerObj::AddWeaponKill(int bag) {
    if (bag >= 0 && bag < kBagCount) ++m_WeaponKills[bag][0].nKills;
}

// ---- Mutants

bool CPlayerObj::CheckUseNanoSkill(int skill) {
    const int type = GetGameType();
    if (!IsTransformationGameType(type) && type != kGameTypeVazu6) return false;
    const NanoCharacterBute* const mutant = m_bNano ? GetNanoCharacterBute(m_nNanoCharacterId) : nullptr;
    if (!mutant) return false;
    const int required = GetRequiredSkill(type, m_nNanoCharacterId, *mutant);
    if (required != kAnySkill && skill != required) {
        // The log entry differs by game type, 177 for kGameTypeNano and 178 otherwise; both name
        // the player, the mutant and the skill asked for.
        PrintLogMsg(type == kGameTypeNano ? 177 : 178, GetName(), m_nNanoCharacterId, skill);
        return false;
    }
    // The timer has to see the current time before m_bDone is read, or the flag would be out of
    // date.
    m_NanoSkillTimer.Update(g_pServer->Milliseconds());
    if (!m_NanoSkillTimer.m_bDone) {
        PrintLogMsg(179, GetName(), m_nNanoCharacterId, skill);
        return false;
    }
    // Reached only on success, so refused requests do not lengthen the wait. A negative time is
    // raised to 0, since the unsigned cast would turn it into a very long one.
    m_NanoSkillTimer.Start(static_cast<std::uint32_t>(std::max(HackItemAbuse::GetMaxNanoSkillTime(), 0)));
    return true;
}

// Looks up the skill of the mutant's record and opens a window of its duration plus the allowance
// from HackEscapeWarp. With 500 allowed and a duration of 3000 it lasts 3500. Without a mutant,
// table or row the started flag is not set.
void CPlayerObj::StartSkillMoveWindow() {
    const NanoCharacterBute* const mutant = GetNanoCharacterBute(m_nNanoCharacterId);
    const HostTable* const skills = g_pServer->GetHostTable(kSkillTable);
    const HostRow skill = mutant && skills ? skills->FindRowById(mutant->NanoSkill) : HostRow{};
    if (!skill) return;
    // Adding as double keeps the sum from overflowing an int before it is truncated and held at 0
    // or above.
    const double duration = static_cast<double>(HackEscapeWarp::GetMaxNanoSkillTime()) + skill.Int("duration");
    m_SkillMoveTimer.Start(static_cast<std::uint32_t>(std::max(TruncateToInt32(duration), 0)));
    m_bSkillMoveStarted = true;
}

// Has side effects: the first check of an armed mutant starts the window, and the check that finds
// it over disarms it. After that it returns false until m_bSkillMoveArmed is set again.
bool CPlayerObj::IsSkillMoveWindowOpen() {
    if (!IsTransformationGameType(GetGameType()) || !m_bNano || !m_bSkillMoveArmed) return false;
    const NanoCharacterBute* const mutant = GetNanoCharacterBute(m_nNanoCharacterId);
    if (!mutant || !IsMoveSkill(mutant->NanoSkill)) return false;
    // Starting on the first check, not when armed, means time spent before that check does not use
    // up the window.
    if (!m_bSkillMoveStarted) StartSkillMoveWindow();
    m_SkillMoveTimer.Update(g_pServer->Milliseconds());
    m_bSkillMoveArmed = !m_SkillMoveTimer.m_bDone;
    return m_bSkillMoveArmed;
}

void CPlayerObj::ClearSkillWeaponState() {
    m_bRoundKickArmed = m_bSkillWeapon = false;
    m_nSkillWeaponDuration = m_nSkillWeaponStart = 0;
}

// ---- Weapons and armour

bool CPlayerObj::OwnsWeaponItem(const CWeapon& weapon) {
    const UserInfo* const user = GetUserInUse(tCharacterIndex);
    const WeaponBute* const record = GetWeaponBute(weapon.m_nWeaponId);
    if (!user || !record) return false;
    // Worked out once, as it depends only on the weapon asked about. It needs both the ability in
    // the record's flags and an entry in the replacement table.
    const bool isReplacement =
        ContainsByte10(record->VVIPBuffFlag, kAbilityReplacement) &&
        FindReplacement(g_pServer->GetHostTable(kWeaponReplacementTable), weapon.m_nWeaponId) != -1;
    return std::ranges::any_of(user->tBag, [&](const WeaponBag& bag) {
        return std::ranges::any_of(bag.anWeapon, [&](std::uint16_t weaponId) {
            // Empty bag places are skipped first. A replacement weapon then passes with any weapon
            // in any bag; others need a bag weapon that grants them.
            return weaponId != kNoWeapon && (isReplacement || Grants(weaponId, weapon));
        });
    });
}

// True only if a current weapon with a record has 6 in the last link place and a mounted weapon
// type other than 0.
bool CPlayerObj::IsCurrentWeaponSpecial() {
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    return weapon && weapon->LinkWeaponIndex[3] == kSpecialLinkKind && weapon->MountedWeaponType;
}

/// The average of helmet and body armour, and all extra points.
int CPlayerObj::GetArmorValue() {
    int points = 0, extra = IsAIGameType(GetGameType()) ? m_nAIArmorBonus : 0, count = 0;
    // Index 255 means no armour. The result tells whether a piece was found, so that only pieces
    // really worn enter the average.
    const auto add = [&](std::uint8_t index) {
        const CArmor* const armor = index != 255 ? GetArmor(index) : nullptr;
        if (!armor) return false;
        points += armor->GetArmorPoints();
        extra += armor->GetExtraArmorPoints();
        return true;
    };
    for (const std::uint8_t index : m_anArmorIndex) count += add(index);
    // The result is ignored, so this piece does not raise the divisor.
    add(m_nExtraArmorIndex);
    // Integer division drops the remainder: pieces of 100 and 51 points with 20 extra give 151 / 2
    // + 20 = 95. With no piece counted, only the extra points remain, which also avoids dividing
    // by zero.
    return count > 0 ? points / count + extra : extra;
}

bool CPlayerObj::OnSetWeaponSlotReq(MessageReader message) {
    GAMEPROTO_CS_SET_WEAPONSLOT request;
    const bool isRead = request.Read(message);
    OnSetWeaponSlot(request);
    return isRead;
}

CWeapon* CPlayerObj::GetWeaponChangeWeapon() const { return GetWeapon(m_nSpecialWeapon); }

// Matches the second pending entry only while the first one is empty.
bool CPlayerObj::IsPendingSlotWeapon(std::uint16_t weaponId) const {
    return m_anPendingSlotWeapon[1] == weaponId && m_anPendingSlotWeapon[0] == kNoWeapon;
}

bool CPlayerObj::IsWearSackWeapon(std::uint16_t weaponId) const {
    const UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    return user && std::ranges::any_of(user->tBag, [=](const WeaponBag& bag) {
               // Looks at the first three places of each bag, so a weapon in a later place does
               // not count.
               return std::ranges::count(std::span(bag.anWeapon).first<3>(), weaponId) > 0;
           });
}

void CPlayerObj::RefreshMainWeaponDmzFlag() {
    CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(kTargetSlotPrimary));
    if (!weapon) return;
    // A weapon without a record gets false; its alternate object is cleared either way.
    weapon->m_bDualMag = weapon->m_pRecord && weapon->m_pRecord->DMZType != 0;
    weapon->m_hAlternateObject = {};
}

void CPlayerObj::SetChargeReady() {
    // Without charge weapons both the ready flag and the charge time stay as they were.
    if (!m_bHasChargeWeapons) return;
    m_bChargeReady = true;
    m_fChargeTime = 0;
}

void CPlayerObj::SetLastSpecialThrowTime(std::uint32_t time) { m_nLastAxeThrow = time; }

// ---- What items allow

int CPlayerObj::GetVvipScanLimit() {
    const HostRow row = FindItemAbility(*this, kAbilityScan);
    return row ? Round(row.Real("value_1")) : 0;
}

std::uint32_t CPlayerObj::GetVvipScanWindow() {
    return RoundToMilliseconds(FindItemAbility(*this, kAbilityScan).Real("value_2"));
}

// The value is rounded to whole seconds, so an entry of 2.5 gives 3000 milliseconds.
std::uint32_t CPlayerObj::GetVvipMarkerInterval() {
    return RoundToMilliseconds(FindItemAbility(*this, kAbilityMarker, true).Real("value_2"));
}

// ---- State

void CPlayerObj::StartSuperMode(std::uint8_t slot) {
    CCharacter::StartSuperMode(slot);
    SendToClient(Pack(MSG_SC_NORESPAWN, GAMEPROTO_SC_NORESPAWN{.m_hPlayer = m_hObject, .m_nValue = slot}), {});
}

// The start time is written only on a grab, so it survives the release until the next one.
void CPlayerObj::SetGrabbed(bool grabbed) {
    m_bGrabbed = grabbed;
    if (grabbed) m_fGrabStart = g_pServer->GameTime();
}

// The gauge is held as an integer and as a float; both have to be set to stay in step.
void CPlayerObj::FillTackleGauge() { m_Tackle.m_nGauge = 100, m_Tackle.m_fGauge = 100; }

// Fills the boost points and the round kick gauge together, both to 10000.
void CPlayerObj::FillRoundKickGauge() { m_Boost.m_nPoints = 10000, m_fRoundKickGauge = 10000; }

std::uint8_t CPlayerObj::IsTrickRiding() const {
    return m_bTrickRide && GetGameType() == kGameTypeAI && GetCurrentMapKind() == kMapKindRacing;
}

bool CPlayerObj::QueryRuleForPlayer() { return RuleHook_RacingHook74(this); }

// SetBase is handed pitch before yaw, the reverse of the parameters here.
void CPlayerObj::SetAutoAimRotation(float yaw, float pitch) { HackAutoAim::SetBase(this, pitch, yaw); }

void CPlayerObj::RunPositionCheck() { HackCheckUserPosition::CheckAfterFreezing(this); }

bool CPlayerObj::IsPlainMatchType() const {
    return IsOneOf(GetGameType(), kGameTypeTeamMatch, kGameTypeGhostMatch, kGameTypeSuperSoldierTM);
}

// Easy rooms are limited from entry 17, normal and hard ones from 25: entry 20 is above the limit
// only in easy. Other difficulties have no limit. The room info has to exist, as it is read
// without a check.
bool CPlayerObj::IsAboveRoomLimit(int entry) const {
    switch (GetRoomInfo()->nDifficulty) {
        case kDifficultyEasy: return entry >= 17;
        case kDifficultyNormal:
        case kDifficultyHard: return entry >= 25;
        default: return false;
    }
}
