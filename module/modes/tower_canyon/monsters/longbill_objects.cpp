/*
 * Runs on the server what the gunman leaves behind: a charge on a timer, a cloud of gas, and the
 * shell that flies before it. Setup has to follow the creation of charge and cloud, as it gives
 * them their values and the message that describes them to clients. The charge then counts up in
 * OnUpdate until it explodes or a player has worked on it long enough; both ways end in Finish,
 * and the next update removes it. The shell follows its path until time or a wall stops it, then
 * reports the landing point to its thrower. The cloud merely ages and answers whether a point lies
 * inside.
 */
#include "modes/tower_canyon/monsters/longbill_objects.h"

#include "ai/server_object_base.h"
#include "ai/unarmed_hits.h"
#include "character/character_mgr.h"
#include "character/damage.h"
#include "modes/tower_canyon/canyon/missions.h"
#include "modes/tower_canyon/object_manager.h"
#include "protocol/game_objects.h"
#include "protocol/longbill.h"
#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

REGISTER_CLASS(WesleyLongbillSettingC4);
REGISTER_CLASS(WesleyLongbillGasSmoke);
REGISTER_CLASS(WesleyLongbillThrowGasShell);

namespace {

// Seconds. Charge and cloud check their timers at about this step, so either may end up to a tenth
// of a second late, or more when frames are long.
constexpr float kUpdateInterval = 0.1f;
constexpr const char* kModel = "Models\\PLAYERVIEW\\AI_WAVE\\WAVE_C4\\QV-C4.ltb";

// The common head of both creation messages. The callers append their own fields, and the order of
// writing is the order in which clients must read.
MessageWriter MakeCreationMessage(GameObjectKind kind, HOBJECT object) {
    MessageWriter message = Pack(MSG_SC_GAMEOBJECT_CREATE);
    message.WriteBits(kind, 16);
    message.WriteObject(object);
    return message;
}

}  // namespace

// --- The explosive

void WesleyLongbillSettingC4::OnPrecreate(ObjectCreateInfo& info, bool /*isFromLevel*/) {
    info.objectType = ObjectType::Model;
    info.flags = kFlagVisible;
    info.modelFile = kModel;
    info.skins = {"ModelTextures\\PLAYERVIEW\\AI_WAVE\\PV-WAVE-C4.dtx"};
    info.scale = {5, 3.5f, 5};
}

// The first update has to be asked for here; after that OnUpdate asks for the next one itself.
void WesleyLongbillSettingC4::OnInitialUpdate() { g_pServer->SetNextUpdate(m_hObject, kUpdateInterval); }

void WesleyLongbillSettingC4::Setup(const Charge& charge) {
    m_Charge = charge;
    MessageWriter message = MakeCreationMessage(kObjectLongbillC4, m_hObject);
    message.WriteFloat(charge.m_fBoomTime);
    // The index goes out as raw 32 bits, so -1 for no owner travels as 4294967295.
    message.WriteBits(static_cast<std::uint32_t>(charge.m_nOwnerAIIndex), 32);
    SetCreationMessage(message);
}

void WesleyLongbillSettingC4::OnUpdate() {
    constexpr std::uint32_t kLongestWork = 10'000;  // ms
    // A finished charge lives until this update, so that the notice sent by Finish still names an
    // existing object.
    if (m_bFinished) return g_pServer->RemoveObject(m_hObject);
    const float seconds = g_pServer->FrameTime(m_hObject);
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    const std::uint32_t now = g_pServer->Milliseconds();
    // Forgets work of players who are dead or gone, and work begun ten seconds ago or more, so a
    // player has from 4 to 10 seconds after starting to complete it. The unsigned difference
    // survives a wrap of the clock: start 4294967290 and now 4 give 10 ms.
    std::erase_if(m_BreakupTimes, [=](const Work& work) {
        const CCharacter* const player = g_pCharacterMgr->GetCharacterByHandle(work.player);
        return now - work.start >= kLongestWork || !player || !player->IsAlive();
    });
    m_fElapsed += seconds;
    if (m_fElapsed >= m_Charge.m_fBoomTime) return Explode();
    const int shown = TruncateToInt32(m_fElapsed);
    // One message for each new whole second: 0.9 truncates to 0, which is the initial value, and
    // sends nothing; 1.0 gives 1 and does. The exchange stores the new number while it compares
    // the old one.
    if (shown == std::exchange(m_nShownSeconds, shown)) return;
    SendToClient(Pack(MSG_SC_AIMODE_WESLEYLONGBILL_SETTINGC4_INFO_UPDATE,
                      GAMEPROTO_SC_AIMODE_WESLEYLONGBILL_SETTINGC4_INFO_UPDATE{.m_nSeconds = shown}),
                 {});
}

