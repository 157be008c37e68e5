// One client drives the computer players and reports what they do.

#include "ai/server_object_base.h"
#include "character/ai_obj.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/nano_steps.h"
#include "cheat/most_damage.h"
#include "data/nano_character_bute.h"
#include "data/tp_bute.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/attack.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "player/thrower.h"
#include "protocol/ai.h"
#include "protocol/fire.h"
#include "protocol/movement.h"
#include "protocol/presence.h"
#include "protocol/purchase.h"
#include "protocol/weapon.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/shell_state.h"
#include "shell/utils.h"

#include <boost/container/static_vector.hpp>

#include <algorithm>
#include <cmath>

namespace {

// Handlers for acts that need a living character come through here, while position, gun direction
// and damage reports use FindDriven directly and so still work for a dead one.
CCharacter* FindLiving(const CPlayerObj& host, int slot) {
    CCharacter* const character = host.FindDriven(slot);
    return character && character->m_bAlive ? character : nullptr;
}

/// The weapon, if he can hurt somebody with it at once. Explosions are another matter.
const WeaponBute* FindWeaponToHit(const CCharacter& attacker, std::uint16_t weaponId) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    // The id comes from the host's message, so it only counts if it names a skill weapon of the
    // attacker or a part that he carries.
    const bool isHis = IsSkillWeapon(attacker, weaponId) || CarriesPart(attacker, weaponId);
    return weapon && isHis && !OnlyExplodes(*weapon) ? weapon : nullptr;
}

/// Milliseconds between two attacks.
int GetInterval(const WeaponBute& weapon, bool isBlow) {
    // The floor keeps the interval above zero even when the weapon's data gives neither time.
    constexpr int kFastestShot = 50;
    if (isBlow || weapon.WeaponClass == kWeaponClassKnife) return kFastestBlow;
    // A time of zero or less counts as not given. With 120 and 90 the shorter one, 90, applies;
    // with 0 and 90 the larger one, again 90; with 0 and 0 the floor of 50.
    const int single = TruncateToInt32(weapon.ShotInterval), held = weapon.ContinuousShotInterval;
    return std::max(single > 0 && held > 0 ? std::min(single, held) : std::max(single, held), kFastestShot);
}

/// One for each pellet, and one more for whoever stands behind.
bool TakeHit(CCharacter& attacker, const WeaponBute& weapon, bool isBlow) {
    auto* const driven = dynamic_cast<CAIObj*>(&attacker);
    // A weapon with 8 pellets and an interval of 800 may report 16 hits in that time, so each
    // takes 800 / 16 = 50 ms. A pellet count of 0 is taken as 1, which also keeps the division
    // valid.
    const int interval = GetInterval(weapon, isBlow), hits = 2 * std::max<int>(weapon.ShotsPerAmmo, 1);
    return !driven || driven->m_Hits.Take(g_pServer->Milliseconds(), interval / hits, kSlowLine + interval);
}

// Counts whole shots, one for each interval, in m_Shots. TakeHit counts in m_Hits, so shots fired
// and damage reported don't use up each other's allowance. An attacker who isn't a CAIObj has no
// limit.
bool TakeShot(CCharacter& attacker, const WeaponBute& weapon, bool isBlow) {
    auto* const driven = dynamic_cast<CAIObj*>(&attacker);
    return !driven || driven->m_Shots.Take(g_pServer->Milliseconds(), GetInterval(weapon, isBlow), kSlowLine);
}

/// A hit in the wrong place is shown nowhere, and harms nobody: false.
bool Strike(HOBJECT shooter, DamageStruct damage, float mostDamage, ClientHit& hit) {
    LTVector position;
    // The order matters: position holds nothing useful until GetPosition has succeeded, and the
    // distance is measured only after that.
    if (mostDamage > 0 && IsCharacterObject(hit.m_hObject) && g_pServer->GetPosition(hit.m_hObject, position) &&
        VectorDistanceSqr(hit.m_vPoint, position) < kHitDistanceSqr) {
        // The reported amount counts only up to the limit: 80 reported with a limit of 50 does 50.
        // The damage was passed by value, so the caller's copy stays unchanged for the next hit.
        damage.m_fDamageAmount = std::min<float>(hit.m_nDamage, mostDamage);
        damage.m_nHitNode = static_cast<std::int32_t>(hit.m_nHitNode);
        damage.Send(shooter, hit.m_hObject);
        return true;
    }
    // The hit is part of the notice that OnAIClientFire sends afterwards, so the change made here
    // reaches the clients.
    HideHit(hit);
    return false;
}

