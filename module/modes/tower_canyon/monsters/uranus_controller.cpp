/*
 * Drives Uranus by a state machine that Init sets up and Reset starts. He reacts first, then walks
 * node by node, stopping at some for a breath, then turns to the fullest area and idles until
 * ChooseAttack draws an attack by weight. DefineAttack ties an attack object to a state: Start
 * when it begins, Update until that returns false, then the cool-down and the next state. Of the
 * two updates, the one without seconds advances the wait and the cool-downs, the other runs the
 * machine. An attack may end his own life, so SameLife guards what comes after it.
 */
#include "modes/tower_canyon/monsters/uranus_controller.h"

#include "ai/animation_names.h"
#include "ai/level/event_volume.h"
#include "ai/level/sl_node.h"
#include "ai/skills/skill_routines.h"
#include "modes/tower_canyon/monsters/uranus.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/utils.h"
#include "world/level_object.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace {

struct AttackRow {
    UranusMind::State state;
    const char* name;  ///< of its percentages in the scripts
    const char* coolTime;
};
// Row i belongs to m_Choices[i], so the order and the number of rows must match that array. A
// state without a row, such as kPathBreath, can't be drawn and has no cool-down.
constexpr AttackRow kAttacks[] = {
    {UranusMind::kOverloadRay, "OverloadRay", "OverloadRay_CoolTime"},
    {UranusMind::kChosenBreath, "Breath", "Breath_CoolTime"},
    {UranusMind::kEarthquake, "Earthquake", "Earthquake_CoolTime"},
    {UranusMind::kTentacleLaser, "TentacleLaser", "TentacleLaser_CoolTime"},
    {UranusMind::kHeadLaser, "HeadLaser", "Beam_CoolTime"},
    {UranusMind::kMissiles, "Missile", "Missile_CoolTime"},
};

constexpr int kHardHit = 0;  // event: so much at once
constexpr float kDegrees = 180 / std::numbers::pi_v<float>;

}  // namespace

UranusController::UranusController(Uranus* owner) : WithLife(owner) {}

template <class Attack>
void UranusController::DefineAttack(State state, Attack& attack, State next, std::uint32_t wait) {
    // The handlers keep a reference to the attack, so it has to be a member that lives as long as
    // the machine.
    DefineState(state, {.begin = [this, &attack] { attack.Start(*this); },
                        .update =
                            [this, &attack, state, next, wait] {
                                const SameLife sameLife(Monster());
                                // The attack runs first and the life is checked afterwards: if he
                                // has died in it, neither a cool-down nor a change of state may
                                // touch his next life.
                                if (attack.Update(*this) || !sameLife) return;
                                const auto row = std::ranges::find(kAttacks, state, &AttackRow::state);
                                if (row != std::end(kAttacks)) {
                                    Choice& choice = m_Choices[static_cast<std::size_t>(row - kAttacks)];
                                    // Counts from the end of the attack, not from its start.
                                    choice.coolDown.Start(ToMilliseconds(choice.coolTime));
                                }
                                GoTo(next, wait);
                            }});
}

