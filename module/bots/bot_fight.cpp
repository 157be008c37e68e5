// A bot's shots, blows and grenades, and its weapons.
#include "ai/gun_damage.h"
#include "bots/animation.h"
#include "bots/bot.h"
#include "bots/map_info.h"
#include "bots/other_bots.h"
#include "bots/table_agent.h"
#include "character/aim.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "protocol/fire.h"
#include "protocol/throwing.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kNextWeapon = kWeaponSlots;  // no slot: the next one that holds a weapon

using TableAgent::BotTableHostAgent;

bool IsGun(const WeaponBute& weapon) {
    return weapon.TargetSlot == kTargetSlotPrimary || weapon.TargetSlot == kTargetSlotSecondary;
}

/// For the clients: one bullet has hit somebody.
void ShowHit(ClientBullet& bullet, HOBJECT victim, int hitPart) {
    constexpr std::uint8_t kBody = 1;
    bullet.m_nHitCount = 1;
    bullet.m_Hits[0] = {.m_nHitKind = kBody, .m_hObject = victim, .m_nHitNode = static_cast<std::uint32_t>(hitPart)};
    g_pServer->GetPosition(victim, bullet.m_Hits[0].m_vPoint);
}

GAMEPROTO_SC_FIRE MakeNotice(AIServerObject_Bot& bot, std::uint16_t weaponId) {
    return {.m_nPlayer = bot.tCharacterIndex,
            .m_hShooter = bot.m_hObject,
            .m_nWeaponId = weaponId,
            .m_vDirection = GetRotationForward(bot.m_rRotation),
            .m_vPosition = bot.GetPosition()};
}

void RaiseAim(LTRotation& aim, float degrees) { RotateAroundAxis(aim, GetRotationRight(aim), -InRadians(degrees)); }

}  // namespace

// ---- Bursts

void AIServerObject_Bot::StartBurst(int shots) {
    // A positive number begins a new burst and replaces one still going on; 0 comes from
    // UpdateFight and goes on with the old one. StartBurst(3) fires at once with 2 left, the
    // timer's end brings a shot with 1 left, and the third leaves 0 and clears the timer.
    if (shots > 0) m_Fight.m_nBurstShots = shots;
    const WeaponBute* const weapon = GetWeaponRecord();
    if (m_Fight.m_nBurstShots <= 0 || !weapon) return;
    --m_Fight.m_nBurstShots;
    // An interval of 0 would give -1, which as an unsigned number is a wait of weeks, so it is
    // held at 0.
    m_Fight.m_ShotTimer.Start(static_cast<std::uint32_t>(std::max(TruncateToInt32(weapon->ShotInterval - 1), 0)));
    const bool isSingle = weapon->GunAttributes[kLeftClickFlags] & WeaponFlag::SingleFire;
    // The burst goes on while a shot succeeds, shots are left and the weapon isn't a single-fire
    // one. Otherwise count and timer are both cleared, so that UpdateFight has nothing to go on
    // with.
    if (FireOnce() && m_Fight.m_nBurstShots > 0 && !isSingle) return;
    m_Fight.m_nBurstShots = 0;
    m_Fight.m_ShotTimer = {};
}

bool AIServerObject_Bot::FireOnce() {
    const HOBJECT target = m_Fight.m_hTarget;
    const CCharacter* const enemy = FindCharacterById(target);
    if (!CanAct() || !g_pServer->IsActive(target) || (enemy && !enemy->IsAlive())) return false;
    switch (GetWeaponSlotClass()) {
        case kTargetSlotPrimary:
        case kTargetSlotSecondary: return FireAt(target);
        case kTargetSlotMelee: return StartMeleeAttack(target, false);
        case kTargetSlotThrowable1:
        case kTargetSlotThrowable2:
        case kTargetSlotThrowable3: {
            const CWeapon& grenades = *GetActiveWeapon();
            // Clip and reserve are added up because LaunchGrenade may reload before it uses a
            // grenade. ThrowGrenade returns false after a throw as well, so a smaller sum is what
            // tells a throw from a refusal.
            const int count = grenades.m_nClip + grenades.m_nReserve;
            if (ThrowGrenade()) return true;
            const bool hasThrown = grenades.m_nClip + grenades.m_nReserve < count;
            StartWeaponChange(hasThrown ? kNextWeapon : kTargetSlotPrimary);  // a gun for who can't throw that way
            return false;
        }
        default: return false;
    }
}

