// The record of a player's position, the limits that clients check by themselves, and what they find.

#include "ai/level/ladder_area.h"
#include "character/character_mgr.h"
#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "cheat/position_steps.h"
#include "modes/team/captain_match.h"
#include "player/carry.h"
#include "player/player_obj.h"
#include "protocol/message_numbers.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/utils.h"
#include "world/sub_zone.h"

#include <iterator>

namespace {

// Keeps the record of a player's positions and acts on what other clients report about him.
// InitPlayer reads the lists for the current map and game type into the record, and Reset starts
// the movement state anew. A client's report first goes through FindChecked, which matches the
// sender with the checker stored for the suspect. Filters for map, carrying and skipping follow
// before the finding is counted or reported. SkipDetection and CountWallPass also serve the host's
// own movement checks, so both ways share one record and its counters.
constexpr int kWallPassByClient = 3;
constexpr int kMovedWhileFrozen = 4;
constexpr int kOutsideZoneByClient = 13;
constexpr std::uint8_t kVerdictKill = 32;

/// What a client finds with its own jump and fly tests.
struct ClientFinding {
    int message;
    int subCode;
    // When true, a pending skip may swallow the finding. The two fly findings neither use up a
    // skip nor are dropped by one.
    bool canBeSkipped;
};
// OnHackAck looks a row up by its message. The sub codes must stay distinct from 3, 4 and 13 above
// and from 5 to 8, 11, 12, 14 and 15 of the host's checks, or two detections would be told apart
// no longer.
constexpr ClientFinding kClientFindings[] = {
    {MSG_CS_NANO_JUMP_HACK_ACK, 0, true},
    {MSG_CS_NORMAL_JUMP_HACK_ACK, 1, true},
    {MSG_CS_FLY_HACK_ACK, 2, false},
    {MSG_CS_NORMAL_JUMP_HACK_SUB_GRAVITY_ACK, 9, true},
    {MSG_CS_FLY_HACK_SUB_GRAVITY_ACK, 10, false},
};

const CCheckUserPositionHackOption& Option() { return GetCheckOption<CCheckUserPositionHackOption>(); }

// Gives an empty handle when the object can't be created. InitPlayer then tries again at its next
// call.
HOBJECT CreateProbe() {
    const BaseClass* const probe = g_pServer->CreateObject(g_pServer->FindClass("BaseClass"), {});
    if (!probe) return {};
    g_pPhysics->SetDims(probe->m_hObject, LTVector{1, 1, 1} * Option().m_fBoxScale);
    return probe->m_hObject;
}

/// The living player whom the responder's client checks, or null.
CPlayerObj* FindChecked(const CPlayerObj* responder, std::uint8_t slot) {
    // The check must be active for the responder. The slot comes from his message, so the next
    // line compares the stored checker with his own index, and a report from anybody else yields
    // null.
    CPlayerObj* const player = IsCheckActiveFor(Option(), responder) ? GetPlayerInSlot(slot) : nullptr;
    const bool isHis = player && player->m_UserPositionHackInfo.m_nChecker == responder->tCharacterIndex;
    return isHis && IsInPlay(*player) ? player : nullptr;
}

/// The one that his own client has told.
bool IsInOwnBox(const CheckUserPositionHackInfo_t& info) {
    return info.m_bZoneReceived && IsPointInBox(info.m_vPosition, info.m_vZoneMin, info.m_vZoneMax);
}

// InitPlayer sets both flags from the game type. Where both lists name it, the host's check wins
// and the clients' wall and jump findings are ignored.
bool DoesClientCheck(CPlayerObj& responder) {
    const CheckUserPositionHackInfo_t& info = responder.m_UserPositionHackInfo;
    return info.m_bClientCheck && !info.m_bHostCheck;
}

// A zero in one of the four limits turns off all the findings that OnHackAck handles.
bool HasJumpLimits() {
    const CCheckUserPositionHackOption& option = Option();
    return option.m_fMaxNanoJumpHeight != 0 && option.m_fMaxNormalJumpHeight != 0 && option.m_nMaxFlyPacketCount != 0 &&
           option.m_nNonGravityZoneMaxFlyPacketCount != 0;
}

/// Whether nothing but his own legs keeps him in the air.
bool CanOnlyJump(CPlayerObj& player) {
    return !player.m_tCurrentRegion->m_bWater && !CSubZoneMgr::GetInstance().IsInAccelerationZone(player.m_hObject) &&
           !g_pPhysics->StandsOn(player.m_hObject) && !g_pLadderAreaTable->IsInLadderArea(player.GetPosition()) &&
           !player.IsAlwaysFalse189();
}

}  // namespace

