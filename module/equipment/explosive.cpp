/*
 * Runs the bomb from planting to its end. Plant takes it from None to Planted, and from there
 * either the countdown in Update leads to Explode or a player's defusal leads to DefuseSuccess.
 * Both of these take the object out of the world and let the round manager check for the end of
 * the round. Only Reset brings the state back to None, so it is needed before the bomb can be
 * planted again. Clients follow through one message, sent filled in when the bomb is planted and
 * with default values when it is gone.
 */
#include "equipment/explosive.h"

#include "character/character_mgr.h"
#include "character/senders.h"
#include "data/weapon_bute.h"
#include "modes/arcade/tagging.h"
#include "protocol/items.h"
#include "protocol/sender_notices.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/bomb_sites.h"

#include <optional>

REGISTER_CLASS(CExplosive);

CExplosive* g_pExplosive = nullptr;

namespace {

constexpr float kBombTime = 40;
constexpr float kUpdateInterval = 0.5f;
constexpr float kMass = 10000;
constexpr float kDefuseRange = 300;
constexpr float kDefuserReach = 100;
constexpr float kDetectRange = 4000;
constexpr std::uint32_t kGroundFlags = kFlagGravity | 0x2800000;  // the other two are for the clients

constexpr float kPlantReach = 120;    // in front of the planter
constexpr float kPlantDistance = 10;  // from what is there
constexpr int kMaxObjectsBefore = 13;
constexpr float kSteepestFloor = 0.7071f;  // 45 degrees

bool IsTagging() { return GetGameType() == kGameTypeTagging; }

// The last argument is the mask: only the bits in `flags` change, the object's other flags stay.
void SetMainFlags(HOBJECT object, bool on, std::uint32_t flags) {
    g_pCommon->SetFlags(object, FlagWord::Main, on ? flags : 0, flags);
}

/// A floor right in front of the planter: a step or a slope.
std::optional<LTVector> FindFloorAhead(const LTVector& position, const LTRotation& rotation) {
    LTVector forward = GetRotationForward(rotation);
    // Looking up or down must not matter, so the direction is made level and then brought back to
    // length 1.
    forward.y = 0;
    Normalize(forward);
    const LTVector end = position + kPlantReach * forward;
    LTVector start = position;
    // Walks through up to 13 hits along the line, passing over players and other things until the
    // level itself is hit.
    for (int i = 0; i < kMaxObjectsBefore; ++i) {
        const std::optional<CastHit> hit = g_pServer->CastSegment(start, end, kCastObjects | kCastIgnoreNonSolid);
        if (!hit) return {};
        if (g_pCommon->TypeOf(hit->object) == ObjectType::WorldModel || g_pPhysics->IsWorldObject(hit->object)) {
            // A wall has a normal with y near 0 and is refused, as is all that is steeper than 45
            // degrees. The bomb then goes to the planter's own place.
            if (hit->normal.y < kSteepestFloor) return {};
            return hit->point - kPlantDistance * forward;
        }
        // One unit beyond the hit, so that the next cast doesn't begin on the same surface.
        start = hit->point + forward;
    }
    return {};
}

}  // namespace

// With 0 in tagging the bomb explodes at its first update, about half a second after planting.
float GetBombTime() { return IsTagging() ? 0 : kBombTime; }

CExplosive::CExplosive() {
    Reset();
    g_pExplosive = this;
}

CExplosive::~CExplosive() {
    // Another bomb may have registered itself in the meantime; its pointer must stay.
    if (g_pExplosive == this) g_pExplosive = nullptr;
}

std::uint32_t CExplosive::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message != EngineMessage::Update) return BaseClass::EngineMessageFn(message, data, value);
    Update();
    return 1;
}

// The weapon number is kept. The constructor comes through here too, hence the test of the object
// handle.
void CExplosive::Reset() {
    m_nState = BombState::None;
    m_bDefusing = false;
    m_nSite = -1;
    m_bDetected = false;
    m_fTimer = GetBombTime();
    m_nPlanterTeam = kNoTeam;
    m_nPlanterUserNumber = m_nDefuserUserNumber = -1;
    m_vDefuserPosition = {};
    if (m_hObject) {
        SetMainFlags(m_hObject, false, kFlagVisible);
        g_pServer->SetPosition(m_hObject, kInvalidVector);
    }
    AnnounceReset();
}

