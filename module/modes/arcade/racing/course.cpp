// What happens along the course: gates, tricks, flags, twisters and monsters.
#include "ai/level/flag_object.h"
#include "ai/server_object.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "modes/arcade/racing/rule.h"
#include "modes/arcade/racing/tricks.h"
#include "player/attack.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/object_messages.h"
#include "protocol/read_request.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/shell_state.h"
#include "world/twister.h"

namespace {

enum PointKind : int { kCheckpointPoints = 0, kTrickPoints = 1, kTotalPoints = 2, kComboPoints = 4 };

constexpr float kNearSqr = 100 * 100;  ///< cm: so far a client may be from what it reports

bool IsNear(HOBJECT object, const LTVector& place) {
    LTVector own;
    // False also when the server has no position for the object.
    return g_pServer->GetPosition(object, own) && VectorDistanceSqr(own, place) <= kNearSqr;
}

/// Points are counted in tenths.
int GetShownPoints(const CCharacter& racer) { return racer.m_tScore[kScoreAIKillScore] / 10; }

// For kComboPoints the change carries the number of kills, not points.
void TellPoints(const CCharacter& racer, int kind, int trick, int change) {
    const HCLIENT client = GetClientOf(&racer);
    // Whoever has no client is passed over; his points are counted all the same.
    if (!client) return;
    SendToClient(Pack(MSG_SC_RACINGMODE_GAMEPOINT_ADD,
                      GAMEPROTO_SC_RACINGMODE_GAMEPOINT_ADD{.m_nKind = static_cast<std::uint16_t>(kind),
                                                            .m_nTrick = static_cast<std::uint16_t>(trick),
                                                            .m_hPlayer = racer.m_hObject,
                                                            .m_nTotal = GetShownPoints(racer),
                                                            .m_nChange = change}),
                 client);
}

/// The name goes without its end.
void TellSkyBox(HOBJECT racer, const SkyBoxMessage& sky) {
    // The layout is the index in 32 bits, then one byte a letter; no length is sent.
    MessageWriter notice = Pack(MSG_SC_SKYBOXCHANGE_EVENT_NOTIFY);
    notice.WriteBits(static_cast<std::uint32_t>(sky.m_nIndex), 32);
    for (const char letter : std::string_view(sky.m_PostProcessor))
        notice.WriteBits(static_cast<unsigned char>(letter), 8);
    SendToPlayer(notice, racer);
}

void TellSpeed(CCharacter& racer, float speed) {
    MessageWriter notice = Pack(MSG_SC_RACING_SPEED);
    notice.WriteFloat(speed);
    SendToPlayer(notice, racer.m_hObject);
    // A player's speed is also kept in m_Talk; a racer of another class has only the message.
    if (auto* const player = dynamic_cast<CPlayerObj*>(&racer)) player->m_Talk.courseSpeed = speed;
}

/// The clients carry whoever is there. Racers are fast: his last movement report may be a bit old.
void StartTwister(CPlayerObj& racer, MessageReader message) {
    constexpr float kNear = 1000;  // cm
    const auto request = ReadRequest<GAMEPROTO_CS_TWISTER_COURSE_START_REQ>(message);
    if (!request) return;
    // Inside a ball around the middle that reaches to the corners, plus kNear. Corners 1000 apart
    // give 500 + 1000 = 1500 cm.
    const auto isThere = [&](const TwisterVolume& twister) {
        const LTVector middle = 0.5f * (twister.m_vFirstCorner + twister.m_vSecondCorner);
        return VectorDistance(racer.GetPosition(), middle) <= VectorDistance(twister.m_vFirstCorner, middle) + kNear;
    };
    for (const TwisterVolume* const twister : LevelList<TwisterVolume>::All())
        if (twister->GetIndex() == request->m_nCourse && isThere(*twister)) {
            twister->Carry(racer);
            // Goes to all clients, since each of them has to carry the racer; the values are those
            // of the request.
            SendToClient(Pack(MSG_SC_TWISTER_COURSE_START_ACK,
                              GAMEPROTO_SC_TWISTER_COURSE_START_ACK{.m_nValue = request->m_nValue,
                                                                    .m_nCourse = request->m_nCourse,
                                                                    .m_vPosition = request->m_vPosition}),
                         {});
        }
}

/// A player, or the computer player that his client drives, has run into a monster that goes off then.
void OnCollision(CPlayerObj& player, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_AI_COLLISION>(message);
    if (!request) return;
    auto* const monster = AsMonster(FindMonster(request->m_hObject));
    // Both flags have to be set, otherwise the monster is left as it is.
    if (!monster || !monster->m_bModeFlagA || !monster->m_bModeFlagB) return;
    // The slot is looked up from the sender's side, so one that is neither his nor driven by him
    // gives null and nothing happens.
    CCharacter* const victim =
        request->m_nPlayer == player.tCharacterIndex ? &player : player.FindDriven(request->m_nPlayer);
    // Both must be within 100 cm of the same reported place, so they are at most 200 cm apart.
    if (victim && IsNear(victim->m_hObject, request->m_vPosition) && IsNear(monster->m_hObject, request->m_vPosition))
        monster->SelfDestruct(victim);
}

void LogClientError(const CCharacter* character, MessageReader message) {
    constexpr int kModelError = 1;
    const auto error = ReadRequest<GAMEPROTO_CS_CLIENT_ERROR_NOTIFY>(message);
    // Other kinds of errors are dropped without a line in the log.
    if (!error || error->m_nType != kModelError) return;
    // Stays so when the sender has no character; the report is logged nevertheless.
    std::string who = "NonePlayer";
    if (character) {
        const UserInfo* const user = GetPresentUser(character->tCharacterIndex);
        who = (user && !user->bComputer ? "USN = " + std::to_string(user->nUserNumber) + ", CharaacterIndex = "
                                        : "NoneUserInfo, CharacterIndex = ") +
              std::to_string(character->tCharacterIndex);
    }
    PrintLog(PrintLevel::Error,
             "[Racing] Fail CreateModel() from Client, ErrorLocation = %d, %s, Parameter %d, %d, %d, %d, %d, %d",
             error->m_nLocation, who, error->m_nValues[0], error->m_nValues[1], error->m_nValues[2],
             error->m_nValues[3], error->m_bFlag, error->m_nLastValue);
}

}  // namespace

