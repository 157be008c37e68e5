// A client has loaded the level: its player learns what is going on, and who is there.

#include "character/join.h"

#include "ai/level/event_objects.h"
#include "ai/level/map_object_registry.h"
#include "character/accessory_effects.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "cheat/checks.h"
#include "cheat/game_option.h"
#include "data/map_bute.h"
#include "equipment/distribution_box.h"
#include "modes/team/spy.h"
#include "player/join_round.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "protocol/match_course.h"
#include "protocol/movement.h"
#include "protocol/player.h"
#include "protocol/player_health.h"
#include "protocol/player_requests.h"
#include "protocol/presence.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/utils.h"
#include "world/camera_point.h"
#include "world/effect_point.h"
#include "world/mounted_object.h"
#include "world/rappel_area.h"
#include "world/sub_zone.h"

#include <algorithm>

namespace {

template <class Message>
void Tell(const CPlayerObj& player, MessageNumber number, Message&& message) {
    g_pServer->SendToClient(Pack(number, message), player.m_hClient, Delivery::Guaranteed);
}

void SendDefaultCamera(const CPlayerObj& player) {
    if (!HasMutants(GetGameType()) && GetGameType() != kGameTypeSheep) return;
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    if (!map) return;
    // Both indices get the same position and rotation; the map has only one default camera.
    for (const int index : {0, 1})
        Tell(player, MSG_SC_NANOMODE_DEFAULT_CAMERA,
             GAMEPROTO_SC_DEFAULT_CAMERA{.m_vPosition = map->DefaultCameraPosition,
                                         .m_rRotation = map->DefaultCameraRotation,
                                         .m_nIndex = index});
}

// Tells one client about one character. The description goes first because everything after it
// refers to the character by his slot or his object.
void Introduce(CPlayerObj& player, CCharacter& other) {
    GAMEPROTO_SC_PLAYERIN description = DescribeForNewcomer(other);
    // Replaces whatever DescribeForNewcomer has put there: base lives and second life go out as
    // one number.
    description.m_nLives = static_cast<std::uint16_t>(other.m_nBaseLife + other.m_nSecondLife);
    description.m_bRage = other.m_bRageState;
    if (description.m_bComputerControlled) description.m_nMoreUserValues = {};
    // Characters that are not players have no charge and keep the default of the message.
    if (const auto* const otherPlayer = dynamic_cast<CPlayerObj*>(&other))
        description.m_bChargeShot = otherPlayer->m_bChargeReady;
    PrintLog(PrintLevel::Error, "PlayerIn CharacterIndex : %d, UserName : %s", other.tCharacterIndex,
             std::string_view(description.m_Name));
    SendDescription(player, description);

    other.SendTimeItemsTo(player.m_hClient);
    SendAnimations(player, other);
    // Sent for each carrier, but not in matches against monsters, even if a character there has
    // something in the bomb slot.
    if (other.GetWeaponSlotItem(kTargetSlotBomb) != kNoWeapon && !IsAIGameType(GetGameType()))
        TellOfBombCarrier(player.m_hClient, other.tCharacterIndex);
    player.SendEnergyStealCount(other.tCharacterIndex, &other);
}

void IntroduceAll(CPlayerObj& player) {
    // Skips empty slots, the player himself, and characters who have a slot but no object in the
    // world yet.
    for (CCharacter* const other : g_pCharacterMgr->GetSlots())
        if (other && other != &player && other->m_hObject) Introduce(player, *other);
}

/// Those who play already hear of a newcomer who is later than the mode expects.
void ReportLateJoin(CPlayerObj& player) {
    // In such rooms the report goes out for everybody, late or not, and none of the checks below
    // apply.
    if (GetRoomInfo()->bOnlyReportsLatecomers) return player.ReportJoinToServerApp();
    const UserInfo* const user = GetPresentUser(player.tCharacterIndex);
    if (!user || !IsAIGameType(GetGameType())) return;
    const bool isLate = player.IsAboveRoomLimit(user->nEntryLevel);
    if (isLate) {
        // The AI2 mode is left out here because it has a call of its own below, which is made for
        // those in time as well and is given isLate.
        if (GetGameType() != kGameTypeAI2) player.ReportJoinToServerApp();
        player.SendIntrusionCurrentRound();
        player.AnnounceIntrusion();
    }
    if (GetGameType() == kGameTypeAI2) player.OnIntrusion(isLate, *user);
}

/// A user who comes back into a match against monsters has his points again.
void RestoreScore(CPlayerObj& player) {
    const UserInfo* const user = GetPresentUser(player.tCharacterIndex);
    // Computer players and users without saved points neither get kills nor the message.
    if (!IsAIGameType(GetGameType()) || !user || user->bComputer || user->nSavedAIScore <= 0) return;
    constexpr double kShownShare = 0.1f;  // of the points; not quite a tenth
    // As a double, 0.1f is slightly more than 0.1. 50 saved points therefore give 499.99999, which
    // is cut to 499 and not 500.
    player.AddAIKillCount(TruncateToInt32(user->nSavedAIScore / kShownShare));
    Tell(player, MSG_SC_AIMOD_HAVE_SCORE_INFO, GAMEPROTO_SC_AIMOD_HAVE_SCORE_INFO{});
}

}  // namespace

