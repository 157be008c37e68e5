// Defusing the bomb, and the money of the money match.

#include "character/find_character.h"
#include "character/senders.h"
#include "character/weapon_steps.h"
#include "data/tp_bute.h"
#include "data/weapon_bute.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "rules/player_records.h"
#include "shell/globals.h"
#include "shell/log.h"

#include <algorithm>

namespace {

/// The dead can't, and those who have planted it would only keep the others from it.
bool MayDefuse(const CCharacter& character) {
    // Both callers' needs meet here: the explosive must exist, as its planter's team is read
    // without a test.
    const std::uint8_t team = GetTeamOfSlotIndex(character.tCharacterIndex);
    return character.m_bAlive && (team == kNoTeam || team != g_pExplosive->m_nPlanterTeam);
}

}  // namespace

bool CCharacter::OnReqCanDefuseC4() {
    // Tests on this side come first; StartDefuse is then asked with the user number and the place,
    // and may still refuse.
    if (!g_pExplosive || !MayDefuse(*this)) return false;
    if (!g_pExplosive->StartDefuse(GetUserNumberOfCharacter(this), GetPosition())) return false;
    SendPlaySound("DefuseStart", m_hObject);
    return true;
}

void CCharacter::OnCancelDefuseC4() {
    if (g_pExplosive) g_pExplosive->CancelDefuse(GetUserNumberOfCharacter(this));
}

void CCharacter::StopDefusing() {
    if (!g_pExplosive || !g_pExplosive->IsDefusingUser(tCharacterIndex)) return;
    if (auto* const player = dynamic_cast<CPlayerObj*>(this))
        player->CancelDefuse();
    else
        OnCancelDefuseC4();
}

bool CCharacter::OnDefuseC4Success() {
    const int userNumber = GetUserNumberOfCharacter(this);
    // Nothing is booked before this test, so a refusal leaves score, money and match record
    // untouched.
    if (!g_pExplosive || !g_pExplosive->IsDefusedBy(userNumber)) return false;

    if (userNumber != -1) {
        m_nUsn = userNumber;
        PrintLog(PrintLevel::Information, "USE_ROUND_MVP : Usn : %d, C4 Defuse User!", m_nUsn);
        m_bDefusedThisLife = true;
        m_tMatchRecord.m_bDefusedBomb = true;
    }
    // The defuse may end the round, and the match with its report.
    ++m_tScore[kScoreBombsDefused];
    // The reward is the same price entry, C4TP, that planting pays.
    if (const TPBute* const prices = GetTPBute()) AddGameMoney(static_cast<std::uint16_t>(prices->C4TP));
    g_pExplosive->DefuseSuccess(userNumber);
    return true;
}

void CCharacter::AddGameMoney(std::uint16_t amount) {
    const TPBute* const prices = GetTPBute();
    if (GetGameType() != kGameTypeMoneyMatch || !prices) return;
    const int limit = static_cast<std::uint16_t>(prices->MaxTP);
    // The sum is formed as int, so it can't wrap at 65535 before the limit cuts it. With 15900 in
    // hand, 300 more and a limit of 16000, he ends with 16000.
    m_nGameMoney = static_cast<std::uint16_t>(std::min(m_nGameMoney + amount, limit));
}

// Works out the whole purchase first and changes money and weapon only at the end, so each refusal
// leaves both as they were.
int CCharacter::BuyAmmo(int slot, bool full) {
    enum Answer { kBought = 0, kTooLittleMoney = 1, kNothingToBuy = 3, kNotPossible = 4 };
    const bool isGun = IsOneOf(slot, kTargetSlotPrimary, kTargetSlotSecondary);
    CWeapon* const weapon = m_bAlive && isGun ? GetWeapon(GetWeaponSlotItem(slot)) : nullptr;
    const WeaponBute* const record = weapon ? GetWeaponBute(weapon->m_nWeaponId) : nullptr;
    const int magazine = record ? weapon->GetMaxClip() : 0;
    // The dead, other slots, an empty slot and a weapon without a record all arrive here with 0.
    // This also keeps the division below from dividing by zero.
    if (magazine <= 0) return kNotPossible;

    const int maxReserve = weapon->GetMaxReserveAmmo();
    const int missing = std::max(maxReserve - weapon->m_nReserve, 0);
    // The clip is filled in a full purchase, or when the reserve has no room left. Otherwise the
    // rounds go into the reserve alone.
    const bool fillsClip = (missing == 0 || full) && weapon->m_nClip < magazine;
    if (missing == 0 && !fillsClip) return kNothingToBuy;

    const int bought = full ? missing : std::min(missing, magazine);
    // A started magazine costs a whole one. With magazines of 30, a reserve of 50 out of 90 and a
    // clip of 12, a full purchase buys 40 rounds: (40 + 29) / 30 = 2, and 1 for the clip makes 3.
    // A purchase that isn't full buys 30 rounds for 1.
    const int magazines = (bought + magazine - 1) / magazine + fillsClip;
    const int price = magazines * record->AmmoPrice;
    if (m_nGameMoney < price) return kTooLittleMoney;

    m_nGameMoney = static_cast<std::uint16_t>(m_nGameMoney - price);
    // Never above the maximum, as bought is at most what was missing.
    if (bought > 0) weapon->SetReserveAmmo(weapon->m_nReserve + bought);
    if (fillsClip) weapon->SetClipAmmo(magazine);
    return kBought;
}
