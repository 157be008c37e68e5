/*
 * Keeps the role, points and counts that each Kings character carries, and finds, turns and places
 * the characters. The accessors go through FindKingsMember, so null or a character without a
 * record needs no check by the caller. The lists are all built on GetKingsCharacters, which walks
 * the slots, and thus share its order. Placement runs from PlaceCommanderAndFollowers through
 * PlaceAround and PlaceKingsCharacter down to TurnKingsCharacter, whose message carries position
 * and angles together; so the position has to be set before the turn.
 */
#include "modes/kings/kings.h"

#include "character/find_character.h"
#include "modes/kings/map_point.h"
#include "modes/kings/player.h"
#include "modes/kings/rule.h"
#include "player/client_talk.h"
#include "protocol/kings.h"
#include "rules/participants.h"
#include "shell/capped_sum.h"
#include "shell/math.h"
#include "shell/senders.h"

// KingsMember is no relative of CCharacter; the cast goes sideways to the other base of a class
// that has both, and yields null for a class that hasn't.
const KingsMember* FindKingsMember(const CCharacter* character) {
    const bool takesPart = character && character->m_nCharacterKind != kCharacterObserver;
    return takesPart ? dynamic_cast<const KingsMember*>(character) : nullptr;
}

KingsMember* FindKingsMember(CCharacter* character) {
    // The static_cast selects the const overload; without it this function would call itself
    // without end. Dropping const again is allowed because the character came in without it.
    return const_cast<KingsMember*>(FindKingsMember(static_cast<const CCharacter*>(character)));
}

GamePlayer_KingsMode* FindKingsPlayer(CCharacter* character) {
    return character && character->IsPlayingPerson() ? dynamic_cast<GamePlayer_KingsMode*>(character) : nullptr;
}

// The previous role is the one before the last call, not the last different one. Setting
// kKingsSucceeded twice on a follower leaves kKingsSucceeded in both fields, and that he was a
// follower is lost.
void SetKingsRole(CCharacter* character, KingsRole role) {
    KingsMember* const member = FindKingsMember(character);
    if (member) member->m_nPreviousRole = std::exchange(member->m_nRole, role);
}

KingsRole GetKingsRole(const CCharacter* character) {
    const KingsMember* const member = FindKingsMember(character);
    return member ? member->m_nRole : kKingsNoRole;
}

KingsRole GetPreviousKingsRole(const CCharacter* character) {
    const KingsMember* const member = FindKingsMember(character);
    return member ? member->m_nPreviousRole : kKingsNoRole;
}

int GetKingsPoints(const CCharacter* character) {
    const KingsMember* const member = FindKingsMember(character);
    return member ? member->m_nPoints : 0;
}

int GetPendingPoints(const CCharacter* character) {
    const KingsMember* const member = FindKingsMember(character);
    return member ? member->m_nPendingPoints : 0;
}

// Meant for the time before CommitPoints. Afterwards the pending points are in the total already
// and would be counted twice until SetPendingPoints clears them.
int GetPointsWithPending(const CCharacter* character) {
    return CappedSum(GetKingsPoints(character), GetPendingPoints(character));
}

void SetPendingPoints(CCharacter* character, int points) {
    if (KingsMember* const member = FindKingsMember(character)) member->m_nPendingPoints = points;
}

// Since the pending points stay, a second call adds them again: 10 with 5 pending becomes 15, then
// 20, unless the sum's cap is reached.
void CommitPoints(CCharacter* character) {
    if (KingsMember* const member = FindKingsMember(character))
        member->m_nPoints = CappedSum(member->m_nPoints, member->m_nPendingPoints);
}

void AddMissionSuccess(CCharacter* character) {
    if (KingsMember* const member = FindKingsMember(character)) ++member->m_nMissionSuccesses;
}

void AddCommanderTurn(CCharacter* character) {
    if (KingsMember* const member = FindKingsMember(character)) ++member->m_nCommanderTurns;
}

std::vector<CCharacter*> GetKingsCharacters() {
    std::vector<CCharacter*> characters;
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (CCharacter* const character = GetCharacterInSlot(slot)) characters.push_back(character);
    return characters;
}

// Characters without a record answer kKingsNoRole, so asking for that role also returns those who
// only watch.
std::vector<CCharacter*> GetKingsCharacters(KingsRole role) {
    std::vector<CCharacter*> characters = GetKingsCharacters();
    std::erase_if(characters, [=](const CCharacter* character) { return GetKingsRole(character) != role; });
    return characters;
}

std::vector<CCharacter*> GetKingsUserCharacters() {
    std::vector<CCharacter*> characters = GetKingsCharacters();
    std::erase_if(characters, [](const CCharacter* character) { return !PlaysInMatch(*character); });
    return characters;
}

std::vector<GamePlayer_KingsMode*> GetKingsPlayers() {
    std::vector<GamePlayer_KingsMode*> players;
    for (CCharacter* const character : GetKingsCharacters())
        if (GamePlayer_KingsMode* const player = FindKingsPlayer(character)) players.push_back(player);
    return players;
}