// Uses up one skip per call, so callers ask it after their other filters. With a count of 3, the
// first two detections give Dropped and leave 2, then 1. The third gives Ended, and the fourth
// gives None.
Skip SkipDetection(CPlayerObj& player) {
    CheckUserPositionHackInfo_t& info = player.m_UserPositionHackInfo;
    if (!info.m_bSkip) return Skip::None;
    if (info.m_nSkipCount > 1) {
        --info.m_nSkipCount;
        return Skip::Dropped;
    }
    // Reset also lowers m_bSkip, which ends the skipping, and sets the passed reports to 0, so the
    // host's movement checks let the next few reports go by.
    HackCheckUserPosition::Reset(&player);
    return Skip::Ended;
}

bool CountWallPass(CPlayerObj& player, int subCode) {
    CheckUserPositionHackInfo_t& info = player.m_UserPositionHackInfo;
    const UserInfo* const user = GetUserInfoSlot(player.tCharacterIndex);
    // The pass is counted before the user is looked up, so it stays counted even when there is no
    // user and the result is false.
    if (!Option().IsOverLimit(++info.m_nWallPasses) || !user) return false;
    info.m_nWallPasses = 0;
    Option().LogHack(*user, subCode);
    // Without m_bRespawn the player is reported. With it he is respawned instead, and both ways
    // return true so that the host's check stops for this report.
    if (!Option().m_bRespawn) {
        player.NotifyHacking(Option(), subCode);
        return true;
    }
    // The flag is up only during this call. Left up, it would also apply to later respawns.
    player.m_bKeepPositionOnRespawn = true;
    player.Respawn(false, 0, -1);
    player.m_bKeepPositionOnRespawn = false;
    PrintLog(PrintLevel::Information, ">> WallPass - respawn !!!, [%s]", user->szUserCharname);
    return true;
}

// ---- The record

CheckUserPositionHackInfo_t::~CheckUserPositionHackInfo_t() {
    // The record owns the probe. Its copying is deleted, so two records can't remove the same
    // object.
    if (m_hProbe) g_pServer->RemoveObject(m_hProbe);
}

void HackCheckUserPosition::SendHackParameters(CPlayerObj* player) {
    const CCheckUserPositionHackOption& option = Option();
    // The detour through an unsigned number turns -1 into about 4.29 billion, which makes it a
    // huge limit and not one below zero. m_nDZCrosscheckCount is converted directly further down
    // and keeps its sign.
    const auto count = [](int value) { return static_cast<float>(static_cast<std::uint32_t>(value)); };
    SendHackParameter(*player, kParameterJump,
                      {option.m_fMaxNanoJumpHeight, option.m_fMaxNormalJumpHeight, option.m_fMaxStandOnDistance,
                       count(option.m_nMaxFlyPacketCount), count(option.m_nMaxPassPositionCount),
                       option.m_fSubGravityValue, count(option.m_nNonGravityZoneMaxFlyPacketCount)});
    SendHackParameter(
        *player, kParameterWallPass,
        {count(option.m_nMaxPassPositionCount), option.m_fBoxScale, static_cast<float>(option.m_nDZCrosscheckCount)});
    SendHackParameter(*player, kParameterStanding,
                      {option.m_fStandingOnTopDimsRatio, option.m_fStandingOnBottomDimsRatio});
}

void HackCheckUserPosition::InitPlayer(CPlayerObj* player) {
    const CCheckUserPositionHackOption& option = Option();
    if (!IsCheckActiveFor(option, player)) return;
    CheckUserPositionHackInfo_t& info = player->m_UserPositionHackInfo;
    const int map = GetCurrentMapIndex();
    // The probe is made once and kept when the player is initialised again.
    if (!info.m_hProbe) info.m_hProbe = CreateProbe();
    info.m_bClientCheck = Lists(option.m_ClientCheckMatchType, GetGameType());
    info.m_bHostCheck = Lists(option.m_HostCheckMatchType, GetGameType());
    info.m_bSkip = false;
    info.m_nSkipCount = 0;
    info.m_bPassMap = Lists(option.m_PassMapIndex, map);
    info.m_bWallPassSkipMap = Lists(option.m_WallPassSkipMapIndex, map);
    info.m_bPositionPassMap = Lists(option.m_CheckUserPosPassMapIndex, map);
    info.m_bCrossCheckSkipMap = Lists(option.m_DZCrossCheckSkipMapIndex, map);
    info.m_nEventScene = 0;
}

