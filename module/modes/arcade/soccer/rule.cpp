/*
 * Runs soccer as a chain of phases that Update moves on by the server's clock: play, goal,
 * celebration, fade, new start, countdown, kick-off and play again. A goal enters through
 * RecordGoal, either from a zone that the carrier touches or from a shot that a client claims, and
 * a later Update announces and rewards it. The free functions at the end serve the code outside
 * and look up the active rule where they need it. What they share is the ball's state, who
 * released it, who moves it and when a claim is due.
 */
#include "modes/arcade/soccer/rule.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/arcade/soccer.h"
#include "modes/arcade/soccer/objects.h"
#include "player/player_obj.h"
#include "player/sub_zones.h"
#include "protocol/items.h"
#include "protocol/match_course.h"
#include "protocol/match_notices.h"
#include "protocol/notices.h"
#include "protocol/object_messages.h"
#include "protocol/presence.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/map_kinds.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/start_point.h"

namespace {

constexpr std::uint32_t kCelebrationTime = 4000;  // ms
constexpr std::uint32_t kFadeTime = 1000;
constexpr std::uint32_t kCountInterval = 1000;
constexpr int kCountdownFrom = 5;

constexpr int kMaxStarts = 16;
constexpr int kFullMatch = 8;  // players, from which on a goal is worth more, also to the team
constexpr int kKillsForGoal = 3;
constexpr int kKillsForGoalOfFullMatch = 5;

constexpr float kKickSpeed = 2000;
constexpr float kKickAngle = InRadians(35);  // above the ground

enum DropKind : std::uint8_t { kLies = 1, kRolls = 2 };

// Keeps the complaints about a level to the first round, as they would be the same in the next.
bool IsFirstRound() { return g_pRoundMgr->m_iCurrentRoundNum == 0; }

// Gives the handle just when the object exists and has the wanted class. Otherwise it is empty,
// and the log says which name is missing.
template <class Object>
HOBJECT FindNamed(const std::string& name) {
    const HOBJECT object = FindFirstObject(name);
    if (FindObject<Object>(object)) return object;
    TellOfMissingObject(name);
    return {};
}

std::vector<StartPlace> FindStarts() {
    std::vector<StartPlace> starts;
    for (int i = 0; i < kMaxStarts; ++i) {
        const std::string name = "CSoccerRespawnPoint" + std::to_string(i);
        const auto start = FindObjectPlace(name);
        if (!start) {
            if (IsFirstRound())
                PrintLog(PrintLevel::Information, "SoccerRespawnPoint Object Not Exist ---> %s", name.c_str());
            // Numbers must follow each other from 0: with points 0, 1 and 3 there are two starts.
            break;
        }
        starts.push_back(*start);
    }
    return starts;
}

// Goes by the name and not by m_hBall, so a ball whose handle was lost goes as well.
void RemoveBall() {
    for (const HOBJECT ball : g_pServer->FindObjects("SoccerBall")) g_pServer->RemoveObject(ball);
}

// Gives an empty handle if the engine makes no object; GetBall then finds no ball.
HOBJECT CreateBall() {
    ObjectCreateInfo info{.objectType = ObjectType::Model, .flags = 0x3001200};
    info.name = "SoccerBall";
    info.modelFile = "Models/item/SoccerBall.ltb";
    info.skins = {"ModelTextures/item/SoccerBall.dtx"};
    const BaseClass* const ball = g_pServer->CreateObject(g_pServer->FindClass("CSoccerBall"), info);
    if (!ball) return {};
    g_pServer->CompleteCreation(ball->m_hObject);
    return ball->m_hObject;
}

// Clears the flags alone. Nobody drops the ball, and no client is told.
void TakeBallFromAll() {
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character) character->m_bHoldsSoccerBall = false;
}

void SendCount(int count) {
    SendToClient(
        Pack(MSG_SC_SOCCER_START_COUNT, GAMEPROTO_SC_SOCCER_START_COUNT{.m_nCount = static_cast<std::uint8_t>(count)}),
        {});
}

