// Half of each team runs after the ball, carries it to the goal of the others
// or shoots. Whoever has it is attacked.
#include "host/headless_engine.h"
#include "host/mode_play.h"
#include "host/vectors.h"
#include "protocol/items.h"
#include "protocol/match_course.h"
#include "protocol/match_notices.h"
#include "protocol/notices.h"
#include "protocol/player_requests.h"
#include "shell/map_kinds.h"
#include "shell/math.h"

#include <algorithm>
#include <cmath>

namespace host {

namespace {

constexpr float kGravity = 2000;  // cm/s²
constexpr float kFriction = 700;  // of a ball that rolls
constexpr float kKickSpeed = 2000;
// Also the lowest height of the ball's centre, at which Fly lets it roll.
constexpr float kRadius = 15;
constexpr float kShot = 2300;       // reaches the goal
constexpr float kAnywhere = 10000;  // gets rid of the ball
constexpr float kReach = 160;
constexpr std::uint32_t kStep = 100;  // ms
constexpr std::uint32_t kAskInterval = 500;

// The ball is in one of two hands. While somebody carries it, m_nCarrier is set and nothing is
// simulated. After a drop, m_nMover says whose client moves it, and MoveBall does so and reports
// for him if he is one of our players. The server's messages switch between the two, and Act
// merely asks for it.
class Soccer : public ModePlay {
public:
    using ModePlay::ModePlay;

    void HearEverybody(std::uint32_t number, MessageReader message) override {
        switch (number) {
            case MSG_SC_SOCCER_START_COUNT:
                m_bWaiting = Read<GAMEPROTO_SC_SOCCER_START_COUNT>(message).m_nCount > 0;
                // During the count the ball goes back to its mark. When the level has none, it
                // stays as it was.
                if (const auto ball = m_bWaiting ? FindPlace("SoccerBall") : std::nullopt) LayBall(*ball);
                break;
            case MSG_SC_SOCCER_RESET_BALL: LayBall(Read<GAMEPROTO_SC_SOCCER_RESET_BALL>(message).m_vPosition); break;
            case MSG_SC_SOCCER_PICKUP_BALL: {
                const std::uint8_t carrier = Read<GAMEPROTO_SC_SOCCER_PICKUP_BALL>(message).m_nPlayer;
                if (carrier == kNoPlayer) break;  // he wasn't allowed to
                m_nCarrier = carrier;
                // A carried ball isn't simulated, so the mover has to go.
                m_nMover = kNoPlayer;
                // The second draw is made only if the first fails. Read as percents, 20 of 100
                // carriers get rid of the ball anywhere, 40 shoot from a distance and 40 carry it
                // in.
                m_fShootsFrom = m_Ground.Chance(20) ? kAnywhere : m_Ground.Chance(50) ? kShot : 0;
                break;
            }
            case MSG_SC_SOCCER_DROP_BALL: LetGo(Read<GAMEPROTO_SC_SOCCER_DROP_BALL>(message)); break;
            case MSG_SC_SOCCER_CHANGE_UPDATE_USER:
                m_nMover = Read<GAMEPROTO_SC_SOCCER_CHANGE_UPDATE_USER>(message).m_nPlayer;
                break;
            case MSG_SC_SOCCER_GOAL_IN:
                // The wait lasts until a start count that is down to zero. Clearing the mover
                // stops the reports of this goal.
                m_bWaiting = true;
                m_nMover = kNoPlayer;
                break;
        }
    }

    bool Act(MadeUpPlayer& player) override {
        // It runs in every player's turn, even during the wait, but kStep lets it act at most once
        // in 100 ms.
        MoveBall();
        if (m_bWaiting) return true;
        if (player.Slot() == m_nCarrier) {
            // He says so at every turn within the distance, until the server's drop message takes
            // the ball from him.
            if (IsNear(player, GoalOf(player), m_fShootsFrom))
                player.Say(MSG_CS_SOCCER_DROP_BALL, GAMEPROTO_CS_SOCCER_DROP_BALL{});
        } else if (m_nCarrier == kNoPlayer && m_vBall && IsAtBall(player) && Now() - m_nAsked >= kAskInterval) {
            // The time is shared by all players, so together they ask at most once in 500 ms.
            m_nAsked = Now();
            player.Say(MSG_CS_SOCCER_PICKUP_BALL, GAMEPROTO_CS_SOCCER_PICKUP_BALL{});
        }
        return false;
    }

    /// Three of each team defend their goal.
    bool AreEnemies(const MadeUpPlayer& player, const MadeUpPlayer& other) override {
        // Only the carrier is worth attacking, and only slots 0, 3, 6 and so on do it. With the
        // ball free nobody has an enemy.
        return other.Slot() == m_nCarrier && player.Slot() % 3 == 0 && ModePlay::AreEnemies(player, other);
    }

    std::optional<Errand> ChooseErrand(MadeUpPlayer& player) override {
        if (player.Slot() == m_nCarrier) return Errand{GoalOf(player)};
        // Odd slots run for a free ball. Even slots get no errand, and neither does anybody else
        // while one carries it.
        if (m_nCarrier != kNoPlayer || !m_vBall || player.Slot() % 2 == 0) return {};
        return Errand{*m_vBall};
    }

private:
    std::uint32_t Now() const { return m_Ground.engine.clock.Milliseconds(); }
    // This is the goal he attacks: the carrier runs to it, and the mover's ball counts when it is
    // in it.
    static const char* GoalNameOf(const MadeUpPlayer& player) {
        return player.Who().team == 0 ? "CSoccerGoalZone00" : "CSoccerGoalZone0";
    }
    // Without the goal in the level he is sent to where he stands.
    LTVector GoalOf(const MadeUpPlayer& player) const { return FindPlace(GoalNameOf(player)).value_or(player.Feet()); }

