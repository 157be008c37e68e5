/*
 * Plays the client side of a match without a person: it hears the server's messages, keeps what a
 * client would know and answers with its own reports. Enter connects, but he lives only once Hear
 * gets a respawn that isn't an observer's. From then on each Play moves time on, picks a target,
 * lets the mode act or else fights and walks, and reports the place at his own pace. Playground
 * holds what the players share: the weapons, the monsters, the walking map, the chance and the
 * mode, which may override much of his behaviour.
 */
#include "host/made_up_player.h"

#include "host/headless_engine.h"
#include "host/mode_play.h"
#include "protocol/cheat.h"
#include "protocol/damage.h"
#include "protocol/fire.h"
#include "protocol/items.h"
#include "protocol/movement.h"
#include "protocol/player_requests.h"
#include "protocol/presence.h"
#include "protocol/throwing.h"
#include "protocol/weapon.h"
#include "protocol/world.h"
#include "shell/map_kinds.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <utility>

namespace host {

namespace {

constexpr double kReports[] = {30, 60, 10, 20};  // in a second: each client has its own pace
constexpr float kGravity = 1700;
constexpr float kJump = 520;           // upwards in a second: 80 cm high
// Reached gradually: Walk goes from full speed down to this share within kDuckingDown.
constexpr float kDuckRate = 0.4f;      // of the speed
constexpr double kDuckingDown = 0.3;   // seconds until he is as slow as that
constexpr float kRacingScale = 0.25f;  // of distances: blasts reach less far there, and bullets lose more
constexpr float kSpeed = 380;
// In seconds; the messages carry it as 2500 milliseconds.
constexpr float kReloadTime = 2.5f;
// FindTarget ignores whatever is this far away or farther, in centimetres.
constexpr float kSight = 1200;

/// Where bullets land, and how much more or less they do there.
struct BodyPart {
    std::uint32_t node;
    // Multiplies the damage of the weapon in HitAnywhere.
    float factor;
};
// Each entry is equally likely, so repeats give weight: {4, 1} comes three times in eight, the
// fourfold one once. The first entry must keep the factor 1, because structures and knife blows
// use it.
constexpr BodyPart kParts[] = {{4, 1}, {3, 1.1f}, {4, 1}, {7, 0.7f}, {6, 0.8f}, {2, 4}, {3, 1.1f}, {4, 1}};

std::string NameOrNobody(const MadeUpPlayer* player) { return player ? player->Who().name : "nobody"; }

// The length on the ground, without the height.
float Flat(const LTVector& way) { return std::hypot(way.x, way.z); }

LTVector Towards(const LTVector& way) {
    const float length = vectors::Length(way);
    // A way without length gives a fixed direction, so that whoever looks along the result still
    // has a unit vector, which Pitch needs.
    return length > 0 ? way * (1 / length) : LTVector{0, 0, 1};
}

/// Of a blast's damage, by the distance.
float ShareOf(const Blast& blast, const LTVector& centre, const LTVector& victim) {
    // Falls evenly from 1 in the centre to 0 at the radius: 200 away with a radius of 500 leaves
    // 0.6. Farther out it is negative, so callers must check for that.
    return 1 - vectors::Length(victim - centre) / std::max(blast.radius, 1.0f);
}

}  // namespace

// Never fails: an unknown number, such as that of an empty slot, gets a shared default.
const ClientWeapon& Playground::Weapon(int id) const {
    static const ClientWeapon unknown{.name = "something", .damage = 20, .range = 3000};
    const auto weapon = weapons.find(id);
    return weapon == weapons.end() ? unknown : weapon->second;
}

const MadeUpPlayer* Playground::InSlot(int slot) const {
    const auto player = std::ranges::find_if(players, [=](const auto& one) { return one->Slot() == slot; });
    return player == players.end() ? nullptr : player->get();
}

const MadeUpPlayer* Playground::WithObject(HOBJECT object) const {
    // Whoever is outside is skipped before his object is asked for.
    const auto player =
        std::ranges::find_if(players, [=](const auto& one) { return one->IsInside() && one->Object() == object; });
    return player == players.end() ? nullptr : player->get();
}

std::string Playground::NameOf(int slot) const {
    const MadeUpPlayer* const player = InSlot(slot);
    // A valid slot without a made-up player is taken for one of the server's own; a number that is
    // no slot gives "nobody".
    return !player && IsSlot(slot) ? "computer " + std::to_string(slot) : NameOrNobody(player);
}

std::string Playground::NameOf(HOBJECT object) const { return NameOrNobody(WithObject(object)); }

std::string Playground::NameOfKind(int kind) const {
    const auto found = monsterNames.find(kind);
    if (found == monsterNames.end() || found->second.empty()) return "a monster";
    // A capital marks a proper name, which takes no article: "Titan" stays, "spider" becomes "a
    // spider". The cast is needed because isupper isn't defined for negative characters.
    return std::isupper(static_cast<unsigned char>(found->second.front())) ? found->second : WithArticle(found->second);
}

std::optional<LTVector> Playground::MiddleOf(HOBJECT target) const {
    const GameObject* const object = engine.objects.Find(target);
    if (object && !object->isClient) return object->position;  // players ask for all monsters many times a second
    // For players their own middle counts, and a dead one has none, so that whoever aims at him
    // lets go.
    if (const MadeUpPlayer* const player = WithObject(target))
        return player->IsAlive() ? std::optional(player->Middle()) : std::nullopt;
    return object ? std::optional(object->position) : std::nullopt;
}

std::string WithArticle(const std::string& name) {
    // Goes by the first letter, not by the sound.
    return (name.find_first_of("aeiouAEIOU") == 0 ? "an " : "a ") + name;
}

void Playground::AddMonster(const Monster& monster) {
    // A monster that is announced again is ignored, and the first entry stays as it was.
    if (std::ranges::find(monsters, monster.aiIndex, &Monster::aiIndex) == monsters.end()) monsters.push_back(monster);
}

void Playground::ForgetMonster(int aiIndex) {
    std::erase_if(monsters, [=](const Monster& monster) { return monster.aiIndex == aiIndex; });
}

void Playground::ForgetMonster(HOBJECT object) {
    std::erase_if(monsters, [=](const Monster& monster) { return monster.object == object; });
}

void MadeUpPlayer::Send(const MessageWriter& message) { m_Ground.line.Send(m_Ground.engine, m_hClient, message); }

// ---- Coming and going

bool MadeUpPlayer::Enter() {
    // Without a place in the world there is nothing to update, and the caller gets false.
    if (Connect()) Say(MSG_CS_FIRSTUPDATE, GAMEPROTO_CS_FIRSTUPDATE{});
    return m_bInside;
}

bool MadeUpPlayer::Connect() {
    // What an earlier connection has left is cleared. He counts as dead until the server sends a
    // respawn.
    m_nSequence = 0;
    m_bAlive = false;
    m_hClient = m_Ground.engine.AddClient(m_Person.introduction);
    m_bInside = m_Ground.engine.EnterWorld(m_hClient) != nullptr;
    return m_bInside;
}

void MadeUpPlayer::Leave() {
    // Makes a second call harmless. The engine is asked below, because the server may have dropped
    // him already.
    if (!std::exchange(m_bInside, false)) return;
    if (m_Ground.engine.IsConnected(m_hClient)) m_Ground.engine.RemoveClient(m_hClient);
}

// He still believes to be inside, but the engine no longer knows him. After Leave this is false.
bool MadeUpPlayer::WasThrownOut() const { return m_bInside && !m_Ground.engine.IsConnected(m_hClient); }

HOBJECT MadeUpPlayer::Object() const { return m_Ground.engine.ObjectOf(m_hClient); }

// Brings his own state up to date first; then the mode hears the message too, whether or not there
// is a case for it here.
void MadeUpPlayer::Hear(std::uint32_t number, MessageReader message) {
    switch (number) {
        case MSG_SC_RESPAWN: {
            const auto life = Read<GAMEPROTO_SC_RESPAWN>(message);
            m_bAlive = !life.m_bObserver;
            // An observer gets no body: nothing is set up or acknowledged, and Play does nothing
            // but count the time.
            if (!m_bAlive) break;
            m_bReloading = false;
            m_hTarget = {};
            // Zero means due at once: the next Play looks for a target and a way without waiting.
            m_fNextShot = m_fNextLook = m_fNextGoal = m_fNextStep = 0;
            // The server speaks of the middle of the body, which is 90 above the feet.
            m_vFeet = life.m_vPosition - LTVector{0, 90, 0};
            // The yaw of the quaternion's forward axis, from the x and z of that axis, just as Yaw
            // takes it from m_vLook. A quarter turn with w = y = 0.707 gives atan2(1, 0), about
            // 1.57.
            m_fToldYaw =
                std::atan2(2 * (life.m_rRotation.w * life.m_rRotation.y + life.m_rRotation.x * life.m_rRotation.z),
                           1 - 2 * (life.m_rRotation.y * life.m_rRotation.y + life.m_rRotation.x * life.m_rRotation.x));
            m_fToldPitch = 0;
            m_fHeight = m_fRise = 0;
            m_fRideEnd = m_fDuckEnd = 0;
            m_fBoost = 1;
            // Spread by slot so that they don't all jump together: slot 3 first does so after 2 +
            // 3 = 5 seconds.
            m_fNextJump = m_fTime + 2 + m_Person.slot % 5;
            // Must agree with the told angles, or the first report of changes would contain a turn
            // that he never made.
            m_vLook = {std::sin(m_fToldYaw), 0, std::cos(m_fToldYaw)};
            m_fHandsBusy = m_fTime;
            for (int slot = 0; slot < kSlots; ++slot) FillGun(slot);
            Say(MSG_CS_RESPAWN_ACK, GAMEPROTO_CS_RESPAWN_ACK{.m_vPosition = life.m_vPosition});
            Say(MSG_CS_WEAR_SACK_REQ, GAMEPROTO_CS_WEAR_SACK_REQ{.m_nBag = 0});
            break;
        }
        case MSG_SC_RACING_SPEED: SetPace(message.ReadFloat()); break;
        case MSG_SC_YOUDEAD: m_bAlive = false; break;
        case MSG_SC_PLAYER_WARP:
        case MSG_SC_PLAYER_WARP_ROT: {
            const LTVector place = message.ReadPosition();
            // StandAt reports at once, so the server hears of the new place before he walks on.
            // The dead ignore it.
            if (m_bAlive) StandAt(place - LTVector{0, 90, 0});
            break;
        }
        case MSG_SC_ROUNDSTART: m_Ground.isRoundRunning = true; break;  // each hears it alone in a resumed match
        case MSG_SC_SET_WEAPONSLOT: {
            const auto belt = Read<GAMEPROTO_SC_SET_WEAPONSLOT>(message);
            for (int slot = 0; slot < kSlots; ++slot) {
                const std::uint16_t old = std::exchange(m_Weapons[slot], belt.m_Slots[slot].m_nWeaponId);
                // Only a changed weapon gets new rounds; otherwise each repeated belt message
                // would fill up guns that he has used.
                if (m_Weapons[slot] != old) FillGun(slot);
            }
            // Keeps the slot usable as an index, whatever number the message has.
            m_nSlot = std::min<int>(belt.m_nSlot, kSlots - 1);
            break;
        }
        case MSG_SC_SHOTINFO: {
            const auto ammo = Read<GAMEPROTO_SC_SHOTINFO>(message);
            // The count belongs to the weapon in hand. One that arrives after a change would spoil
            // the count of the new weapon.
            if (ammo.m_nWeaponId != m_Weapons[m_nSlot]) break;
            m_nClip = ammo.m_nClip;
            m_nReserve = m_Reserves[m_nSlot] = ammo.m_nReserve;
            break;
        }
        case MSG_SC_HEARTBEAT_CHECK: {
            GAMEPROTO_CS_HEARTBEAT_ACK answer{.m_nGameType = m_Ground.gameType,
                                              .m_fPitchChange = Pitch() - m_fToldPitch,
                                              .m_fYawChange = Yaw() - m_fToldYaw};
            // The server gets only changes, so what has been told must grow by exactly the amounts
            // sent, or the sum of them would drift away from the true angles.
            m_fToldPitch += answer.m_fPitchChange;
            m_fToldYaw += answer.m_fYawChange;
            Say(MSG_CS_HEARTBEAT_ACK, answer);
            break;
        }
    }
    m_Ground.mode->Hear(*this, number, message);
}

// ---- Every moment

void MadeUpPlayer::Play(float seconds) {
    // Time goes on for the dead as well, so timers stay comparable after the next respawn. The
    // step must be longer than zero, since velocities are divided by it.
    m_fTime += seconds;
    if (!IsAlive()) return;
    // A ride replaces everything else: until it ends he neither looks, fights nor walks, and only
    // his place is reported.
    if (m_fRideEnd != 0) {
        const LTVector place = PlaceOnRide();
        m_vVelocity = (place - Middle()) * (1 / seconds);
        m_fHeight = 0;
        m_vFeet = place - LTVector{0, 90, 0};
        if (!IsRiding()) {
            m_fRideEnd = m_fRise = 0;
            // Looks for the ground up to 3000 below the end of the ride. If there is none, he
            // stays at that height.
            const auto ground = m_Ground.engine.bodies.Cast(place, {0, -3000, 0}, 0, [](HOBJECT) { return true; });
            if (ground) {
                // The feet go to the ground and the rest becomes height, from which MoveInAir lets
                // him fall: feet at 500 over ground at 200 give a height of 300. The height must
                // be taken before the feet are moved.
                m_fHeight = m_vFeet.y - ground->point.y;
                m_vFeet.y = ground->point.y;
            }
        }
        if (m_fTime >= m_fReported + ReportInterval()) Report();
        return;
    }
    // Has to come before the velocity is cleared below, because it jumps only if he moved in the
    // step before.
    MoveInAir(seconds);
    // The first living player to get here makes the map, starting from where he stands; the others
    // share it.
    if (!m_Ground.map) m_Ground.map = std::make_unique<WalkingMap>(m_Ground.engine, Middle());
    if (!m_Ground.map->Enter(m_vFeet)) m_Ground.tell(m_Person.name + " finds no way to the others.");
    // Looking casts a ray for each candidate in reach, so it happens only four times a second. The
    // place of a known target is still refreshed in every step.
    if (m_fTime >= m_fNextLook) {
        m_fNextLook = m_fTime + 0.25;
        m_hTarget = FindTarget();
    }
    const auto target = m_hTarget ? m_Ground.MiddleOf(m_hTarget) : std::nullopt;
    if (target)
        m_vTarget = *target;
    else
        m_hTarget = {};
    // Stays zero unless the mode or Walk moves him, and then the report says that he stands.
    m_vVelocity = {};
    // When the mode takes the step for itself, he neither fights nor walks, but the report below
    // is still due.
    if (!m_Ground.mode->Act(*this)) {
        // Comes before Walk, because it turns him to the target and ChooseGoal takes the sideways
        // direction from that.
        if (m_hTarget && m_Ground.isRoundRunning) Fight();
        Walk(ChooseGoal(), seconds);
    }
    if (m_fTime >= m_fReported + ReportInterval()) Report();
}

// ---- How he gets along

double MadeUpPlayer::ReportInterval() const {
    constexpr double kRounding = 0.001;
    // Slot 1 reports 60 times a second, so after 1/60 - 0.001 = 0.0157 seconds. Without the small
    // allowance a rounding error could put a report off by a whole step.
    return 1 / kReports[m_Person.slot % std::size(kReports)] - kRounding;
}

/// Now and then he jumps, and every other time he ducks on the way.
void MadeUpPlayer::MoveInAir(float seconds) {
    // The feet stay on the ground while only m_fHeight changes, so that the walking map keeps
    // working during a jump.
    m_fHeight += m_fRise * seconds;
    m_fRise -= kGravity * seconds;
    // No new jump or duck begins in the air.
    if (m_fHeight > 0) return;
    m_fHeight = m_fRise = 0;
    if (m_fTime < m_fNextJump || m_vVelocity == LTVector{}) return;
    // Decided by the whole second: at 12.7 he ducks, at 13.2 he doesn't.
    const bool ducks = static_cast<int>(m_fTime) % 2 == 0;
    // Set even if there is no room, so the room isn't checked again in each step: slot 7 tries
    // again after 4 + 2 = 6 seconds.
    m_fNextJump = m_fTime + 4 + m_Person.slot % 5;
    if (HasRoomToJump()) m_fRise = kJump;
    if (!ducks) return;
    m_fDuckBegin = m_fTime;
    m_fDuckEnd = m_fTime + 2.5;
}

// Needs 100 free above his head, and 300 free to all four sides, both at head height and at the
// top. Other players don't count as obstacles.
bool MadeUpPlayer::HasRoomToJump() const {
    constexpr float kHead = 180, kRoom = 100, kFar = 300;
    const auto stops = [&](HOBJECT object) {
        const GameObject* const body = m_Ground.engine.objects.Find(object);
        // What has no object, such as the fixed geometry, stops the ray.
        return !body || !body->isClient;
    };
    const auto isFree = [&](const LTVector& from, const LTVector& way) {
        return !m_Ground.engine.bodies.Cast(from, way, kCastObjects | kCastIgnoreNonSolid, stops);
    };
    const LTVector head = m_vFeet + LTVector{0, kHead, 0}, top = head + LTVector{0, kRoom, 0};
    if (!isFree(head, {0, kRoom, 0})) return false;
    for (const LTVector& way : {LTVector{kFar, 0, 0}, {-kFar, 0, 0}, {0, 0, kFar}, {0, 0, -kFar}})
        if (!isFree(head, way) || !isFree(top, way)) return false;
    return true;
}

void MadeUpPlayer::Ride(std::vector<LTVector> way, double seconds) {
    if (way.empty() || !IsAlive()) return;
    // The ride begins where he is. This also makes sure of at least two points, on which
    // PlaceOnRide relies. The points are places of his middle, not of his feet.
    way.insert(way.begin(), Middle());
    m_Ride = std::move(way);
    m_fRideBegin = m_fTime;
    m_fRideEnd = m_fTime + seconds;
}

LTVector MadeUpPlayer::PlaceOnRide() const {
    // Each leg takes the same time, whatever its length. With 4 points there are 3 legs: after
    // half the time legs is 1.5, which is the middle of the second leg.
    const double share = std::min((m_fTime - m_fRideBegin) / (m_fRideEnd - m_fRideBegin), 1.0);
    const double legs = share * static_cast<double>(m_Ride.size() - 1);
    // At the very end legs equals the number of legs; the limit keeps it in the last one, with the
    // full share, and so on the last point.
    const std::size_t leg = std::min(static_cast<std::size_t>(legs), m_Ride.size() - 2);
    return m_Ride[leg] + (m_Ride[leg + 1] - m_Ride[leg]) * static_cast<float>(legs - static_cast<double>(leg));
}

// Looking down is positive. m_vLook has to be a unit vector, or asin may leave its range.
float MadeUpPlayer::Pitch() const { return std::asin(-m_vLook.y); }

float MadeUpPlayer::Yaw() const {
    const float yaw = std::atan2(m_vLook.x, m_vLook.z);
    // Picks the turn nearest to the yaw told last, so that changes stay within half a circle: told
    // 3.1 and looking at -3.1 gives about 3.18, not a jump of -6.2.
    return m_fToldYaw + std::remainder(yaw - m_fToldYaw, 2 * std::numbers::pi_v<float>);
}

void MadeUpPlayer::StandAt(const LTVector& feet) {
    m_vFeet = feet;
    m_vVelocity = {};
    // Also breaks off a ride, which would otherwise pull him back in the next step.
    m_fHeight = m_fRise = m_fRideEnd = 0;
    Report();
}

void MadeUpPlayer::Report() {
    const auto hundredths = [](double time) { return static_cast<std::uint32_t>(time * 100); };
    Say(MSG_CS_VELANDROT,
        GAMEPROTO_CS_VELANDROT{.m_bHasVelocity = m_vVelocity != LTVector{},
                               .m_vVelocity = m_vVelocity,
                               .m_vPosition = Middle(),
                               .m_bRelay = IsDucking(),
                               .m_nInterval = std::min(hundredths(m_fTime) - hundredths(m_fReported), 1023u),
                               .m_vReference = {0, m_fRise, 0},
                               .m_bMoveState = m_fHeight > 0});
    m_fReported = m_fTime;
    Say(MSG_CS_GUNDIRROT, GAMEPROTO_CS_GUNDIRROT{.m_vAngles = {Pitch(), Yaw(), 0}});
    const char* const gait = m_vVelocity == LTVector{} ? "Stand" : "Run";
    // The animation is sent only when the gait changes, not with each report.
    if (gait != m_pGait) Animate(m_pGait = gait, kLegs);
}

void MadeUpPlayer::Animate(const char* animation, std::uint8_t tracker) {
    const GameObject* const body = m_Ground.engine.objects.Find(Object());
    if (!body || !body->model) return;
    // The server is told the index in the model's list. Without a body, a model or an animation of
    // that name nothing is sent.
    const auto found = std::ranges::find(body->model->animations, animation, &ModelAnimation::name);
    if (found == body->model->animations.end()) return;
    GAMEPROTO_CS_ANIM report{.m_nAnimation = static_cast<std::uint16_t>(found - body->model->animations.begin()),
                             .m_nTracker = tracker,
                             .m_bLooping = tracker == kLegs};
    report.m_Name = animation;
    Say(MSG_CS_ANIM, report);
}

void MadeUpPlayer::Walk(const LTVector& goal, float seconds) {
    LTVector way = m_vStep - m_vFeet;
    // The map is asked again after 0.3 seconds or on arrival, and the step in between stays the
    // same.
    if (m_fTime >= m_fNextStep || vectors::Length(way) < 1) {
        m_vStep = m_Ground.map->NextStep(m_vFeet, goal);
        m_fNextStep = m_fTime + 0.3;
        way = m_vStep - m_vFeet;
    }
    const float length = vectors::Length(way);
    // Still no way after asking means that he is there or can't go on. He then stands, since Play
    // has cleared the velocity.
    if (length < 1) return;
    const LTVector old = m_vFeet;
    const auto slowness = static_cast<float>(std::min((m_fTime - m_fDuckBegin) / kDuckingDown, 1.0));
    const bool isSlow = IsDucking() && m_fHeight == 0;
    // After 0.15 seconds of ducking, slowness is 0.5 and the factor 1 - 0.6 * 0.5 = 0.7, so 266
    // instead of 380. In the air he keeps his full speed.
    const float speed = kSpeed * m_fPace * m_fBoost * (isSlow ? 1 - (1 - kDuckRate) * slowness : 1);
    // The limit keeps him from running past the step: at 380 and 0.05 seconds he could go 19, but
    // with 10 left he goes just 10.
    m_vFeet = m_vFeet + way * std::min(1.0f, speed * seconds / length);
    m_vVelocity = (m_vFeet - old) * (1 / seconds);
    // With a target, the look belongs to Fight.
    if (!m_hTarget) m_vLook = Towards({way.x, 0, way.z});
}

LTVector MadeUpPlayer::ChooseGoal() {
    const std::optional<Errand> errand = m_Ground.mode->ChooseErrand(*this);
    // An errand that isn't urgent waits while there is somebody to fight.
    if (errand && (errand->isUrgent || !m_hTarget)) return errand->place;
    if (!m_hTarget) return Wander();
    // A blade has to get close, so he walks straight at the target.
    if (InHand().isMelee || m_Ground.mode->OnlyStrikes(*this)) return m_vTarget;
    // Whoever has somebody before him keeps moving sideways.
    const LTVector side{m_vLook.z, 0, -m_vLook.x};
    // The sine changes sign about every 1.6 seconds, and the slot shifts it, so that they don't
    // all sway in step.
    return m_vFeet + side * (std::sin(static_cast<float>(m_fTime) * 2 + m_Person.slot) < 0 ? -200.0f : 200.0f);
}

/// Anywhere, or to somebody to fight.
LTVector MadeUpPlayer::Wander() {
    // One goal holds for six seconds, even if the enemy it was taken from has moved on.
    if (m_fTime < m_fNextGoal) return m_vGoal;
    m_fNextGoal = m_fTime + 6;
    m_vGoal = m_Ground.map->AnyPlace(m_Ground.random);
    const int eagerness = m_Ground.mode->GetEagerness(*this);
    // Each living enemy may replace the goal, so the last one for whom chance decides wins. If it
    // does for none, the random place stays.
    for (const auto& other : m_Ground.players)
        if (other.get() != this && other->IsAlive() && m_Ground.mode->AreEnemies(*this, *other) &&
            m_Ground.Chance(eagerness))
            m_vGoal = other->m_vFeet;
    return m_vGoal;
}

// ---- The fight

bool MadeUpPlayer::Sees(HOBJECT target, const LTVector& middle) const {
    const LTVector eyes = Eyes();
    const auto stops = [&](HOBJECT object) {
        const GameObject* const body = m_Ground.engine.objects.Find(object);
        // Players don't block the view, and neither does the target itself; other objects and the
        // fixed geometry do.
        return object != target && (!body || !body->isClient);
    };
    const auto hit = m_Ground.engine.bodies.Cast(eyes, middle - eyes, kCastObjects | kCastIgnoreNonSolid, stops);
    return !hit || vectors::Length(hit->point - middle) < 1;  // a camp's middle lies on the ground
}

/// The nearest enemy before him.
HOBJECT MadeUpPlayer::FindTarget() const {
    HOBJECT nearest;
    float least = kSight;
    const auto consider = [&](HOBJECT target, const LTVector& middle) {
        const float distance = vectors::Length(middle - Middle());
        // The distance is checked first because it is cheap, while Sees casts a ray. At equal
        // distance the one found earlier stays.
        if (distance >= least || !Sees(target, middle)) return;
        least = distance;
        nearest = target;
    };
    for (const auto& other : m_Ground.players)
        if (other.get() != this && other->IsAlive() && m_Ground.mode->AreEnemies(*this, *other))
            consider(other->Object(), other->Middle());
    for (const Monster& monster : m_Ground.monsters)
        if (const auto middle = m_Ground.MiddleOf(monster.object); middle && monster.team != m_Person.team)
            consider(monster.object, *middle);
    return nearest;
}

bool MadeUpPlayer::HasAnyWeapon(std::initializer_list<int> slots) const {
    // A slot counts as empty with either of two numbers, 0 or kNoWeapon.
    return std::ranges::any_of(slots, [this](int slot) { return !IsOneOf(m_Weapons[slot], 0, kNoWeapon); });
}

void MadeUpPlayer::TakeWeapon(int slot) {
    if (slot == m_nSlot || !HasWeapon(slot)) return;
    // Has to be sent before the fields below change, since it names the old slot and the rounds
    // left in its gun.
    Say(MSG_CS_REQ_CHANGEWEAPON, GAMEPROTO_CS_REQ_CHANGEWEAPON{.m_nSlot = static_cast<std::uint8_t>(slot),
                                                               .m_nClip = static_cast<std::uint16_t>(m_nClip),
                                                               .m_nOldSlot = static_cast<std::uint8_t>(m_nSlot)});
    m_nSlot = slot;
    m_fHandsBusy = m_fTime;
    // Assumes a full magazine until MSG_SC_SHOTINFO brings the server's count.
    m_nClip = InHand().magazine;
    // Changing the weapon breaks off a reload, so no finish is sent for it.
    m_bReloading = false;
    m_fNextShot = m_fTime + 0.6;
}

void MadeUpPlayer::FillGun(int slot) {
    const ClientWeapon& weapon = m_Ground.Weapon(m_Weapons[slot]);
    // Only the reserve is filled, not the clip. It also clears the kEmptyGun mark that Fight may
    // have set.
    m_Reserves[slot] = HasMutants(m_Ground.gameType) ? weapon.nanoReserve : weapon.reserve;
}

// More than a question: the first call after the time is up finishes the reload, fills the clip
// and tells the server.
bool MadeUpPlayer::IsReloading() {
    if (!m_bReloading || m_fTime < m_fReloaded) return m_bReloading;
    m_bReloading = false;
    m_nClip = InHand().magazine;
    // Takes a whole magazine from the reserve, 90 - 30 = 60 for instance, and never goes below
    // zero.
    m_Reserves[m_nSlot] = std::max(m_Reserves[m_nSlot] - m_nClip, 0);
    Say(MSG_CS_RELOAD_FINISH, GAMEPROTO_CS_RELOAD_FINISH{.m_nTime = static_cast<std::uint16_t>(kReloadTime * 1000)});
    return false;
}

// Does at most one thing in a call: strike, throw, change the weapon, shoot or begin to reload.
// The order of the checks is the order of preference.
void MadeUpPlayer::Fight() {
    m_vLook = Towards(m_vTarget - Middle());
    // IsReloading comes first, so that a finished reload is reported even if he can't see the
    // target or must wait.
    if (IsReloading() || m_fTime < m_fNextShot || !Sees(m_hTarget, m_vTarget)) return;

    const float distance = vectors::Length(m_vTarget - Middle());
    const bool hasGun = HasGun(kTargetSlotPrimary) || HasGun(kTargetSlotSecondary);
    if (m_Ground.mode->OnlyStrikes(*this))
        return m_nSlot == kTargetSlotMelee ? Strike(distance) : TakeWeapon(kTargetSlotMelee);
    if (m_nSlot == kTargetSlotThrowable1 && HasWeapon(kTargetSlotThrowable1)) return Throw();
    // Brings him back to a gun after a throw, which leaves the slot in his hand empty. The primary
    // one is preferred.
    if (m_nSlot >= kTargetSlotMelee && hasGun)
        return TakeWeapon(HasGun(kTargetSlotPrimary) ? kTargetSlotPrimary : kTargetSlotSecondary);
    // Only takes it into his hand; a later call throws it, once the pause after the change is
    // over.
    if (distance > 700 && HasWeapon(kTargetSlotThrowable1) && m_Ground.Chance(2))
        return TakeWeapon(kTargetSlotThrowable1);
    if (!hasGun && m_nSlot != kTargetSlotMelee) return TakeWeapon(kTargetSlotMelee);
    if (InHand().isMelee) return Strike(distance);
    if (m_nClip > 0) return Shoot(distance);
    if (m_nReserve == 0 && m_nSlot == kTargetSlotPrimary && HasGun(kTargetSlotSecondary))
        return TakeWeapon(kTargetSlotSecondary);
    if (m_Reserves[m_nSlot] == 0) {  // the other gun may have some left, or only the knife helps
        // Marks the gun as used up before another is chosen. FillGun removes the mark at the next
        // respawn or when the slot gets another weapon.
        m_Reserves[m_nSlot] = kEmptyGun;
        TakeWeapon(HasGun(kTargetSlotPrimary)     ? kTargetSlotPrimary
                   : HasGun(kTargetSlotSecondary) ? kTargetSlotSecondary
                                                  : kTargetSlotMelee);
        // Replaces the full magazine that TakeWeapon assumes, so a gun is reloaded before its
        // first shot, unless the server names its rounds earlier.
        m_nClip = 0;
        return;
    }
    m_bReloading = true;
    m_fHandsBusy = m_fTime;
    m_fReloaded = m_fTime + kReloadTime;
    Say(MSG_CS_AMMORELOAD, GAMEPROTO_CS_AMMORELOAD{.m_nValue = static_cast<std::uint32_t>(kReloadTime * 1000)});
}

GAMEPROTO_CS_CLIENTFIRE MadeUpPlayer::Aim(int bullets) const {
    return {.m_nBulletCount = static_cast<std::uint8_t>(bullets),
            .m_nWeaponId = m_Weapons[m_nSlot],
            .m_vPosition = Eyes(),
            .m_vDirection = m_vLook,
            .m_nFireInterval = static_cast<std::uint16_t>(std::min((m_fTime - m_LastShots[m_nSlot]) * 1000, 65535.0)),
            .m_nFireTime = static_cast<std::uint16_t>(std::min((m_fTime - m_fHandsBusy) * 1000, 65535.0)),
            .m_fViewAngles = {Yaw(), Pitch()},
            .m_fViewChanges = {Yaw() - m_fToldYaw, Pitch() - m_fToldPitch}};
}

ClientHit MadeUpPlayer::HitAnywhere() const {
    const BodyPart& drawn = kParts[m_Ground.random() % std::size(kParts)];
    const auto monster = std::ranges::find(m_Ground.monsters, m_hTarget, &Monster::object);
    // A negative index marks a structure. It is hit at the neutral entry of kParts and reported by
    // another message in ReportBlast.
    const bool isStructure = monster != m_Ground.monsters.end() && monster->aiIndex < 0;
    const BodyPart& part = isStructure ? kParts[0] : drawn;  // without a head
    const float metres = vectors::Length(m_vTarget - Eyes()) / 100;
    // In racing, distances count fourfold: a falloff of 0.02 over 10 metres leaves 1 - 0.02 * 10 /
    // 0.25 = 0.2.
    const float share = m_Ground.mapKind == kMapKindRacing ? 1 - InHand().falloff * metres / kRacingScale : 1;
    constexpr float kNearSide = 10;  // a camp's middle lies on the ground, which no bullet reaches
    return {.m_vPoint = isStructure ? m_vTarget + Towards(Eyes() - m_vTarget) * kNearSide : m_vTarget,
            .m_vDirection = m_vLook,
            .m_hObject = m_hTarget,
            .m_nDamage =
                static_cast<std::uint16_t>(std::max(static_cast<float>(InHand().damage) * part.factor * share, 0.0f)),
            .m_nHitNode = part.node};
}

void MadeUpPlayer::Shoot(float distance) {
    const ClientWeapon& weapon = InHand();
    if ((m_fTime - m_LastShots[m_nSlot]) * 1000 < weapon.interval) return;  // the server has put it back into his hand
    // Gets worse with the distance: 40 up to 600, 25 at 1500, and from 2520 on the lower limit of
    // 8.
    const int aim = std::clamp(50 - static_cast<int>(distance / 60), 8, 40);
    GAMEPROTO_CS_CLIENTFIRE fire = Aim(weapon.pellets);
    for (ClientBullet& bullet : fire.Bullets()) {
        // Each pellet has its own chance. Those that miss are still sent, with no hit.
        if (distance > weapon.range || !m_Ground.Chance(aim)) continue;
        bullet.m_nHitCount = 1;
        bullet.m_Hits[0] = HitAnywhere();
    }
    // One round for a shot, however many pellets it has.
    --m_nClip;
    // Three or four shots, then a breath.
    const double interval = std::max(weapon.interval, 90u) / 1000.0;
    m_LastShots[m_nSlot] = m_fTime;
    m_fNextShot = m_fTime + (m_Ground.Chance(30) ? interval + 0.4 : interval);
    Say(MSG_CS_CLIENTFIRE, fire);
}

// Turns and shoots without the checks that Fight makes; only the weapon's interval still holds.
// m_vTarget must be set before.
void MadeUpPlayer::ShootTarget() {
    m_vLook = Towards(m_vTarget - Middle());
    Shoot(vectors::Length(m_vTarget - Middle()));
}

void MadeUpPlayer::Strike(float distance) {
    // Out of reach he does nothing here; ChooseGoal leads him closer. In reach a blow always hits.
    if (distance > InHand().range) return;
    GAMEPROTO_CS_CLIENTFIRE blow = Aim(1);
    blow.m_bKnifeAttack = true;
    blow.m_Bullets[0].m_nHitCount = 1;
    ClientHit& hit = blow.m_Bullets[0].m_Hits[0] = HitAnywhere();
    hit.m_nHitNode = kParts[0].node;  // elsewhere a knife hurts in another way than a gun
    // Replaces the damage from HitAnywhere, so neither the part of the body nor the racing falloff
    // changes a blow.
    hit.m_nDamage = static_cast<std::uint16_t>(InHand().damage);
    m_fNextShot = m_fTime + 0.8;
    m_LastShots[m_nSlot] = m_fTime;
    Say(MSG_CS_CLIENTFIRE, blow);
}

void MadeUpPlayer::Throw() {
    const LTVector way = m_vTarget - Middle();
    Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vPosition = Middle() + LTVector{0, 60, 0},
                                                       .m_vVelocity = {way.x, Flat(way) * 0.4f, way.z},
                                                       .m_nWeaponId = m_Weapons[kTargetSlotThrowable1]});
    // Emptied at once, without waiting for the server, so that the next Fight goes back to another
    // weapon instead of throwing again.
    m_Weapons[kTargetSlotThrowable1] = kNoWeapon;
    m_fNextShot = m_fTime + 0.5;
}