// A reload, a weapon change or a busy animation holds the bot back. A shooting animation doesn't,
// or else it would delay the next shot of a burst.
bool AIServerObject_Bot::CanAct() const {
    const BotAnimationController* const animation = GetAnimation();
    return !m_Fight.m_ReloadTimer.IsRunning() && !m_Fight.m_WeaponTimer.IsRunning() &&
           !(animation && animation->IsBusy() && !animation->IsShooting());
}

// The base chance is halved at the tuning's distance; the aim error is then taken off, and a
// blinded bot keeps a tenth of the rest. With distance 20, base 0.5 and error 5, a target at 20 m
// gives 100 * 20 * 0.5 / 40 - 5 = 20, or 2 when blinded. A result below 1 can't hit, one of 100 or
// more can't miss.
bool AIServerObject_Bot::RollHit(float metres) const {
    const BotTuning& tuning = GetTuning();
    const auto distance = static_cast<float>(tuning.m_nHitChanceDistance);
    float chance = 100 * distance * tuning.m_fHitChanceBase / (metres + distance);
    chance -= static_cast<float>(m_Fight.m_nAimError);
    if (IsBlinded()) chance *= 0.1f;
    return static_cast<float>(GetRandomInt(1, 100)) <= chance;
}

// ---- Guns

bool AIServerObject_Bot::FireAt(HOBJECT target) {
    CWeapon* const weapon = GetActiveWeapon();
    if (!weapon || !weapon->m_pRecord || !IsGun(*weapon->m_pRecord)) return false;
    // The hits can end this life of the bot. The count is kept to notice that afterwards, before
    // the weapon is touched again.
    const std::uint32_t life = m_nRespawnCount;
    const bool fires = weapon->ConsumeShot();
    if (fires) FirePellets(target, *weapon);
    if (!IsInLife(life)) return fires;
    // This is asked after a refused shot too, so an empty clip leads to a reload, and a weapon
    // with nothing left to a change.
    if (!weapon->HasAmmoForShot()) {
        StartWeaponChange(kNextWeapon);
    } else if (!weapon->HasClipAmmoForShot()) {
        StartReload(*weapon);
    }
    return fires;
}

void AIServerObject_Bot::FirePellets(HOBJECT target, const CWeapon& weapon) {
    const WeaponBute& record = *weapon.m_pRecord;
    // Copied before the first hit, so that the pellets go to one victim even if the bot's target
    // changes meanwhile.
    const HOBJECT victim = m_Fight.m_hTarget;
    GAMEPROTO_SC_FIRE notice = MakeNotice(*this, weapon.m_nWeaponId);
    // The notice has room for a fixed number of bullets. Pellets beyond it still do damage in the
    // loop below but aren't shown to the clients.
    notice.m_nBulletCount =
        static_cast<std::uint8_t>(std::min<std::size_t>(record.ShotsPerAmmo, notice.m_Bullets.size()));
    LTVector place = notice.m_vPosition;
    g_pServer->GetPosition(target, place);
    const float metres = VectorDistance(place, notice.m_vPosition) / 100;
    const float damage = GetDamageAt(record, metres);

    const std::uint32_t life = m_nRespawnCount;
    DamageStruct hit{.m_tWeaponType = weapon.m_nWeaponId, .m_eDamageType = kDamageShot};
    // Each pellet rolls and picks its part by itself. With a damage of 20, a part factor of 0.5
    // gives 10 before AdjustHit; what is below 1 after it, or not a number, is dropped.
    for (std::size_t pellet = 0; pellet < record.ShotsPerAmmo; ++pellet) {
        if (!RollHit(metres)) continue;
        hit.m_nHitNode = BotTableHostAgent::GetInstance().PickHitPart(*this);
        hit.m_fDamageAmount = damage * GetPartFactor(record.DamageRatioPerNode, hit.m_nHitNode);
        AdjustHit(hit);
        if (!(hit.m_fDamageAmount >= 1)) continue;
        if (pellet < notice.m_Bullets.size()) ShowHit(notice.m_Bullets[pellet], victim, hit.m_nHitNode);
        hit.Send(m_hObject, victim);
    }
    // The notice below goes out after a complete miss or the end of this life too; just the
    // animation needs the life that fired.
    if (IsInLife(life)) GetAnimation()->PlayShot();
    RuleHook_OnPlayerFire(this, hit);
    SendToClient(Pack(MSG_SC_FIRE, notice), {});
}

