/*
 * Runs a defence tower through its states: idle, ready, attack, down and idle again. Equip starts
 * a cycle, Update moves it on by the time spent in each state, and Fire has an effect only during
 * the attack. Every transition goes through ChangeState, which restarts the clock, tells the
 * clients and lets the rider go when the tower goes down. The class for a shooting rider builds on
 * this with a supply of shots, blast damage and messages to the rider and the clients.
 */
#include "modes/defence/tower_controller.h"

#include "character/character.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "data/weapon_ids.h"
#include "modes/defence/defence_weapon.h"
#include "protocol/defence_level.h"
#include "protocol/object_messages.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "world/level_object.h"

#include <algorithm>

namespace {

constexpr float kReadyTime = 1;  // seconds
constexpr float kDownTime = 1.5f;

}  // namespace

// ---- The cycle

void DefenceTowerCycle::Init(float operatingTime) {
    // The attack gets what the other two phases leave: 10 seconds give 7.5. It lasts at least one
    // second, so an operating time of 3 still makes a cycle of 3.5.
    m_fAttackTime = std::max(operatingTime - kReadyTime - kDownTime, 1.0f);
    // This calls overridden methods, among them SendState, which is pure in the base class. That
    // is why it stands in Init and not in the constructor.
    ChangeState(State::Idle);
    m_fOperatingTime = operatingTime;
    ReadTuning();
}

void DefenceTowerCycle::ReadTuning() {
    ReadScriptValues({{"AI2_DefenceTower_Damage", &m_fDamage},
                      {"AI2_DefenceTower_MaxDamageCount", &m_nMaxDamageCount},
                      {"AI2_DefenceTower_AttackInterval", &m_fAttackInterval}});
}

void DefenceTowerCycle::Update(float seconds) {
    m_fStateTime += seconds;
    switch (m_State) {
        case State::Idle: break;
        case State::Ready:
            if (m_fStateTime >= kReadyTime) ChangeState(State::Attack);
            break;
        case State::Attack:
            // The end is checked first, so the tick that ends the attack does no more attack work.
            if (m_fStateTime >= m_fAttackTime || IsSpent())
                ChangeState(State::Down);
            else
                UpdateAttack(seconds);
            break;
        case State::Down:
            if (m_fStateTime < kDownTime) break;
            // The tower is already idle and without a rider when the rule hears of it.
            ChangeState(State::Idle);
            TellRule(Pack(SwitchOffNotice{.m_hTower = m_hTower}), m_hTower);
            break;
    }
}

// The rider is forgotten here on the way down, so an override that still needs him must read
// m_hRider before it calls this.
void DefenceTowerCycle::ChangeState(State state) {
    m_State = state;
    m_fStateTime = 0;
    SendState({});
    if (state == State::Down) m_hRider = {};
}

void DefenceTowerCycle::Stop() {
    // Passing through Down releases the rider properly; the next line then skips the wait that
    // would normally follow.
    if (m_hRider) ChangeState(State::Down);
    if (m_State != State::Idle) ChangeState(State::Idle);
}

void DefenceTowerCycle::Equip(HOBJECT rider) {
    m_hRider = rider;
    ChangeState(State::Ready);
}

void DefenceTowerCycle::Hit(HOBJECT attacker, HOBJECT monster, float damage) {
    DamageStruct{.m_fDamageAmount = damage, .m_tWeaponType = kTowerGun, .m_eDamageType = kDamageShot}.Send(
        attacker, monster, true);
}

// ---- With a rider who shoots

void CAI2DefenceTowerContoller::ReadTuning() {
    constexpr float kDegree = 0.0174532924f;
    DefenceTowerCycle::ReadTuning();
    // The defaults are already in the unit of the member, while values from the scripts are
    // converted: 1.5707964 is 90 degrees in radians and 0.31415927 is 18.
    ReadScriptValues({{"AI2_DefenceTower_SearchRange", &m_fBlastRadius, 3500, kCentimetres},
                      {"AI2_DefenceTower_LeftRightDegreeLimit", &m_fLeftRightLimit, 1.5707964, kDegree},
                      {"AI2_DefenceTower_TopDownDegreeLimit", &m_fTopDownLimit, 0.31415927, kDegree},
                      {"AI2_DefenceTower_ShotCount", &m_nShotCount}});
}

