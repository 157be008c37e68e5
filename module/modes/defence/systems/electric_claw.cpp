// The electric claw, a special weapon: its flash strikes the monster at which a player aims, and leaps to others around
// that one. The server works out whom it strikes.
#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "character/aim.h"
#include "character/character_mgr.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/defence/defence_weapon.h"
#include "modes/defence/systems/sub_system.h"
#include "player/player_obj.h"
#include "protocol/defence_aid.h"
#include "protocol/object_messages.h"
#include "protocol/read_request.h"
#include "protocol/weapon.h"
#include "rules/participants.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>
#include <map>
#include <memory>
#include <numbers>
#include <optional>
#include <string>
#include <vector>

namespace {

bool IsElectricClaw(const WeaponBute* weapon) { return weapon && weapon->SpecialWeaponType == kSpecialElectricClaw; }

// Returns null with empty hands or any other weapon, so one null check covers both cases.
const WeaponBute* GetClawInHand(const CCharacter& player) {
    const WeaponBute* const weapon = player.m_pWeapon ? player.m_pWeapon->m_pRecord : nullptr;
    return IsElectricClaw(weapon) ? weapon : nullptr;
}

/// Only the level's fixed geometry is in the way.
bool IsWallBetween(const LTVector& from, const LTVector& to) { return g_pServer->CastSegment(from, to, 0).has_value(); }

/// One player's.
class CAI2SpecialWeapon_ElectricClaw {
public:
    explicit CAI2SpecialWeapon_ElectricClaw(std::uint8_t owner);

    void Attack(const CPlayerObj& player, int target);
    void SendSettings(HCLIENT client) const;  ///< null: to all
    // A setting below 1 counts as an addition to normal speed and one from 1 up as the factor
    // itself: 0.2 gives 1.2, 1.2 stays 1.2, and 0 gives 1, the normal speed.
    float GetSpeed() const { return m_fBonusMoveSpeed < 1 ? 1 + m_fBonusMoveSpeed : m_fBonusMoveSpeed; }

private:
    using Targets = decltype(GAMEPROTO_SC_AI2MODE_ELECTRICCLAW_ATTACK::m_Targets);

    bool CanStrike(const CPlayerObj& player, AIServerObjectBase* target) const;
    void FindOthers(const CPlayerObj& player, const LTVector& centre, Targets& targets) const;

