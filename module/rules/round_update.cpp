// While a round runs: its clocks, and the players who come back into play.

#include "character/character.h"
#include "character/lookups.h"
#include "character/nano_steps.h"
#include "data/map_bute.h"
#include "equipment/weapon.h"
#include "modes/team/spy.h"
#include "player/player_obj.h"
#include "protocol/notices.h"
#include "rules/practice.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// While the time without death is counted down the clock stands still, so the whole second doesn't
// change and no notice goes out, however long this interval has passed.
constexpr float kTimeNoticeInterval = 2;  ///< seconds in which the clients hear the time once
constexpr float kWaveTimeNoticeInterval = 5;
constexpr float kLateJoinTime = 30;  ///< until then, who joins comes into play at once
constexpr float kLateSpawnDelay = 0.25f;
constexpr float kRespawnAllAfter = 3;  ///< seconds of the countdown to the time without death
constexpr float kNoDeathAfter = 10;
// A countdown below zero means that the end was already reported. CountReviveTime leaves such
// records alone, which keeps OnPlayerGameEnd from being called again at the next update.
constexpr float kReviveTimeOver = -1;

// Clocks.

void CountBuyTimeOfLives(CRoundMgr& rounds, float seconds) {
    if (GetGameType() == kGameTypeEscape) return;
    for (RespawnInfo& record : rounds.m_RespawnInfo)
        if (record.m_fBuyTimeLeft > 0) record.m_fBuyTimeLeft -= seconds;
}

/// The countdown to the time without death holds the clock.
void CountNoDeathTime(CRoundMgr& rounds, float seconds) {
    // The steps are measured from the start of the countdown, not from its end. With a length of
    // 12 and 8.5 left, 3.5 seconds have passed and the dead are brought back; with 1.9 left, 10.1
    // have passed and the time without death begins. RespawnAllOnce is called at each update after
    // the third second, not just at the first.
    rounds.m_fNoDeathCountdown -= seconds;
    const float passed = rounds.m_fNoDeathLength - rounds.m_fNoDeathCountdown;
    if (passed > kRespawnAllAfter) rounds.RespawnAllOnce();  // also when a long frame reaches both
    if (passed > kNoDeathAfter) rounds.BeginNoDeathTime();
}

// GetLevelWeaponTime cuts off fractions, so the end comes as soon as less than a full second is
// left: 0.9 counts as 0. Clearing the timer afterwards keeps the notice from being sent again.
void EndSpecialRound(CRoundMgr& rounds) {
    if (rounds.m_fSpecialRoundTimer == 0 || GetLevelWeaponTime(rounds) > 0) return;
    rounds.SendEndFALCustomTime();
    rounds.m_fSpecialRoundTimer = 0;
}

// A notice needs both a cleared m_bTimeLeftSent and a new, lower whole second. The last second
// only falls here: if it is 40 and the clock is set up to 90, nothing is sent until 39, unless
// m_iLastSentSecond is raised as well.
void SyncClients(CRoundMgr& rounds, float seconds) {
    rounds.m_fTimeSyncTimer += seconds;
    if (rounds.m_fTimeSyncTimer > (GetGameType() == kGameTypeWave ? kWaveTimeNoticeInterval : kTimeNoticeInterval)) {
        rounds.m_bTimeLeftSent = false;
        rounds.m_fTimeSyncTimer = 0;
    }
    const int secondsLeft = TruncateToInt32(rounds.m_fRoundTimeLeft);
    if (secondsLeft >= rounds.m_iLastSentSecond) return;
    rounds.m_iLastSentSecond = secondsLeft;
    EndSpecialRound(rounds);
    if (!rounds.m_bTimeLeftSent) rounds.SendRoundTime();
}