/// Goals count as kills, which are a team's score.
void GiveKills(CCharacter& player, int count) {
    KillRecord kill{.m_bStreak = false, .m_bKnifeAttack = true};
    MessageWriter message = Pack(kObjectMessageKill);
    FieldWriter ar(message);
    kill.Fields(ar);
    const HOBJECT object = player.m_hObject;
    // The points are added at once, but the message stands for one kill, so 3 kills are sent to
    // the player as three messages.
    player.m_tScore[kScoreGoalPoints] += count;
    for (int i = 0; i < count; ++i) g_pServer->SendToObject(message, object, object);
}

bool IsCounted(const CCharacter& player) { return !IsSubZoneEntered(dynamic_cast<const CPlayerObj*>(&player)); }

/// A person whose client can simulate the ball.
std::uint8_t FindBallMover(std::uint8_t leaver) {
    std::uint8_t mover = kNoPlayer;
    ForEachPerson(IsInWorld, [&](const CCharacter& player) {
        // The first one found stays. The leaver is left out by his slot, because he may still be
        // in the world while he logs out.
        if (mover == kNoPlayer && player.tCharacterIndex != leaver) mover = player.tCharacterIndex;
    });
    return mover;
}

}  // namespace

GameRule_SoccerMode& GameRule_SoccerMode::GetInstance() {
    static GameRule_SoccerMode rule;
    return rule;
}

template <>
GameRule& RuleObject<GameRule_SoccerMode>() {
    return GameRule_SoccerMode::GetInstance();
}

// Null when another rule is active, which is how the functions below notice that there is no
// soccer.
GameRule_SoccerMode* GetSoccerModeRule() { return dynamic_cast<GameRule_SoccerMode*>(GetGameRule()); }

void TellOfMissingObject(const std::string& name) {
    if (IsFirstRound())
        PrintLog(PrintLevel::Information, "Soccer needs an object \"%s\", which the level hasn't", name.c_str());
}

// --- The course of a match

void GameRule_SoccerMode::ReleaseMatchObjects() {
    RemoveBall();
    // As carried, the ball is neither moved by a client nor settled.
    m_eBallState = kBallCarried;
}

void GameRule_SoccerMode::StartMatch() {
    // Kept over the reset, because OnSoccerRoundStart or a login may have set it before the match
    // starts.
    const bool usesStarts = m_bUseStarts;
    static_cast<SoccerMatch&>(*this) = {};
    m_bUseStarts = usesStarts;
    TakeBallFromAll();
    // Has to come before CreateBall: it removes by name and would take the new ball too.
    RemoveBall();
    m_hBall = CreateBall();
    m_Starts = FindStarts();
    // The place in the array is the team whose goal it is, 0 or 1, as IsInGoalOf expects.
    m_hGoals = {FindNamed<CSoccerGoalZone>("CSoccerGoalZone00"), FindNamed<CSoccerGoalZone>("CSoccerGoalZone0")};
    StartCountdown();
}

/// Between two rounds nobody scores: a goal of the last moment that wasn't announced yet comes too late.
void GameRule_SoccerMode::OnRoundEnd(RoundResult& /*result*/) {
    m_eBallState = kBallCarried;
    m_nClaimDue.reset();
    // In this phase a goal is recorded but neither announced nor rewarded, so it can be dropped
    // without taking anything back.
    if (m_ePhase != kSoccerGoal) return;
    m_bGoal = false;
    SetPhase(kSoccerPlay);
}

bool GameRule_SoccerMode::HasPassed(std::uint32_t milliseconds) const {
    // Unsigned, so the difference stays right when the clock wraps.
    return g_pServer->Milliseconds() - m_nPhaseStart >= milliseconds;
}

void GameRule_SoccerMode::SetPhase(int phase) {
    m_ePhase = phase;
    m_nPhaseStart = g_pServer->Milliseconds();
}

void GameRule_SoccerMode::StartCountdown() {
    SetPhase(kSoccerCountdown);
    m_nCountdown = kCountdownFrom;
    // Shows 5 at once, and Count sends 4 down to 0 at intervals of a second, so the countdown
    // lasts five seconds.
    SendCount(m_nCountdown);
}

