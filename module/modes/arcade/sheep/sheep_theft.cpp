// Who dies loses his sheep: some to his killer, the others are free again.

#include "character/damage_types.h"
#include "data/weapon_bute.h"
#include "data/weapon_ids.h"
#include "modes/arcade/sheep/kinds.h"
#include "modes/arcade/sheep/manager.h"
#include "modes/arcade/sheep/player.h"
#include "modes/arcade/sheep/rule.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int kBestRanks = 3;  // whoever isn't among them takes everything from those who are

// False without a weapon, so callers may use the weapon after it.
bool IsMelee(const WeaponBute* weapon) { return weapon && weapon->TargetSlot == kTargetSlotMelee; }

}  // namespace

void GamePlayer_SheepMode::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // The base may leave him alive or find him dead already. Comparing before and after lets just
    // the blow that kills him cost him his sheep.
    const bool wasAlive = m_bAlive;
    GatheringPlayer::OnDeath(killer, blow);
    if (!wasAlive || m_bAlive) return;
    // Who kills himself has no killer, so all his sheep go free.
    if (killer == this) killer = nullptr;
    const bool hadSheep = CountCarried() > 0;
    if (hadSheep) {
        // A grenade of somebody who is dead himself steals nothing: he would keep them until his respawn.
        auto* const thief = dynamic_cast<GamePlayer_SheepMode*>(killer);
        LoseSheep(thief && thief->m_bAlive ? thief : nullptr, blow);
    } else if (killer && !m_bKilledCarrier) {
        ++m_nDeathCount;
    }
    // The order matters: in the final phase the exchange isn't reached, and the curse stays.
    // Before it, the curse ends here and the armour comes back.
    if (!GameRule_SheepMode::GetInstance().m_bFinalPhase && std::exchange(m_bCursed, false)) SetArmourEquipped(true);
    if (hadSheep || m_fHiddenStart) SetHiddenIcon(false);
}

// How many normal sheep change hands. It is one if the victim's bit is set in the thief's
// m_Attackers, else two, but all for a melee kill or when an outsider kills one of the best.
int GamePlayer_SheepMode::CountSheepFor(const GamePlayer_SheepMode& thief, const DeathBlow& blow) const {
    const int normal = CountCarried(kSheepNormal);
    int stolen = std::min(thief.m_Attackers.test(tCharacterIndex) ? 1 : 2, normal);
    if (IsMelee(blow.m_pWeapon) || IsOneOf(blow.m_nDamageType, kDamageKick, kDamageMelee) ||
        (m_nRank <= kBestRanks && thief.m_nRank > kBestRanks))
        stolen = normal;
    // The thief's free places are the limit: of 5 sheep won with a knife he gets 3 if he has room
    // for 3, and none if he is full.
    return std::clamp(kMostSheep - thief.CountCarried(), 0, stolen);
}

void GamePlayer_SheepMode::LoseSheep(GamePlayer_SheepMode* thief, const DeathBlow& blow) {
    GameRule_SheepMode& rule = GameRule_SheepMode::GetInstance();
    // A copy, so that the changes of owner below don't disturb the loop.
    const std::vector<CSheepBase*> carried = GetCarried();
    m_nLost += static_cast<int>(carried.size());
    // Counted before any sheep changes its owner, since it depends on what both carry now. It
    // covers normal sheep alone, and so does m_nStolen.
    int toSteal = thief ? CountSheepFor(*thief, blow) : 0;
    if (thief) thief->m_nStolen += toSteal;

    std::vector<KnownSheep> stolen;
    std::vector<CSheepBase*> lost;
    for (CSheepBase* const sheep : carried) {
        const int kind = sheep->GetKind();
        // Normal sheep go over until the count is used up, gold ones without a limit but just in
        // the gold game. Other kinds always go free.
        const bool isStolen = thief && ((kind == kSheepNormal && toSteal > 0) ||
                                        (kind == kSheepGold && rule.m_nMinigame == kMinigameGold));
        if (!isStolen) {
            lost.push_back(sheep);
            continue;
        }
        if (kind == kSheepNormal) --toSteal;
        stolen.emplace_back(*sheep);
        sheep->SetOwner(thief->m_hObject);
    }
    const bool isSpecial = IsMelee(blow.m_pWeapon) && blow.m_pWeapon->WeaponId == kSheepWeapon;
    if (!stolen.empty()) SendSheepFollow(stolen, thief->tCharacterIndex, tCharacterIndex, isSpecial);
    if (!lost.empty()) LetGo(lost);

    if (thief) {
        // Spares the thief: his own next death then doesn't add to his m_nDeathCount.
        thief->m_bKilledCarrier = true;
        // Without a thief the count is not raised but goes back to 0 at a multiple of
        // m_nWolfDeaths: with 3, at 3 or 6. The check for more than 0 keeps the remainder from
        // dividing by zero.
        if (!m_bKilledCarrier) ++m_nDeathCount;
    } else if (rule.m_nWolfDeaths > 0 && m_nDeathCount % rule.m_nWolfDeaths == 0) {
        m_nDeathCount = 0;
    }
    m_Attackers.reset();
    m_bKilledCarrier = false;
}