// ---- Reloads, and other weapons

void AIServerObject_Bot::SetReloadTime(int milliseconds) {
    // UpdateFight calls GoOnReloading when this time is over, and until then CanAct refuses.
    m_Fight.m_ReloadTimer.Start(static_cast<std::uint32_t>(milliseconds));
}

void AIServerObject_Bot::StartReload(const CWeapon& weapon) {
    const bool isByShell = weapon.m_pRecord->GunAttributes[kReloadFlags] & WeaponFlag::HasGV3Motion;
    m_Fight.m_nReloadState = isByShell ? 0 : -1;
    // No more than fit and no more than there are: 5 in a clip of 8 with 2 in reserve gives 2.
    m_Fight.m_nShellsToLoad = std::min<int>(weapon.GetMaxClip() - weapon.m_nClip, weapon.m_nReserve);
    if (GetAnimation()) GetAnimation()->PlayReload(m_Fight.m_nReloadState);
}

void AIServerObject_Bot::GoOnReloading() {
    constexpr int kLastStep = 2;
    CWeapon* const weapon = GetActiveWeapon();
    if (!weapon || !weapon->m_pRecord || !weapon->HasReserveAmmoForShot()) return;
    if (!(weapon->m_pRecord->GunAttributes[kReloadFlags] & WeaponFlag::RepeatReload)) {
        weapon->Reload();
        return;
    }
    int& state = m_Fight.m_nReloadState;
    if (state == 0 || state == 1) {
        // With 2 shells to load, the calls give state 1, 1 and then 2; the next call finds 2 and
        // moves the rounds. The count is read before it goes down.
        state = m_Fight.m_nShellsToLoad-- >= 1 ? 1 : kLastStep;
        if (GetAnimation()) GetAnimation()->PlayReload(state);
        return;
    }
    // The rounds move in one go after the last step, so shell by shell a reload broken off earlier
    // changes neither clip nor reserve. They are worked out again from the present counts, whose
    // sum stays the same.
    const int rounds = std::min<int>(weapon->GetMaxClip() - weapon->m_nClip, weapon->m_nReserve);
    if (rounds < weapon->GetAmmoPerShot()) return;
    weapon->SetClipAmmo(weapon->m_nClip + rounds);
    weapon->SetReserveAmmo(weapon->m_nReserve - rounds);
}

void AIServerObject_Bot::StartWeaponChange(int slot) {
    constexpr std::uint32_t kChangeTime = 700;  // ms
    if (slot < kTargetSlotPrimary || slot > kTargetSlotMelee) {
        // Slots are searched upwards from the one in hand, and empty ones are passed over. From
        // melee the search runs out at once and ends at the first throwable slot if that has ammo,
        // else at primary.
        slot = GetCurrentWeaponSlot() + 1;
        while (slot <= kTargetSlotMelee && GetWeaponSlotItem(slot) == kNoWeapon) ++slot;
        if (slot > kTargetSlotMelee)  // all grenades, and then a gun again
            slot = HasAmmoInSlot(kTargetSlotThrowable1) ? kTargetSlotThrowable1 : kTargetSlotPrimary;
    }
    m_Fight.m_nNextSlot = FindUsableSlot(slot);
    m_Fight.m_WeaponTimer.Start(kChangeTime);
}