// Puts the state of the connection back to its beginning. It must run after the sequence check of
// the request, which stores the request's own number; with 0 stored, a client that counts anew may
// go on with 1.
void StartConnection(CPlayerObj& player) {
    player.m_bJoined = true;
    player.m_nLastSequence = 0;
    player.m_nSequenceMisses = 0;
    player.m_bRoundKickArmed = false;
    player.m_bSkillWeapon = false;
    player.m_nSkillWeaponStart = 0;
    player.m_nSkillWeaponDuration = 0;
}

// Builds the description that both Introduce and OnPlayerInReq start from. They then set further
// fields in their copy, so what is changed here applies to either way of asking.
GAMEPROTO_SC_PLAYERIN DescribeForNewcomer(CCharacter& other) {
    GAMEPROTO_SC_PLAYERIN description;
    DescribePlayer(other, description);
    description.m_nCharacterWeapon = -1;
    // Before the character's own first update the level stays as DescribePlayer has left it.
    if (other.m_bFirstUpdateDone) description.m_nLevel = static_cast<std::uint8_t>(other.m_tMissionProgress.m_nRank);
    if (!IsSpyMatch()) return description;
    // A fresh message supplies the neutral values. In a spy match these four fields go back to
    // them, so that the newcomer learns nothing about the others from them.
    const GAMEPROTO_SC_PLAYERIN untold;
    description.m_nCharacterValue = untold.m_nCharacterValue;
    description.m_nCharacterWord = untold.m_nCharacterWord;
    description.m_bUserMark = untold.m_bUserMark;
    description.m_bTeamMismatch = untold.m_bTeamMismatch;
    return description;
}

void SendDescription(const CPlayerObj& player, GAMEPROTO_SC_PLAYERIN description) {
    Tell(player, MSG_SC_PLAYERIN, description);
}

void SendAnimations(const CPlayerObj& player, const CCharacter& other) {
    Tell(player, MSG_SC_ANIM, *other.m_msgUpperAnim);
    Tell(player, MSG_SC_ANIM, *other.m_msgLowerAnim);
}