/// The engine's clock ends the round in any case, where nothing ever holds the time.
void CheckTimeLimit(CRoundMgr& rounds) {
    const int gameType = GetGameType();
    if (GetCurrentMapKind() == kMapKindNoDeathTime || gameType == kGameTypeTagging || IsAIGameType(gameType) ||
        rounds.m_bTeamChange || rounds.m_fRoundTimeLimit == -1)
        return;
    // The time left is summed up from frame times, while this compares with the engine's clock. A
    // round that started at 300 with a limit of 120 has no time left at 420, whatever the sum
    // says.
    if (g_pServer->GameTime() - rounds.m_fRoundStartTime >= rounds.m_fRoundTimeLimit) rounds.m_fRoundTimeLeft = 0;
}

// A round time of -1 means no limit. Once the time is used up nothing is subtracted any more, and
// the clients hear nothing further from here. The time is changed before SyncClients, which has to
// see the new second.
void UpdateRoundClock(CRoundMgr& rounds, float seconds) {
    if (GetRoomInfo()->fRoundTime == -1 || rounds.m_fRoundTimeLeft <= 0 || rounds.m_bTeamChange) return;
    if (GetCurrentMapKind() == kMapKindNoDeathTime && rounds.m_nNoDeathState == CRoundMgr::NoDeathState::Countdown)
        CountNoDeathTime(rounds, seconds);
    else
        rounds.m_fRoundTimeLeft -= seconds;
    SyncClients(rounds, seconds);
}

void UpdateNano3Mutants(const CRoundMgr& rounds) {
    if (GetGameType() != kGameTypeNano3) return;
    for (const RespawnInfo& record : rounds.m_RespawnInfo) {
        CCharacter* const character = record.GetCharacter();
        if (record.m_bInUse && character && character->m_bAlive && character->IsPlayingPerson() && character->m_bNano)
            character->UpdateNanoRegain();
    }
}

// Respawns.

bool LeavesWeaponsOnGround(const RoomInfo& room) {
    return HasTrait(room.nGameType, kLeavesWeapons) || IsLimitedWeaponsByKills(room);
}

/// Who was a mutant comes back as one.
void BecomeNanoAgain(CCharacter& character) {
    const int nanoId = character.m_nNanoCharacterId;
    // Only a boss in these game types returns in the form that he had. Other mutants fall back to
    // the base form of theirs, so what they had grown into is lost with the death.
    const bool keepsForm = IsZeda4GameType(GetGameType()) && IsBossNano(nanoId);
    character.BecomeNano(-1, keepsForm ? nanoId : GetNanoBaseForm(nanoId), kNoPlayer, true, 0);
}

/// Where the dead come back into rounds that have a best player, he is named for all of his lives in the round.
void RespawnWithDeeds(CCharacter& character, bool asNano) {
    // The four values are read before Respawn and written back after it, so whatever it does to
    // them doesn't last. A new value that has to outlive a death in these modes needs both steps.
    const bool keeps = HasTrait(GetGameType(), kHasMutantsWhoComeBack) || IsGhostMatchVariant12();
    const std::uint32_t kills = character.m_nLifeKills, damage = character.m_nLifeDamage;
    const std::uint32_t infections = character.m_nLifeNanoScore;
    const std::int32_t headshots = character.m_tMatchRecord.m_nHeadshots;  // their share of the kills is shown
    character.Respawn(asNano, 0, -1);
    if (!keeps) return;
    character.m_nLifeKills = kills;
    character.m_nLifeDamage = damage;
    character.m_nLifeNanoScore = infections;
    character.m_tMatchRecord.m_nHeadshots = headshots;
}