CCharacter* FindKingsCommander() {
    const std::vector<CCharacter*> commanders = GetKingsCharacters(kKingsCommander);
    return commanders.empty() ? nullptr : commanders.front();
}

bool IsAtKingsJumpSpot(const LTVector& place) {
    constexpr float kReach = 300;  // cm
    // The game type is tested first, so that the Kings rule isn't asked for its spots in another
    // mode. Height is ignored, and a distance of exactly 300 still counts.
    return GetGameType() == kGameTypeKings &&
           std::ranges::any_of(GameRule_KingsMode::GetInstance().m_JumpSpots,
                               [&](const LTVector& spot) { return HorizontalDistance(spot, place) <= kReach; });
}

LTVector GetKingsPointPosition(int point) {
    const KingsMapPointRecord* const record = FindKingsPoint(point);
    return record ? record->m_vPosition : LTVector{};
}

void TurnKingsCharacter(CCharacter& character, const LTVector& facing, StoreView store) {
    LTRotation rotation;
    g_pServer->GetRotation(character.m_hObject, rotation);
    // Dropping the height keeps him upright. A facing straight up or down becomes zero by this and
    // is treated like none, as a vector without length can't be normalized.
    LTVector direction{facing.x, 0, facing.z};
    if (direction != LTVector{}) {
        rotation = MakeRotationFromForwardUp(Normalized(direction));
        g_pServer->SetRotation(character.m_hObject, rotation);
        // The character's own copy has to change along with the engine's object, or the two would
        // disagree about where he faces.
        character.m_rRotation = rotation;
    }
    // Taken from the rotation now in force, so clients get correct angles even if he wasn't
    // turned.
    const EulerAngles euler = QuaternionToEuler(rotation);
    GAMEPROTO_SC_KINGS_POSANDROTATION notice;
    notice.m_nPlayer = character.tCharacterIndex;
    notice.m_vPosition = character.GetPosition();
    notice.m_vAngles = {euler.pitch, euler.yaw, euler.roll};
    SendToClient(Pack(MSG_SC_KINGS_POSANDROTATION, notice), {});
    GamePlayer_KingsMode* const player = FindKingsPlayer(&character);
    if (!player) return;
    // A player gets either the new angles as his aim or a call to ExpectTurn, not both; a computer
    // player gets neither.
    if (store == StoreView::Yes)
        player->SetAutoAimRotation(euler.yaw, euler.pitch);
    else
        ExpectTurn(*player);
}

void PlaceKingsCharacter(CCharacter& character, const LTVector& position, const LTVector& facing, StoreView store) {
    // The move comes before the turn, because TurnKingsCharacter reports the position it finds.
    // Clearing the velocity keeps him from carrying his old motion to the new place.
    g_pServer->SetPosition(character.m_hObject, position);
    if (GamePlayer_KingsMode* const player = FindKingsPlayer(&character)) ExpectArrival(*player, position);
    g_pServer->Physics()->SetVelocity(character.m_hObject, {});
    TurnKingsCharacter(character, facing, store);
}

void PlaceAround(KingsRole leader, int leaderPoint, std::span<const int> points,
                 std::span<CCharacter* const> characters, StoreView store, const KingsFacing& facing) {
    const KingsMapPointRecord* const center = FindKingsPoint(leaderPoint);
    const KingsMapPointRecord* const first = points.empty() ? nullptr : FindKingsPoint(points.front());
    std::size_t next = 0;
    for (CCharacter* const character : characters) {
        // The leader is known by his role and uses up none of the points, wherever he stands in
        // the list.
        const bool isLeader = GetKingsRole(character) == leader;
        const KingsMapPointRecord* place = center;
        if (!isLeader) place = next < points.size() ? FindKingsPoint(points[next]) : nullptr;
        // Counts on even if the level lacks the point. With points {11, 12} and 11 missing, the
        // first follower stays where he is and the second still gets 12; a third finds none left.
        if (!isLeader) ++next;
        if (!place) continue;
        const KingsMapPointRecord* const target = isLeader ? first : center;
        // A missing target gives a zero direction, with which he keeps the way he was facing.
        LTVector direction = target ? target->m_vPosition - place->m_vPosition : LTVector{};
        if (facing) direction = facing(*character, place->m_vPosition);
        PlaceKingsCharacter(*character, place->m_vPosition, direction, store);
    }
}

void PlaceCommanderAndFollowers(int commanderPoint, std::span<const int> followerPoints, StoreView store,
                                const KingsFacing& facing) {
    std::vector<CCharacter*> characters = GetKingsUserCharacters();
    // The dead and those who sit out are removed before points are handed out, as each of them
    // would otherwise use one up.
    std::erase_if(characters, [](const CCharacter* character) {
        return !character->IsAlive() || IsOneOf(GetKingsRole(character), kKingsWaiting, kKingsNoRole);
    });
    PlaceAround(kKingsCommander, commanderPoint, followerPoints, characters, store, facing);
}