// Sends the state of the level. The first part needs a round manager and a client; the points and
// map objects after it are sent in any case.
void DescribeLevel(CPlayerObj& player, bool isFirst) {
    const HCLIENT client = player.m_hClient;
    if (g_pRoundMgr && client) {
        const bool hasBoxes = GetGameType() == kGameTypeAI;
        const UserInfo* const user = GetUserInfoSlot(player.tCharacterIndex);
        const bool isLate = user && user->bJoinedLate;
        if (hasBoxes) SendDropBoxesTo(client, isLate);
        // The bonus is tied to the first request, so asking for the level again does not bring it
        // again.
        if (hasBoxes && isFirst) player.InitAIModeJoinBonus();
        CMountedObjectMgr::GetInstance().SendInitTo(client);
        g_pRoundMgr->NotifyRegisteredObjectsOfPlayer(player.m_hObject);
        CSubZoneMgr::GetInstance().SendChanges(client);
        if (hasBoxes) SendDropBoxesTo(client, isLate);
    }
    // These calls name no client, unlike the ones for destroyed bosses and drop boxes. A repeated
    // request therefore costs more than one client's traffic, which is why OnFirstUpdate limits
    // it.
    g_pCameraPointMgr->SendPointData();
    g_pEffectPointList->SendPointData();
    g_pBurrowEffectMap->SendPointData();
    g_pAIMapObjectRegistry->SendBossDestroyPositions(client);
    g_pAIMapObjectRegistry->SendHardBossDestroyPositions(client);
    g_pAIMapObjectRegistry->SendDropBoxDestroyZones(client);
    g_pAIMapObjectRegistry->SendWallEffectZones();
}

// Decides solely by the trait for telling of the bomb; OnFirstUpdate uses it to send the bomb's
// state to a newcomer.
bool CPlayerObj::IsPlainMatchType() const { return HasTrait(GetGameType(), kTellsOfBomb); }

// On easy, entry 16 is still in time and 17 is late; on normal and hard the step lies between 24
// and 25. With any other difficulty nobody is late.
bool CPlayerObj::IsAboveRoomLimit(int entry) const {
    switch (GetRoomInfo()->nDifficulty) {
        case kDifficultyEasy: return entry >= 17;
        case kDifficultyNormal:
        case kDifficultyHard: return entry >= 25;
        default: return false;
    }
}

// The result says whether pings are to be expected and ends up in m_bPingEnabled.
bool SendPingSet(CPlayerObj* player) {
    constexpr int kLongest = 32767;  // ms; clients take more for none
    // A setting of 40000 is sent as 32767. Negative ones are not raised: -1 goes out as 65535,
    // which clients take for none, and the result is false.
    const int interval = std::min(CGameOption::GetInstance().GetPingInterval(), kLongest);
    Tell(*player, MSG_SC_PINGSET, GAMEPROTO_SC_PINGSET{.m_nInterval = static_cast<std::uint16_t>(interval)});
    return interval > 0;
}

// Answers a client that has loaded the level, step by step: checks and ping, the characters, the
// round, then the level. A repeated request gets nearly the same again, but isFirst holds back
// whatever would give an advantage or announce him twice.
bool CPlayerObj::OnMsgFirstUpdate(HOBJECT, MessageReader message) {
    GAMEPROTO_CS_FIRSTUPDATE request;
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    PrintLogMsg(kLogFirstUpdate, tCharacterIndex);
    // Has to be read before StartConnection, which sets m_bJoined.
    const bool isFirst = !m_bJoined;  // nobody gains anything by asking again
    // The overload without arguments, not a call of itself.
    OnMsgFirstUpdate();
    StartConnection(*this);
    SendCheckParameters(this);
    m_bPingEnabled = SendPingSet(this);
    SendDefaultCamera(*this);
    IntroduceAll(*this);
    if (g_pRoundMgr) DescribeRound(*this);

    // Kept on a repeated request; otherwise asking again would wipe a boost state in the middle of
    // play.
    if (isFirst) m_Boost = {};
    DescribeLevel(*this, isFirst);
    m_tTimedModifier = {};
    m_nCompensationReloads = 0;
    SendAllSlidingWallNodes(m_hClient);
    if (IsAIGameType(GetGameType())) SendAIEventStateTo(m_hClient);
    SendAIModeStateToJoiner();
    if (isFirst) {
        // The report comes before the restored points, and the rule hook sees the player with both
        // done.
        ReportLateJoin(*this);
        RestoreScore(*this);
        RuleHook_OnPlayerIn(this);
    }
    CDistributionBoxMgr::Instance().SendAllBoxes(m_hClient);
    OnJoined();
    PrintLog(PrintLevel::Information, "PlayerObj::OnMessage() MSG_CS_FIRSTUPDATE END, from Character %d",
             tCharacterIndex);
    return true;
}