bool AIServerObject_Bot::TakeWeapon(int slot) {
    // A change still under way is called off, or its end would put another weapon in hand later.
    m_Fight.m_WeaponTimer = {};
    return SetCurrentWeapon(slot, {.m_bHideOld = true, .m_bResetModes = true});
}

void AIServerObject_Bot::FinishWeaponChange() {
    const bool isNew = TakeWeapon(m_Fight.m_nNextSlot);
    const bool stands = m_Walk.m_vVelocity == LTVector{};  // or else its next step shows the weapon
    if (isNew && stands && GetAnimation()) GetAnimation()->PlayIdle(IsCrouching(), false);
}

void AIServerObject_Bot::UpdateFight() {
    if (HasJustEnded(m_Fight.m_ShotTimer)) StartBurst(0);
    if (HasJustEnded(m_Fight.m_ReloadTimer)) GoOnReloading();
    if (HasJustEnded(m_Fight.m_WeaponTimer)) FinishWeaponChange();
}

bool AIServerObject_Bot::HasAmmoInSlot(int slot) const {
    const CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(slot));
    return weapon && weapon->HasAmmoForShot();
}

bool AIServerObject_Bot::HasThrowable() const {
    return HasAmmoInSlot(kTargetSlotThrowable1) || HasAmmoInSlot(kTargetSlotThrowable2) ||
           HasAmmoInSlot(kTargetSlotThrowable3);
}

bool AIServerObject_Bot::IsHoldingThrowable() const {
    // The ammo may be in another throwable slot than the one in hand.
    return HasThrowable() &&
           IsOneOf(GetWeaponSlotClass(), kTargetSlotThrowable1, kTargetSlotThrowable2, kTargetSlotThrowable3);
}

// ---- Blows

bool AIServerObject_Bot::StartMeleeAttack(HOBJECT /*target*/, bool isFar) {
    const WeaponBute* const weapon = GetWeaponRecord();
    if (!weapon || weapon->TargetSlot != kTargetSlotMelee) return false;
    constexpr std::array kKinds{kFirstBlow, kSecondBlow, kBigShot};
    // This picks and plays the motion; the damage is worked out in MeleeHit. A near blow is one of
    // three kinds, the big one among them: a draw of 7 gives 7 % 3 = 1, the second blow.
    const int kind = isFar ? kBigShot : kKinds[static_cast<std::size_t>(Rand()) % kKinds.size()];
    if (GetAnimation()) GetAnimation()->PlayMelee(weapon->WeaponId, kind);
    return true;
}

void AIServerObject_Bot::MeleeHit(int attackKind) {
    const WeaponBute* const weapon = GetWeaponRecord();
    if (!weapon || weapon->TargetSlot != kTargetSlotMelee) return;
    const bool isBig = attackKind == kBigShot;
    float reach = isBig ? weapon->KnifeBigshotRange[0] : weapon->KnifeNormalRange[0];
    if (attackKind == kSecondBlow && weapon->KnifeNormalRangeCount > 1) reach = weapon->KnifeNormalRange[1];
    const float cosineLimit = isBig ? weapon->KnifeBigshotAngle[0] : weapon->KnifeNormalAngle[0];
    const bool isStab = weapon->GunAttributes[kRightClickFlags] & WeaponFlag::Stab;

    DamageStruct hit{.m_tWeaponType = weapon->WeaponId, .m_eDamageType = kDamageMelee, .m_bKnifeAttack = true};
    // Part and damage are worked out once for the whole blow, while sight and luck are tried for
    // each enemy in reach.
    hit.m_nHitNode = BotTableHostAgent::GetInstance().PickHitPart(*this);
    hit.m_fDamageAmount =
        GetPartFactor(isStab ? weapon->GunKnifeDamageRatioPerNode : weapon->DamageRatioPerNode, hit.m_nHitNode) *
        (isBig ? weapon->KnifeBigshotAmmoDamage[0] : weapon->KnifeNormalAmmoDamage[0]);
    GAMEPROTO_SC_FIRE notice = MakeNotice(*this, weapon->WeaponId);
    notice.m_bKnifeAttack = true;
    const std::uint32_t life = m_nRespawnCount;
    for (const HOBJECT enemy : FindEnemiesAround(*this, reach)) {
        if (!IsInLife(life)) break;
        if (!CanSeeTarget(enemy, -1, cosineLimit) || !RollHit(0) || !(hit.m_fDamageAmount > 0)) continue;
        if (notice.m_nBulletCount < notice.m_Bullets.size())
            ShowHit(notice.m_Bullets[notice.m_nBulletCount++], enemy, hit.m_nHitNode);
        hit.Send(m_hObject, enemy);
    }
    SendToClient(Pack(MSG_SC_FIRE, notice), {});
}

