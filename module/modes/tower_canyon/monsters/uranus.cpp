/*
 * Keeps the books on the damage that the boss takes. OnHurt adds each hit to two sums, for pain
 * and for anger, and hands the controller a reaction when one exceeds its limit from the scripts.
 * Hits in the weak spot, the deadly one included, are added up apart until they clear a mission.
 * What he does in the fight is up to the controller that CreateController makes.
 */
#include "modes/tower_canyon/monsters/uranus.h"

#include "ai/fight_tools.h"
#include "character/damage.h"
#include "modes/tower_canyon/canyon/missions.h"
#include "modes/tower_canyon/monsters/uranus_controller.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/capped_sum.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "world/level_object.h"

REGISTER_CLASS(Uranus);

namespace {

constexpr int kWeakSpot = 1;

}  // namespace

std::unique_ptr<AIObjectController> Uranus::CreateController() { return std::make_unique<UranusController>(this); }

void Uranus::OnSpawn(const LTVector& position, const LTRotation& rotation, int value) {
    constexpr int kFirstThought = 3000;  // ms
    WithLife::OnSpawn(position, rotation, value);
    RestartOwnTimer(m_pTimer[kThinkTimer], kFirstThought);
}

void Uranus::CallScriptRespawn() {
    WithLife::CallScriptRespawn();
    m_bBlastTest = true;  // he is so large that blasts reach him from further away
    ReadScriptClassValues(kUranusTable, {{"RangeGreateAIForExplosionWeapon", &m_fBlastRadius}});
    ReadScriptClassValues(m_strScriptClass,
                          {{"PainDamageMax", &m_nPainDamageMax, 0}, {"AnglyDamageMax", &m_nAngryDamageMax, 0}});
    // With a negative limit, OnHurt would raise the sum where it should lower it. With 0 he reacts
    // to every hit from the first damage on.
    for (const auto& [name, limit] :
         {std::pair{"PainDamageMax", &m_nPainDamageMax}, std::pair{"AnglyDamageMax", &m_nAngryDamageMax}}) {
        if (*limit >= 0) continue;
        PrintLog(PrintLevel::Error, "%s: %s %d is less than nothing", m_strScriptClass, name, *limit);
        *limit = 0;
    }
}

bool Uranus::IsMarkedHit(const DamageStruct& hit) { return hit.m_nHitNode == kWeakSpot; }

void Uranus::OnHurt(HOBJECT attacker, const DamageStruct& hit, int damage) {
    WithLife::OnHurt(attacker, hit, damage);
    auto* const controller = dynamic_cast<UranusController*>(m_pController.get());
    const auto collect = [&](int& sum, int limit, UranusController::Reaction reaction) {
        sum = CappedSum(sum, damage);
        if (sum <= limit || !controller) return;
        // Only the limit is taken off, and the rest counts for the next time: with a limit of
        // 1000, a sum of 900 and a hit of 300 leave 200.
        sum -= limit;
        controller->m_eReaction = reaction;
    };
    collect(m_nPainDamage, m_nPainDamageMax, UranusController::kPain);
    // Comes second, so anger replaces pain if one hit exceeds both limits.
    collect(m_nAngryDamage, m_nAngryDamageMax, UranusController::kAnger);

    if (IsMarkedHit(hit)) BookWeakSpot(damage);
}

/// The last hit counts, too.
void Uranus::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    if (blow.m_nHitNode == kWeakSpot) BookWeakSpot(m_nLastDamageTaken);
    WithLife::OnDeath(killer, blow);
}

void Uranus::BookWeakSpot(int damage) {
    constexpr int kMissionShare = 5;
    m_nMarkedDamage = CappedSum(m_nMarkedDamage, damage);
    // Multiplied in 64 bits, as five times the damage may not fit into an int. Of 1,000,000
    // health, 200,000 are enough. The exchange is reached only then, and lets the message out
    // once.
    if (std::int64_t{m_nMarkedDamage} * kMissionShare < m_nMaxHealth || std::exchange(m_bMissionDone, true)) return;
    TellRule(Pack(MissionStateMessage{.m_nMission = kMissionTriggered, .m_nState = kMissionCleared}), m_hObject);
}

/// Twice as often as others: he turns while he fires.
void Uranus::ScheduleNextUpdate() {
    constexpr float kInterval = 0.05f;
    g_pServer->SetNextUpdate(m_hObject, kInterval);
}

void Uranus::SyncToClient(HCLIENT client) {
    WithLife::SyncToClient(client);
    // The cast gives null for a missing controller, too, and then there is no breath to tell of.
    if (const auto* const controller = dynamic_cast<const UranusController*>(m_pController.get()))
        controller->TellBreath(client);
}
