// The life of the canyon's gunman: his values, his pauses, what makes him groggy, and his gas.
#include "modes/tower_canyon/monsters/longbill_controller.h"

#include "character/damage.h"
#include "modes/tower_canyon/canyon/player.h"
#include "modes/tower_canyon/monsters/longbill_objects.h"
#include "modes/tower_canyon/server_object.h"
#include "protocol/longbill.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>

void WesleyLongbillController::Reset() {
    WithLife::Reset();
    if (Monster().m_strScriptClass.empty()) return;  // he goes back into his pool
    LoadTuning();
    LoadPoints();
    // Comes last, so that the first state already finds the values and points of this life.
    Change(kIdle);
}

// The values come from kLongbillScripts, not from the monster's own script class, which Reset only
// tests for being empty.
void WesleyLongbillController::LoadTuning() {
    // Turns a percentage into a rate: 70 becomes 0.7. Only the speed in the gas is scaled this
    // way; accuracies and run priorities stay between 0 and 100, as IsHitBy and RollRunPriority
    // expect them.
    constexpr float kPercent = 0.01f;
    ReadScriptClassValues(kLongbillScripts,
                          {{"PelvisHeight", &m_fPelvisHeight, 0},
                           {"Leap_StartJump_Speed", &m_nLeapSpeed, 0},
                           {"SkillLeap_StartJump_Speed", &m_nSkillLeapSpeed, 0},
                           {"Leap_AnimTime_Ready", &m_fLeapReady, 0},
                           {"Leap_LandDelay", &m_fLeapLandDelay, 0},
                           {"Groggy_Damage", &m_nGroggyLimit, 0},
                           {"Groggy_Time", &m_fGroggyTime, 0},
                           {"Reload_Shoot_Count", &m_nReloadShots, 0},
                           {"Reload_AnimTime", &m_fReloadTime, 0},

                           {"SettingC4_Damage", &m_fC4Damage, 0},
                           {"SettingC4_DamageToCore", &m_fC4DamageToCore, 0},
                           {"SettingC4_BoomRange", &m_fC4BoomRange, 0, kCentimetres},
                           {"SettingC4_BoomTime", &m_fC4BoomTime, 0},
                           {"SettingC4_AnimTime_Ready", &m_fC4Ready, 0},
                           {"SettingC4_CreateTime", &m_fC4Create, 0},
                           {"SettingC4_AnimTime_End", &m_fC4End, 0},

                           {"MeleeAttackDamage", &m_nMeleeDamage, 0},
                           {"MeleeAttackCheckRange", &m_fMeleeRange, 0, kCentimetres},
                           {"MeleeAttackSendDamageTime", &m_fMeleeHit, 0},
                           {"MeleeAttackStateTime", &m_fMeleeTime, 0},

                           {"GasShell_ThrowMaxRange", &m_fGasThrowRange, 0, kCentimetres},
                           {"GasShell_ThrowAngle", &m_fGasThrowAngle, 0},
                           {"GasShell_ThrowSpeed", &m_fGasThrowSpeed, 0},
                           {"GasShell_CreateTime", &m_fGasThrow, 0},
                           {"GasShell_TotalStateTime", &m_fGasThrowTime, 0},
                           {"GasShell_GasRange", &m_fGasRange, 0, kCentimetres},
                           {"GasShell_RangeInCheckHeight", &m_fGasHeight, 0, kCentimetres},
                           {"GasShell_GasLifeime", &m_fGasLifetime, 0},
                           {"GasShell_DownMoveSpeedRate", &m_fGasSpeedRate, 0, kPercent},
                           {"GasShell_RangeInCheckTime", &m_fGasCheckInterval, 0},

                           {"NormalAttack_Damage", &m_NormalAttack.damage, 0},
                           {"NormalAttack_AccuracyRate", &m_NormalAttack.accuracy, 0},
                           {"NormalAttack_DamageSendTime", &m_NormalAttack.hit, 0},
                           {"NormalAttack_AnimTime", &m_NormalAttack.shoot, 0},
                           {"NormalAttack_Interval", &m_NormalAttack.interval, 0},
                           {"NormalAttack_Range", &m_NormalAttack.range, 0, kCentimetres},
                           {"NormalAttack_Angle", &m_fNormalAngle, 0},

                           {"HidingShooting_Damage", &m_HidingShot.damage, 0},
                           {"HidingShooting_AccuracyRate", &m_HidingShot.accuracy, 0},
                           {"HidingShooting_DamageSendTime", &m_HidingShot.hit, 0},
                           {"HidingShooting_AnimTime_Ready", &m_HidingShot.ready, 0},
                           {"HidingShooting_AnimTime_Shoot", &m_HidingShot.shoot, 0},
                           {"HidingShooting_AnimTime_End", &m_HidingShot.end, 0},
                           {"HidingShooting_AttackInterval", &m_HidingShot.interval, 0},
                           {"HidingShooting_Range", &m_HidingShot.range, 0, kCentimetres},
                           {"HidingShooting_MoveSideRange", &m_fSideStep, 0, kCentimetres},
                           {"Hiding_MinimumAveRange", &m_fLeastHidingDistance, 0, kCentimetres},

                           {"AimShooting_Damage", &m_AimShot.damage, 0},
                           {"AimShooting_AccuracyRate", &m_AimShot.accuracy, 0},
                           {"AimShooting_SendDamageTime", &m_AimShot.hit, 0},
                           {"AimShooting_AnimTime_Ready", &m_AimShot.ready, 0},
                           {"AimShooting_AnimTime_Shoot", &m_AimShot.shoot, 0},
                           {"AimShooting_AimTime", &m_fAimTime, 0},

                           {"HidingThrowGasShell_ThrowAngle", &m_fHidingThrowAngle, 0},
                           {"HidingThrowGasShell_ThrowSpeed", &m_fHidingThrowSpeed, 0},
                           {"HidingThrowGasShell_ThrowPosition_RightValue", &m_fHidingThrowAside, 0, kCentimetres},
                           {"HidingThrowGasShell_ThrowTime", &m_fHidingThrow, 0},
                           {"HidingThrowGasShell_AnimTime", &m_fHidingThrowTime, 0},

                           {"Groggy_Cooltime", &m_Cooldowns[kGroggyPause].duration, 0},
                           {"SettingC4_Cooltime", &m_Cooldowns[kC4Pause].duration, 0},
                           {"ThrowGasShell_Cooltime", &m_Cooldowns[kGasPause].duration, 0},
                           {"AimShooting_Cool", &m_Cooldowns[kAimPause].duration, 0},
                           {"Leap_Cool", &m_Cooldowns[kLeapPause].duration, 0},
                           {"HidingThrowGasShell_Cooltime", &m_Cooldowns[kHidingGasPause].duration, 0},
                           {"HidingToRun_Cooltime", &m_Cooldowns[kRunPause].duration, 0},

                           {"SettingC4_RunPriority", &m_RunPriorities[kC4Chance], 0},
                           {"ThrowGasShell_RunPriority", &m_RunPriorities[kGasChance], 0},
                           {"AimShooting_RunPriority", &m_RunPriorities[kAimChance], 0},
                           {"HidingThrowGasShell_RunPriority", &m_RunPriorities[kHidingGasChance], 0},
                           {"HidingToRun_RunPriority", &m_RunPriorities[kRunChance], 0}});
}