/// A round that ends between a goal and the next kick-off leaves everybody where he is.
void GameRule_SoccerMode::Update(float /*seconds*/) {
    if (g_pRoundMgr->IsBetweenRounds()) return;
    // One call moves on by one phase at most. From the announcement of a goal to the next play it
    // takes about ten seconds: 4 of celebration, 1 of fade and 5 of countdown.
    switch (m_ePhase) {
        case kSoccerPlay: CountClaimedGoal(); break;
        case kSoccerGoal: AnnounceGoal(); break;
        case kSoccerCelebration:
            if (!HasPassed(kCelebrationTime)) break;
            SendToClient(Pack(MSG_SC_SOCCER_FADESTART, GAMEPROTO_CS_SOCCER_FADESTART{}), {});
            SetPhase(kSoccerFade);
            break;
        case kSoccerFade:
            if (HasPassed(kFadeTime)) SetPhase(kSoccerNewStart);
            break;
        case kSoccerNewStart: StartAgain(); break;
        case kSoccerCountdown:
            if (HasPassed(kCountInterval)) Count();
            break;
        case kSoccerKickOff:
            SetPhase(kSoccerPlay);
            // The scorer is kept until play begins again, then forgotten with his team.
            m_nScorer = kNoPlayer;
            m_nScorerTeam = kNoTeam;
            break;
    }
}

void GameRule_SoccerMode::Count() {
    // The next second starts here, even when the count isn't over.
    m_nPhaseStart = g_pServer->Milliseconds();
    SendCount(--m_nCountdown);
    if (m_nCountdown == 0) SetPhase(kSoccerKickOff);
}

void GameRule_SoccerMode::StartAgain() {
    // While the round resumes, UseSoccerRespawnPoints answers false; from then on the mode's
    // starts are used again.
    m_bUseStarts = false;
    ResumeRound();
    m_bUseStarts = true;
    TakeBallFromAll();
    // Before ResetBall, which keeps the releaser as long as a goal is pending.
    m_bGoal = false;
    ResetBall();
    StartCountdown();
}

// --- Goals

bool GameRule_SoccerMode::RecordGoal(std::uint8_t player) {
    // The first goal holds until StartAgain. A second one, such as a claim for a ball that a
    // carrier has just brought in, is refused.
    if (m_bGoal || g_pRoundMgr->IsBetweenRounds()) return false;
    m_bGoal = true;
    m_nScorer = player;
    m_nScorerTeam = GetTeamOfSlotIndex(player);
    SetPhase(kSoccerGoal);
    return true;
}

void GameRule_SoccerMode::CountClaimedGoal() {
    // The signed difference is negative until the claim is due, also across a wrap of the clock.
    // Since Update asks just during play, a claim that falls due in another phase waits.
    if (!m_nClaimDue || static_cast<std::int32_t>(g_pServer->Milliseconds() - *m_nClaimDue) < 0) return;
    m_nClaimDue.reset();
    // The releaser is still the one who claimed, since a new releaser, his logout and a reset of
    // the ball all clear the claim.
    RecordGoal(m_nReleaser);
}

void GameRule_SoccerMode::AnnounceGoal() {
    SendToClient(
        Pack(MSG_SC_SOCCER_GOAL_IN, GAMEPROTO_SC_SOCCER_GOAL_IN{.m_nPlayer = m_nScorer, .m_nTeam = m_nScorerTeam}), {});
    // Leaves the goal phase, so that the goal is announced and rewarded once.
    SetPhase(kSoccerCelebration);
    g_pRoundMgr->m_TeamTable.AddObjective(m_nScorerTeam);
    RewardGoal();
}

void GameRule_SoccerMode::RewardGoal() {
    const std::uint8_t scorer = m_nScorer, team = m_nScorerTeam;
    // With 8 counted players the scorer gets 5 kills and each mate 1; with 7 he gets 3 and they
    // get none.
    const bool isFull = CountPlayers(PlaysInMatch, IsCounted) >= kFullMatch;
    // The scorer may have left since his goal. His mates are still rewarded, as his team was noted
    // when he scored.
    if (CCharacter* const character = GetCharacterInSlot(scorer)) {
        ++character->m_tScore[kScoreGoals];
        GiveKills(*character, isFull ? kKillsForGoalOfFullMatch : kKillsForGoal);
    }
    if (isFull) {
        ForEachPlayer(PlaysInMatch, [=](CCharacter& mate) {
            if (mate.tCharacterIndex != scorer && GetTeamRecordOfCharacter(&mate) == team) GiveKills(mate, 1);
        });
    }
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (auto* const player = dynamic_cast<CPlayerObj*>(GetCharacterInSlot(slot))) player->SendScoreBoardOnce();
}