    const std::uint8_t m_nOwner;
    int m_nDamage = 0;
    float m_fTargetRange = 0, m_fChainRange = 0;  // cm
    float m_fTargetAngle = 0, m_fChainAngle = 0;  // degrees
    float m_fBonusMoveSpeed = 0;                  ///< factor, or what is added to it
    // Counts the first monster too. It never exceeds what the message's target list can hold, so
    // filling that list up to this number cannot overflow it.
    int m_nMaxTargets = 0;
    // Indexed by a monster's place in the target list, so its size must equal m_nMaxTargets.
    std::vector<float> m_Damping;                ///< share of the damage that each monster gets
    // Empty until the first strike, which therefore never has to wait.
    std::optional<std::uint32_t> m_nLastAttack;  ///< ms
};

// Reads the scripts once, so the settings stay as they are for the life of the object.
CAI2SpecialWeapon_ElectricClaw::CAI2SpecialWeapon_ElectricClaw(std::uint8_t owner) : m_nOwner(owner) {
    const std::string prefix = "AI2SpecialWeapon_ElectricClaw_";
    ReadScriptValues({{prefix + "Damage", &m_nDamage},
                      {prefix + "TargetSearchRange", &m_fTargetRange, 0, kCentimetres},
                      {prefix + "TargetSearchAngle", &m_fTargetAngle},
                      {prefix + "ChainSearchRange", &m_fChainRange, 0, kCentimetres},
                      {prefix + "BonusMoveSpeed", &m_fBonusMoveSpeed},
                      {prefix + "MaxTargetCount", &m_nMaxTargets},
                      {prefix + "VaildChainAngle", &m_fChainAngle}});
    // Must come before the resize: a negative count from the scripts would turn into a huge size
    // in the cast.
    m_nMaxTargets = std::clamp(m_nMaxTargets, 0, static_cast<int>(Targets().max_size()));
    // The vector gets its final size here because the loop below hands out the addresses of its
    // elements. Growing it later could move them and leave those pointers dangling.
    m_Damping.resize(static_cast<std::size_t>(m_nMaxTargets));
    std::vector<ScriptValue> shares;
    // The script names count from 1 and the list from 0: Bounce1 is the share of the monster aimed
    // at, Bounce2 that of the first one the flash leaps to.
    for (std::size_t i = 0; i < m_Damping.size(); ++i)
        shares.push_back({prefix + "DamageDamping_Bounce" + std::to_string(i + 1), &m_Damping[i]});
    ReadScriptValues(shares);
}

// The limit is measured from the line of aim to one side, so 30 degrees accepts a cone 60 degrees
// wide. The angle is turned from radians into degrees before it is compared.
bool IsInView(const CPlayerObj& player, const LTVector& point, float degrees) {
    LTVector position;
    g_pServer->GetPosition(player.m_hObject, position);
    return AngleBetween(GetRotationForward(GetAimRotation(player)), Normalized(point - position)) * 180 /
               std::numbers::pi <=
           degrees;
}

// Judges the monster that the client names, by the server's own positions and aim. A null target
// is simply refused.
bool CAI2SpecialWeapon_ElectricClaw::CanStrike(const CPlayerObj& player, AIServerObjectBase* target) const {
    // Clients are told the angle without this addition: with 30 degrees in the scripts, the server
    // still accepts a target 40 degrees off the aim.
    constexpr float kAngleTolerance = 10;
    if (!target || !target->IsAlive()) return false;
    LTVector from;
    g_pServer->GetPosition(player.m_hObject, from);
    const LTVector to = target->GetPosition();
    return VectorDistance(from, to) <= m_fTargetRange && !IsWallBetween(from, to) &&
           IsInView(player, to, m_fTargetAngle + kAngleTolerance);
}

/// Around the first monster, not around the last one.
void CAI2SpecialWeapon_ElectricClaw::FindOthers(const CPlayerObj& player, const LTVector& centre,
                                                Targets& targets) const {
    // The sphere can contain the first monster as well. It is not struck twice because Attack has
    // already put its index into the list. If more monsters qualify than there is room for, the
    // order in which the engine returns them decides.
    for (const HOBJECT object : g_pServer->ObjectsInSphere(centre, m_fChainRange, kFindMonsters)) {
        if (targets.size() >= static_cast<std::size_t>(m_nMaxTargets)) return;
        AIServerObjectBase* const monster = FindLivingMonster(object);
        if (!monster || std::ranges::find(targets, monster->m_nAIIndex) != targets.end()) continue;
        const LTVector position = monster->GetPosition();
        // One clear direction is enough; a monster is left out only if the segment is blocked both
        // ways.
        if (IsWallBetween(centre, position) && IsWallBetween(position, centre)) continue;
        // The angle is seen from the player, not from the first monster, and gets no tolerance.
        if (IsInView(player, position, m_fChainAngle)) targets.push_back(monster->m_nAIIndex);
    }
}

// Works in two passes: first it picks all targets while everybody is still alive, then it deals
// the damage in the order of the list. The caller must keep this object alive throughout, since
// members are still read after each hit.
void CAI2SpecialWeapon_ElectricClaw::Attack(const CPlayerObj& player, int target) {
    constexpr std::uint32_t kInterval = 100;  // ms
    const WeaponBute* const weapon = GetClawInHand(player);
    const std::uint32_t now = g_pServer->Milliseconds();
    // The unsigned difference stays right when the clock wraps round: from 4294967290 to 50 it
    // gives 56 ms, still too early.
    if (!weapon || !g_pAIServerObjectManager || (m_nLastAttack && now - *m_nLastAttack < kInterval)) return;

    GAMEPROTO_SC_AI2MODE_ELECTRICCLAW_ATTACK attack{.m_nPlayer = m_nOwner};
    AIServerObjectBase* const first = g_pAIServerObjectManager->GetAIObject(target);
    if (CanStrike(player, first)) {
        m_nLastAttack = now;
        // The first monster has to go in before the search, both to get the first share and to be
        // skipped there. With a maximum of 0 the list stays empty, as FindOthers then adds nobody
        // either.
        if (m_nMaxTargets > 0) attack.m_Targets.push_back(target);
        FindOthers(player, first->GetPosition(), attack.m_Targets);
    }
    // A death may end the match: nothing of player and monsters is used before it has been looked up again.
    const HOBJECT owner = player.m_hObject;
    // The weapon's id is copied before any damage is dealt, so the loop no longer needs the weapon
    // record.
    DamageStruct hit{.m_tWeaponType = static_cast<std::uint16_t>(weapon->WeaponId),
                     .m_eDamageType = kDamageSpecialWeapon};
    for (std::size_t i = 0; i < attack.m_Targets.size(); ++i) {
        // Looked up afresh by index, as an earlier hit may have removed this monster. One that is
        // skipped still uses up its place, so the shares of those behind it don't shift.
        AIServerObjectBase* const monster = FindAIObject(attack.m_Targets[i]);
        if (!monster || !monster->IsAlive()) continue;
        // Each share applies to the full damage, not to what the previous monster got: 200 with
        // shares 1, 0.5 and 0.5 gives 200, 100 and 100.
        hit.m_fDamageAmount = static_cast<float>(m_nDamage) * m_Damping[i];
        // If the player's object is gone by now, the damage goes out without an attacker.
        hit.Send(g_pServer->ObjectOf(owner) ? owner : HOBJECT{}, monster->m_hObject, true);
    }
    // Sent even when nobody was struck, then with an empty list.
    SendToClient(Pack(MSG_SC_AI2MODE_ELECTRICCLAW_ATTACK, attack), {});
}

// Passes on the bonus speed as the scripts give it; whoever receives it has to apply the rule of
// GetSpeed himself.
void CAI2SpecialWeapon_ElectricClaw::SendSettings(HCLIENT client) const {
    SendToClient(Pack(MSG_SC_AI2MODE_ELECTRICCLAW_SETTING_VALUE,
                      GAMEPROTO_SC_AI2MODE_ELECTRICCLAW_SETTING_VALUE{.m_nPlayer = m_nOwner,
                                                                      .m_fBonusMoveSpeed = m_fBonusMoveSpeed,
                                                                      .m_fTargetRange = m_fTargetRange,
                                                                      .m_fTargetAngle = m_fTargetAngle,
                                                                      .m_fChainRange = m_fChainRange,
                                                                      .m_nMaxTargets = m_nMaxTargets,
                                                                      .m_fChainAngle = m_fChainAngle}),
                 client);
}

// --- Who has one

class CAI2SpecialWeaponSystem : public AI2SubSystem {
public:
    void BeginMatch() override { m_Claws.clear(); }
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    void OnLogInClient(HCLIENT client, std::uint8_t) override {
        for (const auto& [player, claw] : m_Claws) claw->SendSettings(client);
    }
    // The key is a slot, so a claw left behind would pass to the next player who gets that slot.
    void OnLogOutClient(HCLIENT, std::uint8_t player) override { m_Claws.erase(player); }
    void OnSendWeaponSlotInfo(CPlayerObj* player, const GAMEPROTO_SC_SET_WEAPONSLOT& slots) override;

private:
    void OnNotice(std::uint32_t code, MessageReader notice) override;