/// In matches with a hero, his weapon only hurts mutants, and the weapon of a mutant's kind nobody. False: no hit.
bool AdjustForHeroes(const CPlayerObj& host, const CCharacter& victim, DamageStruct& damage) {
    const NanoCharacterBute* const kind = GetNanoCharacterBute(host.m_nNanoCharacterId);
    const bool isOfKind = damage.m_tWeaponType == (kind ? kind->NanoSkillWeaponIndex : kNoWeapon);
    // For a mutant victim the hero's weapon passes with its damage unchanged, and only the weapon
    // of the kind is refused.
    if (victim.m_bNano) return !isOfKind;
    if (damage.m_tWeaponType == GetRoomInfo()->tNano.nHeroWeapon) return false;
    // Unlike a refusal, this returns true, so the damage message is still sent, with an amount of
    // 0.
    if (isOfKind) damage.m_fDamageAmount = 0;
    return true;
}

}  // namespace

// Every handler here starts with this check. It gives null unless this player is the current host
// and the slot holds a computer player that the server doesn't drive itself, so a message from
// another client changes nothing.
CCharacter* CPlayerObj::FindDriven(int slot) const {
    if (tCharacterIndex != g_pSShell->m_nAIController) return nullptr;
    CCharacter* const character = g_pCharacterMgr->GetCharacter(slot);
    if (!character || character->m_nCharacterKind != kCharacterComputer) return nullptr;
    const bool isServerDriven = dynamic_cast<const AIServerObjectBase*>(character);
    return isServerDriven ? nullptr : character;
}

// ---- Movement

void CPlayerObj::OnAIVelAndRot(const GAMEPROTO_CS_AI_VELANDROT& request) {
    CCharacter* const character = FindDriven(request.m_nPlayer);
    if (!character) return;
    // Strike later measures hits on this character from the position set here.
    g_pServer->SetPosition(character->m_hObject, request.m_vPosition);
    character->SendVelocity(request.m_vPosition, request.m_vVelocity, request.m_bRelay, false, true);
}

void CPlayerObj::OnAIAnim(const GAMEPROTO_CS_AI_ANIM& request) {
    CCharacter* const character = FindLiving(*this, request.m_nPlayer);
    // The limit holds for negative rates as well, and a rate that isn't a number fails the
    // comparison and is dropped.
    if (character && std::abs(request.m_fRate) <= kMaxAnimationRate)
        character->StartAnimation(request.m_nAnimation, request.m_nTracker, request.m_bLooping, request.m_bInZone,
                                  request.m_nAction, 0, request.m_fRate);
}

void CPlayerObj::OnAIGunDirRot(const GAMEPROTO_CS_AI_GUNDIRROT& request) {
    CCharacter* const character = FindDriven(request.m_nPlayer);
    const LTVector& angles = request.m_vDirection;
    if (character) character->SetGunDirection({angles.x, angles.y, angles.z});
}

// ---- Weapons

void CPlayerObj::OnAIAmmoReload(const GAMEPROTO_CS_AI_AMMORELOAD& request) {
    if (CCharacter* const character = FindLiving(*this, request.m_nPlayer)) character->OnReload();
}