void WesleyLongbillController::Update(float seconds) {
    // The base class's update may end this life, and then the clocks below must not be touched.
    const SameLife sameLife(Monster());
    WithLife::Update(seconds);
    if (!sameLife || !m_pOwnerEx->IsAlive()) return;
    // Runs only once it has been set above 0, and only for states with a duration. It stops at its
    // limit: 1.95 plus 0.1 of 2 seconds gives 2, not 2.05.
    if (m_fStateElapsed > 0 && m_fStateDuration > 0)
        m_fStateElapsed = std::min(m_fStateElapsed + seconds, m_fStateDuration);
    UpdateCooldowns(seconds);
    UpdateGasSmokes(seconds);
}

// --- Pauses and chances

void WesleyLongbillController::StartCooldown(Pause pause) { m_Cooldowns[pause].elapsed = kFirstMoment; }

// An elapsed time of 0 means that no pause is running, which is why StartCooldown sets
// kFirstMoment instead of 0. A pause without a duration never holds him up, even after it was
// started.
bool WesleyLongbillController::IsCoolingDown(Pause pause) const {
    return m_Cooldowns[pause].duration > 0 && m_Cooldowns[pause].elapsed > 0;
}

void WesleyLongbillController::UpdateCooldowns(float seconds) {
    for (Cooldown& cooldown : m_Cooldowns) {
        // Skips the pauses that aren't running. Without this test the first update would start
        // them all.
        if (!(cooldown.duration > 0) || !(cooldown.elapsed > 0)) continue;
        cooldown.elapsed += seconds;
        // Back to 0 means ready again. A pause of 3 seconds that stands at 2.98 comes to 3.03 with
        // a step of 0.05 and is over.
        if (cooldown.elapsed > cooldown.duration) cooldown.elapsed = 0;
    }
}

