// What a player's time does to him: states that end, rewards that are due, the kick that was announced.

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/skills/skill.h"
#include "ai/states/controller.h"
#include "cheat/checks.h"
#include "data/weapon_ids.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/weapon.h"
#include "rules/practice.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "shell/shell_state.h"

#include <algorithm>
#include <string>

namespace {

// Seconds, unless they say otherwise.
constexpr float kUpdateInterval = 2;
// Also the base for telling a normal short update from a long wait in CPlayerObj::Update.
constexpr float kBusyUpdateInterval = 0.1f;
constexpr float kMotionChangeLength = 5;
// A super mode time above this, or below zero, isn't counted down: UpdateProtection ends the state
// at once.
constexpr float kLongestProtection = 30;
constexpr float kPlayTimeReward = 280;
constexpr float kPlayTimeRewardAI = 600;
constexpr float kAwardInterval = 60;
constexpr float kAwardIntervalLight = 20;  // light team match
constexpr float kGrabReleaseDelay = 1;
constexpr std::uint32_t kSkillWeaponTolerance = 3000;  // ms
constexpr std::uint32_t kAIRequestDelay = 1500;        // ms: the client must know the monster by then

// Longer user ids are left out of the log line, which then has only the player index.
constexpr std::size_t kMaxLoggedUserId = 12;

// The time runs only while m_bMotionChanged is set and starts again from zero once an update finds
// it cleared. Neither is reset here after the five seconds, so while both stay as they are, each
// later update makes the request again.
void UpdateMotionChange(CPlayerObj& player, float seconds) {
    if (!player.m_bMotionChanged) {
        player.m_fMotionTime = 0;
        return;
    }
    player.m_fMotionTime += seconds;
    if (player.m_fMotionTime < kMotionChangeLength) return;
    GAMEPROTO_CS_MOTION_CHANGE_NOTIFY request;  // as if his client had asked
    request.m_nMotion = 2;
    request.m_nMotionValue = static_cast<std::int16_t>(player.m_nVVIPWeaponValue);
    player.OnMotionChangeNotify(request);
}

// The length comes from the player's m_fVVIPBuffRate, not from a constant. The flag is cleared
// after the message, so SendNanoTransformVvipSkillActive still runs with it set.
void UpdateTransformSkill(CPlayerObj& player, float seconds) {
    if (!player.m_bTransformSkill) return;
    player.m_fTransformSkillTime += seconds;
    if (player.m_fTransformSkillTime < player.m_fVVIPBuffRate) return;
    player.m_fTransformSkillTime = 0;
    player.SendNanoTransformVvipSkillActive(true);
    player.m_bTransformSkill = false;
}

// If the server has no ping for the client, the last known value stays.
void UpdatePing(CPlayerObj& player) {
    if (!player.m_bJoined || !player.m_hClient || player.m_bPingEnabled) return;
    if (const auto ping = g_pServer->ClientPing(player.m_hClient))
        player.m_nPing = static_cast<std::uint32_t>(TruncateToInt32(*ping));
}

/// Times that are looked at often while they run.
bool HasRunningTime(const CPlayerObj& player) {
    return player.IsBeingKicked() || player.m_bSuperMode || player.m_bRappelSlide || player.m_bRoundKick ||
           player.m_bSprint || player.m_bGrabbed;
}

// Each update has to set the time of the next one. Waiting monster requests count as busy, so they
// are answered about 0.1 s after they fall due instead of up to 2 s.
void AskForUpdate(const CPlayerObj& player) {
    const bool isBusy = !player.m_PendingAIRequests.empty() || HasRunningTime(player);
    g_pServer->SetNextUpdate(player.m_hObject, isBusy ? kBusyUpdateInterval : kUpdateInterval);
}

// Super mode lasts while its time is zero or more, the other two states only while theirs is above
// zero. From 0.25 s in steps of 0.1, super mode survives 0.15 and 0.05 and ends at -0.05.
void UpdateProtection(CPlayerObj& player, float seconds) {
    if (player.m_bSuperMode) {
        const bool isTimed = player.m_fSuperModeTime >= 0 && player.m_fSuperModeTime <= kLongestProtection;
        if (isTimed) player.m_fSuperModeTime -= seconds;
        player.m_bSuperMode = isTimed && player.m_fSuperModeTime >= 0;
    }
    for (bool* const state : {&player.m_bRappelSlide, &player.m_bRoundKick}) {  // both use up the same time
        if (!*state) continue;
        player.m_fProtectedTime -= seconds;
        *state = player.m_fProtectedTime > 0;
    }
}

// --- Monsters that the client has asked for

void AnswerAIRequest(HOBJECT object, HCLIENT client) {
    // Monsters in play are looked up first, then the deferred ones. A request for one that is dead
    // or unknown gets no answer, and the caller has already taken it off the list.
    AIServerObjectManager& manager = *g_pAIServerObjectManager;
    AIServerObjectBase* monster = manager.GetAIObjectByHandle(object);
    const bool isInPlay = monster != nullptr;
    if (!monster) monster = manager.FindDeferredAIObjectByHandle(object);
    if (!monster || !monster->m_bAlive) return;

    bool isAnnounced = true;
    // Only a monster in play can be in this state. During an event hold its announcement is left
    // out, but it is still marked as spawned below.
    if (isInPlay && monster->m_eBehaviorState == kAIStateOneWayInChain) {
        auto* const runner = AsMonster(monster);
        if (runner && runner->m_bSendMakeRot) manager.SendBossToMakeRot(runner);
        isAnnounced = !g_pSShell->m_bEventHold;
    }
    if (isAnnounced) manager.SendAIAdd(monster, client, true);
    monster->SetSpawned(true);
}

// Relies on the requests standing in order of time: everything before the first young one is due.
// The unsigned difference survives the wrap of the millisecond counter: asked at 4294967000 and
// looked at when it shows 500, a request is 796 ms old and still waits.
void AnswerAIRequests(CPlayerObj& player) {
    std::vector<ReqAIData>& requests = player.m_PendingAIRequests;
    const std::uint32_t now = g_pServer->Milliseconds();
    const auto young = std::ranges::find_if(
        requests, [now](const ReqAIData& request) { return now - request.m_nTime < kAIRequestDelay; });
    // Copied before the erase, which would invalidate iterators into the list. Without a manager
    // the due requests are dropped unanswered.
    const std::vector<ReqAIData> due(requests.begin(), young);
    requests.erase(requests.begin(), young);
    if (!g_pAIServerObjectManager) return;
    for (const ReqAIData& request : due) AnswerAIRequest(request.m_hObject, player.m_hClient);
}

// --- Rewards for playing

void UpdateRewards(CPlayerObj& player, float seconds) {
    // Both clocks go back to zero when their reward is due, even if there is no user or round
    // manager to book it for. Time beyond the threshold isn't carried over: 281 s of play start
    // again at 0, not at 1.
    player.m_fPlayTime += seconds;
    player.m_fAwardTime += seconds;
    const UserInfo* const user = GetUserInfoSlot(player.tCharacterIndex);
    const bool hasBooks = user && g_pRoundMgr;
    if (player.m_fPlayTime >= (IsAIGameType(GetGameType()) ? kPlayTimeRewardAI : kPlayTimeReward)) {
        if (hasBooks) g_pRoundMgr->m_EPMgr.CalcEventEP(user->nUserNumber, kEPLevelPlay);
        player.m_fPlayTime = 0;
    }
    if (player.m_fAwardTime > (GetGameType() == kGameTypeLightTeamMatch ? kAwardIntervalLight : kAwardInterval)) {
        if (hasBooks)
            GetGPAward(user->nUserNumber, kGPLevelPlay,
                       g_pRoundMgr->m_TeamTable.GetTeamOfPlayer(player.tCharacterIndex));
        player.m_fAwardTime = 0;
    }
}

// --- Weapons that never run dry

bool IsEmpty(const CWeapon& weapon) { return !weapon.HasClipAmmoForShot() && !weapon.HasReserveAmmoForShot(); }

// A weapon without a record isn't a gun.
bool IsGun(const CWeapon& weapon) {
    return weapon.m_pRecord && IsOneOf(weapon.m_pRecord->TargetSlot, kTargetSlotPrimary, kTargetSlotSecondary);
}

// The caller must have made sure that there is a weapon in hand. The second condition looks at the
// ammunition afresh, so it does nothing if the first has already filled the weapon.
void RefillForPractice(CPlayerObj& player) {
    const RoomInfo& room = *GetRoomInfo();
    if (IsTraining() && IsGun(*player.m_pWeapon) && IsEmpty(*player.m_pWeapon) &&
        room.nMapKind != kMapKindGrenadeAndKnife)
        player.SendShotInfo();
    if (room.bStartWithAnyPlayer && IsEmpty(*player.m_pWeapon) && player.IsRefilledForPractice()) player.SendShotInfo();
}

bool IsGrabbing(const AIServerObject* monster) {
    return monster && monster->m_pCurrentSkill && monster->m_pCurrentSkill->m_nType == kSkillGrab;
}

/// In hand or, when he has taken another one since, in its slot.
bool HasGrabbedWeapon(const CPlayerObj& player) {
    const CWeapon* const lent = GetWeapon(player.m_SavedWeapon.m_nModeWeapon);
    return (player.m_pWeapon && player.m_pWeapon->m_nWeaponId == kCarriedWeapon) ||
           (lent && lent->m_nWeaponId == kCarriedWeapon);
}

// Zero or less means that no kick is pending. The client is dropped in the one update that takes
// the time from above zero to zero or below, so it happens once.
void UpdateKickTimer(CPlayerObj& player, float seconds) {
    if (player.m_fKickTimer <= 0) return;
    player.m_fKickTimer -= seconds;
    if (player.m_fKickTimer <= 0) g_pServer->DropClient(player.m_hClient);
}

}  // namespace

