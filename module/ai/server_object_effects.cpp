// What hits do beside their damage: slower steps, damage over time, and effects of single weapons.

#include "ai/fight_tools.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "data/weapon_bute.h"
#include "modes/aimode/ai_mode_player.h"
#include "protocol/ai.h"
#include "protocol/monster_notices.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <utility>

namespace {

// Positions are in units of a centimetre, weapon ranges in metres: 2000 units are 20 m.
constexpr float kMetresPerUnit = 0.01f;

constexpr bool IsUsualBlow(int attackKind) { return IsOneOf(attackKind, kFirstBlow, kSecondBlow, 2, 6); }

/// How a weapon slows whom it hits: by a part of the speed.
struct Penalty {
    float strength = 0, seconds = 0;
};

// The scale weakens or strengthens shots only; knife values are used as they stand. A knife attack
// that is neither a usual blow nor a big shot has no penalty, and GetHitSlow then gives no slow at
// all.
std::optional<Penalty> FindPenalty(const DamageStruct& hit, const WeaponBute& weapon, float scale) {
    if (!hit.m_bKnifeAttack) return Penalty{scale * weapon.AttackPenalty1, weapon.AttackPenalty2};
    if (IsUsualBlow(hit.m_nAttackKind))
        return Penalty{weapon.AttackPenaltyKnife1Value1, weapon.AttackPenaltyKnife1Value2};
    if (IsBigShot(hit.m_nAttackKind))
        return Penalty{weapon.AttackPenaltyKnife2Value1, weapon.AttackPenaltyKnife2Value2};
    return {};
}

// Effects of different weapon types multiply: 0.8 and 0.5 give 0.4. An empty map gives 1, so full
// speed returns when the last effect has run out.
float GetSpeedProduct(const AIServerObject& monster) {
    float rate = 1;
    for (const auto& [type, modifier] : monster.m_mapSpeedModifiers) rate *= modifier.factor;
    return rate;
}

/// A tick of the damage over time, from whoever has begun it.
void SendPoison(const AIServerObject& monster, int amount) {
    // The attacker is looked up by slot at each tick. If the slot is empty, no damage is sent.
    const CCharacter* const attacker = GetCharacterInSlot(monster.m_aPoison.player);
    if (!attacker) return;
    DamageStruct{.m_fDamageAmount = static_cast<float>(amount),
                 .m_tWeaponType = kFollowUpWeapon,
                 .m_eDamageType = kDamageExplosion}
        .Send(attacker->m_hObject, monster.m_hObject, true);
}

}  // namespace

// ---- Slower steps

int AddHitSlow(int damage, float stunTime, int& percent, float& factor) {
    constexpr int kStands = 100;
    constexpr float kSlowest = 0.6f;
    // Damage is capped before the sum, so a huge hit cannot overflow it.
    percent = std::min(kStands, percent + std::min(damage, kStands));
    factor = percent == kStands ? 0 : std::max(kSlowest, 1 - static_cast<float>(percent) / kStands);
    return static_cast<int>(std::int64_t{ToWholeDamage(double{stunTime} * 1000)} * percent / kStands);
}

std::optional<HitSlow> GetHitSlow(const DamageStruct& hit, const LTVector& position, float scale, float slowest) {
    const WeaponBute* const weapon = GetWeaponBute(hit.m_tWeaponType);
    // The range must be above zero, because the distance is divided by it below.
    if (!weapon || !weapon->AttackPenaltyAI || !(weapon->AttackPenaltyEndDistance > 0) ||
        !IsOneOf(hit.m_eDamageType, kDamageShot, kDamageMelee, kDamageExplosion, kDamageFlash))
        return {};
    const float range = weapon->AttackPenaltyEndDistance;  // metres
    const float distance = VectorDistance(hit.m_vSourcePos, position) * kMetresPerUnit;
    const bool endsAtRange = weapon->NewAttackPenalty;
    if (endsAtRange && distance > range) return {};
    const auto penalty = FindPenalty(hit, *weapon, scale);
    if (!penalty) return {};

    // Falls from 1 at the source to 0 at the range: 20 m of 50 m give 0.6, and a penalty of 2 s
    // then lasts 1.2 s. Past the range, a weapon without NewAttackPenalty still returns a slow,
    // but one of zero seconds.
    const float nearness = std::clamp(1 - distance / range, 0.0f, 1.0f);
    float factor = (1 - penalty->strength) * nearness;
    // With a strength of 0.3 and a nearness of 0.6 the factor is 0.82 if distance counts, and 0.7
    // if it does not.
    if (endsAtRange) factor = 1 - penalty->strength * (weapon->AttackPenaltyDistanceActive ? nearness : 1);
    // The floor holds for shots with a real penalty. A negative value means that there is no
    // floor, and knife hits may slow below it.
    if (!hit.m_bKnifeAttack && slowest >= 0 && penalty->strength > 0) factor = std::max(factor, slowest);
    return HitSlow{nearness * penalty->seconds, factor};
}

