// All checks of one player together, from his arrival to the match's end.

#include "cheat/checks.h"
#include "player/player_obj.h"
#include "shell/room_info.h"

// Sets up the checks that keep data for a player. The user position record is set up first, then
// reset for the player's present checker, and only then are its parameters sent. The other
// parameters go out through SendCheckParameters.
void InitPlayerChecks(CPlayerObj* player) {
    HackWallHack::InitPlayer(player);
    HackDamageHack::InitPlayer(player);
    HackAnim::Init(player);
    HackC4Kit::InitAnims(player, GetGameType());
    HackEscapeWarp::InitPlayer(player);
    HackCheckUserPosition::InitPlayer(player);
    HackCheckUserPosition::ResetRecord(player, player->m_nChecker);
    HackCheckUserPosition::SendHackParameters(player);
    HackEarth::InitPlayer(player);
    HackEdit::InitPlayer(player);
    HackKnife::InitPlayer(player);
}

// Starts the records afresh under the given checker. The wall, damage, edit and knife checks are
// left alone, and nothing is sent to the client; ChangeChecker and SendCheckParameters do that.
void ResetPlayerChecks(CPlayerObj* player, std::uint8_t checker) {
    HackFullbag::Reset(player);
    HackC4Kit::Reset(player);
    HackMoveSpeed::Reset(player);
    HackAttackSpeed::Reset(player);
    HackAnim::Reset(player);
    HackEscapeWarp::OnRespawn(player);
    HackFlashBang::Reset(player);
    HackCheckUserPosition::ResetRecord(player, checker);
    HackEarth::SetChecker(player, checker);
    HackHidden::Reset(player);
    HackGacha::Reset(player);
    HackAutoAim::Reset(player);
    HackKnockBack::Reset(player);
    HackSoccer::Reset(player);
}

// Only the wall, damage and hidden checks take the elapsed seconds, so each stretch of time must
// be passed once; a repeated call would count it twice.
void UpdatePlayerChecks(CPlayerObj* player, float seconds) {
    HackWallHack::AddTime(player, seconds);
    HackDamageHack::AddTime(player, seconds);
    HackAnim::Update(player);
    HackFlashBang::Update(player);
    HackHidden::Update(player, seconds);
    HackKnockBack::Detect(player);
}

void SendCheckParameters(CPlayerObj* player) {
    HackCheckUserPosition::SendHackParameters(player);
    HackEarth::SendHackParameters(player);
    HackWallHack::SendHackParameters(player);
    HackEscapeWarp::SendHackParameters(player);
}

// For a player who is put in a new place, so that the jump is not measured as movement. The new
// position is set before the user position check is reset, and the checker stays the same.
void RestartPlaceChecks(CPlayerObj* player, const LTVector& position) {
    HackEscapeWarp::OnRespawn(player);
    HackMoveSpeed::Reset(player);
    HackCheckUserPosition::SetRespawnPosition(player, position);
    HackCheckUserPosition::Reset(player);
}

// Both records get the new checker before any parameters are sent, so the sending already works
// with the new one.
void ChangeChecker(CPlayerObj* player, std::uint8_t checker) {
    HackCheckUserPosition::ResetRecord(player, checker);
    HackEarth::SetChecker(player, checker);
    HackCheckUserPosition::SendHackParameters(player);
    HackEarth::SendHackParameters(player);
}
