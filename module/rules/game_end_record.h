// What the end-of-match report says of each player, for everybody who ends a match.
#pragma once

#include <cstddef>
#include <cstdint>

class CCharacter;
struct GameEndImage;
struct GAMEPROTO_SS_GAMEEND;
struct UserInfo;

/// Who has the slot now. Null also while his predecessor, who was reported when he lost it, still has his line open.
const CCharacter* FindReportedCharacter(int slot);

/// The slot of whoever has done the most damage for each of his deaths, 255 for nobody.
std::uint8_t FindReportedBestPlayer();

/// Whoever plays in the slot; or a user of a resumed match who hasn't come back, as he was then.
void FillReportSlot(GameEndImage& report, int slot);

// The same in parts, for rules that report something else beside them.

void FillReportUser(GameEndImage& report, int slot, const UserInfo& user);
void FillReportCounters(GameEndImage& report, int slot, const CCharacter& character);  ///< all but what he has earned
void FillReportEarnings(GameEndImage& report, int slot, const CCharacter& character, const UserInfo& user);

/// Of another report only these: CopySlot(report, usual, slot, &GameEndImage::m_nKills, …)
template <class... Fields>
void CopySlot(GameEndImage& to, const GameEndImage& from, int slot, Fields GameEndImage::*... fields) {
    const auto index = static_cast<std::size_t>(slot);
    (((to.*fields)[index] = (from.*fields)[index]), ...);
}

/// What each weapon of the slot has killed. With a user the log names him.
void LogReportedWeaponKills(const GameEndImage& report, int slot, const UserInfo* user = nullptr);

/// The shots of the reported users count anew from now on.
void ClearReportedShots(const GameEndImage& report);

// Whoever ends a match sends its report with these two, in this order. Each lets one through for each match.

void SendGameEndToClients(GAMEPROTO_SS_GAMEEND& report);    ///< those who come later get it as well
void SendGameEndToServerApp(GAMEPROTO_SS_GAMEEND& report);  ///< the match is over then