void RespawnPlayer(CRoundMgr& rounds, std::uint8_t slot, CCharacter& character) {
    const int gameType = GetGameType();
    RespawnInfo& record = rounds.m_RespawnInfo[slot];
    record.m_bDead = false;
    // Against monsters, whoever has no life left still comes back this time, but his record is set
    // to no respawn. A count that has fallen to -1 is put back to 0.
    if (IsAIGameType(gameType) && character.m_nBaseLife <= 0) {
        rounds.SetTimeToRespawn(slot, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
        character.m_nBaseLife = 0;
    }
    // Read before Respawn, which may change the flag. The answer is needed twice later: to make
    // him a mutant again once he stands in the world, and to leave a returning Nano3 mutant out of
    // BookRoundPlay.
    const bool wasNano = character.m_bNanoHealthSet;
    const bool returnsAsNano = wasNano && (gameType == kGameTypeNano3 || IsZeda4GameType(gameType));
    RespawnWithDeeds(character, returnsAsNano);
    ProtectUntilMutantsCome(rounds, character);
    StartBuyTime(rounds, slot);
    record.m_bInRound = true;
    if (returnsAsNano) BecomeNanoAgain(character);
    if (!(gameType == kGameTypeNano3 && wasNano)) BookRoundPlay(rounds, slot);
    PrintLogMsg(kLogRespawns, character.GetName());
}

void CountRespawnTime(CRoundMgr& rounds, std::uint8_t slot, float seconds) {
    RespawnInfo& record = rounds.m_RespawnInfo[slot];
    // ResumePlayer is asked only when the time is over, and if it takes care of him the usual
    // respawn is left out. Without a character m_bDead stays set, so the slot isn't taken for one
    // that has come back.
    if (!TickRespawnTime(record, seconds) || ResumePlayer(rounds, slot)) return;
    if (CCharacter* const character = record.GetCharacter()) RespawnPlayer(rounds, slot, *character);
}

void LimitLivesOf(const RespawnInfo& record) {
    if (CCharacter* const character = record.GetCharacter()) LimitLives(*character, GetMostLives(*character));
}

/// Without a life, and revived by nobody: his game is over, once.
void CountReviveTime(CRoundMgr& rounds, std::uint8_t slot, float seconds) {
    RespawnInfo& record = rounds.m_RespawnInfo[slot];
    // Runs only for those who wait and have no respawn time; the others are left to
    // CountRespawnTime. A countdown of exactly 0 isn't over yet: it passes this check and ends the
    // player's game at the next step.
    if (!record.WaitsForRespawn() || record.m_fTimeToRespawn != kNoRespawn || record.m_fReviveCountdown < 0) return;
    record.m_fReviveCountdown -= seconds;
    if (record.m_fReviveCountdown > 0) return;
    record.m_fReviveCountdown = kReviveTimeOver;
    rounds.OnPlayerGameEnd(slot);
}

void UpdateRespawnOf(CRoundMgr& rounds, std::uint8_t slot, float seconds) {
    // Comes first, because RespawnPlayer sets m_bInRound. Whoever has just come back by his own
    // time is then passed over by the check for SpawnPlayer below and isn't brought in a second
    // time.
    CountRespawnTime(rounds, slot, seconds);
    const RespawnInfo& record = rounds.m_RespawnInfo[slot];
    if (IsAIGameType(GetGameType())) {
        LimitLivesOf(record);
        CountReviveTime(rounds, slot, seconds);
    }
    const bool isResumed = rounds.m_bResumedRound && FindResumeRecord(slot);  // he has a time of his own
    if (RespawnsAtOnce(*GetRoomInfo()) && record.WaitsForRespawn() && !record.m_bInRound && !isResumed)
        SpawnPlayer(rounds, slot);
}

// Players who come in.

int CountReadyPlayers(const CRoundMgr& rounds) {
    int count = 0;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        const RespawnInfo& record = rounds.m_RespawnInfo[slot];
        // Computer players are left out, since OnPlayerEnteredWorld compares this number with
        // GetUserCount to see whether anybody is still loading.
        if (record.m_bInUse && record.m_bReady && record.GetCharacter() && !GetUserInfoSlot(slot)->bComputer) ++count;
    }
    return count;
}

bool NeedsNoOpponents(const RoomInfo& room) {
    return room.bReadyAtOnce || IsTransformationGameType(room.nGameType) || IsAIGameType(room.nGameType) ||
           IsTraining();
}