void CPlayerObj::OnAIChangeWeapon(const GAMEPROTO_CS_AI_REQ_CHANGEWEAPON& request) {
    CCharacter* const character = FindLiving(*this, request.m_nPlayer);
    if (!character) return;
    CWeapon* const old = character->m_pWeapon;
    // Shots not yet counted are settled before the change. The host's clip count is used only if
    // the weapon in hand belongs to the slot he names, and it can only lower the count: 12 against
    // 20 here spends 8, while 25 is ignored.
    if (old && old->m_pRecord && old->m_pRecord->TargetSlot == request.m_nOldSlot && request.m_nClip < old->m_nClip) {
        const int spent = old->m_nClip - request.m_nClip;
        RememberGrenades(*character, *old, spent);
        old->ConsumeAmmo(spent);
    }

    const CWeapon* const next = GetWeapon(character->GetWeaponSlotItem(request.m_nSlot));
    const bool isThrown = request.m_nSlot >= kTargetSlotThrowable1 && request.m_nSlot <= kTargetSlotThrowable3;
    // An empty throwable can't be drawn, but other weapons can. Ammunition settled above stays
    // spent even if the change is refused here.
    if (!next || (isThrown && !next->HasReserveAmmoForShot() && !next->HasClipAmmoForShot())) return;
    character->ChangeWeapon(request.m_nSlot);
    character->SendWeaponSlotInfoToClient(0);
    character->SendAIShotInfo();
}

/// The host isn't charged, but must be able to pay.
void CPlayerObj::OnAIBuyWeapon(const GAMEPROTO_CS_AI_BUYWEAPON& request) {
    CCharacter* const character = FindLiving(*this, request.m_nPlayer);
    if (!character || !g_pRoundMgr || !(g_pRoundMgr->GetBuyTimeLeft(request.m_nPlayer) > 0)) return;
    const WeaponBute* const weapon = GetWeaponBute(request.m_nWeaponId);
    // This object is the host, so the price is compared with his money, not with the computer
    // player's.
    if (!weapon || m_nGameMoney < weapon->WeaponPrice) return;
    // The computer player gets the money before BuyWeapon runs, because the purchase is made in
    // his name.
    if (const TPBute* const prices = GetTPBute()) character->AddGameMoney(static_cast<std::uint16_t>(prices->MaxTP));
    if (character->BuyWeapon(request.m_nWeaponId, 0)) {
        character->SendWeaponSlotInfoToClient(0);
        character->SendAIShotInfo();
    }
    // Sent even if the purchase fails, since his money may have changed already.
    character->SendAIScore();
}

// ---- Damage

void CPlayerObj::OnAIClientFire(const GAMEPROTO_CS_AI_CLIENTFIRE& request) {
    m_nKillsSinceFire = 0;
    CCharacter* const shooter = FindLiving(*this, request.m_nPlayer);
    const WeaponBute* const weapon = shooter && shooter->m_pWeapon ? shooter->m_pWeapon->m_pRecord : nullptr;
    if (!weapon || !g_pRoundMgr || g_pRoundMgr->m_bTeamChange) return;
    // The ammunition comes from the weapon in hand, while the damage further down goes by the
    // weapon id in the request. Knife attacks and weapons with unlimited ammunition use none.
    if (weapon->UnlimitedAmmo == 0 && !request.m_bKnifeAttack) {
        if (!shooter->m_pWeapon->ConsumeShot()) return;
        if (OnlyExplodes(*weapon)) RememberGrenades(*shooter, *shooter->m_pWeapon, weapon->ShotMinusAmmo);
    }
    // Written as a negated comparison so that a position that isn't a number is refused too. The
    // shot has already been paid for by then.
    if (!(VectorDistanceSqr(request.m_vPosition, shooter->GetPosition()) < kMuzzleDistanceSqr)) return;

    const HOBJECT object = shooter->m_hObject;  // a hit may end the shooter himself
    const WeaponBute* const fired = FindWeaponToHit(*shooter, request.m_nWeaponId);
    // A shot that may not hurt is still shown to the clients: its limit is 0, so Strike hides its
    // hits.
    const bool hurts = fired && TakeShot(*shooter, *fired, request.m_bKnifeAttack);
    const float mostDamage = hurts ? GetMostDamage(*shooter, *fired, request.m_bKnifeAttack) : 0;
    if (hurts && AlsoExplodes(*fired))
        NoteLaunch(*shooter, {.weaponId = fired->WeaponId, .start = request.m_vPosition});
    // Amount and hit node are left open here, because Strike fills them in for each hit.
    const DamageStruct damage{.m_tWeaponType = request.m_nWeaponId,
                              .m_eDamageType = request.m_bKnifeAttack ? kDamageMelee : kDamageShot,
                              .m_bKnifeAttack = request.m_bKnifeAttack};
    GAMEPROTO_SC_FIRE notice{.m_nPlayer = request.m_nPlayer,
                             .m_hShooter = object,
                             .m_nWeaponId = request.m_nWeaponId,
                             .m_vDirection = request.m_vDirection,
                             .m_nBulletCount = request.m_nBulletCount,
                             .m_Bullets = request.m_Bullets,
                             .m_bKnifeAttack = request.m_bKnifeAttack,
                             .m_vPosition = request.m_vPosition};
    int bullets = fired ? std::max<int>(fired->ShotsPerAmmo, 1) : 0;
    for (ClientBullet& bullet : notice.Bullets()) {
        // Only as many bullets as the weapon has pellets can do harm. With 8 pellets and 10
        // bullets reported, the first 8 get the full limit and the last 2 get 0.
        const float most = bullets-- > 0 ? mostDamage : 0;
        boost::container::static_vector<HOBJECT, 4> harmed;  // each bullet harms everybody once
        for (ClientHit& hit : bullet.Hits()) {
            const bool isRepeated = std::ranges::find(harmed, hit.m_hObject) != harmed.end();
            // Only hits that did harm are remembered, so a misplaced one doesn't use up the
            // victim's turn for this bullet.
            if (!isRepeated && Strike(object, damage, most, hit)) harmed.push_back(hit.m_hObject);
        }
    }
    SendToClient(Pack(MSG_SC_FIRE, notice), {});
}