// --- Points

int CGameRuleAIRacing::AddGamePoints(CCharacter& racer, int points, int kind, int trick) {
    // The change is measured instead of taken from the argument, so it tells what was really
    // added. If 150 raise the score from 1000 to 1150, the client hears 115 in all and 15 more.
    const std::int32_t before = racer.m_tScore[kScoreAIKillScore];
    racer.AddTotalKillScoreFromGivenDamage(points, true, true);
    const int change = (racer.m_tScore[kScoreAIKillScore] - before) / 10;
    TellPoints(racer, kind, trick, change);
    return change;
}

// Kind kTotalPoints with a change of 0 tells the total alone.
void CGameRuleAIRacing::RacingHook77(HOBJECT player) {
    if (const CCharacter* const character = FindCharacterById(player)) TellPoints(*character, kTotalPoints, 0, 0);
}

// --- What the level tells

void CGameRuleAIRacing::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    // The base class gets its own copy of the reader, so the number can still be read below.
    CGameRule_AIMode::OnRoundMgrMessage(sender, message);
    switch (message.ReadBits(32)) {
        case kObjectMessageCheckpointAdded: m_Checkpoints.push_back(sender); break;
        case kObjectMessageFinishLine: TouchFinishLine(sender); break;
        case kObjectMessageCheckpoint: {
            const auto gate = Unpack<CheckpointMessage>(message);
            OnCheckpoint(sender, gate.m_nBonus, gate.m_hVolume);
            break;
        }
        case kObjectMessageSkyBox:
            // Only a character can be told; a sender of another kind is ignored.
            if (FindCharacterById(sender)) TellSkyBox(sender, Unpack<SkyBoxMessage>(message));
            break;
        case kObjectMessageCourseSpeed:
            if (CCharacter* const racer = FindCharacterById(sender))
                TellSpeed(*racer, Unpack<CourseSpeedMessage>(message).m_fSpeed);
            break;
        case kObjectMessageDeathReport: OnDeathReport(sender, Unpack<DeathReportMessage>(message)); break;
        default: break;
    }
}

void CGameRuleAIRacing::OnCheckpoint(HOBJECT sender, int bonus, HOBJECT volume) {
    // A sender who is no racer earns nothing, but the message below goes out all the same.
    if (Racer* const racer = FindRacer(sender)) {
        racer->m_hLastCheckpoint = volume;
        ++racer->m_nCheckpoints;
        AddGamePoints(*FindCharacterById(sender), bonus, kCheckpointPoints, 0);
    }
    g_pServer->SendToObject(Pack(kObjectMessageCheckpoint), volume, g_pSShell->m_hAIEventObject);
}

/// Monsters that are killed soon after each other.
void CGameRuleAIRacing::OnDeathReport(HOBJECT sender, const DeathReportMessage& death) {
    constexpr float kComboTime = 3;  // seconds
    const auto* const monster = AsMonster(FindMonster(sender));
    // Counts only for a monster with m_bModeFlagB that a racer has killed; in other cases this
    // stays null.
    Racer* const killer = monster && monster->m_bModeFlagB ? FindRacer(death.m_hKiller) : nullptr;
    if (!killer) return;
    // Each kill starts the three seconds anew.
    killer->m_fComboTime = kComboTime;
    // Raised before it is sent: the first kill of a row tells 1, the second 2. No points are added
    // here.
    TellPoints(*FindCharacterById(death.m_hKiller), kComboPoints, 0, ++killer->m_nCombo);
}

// --- What clients say