/// Whether a player who comes into a running round plays on in it.
bool JoinsRound(const CRoundMgr& rounds, std::uint8_t slot) {
    // Asked before all else: whoever goes on alive joins even in the game types that refuse
    // latecomers, and after the first 30 seconds.
    if (GoesOnAlive(slot)) return true;
    const RoomInfo& room = *GetRoomInfo();
    if (IsZeda4GameType(room.nGameType) && rounds.m_fNanoCountdown <= 1) return false;
    if (IsOneOf(room.nGameType, kGameTypeLightTeamMatch, kGameTypeKings)) return false;
    if (room.nGameType == kGameTypeTeamMatch && (room.bMayEndEarly || room.bOnlyReportsLatecomers)) return false;
    // The limit itself is outside: at 29.9 seconds of play he comes in, at 30 he doesn't. The play
    // time stands still while m_bRoundClockStopped is set, so such a pause doesn't shorten the
    // chance to join.
    return rounds.m_fRoundPlayTime < kLateJoinTime && !rounds.m_bResumedRound && !IsCurrentMapFlagSet() &&
           rounds.IsUserNotListed(slot);
}

/// Such a match has one round: its start gave him no time to respawn, and nothing else would bring him in.
bool IsKeptOutByLoading(const CRoundMgr& rounds, std::uint8_t slot) {
    const RespawnInfo& record = rounds.m_RespawnInfo[slot];
    const int gameType = GetGameType();
    return (IsAIGameType(gameType) || IsArcadeFreeForAll(gameType)) && !record.m_bInRound &&
           record.m_fTimeToRespawn == kNoRespawn;
}

}  // namespace

// m_fSpecialRoundTimer holds the whole length and isn't counted down; 0 stands for no such weapon.
// What has passed is taken from the level's clock of 600 seconds: with a length of 90 and 560 left
// on the clock, 40 have passed and 50 remain.
int GetLevelWeaponTime(const CRoundMgr& rounds) {
    if (rounds.m_fSpecialRoundTimer == 0) return 0;
    const float passed = kLevelWeaponClock - rounds.m_fRoundTimeLeft;
    return std::max(TruncateToInt32(rounds.m_fSpecialRoundTimer - passed), 0);
}

void RemoveOldWeapons() {
    for (CWeapon* const weapon : GetDroppedWeapons())
        if (weapon->m_bDropped && weapon->TickDropLifetime()) ReleaseWeaponWithLinked(weapon->m_nHandle);
}

bool TickRespawnTime(RespawnInfo& record, float seconds) {
    // The marker for no respawn must be tested before the subtraction, which would turn it into an
    // ordinary time and let the player come back.
    if (!record.WaitsForRespawn() || record.m_fTimeToRespawn == kNoRespawn) return false;
    record.m_fTimeToRespawn -= seconds;
    return record.m_fTimeToRespawn <= 0;
}

void LimitLives(CCharacter& character, int most) {
    if (character.m_nBaseLife <= most) return;
    PrintLogMsg(kLogTooManyLives, character.GetName(), character.m_nBaseLife);
    character.m_nBaseLife = most;
    PrintLogMsg(kLogLivesLimited, character.GetName(), character.m_nBaseLife);
}

int GetMostLives(const CCharacter& character) {
    const auto* const player = dynamic_cast<const CPlayerObj*>(&character);
    // Computer characters aren't a CPlayerObj, so the cast gives null and they have just the lives
    // of the level.
    return character.m_nMaxBaseLife + (player ? player->m_nExtraLifeItems : 0);
}

void UpdateRespawnCountdowns(CRoundMgr& rounds, float seconds) {
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        RespawnInfo& record = rounds.m_RespawnInfo[slot];
        if (!record.WaitsForRespawn()) continue;
        // Unlike TickRespawnTime this doesn't look for kNoRespawn, so a player with that marker is
        // counted down like the others. Modes in which somebody must stay dead can't use this
        // function.
        record.m_fTimeToRespawn -= seconds;
        if (record.m_fTimeToRespawn > 0) continue;
        if (ResumePlayer(rounds, slot)) continue;
        record.m_bDead = false;
        if (CCharacter* const character = record.GetCharacter()) character->Respawn(false, 0, -1);
        StartBuyTime(rounds, slot);
        record.m_bInRound = true;
    }
    RemoveOldWeapons();
}