// --- Players

void GameRule_SoccerMode::LogInClient(HCLIENT client, std::uint8_t player) {
    UserInfo* const user = GetUserInfoSlot(player);
    if (user && !user->bComputer && !user->bObserver) user->bSoccerEntry = true;
    m_bUseStarts = true;
    TellOfBall(client);
}

// Brings one client up to date, or everybody if the handle is empty, with the message that a
// pick-up or a drop would have sent.
void GameRule_SoccerMode::TellOfBall(HCLIENT client) const {
    if (const CCharacter* const carrier = FindSoccerBallCarrier()) {
        SendToClient(
            Pack(MSG_SC_SOCCER_PICKUP_BALL, GAMEPROTO_SC_SOCCER_PICKUP_BALL{.m_nPlayer = carrier->tCharacterIndex}),
            client);
        return;
    }
    if (!GetBall()) return;
    const bool rolls = m_eBallState == kBallLoose;
    GAMEPROTO_SC_SOCCER_DROP_BALL ball{.m_hBall = m_hBall, .m_nKind = rolls ? kRolls : kLies, .m_nPlayer = m_nReleaser};
    g_pServer->GetPosition(m_hBall, ball.m_vPosition);
    // For a rolling ball the rotation field carries the velocity in x, y and z, with 1 as the
    // fourth value. A ball that lies sends its real rotation.
    if (rolls)
        ball.m_rRotation = {m_vBallVelocity.x, m_vBallVelocity.y, m_vBallVelocity.z, 1};
    else
        g_pServer->GetRotation(m_hBall, ball.m_rRotation);
    SendToClient(Pack(MSG_SC_SOCCER_DROP_BALL, ball), client);
}

void GameRule_SoccerMode::LogOutClient(HCLIENT /*client*/, std::uint8_t player) {
    CCharacter* const leaver = GetCharacterInSlot(player);
    if (leaver && leaver->m_bHoldsSoccerBall) {
        // Done first, so that the steps below also clear what the drop may note about him as
        // releaser or mover.
        leaver->DropSoccerBall(true, {});
        m_eBallState = kBallLoose;
    }
    if (m_nReleaser == player) {  // who gets his slot hasn't shot
        m_nReleaser = kNoPlayer;
        m_nClaimDue.reset();
    }
    if (m_nBallMover != player) return;
    // Somebody has to simulate the ball, so another person takes over and all clients are told.
    // With nobody left there is nobody to tell.
    m_nBallMover = FindBallMover(player);
    if (m_nBallMover == kNoPlayer) return;
    SendToClient(
        Pack(MSG_SC_SOCCER_CHANGE_UPDATE_USER, GAMEPROTO_SC_SOCCER_CHANGE_UPDATE_USER{.m_nPlayer = m_nBallMover}), {});
}

/// Until all are back at their starts, only who has the ball or has shot the goal moves.
bool GameRule_SoccerMode::CanRespawn(CPlayerObj* player) {
    if (!player) return false;
    if (m_bGoal) return player == FindSoccerBallCarrier() || player->tCharacterIndex == m_nReleaser;
    // During celebration, fade and new start nobody comes back through here.
    return m_ePhase == kSoccerPlay || m_ePhase == kSoccerCountdown;
}

/// Everybody keeps what he has in hand, but for knives that turn into others.
bool GameRule_SoccerMode::CanPlayAnimation(CCharacter* character, int slot) {
    const auto* const player = dynamic_cast<CPlayerObj*>(character);
    return player && player->m_bRandomSlot2 && slot == kTargetSlotMelee;
}

// --- The ball

CSoccerBall* GameRule_SoccerMode::GetBall() const { return FindObject<CSoccerBall>(m_hBall); }