/// In ascending order: the head laser also gets the numbers between it and the turn.
bool UranusController::Init() {
    constexpr int kHardHitDamage = 500;
    DefineState(kIdle, {.begin = [] {},
                        .update =
                            [this] {
                                if (m_eReaction != kNoReaction) FSM::ChangeState(kReacts);
                                if (m_WaitTimer.m_bDone) ChooseAttack();
                            },
                        .event =
                            [this](int event, int damage) {
                                // A hit of 501 brings the head laser at once, past draw, cool-down
                                // and wait; one of 500 doesn't. Only the idle state has an event
                                // handler, so hard hits in other states change nothing here.
                                return event == kHardHit && damage > kHardHitDamage &&
                                       FSM::ChangeState(kHeadLaserAtOnce);
                            }});
    DefineState(kWalks, {.begin = [] {}, .update = [this] { UpdateWalk(); }});
    DefineState(kTurns, {.begin = [this] { ChooseArea(); },
                         .update =
                             [this] {
                                 if (Turn(m_vTurnTo, m_fTurnRate))
                                     GoTo(kIdle);
                                 else
                                     ShowTurn(m_fTurnRate);
                             }});
    // Attacks that lead to kIdle leave him facing the same area; those that lead to kTurns let him
    // choose anew where to look.
    DefineAttack(kHeadLaser, m_HeadLaser, kIdle);
    DefineAttack(kMissiles, m_Missile, kTurns);
    DefineAttack(kOverloadRay, m_OverloadRay, kIdle);
    DefineAttack(kEarthquake, m_Earthquake, kTurns);
    DefineAttack(kTentacleLaser, m_TentacleLaser, kIdle, 4000);
    DefineAttack(kPathBreath, m_Breath, kWalks);
    // The same object as on his way, but afterwards he turns instead of walking on.
    DefineAttack(kChosenBreath, m_Breath, kTurns);
    DefineState(kReacts, {.begin = [this] { BeginReaction(); }, .update = [this] { UpdateReaction(); }});
    return true;
}

void UranusController::Reset() {
    WithLife::Reset();
    FSM::Reset(false);
    const std::string& scripts = Monster().m_strScriptClass;
    if (scripts.empty()) return;  // he goes back into his pool
    for (std::size_t i = 0; i < m_Choices.size(); ++i) {
        const std::string name = kAttacks[i].name;
        Choice& choice = m_Choices[i];
        ReadScriptClassValues(scripts, {{name + "_Percent0", &choice.percents[0], 0},
                                        {name + "_Percent1", &choice.percents[1], 0},
                                        {kAttacks[i].coolTime, &choice.coolTime, 0}});
        // The cool-downs run from his arrival, so an attack can't come before its cool time has
        // passed once.
        choice.coolDown.Start(ToMilliseconds(choice.coolTime));
    }
    // The scripts give a percentage and the factor makes it a share: 30 becomes 0.3.
    ReadScriptClassValues(scripts, {{"OverloadRay_Percent", &m_fOverloadHealth, 0, 0.01f}});
    m_HeadLaser.Load(scripts);
    m_OverloadRay.Load(scripts);
    m_TentacleLaser.Load(scripts);
    m_Breath.Load(kUranusTable);
    m_Missile.Load(scripts);
    FSM::ChangeState(kReacts);
}

void UranusController::Update() {
    const SameLife sameLife(Monster());
    WithLife::Update();
    // The base update may end his life; the timers would then belong to the next one.
    if (!sameLife) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    m_WaitTimer.Update(now);
    for (Choice& choice : m_Choices) choice.coolDown.Update(now);
}

void UranusController::Update(float seconds) {
    if (Monster().m_bAlive) FSM::Update(seconds);
}

void UranusController::AddDamage(HOBJECT attacker, int amount) {
    WithLife::AddDamage(attacker, amount);
    // Asked after the base has taken the damage, so the hit that kills him doesn't set off the
    // laser.
    if (Monster().m_bAlive) SendEvent(kHardHit, amount);
}

void UranusController::GoTo(State state, std::uint32_t wait) {
    FSM::ChangeState(state);
    // Each way into kIdle leads through here, so the wait that counts is the one given on entering
    // it. The one given on the way to kTurns is replaced once he has turned.
    m_WaitTimer.Start(wait);
}

// --- Anger and pain

void UranusController::TellReaction() const { Tell(kReacts, 0, m_eReaction); }

/// When he comes, the clients don't know him yet.
void UranusController::BeginReaction() {
    constexpr std::uint32_t kAngerTime = 8000, kPainTime = 5100;  // ms
    if (m_eOpening != kNotTold) TellReaction();
    m_StateTimer.Start(m_eReaction == kPain ? kPainTime : kAngerTime);
}

