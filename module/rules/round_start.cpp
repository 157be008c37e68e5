// A round starts: its books and its clock begin anew, the level is tidied up, and everybody who is ready comes into
// play.

#include "ai/level/event_objects.h"
#include "ai/manager/object_manager.h"
#include "character/achievements.h"
#include "character/ai_controller.h"
#include "character/character_mgr.h"
#include "data/map_bute.h"
#include "data/table_searches.h"
#include "data/weapon_bute.h"
#include "equipment/distribution_box.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "modes/arcade/soccer.h"
#include "modes/arcade/tagging.h"
#include "player/player_obj.h"
#include "protocol/object_messages.h"
#include "protocol/round.h"
#include "protocol/sender_notices.h"
#include "protocol/server_app.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "rules/resume.h"
#include "rules/round_end_event.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/start_point.h"

namespace {

constexpr float kBuyTimeOfLife = 30;
constexpr float kNanoWait = 23;  ///< seconds before the mutants are chosen
constexpr float kNanoExtraWait = 5;

bool IsGoalMatch(const RoomInfo& room) { return HasTrait(room.nGameType, kHasGoal) || IsLimitedWeaponsByKills(room); }

/// Seconds.
float GetUsualRoundTime(const RoomInfo& room) {
    // In matches won by time the goal is a number of minutes: a goal of 10 makes 600 seconds.
    const auto goalInMinutes = [&] { return static_cast<float>(room.nGoal) * 60; };
    // A match with a goal other than time still gets a clock, of 1200 seconds. This is settled
    // before the switch, so a goal mode never reaches its cases.
    if (IsGoalMatch(room)) return room.nWinType == kWinByTime ? goalInMinutes() : 1200;
    switch (room.nGameType) {
        case kGameTypeNano:
        case kGameTypeNano3:
        case kGameTypeNanoSpecial: return 180;
        case kGameTypeZeda4Expansion:
        case kGameTypeZeda4: return 150;
        case kGameTypeEscape:
        case kGameTypeTutorial:
        case kGameTypeWeaponTraining: return 600;
        case kGameTypeTagging: return 90;
        case kGameTypeWeaponMaster: return room.bStartWithAnyPlayer ? 600 : goalInMinutes();
        default: return room.fRoundTime;
    }
}

float GetRoundTime(const CRoundMgr& rounds, const RoomInfo& room) {
    float seconds = GetUsualRoundTime(room);
    if (room.bFixedRoundTime) GetModeRoundTime(seconds);
    // After the change of sides the time worked out by StartEscapeSecondPhase comes before
    // everything else, even before a fixed round time.
    return rounds.m_bTeamsChanged ? rounds.m_fRoundTimeOverride : seconds;
}

/// A round that was lost at some level is followed by one that begins with the first.
void ReturnToFirstLevel(CRoundMgr& rounds) {
    // SetupAIModeRoom stands last because it is more than a test: it must run only in this mode
    // and only after the first round. If it fails, everybody's lives and level stay as they are.
    if (GetGameType() != kGameTypeAI || rounds.m_iCurrentRoundNum == 0 || !rounds.SetupAIModeRoom()) return;
    rounds.m_bDropBroken = false;
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        if (!character) continue;
        character->m_nMaxBaseLife = GetRoomInfo()->nBaseLife;
        // The new maximum is written first, so it is already in place when GetMostLives looks at
        // the character.
        character->m_nBaseLife = GetMostLives(*character);
        character->m_nSecondLife = 0;
        character->m_tScore[kScoreAIStartRound] = GetRoomInfo()->nAILevel;
    }
}

void StartMonsters(CRoundMgr& rounds, const RoomInfo& room) {
    ReturnToFirstLevel(rounds);
    // From the second round on, the events of the round before are forgotten before StartAIEvents
    // below starts them anew.
    if (rounds.m_iCurrentRoundNum > 0) ForgetEvents(rounds);
    rounds.ClearAIStats();
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->StartRound(room.nStage);
    StartAIEvents();
    StartDropBoxes();
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->ResetSpawnCounters();
    rounds.LoadBonusLevels();
    StartCameraEvents();
}

void StartMode(CRoundMgr& rounds, const RoomInfo& room) {
    if (IsZeda4GameType(room.nGameType)) StartCameraEvents();
    if (IsAIGameType(room.nGameType)) StartMonsters(rounds, room);
    if (room.nGameType == kGameTypeTagging) {
        OnTaggingRoundStart();
        rounds.SendCurrentRound({});
    }
}

void StartClocks(CRoundMgr& rounds, const RoomInfo& room) {
    // The time comes from GetRoundTime and isn't sent here; AnnounceRound tells the clients later.
    rounds.StartRoundTimer(GetRoundTime(rounds, room));
    rounds.m_fFreezeTimeLeft = room.fBuyTime;
}

