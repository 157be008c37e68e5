// What the steps of the round manager share.
#pragma once

#include "shell/numbers.h"
#include "shell/room_info.h"

#include <functional>

class CCharacter;
class CRoundMgr;
struct RespawnInfo;

inline constexpr int kMaxObservers = 6;  ///< with more of them nothing is rewarded

/// Of the match: CRoundMgr::m_nGameEndReason.
enum GameEndReason : int { kDecided = 0, kByClock = 1, kTooFewPlayers = 2, kVoidMatch = 3 };

/// In limited-weapons matches the room decides whether rounds or kills are counted.
inline bool IsLimitedWeaponsByRounds(const RoomInfo& room) {
    return room.nGameType == kGameTypeLimitedWeapons && room.nWinType == kWinByRounds;
}
inline bool IsLimitedWeaponsByKills(const RoomInfo& room) {
    return room.nGameType == kGameTypeLimitedWeapons && room.nWinType != kWinByRounds;
}

/// The best of a team are rewarded after each round, also for their assists.
constexpr bool HasTeamAwards(int gameType) { return HasTrait(gameType, kHasTeamAwards); }

/// Sheep, coins and the weapon master: everybody for himself, in a single round of many lives.
constexpr bool IsArcadeFreeForAll(int gameType) { return HasTrait(gameType, kIsArcadeFreeForAll); }

/// Who comes into the round plays at once, and the dead come back after their time.
inline bool RespawnsAtOnce(const RoomInfo& room) {
    return IsLimitedWeaponsByKills(room) || HasTrait(room.nGameType, kRespawnsAtOnce);
}

/// The dead come back, in these matches and by rules of their own in some more.
inline bool RespawnsInRound(const RoomInfo& room) { return RespawnsAtOnce(room) || IsArcadeFreeForAll(room.nGameType); }

/// What the team with the larger handicap needs: one more than the other's.
inline int GetHandicapGoal(const RoomInfo& room, std::uint8_t ahead) {
    const std::int32_t other = room.anTeamHandicap[1 - ahead];
    return other < room.nGoal ? other + 1 : room.nGoal;
}

bool ScoresTeamKills(const RoomInfo& room);  ///< kills are the score of the killer's team

std::uint8_t FindTeamWithPlayers(const CRoundMgr& rounds);  ///< the last one that has any, or kNoTeam
/// The only one that has players. When none has any, the one that had some last.
std::uint8_t FindSideThatStayed(const CRoundMgr& rounds);

/// Brings a player into play, with time to buy, and books that he has played the round.
void SpawnPlayer(CRoundMgr& rounds, std::uint8_t slot);
/// Where a death makes a mutant, nobody dies before the first ones are chosen.
void ProtectUntilMutantsCome(const CRoundMgr& rounds, CCharacter& character);

/// For modes in which everybody comes back on his own: whoever waits respawns when his time is over, and at once when
/// he has none.
void UpdateRespawnCountdowns(CRoundMgr& rounds, float seconds);

/// The time until he comes in or back, as the room says; none when he doesn't.
void SetRespawnTime(CRoundMgr& rounds, std::uint8_t slot, bool respawns);

/// Whether the killer's team has reached its goal of kills now; he has decided the match then.
bool HasDecided(CRoundMgr& rounds, std::uint8_t killer, bool inNoDeathTime);
float GetReviveWait(CCharacter& character);  ///< seconds in which he can be revived, against monsters

bool TickRespawnTime(RespawnInfo& record, float seconds);  ///< true when he may come back now
void LimitLives(CCharacter& character, int most);
int GetMostLives(const CCharacter& character);  ///< those of the level, and of the player's items

void EndCutScene(CRoundMgr& rounds);  ///< if one runs: a round or a match that ends doesn't wait for it

void ForgetEvents(const CRoundMgr& rounds);  ///< what a map's events have done to its level

/// A round begins in place: all that each needs whose players are there already, also one that a rule runs inside the
/// round manager's. `comeIn` brings them into play, between the tidying up and what the level gives anew.
void BeginRoundInPlace(CRoundMgr& rounds, const std::function<void()>& comeIn);
inline constexpr float kLevelWeaponClock = 600;   ///< seconds, whatever time the level has
int GetLevelWeaponTime(const CRoundMgr& rounds);  ///< seconds until the weapon of a monsters' level goes, 0 for none

/// Gives out the start points anew, and takes away what the last round has left on the ground.
void RemoveRoundLeftovers();
/// Level objects are as at a round's start, and weapons lie on their spots.
void FurnishLevel(CRoundMgr& rounds);
/// Into the round that begins, with nothing of the last one.
void BringIntoRound(CRoundMgr& rounds, std::uint8_t slot, CCharacter& character);
void RemoveOldWeapons();  ///< from the ground, at each update: those whose time there is over
/// Onto the ground, with all the rounds that it can hold.
void PlaceWeapon(std::uint16_t weaponId, const LTVector& position, const LTRotation& rotation);
void StartBuyTime(CRoundMgr& rounds, std::uint8_t slot);
/// True when it ends now, which the clients hear.
bool CountFreezeTime(CRoundMgr& rounds, float seconds);
void BookRoundPlay(CRoundMgr& rounds, std::uint8_t slot);

void OpenMatch(CRoundMgr& rounds);  ///< nothing of it is reported yet; until then it counts as over
/// Between two rounds: reports a match whose last round is over, with its result. Whoever leaves now changes nothing,
/// unless that round has ended because a side had left.
bool EndDecidedMatch(CRoundMgr& rounds);
/// Left by a side as soon as it had begun, so that nothing counts. The reason of its end must be set.
bool IsVoidMatch(const CRoundMgr& match);

// At a round's end.

/// Whether the match is over when a team has won enough rounds. Otherwise all that were played count.
bool CountsWonRounds(const RoomInfo& room);
void CloseRecords(const CRoundMgr& rounds);  ///< everybody's match record
void SendHitStatistics();                    ///< to those who have survived