void CAI2DefenceTowerContoller::ChangeState(State state) {
    // Kept because the base class clears m_hRider, while the message at the end still needs him.
    const HOBJECT leaver = state == State::Down ? m_hRider : HOBJECT{};
    if (leaver)
        SendToClient(Pack(MSG_SC_AI2MODE_DEFENCETOWER_EQUIPCANCEL_ACK,
                          GAMEPROTO_SC_AI2MODE_DEFENCETOWER_EQUIPCANCEL_ACK{.m_hTower = m_hTower, .m_hRider = leaver}),
                     {});
    // With an attack interval of 0.7 the fire interval is 0.2, so this becomes -0.2 and a shot at
    // time 0 already counts as 0.2 seconds after the last. It has to be reset with each state,
    // since the state's clock restarts as well.
    m_fLastShot = -GetFireInterval();  // the first shot needn't wait
    DefenceTowerCycle::ChangeState(state);
    // Sent last, so that whoever handles it finds the tower down and free of its rider.
    if (leaver) g_pServer->SendToObject(Pack(kObjectMessageTowerLeft), m_hTower, leaver);
}

void CAI2DefenceTowerContoller::SendState(HCLIENT client) const {
    SendToClient(Pack(MSG_SC_AI2MODE_DEFENCETOWER_CHANGESTATE,
                      GAMEPROTO_SC_AI2MODE_DEFENCETOWER_CHANGESTATE{.m_hTower = m_hTower,
                                                                    .m_nState = static_cast<std::uint8_t>(m_State)}),
                 client);
}

void CAI2DefenceTowerContoller::SendEquipAck(HCLIENT client) const {
    if (!m_hRider) return;
    SendToClient(Pack(MSG_SC_AI2MODE_DEFENCETOWER_EQUIP_ACK,
                      GAMEPROTO_SC_AI2MODE_DEFENCETOWER_EQUIP_ACK{.m_hTower = m_hTower,
                                                                  .m_hRider = m_hRider,
                                                                  .m_fAttackInterval = m_fAttackInterval,
                                                                  .m_fLeftRightLimit = m_fLeftRightLimit,
                                                                  .m_fTopDownLimit = m_fTopDownLimit}),
                 client);
}

void CAI2DefenceTowerContoller::Equip(HOBJECT rider) {
    // Filled up before the cycle starts; otherwise a tower emptied by the last rider would count
    // as spent as soon as its attack begins.
    m_nShotsLeft = m_nShotCount;
    DefenceTowerCycle::Equip(rider);
    // Only possible after the base class has stored the rider, for without one nothing is sent.
    SendEquipAck({});
    g_pServer->SendToObject(Pack(kObjectMessageTakeTower), m_hTower, rider);
}

void CAI2DefenceTowerContoller::Cancel(HOBJECT sender) {
    // The first test keeps a null sender from matching a tower that has no rider.
    if (sender && sender == m_hRider) ChangeState(State::Down);
}

void CAI2DefenceTowerContoller::Sync(HCLIENT client) {
    SendEquipAck(client);
    SendState(client);
}

/// Shots in quick succession are dropped. The tower is free again soon when its rider has left or died.
void CAI2DefenceTowerContoller::Fire(HOBJECT sender, const LTVector& point) {
    if (m_State != State::Attack || sender != m_hRider || m_fStateTime - m_fLastShot < GetFireInterval()) return;
    const CCharacter* const rider = FindCharacterById(m_hRider);
    if (!rider || !IsLiving(*rider)) return ChangeState(State::Down);
    m_fLastShot = m_fStateTime;
    // The last shot doesn't end the attack here; the next Update sees that none are left and
    // lowers the tower.
    --m_nShotsLeft;
    HitAround(point);
    SendToClient(
        Pack(MSG_SC_AI2MODE_DEFENCETOWER_FIRE,
             GAMEPROTO_SC_AI2MODE_DEFENCETOWER_FIRE{.m_hTower = m_hTower, .m_hRider = sender, .m_vPoint = point}),
        {});
}

/// It hits two more than the highest count.
void CAI2DefenceTowerContoller::HitAround(const LTVector& point) const {
    // Copied, so that all hits of one shot name the same attacker even if one of them makes the
    // tower lose its rider.
    const HOBJECT rider = m_hRider;
    int hits = 0;
    for (const HOBJECT monster : g_pServer->ObjectsInSphere(point, m_fBlastRadius, kFindMonsters)) {
        if (!FindLivingMonster(monster)) continue;
        Hit(rider, monster, m_fDamage);
        // The old count is compared after the hit: with a maximum of 1 it is 0, 1 and then 2, so
        // the loop ends after the third monster. Dead ones are passed over without being counted.
        if (hits++ > m_nMaxDamageCount) return;
    }
}