bool CountFreezeTime(CRoundMgr& rounds, float seconds) {
    // Below zero means that the freeze time is over, and exactly 0 still belongs to it. From 0.01
    // a frame of 0.02 seconds leads to -0.01: that one call sends the message and returns true,
    // later ones return false until the time is set anew.
    if (rounds.m_fFreezeTimeLeft < 0) return false;
    rounds.m_fFreezeTimeLeft -= seconds;
    if (rounds.m_fFreezeTimeLeft >= 0) return false;
    SendToClient(Pack(MSG_SC_BUYSTOPTIMEEND), {});
    return true;
}

void CRoundMgr::UpdateRound() {
    const float seconds = g_pServer->FrameTime(m_hObject) * g_pServer->TimeFactor(m_hObject);
    CountBuyTimeOfLives(*this, seconds);
    UpdateNanoCountdown();
    // The rule of the spy match has rounds of its own, and counts there.
    if (!IsSpyMatch() && CountFreezeTime(*this, seconds) && HasTrait(GetGameType(), kChecksPlacesAtStart))
        RunPositionChecks();
    if (!m_bCountedRound && CanPlayCountedRound()) {
        StartRound();
        PrintLogMsg(kLogRoundStarts);
    }
    // A stopped clock holds both play times, but the total time below runs on. Late joining
    // depends on m_fRoundPlayTime, so the two must not be exchanged.
    if (!m_bRoundClockStopped) {
        m_fRoundPlayTime += seconds;
        m_fRoundPlayTime2 += seconds;
    }
    m_fRoundTotalTime += seconds;

    if (!GetMapBute(GetCurrentMapIndex())) return;
    if (!m_bRoundClockPaused) {
        UpdateRoundClock(*this, seconds);
        CheckTimeLimit(*this);
        UpdateNano3Mutants(*this);
    }
    // Outside the check for the pause: the rule handles respawns even while the round clock is
    // paused.
    RuleHook_UpdateRespawn(m_RespawnInfo, *this, seconds);
}

void CRoundMgr::UpdateRespawns() {
    // The end of the round is checked before anything else, so that nobody is brought back into a
    // round that is over. Respawn times then run on the plain frame time, without the factor that
    // UpdateRound applies.
    if (CheckRoundEnd()) return;
    const float seconds = g_pServer->FrameTime(m_hObject);
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) UpdateRespawnOf(*this, slot, seconds);
    if (LeavesWeaponsOnGround(*GetRoomInfo())) RemoveOldWeapons();
    if (GetGameType() == kGameTypeEscape) UpdateTopEscapeUser();
}

void CRoundMgr::OnPlayerEnteredWorld(std::uint8_t slot) {
    if (slot >= kMaxPlayers) return;
    m_RespawnInfo[slot].m_bReady = true;
    m_TeamTable.MarkAlive(slot);

    // m_bReady has to be set by now, or the player wouldn't count himself. While not everybody was
    // ready, this branch is taken even if a second team is missing, and the cases for latecomers
    // below aren't tried.
    if (CountReadyPlayers(*this) >= GetUserCount() && !m_bEverybodyReady) {
        if (NeedsNoOpponents(*GetRoomInfo()) || m_TeamTable.CountTeamsWithPlayers() >= 2) SetEverybodyReady(true);
    } else if (m_bRoundStarted && m_bCountedRound && JoinsRound(*this, slot)) {
        PrintLog(PrintLevel::Information, "Respawn Rightaway : %d\r\n", slot);
        // He isn't spawned here but gets a quarter of a second to wait, so he comes in through the
        // usual respawn countdown.
        SetTimeToRespawn(slot, kLateSpawnDelay, 0);
    } else if (m_bRoundStarted && !ResumeWait(*this, slot) && IsKeptOutByLoading(*this, slot)) {
        SetTimeToRespawn(slot, GetRoomInfo()->fRespawnTime, kRespawnTimeWithItems);
    }
    // Stays behind JoinsRound, which asks IsUserNotListed: its answer must not depend on this very
    // entry.
    RecordRespawnedUser(slot);
}
