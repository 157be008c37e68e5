// On maps of kMapKindNoDeathTime a round ends with a time in which nobody dies. A countdown goes before it: all players
// come back into the round, and nobody takes damage.
#include "player/player_obj.h"
#include "protocol/match_course.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/rule_selector.h"
#include "shell/map_kinds.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/start_point.h"

#include <algorithm>

namespace {

constexpr float kCountdownLength = 10.0f;  // seconds, of which the clients show the last ones
constexpr float kShownCountdown = 5.0f;

// A goal of 40 gives 10 and one of 60 gives 20; other goals give 40.
float GetKillOffset(int goal) { return goal == 40 ? 10.0f : goal == 60 ? 20.0f : 40.0f; }

void SendCountdown(bool late, float seconds, HCLIENT client) {
    SendToClient(Pack(MSG_SC_NODEATH_SPECIALTIME_COUNTDOWN,
                      GAMEPROTO_SC_NODEATH_SPECIALTIME_COUNTDOWN{.m_bLate = late, .m_fSeconds = seconds}),
                 client);
}

// The start point is found by its name: team 1 looks for "GameStartPoint1". If the level has no
// such object, the player stays where he is.
void WarpToTeamStart(CPlayerObj& player, std::uint8_t team) {
    if (const auto start = FindObjectPlace(FormatString("GameStartPoint%d", team)))
        player.SendPlayerWarp(start->m_vPosition);
}

}  // namespace

void CRoundMgr::InitNoDeathTime() {
    if (GetCurrentMapKind() != kMapKindNoDeathTime) return;
    const RoomInfo& room = *GetRoomInfo();
    // Under other win types the offset keeps its value.
    if (room.nWinType == kWinByKills) m_fNoDeathOffset = GetKillOffset(room.nGoal);
    if (room.nWinType == kWinByTime) m_fNoDeathOffset = 60.0f;
    m_nNoDeathState = NoDeathState::None;
    m_bAllRespawned = m_bNoDeathNoticeSent = false;
}

void CRoundMgr::SendNoDeathNotify(bool byClock) {
    m_bNoDeathNoticeSent = true;
    SendToClient(Pack(MSG_SC_NODEATH_NOTIFY, GAMEPROTO_SC_NODEATH_NOTIFY{.m_bByClock = byClock}), {});
}

// Has two uses. With `late` false it starts the countdown, and only from None, so a repeated call
// does nothing. With `late` true it tells a client how things stand and starts nothing.
void CRoundMgr::StartNoDeathCountdown(bool late, HCLIENT client) {
    if (!late && m_nNoDeathState != NoDeathState::None) return;
    // Only late calls get here, as the test above has turned the others away.
    if (m_nNoDeathState == NoDeathState::Running) {
        SendToClient(Pack(MSG_SC_NODEATH_SPECIALTIME_START), client);
        return;
    }
    m_bNoDeathNoticeSent = false;
    if (late) {
        // The difference between length and countdown is the time gone by. With 60 and 53 that is
        // 7, so 3 seconds are left. With 60 and 58 there are 8 left, and the client is told 5, the
        // part that is shown.
        const float left = kCountdownLength - (m_fNoDeathLength - m_fNoDeathCountdown);
        if (client) SendCountdown(true, std::min(left, kShownCountdown), client);
        return;
    }
    SendCountdown(false, kShownCountdown, {});
    // Both start equal, so that their difference can serve as the time gone by for late clients.
    m_fNoDeathCountdown = m_fNoDeathLength = m_fRoundTimeLeft;
    m_nNoDeathState = NoDeathState::Countdown;
    ForEachPlayer(IsLiving, [this](CCharacter& character) {
        const std::uint8_t team = m_TeamTable.GetTeamOfPlayer(character.tCharacterIndex);
        auto* const player = dynamic_cast<CPlayerObj*>(&character);
        if (player && team != kNoTeam) WarpToTeamStart(*player, team);
    });
}

void CRoundMgr::SendNoDeathTimeNotice(HCLIENT client) {
    // Keeps a late call from reporting a countdown that hasn't begun.
    if (m_nNoDeathState != NoDeathState::None) StartNoDeathCountdown(true, client);
}

void CRoundMgr::BeginNoDeathTime() {
    SendToClient(Pack(MSG_SC_NODEATH_SPECIALTIME_START), {});
    m_nNoDeathState = NoDeathState::Running;
    m_fNoDeathCountdown = m_fNoDeathLength = 0;
    m_bAllRespawned = m_bNoDeathNoticeSent = false;
}