void UranusController::UpdateReaction() {
    // The first reaction is told here, one update after it began. Its timer has been running since
    // then, so telling it late doesn't lengthen it.
    if (m_eOpening == kNotTold) {
        TellReaction();
        m_eOpening = kPlays;
    }
    m_StateTimer.Update(g_pServer->Milliseconds());
    if (!m_StateTimer.m_bDone) return;
    // Must be cleared before he idles, or the idle state would send him straight back into the
    // reaction.
    m_eReaction = kNoReaction;
    // The exchange yields the old value: kPlays after the first reaction, so he sets out on his
    // walk, and kOver after later ones, so he idles. He thus walks only once in a life.
    GoTo(std::exchange(m_eOpening, kOver) == kOver ? kIdle : kWalks);
}

// --- His way

void UranusController::UpdateWalk() {
    constexpr int kLastNode = 1026;
    constexpr float kReach = 100, kSpeedRate = 3;
    const SLNode* const node = m_nWalkNode != kLastNode ? GetSLNodeObject(m_nWalkNode) : nullptr;
    // A node that the level lacks ends the walk just as the last number does.
    if (!node) return EndWalk();
    const LTVector place = node->GetPosition();
    if (HorizontalDistance(GetOwnerPosition(), place) > kReach) {
        MoveToward(place, true);
        Monster().SetMoveSpeedRate(kSpeedRate);
        return;
    }
    const SLNode* const next = node->GetNextNode();
    // On reaching 1001 with 1002 behind it, the last node becomes 1001 and the goal 1002. Both are
    // set before the breath, which finds its place by the last node, and afterwards he walks on
    // without breathing there twice.
    m_nLastNode = std::exchange(m_nWalkNode, next ? next->GetIndex() : kLastNode);
    // With nothing left but the last number he stops where he is, without a breath at this node.
    if (m_nWalkNode == kLastNode) return EndWalk();
    if (!m_Breath.IsStartNode(m_nLastNode)) return;
    StopOwner();
    FSM::ChangeState(kPathBreath);
}

void UranusController::EndWalk() {
    StopOwner();
    GoTo(kTurns);
}

// --- Where he looks

float UranusController::GetTurnTo(const LTVector& direction) const {
    // No direction counts as no turn, so Turn reports success at once.
    if (direction.x == 0 && direction.z == 0) return 0;
    const LTVector forward = GetRotationForward(Monster().GetRotation());
    const float turn = std::atan2(direction.x, direction.z) - std::atan2(forward.x, forward.z);
    // Brings the difference into -180 to 180: from a heading of 170 to one of -170 it is -340,
    // which becomes 20 to the right.
    return std::remainder(turn * kDegrees, 360.0f);
}

float UranusController::GetTurnRate(const LTVector& direction, bool left) const {
    constexpr float kTime = 3;  // seconds
    const float turn = GetTurnTo(direction), way = left ? -turn : turn;
    // A negative way means that the wanted side is the long one. For a target 90 degrees to his
    // left this gives 90 / 3 = 30 going left, but 270 / 3 = 90 going right.
    const float rate = (way < 0 ? way + 360 : way) / kTime;
    return left ? -rate : rate;
}

bool UranusController::Turn(const LTVector& direction, float rate) {
    constexpr float kClose = 5;  // degrees
    const float turn = GetTurnTo(direction);
    if (std::abs(turn) < kClose) return true;
    // The sign of the rate decides the side, even if it is the long way: 30 degrees to the right
    // at a negative rate leaves 330 to go.
    const bool isShortWay = (turn < 0) == (rate < 0);
    const float way = isShortWay ? std::abs(turn) : 360 - std::abs(turn);
    // Limited to the way that is left, so a long frame can't carry him past the target.
    const float step = std::copysign(std::min(std::abs(rate) * GetFrameTime(), way), rate);
    const LTVector forward = GetRotationForward(Monster().GetRotation());
    Monster().SetFacing(RotateVector(QuaternionFromAxisAngle({0, 1, 0}, step / kDegrees), forward));
    return std::abs(GetTurnTo(direction)) < kClose;
}

