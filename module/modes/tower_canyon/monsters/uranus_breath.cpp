/*
 * Runs the breath of Uranus, which serves two states of his controller: at nodes on his way, and
 * against the area he faces. Load fills a table of places, keyed by node or area number, with a
 * target to face and zones to burn. After Start, Update leads through waiting, aiming, breathing
 * and cooling, all on one timer, and returns false when it is over. Aim turns him a little each
 * frame; Burn hits the players and then the monsters of each zone, once per damage gap. Between
 * zones and between victims it checks that he still has the same life.
 */
#include "ai/animation_names.h"
#include "ai/level/event_volume.h"
#include "ai/level/sl_node.h"
#include "ai/skills/skill_routines.h"
#include "ai/unarmed_hits.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/tower_canyon/canyon/missions.h"
#include "modes/tower_canyon/monsters/uranus_controller.h"
#include "modes/tower_canyon/object_manager.h"
#include "modes/tower_canyon/player.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/utils.h"
#include "world/level_object.h"

#include <cstdlib>

namespace {

/// "1002, 6, 7" in the scripts.
std::vector<int> ReadNumbers(const std::string& scripts, const std::string& name) {
    std::string text;
    std::vector<int> numbers;
    if (!GetScriptClassString(scripts, name, text)) return numbers;
    // strtol skips leading blanks itself, so only the comma has to be stepped over. Text that is
    // no number ends the list but keeps what was read before it: "6, x, 7" gives just 6. So does a
    // blank in front of a comma.
    for (const char* rest = text.c_str(); *rest;) {
        char* end = nullptr;
        const long number = std::strtol(rest, &end, 10);
        if (end == rest) break;
        numbers.push_back(static_cast<int>(number));
        rest = *end == ',' ? end + 1 : end;
    }
    return numbers;
}

// Both states share one object, so every message has to name the state that the present breath
// belongs to.
UranusMind::State GetSkill(bool isChosen) { return isChosen ? UranusMind::kChosenBreath : UranusMind::kPathBreath; }

}  // namespace

void Uranus_ActionBreath::Load(const std::string& scripts) {
    for (const int key : ReadNumbers(scripts, "ActionBreath_StartNode")) {
        const auto [entry, isNew] = m_Places.try_emplace(key);
        // A key that is already known keeps its place, so loading again, as Start does on his way,
        // only adds new ones. The times and the damage below are read anew each time.
        if (!isNew) continue;
        const std::string number = std::to_string(key);
        const std::vector<int> targets = ReadNumbers(scripts, "ActionBreath_TargetNode" + number);
        const std::vector<int> zones = ReadNumbers(scripts, "ActionBreath_KillZone" + number);
        Place& place = entry->second;
        if (!targets.empty()) place.target = targets.front();
        // Copies no more zones than the place has slots. Burn passes over slots that hold 0.
        std::copy_n(zones.begin(), std::min(zones.size(), place.killZones.size()), place.killZones.begin());
    }
    ReadScriptClassValues(scripts, {{"ActionBreath_ChargingTime", &m_fChargingTime, 0},
                                    {"ActionBreath_BeforeBreathTime", &m_fBeforeBreathTime, 0},
                                    {"ActionBreath_BreathTime", &m_fBreathTime, 0},
                                    {"Breath_DamageGap", &m_fDamageGap, 0},
                                    {"Breath_Damage", &m_fDamage, 0}});
}

void Uranus_ActionBreath::Start(UranusController& boss) {
    constexpr std::uint32_t kWait = 1000;  // ms
    // Holds for the whole breath: it decides whether places are found by area or by node, and
    // which state the messages name.
    m_bChosen = boss.GetState() == UranusMind::kChosenBreath;
    if (!m_bChosen) Load(kUranusTable);
    m_eStep = kWaits;
    m_bTurnedRight = true;
    m_Timer.Start(kWait);
    // Chosen breaths don't count. The first breath on his way makes the counter 1 and returns; the
    // second makes it 2 and reports the mission as running, and so does each later one.
    if (m_bChosen || ++m_nPathBreaths < 2) return;
    TellRule(Pack(MissionStateMessage{.m_nMission = kMissionTriggered, .m_nState = kMissionRunning}),
             boss.Monster().m_hObject);
}

void Uranus_ActionBreath::Enter(const UranusController& boss, Step step, float seconds) {
    m_eStep = step;
    m_Timer.Start(ToMilliseconds(seconds));
    boss.Tell(GetSkill(m_bChosen), AsByte(0), step);
}

void Uranus_ActionBreath::TellStep(const UranusController& boss, HCLIENT client) const {
    // While he waits or cools, a client who joins is told nothing.
    if (m_eStep == kAims || m_eStep == kBreathes)
        TellSkillStep(client, boss.Monster(), static_cast<int>(GetSkill(m_bChosen)), AsByte(0), m_eStep);
}