// ---- Grenades

LTVector AIServerObject_Bot::GetThrowStart(const LTRotation& aim) const {
    LTVector start;
    LTRotation rotation;
    g_pServer->GetPosition(m_hObject, start);
    g_pServer->GetRotation(m_hObject, rotation);
    // If body and aim are level and face the same way, this is 22 units to the right, 100 up and
    // 50 ahead.
    return start + 2 * GetRotationRight(rotation) + LTVector{0, 100, 0} + 50 * GetRotationForward(aim) +
           20 * GetRotationRight(aim);
}

bool AIServerObject_Bot::ThrowGrenade() {
    constexpr float kFreeWay = 1500, kSteepest = 0.8f;
    constexpr float kThrowAngle = 11.25f, kAngleStep = 5;
    const CWeapon* const weapon = GetActiveWeapon();
    if (!CanAct() || !weapon || !weapon->m_pRecord || !IsThrowableSlot(*weapon->m_pRecord) || !weapon->HasAmmoForShot())
        return false;
    LTRotation aim = GetAimRotation(*this);
    const int team = GetTeamOfSlotIndex(tCharacterIndex);
    if (DotProduct3(ABMapInfo::GetInstance().GetTeamArea(team).direction, GetRotationForward(aim)) < 0) return false;

    RaiseAim(aim, kThrowAngle);
    const LTVector start = GetThrowStart(aim);
    const auto stops = [](HOBJECT object) { return !IsCharacterObject(object); };
    // From a level aim it tries 11.25 degrees, 16.25 and so on to 51.25, where the upward part is
    // 0.78; 56.25 gives 0.83 and ends the search. Characters don't block the line.
    while (g_pServer->CastSegment(start, start + kFreeWay * GetRotationForward(aim), kCastObjects | kCastIgnoreNonSolid,
                                  stops)) {
        RaiseAim(aim, kAngleStep);
        if (GetRotationForward(aim).y > kSteepest) return false;
    }
    // The throw goes a further 11.25 degrees above the free line, so a level aim that is free at
    // once throws at 22.5. The start stays where the first angle put it.
    RaiseAim(aim, kThrowAngle);
    LaunchGrenade(start, aim);
    return false;
}

void AIServerObject_Bot::LaunchGrenade(const LTVector& start, const LTRotation& aim) {
    constexpr float kThrowSpeed = 3000;
    CWeapon* const weapon = GetActiveWeapon();
    if (!weapon) return;
    // A grenade in reserve has to get into the clip before ConsumeShot can use it up. If that
    // refuses, nothing is thrown or announced.
    if (!weapon->HasClipAmmoForShot()) weapon->Reload();
    if (!weapon->ConsumeShot()) return;
    if (GetAnimation()) GetAnimation()->PlayShot();
    GAMEPROTO_SC_THROWGRENADE notice{.m_vPosition = start,
                                     .m_vVelocity = kThrowSpeed * GetRotationForward(aim),
                                     .m_nWeaponId = weapon->m_nWeaponId,
                                     .m_nPlayer = tCharacterIndex,
                                     .m_fRoundTime = g_pRoundMgr ? g_pRoundMgr->m_fRoundPlayTime : 0};
    SendToClient(Pack(MSG_SC_THROWGRENADE, notice), {});
    RuleHook_OnThrowGrenade(this, notice);
    if (!weapon->HasReserveAmmoForShot()) StartWeaponChange(kNextWeapon);
}