void CGameRuleAIRacing::OnClientMessage(HCLIENT client, MessageReader message) {
    // The number is read from a copy, because the base class below needs the message from its
    // start.
    MessageReader body = message;
    const std::uint32_t number = body.ReadBits(16);
    // Those of the races have numbers side by side; most that clients say is something else.
    if (number >= MSG_CS_TWISTER_COURSE_START_REQ && number <= MSG_CS_CLIENT_ERROR_NOTIFY)
        OnRaceMessage(client, number, body);
    // Race messages go to the base class too.
    CGameRule_AIMode::OnClientMessage(client, message);
}

void CGameRuleAIRacing::OnRaceMessage(HCLIENT client, std::uint32_t number, MessageReader body) {
    auto* const player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacterByClient(client));
    // These two come before the search for a racer, as they are also accepted from a client
    // without a living one.
    if (number == MSG_CS_RACINGMODE_LOADING_DELAY_ACK) return g_pServer->DropClient(client);
    if (number == MSG_CS_CLIENT_ERROR_NOTIFY) return LogClientError(player, body);
    // From here on the sender must be a living racer. Without a player FindRacer isn't called.
    Racer* const racer = player && IsLiving(*player) ? FindRacer(player->m_hObject) : nullptr;
    if (!racer) return;
    switch (number) {
        case MSG_CS_TWISTER_COURSE_START_REQ: return StartTwister(*player, body);
        case MSG_CS_RACINGMODE_BALANCETRICK_PASS:
            return OnTrick<RacingBalanceTrick, GAMEPROTO_CS_RACINGMODE_BALANCETRICK_PASS>(*player, body);
        case MSG_CS_RACINGMODE_SCHANZE_PASS:
            return OnTrick<RacingSchanze, GAMEPROTO_CS_RACINGMODE_SCHANZE_PASS>(*player, body);
        case MSG_CS_RACINGMODE_TRICKGAUGE_BOOSTING_START: return racer->m_Gauge.OnBoostStart(body);
        case MSG_CS_RACINGMODE_TRICKGAUGE_BOOSTING_END: return racer->m_Gauge.OnBoostEnd();
        case MSG_CS_AI_FLAGOBJ_PASS: return OnFlag(*player, body);
        case MSG_CS_AI_COLLISION: return OnCollision(*player, body);
    }
}

/// Who can't have done it dies. Whom a death has thrown back comes past it again, which pays nothing.
template <class Trick, class Report>
void CGameRuleAIRacing::OnTrick(CCharacter& racer, MessageReader message) {
    constexpr int kDeadly = 999999;
    constexpr bool kIsBalance = std::is_same_v<Trick, RacingBalanceTrick>;
    const auto report = ReadRequest<Report>(message);
    auto* const trick = report ? FindObject<Trick>(report->m_hTrick) : nullptr;
    // The object and its index must agree, or the report is dropped without a penalty.
    if (!trick || trick->GetIndex() != report->m_nIndex) return;
    // Whoever still stands in m_Riders can't begin the trick again; such a report is deadly too.
    if (trick->m_Riders.Has(racer.m_hObject) || !trick->CanBeDoneBy(racer.m_hObject))
        return racer.OnDeath(nullptr, {.m_nDamage = kDeadly});
    // m_Riders blocks a second report, m_Passers only a second payment, so whoever is no longer a
    // rider can ride again unpaid.
    trick->m_Riders.Add(racer.m_hObject);
    if (auto* const player = dynamic_cast<CPlayerObj*>(&racer)) trick->Ride(*player);
    if (trick->m_Passers.Has(racer.m_hObject)) return;
    // Entered before the check of the height: a low pass that pays nothing still uses up the
    // racer's one payment.
    trick->m_Passers.Add(racer.m_hObject);
    // Compiled only for the balance trick, so RacingSchanze needs no PaysHighOnly.
    if constexpr (kIsBalance)
        if (trick->PaysHighOnly() && !report->m_bHigh) return;
    // The bool adds 1, so a high pass gets the number after the plain one, such as kSkiJump + 1.
    const int kind = (kIsBalance ? kBalanceTrick : kSkiJump) + report->m_bHigh;
    RacingHook73(racer.m_hObject, report->m_bHigh ? 100 : 80, kind);
    // In tenths: 300 stand for 30 shown points and 150 for 15.
    AddGamePoints(racer, report->m_bHigh ? 300 : 150, kTrickPoints, kind);
}

void CGameRuleAIRacing::OnFlag(CCharacter& racer, MessageReader message) {
    const auto report = ReadRequest<GAMEPROTO_CS_AI_FLAGOBJ_PASS>(message);
    auto* const flag = report ? FindObject<AIFlagObject>(report->m_hObject) : nullptr;
    // The reported place must be inside the flag and the racer near it, so a report from elsewhere
    // does nothing. Without a report the flag is null, which guards the other two tests.
    if (!flag || !IsNear(racer.m_hObject, report->m_vPosition) || !flag->IsInside(report->m_vPosition)) return;
    if (flag->m_Passers.Has(racer.m_hObject)) return;
    // Entered before the payment; each flag pays a racer once.
    flag->m_Passers.Add(racer.m_hObject);
    RacingHook73(racer.m_hObject, 100, kFlagPassed);
    AddGamePoints(racer, 150, kTrickPoints, kFlagPassed);
}