void CPlayerObj::Update() {
    const float seconds = g_pServer->FrameTime(m_hObject);
    // A long wait was before they began: since then there are updates all the time.
    const float frame = g_pServer->FrameTime();
    // Running times are charged one frame after a long wait and the whole elapsed time otherwise.
    // With frames of 0.03 s the border is 0.16 s: an update after 2 s counts 0.03, one after 0.12
    // s counts 0.12. Otherwise a state that began just before this update could lose up to two
    // seconds at once.
    const float runningTime = seconds > kBusyUpdateInterval + 2 * frame ? frame : seconds;
    CCharacter::Update();
    UpdateKickTimer(*this, runningTime);  // also before the match: a kick takes effect at any time
    // Until everybody is ready, nothing but the base update and the kick runs. The next update
    // must still be asked for on this way out.
    if (g_pRoundMgr && !g_pRoundMgr->m_bEverybodyReady) return AskForUpdate(*this);
    UpdatePlayerChecks(this, seconds);
    UpdateChargeShot(seconds);
    UpdateSprint(runningTime);
    UpdateMotionChange(*this, seconds);
    UpdateTransformSkill(*this, seconds);
    CheckSkillWeaponTime();
    UpdatePing(*this);
    // The usual updates count its pause, not those in between that a running time asks for.
    m_fScoreBoardTime += seconds;
    if (m_fScoreBoardTime >= kUpdateInterval) {
        m_fScoreBoardTime = 0;
        OnScoreInfoOnOff();
    }
    UpdateProtection(*this, runningTime);
    // After UpdateProtection, so states that have just ended no longer ask for short intervals. It
    // comes before AnswerAIRequests, so requests answered in this update still bring one more
    // quick one.
    AskForUpdate(*this);
    UpdateRewards(*this, seconds);
    if (IsAIGameType(GetGameType())) AnswerAIRequests(*this);
    if (m_bFuncItemApplied) m_fFuncItemTime += seconds;

    if (IsPractice()) {
        // RefillForPractice uses the weapon unchecked. Without one, OnUpdated and UpdateGrab are
        // skipped as well.
        if (!m_pWeapon) return;
        RefillForPractice(*this);
    }
    OnUpdated();
    if (IsAIGameType(GetGameType())) UpdateGrab();
}