void AIServerObject::ApplyHitSlow(const DamageStruct& hit) {
    if (const auto slow = GetHitSlow(hit, GetPosition(), m_fHitSlowScale, m_fHitSlowMin))
        SetTimedSpeedFactor(slow->seconds, slow->factor);
}

void AIServerObject::AddSlowEffect(const DamageStruct& hit, const WeaponBute& weapon) {
    if (hit.m_tWeaponType == kNoWeapon || m_pCurrentSkill || !IsSpecialFireType(weapon.SpecialWeaponType)) return;
    // The key is the special weapon type, so another hit of the same type replaces its entry and
    // starts its time again instead of stacking. Nothing is added while a skill runs.
    m_mapSpeedModifiers[weapon.SpecialWeaponType] = {.duration = weapon.SpecialWeaponEffectTimePerAmmo,
                                                     .factor = weapon.SpecialWeaponSpeedRatePerAmmo};
    SendToClient(
        Pack(MSG_SC_AI_SLOWTYPE, GAMEPROTO_SC_AI_SLOWTYPE{.m_hObject = m_hObject,
                                                          .m_nSlowType = static_cast<std::int16_t>(hit.m_tWeaponType)}),
        {});
    SetMoveSpeedRate(GetSpeedProduct(*this));
    m_bMoving = true;
}

void AIServerObject::UpdateSlowEffects() {
    if (m_mapSpeedModifiers.empty()) return;
    // Time runs at the object's own rate, so an effect lasts longer on a monster whose time is
    // slowed.
    const float seconds = g_pServer->FrameTime(m_hObject) * g_pServer->TimeFactor(m_hObject);
    for (auto& [type, modifier] : m_mapSpeedModifiers) modifier.elapsed += seconds;
    for (auto entry = m_mapSpeedModifiers.begin(); entry != m_mapSpeedModifiers.end();)
        if (m_pCurrentSkill || !(entry->second.elapsed < entry->second.duration))
            entry = m_mapSpeedModifiers.erase(entry);
        else
            ++entry;
    SetMoveSpeedRate(GetSpeedProduct(*this));
    m_bMoving = true;
}

void AIServerObject::ClearSlowEffects() {
    // Without effects the speed rate is left alone, as something else may have set it.
    if (m_mapSpeedModifiers.empty()) return;
    m_mapSpeedModifiers.clear();
    SetMoveSpeedRate(1);
}

// ---- Damage over time

void AIServerObject::ApplySlowEffect(CCharacter* attacker, const WeaponBute* weapon) {
    if (!weapon) return;
    // Bound by position, so the order of the fields in DamageOverTime matters here.
    const auto& [damage, interval, duration, slow] = weapon->DamageOverTime;
    if (!(damage > 0) || !(duration > 0)) return;
    m_fSlowFactor = 1 - slow;
    // A new effect replaces the running one completely, including its attacker and the damage
    // dealt so far. Without an attacker the slot is -1.
    m_aPoison = {
        .perTick = ToWholeDamage(damage), .tickSeconds = interval, .player = attacker ? attacker->tCharacterIndex : -1};
    m_aPoison.total = ToWholeDamage(double{interval} * duration * m_aPoison.perTick);
    m_aPoison.tick.Start(ToMilliseconds(interval));
    m_aPoison.duration.Start(ToMilliseconds(duration));
}

void AIServerObject::UpdateDamageOverTime() {
    if (m_aPoison.duration.m_nDuration == 0 || m_aPoison.duration.m_bDone) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    m_aPoison.duration.Update(now);
    if (m_aPoison.duration.m_bDone) {
        // The empty timer makes later calls stop at the first test, so the remainder is sent once:
        // a total of 50 with 40 dealt leaves 10. The slow ends with it.
        m_aPoison.duration = {};
        if (m_aPoison.total > m_aPoison.dealt) SendPoison(*this, m_aPoison.total - m_aPoison.dealt);
        m_fSlowFactor = 1;
        return;
    }
    if (m_aPoison.tick.m_nDuration == 0) return;
    m_aPoison.tick.Update(now);
    // While the attacker's slot is empty the tick is neither counted nor started again. It stays
    // due and is dealt when the slot is filled, if the duration has not ended by then.
    if (!m_aPoison.tick.m_bDone || !GetCharacterInSlot(m_aPoison.player)) return;
    m_aPoison.dealt += m_aPoison.perTick;
    m_aPoison.tick.Start(ToMilliseconds(m_aPoison.tickSeconds));
    SendPoison(*this, m_aPoison.perTick);
}