// Tests the ball's size at the given place, which needn't be where the server has it. Any team but
// 0 means the second goal, and a goal that the level lacks is never hit.
bool GameRule_SoccerMode::IsInGoalOf(std::uint8_t team, const LTVector& ball) const {
    const auto* const goal = FindObject<CSoccerGoalZone>(m_hGoals[team == 0 ? 0 : 1]);
    return goal && goal->Touches(m_hBall, ball);
}

/// What a client still reports of its last flight no longer counts.
void GameRule_SoccerMode::ResetBall() {
    // With no mover, reports from any slot fail the check in CheckBallOutOfField until somebody
    // lets go of the ball again.
    m_nBallMover = kNoPlayer;
    m_nClaimDue.reset();
    if (!m_bGoal) m_nReleaser = kNoPlayer;  // or else he may still move
    CSoccerBall* const ball = GetBall();
    if (!ball) return;
    ball->PutBack();
    // Also restarts the wait of HasSoccerBallSettled.
    SetSoccerBallState(kBallAtRest);
}

// --- What everybody outside asks and says

bool IsSoccerMap() { return GetCurrentMapKind() == kMapKindSoccer; }

bool IsSoccerGoalPending() {
    const GameRule_SoccerMode* const rule = GetSoccerModeRule();
    return rule && rule->m_bGoal;
}

void OnSoccerRoundStart() {
    if (GameRule_SoccerMode* const rule = GetSoccerModeRule()) rule->m_bUseStarts = true;
}

bool UseSoccerRespawnPoints() {
    const GameRule_SoccerMode* const rule = GetSoccerModeRule();
    return rule && rule->m_bUseStarts;
}

bool GetSoccerRespawnPoint(int index, LTVector& position, LTRotation& rotation) {
    const GameRule_SoccerMode* const rule = GetSoccerModeRule();
    // On false the caller's position and rotation stay as they were.
    if (!rule || index < 0 || index >= static_cast<int>(rule->m_Starts.size())) return false;
    position = rule->m_Starts[index].m_vPosition;
    rotation = rule->m_Starts[index].m_rRotation;
    return true;
}

void PlaceSoccerBall(std::uint8_t slot, const LTVector& position) {
    // Must come first: SetSoccerBallReleaser notes the ball's position as the start of the flight.
    SetSoccerBallPosition(position);
    SetSoccerBallReleaser(slot);
}

void KickSoccerBall(const LTRotation& rotation) {
    // Just the direction over the ground counts, not whether he looks up or down. At a yaw of 0
    // the velocity is about 0, 1147, 1638.
    const float yaw = QuaternionToEuler(rotation).yaw;
    const float overGround = kKickSpeed * std::cos(kKickAngle);
    SetSoccerBallVelocity({overGround * std::sin(yaw), kKickSpeed * std::sin(kKickAngle), overGround * std::cos(yaw)});
}

void SetSoccerBallState(int state) {
    GameRule_SoccerMode* const rule = GetSoccerModeRule();
    if (!rule) return;
    rule->m_eBallState = state;
    // Stamped even if the state is the same as before, so saying it again starts the settling time
    // anew.
    rule->m_nBallStateStart = g_pServer->Milliseconds();
}

void SetSoccerBallPosition(const LTVector& position) {
    const GameRule_SoccerMode* const rule = GetSoccerModeRule();
    if (rule && rule->GetBall()) g_pServer->SetPosition(rule->m_hBall, position);
}

void SetSoccerBallVelocity(const LTVector& velocity) {
    if (GameRule_SoccerMode* const rule = GetSoccerModeRule()) rule->m_vBallVelocity = velocity;
}

void SetSoccerBallReleaser(std::uint8_t slot) {
    GameRule_SoccerMode* const rule = GetSoccerModeRule();
    if (!rule) return;
    // Releaser and mover begin as the same player but may part: when the mover leaves, somebody
    // else simulates the ball.
    rule->m_nReleaser = rule->m_nBallMover = slot;
    // Place and time of the release are what ClaimSoccerGoal reckons the flight from. An older
    // claim belongs to another flight and goes.
    rule->m_vReleased = GetSoccerBallPosition();
    rule->m_nReleaseTime = g_pServer->Milliseconds();
    rule->m_nClaimDue.reset();
}