bool CPlayerObj::IsRefilledForPractice() { return !IsCurrentWeaponSpecial(); }

void CPlayerObj::CheckSkillWeaponTime() {
    if (!m_bSkillWeapon) return;
    // The skill may overrun its duration by the tolerance: with 10000 ms the client is dropped
    // once more than 13000 have passed.
    if (g_pServer->Milliseconds() - m_nSkillWeaponStart <= m_nSkillWeaponDuration + kSkillWeaponTolerance) return;
    const UserInfo* const user = GetUserInfoSlot(tCharacterIndex);
    if (user && !user->szUserID.empty() && user->szUserID.size() <= kMaxLoggedUserId)
        PrintLog(PrintLevel::Information,
                 "[SkillHack] Checking Infinite JumaChangeWeapon SKill Hack, USN = %s, PlayerIndex = %d",
                 user->szUserID, tCharacterIndex);
    else
        PrintLog(PrintLevel::Information, "[SkillHack] Checking Infinite JumaChangeWeapon SKill Hack, PlayerIndex = %d",
                 tCharacterIndex);
    g_pServer->DropClient(m_hClient);
}

// The weapon goes back only when the special monster no longer performs the grab and more than a
// second has passed since the grab began, not since it ended. Until then m_bGrabbed stays set,
// which also keeps the updates frequent.
void CPlayerObj::UpdateGrab() {
    if (!m_bGrabbed || !HasGrabbedWeapon(*this)) return;
    if (g_pAIServerObjectManager && IsGrabbing(g_pAIServerObjectManager->FindSpecialAIObject())) return;
    if (g_pServer->GameTime() - m_fGrabStart <= kGrabReleaseDelay) return;
    SendChangeRealWeapon();
    ChangeToModeWeaponB();
    m_bGrabbed = false;
}

// Letting go leaves the start time alone; it matters only while m_bGrabbed is set.
void CPlayerObj::SetGrabbed(bool grabbed) {
    m_bGrabbed = grabbed;
    if (grabbed) m_fGrabStart = g_pServer->GameTime();
}
