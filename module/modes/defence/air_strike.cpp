/*
 * Turns a player's order into bombs that fall after a delay. The manager checks the order, takes
 * its price and starts a strike, which tells all clients at once. In each update the strikes
 * advance through their two waits, and those whose damage is due are turned into blasts. The
 * manager then deals the damage to the living within range. Derived classes can replace the
 * tuning, the check, the launch and the damage.
 */
#include "modes/defence/air_strike.h"

#include "character/character.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/aimode/ai_mode_player_ex.h"
#include "modes/aimode/ai_mode_rule_ex.h"
#include "modes/defence/defence_system.h"
#include "protocol/read_request.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"

REGISTER_CLASS(CAI2DefenceWeapon_AirStrikeManager);

namespace {

constexpr float kRangeTolerance = 300;
constexpr float kAimTolerance = 0.5f;  // seconds

float ToSeconds(std::uint32_t milliseconds) { return static_cast<float>(milliseconds * 0.001); }

}  // namespace

// ---- One strike

void CAI2DefenceWeapon_AirStrike::Start(HOBJECT owner, const LTVector& target) {
    m_hOwner = owner;
    m_vTarget = target;
    // Comes before the timer starts and before the announcement, because both need the times it
    // reads.
    LoadTuning();
    m_WaitTimer.Start(m_nStartWait);
    m_State = State::Waiting;
    Announce();
}

void CAI2DefenceWeapon_AirStrike::ReadTimes(const std::string& prefix) {
    float startWait = 1, damageTime = 1, range = 1;  // seconds, and metres
    ReadScriptValues({{prefix + "_StartWait", &startWait},
                      {prefix + "_DamageTime", &damageTime},
                      {prefix + "_DamageRange", &range}});
    m_nStartWait = ToMilliseconds(startWait);
    m_nDamageTime = ToMilliseconds(damageTime);
    // The scripts give metres, while the world is measured in centimetres: 14 becomes 1400.
    m_fDamageRange = range * 100;
}

// Takes one step at most in each call: waiting, bombing, over. A strike that wasn't started does
// nothing.
void CAI2DefenceWeapon_AirStrike::Update() {
    const std::uint32_t now = g_pServer->Milliseconds();
    switch (m_State) {
        case State::New: return;
        case State::Waiting:
            m_WaitTimer.Update(now);
            if (!m_WaitTimer.m_bDone) return;
            // The clients are told now that the bombs fall, but the damage waits for this second
            // timer.
            m_BombTimer.Start(m_nDamageTime);
            Attack();
            m_State = State::Bombing;
            return;
        case State::Bombing:
            m_BombTimer.Update(now);
            if (!m_BombTimer.m_bDone) return;
            // Only raises a flag. The manager deals the damage, and the strike is marked as
            // finished one update later.
            m_bDamageDue = true;
            m_State = State::Over;
            return;
        case State::Over: m_bFinished = true; return;
    }
}

GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK CAI2DefenceWeapon_AirStrike::GetAnnouncement() const {
    // The whole time from the order to the damage: 3000 and 1500 ms make 4.5 seconds. `GetAttack`
    // gives the second part alone, as the first is over by then.
    return {.m_vTarget = m_vTarget, .m_fSeconds = ToSeconds(m_nStartWait + m_nDamageTime)};
}

GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKEBOMB_ATTACK CAI2DefenceWeapon_AirStrike::GetAttack() const {
    return {.m_vTarget = m_vTarget, .m_fSeconds = ToSeconds(m_nDamageTime), .m_fRange = m_fDamageRange};
}

void CAI2DefenceWeapon_AirStrike::Announce() const {
    SendToClient(Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE_ACK, GetAnnouncement()), {});
}

void CAI2DefenceWeapon_AirStrike::Attack() const {
    SendToClient(Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_AIRSTRIKEBOMB_ATTACK, GetAttack()), {});
}

// ---- All strikes

int CAI2DefenceWeapon_AirStrikeManager::GetItemId() const { return GetSpecialItemId(kDefenceAirStrike, 1); }

/// The order costs the item, or a shot of a special weapon, even if the target turns out to be too far away.
void CAI2DefenceWeapon_AirStrikeManager::OnClientMessage(std::uint32_t number, HCLIENT client, MessageReader message) {
    if (number != MSG_CS_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE) return;
    const auto order = ReadRequest<GAMEPROTO_CS_AI2MODE_DEFENCEWEAPON_AIRSTRIKE_FIRE>(message);
    CAIModePlayerControllerEx* const player = GetAIModePlayerEx(client);
    if (!order || !player || !IsLiving(*player) || !player->m_pWeapon) return;
    CWeapon& item = *player->m_pWeapon;
    // What he holds now must be the item of this manager; derived managers answer with their own.
    if (item.m_nWeaponId != GetItemId()) return;
    // A special weapon pays with a shot, anything else with the item itself. If the price can't be
    // taken, no strike starts.
    if (player->HasSpecialWeapon() ? !item.ConsumeShot() : !player->PutItemAway()) return;
    Fire(player, order->m_vTarget, ToSeconds(order->m_nEndTime - order->m_nStartTime));
}