bool HasMapExtraTime() { return GetCurrentMapRow().Bool("extra_time"); }

void StartNanoCountdown(CRoundMgr& rounds, int gameType) {
    if (!IsTransformationGameType(gameType)) return;
    rounds.m_fNanoCountdown = kNanoWait;
    if (!IsZeda4GameType(gameType)) return;
    // The extra time is for the first round only, and only on maps whose row asks for it: 23 + 5 =
    // 28 seconds. The flag goes to the clients with AnnounceRound.
    rounds.m_bNanoExtraTime = rounds.m_iCurrentRoundNum == 0 && HasMapExtraTime();
    if (rounds.m_bNanoExtraTime) rounds.m_fNanoCountdown += kNanoExtraWait;
}

void OpenBooks(CRoundMgr& rounds) {
    // Comes first, so that whatever is booked for the round, such as the points in BookRoundPlay,
    // goes to the new team.
    rounds.m_TeamTable.ApplyPendingTeams();
    rounds.m_EPMgr.BeginRound();
    rounds.m_GPAwardTable.BeginRound();
    rounds.m_nFirstKillState = 0;
}

void TidyUpLevel() {
    RemoveRoundLeftovers();
    // The explosive is only put to rest, not removed, so the object is there for later use.
    if (g_pExplosive) g_pServer->SetActive(g_pExplosive->m_hObject, false);
}

bool IsHeroGameType(int gameType) { return gameType == kGameTypeNano3 || IsZeda4GameType(gameType); }

/// Everybody begins as a human, and on the side of his half of the slots.
void ResetSides(CRoundMgr& rounds) {
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        CCharacter* const character = rounds.m_RespawnInfo[slot].GetCharacter();
        // Slots that aren't in use are passed over here; StartPlayer clears them later.
        if (!rounds.m_RespawnInfo[slot].m_bInUse || !character) continue;
        if (IsHeroGameType(GetGameType())) {
            character->m_bNano = character->m_bNanoHealthSet = false;
            character->m_nBaseLivesUsed = 0;
            // The fixed kind of time skips the item bonus in SetTimeToRespawn.
            rounds.SetTimeToRespawn(slot, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
        }
        if (IsGhostMatchVariant12()) {
            // The lower half of the slots become ghosts. It happens before the players are
            // spawned, so they come in on the right side.
            character->m_bFuryGhost = slot < kMaxPlayers / 2;
            character->SendFuryGhostIndex(character->m_bFuryGhost, true);
        }
    }
}

// Reads the clock and the flags for the extra time and the change of sides, so it has to follow
// StartClocks and StartNanoCountdown.
void AnnounceRound(const CRoundMgr& rounds) {
    SendToClient(Pack(MSG_SC_ROUNDSTART,
                      GAMEPROTO_SC_ROUNDSTART{
                          .m_bStarts = true,
                          .m_bTeamChangeRoundStarted = rounds.m_bTeamChangeRoundStarted,
                          .m_bTeamChange = rounds.m_bTeamChange,
                          .m_fRoundTime = rounds.m_fRoundTimeLeft,
                          .m_bNanoExtraTime = rounds.m_bNanoExtraTime,
                          .m_nRoomValues = GetRoomInfo()->anTeamHandicap,
                      }),
                 {});
}

