/*
 * Holds the match's records in file-level variables and hands out pointers into them, so a change
 * through a pointer is seen by every later reader. The setters overwrite the records in place,
 * which keeps earlier pointers valid but changes what they show. SetUserInfos fills the working
 * users and the received copy together; later edits through GetUserInfoSlot leave the copy alone.
 */
#include "shell/room_info.h"

#include <algorithm>

namespace {

RoomInfo s_Room;
UserInfos s_Users;
UserInfos s_ReceivedUsers;
RoomExtInfo s_ResumedMatch;
std::array<int, kMaxPlayers> s_SlotTeams = [] {
    std::array<int, kMaxPlayers> none;
    none.fill(-1);
    return none;
}();
int s_nTeamMismatch = -1;
int s_nMatchMapType = 0;

// There is no early exit, so the last person decides. The cast turns kNoTeam, 255, into -1, which
// equals a team number of "none".
int FindTeamMismatch() {
    int mismatch = -1;
    for (const UserInfo& user : s_Users.tUser)
        if (user.szUserID.size() >= 2 && !user.bComputer)
            mismatch = static_cast<std::int8_t>(user.nTeam) != user.nTeamNumber;
    return mismatch;
}

/// Groups follow one another from `first` on. A stage outside them is answered as it is.
int GetDifficultyInGroup(int first, int last, int groupSize) {
    const int stage = s_Room.nStage;
    return stage >= first && stage <= last ? (stage - first) % groupSize : stage;
}

bool IsGhostMatchVariant(WinType variant) { return IsGhostGameType(s_Room.nGameType) && s_Room.nWinType == variant; }

}  // namespace

RoomInfo* GetRoomInfo() { return &s_Room; }
void SetRoomInfo(const RoomInfo& room) { s_Room = room; }

UserInfo* GetUserInfoSlot(int slot) { return IsSlot(slot) ? &s_Users.tUser[slot] : nullptr; }
// Also keeps FindUserSlot from matching empty slots, whose user number is -1 by default.
const UserInfo* GetPresentUser(int slot) {
    const UserInfo* const user = GetUserInfoSlot(slot);
    return user && user->bInUse ? user : nullptr;
}
int FindUserSlot(int userNumber) {
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (const UserInfo* const user = GetPresentUser(slot); user && user->nUserNumber == userNumber) return slot;
    return -1;
}
UserInfo* GetUserInfoSlotCopy(int slot) { return IsSlot(slot) ? &s_ReceivedUsers.tUser[slot] : nullptr; }

bool SetUserInfos(const UserInfos& users) {
    s_ReceivedUsers = users;
    s_Users = users;
    // Worked out only here: later changes to a user's team don't move the flag.
    s_nTeamMismatch = FindTeamMismatch();
    return s_nTeamMismatch != -1;
}

int GetUserCount() { return s_Users.nCount; }
void SetUserCount(int count) { s_Users.nCount = count; }
int GetUserTeamMismatchFlag() { return s_nTeamMismatch; }

RoomExtInfo* GetRoomExtInfo() { return &s_ResumedMatch; }
void SetRoomExtInfo(const RoomExtInfo& match) { s_ResumedMatch = match; }

void ResetSlotTeamIndices() { s_SlotTeams.fill(-1); }
void SetSlotTeamIndex(int slot, int team) {
    if (IsSlot(slot)) s_SlotTeams[slot] = team;
}
int GetSlotTeamIndex(int slot) { return IsSlot(slot) ? s_SlotTeams[slot] : -1; }

void SetMatchMapType(int gameType) { s_nMatchMapType = gameType; }
int GetMatchMapType() { return s_nMatchMapType; }

int GetDifficultyInGroupOf3() { return GetDifficultyInGroup(3, 20, 3); }
int GetDifficultyInGroupOf5() { return GetDifficultyInGroup(21, 30, 5); }

bool IsGhostMatchVariant11() { return IsGhostMatchVariant(kWinGhostVariant11); }
bool IsGhostMatchVariant12() { return IsGhostMatchVariant(kWinGhostVariant12); }

void AddRoomUserNumber(int userNumber) {
    // Takes the first free entry without looking for duplicates. When all sixteen are taken, the
    // number is dropped.
    const auto free = std::ranges::find(s_Room.anVoteRequester, -1);
    if (free != s_Room.anVoteRequester.end()) *free = userNumber;
}

bool IsUserNumberNotListed(int userNumber) {
    // -1 marks a free entry, so a search for it would wrongly count as listed.
    return userNumber == -1 || std::ranges::find(s_Room.anVoteRequester, userNumber) == s_Room.anVoteRequester.end();
}