// Works only from None, and a refusal changes nothing. With keepPosition the bomb is put back
// exactly where it was: a place outside the sites is accepted, no floor is searched, and the help
// message and the tagging call are left out.
bool CExplosive::Plant(const LTVector& position, const LTRotation& rotation, std::uint8_t planter,
                       int planterUserNumber, bool keepPosition) {
    if (m_nState != BombState::None) return false;
    const std::uint16_t site = CBombSites::GetInstance().FindSiteAt(position);
    if (site == CBombSites::kNoSite && !keepPosition) return false;

    m_nState = BombState::Planted;
    m_nSite = static_cast<std::int16_t>(site);
    m_nPlanterTeam = GetTeamOfSlotIndex(planter);
    // After a move to another server he may still load, or not come at all.
    if (m_nPlanterTeam == kNoTeam && !IsTagging()) m_nPlanterTeam = GetRoomInfo()->nBombTeam;
    m_nPlanterUserNumber = planterUserNumber;
    m_rRotation = rotation;
    m_vPosition = position;
    if (!keepPosition) {
        CCharacter* const character = g_pCharacterMgr->GetCharacter(planter);
        const bool isHuman = character && character->IsPlayingPerson();
        if (isHuman) character->SetPlantedBomb(true);
        m_vPosition = FindFloorAhead(position, rotation).value_or(isHuman ? character->GetPosition() : position);
    }

    g_pServer->SetActive(m_hObject, true);
    g_pServer->SetPosition(m_hObject, m_vPosition);
    g_pPhysics->SetMass(m_hObject, kMass);
    SetMainFlags(m_hObject, true, kFlagVisible);
    // A newly planted bomb gets gravity and may drop to the floor; one that keeps its position has
    // it switched off.
    SetMainFlags(m_hObject, !keepPosition, kGroundFlags);
    m_fTimer = GetBombTime();
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);

    RuleHook_OnC4Planted(planter);
    AnnouncePlanted();
    PrintLog(PrintLevel::Information, "C4 Planted!!");
    if (keepPosition) return true;
    SendMessage51Simple(IsTagging() ? kHelpPlantedTagging : kHelpPlanted, 0, 0);
    if (IsTagging()) OnTaggingBombPlanted();
    return true;
}

void CExplosive::Update() {
    // An interval of 0 ends the updates once the bomb is defused, exploded or reset.
    if (m_nState != BombState::Planted) return g_pServer->SetNextUpdate(m_hObject, 0);
    m_fTimer -= g_pServer->FrameTime(m_hObject);

    // It may fall, but nothing lifts it.
    LTVector position = m_vPosition;
    g_pServer->GetPosition(m_hObject, position);
    // The lowest height reached so far is the limit. If it fell from 100 to 80, then 80 is stored,
    // and a push up to 90 puts it back to 80.
    if (position.y > m_vPosition.y)
        g_pServer->SetPosition(m_hObject, m_vPosition);
    else
        m_vPosition = position;

    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    if (m_fTimer <= 0) Explode();
}

void CExplosive::TakeAway() {
    g_pServer->SetPosition(m_hObject, kInvalidVector);
    SetMainFlags(m_hObject, false, kFlagVisible | kFlagGravity);
    g_pServer->SetActive(m_hObject, false);
}

void CExplosive::Explode() {
    // Set before anything else, so that code called during the blast no longer finds a planted
    // bomb.
    m_nState = BombState::Exploded;
    TakeAway();

    // Copies, since Reset and Plant overwrite these fields. The object itself can't tell the place
    // any more: TakeAway has moved it.
    const int planterUserNumber = m_nPlanterUserNumber;
    const LTVector position = m_vPosition;
    const LTRotation rotation = m_rRotation;
    if (!IsTagging()) {
        const WeaponBute* const weapon = GetWeaponBute(m_nWeaponId);
        // IsHurtingVictims is true just while the damage is dealt. It has to be false again before
        // CheckRoundEnd at the bottom.
        m_bInBlast = true;
        RadiusDamage{
            // The racing factor scales distances.
            .m_vCenter = position,
            .m_fRadius = GetWeaponDamageValue(weapon, GetGameType(), WeaponValue::Range) * RuleHook_GetRacingFactor63(),
            .m_fDamage = GetWeaponDamageValue(weapon, GetGameType(), WeaponValue::Damage),
            .m_tWeaponType = m_nWeaponId,
            .m_bIncludePlayers = true}
            .Apply();
        m_bInBlast = false;
        for (const LTVector& place : {position, position + LTVector{200, 0, 0}})
            SendClientFXSimple("c4-explode", {}, &place, &rotation, 0);
        SendPlaySoundAt("C4Explode", position);
    }

    const int planter = FindUserSlot(planterUserNumber);  // -1 if he has left
    // Points and the explosion count are booked only in rounds that count.
    if (g_pRoundMgr && g_pRoundMgr->m_bCountedRound) {
        g_pRoundMgr->m_EPMgr.CalcEventEP(planterUserNumber, kEPC4Blow);
        if (CCharacter* const character = g_pCharacterMgr->GetCharacter(planter)) character->CountBombExplosion();
    }
    // The cast turns the -1 of a planter who has left into 255.
    if (IsTagging()) OnTaggingBombExploded(m_nPlanterTeam, static_cast<std::uint8_t>(planter), position);
    AnnounceReset();
    // Comes last because it can end the round; the messages and bookings of this one must be done
    // by then.
    if (g_pRoundMgr) g_pRoundMgr->CheckRoundEnd();
}