bool WesleyLongbillController::RollRunPriority(Chance chance) const {
    const float percent = m_RunPriorities[chance];
    // The ends are settled without a draw: 0 or less is never, 100 or more is certain. Otherwise a
    // draw of exactly 0 would let a priority of 0 through.
    if (percent <= 0 || percent >= 100) return percent > 0;
    // With 25 percent, a draw of 0.2 gives 20 and succeeds, one of 0.3 gives 30 and fails.
    return GetRandomClosed() * 100 <= percent;
}

// --- Hits on him

void WesleyLongbillController::OnDamaged(HOBJECT attacker, const DamageStruct* hit) {
    // Hits on a dead man neither reach the base class nor count towards his becoming groggy.
    if (!m_pOwnerEx->IsAlive()) return;
    WithLife::OnDamaged(attacker, hit);
    // There may be no details of the hit. Without them nobody can tell whether it struck the head,
    // so it isn't counted.
    if (hit) OnGroggyDamage(*hit);
}

/// Only what hits his head counts. He hears of it with each further hit until he can become groggy.
void WesleyLongbillController::OnGroggyDamage(const DamageStruct& hit) {
    // Hits on the head during the pause are lost, not saved up for later.
    if (IsCoolingDown(kGroggyPause) || !IsHeadNode(hit.m_nHitNode)) return;
    // Each hit is cut to a whole number before it is added: two of 10.9 make 20, not 21.
    m_nGroggyDamage += TruncateToInt32(hit.m_fDamageAmount);
    // Reaching the limit is enough: with 500 and a value of 50 for the monster, the event goes out
    // at 550. The sum isn't cleared here, so it stays above the limit for the next hit.
    if (m_nGroggyDamage >= m_nGroggyLimit + Monster().GetNamedValue("Groggy")) SendEvent(kGroggyEvent, 0);
}

/// Everybody hears that he is free of the gas.
void WesleyLongbillController::OnOwnerDeath() {
    // RemoveCreations frees the players only if this is set. Setting it here makes sure of that
    // even if no gas is left or none was ever thrown.
    m_bMayBePoisoned = true;
    RemoveCreations();
}

// --- What he has left in the level

WesleyLongbillSettingC4* WesleyLongbillController::GetSettingC4() const {
    auto* const explosive = FindObject<WesleyLongbillSettingC4>(m_hSettingC4);
    // An explosive that has finished counts as none, even while its object still exists.
    return explosive && !explosive->IsFinished() ? explosive : nullptr;
}

