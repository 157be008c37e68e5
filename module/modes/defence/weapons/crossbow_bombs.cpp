/*
 * Keeps bombs that stick to a monster, known by its AI index, or lie at a place, and counts their
 * time down at each update. AddBomb gives a new one the time that OnAllObjectsCreated has read, so
 * the tuning must come first. OnUpdate moves the bombs along with their carriers and hands copies
 * of those whose time is over to Explode, which deals the damage and tells the clients.
 */
#include "modes/defence/weapons/crossbow_bombs.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "modes/defence/defence_weapon.h"
#include "protocol/air_strike.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"

REGISTER_CLASS(CAI2DefenceWeapon_CrossBowBombManager);

void CAI2DefenceWeapon_CrossBowBombManager::OnAllObjectsCreated() {
    ReadScriptValues({{"CrossBow_BombExplosionTime", &m_fExplosionTime, 2},
                      {"CrossBow_BombOwnerDamage", &m_fOwnerDamage, 1000},
                      {"CrossBow_BombAroundDamage", &m_fAroundDamage, 100},
                      {"CrossBow_BombDamageRange", &m_fRange, 8, kCentimetres}});
}

int CAI2DefenceWeapon_CrossBowBombManager::AddBomb(HOBJECT owner, int carrier, const LTVector& position) {
    // Counted up before use: the first bomb is number 1, and erasing bombs doesn't free their
    // numbers. The clients are told of a bomb by this number.
    m_Bombs.push_back({.m_nNumber = ++m_nLastNumber,
                       .m_hOwner = owner,
                       .m_nCarrier = carrier,
                       .m_vPosition = position,
                       .m_fSecondsLeft = m_fExplosionTime});
    return m_nLastNumber;
}

/// A bomb stays where its carrier dies.
void CAI2DefenceWeapon_CrossBowBombManager::OnUpdate() {
    const float seconds = g_pServer->FrameTime(m_hObject);
    std::vector<Bomb> due;
    for (Bomb& bomb : m_Bombs) {
        bomb.m_fSecondsLeft -= seconds;
        // If the carrier can't be found, the bomb keeps the last position it was given.
        if (AIServerObjectBase* const carrier = FindAIObject(bomb.m_nCarrier)) {
            bomb.m_vPosition = carrier->GetPosition();
            if (!carrier->IsAlive()) {
                SendToClient(
                    Pack(
                        MSG_SC_AI2MODE_DEFENCEWEAPON_CROSSBOWBOMB_OWNERDEAD,
                        GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_CROSSBOWBOMB_OWNERDEAD{
                            .m_nBomb = bomb.m_nNumber, .m_nCarrier = bomb.m_nCarrier, .m_vPosition = bomb.m_vPosition}),
                    {});
                // Cut loose, so that the message goes out once and Explode finds no carrier to
                // hurt.
                bomb.m_nCarrier = -1;
            }
        }
        if (!(bomb.m_fSecondsLeft > 0)) due.push_back(bomb);
    }
    // Uses the same condition as the copying above, so a bomb that explodes is also gone from the
    // list. This and the next update come before the explosions: whatever the damage sets off may
    // change m_Bombs, while the loop below runs over its own copies.
    std::erase_if(m_Bombs, [](const Bomb& bomb) { return !(bomb.m_fSecondsLeft > 0); });
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    for (const Bomb& bomb : due) Explode(bomb);
}

void CAI2DefenceWeapon_CrossBowBombManager::Explode(const Bomb& bomb) const {
    constexpr std::uint16_t kCrossbow = 1388;
    const HOBJECT owner = FindCharacterById(bomb.m_hOwner) ? bomb.m_hOwner : HOBJECT{};
    const AIServerObjectBase* const carrier = FindAIObject(bomb.m_nCarrier);
    const HOBJECT carrierObject = carrier ? carrier->m_hObject : HOBJECT{};
    // The carrier gets its own, separate damage and is left out below; by default it takes 1000
    // and the others 100.
    DamageStruct{.m_fDamageAmount = m_fOwnerDamage, .m_tWeaponType = kCrossbow}.Send(owner, carrierObject, true);
    for (const HOBJECT monster : g_pServer->ObjectsInSphere(bomb.m_vPosition, m_fRange, kFindMonsters))
        if (monster != carrierObject && FindLivingMonster(monster))
            DamageStruct{.m_fDamageAmount = m_fAroundDamage, .m_tWeaponType = kCrossbow}.Send(owner, monster, true);
    SendToClient(Pack(MSG_SC_AI2MODE_DEFENCEWEAPON_CROSSBOWBOMB_EXPLOSION,
                      GAMEPROTO_SC_AI2MODE_DEFENCEWEAPON_CROSSBOWBOMB_EXPLOSION{.m_nBomb = bomb.m_nNumber}),
                 {});
}
