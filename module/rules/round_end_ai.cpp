/*
 * Decides when a round against monsters is over and leads the players from level to level.
 * CheckRoundEnd looks at bonus missions, requests left by OnObjectMessage, the goal, broken drops
 * and the clock. A finished level goes through EndLevel to AdvanceLevel, which begins the next one
 * and returns false, or finds none, pays the players and returns true. True from CheckRoundEnd
 * therefore ends the whole round, not just a level. Level, goal and round time are kept in the
 * shared RoomInfo, which OnRoundStart stores for GetCurrentLevel.
 */
#include "rules/round_end_ai.h"

#include "ai/level/map_object_registry.h"
#include "ai/manager/object_manager.h"
#include "character/lookups.h"
#include "data/item_bute.h"
#include "data/weapon_bute.h"
#include "protocol/ai_rounds.h"
#include "protocol/match_notices.h"
#include "protocol/object_messages.h"
#include "protocol/player_health.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "rules/round_decision.h"
#include "rules/round_mgr.h"
#include "rules/rule_selector.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/shell_state.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

/// On these maps the rule leads from level to level.
bool IsLedByRule() { return IsOneOf(GetCurrentMapKind(), kMapKindRacing, kMapKindBossArena); }

/// The item weapons; of several of a kind the last one.
std::array<std::uint16_t, 2> FindFuncWeapons() {
    std::array<std::uint16_t, 2> found{kNoWeapon, kNoWeapon};
    for (int id = 0; id < GetWeaponButeCount(); ++id) {
        const WeaponBute* const weapon = GetWeaponBute(id);
        if (!weapon || weapon->TargetSlot != kTargetSlotBomb || weapon->WeaponClass != kWeaponClassPistol) continue;
        if (weapon->SubType == kCapsuleWeapon) found[0] = static_cast<std::uint16_t>(id);
        if (weapon->SubType == kOtherItemWeapon) found[1] = static_cast<std::uint16_t>(id);
    }
    return found;
}

/// The last level is cleared: everybody is paid, and has his lives of it again.
void PayLastLevel(int level) {
    const HostRow row = FindAILevel(std::max(level, 0));
    if (!row) return;
    GAMEPROTO_SC_SET_BASE_LIFFE lives;
    ForEachPlayer(IsInWorld, [&](CCharacter& player) {
        player.AddAIRoundEndPoint(ToAIPoints(row.Int("clear_reward")));
        // Set, not added: bonus lives left from earlier levels are replaced. The clients get the
        // sum of base and bonus lives.
        player.m_nSecondLife = ToLives(row.Int("life_bonus"));
        lives.m_nLives[player.tCharacterIndex] = static_cast<std::uint8_t>(player.m_nBaseLife + player.m_nSecondLife);
    });
    SendToClient(Pack(MSG_SC_SET_BASE_LIFFE, lives), {});
}

void ApplyWeaponScaling() {
    const HostRow map = FindAIMap();
    SetAIModeWeaponScaling(GetGameType(), map ? map.Int("stage_kind") : -1, true);
}

/// The boss has a time of his own; other levels add theirs to what is left.
void StartLevelClock(CRoundMgr& rounds, const RoomInfo& room) {
    if (room.nAILevel != kBossLevel) {
        // With 40 seconds left and 120 for the new level, the clock starts at 160.
        rounds.SetRoundTime(room.fRoundTime + rounds.m_fRoundTimeLeft);
        return;
    }
    rounds.SetRoundTime(room.fRoundTime);
    if (const HostRow section = FindAISection())
        rounds.m_nSectionLimit =
            static_cast<std::uint32_t>(std::max(TruncateToInt32(room.fRoundTime - section.Int("section_time")), 0));
}

}  // namespace

RoundEndEventAI::RoundEndEventAI() = default;
RoundEndEventAI::~RoundEndEventAI() = default;

RoundEndEventAI& RoundEndEventAI::GetInstance() {
    static RoundEndEventAI event;
    return event;
}

void RoundEndEventAI::OnRoundStart() {
    IRoundEndEvent::OnRoundStart();
    m_pRoom = GetRoomInfo();
    m_pRoom->anFuncWeapon = FindFuncWeapons();
    for (int slot = 0; slot < std::min(m_pRoom->nMaxUser, kMaxPlayers); ++slot)
        if (UserInfo* const user = GetUserInfoSlot(slot)) user->anWeapon.back() = m_pRoom->anFuncWeapon[0];
    // Requests that came in after the last round must not end a level of this one.
    m_bLevelEndRequested = m_bNoLevelLeft = false;
}

bool RoundEndEventAI::CheckRoundEnd() {
    if (!m_pOwner || IsOneOf(GetGameType(), kGameTypeAI2, kGameTypeAI3)) return false;
    if (g_pAIMapObjectRegistry) g_pAIMapObjectRegistry->UpdateBombBreakables();
    if (CheckBonusTargetCleared()) {
        EndBonusMission(kMissionWon, GetCurrentLevel(), false);
        GetBonusLevel()->m_bPeriodic = false;
    } else {
        UpdateBonusMission();
        m_pOwner->UpdateBonusRoundBombing();
        m_pOwner->UpdateBonusStopPoints();
    }
    // OnObjectMessage cannot end the round itself; it leaves this flag, and the end is reported
    // here.
    if (m_bNoLevelLeft) return true;
    // The request is taken back as it is read, so it ends one level only. Several requests between
    // two checks count as one.
    if (std::exchange(m_bLevelEndRequested, false)) return EndLevel();

    const RoomInfo& room = *GetRoomInfo();
    const bool isGoalReached = room.nGoal > 0 && m_pOwner->m_TeamTable.GetRoundDeaths(kPlayerTeam) >= room.nGoal;
    // EndLevel returns false when another level has begun. The clock check below then already sees
    // the new level's time.
    if ((isGoalReached || IsEndedByDrops()) && EndLevel()) return true;
    if (m_pOwner->m_fRoundTimeLeft <= 0 && m_pOwner->m_fRoundTimeLimit != -1) {
        m_Result.m_nRoundWinner = kMonsterTeam;
        m_pOwner->RecordAIResult();
        return true;
    }
    if (room.bFixedStarts) m_Result.m_nRoundWinner = kNoTeam;
    return false;
}