void AIServerObject::FlushDamagePerSecond() {
    if (m_bDeathGuard) m_DeathGuardTimer.Update(g_pServer->Milliseconds());
    const float now = g_pServer->GameTime();
    // The last time is moved on in each call, even outside this mode, so that idle time is not
    // counted once damage is pending.
    const float elapsed = now - std::exchange(m_fDotLastTime, now);
    if (!m_bDotMode || m_nDotPending <= 0) return;
    m_fDotElapsed += elapsed;
    if (m_fDotElapsed < 1) return;
    // Starts from zero again, so time beyond the full second is dropped and blows are at least a
    // second apart.
    m_fDotElapsed = 0;

    int amount = std::exchange(m_nDotPending, 0);
    // What exceeds the cap is lost, and the next cap takes over: with 500 and then 200, a
    // collected 800 deals 500, and the following blow at most 200. A cap of 0 or less sets no
    // limit.
    if (m_nDotMaxHit > 0 && amount > m_nDotMaxHit) amount = std::exchange(m_nDotMaxHit, m_nDotMaxHitNext);
    // What was collected has been scaled already.
    DamageStruct hit{
        .m_fDamageAmount = static_cast<float>(amount), .m_tWeaponType = kScriptedHit, .m_eDamageType = kDamageUnscaled};
    ApplyDamage({}, hit);
}

// ---- Effects of single weapons

void AIServerObject::DischargePlasmaKnifeGauge(HOBJECT attacker, const DamageStruct& hit) {
    auto* const player = dynamic_cast<AIModePlayerController*>(FindCharacterById(attacker));
    const WeaponBute* const weapon = player ? GetWeaponBute(hit.m_tWeaponType) : nullptr;
    if (!weapon || weapon->WeaponClass != kWeaponClassPlasmaKnife || !IsBigShot(hit.m_nAttackKind)) return;
    const int gauge = player->GetPlasmaKnifeGauge();
    if (gauge <= 0) return;

    // No more charge is spent than the monster has health: a gauge of 300 against 120 health deals
    // 120 and keeps 180. The gauge is lowered before the damage is sent.
    const int extra = std::min(gauge, m_nHealth);
    player->SetPlasmaKnifeGauge(gauge - extra);
    MessageWriter notice = Pack(MSG_SC_AIMODE_PLASMAKNIFE_REMAINGAUGE);
    notice.WriteBits(static_cast<std::uint32_t>(gauge - extra), 32);
    if (player->m_hClient) SendToClient(notice, player->m_hClient);
    DamageStruct{.m_fDamageAmount = static_cast<float>(extra),
                 .m_tWeaponType = weapon->WeaponId,
                 .m_eDamageType = kDamageUnscaled}
        .Send(attacker, m_hObject, true);
}

// Changes the amount in place: a rate of 1.5 turns 200 into 300. The heal hangs on m_bFirstHit, so
// further hits of an attack raise the damage without healing again.
void AIServerObject::ApplyVVIPDamageBonus(const DamageStruct& hit, CCharacter* attacker, int& amount) {
    if (!attacker || hit.m_eDamageType == kDamageAirStrike || hit.m_bVVIPCritical != 1) return;
    amount = ToWholeDamage(double{attacker->m_fVVIPCriticalRate} * amount);
    if (hit.m_bFirstHit) HealVVIPBuff(*attacker);
}

void HealVVIPBuff(CCharacter& character) {
    // Health is added first, so both messages below carry the new value. The second one is for the
    // character's own client and is left out if it has none.
    character.AddHealth(character.m_nVVIPHeal);
    SendHPInfo(character.m_hObject, character.m_nHealth, kNoPlayer, false, nullptr, nullptr);
    if (const HCLIENT client = GetClientOf(&character))
        SendToClient(Pack(MSG_SC_ADD_HP_VVIPBUFF,
                          GAMEPROTO_SC_ADD_HP_VVIPBUFF{.m_nHealth = static_cast<std::uint16_t>(character.m_nHealth),
                                                       .m_nPlayer = character.tCharacterIndex}),
                     client);
}

// Only tells the clients. The monster's own health is not changed, so the caller must pass the
// values it wants shown.
void AIServerObject::SendChangeAIHP(int health, int maxHealth) {
    SendToClient(Pack(MSG_SC_CHANGE_AI_HP,
                      GAMEPROTO_SC_CHAGE_AI_HP{.m_hObject = m_hObject, .m_nHealth = health, .m_nMaxHealth = maxHealth}),
                 {});
}