/// Whoever asks again gets all of it again, and everybody a part: once a second.
bool OnFirstUpdate(CPlayerObj& player, MessageReader message) {
    constexpr int kInterval = 1000;  // ms
    // The limiter is asked only for players who have already joined, so a first request is never
    // held back by it and does not use it up.
    if (player.m_bJoined && !player.m_Talk.firstUpdates.Take(g_pServer->Milliseconds(), kInterval, 0)) {
        GAMEPROTO_CS_FIRSTUPDATE repeat;
        if (!repeat.Read(message)) return false;
        // Even a request that is not answered is checked and counted like any other message.
        // Returning true then tells the caller that the message itself was in order.
        player.CheckMessageSequence(repeat.m_nSequence);
        // The same reset as in StartConnection, which is not reached on this path. Without it the
        // client's next numbers would be measured against the old count and miss.
        player.m_nLastSequence = 0;  // his client begins anew
        return true;
    }
    const bool isRight = player.OnMsgFirstUpdate(player.m_hObject, message);
    if (g_pRoundMgr) g_pRoundMgr->m_AccessoryEffects->NotifyMainFunction2(player.tCharacterIndex);
    if (player.IsPlainMatchType()) player.SendBombInfoToIntruder();
    return isRight;
}

// Answers a question about a single character. Lives, rage and charge are not filled in as in
// Introduce; they stay as DescribeForNewcomer leaves them.
bool CPlayerObj::OnPlayerInReq(MessageReader message) {
    GAMEPROTO_CS_PLAYERIN_REQ request;
    const bool isRead = request.Read(message);
    // A slot from a message that could not be read must not be looked up. The rest still runs, and
    // the failure is returned at the end.
    if (!isRead) request.m_nPlayer = kNoPlayer;
    CheckMessageSequence(request.m_nSequence);
    PrintLogMsg(kLogPlayerInRequest, request.m_nPlayer, request.m_nValue, request.m_nEcho);
    SendCheckParameters(this);
    CCharacter* const other = g_pCharacterMgr->GetCharacter(request.m_nPlayer);
    if (other && other != this) {
        GAMEPROTO_SC_PLAYERIN description = DescribeForNewcomer(*other);
        // Hands the client's own value back, by which it can match the answer to its request.
        description.m_nEcho = request.m_nEcho;
        // Withheld in every game type here, not only in a spy match.
        description.m_nCharacterValue = -1;
        SendDescription(*this, description);
        if (g_pRoundMgr) g_pRoundMgr->m_AccessoryEffects->NotifyMainFunction2(tCharacterIndex);
        SendAnimations(*this, *other);
    }
    if (GetRoomExtInfo()->bResumed) SendAttachedEffectsTo(request.m_nPlayer);
    return isRead;
}

void CPlayerObj::SendEnergyStealCount(std::uint8_t slot, CCharacter* character) {
    // The cast fails for monsters as well as for a null pointer; in both cases nothing is sent.
    if (const auto* const player = dynamic_cast<CPlayerObj*>(character))
        Tell(*this, MSG_SC_SET_ENERGY_STEAL_CNT,
             GAMEPROTO_SC_SET_ENERGY_STEAL_CNT{.m_nPlayer = slot, .m_nCount = player->m_nEnergySteals});
}

/// It is always the same slot, whoever asks. But nobody dresses another user, even before he comes in.
void CPlayerObj::OnSetCharacter(const GAMEPROTO_CS_SET_CHARATER& request) {
    constexpr int kSlot = 8;
    UserInfo& user = *GetUserInfoSlot(kSlot);
    // Three cases pass: the user of the slot asks himself, the slot is free, or a computer plays
    // there. bInUse is tested rather than presence, because a user who is still loading already
    // owns his slot.
    if (tCharacterIndex == kSlot || !user.bInUse || user.bComputer) user.tCharItemInfoIndex = request.m_nCharacterItem;
}