bool MovesSoccerBall(std::uint8_t slot) {
    const GameRule_SoccerMode* const rule = GetSoccerModeRule();
    // Without a mover m_nBallMover is kNoPlayer too, so that slot has to be ruled out or it would
    // match.
    return rule && slot != kNoPlayer && rule->m_nBallMover == slot && rule->m_eBallState == kBallLoose;
}

bool HasSoccerBallSettled() {
    constexpr std::uint32_t kNewsTime = 2000;  // ms, also to a slow line and back
    const GameRule_SoccerMode* const rule = GetSoccerModeRule();
    return rule && rule->m_eBallState == kBallAtRest &&
           g_pServer->Milliseconds() - rule->m_nBallStateStart >= kNewsTime;
}

bool IsSoccerBallReleaser(std::uint8_t slot) {
    const GameRule_SoccerMode* const rule = GetSoccerModeRule();
    return rule && slot != kNoPlayer && rule->m_nReleaser == slot;
}

HOBJECT GetSoccerBall() {
    const GameRule_SoccerMode* const rule = GetSoccerModeRule();
    return rule && rule->GetBall() ? rule->m_hBall : HOBJECT{};
}

CCharacter* FindSoccerBallCarrier() {
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character && character->m_bHoldsSoccerBall) return character;
    return nullptr;
}

LTVector GetSoccerBallPosition() {
    LTVector position;
    if (const GameRule_SoccerMode* const rule = GetSoccerModeRule()) g_pServer->GetPosition(rule->m_hBall, position);
    return position;
}

void ResendSoccerBallCreate() {
    const GameRule_SoccerMode* const rule = GetSoccerModeRule();
    if (CSoccerBall* const ball = rule ? rule->GetBall() : nullptr) ball->RenewCreationMessage();
}

bool ClaimSoccerGoal(std::uint8_t slot, const LTVector& ball) {
    GameRule_SoccerMode* const rule = GetSoccerModeRule();
    // The first check is also false without a rule, so the pointer may be used after it. While one
    // claim waits, further ones are ignored and don't move its time.
    if (!IsSoccerBallReleaser(slot) || rule->m_nClaimDue) return false;
    // Once it lies, it is where it lies.
    if (rule->m_eBallState != kBallLoose && !IsBallInOpponentGoal(slot, GetSoccerBallPosition())) return false;
    const LTVector way = ball - rule->m_vReleased;
    // The time over the ground at full kick speed, without the height: 3000 units take 1500 ms.
    // Claimed 1000 ms after the release, the goal falls due 500 ms later through CountClaimedGoal.
    const auto flight = static_cast<std::uint32_t>(std::hypot(way.x, way.z) / kKickSpeed * 1000);
    // Can still be false, if another goal is pending or the round is over.
    if (g_pServer->Milliseconds() - rule->m_nReleaseTime >= flight) return rule->RecordGoal(slot);
    rule->m_nClaimDue = rule->m_nReleaseTime + flight;
    return false;
}

bool IsBallInOpponentGoal(std::uint8_t slot, const LTVector& ball) {
    const GameRule_SoccerMode* const rule = GetSoccerModeRule();
    return rule && rule->IsInGoalOf(GetTeamOfSlotIndex(slot), ball);
}

void CheckBallOutOfField(std::uint8_t slot, const LTVector& ball) {
    constexpr LTVector kFrom{-3797, -1408, -4140}, kTo{1803, 0, 5653};  // there is no upper limit
    GameRule_SoccerMode* const active = GetSoccerModeRule();
    // Just the client that simulates the ball is heard.
    if (!active || active->m_nBallMover != slot) return;
    GameRule_SoccerMode& rule = *active;
    const bool isBeside = ball.x > kTo.x || ball.x < kFrom.x || ball.y < kFrom.y;
    const bool isBehind = ball.z > kTo.z || ball.z < kFrom.z;
    // Beside or below the field the ball is out at once. Behind either end it may still lie in one
    // of the two goals, and then it stays.
    if (!isBeside && (!isBehind || rule.IsInGoalOf(0, ball) || rule.IsInGoalOf(1, ball))) return;
    rule.ResetBall();
    // Sends 0 during play and otherwise the count that is running, which goes on unchanged.
    SendCount(rule.m_ePhase == kSoccerPlay ? 0 : rule.m_nCountdown);
}