void MadeUpPlayer::SufferExplosion(const LTVector& centre, std::uint16_t weaponId, std::uint8_t thrower) {
    const ClientWeapon& weapon = m_Ground.Weapon(weaponId);
    const float scale = m_Ground.mapKind == kMapKindRacing ? kRacingScale : 1;
    // For a weapon that explodes, the range serves as the radius of the blast; racing cuts it to a
    // quarter.
    SufferBlast(centre, {weaponId, static_cast<float>(weapon.damage), weapon.range * scale}, thrower);
}

// The victim reports his own damage, with the thrower as the attacker: 200 at a radius of 400 and
// a distance of 100 makes 150. At the edge and beyond nothing is sent.
void MadeUpPlayer::SufferBlast(const LTVector& centre, const Blast& blast, std::uint8_t thrower) {
    const float share = ShareOf(blast, centre, Middle());
    if (!IsAlive() || share <= 0) return;
    Say(MSG_CS_DAMAGE, GAMEPROTO_CS_DAMAGE{.m_nWeaponId = blast.weapon,
                                           .m_nDamage = static_cast<std::uint16_t>(blast.damage * share),
                                           .m_nDamageType = blast.type,
                                           .m_nAttacker = thrower,
                                           .m_bSelf = true,
                                           .m_hTarget = Object(),
                                           .m_vSourcePos = centre});
}

