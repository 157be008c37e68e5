// What happens to a character all the time: zones, falls, movement, aim and animation.

#include "ai/level/zones.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "data/map_bute.h"
#include "engine/rotation.h"
#include "equipment/explosive.h"
#include "player/player_obj.h"
#include "protocol/items.h"
#include "protocol/player.h"
#include "protocol/player_motion.h"
#include "rules/player_records.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/sub_zone.h"

#include <algorithm>
#include <utility>

namespace {

constexpr float kFatalDamage = 10000;
constexpr float kHarmlessFall = 1;  // up to this amount
constexpr float kWorstFall = 1e6f;
constexpr std::uint8_t kBombDefenders = 1;

/// Has it fallen out of the world?
bool IsBelowTheMap(const CCharacter& character, const LTVector& position) {
    if (!character.m_bAlive || GetRoomInfo()->bStartWithAnyPlayer) return false;
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    return map && map->HellPosY > position.y;
}

/// Hurts the character from behind. The amount is what its client says: it may be no number, or none that fits.
void HurtItself(CCharacter& character, float amount, DamageType type) {
    if (!(amount > kHarmlessFall)) return;
    LTRotation rotation;
    g_pServer->GetRotation(character.m_hObject, rotation);
    DamageStruct{.m_vSourcePos = character.GetPosition() - GetRotationForward(rotation),
                 .m_fDamageAmount = std::min(amount, kWorstFall),
                 .m_eDamageType = type}
        .Send({}, character.m_hObject);
}

/// The first defender who comes near the planted bomb finds it for his team.
void DetectBomb(const CCharacter& character, const LTVector& position) {
    if (!g_pExplosive || GetGameType() == kGameTypeWave) return;
    if (GetTeamOfSlotIndex(character.tCharacterIndex) != kBombDefenders) return;
    if (!g_pExplosive->CheckDetected(position)) return;
    const MessageWriter notice =
        Pack(MSG_SC_C4DETECTED,
             GAMEPROTO_SC_C4DETECTED{.m_nPlayer = character.tCharacterIndex, .m_nBombId = g_pExplosive->m_nWeaponId});
    for (const CCharacter* const other : g_pCharacterMgr->GetSlots())
        if (other && other->IsPlayingPerson() && GetTeamOfSlotIndex(other->tCharacterIndex) == kBombDefenders)
            g_pServer->SendToClient(notice, GetClientOf(other), Delivery::Guaranteed);
}

}  // namespace

void CCharacter::Update() {
    const LTVector position = GetPosition();
    if (IsBelowTheMap(*this, position)) DamageStruct{.m_fDamageAmount = kFatalDamage}.Send({}, m_hObject);
    UpdateCurrentZone();
    // What had passed before his first update belongs to the last life.
    m_fLifeTime += m_fLifeTime == 0 ? g_pServer->FrameTime() : g_pServer->FrameTime(m_hObject);
}

void CCharacter::UpdateCurrentZone() {
    const CSubZoneMgr& zones = CSubZoneMgr::GetInstance();
    if (!zones.HasZones()) return;
    const HOBJECT zone = zones.PickTopPriorityZone(g_pServer->ContainersOf(m_hObject));
    if (zone == m_hCurrentRegion) return;
    m_hCurrentRegion = zone;
    zones.GetZoneProps(zone, *m_tCurrentRegion);
}

int CCharacter::FindDodgeZone() {
    const CSubAIDodgeZoneMgr& zones = CSubAIDodgeZoneMgr::GetInstance();
    return zones.HasZones() ? zones.FindZoneIndex(g_pServer->ContainersOf(m_hObject)) : -1;
}

bool CCharacter::OnLandingDamage(float amount, bool intoWater) {
    if (!intoWater && amount > kHarmlessFall && GetMapHostFlag1028()) return false;
    HurtItself(*this, amount, intoWater ? kDamageFall : kDamageLanding);
    return true;
}

void CCharacter::OnFallDamage(float amount) { HurtItself(*this, amount, kDamageFall); }

void CCharacter::SendVelocity(const LTVector& position, const LTVector& velocity, bool flagA, bool flagB,
                              bool hasVelocity) {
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
    DetectBomb(*this, position);
}

void CCharacter::SetGunDirection(const EulerAngles& direction) {
    m_GunDirection = direction;
    LTRotation upright;
    m_rRotation = RotationFromAngles(direction.pitch, direction.yaw, direction.roll, &upright);
    if (!m_bAlive) return;
    g_pServer->SetRotation(m_hObject, upright);  // wherever he aims
    const auto pack = [this](const EulerAngles& angles) {
        return Pack(MSG_SC_GUNDIRROT, GAMEPROTO_SC_GUNDIRROT{.m_nPlayer = tCharacterIndex,
                                                             .m_vAngles = {angles.pitch, angles.yaw, angles.roll}});
    };
    SendToClient(pack(direction), {});
    if (g_pServer->IsConnectedSpectatingServer())
        g_pServer->SendToSpectatingServer(pack(NormalizeEulerAngles(direction)));
}

bool CCharacter::StartAnimation(std::uint16_t animation, std::uint8_t tracker, bool looping, bool inZone,
                                std::uint8_t /*action*/, std::uint8_t clientValue, float rate) {
    if (!RuleHook_SelectAnimation(this, animation, tracker)) return false;
    if (rate == 0) rate = 1;
    if (!PlayAnimation(animation, tracker, looping, rate)) return false;

    GAMEPROTO_SC_ANIM notice{.m_nAnimation = animation,
                             .m_nTracker = tracker,
                             .m_bLooping = looping,
                             .m_fRate = rate,
                             .m_nPlayer = tCharacterIndex,
                             .m_bInZone = inZone,
                             .m_nClientValue = clientValue};
    if (tracker == m_nUpperTracker) *m_msgUpperAnim = notice;
    if (tracker == m_nLowerTracker) *m_msgLowerAnim = notice;
    SendToClient(Pack(MSG_SC_ANIM, notice), {});
    return true;
}
