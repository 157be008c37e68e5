// What happens to a character all the time: zones, falls, movement, aim and animation.

#include "ai/level/zones.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "character/respawn_steps.h"
#include "engine/rotation.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "player/client_talk.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/items.h"
#include "protocol/player.h"
#include "protocol/player_motion.h"
#include "rules/player_records.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/sub_zone.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kFatalDamage = 10000;
constexpr float kHarmlessFall = 1;  // up to this amount
// Keeps even an infinite amount from a client finite before it enters the damage.
constexpr float kWorstFall = 1e6f;

/// Should he fall out of the level, the bomb stays where he last stood.
void NotePlaceOfBomb(const CCharacter& character, const LTVector& position) {
    constexpr float kStandingHeight = 200;
    // The dead have no bomb to note, so a place noted in life isn't overwritten by the way down.
    CWeapon* const bomb = character.m_bAlive ? GetWeapon(character.GetWeaponSlotItem(kTargetSlotBomb)) : nullptr;
    if (!bomb || !bomb->m_pRecord || bomb->m_pRecord->WeaponClass != kWeaponClassBomb) return;
    const auto ground = CastDown(position, 0, kCastObjects | kCastIgnoreNonSolid, RayFilterObjectType2);
    // Standing 150 above the ground updates the place. At 250, or with no ground below, the
    // earlier one stays.
    if (ground && position.y - ground->point.y < kStandingHeight) bomb->m_vDropPosition = position;
}

// A player goes through his own warp, which does the whole job. Everyone else is placed on the
// server and announced with zero velocity; a computer player needs one more message, for the
// client that drives him.
void MoveTo(CCharacter& character, const LTVector& place) {
    if (auto* const player = dynamic_cast<CPlayerObj*>(&character)) {
        player->SendPlayerWarp(place);
        return;
    }
    PlaceAt(character, place, character.m_rRotation);
    character.SendVelocity(place, {}, true, false, true);
    if (!character.IsComputerPlayer()) return;
    GAMEPROTO_SC_AI_RESPAWN notice{
        .m_nPlayer = character.tCharacterIndex, .m_vPosition = place, .m_rRotation = character.m_rRotation};
    g_pServer->SendToAllClients(Pack(MSG_SC_AI_RESPAWN, notice), Delivery::Guaranteed);  // his driver moves him
}

/// Whom the fall hasn't killed would stay down there. Monsters have no start points.
void BringBack(CCharacter& character) {
    if (FindCharacterById(character.m_hObject) != &character) return;
    // Starts from the present position: if no start point is chosen and it stays unchanged, the
    // check below finds it still under the map and nobody is moved.
    LTVector place = character.GetPosition();
    LTRotation rotation;
    character.SelectRespawnPoint(place, rotation, character.m_bNano, 0);
    if (!IsBelowTheMap(place)) MoveTo(character, place);
}

/// Hurts the character from behind. The amount is what its client says: it may be no number, or none that fits.
void HurtItself(CCharacter& character, float amount, DamageType type) {
    // Written as a negation because every comparison with NaN is false: this form drops it,
    // whereas "amount <= kHarmlessFall" would let it through. An amount of exactly 1 does no harm,
    // 1.5 does.
    if (!(amount > kHarmlessFall)) return;
    LTRotation rotation;
    g_pServer->GetRotation(character.m_hObject, rotation);
    // One forward vector is subtracted from the position, which puts the source of the damage
    // right behind the back.
    DamageStruct{.m_vSourcePos = character.GetPosition() - GetRotationForward(rotation),
                 .m_fDamageAmount = std::min(amount, kWorstFall),
                 .m_eDamageType = type}
        .Send({}, character.m_hObject);
}

// Only teams 0 and 1 can defend, and of these the one that doesn't carry the bomb. With bomb team
// 0, team 1 defends; any other value never does.
bool DefendsBombSites(const CCharacter& character) {
    const std::uint8_t team = GetTeamOfSlotIndex(character.tCharacterIndex);
    return team <= 1 && team != GetRoomInfo()->nBombTeam;
}

/// The first defender who comes near the planted bomb finds it for his team.
void DetectBomb(const CCharacter& character, const LTVector& position) {
    if (!g_pExplosive || !character.m_bAlive || GetGameType() == kGameTypeWave) return;
    // The bomb is asked last, so that only a living defender can trigger the detection.
    if (!DefendsBombSites(character) || !g_pExplosive->CheckDetected(position)) return;
    const MessageWriter notice =
        Pack(MSG_SC_C4DETECTED,
             GAMEPROTO_SC_C4DETECTED{.m_nPlayer = character.tCharacterIndex, .m_nBombId = g_pExplosive->m_nWeaponId});
    // Packed once and sent to each person who defends. Computer players on the team may find the
    // bomb but aren't told.
    for (const CCharacter* const other : g_pCharacterMgr->GetSlots())
        if (other && other->IsPlayingPerson() && DefendsBombSites(*other))
            g_pServer->SendToClient(notice, GetClientOf(other), Delivery::Guaranteed);
}

}  // namespace