bool Uranus_ActionBreath::Update(UranusController& boss) {
    constexpr float kCoolingTime = 5;  // seconds
    constexpr int kOver = 4;
    m_Timer.Update(g_pServer->Milliseconds());
    switch (m_eStep) {
        case kWaits:
            if (!m_Timer.m_bDone) break;
            m_bHasAimed = false;
            m_vTarget = {};
            Enter(boss, kAims, m_fChargingTime);
            break;
        case kAims:
            if (!m_Timer.m_bDone) {
                Aim(boss);
                break;
            }
            // The target goes out before the breathing step, and as soon as the charging time is
            // over, even if he hasn't finished his turn. Only the breath on his way also tells the
            // side he turned to.
            if (m_bChosen)
                boss.Tell(UranusMind::kChosenBreath, AsByte(1), m_vTarget);
            else
                boss.Tell(UranusMind::kPathBreath, AsByte(1), m_vTarget, AsFlag(m_bTurnedRight));
            Enter(boss, kBreathes, m_fBreathTime);
            break;
        case kBreathes:
            if (m_Timer.m_bDone)
                Enter(boss, kCools, kCoolingTime);
            else
                Burn(boss);
            break;
        case kCools:
            if (!m_Timer.m_bDone) break;
            boss.Tell(GetSkill(m_bChosen), AsByte(0), kOver);
            // Makes the object ready for the next breath before false lets the controller leave
            // the state.
            Enter(boss, kWaits, 0);
            return false;
    }
    return true;
}

// Called each frame while he charges; turns him the shorter way. From 90 degrees off he needs
// about 85 / 60 = 1.4 seconds, because Turn is content within 5 degrees.
void Uranus_ActionBreath::Aim(UranusController& boss) {
    constexpr float kTurnRate = 60;  // degrees a second
    const auto place = m_Places.find(m_bChosen ? boss.m_nArea : boss.m_nLastNode);
    if (m_bHasAimed || place == m_Places.end()) return;
    if (!g_pServer->GetPosition(FindSkillNode(place->second.target, kSLNodeRappel), m_vTarget)) {
        // Without a node to look at he counts as aimed, so the node isn't looked up again each
        // frame.
        m_bHasAimed = true;
        return;
    }
    const LTVector way = m_vTarget - boss.GetOwnerPosition();
    const bool turnsRight = boss.GetTurnTo(way) >= 0;
    m_bHasAimed = boss.Turn(way, turnsRight ? kTurnRate : -kTurnRate);
    if (m_bHasAimed)
        boss.Monster().BroadcastAnimation(kAnimIdle, boss.Monster().m_vFacingDirection);
    else
        m_bTurnedRight = turnsRight;
}

/// At the end of his way he already breathes into the areas.
int Uranus_ActionBreath::GetKey(const UranusController& boss) const {
    // Aim doesn't ask this method: at these two nodes he faces the target of the node but burns
    // the zones listed under his area.
    constexpr int kLastNodes[] = {1023, 1024};
    return m_bChosen || std::ranges::count(kLastNodes, boss.m_nLastNode) > 0 ? boss.m_nArea : boss.m_nLastNode;
}

void Uranus_ActionBreath::Burn(UranusController& boss) {
    const std::uint32_t now = g_pServer->Milliseconds();
    // Nothing burns in the first part of the breath, and nothing at all unless the scripts give a
    // gap above 0.
    if (!(m_fDamageGap > 0) || now - m_Timer.m_nStart <= ToMilliseconds(m_fBeforeBreathTime)) return;
    // The very first gap begins only after that delay: with 1 second of delay and a gap of 0.5,
    // the first hit falls about 1.5 seconds into the breath.
    if (!m_DamageTimer.IsRunning() && !m_DamageTimer.m_bDone) m_DamageTimer.Start(ToMilliseconds(m_fDamageGap));
    m_DamageTimer.Update(now);
    if (!m_DamageTimer.m_bDone) return;
    m_DamageTimer.Start(ToMilliseconds(m_fDamageGap));

    const SameLife sameLife(boss.Monster());
    const int key = GetKey(boss);
    // Stands before the look-up, so the towers suffer at each gap even if the scripts list no
    // place for the middle area.
    if (key == UranusMind::kMiddleArea) boss.DamageRideTowers("Beam_DamageToRideTower");
    const auto found = m_Places.find(key);
    if (found == m_Places.end()) return;
    const Place place = found->second;  // a death may end his life, and all this with it
    for (const int zone : place.killZones)
        if (sameLife && zone != 0) BurnZone(boss, zone);
}

void Uranus_ActionBreath::BurnZone(UranusController& boss, int zone) {
    const auto gap = static_cast<int>(ToMilliseconds(m_fDamageGap));
    const bool isHere = boss.Strike(
        {.damage = m_fDamage + boss.GetBonus("ActionBreath"), .type = kDamageMonsterSkill}, [=](CCharacter& player) {
            // Strike asks this only about players who can be targeted, so the effect below reaches
            // nobody whom the damage would pass over.
            if (!UranusController::GetVolumes().IsInsideEventVolume(zone, player.GetPosition())) return false;
            if (const auto* const person = dynamic_cast<const CAI3Base_PlayerController*>(&player))
                person->SendDamageSiteEffect(gap, 1);
            return true;
        });
    if (isHere) KillMonsters(boss, zone);
}

void Uranus_ActionBreath::KillMonsters(const UranusController& boss, int zone) {
    constexpr float kDeadly = 100'000;
    const SameLife sameLife(boss.Monster());
    const AI3ServerObjectManager* const monsters = GetAI3Manager();
    if (!monsters) return;
    // Victims are gathered first, and as handles, because a death may change the map while a loop
    // is still running over it.
    std::vector<HOBJECT> victims;
    for (const auto& [index, object] : monsters->m_mapAIObjects)
        if (object != &boss.Monster() && object->m_bAlive && AsMonster(object) &&
            UranusController::GetVolumes().IsInsideEventVolume(zone, object->GetPosition()))
            victims.push_back(object->m_hObject);
    for (const HOBJECT victim : victims)
        if (sameLife)
            DamageStruct{
                .m_fDamageAmount = kDeadly, .m_tWeaponType = kFollowUpWeapon, .m_eDamageType = kDamageMonsterSkill}
                .Send({}, victim, true);
}