/// The clients still need it to show how it ends.
void WesleyLongbillSettingC4::Finish(MessageReader notice) {
    // From here on IsReachedBy refuses everybody, so nobody can start or complete work on it, and
    // the next update removes it.
    m_bFinished = true;
    SendToClient(notice, {});
}

/// A wall core is hit wherever it stands, players only where no wall is between.
void WesleyLongbillSettingC4::Explode() {
    // A copy, because the damage sent below may end the match and remove this object; after that
    // no member may be touched, not even to ask for the handle.
    const HOBJECT self = m_hObject;
    Finish(Pack(MSG_SC_AIMODE_WESLEYLONGBILL_SETTINGC4_BOOM, ObjectNotice{.m_hObject = self}));
    const LTVector centre = GetPosition();
    for (const HOBJECT object : g_pServer->ObjectsInSphere(centre, m_Charge.m_fBoomRange, kFindCores | kFindPlayers)) {
        DamageStruct hit{.m_vSourcePos = centre, .m_tWeaponType = kFollowUpWeapon};
        if (HasObjectKindFlags(kKindCore, object)) {
            hit.m_fDamageAmount = m_Charge.m_fDamageToCore;
        } else {
            CCharacter* const player = g_pCharacterMgr->GetCharacterByHandle(object);
            if (!player || !player->IsAlive() || IsLevelBetween(centre, player->GetPosition())) continue;
            hit.m_fDamageAmount = m_Charge.m_fDamage;
        }
        hit.Send({}, object);
        if (!g_pServer->ObjectOf(self)) return;  // that has ended the match
    }
    // Sent even when the blast has reached nobody: going off is enough to fail this mission.
    TellRule(Pack(MissionStateMessage{.m_nMission = kMissionNoBlast, .m_nState = kMissionFailed}), self);
}

bool WesleyLongbillSettingC4::IsReachedBy(const CCharacter& player) const {
    // Centimetres, measured in space and compared as squares: a player 300 aside and 250 above
    // gives 152,500 against 160,000 and still reaches it.
    constexpr float kReach = 400;
    LTVector place;
    return !m_bFinished && player.IsAlive() && g_pServer->GetPosition(player.m_hObject, place) &&
           VectorDistanceSqr(place, GetPosition()) <= kReach * kReach;
}

void WesleyLongbillSettingC4::StartBreakup(const CCharacter& player) {
    // A second start while the first is still noted changes nothing, so repeating it neither
    // restarts the four seconds nor extends the ten.
    if (IsReachedBy(player) && !std::ranges::count(m_BreakupTimes, player.m_hObject, &Work::player))
        m_BreakupTimes.push_back({player.m_hObject, g_pServer->Milliseconds()});
}

void WesleyLongbillSettingC4::StopBreakup(const CCharacter& player) {
    std::erase_if(m_BreakupTimes, [&](const Work& work) { return work.player == player.m_hObject; });
}

void WesleyLongbillSettingC4::Breakup(const CCharacter& player) {
    constexpr std::uint32_t kWorkTime = 4'000;  // ms
    const auto work = std::ranges::find(m_BreakupTimes, player.m_hObject, &Work::player);
    // The reach is tested again at the end, and the missing entry has to be ruled out before its
    // start is read.
    if (!IsReachedBy(player) || work == m_BreakupTimes.end()) return;
    // Too early is no failure: at 3,999 ms the entry stays and the player can ask again, at 4,000
    // the charge is done for.
    if (g_pServer->Milliseconds() - work->start < kWorkTime) return;
    Finish(Pack(MSG_SC_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_ACK, ObjectNotice{.m_hObject = m_hObject}));
}

void WesleyLongbillSettingC4::Remove() {
    // A charge that has already exploded or been broken up has sent its notice; a second one would
    // contradict it. Unlike Finish alone, this removes the object at once.
    if (!m_bFinished)
        Finish(Pack(MSG_SC_AIMODE_WESLEYLONGBILL_BREAKUP_SETTINGC4_ACK, ObjectNotice{.m_hObject = m_hObject}));
    g_pServer->RemoveObject(m_hObject);
}