namespace {

/// What he does to somebody with that weapon at most. 0: it can't be.
float GetMostReportedDamage(const CPlayerObj& reporter, CCharacter& attacker, const CCharacter& victim,
                            const GAMEPROTO_CS_AI_DAMAGE& request) {
    constexpr float kLongestBlow = 1000;  // cm, with what both have moved since
    const WeaponBute* const weapon = FindWeaponToHit(attacker, request.m_nWeaponId);
    // Explosions, weapons that can't hit directly and attackers who have died since are judged by
    // an earlier launch instead of by the weapon now.
    if (!weapon || !attacker.m_bAlive || request.m_nDamageType == kDamageExplosion) {
        const auto cause = TakeLaunchHit(reporter, attacker.tCharacterIndex, request.m_nWeaponId, victim.m_hObject);
        // Rounded up, so that a cause of 37.2 still allows a reported 38.
        return cause ? std::ceil(cause->damage) : 0;
    }
    const bool isBlow = request.m_bKnifeAttack || weapon->WeaponClass == kWeaponClassKnife;
    LTVector place;
    g_pServer->GetPosition(victim.m_hObject, place);
    if (isBlow && VectorDistance(attacker.GetPosition(), place) > kLongestBlow) return 0;
    // TakeHit comes last, so a blow from too far away doesn't use up the allowance.
    return TakeHit(attacker, *weapon, isBlow) ? GetMostDamage(attacker, *weapon, request.m_bKnifeAttack) : 0;
}

}  // namespace

// The attacker may be dead, because what he launched can still hit. The host's amount is only a
// claim: GetMostReportedDamage sets the limit, and a limit of 0 drops the report.
void CPlayerObj::OnAIDamage(const GAMEPROTO_CS_AI_DAMAGE& request) {
    CCharacter* const attacker = FindDriven(request.m_nAttacker);
    if (!attacker || !IsDamageOn() || !g_pRoundMgr->m_bRoundStarted) return;
    attacker->m_nLastDamageTaken = 0;
    const CCharacter* const victim = g_pCharacterMgr->GetCharacter(request.m_nVictim);
    if (!victim) return;
    const float most = GetMostReportedDamage(*this, *attacker, *victim, request);
    if (!(most > 0)) return;
    DamageStruct damage{.m_fDamageAmount = std::min<float>(request.m_nDamage, most),
                        .m_tWeaponType = request.m_nWeaponId,
                        .m_eDamageType = GetClaimedDamageType(request.m_nDamageType),
                        .m_bNoDamageNotice = true,
                        .m_bKnifeAttack = request.m_bKnifeAttack};
    // Runs after the limit has been applied, so it can only refuse the hit or bring it down to 0.
    if (GetGameType() == kGameTypeNano3 && !AdjustForHeroes(*this, *victim, damage)) return;
    damage.Send(attacker->m_hObject, victim->m_hObject);
}