    // Shared, so that an attack in progress can hold on to its claw while the map drops it.
    std::map<std::uint8_t, std::shared_ptr<CAI2SpecialWeapon_ElectricClaw>> m_Claws;  ///< by the players' slots
};
REGISTER_CLASS(CAI2SpecialWeaponSystem);

// Whatever the player had is dropped first, so a notice of another kind leaves him without a claw.
// A repeated notice for the claw gives him a new one, with the scripts read again and no interval
// running.
void CAI2SpecialWeaponSystem::OnNotice(std::uint32_t code, MessageReader notice) {
    if (code != kNoticeSpecialWeapon) return;
    const auto weapon = Unpack<SpecialWeaponNotice>(notice);
    m_Claws.erase(weapon.m_nPlayer);
    if (weapon.m_nKind == kSpecialElectricClaw)
        m_Claws[weapon.m_nPlayer] = std::make_shared<CAI2SpecialWeapon_ElectricClaw>(weapon.m_nPlayer);
}

void CAI2SpecialWeaponSystem::OnClientMessage(HCLIENT client, MessageReader message) {
    if (message.ReadBits(16) != MSG_CS_AI2MODE_ELECTRICCLAW_ATTACK) return;
    const auto request = ReadRequest<GAMEPROTO_CS_AI2MODE_ELECTRICCLAW_ATTACK>(message);
    // The attacker is found through the connection and not through the message, so a client can
    // attack only as its own character. The cast also turns a null character into null.
    const auto* const player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacterByClient(client));
    if (!request || !player || !IsLiving(*player)) return;
    const auto found = m_Claws.find(player->tCharacterIndex);
    if (found == m_Claws.end()) return;
    const auto claw = found->second;  // a death may end the match, and take it away from him
    claw->Attack(*player, request->m_nTarget);
}

void CAI2SpecialWeaponSystem::OnSendWeaponSlotInfo(CPlayerObj* player, const GAMEPROTO_SC_SET_WEAPONSLOT& slots) {
    const auto claw = m_Claws.find(player->tCharacterIndex);
    // The slot number is checked here because it serves as an index in the next line.
    if (claw == m_Claws.end() || slots.m_nSlot >= slots.m_Slots.size()) return;
    if (!IsElectricClaw(GetWeaponBute(slots.m_Slots[slots.m_nSlot].m_nWeaponId))) return;
    // Reached only when the slot that the message names holds a claw.
    player->m_Talk.clawSpeed = claw->second->GetSpeed();
    claw->second->SendSettings({});
}

}  // namespace