// --- The gas

void WesleyLongbillGasSmoke::OnPrecreate(ObjectCreateInfo& info, bool /*isFromLevel*/) {
    info.objectType = ObjectType::Plain;
    info.flags = kFlagVisible;
    info.modelFile = kModel;
}

void WesleyLongbillGasSmoke::OnInitialUpdate() { g_pServer->SetNextUpdate(m_hObject, kUpdateInterval); }

void WesleyLongbillGasSmoke::Setup(float range, float lifetime, float height) {
    m_fRange = range;
    m_fLifetime = lifetime;
    m_fHeight = height;
    // The age is reset before it is written, so clients get 0 and the lifetime. Range and height
    // aren't sent; IsInside uses them here.
    m_fElapsed = 0;
    MessageWriter message = MakeCreationMessage(kObjectLongbillGasSmoke, m_hObject);
    message.WriteFloat(m_fElapsed);
    message.WriteFloat(m_fLifetime);
    SetCreationMessage(message);
}

void WesleyLongbillGasSmoke::OnUpdate() {
    m_fElapsed += g_pServer->FrameTime(m_hObject);
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    // Last, because Disappear removes the object.
    if (m_fLifetime > 0 && m_fElapsed >= m_fLifetime) Disappear();
}

bool WesleyLongbillGasSmoke::IsInside(const LTVector& point) const {
    const LTVector way = point - GetPosition();
    // A ball cut flat above and below: with range 300 and height 100, a point 200 aside and 120 up
    // is outside, though it is only about 233 away.
    return std::abs(way.y) <= m_fHeight && VectorLengthSqr(way) <= m_fRange * m_fRange;
}

void WesleyLongbillGasSmoke::Disappear() {
    SendToClient(Pack(MSG_SC_AIMODE_WESLEYLONGBILL_GASSMOKE_DISAPPEAR, ObjectNotice{.m_hObject = m_hObject}), {});
    g_pServer->RemoveObject(m_hObject);
}

// --- The shell that brings it

WesleyLongbillThrowGasShell::WesleyLongbillThrowGasShell() { m_nObjectKind = kObjectLongbillGasShell; }

void WesleyLongbillThrowGasShell::SetOwner(const AIServerObjectBase& owner) { m_nOwnerAIIndex = owner.GetAIIndex(); }

void WesleyLongbillThrowGasShell::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    Wind_Projectile::OnPrecreate(info, isFromLevel);
    // The first wall test starts from here; without it the first segment would not begin at the
    // muzzle of the throw.
    m_vCurrent = m_vStart;
}

void WesleyLongbillThrowGasShell::Advance(float seconds) {
    m_fElapsed += seconds;
    // The zero test also guards the division below. When the time is over the shell arrives at the
    // last point it reached, not at the computed end of the path.
    if (m_fElapsed > m_fFlightTime || m_fFlightTime == 0) return Arrive();
    m_fProgress = m_fElapsed / m_fFlightTime;
    const LTVector next = m_Path.GetPoint(m_fProgress);
    // Tests the whole stretch since the last step, so a thin wall between two steps isn't jumped
    // over.
    const auto wall = g_pServer->CastSegment(m_vCurrent, next, kCastSight, RayFilterObjectType2);
    // At a wall it drops to the ground below the point of impact, so the reported place isn't
    // halfway up the wall.
    m_vCurrent = wall ? FindGroundBelow(wall->point) : next;
    if (wall) Arrive();
}

/// By its index, as another one may live in its thrower's body by now.
void WesleyLongbillThrowGasShell::Arrive() {
    SendDestroyMessage();
    AI3ServerObjectManager* const monsters = GetAI3Manager();
    const AIServerObjectBase* const owner = monsters ? monsters->GetAIObject(m_nOwnerAIIndex) : nullptr;
    // A thrower that is dead or no longer listed gets no message; the shell is removed all the
    // same.
    if (owner && owner->m_bAlive)
        g_pServer->SendToObject(Pack(GasLandedMessage{.m_vPoint = m_vCurrent}), {}, owner->m_hObject);
    g_pServer->RemoveObject(m_hObject);
}