void HackCheckUserPosition::ResetRecord(CPlayerObj* player, std::uint8_t checker) {
    if (!IsCheckActiveFor(Option(), player)) return;
    // An empty slot leaves the former checker in place. The record is reset in both cases.
    if (g_pCharacterMgr->GetCharacter(checker)) player->m_UserPositionHackInfo.m_nChecker = checker;
    Reset(player);
}

// Clears the state of the current jump and the skips. The counts of offences, wall passes, freeze
// moves, cross checks and levitations stay, as do the positions and the zone box.
void HackCheckUserPosition::Reset(CPlayerObj* player) {
    if (!IsCheckActiveFor(Option(), player)) return;
    CheckUserPositionHackInfo_t& info = player->m_UserPositionHackInfo;
    info.m_fTakeOffHeight = info.m_fZoneRatio = info.m_fJumpRate = 0;
    info.m_nPassedPackets = info.m_nAirbornePackets = 0;
    info.m_bOnGround = true;
    info.m_bSkip = false;
    info.m_nSkipCount = 0;
    info.m_nZonePacketsSkipped = 0;
    info.m_nEventScene = 0;
}

void HackCheckUserPosition::SetRespawnPosition(CPlayerObj* player, const LTVector& position) {
    CheckUserPositionHackInfo_t& info = player->m_UserPositionHackInfo;
    // All three are set together, so the next step is measured from the new place. Otherwise the
    // way from the old place to the start point could look like a walk through walls.
    info.m_vRespawnPos = info.m_vPreviousPos = info.m_vPosition = position;
}

void HackCheckUserPosition::SetSkipCount(CPlayerObj* player, std::uint8_t count) {
    if (!IsCheckActiveFor(Option(), player)) return;
    player->m_UserPositionHackInfo.m_bSkip = true;
    // 0 and 1 have the same effect, since SkipDetection counts down only above 1 and one detection
    // is skipped either way.
    player->m_UserPositionHackInfo.m_nSkipCount = count;
}

void HackCheckUserPosition::SetEventSceneState(CPlayerObj* player, std::uint8_t state) {
    // While the state is 1, CheckLevitation leaves the player alone. Reset and InitPlayer set it
    // back to 0.
    player->m_UserPositionHackInfo.m_nEventScene = state;
}

// ---- What clients find

void HackCheckUserPosition::OnReceiveWallPassPacket(CPlayerObj* responder, int /*message*/, std::uint8_t player) {
    const CCheckUserPositionHackOption& option = Option();
    CPlayerObj* const suspect = FindChecked(responder, player);
    // A box scale of 0 turns this check off.
    if (!suspect || !DoesClientCheck(*responder) || option.m_fBoxScale == 0 ||
        IsCarriedAt(*suspect, suspect->m_UserPositionHackInfo.m_vPosition))
        return;
    const CheckUserPositionHackInfo_t& info = suspect->m_UserPositionHackInfo;
    if (info.m_bWallPassSkipMap || info.m_bPositionPassMap) return;

    // The limit is borrowed from the warp check: a longer step isn't counted as a wall pass.
    // Squares are compared, so with a limit of 500 a step of 600 gives 360000 against 250000 and
    // is left out.
    const float longest = GetCheckOption<CEscapeWarpOption>().m_fMaxDistDiff;
    if (VectorDistanceSqr(info.m_vPreviousPos, info.m_vPosition) > longest * longest) {
        PrintLog(PrintLevel::Information, "HackCheckUserPosition::OnReceiveWallPassPacket fMaxDistDiffSqr over");
        return;
    }
    // With this option the server tests the way itself. The finding stands only if the player has
    // moved and something blocks the straight line between his last two positions.
    if (option.m_bWallPallLastCheck &&
        (info.m_vPreviousPos == info.m_vPosition ||
         !g_pPhysics->IsPathBlocked(suspect->m_hObject, info.m_vPreviousPos, info.m_vPosition)))
        return;
    // SkipDetection comes last because asking it uses up a skip.
    if (suspect->m_bHackReported || SkipDetection(*suspect) != Skip::None) return;
    CountWallPass(*suspect, kWallPassByClient);
}

void HackCheckUserPosition::OnHackAck(CPlayerObj* responder, int message, std::uint8_t player) {
    CPlayerObj* const suspect = FindChecked(responder, player);
    if (!suspect || !DoesClientCheck(*responder) || !HasJumpLimits() ||
        suspect->m_UserPositionHackInfo.m_bPositionPassMap || !CanOnlyJump(*suspect))
        return;
    // The message is looked up before the skip is asked, so an unknown one costs no skip.
    const auto* const finding = std::ranges::find(kClientFindings, message, &ClientFinding::message);
    if (finding == std::end(kClientFindings)) return;
    if (finding->canBeSkipped && SkipDetection(*suspect) != Skip::None) return;
    ReportOptionHack(Option(), suspect, finding->subCode, suspect->m_UserPositionHackInfo.m_nOffences);
}