void KeepOut(CRoundMgr& rounds, std::uint8_t slot, CCharacter& character) {
    RespawnInfo& record = rounds.m_RespawnInfo[slot];
    // The record stays in use and keeps its character; it is only marked as dead, with no time to
    // respawn.
    record.m_bDead = true;
    character.m_bAlive = false;
    rounds.SetTimeToRespawn(slot, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
    PrintLogMsg(kLogNotRespawned, slot, rounds.m_TeamTable.GetTeamOfPlayer(slot), record.m_bReady);
}

void StartPlayer(CRoundMgr& rounds, std::uint8_t slot) {
    RespawnInfo& record = rounds.m_RespawnInfo[slot];
    CCharacter* const character = record.GetCharacter();
    record.m_nReviver = record.m_nRevived = kNoPlayer;
    // A record without a character, or a character whose record isn't in use, counts as an empty
    // slot. All of the record's marks are set so that nothing later takes it for a player.
    if (!record.m_bInUse || !character) {
        record.m_bInUse = false;
        record.m_bDead = true;
        record.m_fTimeToRespawn = kNoRespawn;
        record.m_hCharacter = {};
        return;
    }
    PrintLogMsg(kLogTriesToRespawn, slot, character->m_nCharacterKind);
    // Somebody without a team or not yet ready keeps the slot but sits out the start.
    if (rounds.m_TeamTable.GetTeamOfPlayer(slot) == kNoTeam || !record.m_bReady)
        KeepOut(rounds, slot, *character);
    else
        BringIntoRound(rounds, slot, *character);
    if (!IsHeroGameType(GetGameType())) return;
    character->m_bNanoHealthSet = false;
    // Repeated after ResetSides, so that the state holds whatever happened while the player came
    // in.
    rounds.SetTimeToRespawn(slot, kNoRespawn, CRoundMgr::kRespawnTimeFixed);
}

void SetWeaponMultipliers() {
    const HostRow row = FindAIMap();
    // If no row is found for the map, -1 is passed as the kind of stage.
    SetAIModeWeaponMultipliers(GetGameType(), row ? row.Int("stage_kind") : -1);
}

/// The record has the rest, and puts its clock and what lies on the ground over what the mode has set up.
void TakeUpRound(CRoundMgr& rounds) {
    StartNanoCountdown(rounds, GetGameType());
    RuleHook_StartMatch();
    rounds.ResumeRound();
    rounds.InitNoDeathTime();
    // Only a countdown that is still running is announced, judged after ResumeRound has had its
    // say.
    if (rounds.m_fNanoCountdown > 0) SendMessage51Simple(kHelpRoundStarts, rounds.m_fNanoCountdown, 0);
}

void TellRoundStartObjects(const CRoundMgr& roundMgr, ObjectMessage number, HOBJECT sender) {
    const std::vector<HOBJECT> objects = roundMgr.m_RoundStartObjects;  // an object may enter another one meanwhile
    for (const HOBJECT object : objects) g_pServer->SendToObject(Pack(number), sender, object);
}

}  // namespace

// Starts the books and the level anew without replacing RoundState or the clock. The caller's step
// runs between clearing and furnishing, and it must not be empty, as calling an empty
// std::function throws.
void BeginRoundInPlace(CRoundMgr& rounds, const std::function<void()>& comeIn) {
    OpenBooks(rounds);
    TidyUpLevel();
    comeIn();
    FurnishLevel(rounds);
}

void FurnishLevel(CRoundMgr& rounds) {
    // The objects go back to their starting state before new weapons are laid out among them.
    rounds.NotifyRegisteredObjectsRoundStart();
    rounds.PlaceWeaponSpots();
}

void BringIntoRound(CRoundMgr& rounds, std::uint8_t slot, CCharacter& character) {
    constexpr int kFirstDummySlot = 11;
    character.m_pAchieve->ResetRoundFlags();
    SpawnPlayer(rounds, slot);
    // Set after SpawnPlayer, so that the respawn can't overwrite it.
    if (GetGameType() == kGameTypeTutorial && slot >= kFirstDummySlot) character.SetHealth(1);
}

void RemoveRoundLeftovers() {
    if (GameStartPoint* const startPoint = GetGameStartPoint()) startPoint->ShuffleStartSlots();
    // This takes away the weapons on the ground, so it must run before PlaceWeaponSpots; the other
    // way round the new ones would go as well.
    ReleaseAllDroppedWeapons();
    ReleaseMarkedWeapons();
    ReleaseBombWeapons();
    ResetWeaponRoundCounters();
}

void PlaceWeapon(std::uint16_t weaponId, const LTVector& position, const LTRotation& rotation) {
    CWeapon* const weapon = GetWeapon(CreateWeapon(weaponId, kNoPlayer));
    // Creation can fail; the spot then simply stays empty.
    if (!weapon) return;
    weapon->FillUp();
    weapon->Drop(position, rotation, true, false);
}

void StartBuyTime(CRoundMgr& rounds, std::uint8_t slot) { rounds.m_RespawnInfo[slot].m_fBuyTimeLeft = kBuyTimeOfLife; }

void BookRoundPlay(CRoundMgr& rounds, std::uint8_t slot) {
    // This test has to stay in front, since the user is used below without a test for null.
    if (!PlaysInMatch(slot)) return;
    const UserInfo* const user = GetPresentUser(slot);
    rounds.m_EPMgr.CalcEventEP(user->nUserNumber, kEPRoundPlay);
    GetGPAward(user->nUserNumber, kGPRoundPlay, rounds.m_TeamTable.GetTeamOfPlayer(slot));
}

void ProtectUntilMutantsCome(const CRoundMgr& rounds, CCharacter& character) {
    // The protection lasts exactly as long as the countdown still has to run: with 13 seconds left
    // it is 13. The countdown must therefore be set before anybody spawns.
    if (IsZeda4GameType(GetGameType()) && rounds.m_fNanoCountdown > 0)
        character.StartSuperModeFor(rounds.m_fNanoCountdown);
}