    /// Over the ground: it lies low.
    bool IsAtBall(const MadeUpPlayer& player) const {
        // The ball must be known here, which Act checks before it calls.
        const LTVector way = *m_vBall - player.Middle();
        return std::hypot(way.x, way.z) < kReach;
    }

    void LayBall(const LTVector& place) {
        m_vBall = place;
        m_nCarrier = m_nMover = kNoPlayer;
    }

    void LetGo(const GAMEPROTO_SC_SOCCER_DROP_BALL& ball) {
        // LayBall clears the mover, so it has to come before the mover is set.
        LayBall(ball.m_vPosition);
        m_nMover = ball.m_nPlayer;
        m_nMoved = Now();
        m_vVelocity = {};
        // Any other kind of drop leaves the speed at zero, and the ball just falls.
        if (ball.m_nKind != 0) return;
        const LTVector ahead = GetRotationForward(ball.m_rRotation);
        // The lower bound avoids a division by zero when he looks straight up or down.
        const float length = std::max(std::hypot(ahead.x, ahead.z), 0.01f);
        // The factors make a direction of length 1, about 35 degrees upwards. At 2000 that is 1638
        // over the ground and 1148 up.
        m_vVelocity = kKickSpeed * LTVector{0.819f * ahead.x / length, 0.574f, 0.819f * ahead.z / length};
    }

    /// The ball flies, rolls and comes to rest on the client of the one who let
    /// go of it.
    void MoveBall() {
        if (m_nMover == kNoPlayer || Now() - m_nMoved < kStep) return;
        const auto mover = std::ranges::find_if(
            m_Ground.players, [this](const auto& player) { return player->IsInside() && player->Slot() == m_nMover; });
        if (mover == m_Ground.players.end()) return;
        // The time that really passed is used, so a turn after 130 ms moves the ball by 0.13 s. It
        // has to be taken before m_nMoved is renewed.
        const float seconds = static_cast<float>(Now() - m_nMoved) / 1000;
        m_nMoved = Now();
        const bool rests = Fly(seconds);
        MadeUpPlayer& player = **mover;
        // The goal goes before the rest, so a ball that stops inside still counts. The mover stays
        // set, and the report is repeated until the server answers.
        if (IsInGoal(player)) {
            player.Say(MSG_CS_SOCCER_BALLGOAL_IN,
                       GAMEPROTO_CS_SOCCER_BALLGOAL_IN{.m_nPlayer = player.Slot(), .m_vPosition = *m_vBall});
        } else if (rests) {
            // This ends the simulation, so the last position is sent once.
            m_nMover = kNoPlayer;
            player.Say(MSG_CS_SOCCER_DROP_BALL_LAST_POS,
                       GAMEPROTO_CS_SOCCER_DROP_BALL_LAST_POS{.m_vPosition = *m_vBall});
        } else {
            player.Say(MSG_CS_SOCCER_DROP_BALL_MOVE_POS,
                       GAMEPROTO_CS_SOCCER_DROP_BALL_MOVE_POS{
                           .m_nPlayer = player.Slot(), .m_vPosition = *m_vBall, .m_vVelocity = m_vVelocity});
        }
    }

    /// True when it has come to rest.
    bool Fly(float seconds) {
        LTVector& ball = *m_vBall;
        const LTVector way = seconds * m_vVelocity;
        // The ray covers just the way over the ground. At a wall the ball stays where it is and
        // loses that part of its speed, but goes on falling.
        if (const auto wall = m_Ground.engine.bodies.Cast(ball, {way.x, 0, way.z}, 0, {}))
            m_vVelocity.x = m_vVelocity.z = 0;
        else
            ball += LTVector{way.x, 0, way.z};
        ball.y = std::max(ball.y + way.y, kRadius);
        if (ball.y > kRadius) {
            // In a step of 0.1 s this takes off 200, so 1148 becomes 948.
            m_vVelocity.y -= kGravity * seconds;
            return false;
        }
        // The ball doesn't bounce. From here on the speed is only that over the ground.
        m_vVelocity.y = 0;
        const float speed = VectorLength(m_vVelocity);
        // In 0.1 s friction takes 70, so whatever is no faster rests. This also keeps a speed of
        // zero out of the division below.
        if (speed <= kFriction * seconds) return true;
        // Scaling keeps the direction: 1638 becomes 1568 after 0.1 s.
        m_vVelocity *= 1 - kFriction * seconds / speed;
        return false;
    }

    bool IsInGoal(const MadeUpPlayer& player) const {
        const GameObject* const goal = FindObject(GoalNameOf(player));
        // The dims are half sizes, so the box reaches that far to both sides of the position.
        return goal && IsPointInBox(*m_vBall, goal->position - goal->dims, goal->position + goal->dims);
    }

    // Empty until the ball has been laid somewhere for the first time.
    std::optional<LTVector> m_vBall;
    LTVector m_vVelocity;
    std::uint8_t m_nCarrier = kNoPlayer;
    std::uint8_t m_nMover = kNoPlayer;  ///< whose client simulates the ball
    std::uint32_t m_nMoved = 0, m_nAsked = 0;
    bool m_bWaiting = true;   ///< for the kick-off
    float m_fShootsFrom = 0;  ///< distance to the goal; 0: carries the ball into it
};

const ModeFor<Soccer> kSoccer({}, {kMapKindSoccer});

}  // namespace

}  // namespace host
