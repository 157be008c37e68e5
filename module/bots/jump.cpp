/*
 * Moves a bot through the air and keeps it at standing height on the ground, by setting its
 * position in each update. The methods that start a jump only fill in m_Jump, and Update chooses
 * by its state and kind: ground following, a parabola by the clock, or steps of rising and
 * falling. A parabola clears the jump itself when its time is over. The stepwise jumps report
 * their landing to the bot through OnJumpLanded, and Land puts everything back to rest.
 */
#include "bots/jump.h"

#include "bots/animation.h"
#include "bots/bot.h"
#include "nav/flight.h"
#include "shell/globals.h"
#include "shell/level_rays.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>
#include <optional>

namespace AIBot {

namespace {

constexpr float kStandHeight = 140;  // of a bot's place over the ground
constexpr float kDeepStep = 70;      // further down it falls
constexpr float kRiseTime = 0.5f;    // of a link jump, in seconds
constexpr float kFastestJump = 970, kShortestJump = 200;
constexpr float kFallSpeed = 385;       // over the ground, for who walks over an edge
constexpr LTVector kKnees{0, -100, 0};  // what it doesn't get them over stops a jump, too

// The way up in one step, with gravity taken off: 1400 for 0.1 seconds gives 140 - 8.5 = 131.5. A
// speed of zero or less gives a way down.
float GetClimb(float speed, float seconds) {
    constexpr float kGravity = 1700;
    return speed * seconds - 0.5f * kGravity * seconds * seconds;
}

}  // namespace

std::optional<float> FindStandHeight(const LTVector& place) {
    const auto ground = CastDown(place, kStandHeight, kCastObjects | kCastIgnoreNonSolid, RayFilterObjectType2);
    if (!ground) return {};
    return ground->point.y + kStandHeight;
}

// ---- The jumps

void JumpController_Bot::JumpTowardGoal() {
    const LTVector* const goal = m_Bot.GetCurrentPoint();
    if (!goal) return;
    const LTVector from = m_Bot.GetPosition();
    const LTVector way = WayOverGround(from, *goal);
    // JumpForwards refuses speeds below 200, so a goal nearer than about 182 units causes no jump.
    // The gain of 1 also keeps the bot from passing its goal.
    JumpForwards(way, 1.1f * VectorLength(way), 1);
}

void JumpController_Bot::JumpForwards(const LTVector& way, float speed, float gain) {
    if (!IsOnLand() || speed < kShortestJump) return;
    const LTVector from = m_Bot.GetPosition();
    m_Jump = {.state = BotAirState::Rising,
              .kind = Kind::TowardGoal,
              .direction = Normalized(way),
              .speed = std::min(speed, kFastestJump),
              .gain = gain,
              .startHeight = from.y,
              .target = from + way};
    m_Bot.SetMoveStance(BotStance::Jump, false);
}

/// However slow a bot walks, it is at the link's end when it begins to fall.
void JumpController_Bot::JumpAlongLink(const LTVector& target, float clearance) {
    constexpr float kLeastRise = 140;
    if (!IsOnLand()) return;
    const LTVector from = m_Bot.GetPosition();
    const LTVector way = WayOverGround(from, target);
    const float height = target.y - from.y + clearance;
    // A target 100 higher with clearance 30 gives height 130, rise 140 and curve 130: a leap of 10
    // at once, then 130 smoothly. A target 50 lower gives height -20, and rise and curve are both
    // 140.
    const float rise = std::max(height, kLeastRise);
    m_Jump = {.state = BotAirState::Rising,
              .kind = Kind::Link,
              .direction = Normalized(way),
              .speed = VectorLength(way) / kRiseTime,
              .startHeight = from.y,
              .rise = rise,
              .curve = height < 0 ? rise : height,  // far down nothing is to be cleared
              .target = target};
    m_Bot.SetMoveStance(BotStance::Jump, false);
}

// Unlike the other jumps it doesn't ask whether the bot is on land, and it replaces whatever jump
// is under way.
void JumpController_Bot::StartParabola(const BotFlight& flight, const LTVector& from, const LTVector& to) {
    m_Jump = {.state = BotAirState::Rising,
              .kind = Kind::Flight,
              .direction = Normalized(WayOverGround(from, to)),
              .start = from,
              .target = to,
              .flight = flight,
              .startTime = g_pServer->Milliseconds()};
}

void JumpController_Bot::Land() {
    // Done before the search for ground, so the bot counts as landed even where there is none and
    // its height stays as it was.
    m_Jump = {};
    m_Bot.m_Walk.m_vVelocity = {};
    LTVector place = m_Bot.GetPosition();
    const std::optional<float> height = FindStandHeight(place);
    if (!height) return;
    place.y = *height;
    g_pServer->SetPosition(m_Bot.m_hObject, place);
}

// ---- From frame to frame

void JumpController_Bot::Update(float seconds) {
    constexpr float kLongestStep = 0.3f;
    if (IsOnLand()) {
        UpdateLanding();
    } else if (m_Jump.kind == Kind::Flight) {
        UpdateParabola();
    } else if (seconds > 0) {
        // UpdateAir divides by the time, so a step of zero must not get there. A long frame is cut
        // to 0.3 seconds; the parabola goes by the clock and needs no such limit.
        UpdateAir(std::min(seconds, kLongestStep));
    }
}

void JumpController_Bot::UpdateLanding() {
    LTVector place = m_Bot.GetPosition();
    const std::optional<float> height = FindStandHeight(place);
    if (!height) {
        g_pServer->Print(PrintLevel::Information,
                         FormatString("[Bot] AIServerObject_Bot::_CheckLandingUpdate() -> CastRayEx() Fail - "
                                      "vPos.x:%f, vPos.y:%f, vPos.z:%f",
                                      place.x, place.y, place.z));
        return;
    }
    // 60 above standing height the bot is simply set down, 80 above it begins to fall. Any rise of
    // the ground is followed at once.
    if (place.y - *height > kDeepStep) {
        const LTVector& velocity = m_Bot.m_Walk.m_vVelocity;
        // It leaves the edge in the direction of its last movement, without the vertical part.
        m_Jump.direction = Normalized({velocity.x, 0, velocity.z});
        m_Jump.speed = kFallSpeed;
        StartToFall(BotAirState::OffTheEdge);
        if (BotAnimationController* const animation = m_Bot.GetAnimation()) animation->PlayJumpOrCrouch(false);
    } else if (place.y != *height) {
        place.y = *height;
        g_pServer->SetPosition(m_Bot.m_hObject, place);
    }
}

void JumpController_Bot::UpdateParabola() {
    const BotFlight& flight = m_Jump.flight;
    // Unsigned subtraction stays right when the clock wraps around.
    const std::uint32_t elapsed = g_pServer->Milliseconds() - m_Jump.startTime;
    const float time = static_cast<float>(elapsed) * 0.001f * flight.rate;
    // Used as it stands once the time is up, so the flight ends exactly on the target and not on
    // the last computed point.
    LTVector place = m_Jump.target;
    if (time < flight.time) {
        float distance = 0, height = 0;
        GetParabolaPoint(flight.speed, flight.angle, time, flight.gravity, distance, height);
        place = m_Jump.start + m_Jump.direction * distance + LTVector{0, height, 0};
    } else {
        m_Jump = {};
    }
    if (IsFinite(place)) g_pServer->SetPosition(m_Bot.m_hObject, place);
}

void JumpController_Bot::UpdateAir(float seconds) {
    constexpr float kFastestFall = 1500, kFallGain = 800;
    const LTVector from = m_Bot.GetPosition();
    float speed = m_Jump.kind == Kind::Link ? m_Jump.speed : m_Bot.GetMoveSpeed(m_Jump.speed);
    m_Jump.speed += m_Jump.gain * speed * seconds;
    // With 40 units left and a step of 0.1 seconds, the speed is held to 400. Past the target the
    // product is negative and the speed becomes 0.
    if (m_Jump.kind == Kind::Link || m_Jump.gain > 0)  // it ends over its target
        speed = std::clamp(DotProduct3(m_Jump.target - from, m_Jump.direction) / seconds, 0.0f, speed);
    m_Bot.m_Walk.m_vVelocity = m_Jump.direction * speed;
    LTVector place = m_Bot.PredictPosition(seconds, true);
    // A wall stops only the movement over the ground; rising and falling go on. Link jumps are not
    // tested.
    if (m_Jump.kind != Kind::Link && IsLevelBetween(from + kKnees, place + kKnees)) place = from;
    // Remembered before Rise, which may change the state to falling within this step.
    const bool rises = m_Jump.state == BotAirState::Rising;
    place.y += rises ? Rise(from.y, seconds) : GetClimb(m_Jump.verticalSpeed, seconds);
    if (m_Jump.state != BotAirState::Rising)  // from the step on that has reached the top
        m_Jump.verticalSpeed = std::max(m_Jump.verticalSpeed - kFallGain * seconds, -kFastestFall);

    // From where it was: a long step could lead through the floor.
    const std::optional<float> ground = FindStandHeight({place.x, std::max(from.y, place.y), place.z});
    // Who falls steps down the rest of it. The end of a link may be a ledge.
    const float step = rises || m_Jump.kind == Kind::Link ? 0 : kDeepStep;
    // A falling bot with standing height 200 below it is down at 270 already. A link jump must
    // come down to 200 itself.
    const bool isDown = ground && place.y <= *ground + step;
    if (isDown) place.y = *ground;
    g_pServer->SetPosition(m_Bot.m_hObject, place);
    // While it rises, ground only lifts it. The landing is reported after the position is set.
    if (isDown && !rises) m_Bot.OnJumpLanded();
}

/// How far it goes up in this step.
float JumpController_Bot::Rise(float height, float seconds) {
    constexpr float kHighest = 180, kFastest = 1400, kSlowest = 400;
    if (m_Jump.kind == Kind::Link) {
        const auto heightAt = [this](float time) {
            const float left = 1 - time / kRiseTime;
            return m_Jump.rise - m_Jump.curve * left * left;
        };
        // Zero at the start rather than heightAt(0), so the first step includes the leap of rise
        // minus curve.
        const float before = m_Jump.time > 0 ? heightAt(m_Jump.time) : 0;
        // Capped, so the last step ends at exactly the full rise, however long the frame was.
        m_Jump.time = std::min(m_Jump.time + seconds, kRiseTime);
        if (m_Jump.time >= kRiseTime) StartToFall(BotAirState::Falling);
        return heightAt(m_Jump.time) - before;
    }
    const float left = m_Jump.startHeight + kHighest - height;
    // The speed shrinks with the height left: 1400 at the start, 700 with 90 of 180 to go. The
    // lower limit of 400 lets it reach the top instead of creeping towards it.
    const float speed = std::clamp(kFastest * left / kHighest, kSlowest, kFastest);
    const float step = GetClimb(speed, seconds);
    if (step < left) return step;
    StartToFall(BotAirState::Falling);
    return left;
}

void JumpController_Bot::StartToFall(BotAirState state) {
    m_Jump.state = state;
    m_Jump.verticalSpeed = 0;
}

}  // namespace AIBot