void UranusController::ShowTurn(float rate) const {
    Monster().BroadcastAnimation(rate < 0 ? kAnimTurnLeft : kAnimTurnRight, Monster().m_vFacingDirection);
}

const AI3EventVolumeRegistry& UranusController::GetVolumes() {
    // An empty registry stands in when there is none, so callers needn't check for null.
    static const AI3EventVolumeRegistry kNone;
    return g_pAI3EventVolumeRegistry ? *g_pAI3EventVolumeRegistry : kNone;
}

LTVector UranusController::GetWayTo(Area area) const {
    const LTVector centre = GetVolumes().GetEventVolumePosition(area);
    // A volume counts as present only if it contains its own centre.
    return GetVolumes().IsInsideEventVolume(area, centre) ? centre - GetOwnerPosition() : LTVector{};
}

/// Where most players are.
void UranusController::ChooseArea() {
    const auto count = [](Area area) { return GetVolumes().CountPlayersInEventVolume(area); };
    const int left = count(kLeftArea), middle = count(kMiddleArea), right = count(kRightArea);
    // On a tie the middle wins over the right, and the left over both: 1, 2, 2 gives the middle,
    // and 2, 2, 2 or no players at all the left.
    const Area area =
        left < middle ? (right <= middle ? kMiddleArea : kRightArea) : (left < right ? kRightArea : kLeftArea);
    m_vTurnTo = area != m_nArea ? GetWayTo(area) : LTVector{};
    // Nothing to turn to: he looks there already or the level lacks the area. m_nArea stays as it
    // is, and the zero direction ends the turn at once.
    if (m_vTurnTo == LTVector{}) return;
    // Leaving the left or going to the right is a right turn, every other change a left one. So he
    // always sweeps across the middle and never turns his back on the players.
    const bool turnsRight = m_nArea == kLeftArea || area == kRightArea;
    m_fTurnRate = GetTurnRate(m_vTurnTo, !turnsRight);
    m_nArea = area;
}

// --- His attacks

void UranusController::ChooseAttack() {
    const AI3ServerObject& owner = Monster();
    const bool isWeak =
        static_cast<float>(owner.m_nHealth) <= static_cast<float>(owner.m_nMaxHealth) * m_fOverloadHealth;
    const auto getPercent = [=](const Choice& choice) { return std::max(choice.percents[isWeak], 0); };
    std::int64_t sum = 0;
    for (const Choice& choice : m_Choices) sum += getPercent(choice);
    // Also keeps the remainder below from dividing by zero.
    if (sum == 0) return;
    std::int64_t draw = Rand() % sum;
    for (std::size_t i = 0; i < m_Choices.size(); ++i) {
        // With weights 20, 30 and 50, a draw of 45 falls to 25 and then to -5, so the second is
        // taken. A weight of 0 never is.
        draw -= getPercent(m_Choices[i]);
        if (draw >= 0) continue;
        const State attack = kAttacks[i].state;
        // If the drawn attack is still cooling, or is the overload ray while he is strong, he does
        // nothing now. He stays idle and draws again at the next update.
        if (m_Choices[i].coolDown.m_bDone && (isWeak || attack != kOverloadRay)) FSM::ChangeState(attack);
        return;
    }
}

void UranusController::DamageRideTowers(const char* value) const {
    int damage = 0;
    ReadScriptClassValues(kUranusTable, {{value, &damage, 0}});
    TellRule(Pack(DamageRideTowersNotice{.m_nDamage = damage}), Monster().m_hObject);
}

float UranusController::GetBonus(const char* attack) const {
    return static_cast<float>(Monster().GetNamedValue(attack));
}

void UranusController::TellBreath(HCLIENT client) const {
    if (GetState() == kChosenBreath) m_Breath.TellStep(*this, client);
}