void WesleyLongbillController::RemoveCreations() {
    // The list is emptied before the first smoke disappears, so the loop runs over a copy that
    // nothing can change under it, and no old handle stays behind.
    for (const HOBJECT object : std::exchange(m_GasSmokes, {}))
        if (auto* const smoke = FindObject<WesleyLongbillGasSmoke>(object)) smoke->Disappear();
    if (m_bMayBePoisoned) FreeFromGas();
    // Looked up directly and not through GetSettingC4, which would pass over one that has
    // finished.
    if (auto* const explosive = FindObject<WesleyLongbillSettingC4>(m_hSettingC4)) explosive->Remove();
}

void WesleyLongbillController::FreeFromGas() {
    m_bMayBePoisoned = false;
    // Goes through all who play in the match, not just the living as UpdateGasSmokes does, so that
    // a dead player doesn't keep the mark either.
    ForEachPerson<CAI3DezivIdovur_PlayerController>(
        PlaysInMatch, [](CAI3DezivIdovur_PlayerController& player) { player.m_bInGas = false; });
    SendToClient(
        Pack(MSG_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_POISON, GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_POISON{}), {});
}

void WesleyLongbillController::SpawnGasSmoke(const LTVector& point) {
    // After his death RemoveCreations has already run and Update no longer gets as far as the gas,
    // so nothing would look after a new cloud.
    if (!m_pOwnerEx->IsAlive()) return;
    auto* const smoke = dynamic_cast<WesleyLongbillGasSmoke*>(
        g_pServer->CreateObject(g_pServer->FindClass("WesleyLongbillGasSmoke"), {.position = point}));
    if (!smoke) return;
    smoke->Setup(m_fGasRange, m_fGasLifetime, m_fGasHeight);
    m_GasSmokes.push_back(smoke->m_hObject);
    // Makes UpdateGasSmokes look at the players from now on.
    m_bMayBePoisoned = true;
}

// One cloud around the player is enough, and overlapping ones make no difference. A handle whose
// smoke has gone counts as outside. PickAimShootingTarget relies on this as well.
bool WesleyLongbillController::IsInGasSmoke(CCharacter& player) const {
    const LTVector position = player.GetPosition();
    return std::ranges::any_of(m_GasSmokes, [&](HOBJECT object) {
        const auto* const smoke = FindObject<WesleyLongbillGasSmoke>(object);
        return smoke && smoke->IsInside(position);
    });
}

/// Once more after the last one has gone.
void WesleyLongbillController::UpdateGasSmokes(float seconds) {
    // Held at the interval, so time without gas doesn't pile up. When gas appears after a long
    // quiet spell, the first check comes at once and the next a whole interval later.
    m_fGasCheckTime = std::min(m_fGasCheckTime + seconds, m_fGasCheckInterval);
    // Has to come before the flag is taken from the list, or clouds that have gone would keep the
    // checks running.
    std::erase_if(m_GasSmokes, [](HOBJECT smoke) { return !g_pServer->ObjectOf(smoke); });
    if (!m_bMayBePoisoned || m_fGasCheckTime < m_fGasCheckInterval) return;
    m_fGasCheckTime = 0;
    // The flag falls in the very pass that finds the list empty. That pass still goes through the
    // players, finds them all outside and tells those who were in the gas; after it the checks
    // rest.
    m_bMayBePoisoned = !m_GasSmokes.empty();
    ForEachPerson<CAI3DezivIdovur_PlayerController>(IsLiving, [this](CAI3DezivIdovur_PlayerController& player) {
        const bool isInside = IsInGasSmoke(player);
        // Stores the new answer and compares it with the old one in a single step. Only a player
        // who has just come in or got out is told, not one who stays where he is.
        if (isInside == std::exchange(player.m_bInGas, isInside)) return;
        // Sent only on a change and not repeated at the next check, so a lost message would leave
        // the client with the wrong state. That is why delivery is guaranteed.
        g_pServer->SendToClient(Pack(MSG_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_POISON,
                                     GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_POISON{
                                         .m_bPoisoned = isInside, .m_fSpeedRate = m_fGasSpeedRate}),
                                player.m_hClient, Delivery::Guaranteed);
    });
}