void SpawnPlayer(CRoundMgr& rounds, std::uint8_t slot) {
    RespawnInfo& record = rounds.m_RespawnInfo[slot];
    record.m_bDead = false;
    record.m_bInRound = true;
    if (CCharacter* const character = record.GetCharacter()) {
        character->Respawn(false, 0, -1);
        ProtectUntilMutantsCome(rounds, *character);
    }
    // Both steps also run for a record without a character; BookRoundPlay then decides by itself
    // whether the slot plays.
    StartBuyTime(rounds, slot);
    BookRoundPlay(rounds, slot);
}

void CRoundMgr::StartRound() {
    if (m_iCurrentRoundNum == 0) TellServerApp(AppNotice::FirstRound);
    const RoomInfo& room = *GetRoomInfo();
    RoomExtInfo& match = *GetRoomExtInfo();
    // Both answers are taken now, because the lines below replace the round's state, clear
    // bResumed and set m_bCountedRound again.
    const bool goesOn = GoesOnInRound();
    const bool hasCountedHere = !match.bResumed && m_bCountedRound;
    // A round that goes on is restored by ResumeRound in TakeUpRound instead.
    if (!goesOn) RestoreResumedMatch(*this);
    // Stands before the reset, so the last round's time is added before anything can clear it.
    m_fMatchPlayTime += m_fRoundPlayTime;
    EndCutScene(*this);
    // Assigns only the RoundState part of the manager. Members declared in CRoundMgr itself live
    // through the change of round and must be reset by hand if they need it.
    static_cast<RoundState&>(*this) = RoundState();
    if (goesOn) TakeUpRound(*this);
    // What was played on another server counts until a round has counted here, as the sides may come one by one. The
    // clock of a round that goes on has it already.
    if (goesOn || hasCountedHere) match.fRoundPlayTime = 0;
    match.bResumed = false;
    // A round that goes on skips all that follows: nobody is spawned, no start is announced and
    // the clock isn't set again.
    if (goesOn) return;

    OpenBooks(*this);
    m_bRoundStarted = true;
    m_nGameEndReason = kDecided;  // who had left in the last round is replaced
    // Asked after OpenBooks, so the teams are those of the new round and not of the last one.
    m_bCountedRound = CanPlayCountedRound();

    StartMode(*this, room);
    StartClocks(*this, room);
    StartNanoCountdown(*this, room.nGameType);
    TidyUpLevel();
    if (m_pRoundEndEvent) m_pRoundEndEvent->OnRoundStart();
    ResetSides(*this);
    AnnounceRound(*this);
    FindAndSetAIControllerIndex();
    // Kept to find out below whether the rule hook or the spawning has changed the time that the
    // clients were just told.
    const float announced = m_fRoundTimeLeft;
    RuleHook_StartMatch();

    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) StartPlayer(*this, slot);
    // A time of 0 isn't sent, even if it differs.
    if (m_fRoundTimeLeft != announced && m_fRoundTimeLeft != 0) SendRoundTime();  // the mode has a time of its own
    // Counted after the loop because only slots with a character count. HasRewardQuorum raises the
    // number from here.
    m_nRoomMaxConnectUser = CountPresentUsers();
    RuleHook_OnAllPlayerRespawned();
    // The same order as in BeginRoundInPlace: the old things go, the players come in, then the
    // level is furnished.
    FurnishLevel(*this);
    if (room.nGameType != kGameTypeVazu6) SendMessage51Simple(kHelpRoundStarts, m_fNanoCountdown, 0);

    CDistributionBoxMgr::Instance().Init(true);
    g_pServer->SetServerState(ServerState::RoundRunning, 1);
    SetWeaponMultipliers();
    InitNoDeathTime();
    if (IsSoccerMap()) OnSoccerRoundStart();
    if (room.nGameType == kGameTypeZeda4) ClearPlayersTimedValue();
    RuleHook_OnRoundStart();
}

void CRoundMgr::PlaceWeaponSpots() {
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    if (!map) return;
    for (std::size_t i = 0; i < map->SpotWeaponType.size(); ++i) {
        if (map->SpotWeaponType[i] == kNoWeapon) continue;
        // Spots are numbered from 1, so entry 0 belongs to WeaponSpot1. An entry without a weapon
        // is skipped but keeps its number, and a spot that the map lacks is passed over.
        if (const auto spot = FindObjectPlace("WeaponSpot" + std::to_string(i + 1)))
            PlaceWeapon(map->SpotWeaponType[i], spot->m_vPosition, spot->m_rRotation);
    }
}

void CRoundMgr::NotifyRegisteredObjectsRoundStart() { TellRoundStartObjects(*this, kObjectMessageReset, {}); }

void CRoundMgr::NotifyRegisteredObjectsOfPlayer(HOBJECT player) {
    // The player is passed as the sender, so an object can tell whom the request concerns; the
    // reset above has no sender.
    TellRoundStartObjects(*this, kObjectMessageStateRequest, player);
}
