// A match that goes on from another server: how it is taken up here. server/hand_over.h gives it away.
#pragma once

#include <cstddef>
#include <cstdint>
#include <span>

class CCharacter;
class CRoundMgr;
struct RespawnInfo;
struct ResumeRecord;
struct RoomExtInfo;

/// How long the others wait for somebody who is on his way from the other server, in seconds.
inline constexpr float kTimeToComeBack = 15;

// What another server has handed over is cut to what a match can reach.

int CheckCounter(std::int64_t value);  ///< rounds, kills and the like: no more than the report can hold
int CheckPoints(std::int64_t value);

/// Two such counters in one value of a record.
std::uint32_t PackCounters(std::int64_t first, std::int64_t second);
void UnpackCounters(std::uint32_t value, int& first, int& second);

/// What the report of a mode knows of the whole match. It travels as the winning streaks of teams, from one on that has
/// none in this mode. Each has room for four bytes.
void HandOverTotals(RoomExtInfo& match, int firstTeam, std::span<const std::byte> totals);
void TakeOverTotals(const RoomExtInfo& match, int firstTeam, std::span<std::byte> totals);

/// What a player's hits add up to, by which the best one is found. The bomb has no ammunition: it travels as that.
void HandOverHits(ResumeRecord& record, const CCharacter& character);

/// His assists and awards. They travel as kills by groups of weapons that don't exist.
void HandOverHonours(ResumeRecord& record, const CCharacter& character);
void ForgetHonours(ResumeRecord& record);  ///< for whoever wants the kills alone

/// What the sides have reached, for the server on which the match goes on. Here since it is read in the same way.
void DescribeTeams(const CRoundMgr& roundMgr, RoomExtInfo& match);

/// Of these matches nobody knows any more who was a mutant or commanded, and what stood and lived in the level. The
/// round begins anew, once everybody has had his time to come, with what the sides and players had reached.
bool BeginsRoundAnew(int gameType);

/// These go on for a moment, and then begin a new round by themselves, inside that of the round manager.
bool RenewsResumedRound(int gameType);

/// Of the user in that slot, null for none. It counts until he has come back.
ResumeRecord* FindResumeRecord(int slot);

/// On the other server. Where nobody had played yet, it begins here as any match does.
bool HasBegun(const RoomExtInfo& match);

/// Whether he was alive in the round that goes on now, and will be again.
bool GoesOnAlive(int slot);

/// Handed over for who has lived in the round, and has no time left. Others have 0.
inline constexpr float kBuyTimeOver = -1;

/// In the one that runs, here or on the server that has handed it over: he is paid for it, also when he is dead.
bool HasLivedInRound(int slot);

/// From the other server. A round that begins here begins with them, if they don't take too long.
bool IsAnybodyOnHisWay(const CRoundMgr& roundMgr);

/// He comes back; if he was alive, he plays on where he stood.
void ResumePlayer(RespawnInfo& player, ResumeRecord& record);

/// After the start of a round that begins anew: in the level that the players had reached.
void ResumeAILevel(const RoomExtInfo& match);

/// Nothing is kept for him any more: he begins anew, and the bomb that he carried lies where he stood.
void ForgetResumedUser(int userNumber);

/// Gives a user back what he had reached.
void RestoreResumedResults(CRoundMgr& roundMgr, CCharacter& character);
/// The match ends before it could go on, or its round begins anew: what was handed over counts.
void RestoreResumedMatch(CRoundMgr& roundMgr);