void MadeUpPlayer::ReportBlast(const Monster& victim, const LTVector& centre, const Blast& blast) {
    const std::optional<LTVector> middle = m_Ground.MiddleOf(victim.object);
    // A monster that is gone has no middle and gets the share 0, so nothing is reported.
    const float share = middle ? ShareOf(blast, centre, *middle) : 0;
    if (share <= 0) return;
    const auto damage = static_cast<std::uint16_t>(blast.damage * share);
    // Monsters have no client to speak for them, so this player reports as the attacker. Those
    // with an index go into a list of targets, while structures get the message that players use.
    if (victim.aiIndex >= 0) {
        GAMEPROTO_CS_DAMAGE_AI hit{.m_nAttacker = Slot(),
                                   .m_nDamageType = static_cast<std::int8_t>(blast.type),
                                   .m_nWeaponId = blast.weapon,
                                   .m_vSourcePos = centre};
        hit.m_Targets.push_back({victim.object, damage});
        return Say(MSG_CS_DAMAGE_AI, hit);
    }
    Say(MSG_CS_DAMAGE, GAMEPROTO_CS_DAMAGE{.m_nWeaponId = blast.weapon,
                                           .m_nDamage = damage,
                                           .m_nDamageType = blast.type,
                                           .m_nAttacker = Slot(),
                                           .m_hTarget = victim.object,
                                           .m_vSourcePos = centre});
}

}  // namespace host