void CheckFall(CCharacter& character) {
    if (!character.m_bAlive || !IsBelowTheMap(character.GetPosition())) return;
    auto* const player = dynamic_cast<CPlayerObj*>(&character);
    if (player && SpeaksOfOldPlace(*player, player->GetPosition())) return;  // he has been brought back already
    const HOBJECT object = character.m_hObject;
    // Fatal damage can set off a death, a respawn or even the removal of the object, so handle and
    // life are noted beforehand.
    const std::uint32_t life = character.m_nRespawnCount;
    DamageStruct{.m_fDamageAmount = kFatalDamage}.Send({}, object);
    // The order matters: the handle must still lead to this address before a member of the
    // character may be read. A changed respawn count means a new life, which must not be moved.
    if (g_pServer->ObjectOf(object) == &character && character.m_bAlive && character.m_nRespawnCount == life &&
        IsBelowTheMap(character.GetPosition()))
        BringBack(character);
}

void CCharacter::Update() {
    CheckFall(*this);
    UpdateCurrentZone();
}

void CCharacter::UpdateCurrentZone() {
    const CSubZoneMgr& zones = CSubZoneMgr::GetInstance();
    if (!zones.HasZones()) return;
    const HOBJECT zone = zones.PickTopPriorityZone(g_pServer->ContainersOf(m_hObject));
    // Runs on every update, but the properties are read again only when the zone with the highest
    // priority has changed.
    if (zone == m_hCurrentRegion) return;
    m_hCurrentRegion = zone;
    zones.GetZoneProps(zone, *m_tCurrentRegion);
}

// The index is -1 when the level has no such zones, which spares the query for containers.
int CCharacter::FindDodgeZone() {
    const CSubAIDodgeZoneMgr& zones = CSubAIDodgeZoneMgr::GetInstance();
    return zones.HasZones() ? zones.FindZoneIndex(g_pServer->ContainersOf(m_hObject)) : -1;
}

// False means that the map's flag has swallowed a landing on solid ground. An amount of 5 is then
// ignored on the ground but still hurts in water. Harmless amounts return true without any damage.
bool CCharacter::OnLandingDamage(float amount, bool intoWater) {
    if (!intoWater && amount > kHarmlessFall && GetMapHostFlag1028()) return false;
    HurtItself(*this, amount, intoWater ? kDamageFall : kDamageLanding);
    return true;
}

// Doesn't ask for the map's flag, unlike a landing.
void CCharacter::OnFallDamage(float amount) { HurtItself(*this, amount, kDamageFall); }

void CCharacter::SendVelocity(const LTVector& position, const LTVector& velocity, bool flagA, bool flagB,
                              bool hasVelocity) {
    // Read and cleared in one step: only the first message after a spawn is forced to be relayed,
    // later ones follow flagA.
    const bool hasJustSpawned = std::exchange(m_bJustSpawned, false);
    SendToClient(Pack(MSG_SC_VELOCITY, GAMEPROTO_SC_VELOCITY{.m_nGameType = GetGameType(),
                                                             .m_bHasVelocity = hasVelocity,
                                                             .m_vPosition = position,
                                                             .m_Velocity = velocity,
                                                             .m_nPlayer = tCharacterIndex,
                                                             .m_bRelay = hasJustSpawned || flagA,
                                                             .m_bSpeedCheck = flagB,
                                                             .m_bLoaded = IsInSubZone()}),
                 {});
    // Both use the position from the message, not the one the object has. MoveTo() comes through
    // here too, so a character who is brought back can note a new place for his bomb.
    DetectBomb(*this, position);
    NotePlaceOfBomb(*this, position);
}

void CCharacter::SetGunDirection(const EulerAngles& direction) {
    m_GunDirection = direction;
    LTRotation upright;
    // Yields two rotations: the full aim, which is kept in the character, and an upright one,
    // which the object gets. A dead character still takes the aim but neither turns nor sends it.
    m_rRotation = RotationFromAngles(direction.pitch, direction.yaw, direction.roll, &upright);
    if (!m_bAlive) return;
    g_pServer->SetRotation(m_hObject, upright);  // wherever he aims
    const auto pack = [this](const EulerAngles& angles) {
        return Pack(MSG_SC_GUNDIRROT, GAMEPROTO_SC_GUNDIRROT{.m_nPlayer = tCharacterIndex,
                                                             .m_vAngles = {angles.pitch, angles.yaw, angles.roll}});
    };
    SendToClient(pack(direction), {});
    // The clients get the angles as they came in, the spectating server gets them normalized, so
    // they are packed a second time.
    if (g_pServer->IsConnectedSpectatingServer())
        g_pServer->SendToSpectatingServer(pack(NormalizeEulerAngles(direction)));
}

bool CCharacter::StartAnimation(std::uint16_t animation, std::uint8_t tracker, bool looping, bool inZone,
                                std::uint8_t /*action*/, std::uint8_t clientValue, float rate) {
    if (!RuleHook_SelectAnimation(this, animation, tracker)) return false;
    // A rate of 0 stands for normal speed. It is replaced before playing so that the server and
    // the notice use the same value.
    if (rate == 0) rate = 1;
    // An animation that can't be played is neither sent nor remembered.
    if (!PlayAnimation(animation, tracker, looping, rate)) return false;

    GAMEPROTO_SC_ANIM notice{.m_nAnimation = animation,
                             .m_nTracker = tracker,
                             .m_bLooping = looping,
                             .m_fRate = rate,
                             .m_nPlayer = tCharacterIndex,
                             .m_bInZone = inZone,
                             .m_nClientValue = clientValue};
    // Kept for SendAnimsToSpectator(), which repeats the latest one of each tracker. An animation
    // on any other tracker is sent but not kept.
    if (tracker == m_nUpperTracker) *m_msgUpperAnim = notice;
    if (tracker == m_nLowerTracker) *m_msgLowerAnim = notice;
    SendToClient(Pack(MSG_SC_ANIM, notice), {});
    return true;
}