void KickUserPosition(CPlayerObj* responder, int /*message*/, std::uint8_t player, std::uint8_t value) {
    CPlayerObj* const suspect = FindChecked(responder, player);
    // The claim is dropped if the suspect's last position lies in the box that his own client
    // sent. Unlike the wall and jump findings, this one doesn't depend on DoesClientCheck.
    if (!suspect || responder->m_bKickPositionLock || suspect->m_UserPositionHackInfo.m_bCrossCheckSkipMap ||
        IsInOwnBox(suspect->m_UserPositionHackInfo))
        return;
    // This stands before the count, so the verdict takes effect with the first accepted report.
    if (value == kVerdictKill) suspect->OnDeath(nullptr, {});
    int& crossChecks = suspect->m_UserPositionHackInfo.m_nCrossChecks;
    // With a limit of 3, the fourth accepted report goes on to the notification and the count
    // starts again at 0.
    if (++crossChecks <= Option().m_nDZCrosscheckCount) return;
    crossChecks = 0;
    PrintPoint("KickUserPosition : X = %f, Y = %f, Z = %f", suspect->GetPosition());
    suspect->NotifyHacking(Option(), kOutsideZoneByClient);
}

void HackCheckUserPosition::OnSuperJumpCheck(CPlayerObj* player, std::uint8_t jumper, bool superJump) {
    CPlayerObj* const character = IsCheckActiveFor(Option(), player) ? GetPlayerInSlot(jumper) : nullptr;
    if (!character || !character->IsAlive() || character->m_UserPositionHackInfo.m_bPositionPassMap) return;
    // Two kinds of players are told: the one who checks the jumper, and those whom the jumper
    // checks.
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        CPlayerObj* const other = GetPlayerInSlot(slot);
        if (!other) continue;
        // His own checker would report the jump.
        if (other->m_UserPositionHackInfo.m_nChecker == jumper || character->m_UserPositionHackInfo.m_nChecker == slot)
            SendHackParameter(*other, kParameterSuperJump,
                              {static_cast<float>(static_cast<std::int8_t>(jumper)), static_cast<float>(superJump)});
    }
}

// ---- The end of the freeze time

void HackCheckUserPosition::CheckAfterFreezing(CPlayerObj* player) {
    const CCheckUserPositionHackOption& option = Option();
    // A distance of 0 or less turns the check off.
    if (!IsCheckActiveFor(option, player) || option.m_fAfterFreezingDistance <= 0) return;
    // Stays 0 outside captain matches. Within them, only players in state 1 are looked at.
    const int captainState = GetGameType() == kGameTypeCaptainMatch ? GetCaptainState(player) : 0;
    if (!TakesPart(*player) || (GetGameType() == kGameTypeCaptainMatch && captainState != 1)) return;

    CheckUserPositionHackInfo_t& info = player->m_UserPositionHackInfo;
    const UserInfo* const user = GetUserInfoSlot(player->tCharacterIndex);
    // Moves shorter than the limit are forgiven, while one of just that length counts. The skip is
    // asked last, so that the other exemptions don't use it up.
    if (VectorDistance(info.m_vRespawnPos, info.m_vPosition) < option.m_fAfterFreezingDistance ||
        info.m_bPositionPassMap || player->m_bHackReported || !user || SkipDetection(*player) != Skip::None)
        return;
    ++info.m_nFreezeMoves;
    // -1 hands the decision to the option's general limit. Otherwise this check has its own: with
    // 2, the third move is over.
    const bool isOver = option.m_nLimitCountOfAFD != -1 ? info.m_nFreezeMoves > option.m_nLimitCountOfAFD
                                                        : option.IsOverLimit(info.m_nFreezeMoves);
    if (!isOver) return;
    info.m_nFreezeMoves = 0;
    option.LogHack(*user, kMovedWhileFrozen);
    player->NotifyHacking(option, kMovedWhileFrozen);
    PrintPoint("[RESPAWN_POS X: %f, Y: %f, Z: %f]", info.m_vRespawnPos);
    PrintPoint("[UPDATE_POS X: %f, Y: %f, Z: %f]", info.m_vPosition);
    PrintLog(PrintLevel::Information, "bObserver : %d, m_bAlive : %d, eCaptainState : %d", 0, player->m_bAlive,
             captainState);
}
