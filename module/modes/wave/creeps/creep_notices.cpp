// What clients are told of creeps.
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "modes/wave/creeps/creep.h"
#include "modes/wave/creeps/creep_kinds.h"
#include "player/player_obj.h"
#include "protocol/wave.h"
#include "rules/player_records.h"
#include "shell/globals.h"
#include "shell/senders.h"

namespace {

/// To the players of a team, or to all for none.
constexpr int kEverybody = -2;

// The team record is read as a signed byte, so 255 matches a team of -1. Empty slots and computer
// players are skipped.
void SendToTeam(MessageReader message, int team) {
    for (const CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character && !character->IsComputerPlayer() &&
            (team == kEverybody || static_cast<std::int8_t>(GetTeamRecordOfCharacter(character)) == team))
            SendToPlayer(message, character->m_hObject);
}

/// Two messages carry the kind alone.
MessageWriter PackKind(MessageNumber number, int kind) {
    MessageWriter message = Pack(number);
    message.WriteBits(static_cast<std::uint32_t>(kind), 16);
    return message;
}

}  // namespace

// The bonus counts only the members beyond the first: three at a ratio of 1 give 2, and a ratio of
// 0 gives none however many there are.
GAMEPROTO_SC_START_TANGO_DOMINATION WaveCreep::DescribeStart(float elapsed, float duration, int team,
                                                             float ratio) const {
    const int count = GetMemberCount(team);
    return {.m_fElapsed = elapsed,
            .m_fDuration = duration,
            .m_fBonus = static_cast<float>(count - 1) * ratio,
            .m_nTeam = team,
            .m_nPlayerCount = count,
            .m_nKind = m_nKind};
}

void WaveCreep::SendStartToTeam(float elapsed, float duration, int team, float ratio) const {
    SendToTeam(Pack(MSG_SC_TANGO_DOMINATION, DescribeStart(elapsed, duration, team, ratio)), team);
}

void WaveCreep::SendStartToAll(float elapsed, float duration, int team, float ratio) const {
    GAMEPROTO_SC_START_TANGO_DOMINATION start = DescribeStart(elapsed, duration, team, ratio);
    start.m_bToAll = true;
    SendToTeam(Pack(MSG_SC_TANGO_DOMINATION, start), kEverybody);
}

/// Those who win it don't learn how far they are.
void WaveCreep::SendPause(float elapsed, float duration, int blockingTeam, int dominatingTeam) const {
    // Elapsed and duration keep their defaults in this first message, which goes to the whole
    // dominating team.
    GAMEPROTO_SC_PAUSE_TANGO_DOMINATION pause;
    pause.m_nKind = m_nKind;
    SendToTeam(Pack(MSG_SC_TANGO_PAUSE_DOMINATION, pause), dominatingTeam);
    // Only the blocking team's members inside the volume get the times, not the rest of their
    // team. A member whose character can't be found any more is passed over.
    pause = {.m_fElapsed = elapsed, .m_fDuration = duration, .m_bDestroyed = true, .m_nKind = m_nKind};
    const MessageWriter message = Pack(MSG_SC_TANGO_PAUSE_DOMINATION, pause);
    for (const HOBJECT member : GetMembers(blockingTeam))
        if (FindCharacterById(member)) SendToPlayer(message, member);
}

// Goes to the whole team of the character, wherever its players stand.
void WaveCreep::SendCancelDomination(const CCharacter& character) const {
    const std::uint8_t team = GetTeamRecordOfCharacter(&character);
    for (const CCharacter* const other : g_pCharacterMgr->GetSlots()) {
        // The cast also drops empty slots and characters that aren't players.
        const auto* const player = dynamic_cast<const CPlayerObj*>(other);
        if (player && player->m_nCharacterKind != kCharacterComputer && !player->IsBeingKicked() &&
            GetTeamRecordOfCharacter(player) == team)
            SendToPlayer(PackKind(MSG_SC_TANGO_CANCEL_DOMINATION, m_nKind), player->m_hObject);
    }
}

// DominationWaveCreepState calls this once neither team has anybody inside. Otherwise
// IdleWaveCreepState::Enter would go straight back to Domination, and the cancel would follow the
// new start message.
void WaveCreep::CancelToIdle(int team) {
    ChangeMainState(kCreepIdle);
    SendToTeam(PackKind(MSG_SC_TANGO_CANCEL_DOMINATION, m_nKind), team);
}

void WaveCreep::SendCancelDestroy() const { SendToClient(PackKind(MSG_SC_TANGO_CANCE_DESTORY, m_nKind), {}); }

// The owner must be known by now; DominationWaveCreepState::Update sets it before it changes to
// Score.
void WaveCreep::SendDominated(float scoringTime) const {
    SendToClient(Pack(MSG_SC_TANGO_DOMINATED, GAMEPROTO_SC_DOMINATED_TANGO{.m_nTeam = m_nOwnerTeam,
                                                                           .m_nKind = m_nKind,
                                                                           .m_fScoringTime = scoringTime,
                                                                           .m_nVolume = m_hVolume.id}),
                 {});
}

// Written field by field, so order and widths are the format that a reader must match: the kind
// takes 32 bits here but 16 in PackKind. The owner is the team that loses the creep, the acting
// team the one that destroyed it.
void WaveCreep::SendDestroyed() const {
    MessageWriter message = Pack(MSG_SC_TANGO_DOMINATION_DESTROYED);
    message.WriteBits(static_cast<std::uint32_t>(m_nOwnerTeam), 32);
    message.WriteBits(1, 1);
    message.WriteBits(m_hVolume.id, 32);
    message.WriteBits(static_cast<std::uint32_t>(m_nKind), 32);
    message.WriteBits(static_cast<std::uint32_t>(m_nActingTeam), 32);
    SendToClient(message, {});
}

// Goes to teams 0 and 1 alone, so a player with another team number doesn't get it, unlike with
// kEverybody.
void WaveCreepBuff::SendPauseDestroy(float elapsed, float duration) const {
    GAMEPROTO_SC_PAUSE_TANGO_DOMINATION pause{
        .m_fElapsed = elapsed, .m_fDuration = duration, .m_bDestroyed = true, .m_nKind = GetKind()};
    const MessageWriter message = Pack(MSG_SC_TANGO_PAUSE_DESTORY, pause);
    for (const int team : {0, 1}) SendToTeam(message, team);
}