/// Broken drop objects end a level, unless its bonus mission begins with them.
bool RoundEndEventAI::IsEndedByDrops() const {
    const BonusLevel* const bonus = GetBonusLevel();
    // For a bonus mission of timer mode 1 the flag is not even read, so it stays set. Otherwise
    // reading clears it, and one broken drop ends one level.
    return !(bonus && bonus->m_nTimerMode == 1) && std::exchange(m_pOwner->m_bDropBroken, false);
}

std::uint32_t RoundEndEventAI::OnObjectMessage(HOBJECT sender, MessageReader message) {
    message.Rewind();
    if (message.ReadBits(32) != kObjectMessageAILevel) return 1;
    if (IsCharacterObject(sender))
        m_bNoLevelLeft |= EndLevel(Unpack<AILevelMessage>(message).m_nLevel);
    else
        m_bLevelEndRequested = true;
    return 1;
}

int RoundEndEventAI::GetCurrentLevel() const { return m_pRoom ? m_pRoom->nAILevel : 0; }

void RoundEndEventAI::NotifyLevelObjects(int level) {
    if (!m_pOwner || !g_pSShell || level <= 0) return;
    const MessageWriter message = Pack(AILevelMessage{.m_nLevel = level});
    for (const HOBJECT object : {g_pSShell->m_hAIEventObject, g_pSShell->m_hDropBoxHandler})
        g_pServer->SendToObject(message, m_pOwner->m_hObject, object);
}

// On maps led by the rule this always returns false, so neither the goal nor a message changes the
// level there.
bool RoundEndEventAI::EndLevel(int level) { return m_pOwner && !IsLedByRule() && AdvanceLevel(level); }

bool RoundEndEventAI::AdvanceLevel(int level) {
    if (!m_pOwner) return false;
    RoomInfo& room = *GetRoomInfo();
    // Must come before the level number changes, because the objects are told which level has
    // ended.
    NotifyLevelObjects(room.nAILevel);
    EndMissionWithLevel();
    m_pOwner->m_EPMgr.CalcEventEP(-1, kEPAILevelClear);
    GetGPAward(-1, kGPAILevelClear);
    m_pOwner->m_fRoundPlayTime2 = 0;
    if (!HasAILevels()) return true;

    const bool isJump = level > 0;
    // From level 3 a jump to 7 gives 7; with level 0 it goes on to 4.
    room.nAILevel = isJump ? level : room.nAILevel + 1;
    StampSectionTimers(room.nAILevel);
    m_pOwner->ResetBonusTimers();
    StartBonusMission();
    if (isJump && g_pAIMapObjectRegistry) g_pAIMapObjectRegistry->DetonateBombBreakables(true, false);
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->m_bDropEffectSwitch = false;
    SendToClient(Pack(MSG_SC_SCREEN_OVERLAY, GAMEPROTO_SC_SCREEN_OVERLAY{}), {});

    if (const HostRow row = FindAILevel(room.nAILevel)) {
        BeginLevel(row);
        return false;
    }
    // The number already points past the last level, so one less is the level that was cleared.
    PayLastLevel(room.nAILevel - 1);
    SendScoreBoardToAll();
    m_Result.m_nRoundWinner = kPlayerTeam;
    m_pOwner->RecordAIResult();
    m_pOwner->m_EPMgr.CalcEventEP(-1, kEPLevelWin);
    return true;
}

void RoundEndEventAI::StartBonusMission() {
    const int level = GetRoomInfo()->nAILevel;
    m_pOwner->m_pBonusLevel = nullptr;
    BonusLevel* const bonus = m_pOwner->FindPendingBonusLevel(level);
    if (!bonus) return;
    PrepareBonusRecord(*bonus, level);
    m_fLastTime = g_pServer->GameTime();
    SendBonusStageStart(*bonus);
    EndBonusMission(kMissionStarted, level - 1, false);
}

void RoundEndEventAI::BeginLevel(HostRow row) {
    RoomInfo& room = *GetRoomInfo();
    // The count is not reset between levels, so the quota is added to what is already there: 30
    // and a quota of 50 make a goal of 80.
    room.nGoal = CappedSum(m_pOwner->m_TeamTable.GetRoundDeaths(kPlayerTeam), row.Int("kill_quota"));
    room.fRoundTime = row.Real("time_limit");
    room.fAIAttackBonus = row.Real("attack_bonus");
    room.fReviveWait = row.Real("revive_wait");
    m_pOwner->m_bDropGoal = row.Bool("ai_value_h");
    // A drop broken in the level before must not end this one.
    m_pOwner->m_bDropBroken = false;
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->ResetSpawnCounters();
    if (g_pAIMapObjectRegistry) g_pAIMapObjectRegistry->DetonateBombBreakables(true, true);
    // Reads the round time set from the row above, and must come before SendRoundTime so that the
    // new clock is sent.
    StartLevelClock(*m_pOwner, room);
    if (IsOneOf(room.nAILevel, kLevelBeforeBoss, kBossLevel)) ApplyWeaponScaling();
    m_pOwner->SendRoundTime();
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->SetRound(room.nAILevel);
    StartLevel();
    TellRoundReached(room.nAILevel);
}
