// What players hit: the mother crawler with a weapon that she feels, and the shield of the jet-pack demolisher, of
// which only their clients know.
#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "character/character_mgr.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "character/parts.h"
#include "data/weapon_bute.h"
#include "modes/defence/battleship/player.h"
#include "modes/defence/battleship/rule.h"
#include "protocol/defence_weapons.h"
#include "protocol/read_request.h"
#include "shell/globals.h"

void CGameRule_AI2BattleShip::OnClientMessage(HCLIENT client, MessageReader message) {
    // Reading moves the position in a message. The type is read from a copy, so the base class
    // gets the message from its start.
    MessageReader body = message;
    if (body.ReadBits(16) == MSG_CS_AI2BATTLESHIP_JETPACKDEMOLISHER_SHIELD_HIT) OnShieldHit(client, body);
    CGameRuleAI2ModeEx::OnClientMessage(client, message);
}

void CGameRule_AI2BattleShip::OnPlayerFire(CCharacter* shooter, DamageStruct& hit) {
    CGameRuleAI2ModeEx::OnPlayerFire(shooter, hit);
    // What is noted here is the allowance that OnShieldHit spends, one pellet for each reported
    // hit.
    if (auto* const player = dynamic_cast<CAI2BattleShip_PlayerController*>(shooter))
        player->NoteShot(hit.m_tWeaponType);
}

void CGameRule_AI2BattleShip::OnPlayerShot(CCharacter* shooter, DamageStruct& hit, HOBJECT target,
                                           const LTVector& point, const LTRotation& rotation, int entry, int index) {
    constexpr int kCallingWeapon = 1000;
    CGameRuleAI2ModeEx::OnPlayerShot(shooter, hit, target, point, rotation, entry, index);
    // This comes after the base class, so that this damage type stands whatever the base class has
    // set.
    if (hit.m_tWeaponType == kCallingWeapon) hit.m_eDamageType = kDamageChildCall;
}

void CGameRule_AI2BattleShip::OnShieldHit(HCLIENT client, MessageReader message) const {
    constexpr int kShield = 19;  // part
    const auto report = ReadRequest<GAMEPROTO_CS_AI2BATTLESHIP_JETPACKDEMOLISHER_SHIELD_HIT>(message);
    auto* const player = dynamic_cast<CAI2BattleShip_PlayerController*>(g_pCharacterMgr->GetCharacterByClient(client));
    if (!report || !player) return;
    const AIServerObjectBase* const monster = FindAIObject(report->m_nAIIndex);
    const CParts* const part = CParts::FindPart(report->m_hPart);
    // The part and the monster are named separately in the report, so they have to belong
    // together: the part must be a shield and its owner the living monster.
    if (!monster || !monster->m_bAlive || !part || part->m_nPartId != kShield || part->m_hOwner != monster->m_hObject)
        return;
    // The id is narrowed once, and the same value serves the table lookup, the comparison with the
    // noted shot and the damage.
    const auto weaponId = static_cast<std::uint16_t>(report->m_nWeapon);
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    // TakeShieldHit comes last because it uses up a pellet; a report refused earlier costs none.
    // With 8 pellets to a shot, eight reports pass and the ninth is refused until the next shot.
    if (!weapon || !player->TakeShieldHit(weaponId)) return;
    // The amount comes from the server's weapon table, not from the report, and the damage goes to
    // the shield part instead of the monster.
    DamageStruct{.m_fDamageAmount = weapon->AmmoDamage, .m_tWeaponType = weaponId}.Send(player->m_hObject,
                                                                                        part->m_hObject);
}