void CAI2DefenceWeapon_AirStrikeManager::LoadTuning() {
    ReadTuning("AirStrike", GetSpecialItemId(kDefenceAirStrike, 1));
}

void CAI2DefenceWeapon_AirStrikeManager::ReadTuning(const std::string& prefix, int weaponId) {
    ReadScriptValues({{prefix + "_DamageToAI", &m_nDamageToAI}, {prefix + "_DamageToPlayer", &m_nDamageToPlayer}});
    // For an unknown weapon the range keeps its earlier value, at first 30000.
    if (const WeaponBute* const weapon = GetWeaponBute(weaponId)) m_fRange = weapon->Range;
}

bool CAI2DefenceWeapon_AirStrikeManager::Fire(const CCharacter* player, const LTVector& target, float aimingTime) {
    if (!player || !Validate(*player, target, aimingTime)) return false;
    Launch(*player, target);
    return true;
}

bool CAI2DefenceWeapon_AirStrikeManager::Validate(const CCharacter& player, const LTVector& target,
                                                  float aimingTime) const {
    LTVector position;
    g_pServer->GetPosition(player.m_hObject, position);
    // Both limits are eased a little. With the defaults, a target up to 30300 away and half a
    // second of aiming are enough.
    return VectorDistance(position, target) <= m_fRange + kRangeTolerance && aimingTime >= m_fAimTime - kAimTolerance;
}

void CAI2DefenceWeapon_AirStrikeManager::Launch(const CCharacter& player, const LTVector& target) {
    Start(std::make_unique<CAI2DefenceWeapon_AirStrike>(), player, target);
}

// `m_Strikes` is private, so derived managers hand over their own kinds of strike here. The
// manager owns them from then on.
void CAI2DefenceWeapon_AirStrikeManager::Start(std::unique_ptr<CAI2DefenceWeapon_AirStrike> strike,
                                               const CCharacter& player, const LTVector& target) {
    strike->Start(player.m_hObject, target);
    m_Strikes.push_back(std::move(strike));
}

/// A blast can end the match, which clears the strikes: those that are due are collected first.
void CAI2DefenceWeapon_AirStrikeManager::OnUpdate() {
    std::vector<AreaDamage> blasts;
    for (const auto& strike : m_Strikes) {
        strike->Update();
        // Reads and clears the flag in one step, so that a strike hurts only once.
        if (!std::exchange(strike->m_bDamageDue, false)) continue;
        for (const AreaDamage& area : MakeAreaDamage(*strike)) blasts.push_back(area);
    }
    std::erase_if(m_Strikes, [](const auto& strike) { return strike->m_bFinished; });
    // Every update has to ask for the next one. This is done before the blasts, whatever they set
    // off.
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    for (const AreaDamage& area : blasts) ApplyAreaDamage(area);
}

std::vector<CAI2DefenceWeapon_AirStrikeManager::AreaDamage> CAI2DefenceWeapon_AirStrikeManager::MakeAreaDamage(
    const CAI2DefenceWeapon_AirStrike& strike) const {
    // One circle around the target at full strength; `m_fRatio` stays 1.
    return {{.m_hAttacker = strike.m_hOwner, .m_vCenter = strike.m_vTarget, .m_fRadius = strike.m_fDamageRange}};
}

std::vector<HOBJECT> CAI2DefenceWeapon_AirStrikeManager::FindLiving(const AreaDamage& area) {
    std::vector<HOBJECT> objects =
        g_pServer->ObjectsInSphere(area.m_vCenter, area.m_fRadius, kFindMonsters | kFindPlayers | kFindBots);
    // Drops objects that aren't characters, and the dead.
    std::erase_if(objects, [](HOBJECT object) {
        const auto* const character = FindObject<CCharacter>(object);
        return !character || !character->IsAlive();
    });
    return objects;
}

void CAI2DefenceWeapon_AirStrikeManager::ApplyAreaDamage(const AreaDamage& area) {
    // Whoever gave the order may have left since. The blast then still hurts, but with no attacker
    // to name.
    const HOBJECT attacker = FindCharacterById(area.m_hAttacker) ? area.m_hAttacker : HOBJECT{};
    const auto weapon = static_cast<std::uint16_t>(GetSpecialItemId(kDefenceAirStrike, 1));
    for (const HOBJECT object : FindLiving(area)) {
        const auto* const victim = FindObject<CCharacter>(object);
        // Checked again although `FindLiving` has done so, since an earlier hit of this loop may
        // have killed or removed him. Computer players that aren't AI objects are spared.
        if (!victim || !victim->IsAlive() || (!victim->m_bAIObject && victim->IsComputerPlayer())) continue;
        const bool isMonster = victim->m_bAIObject;
        const DamageStruct hit{
            .m_fDamageAmount = static_cast<float>(isMonster ? m_nDamageToAI : m_nDamageToPlayer) * area.m_fRatio,
            .m_tWeaponType = weapon,
            .m_eDamageType = kDamageAirStrike};
        hit.Send(attacker, object, isMonster);
    }
}
