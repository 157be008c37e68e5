// What the Kings mode knows of each character, and what its rule and its mission cards do alike.
#pragma once

#include "engine/types.h"
#include "protocol/kings_numbers.h"
#include "shell/numbers.h"

#include <cstdint>
#include <functional>
#include <span>
#include <vector>

class CCharacter;
class GamePlayer_KingsMode;

/// People and computer players have it in common.
struct KingsMember {
    KingsRole m_nRole = kKingsNoRole;
    KingsRole m_nPreviousRole = kKingsNoRole;
    int m_nPoints = 0;
    int m_nPendingPoints = 0;  ///< won since the last stage that counted them
    bool m_bWasKing = false;
    bool m_bWasCandidate = false;
    int m_nMissionSuccesses = 0;
    int m_nCommanderTurns = 0;
};

// Null for who only watches, for a character of another mode, and for nobody.

KingsMember* FindKingsMember(CCharacter* character);
const KingsMember* FindKingsMember(const CCharacter* character);
GamePlayer_KingsMode* FindKingsPlayer(CCharacter* character);  ///< null for a computer player, too

// Without such a record they answer 0 and change nothing.

void SetKingsRole(CCharacter* character, KingsRole role);
KingsRole GetKingsRole(const CCharacter* character);
KingsRole GetPreviousKingsRole(const CCharacter* character);
int GetKingsPoints(const CCharacter* character);
int GetPendingPoints(const CCharacter* character);
int GetPointsWithPending(const CCharacter* character);
void SetPendingPoints(CCharacter* character, int points);
void CommitPoints(CCharacter* character);  ///< the pending ones stay
void AddMissionSuccess(CCharacter* character);
void AddCommanderTurn(CCharacter* character);

/// In order of slots. Only act on them as long as nobody can have died or left of it.
std::vector<CCharacter*> GetKingsCharacters();                ///< everybody
std::vector<CCharacter*> GetKingsCharacters(KingsRole role);  ///< living or not
std::vector<CCharacter*> GetKingsUserCharacters();            ///< those whose user record is in use
std::vector<GamePlayer_KingsMode*> GetKingsPlayers();         ///< people who play
CCharacter* FindKingsCommander();                             ///< the first one; null for none

// Places.

/// Where the mission's clients have a zone in which one jumps higher. The level knows nothing of it.
bool IsAtKingsJumpSpot(const LTVector& place);
LTVector GetKingsPointPosition(int point);  ///< the origin for a point that the level doesn't have

enum class StoreView : bool { No, Yes };
/// Turns him along `facing`, whose height doesn't count; without a length he keeps his own. All clients are told where
/// he is. A player may also get the angles as those that he looks along.
void TurnKingsCharacter(CCharacter& character, const LTVector& facing, StoreView store);
/// The same, after it has put him there, standing still.
void PlaceKingsCharacter(CCharacter& character, const LTVector& position, const LTVector& facing, StoreView store);

/// Where somebody looks who has been put in his place.
using KingsFacing = std::function<LTVector(const CCharacter& character, const LTVector& place)>;

/// Without a facing the leader looks at the first of the others' points, and they look at him. Who has no point stays
/// where he is.
void PlaceAround(KingsRole leader, int leaderPoint, std::span<const int> points,
                 std::span<CCharacter* const> characters, StoreView store, const KingsFacing& facing = {});
/// The same for all who live and take part.
void PlaceCommanderAndFollowers(int commanderPoint, std::span<const int> followerPoints, StoreView store,
                                const KingsFacing& facing = {});