bool CExplosive::StartDefuse(int userNumber, const LTVector& position) {
    if (!CanStartDefuse(position)) return false;
    m_bDefusing = true;
    m_nDefuserUserNumber = userNumber;
    m_vDefuserPosition = position;
    return true;
}

bool CExplosive::CancelDefuse(int userNumber) {
    if (!IsBeingDefusedBy(userNumber)) return false;
    m_bDefusing = false;
    m_nDefuserUserNumber = -1;
    return true;
}

void CExplosive::DefuseSuccess(int userNumber) {
    if (m_nState != BombState::Planted) return;
    m_nState = BombState::Defused;
    m_bDefusing = false;
    // Stays after the defusal, so GetDefuserUserNumber can name him until the next Reset or the
    // next defusal.
    m_nDefuserUserNumber = userNumber;
    TakeAway();
    m_fTimer = GetBombTime();
    // The state must already be Defused here, as the check depends on how the bomb ended. Points
    // are given only if the check returns true.
    if (g_pRoundMgr && g_pRoundMgr->CheckRoundEnd()) g_pRoundMgr->m_EPMgr.CalcEventEP(userNumber, kEPC4Defuse);
    SendPlaySound("DefuseSuccess", m_hObject);
    AnnounceReset();
}

bool CExplosive::IsBeingDefusedBy(int userNumber) const {
    // The number alone isn't enough: -1 stands for nobody and also for a character without a user,
    // so m_bDefusing must be set as well.
    return m_nState == BombState::Planted && m_bDefusing && m_nDefuserUserNumber == userNumber;
}

bool CExplosive::IsDefusingUser(std::uint8_t slot) const {
    const UserInfo* const user = GetUserInfoSlot(slot);
    return user && IsBeingDefusedBy(user->nUserNumber);
}

bool CExplosive::CanStartDefuse(const LTVector& position) const {
    return m_nState == BombState::Planted && !m_bDefusing && HorizontalDistance(m_vPosition, position) < kDefuseRange;
}

bool CExplosive::IsDefuserOutOfRange(std::uint8_t slot, const LTVector& position) const {
    // Measured from where he began, not from the bomb: 99 away from that spot he may go on, at 100
    // he is out. Height doesn't count.
    return IsDefusingUser(slot) && HorizontalDistance(m_vDefuserPosition, position) >= kDefuserReach;
}

bool CExplosive::CheckDetected(const LTVector& position) {
    if (m_bDetected || m_nState != BombState::Planted) return false;
    // Once set, this makes later calls return false until Reset. Unlike the defusing ranges, the
    // distance includes height.
    m_bDetected = VectorDistance(m_vPosition, position) <= kDetectRange;
    return m_bDetected;
}

void CExplosive::AnnouncePlanted() {
    GAMEPROTO_SC_SENDC4OBJECT notice{.m_hBomb = m_hObject, .m_bPlanted = true, .m_nSite = m_nSite};
    // Asks the engine for the place, so Plant must have moved the object before this.
    g_pServer->GetPosition(m_hObject, notice.m_vPosition);
    SendToClient(Pack(MSG_SC_SENDC4OBJECT, notice), {});
}

// Sent after an explosion or a defusal as well, not just by Reset.
void CExplosive::AnnounceReset() { SendToClient(Pack(MSG_SC_SENDC4OBJECT, GAMEPROTO_SC_SENDC4OBJECT{}), {}); }
