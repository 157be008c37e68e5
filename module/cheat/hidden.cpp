// A conversation that every client must keep up: now and then the server asks for the sums of a record, as they are in
// the client's own files.

#include "character/lookups.h"
#include "cheat/check_tools.h"
#include "cheat/options.h"
#include "data/basic_player_info.h"
#include "data/character_type.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/match_course.h"
#include "protocol/presence.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// Asks a client now and then for the sums of one weapon or character record and compares them with
// the server's own. Update runs the clock and lets SendHeartBeat put the question, whose value and
// kind stay in the player's HiddenHackInfo_t until CheckBute settles it. OnHeartBeatAck lowers the
// count of unanswered beats. Update does nothing before CountPacket has counted enough move
// reports since Reset, and CheckOnFire judges a shot by the same count.
enum Offence { kEarlyShot = 0, kNoAnswer = 1, kOtherGameType = 2, kOtherRecord = 3, kNothingSettled = 4 };
enum CheckKind : std::uint8_t { kWeapon = 0, kCharacter = 1 };
// Stands both for no open question and for a player who has nothing to ask about, so no record
// with this number can be asked for.
constexpr std::uint16_t kNothingAsked = 65535;

const CHiddenHackOption& Option() { return GetCheckOption<CHiddenHackOption>(); }

template <std::size_t kCount>
std::uint16_t Sum(const std::array<float, kCount>& values) {
    return UpdateCrc16(0, std::as_bytes(std::span(values)));
}

std::uint16_t GetValue(const CPlayerObj& player, CheckKind kind) {
    if (kind == kWeapon) {
        const CWeapon* const weapon = player.GetActiveWeapon();
        return weapon ? weapon->m_nWeaponId : kNothingAsked;
    }
    const UserInfo* const user = GetUserInfoSlot(player.tCharacterIndex);
    const int type = user ? GetCharacterTypeOfItem(user->tCharItemInfoIndex) : 0;
    return type > 0 ? static_cast<std::uint16_t>(type) : kNothingAsked;
}

/// A new question only when the one before is settled.
void SendHeartBeat(const CPlayerObj& player, HiddenHackInfo_t& info) {
    GAMEPROTO_SC_HEARTBEAT_CHECK question;
    // While a question is open the beat goes out with the message's defaults, and the pending
    // value stays, so that a late answer is still compared with what was asked.
    if (info.m_nPendingValue == kNothingAsked) {
        // In a ghost match a remainder of 2 picks the character: at 3001 ms the question is about
        // the weapon, at 3002 about the character.
        const bool asksCharacter = GetGameType() == kGameTypeGhostMatch && g_pServer->Milliseconds() % 3 > 1;
        const CheckKind kind = asksCharacter ? kCharacter : kWeapon;
        info.m_nCheckKind = question.m_nKind = kind;
        info.m_nPendingValue = GetValue(player, kind);
        if (info.m_nPendingValue != kNothingAsked) question.m_nValue = info.m_nPendingValue;
    }
    SendToClient(Pack(MSG_SC_HEARTBEAT_CHECK, question), player.m_hClient);
}

void Settle(HiddenHackInfo_t& info) {
    info.m_nHeartBeatsSinceCheck = 0;
    info.m_nPendingValue = kNothingAsked;
}

bool IsAbove(int count, int limit) { return limit != -1 && count > limit; }

}  // namespace

HackHidden::ButeChecksum HackHidden::WeaponButeChecksum(std::uint16_t weaponId) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (!weapon) return {};
    // Eight chosen fields, summed as floats in this order. The second sum covers the bytes of the
    // whole record, so the other fields count there.
    const std::uint16_t crc = Sum(std::array{
        static_cast<float>(weapon->WeaponClass), weapon->AmmoDamage, weapon->Range, weapon->DamageFactorByDistance,
        weapon->ShotInterval, weapon->MoveSpeedPenalty, weapon->ReloadAnimRatio, weapon->ChangeWeaponAnimRatio});
    const std::uint16_t checksum = UpdateCrc16(0, std::as_bytes(std::span(weapon, 1)));
    // A sum of 0 becomes 1, since CheckBute takes 0 for an answer without sums.
    return {std::max<std::uint16_t>(crc, 1), std::max<std::uint16_t>(checksum, 1)};
}

HackHidden::ButeChecksum HackHidden::CharacterButeChecksum(std::uint16_t characterType) {
    const BasicPlayerInfoBute* const body = GetBody(GetCharacterTypeBute(characterType));
    if (!body) return {};
    const std::uint16_t crc = std::max<std::uint16_t>(
        Sum(std::array{body->MovementSpeed + 0.1f, body->JumpTime + 0.1f, body->JumpVelocity + 0.1f}), 1);
    return {crc, crc};
}

void HackHidden::Reset(CPlayerObj* player) {
    HiddenHackInfo_t& info = player->m_HiddenHackInfo;
    info.m_fHeartBeat = 0;
    info.m_nPendingValue = kNothingAsked;  // what is still answered belongs to the life before
    info.m_nOffences = info.m_nMoveReports = info.m_nUnanswered = info.m_nHeartBeatsSinceCheck = 0;
}

bool HackHidden::CountPacket(CPlayerObj* player) {
    if (!IsCheckActiveFor(Option(), player) || player->m_bHackReported) return false;
    // Stops at the limit, which is enough for the comparisons in CheckOnFire and Update: with a
    // limit of 5 the sixth report leaves it at 5.
    int& reports = player->m_HiddenHackInfo.m_nMoveReports;
    reports = std::min(reports + 1, Option().m_nMaxSkipCount);
    return true;
}

bool HackHidden::CheckOnFire(CPlayerObj* player, bool respawnAck) {
    if (!IsCheckActiveFor(Option(), player) || player->m_bHackReported || !player->m_pWeapon || !player->m_bAlive)
        return false;
    HiddenHackInfo_t& info = player->m_HiddenHackInfo;
    // A shot passes while the count is still short or once the respawn is acknowledged; a full
    // count without that makes it an early one.
    if (info.m_nMoveReports < Option().m_nMaxSkipCount || respawnAck) return false;
    return ReportOptionHack(Option(), player, kEarlyShot, info.m_nOffences);
}

bool HackHidden::Update(CPlayerObj* player, float seconds) {
    const CHiddenHackOption& option = Option();
    if (!IsCheckActiveFor(option, player) || !player->m_hClient || player->m_bHackReported || !IsRoundRunning())
        return false;
    HiddenHackInfo_t& info = player->m_HiddenHackInfo;
    if (info.m_nMoveReports < option.m_nMaxSkipCount || info.m_fHeartBeat < 0) return false;
    info.m_fHeartBeat += seconds;
    if (info.m_fHeartBeat <= option.m_fHeartBeatIntervalTime) return false;

    SendHeartBeat(*player, info);
    info.m_fHeartBeat = 0;
    // Goes up with each beat and down with each answer. With a limit of 3 the fourth beat in a row
    // without an answer is reported.
    ++info.m_nUnanswered;
    // Without a weapon in hand there was nothing to ask about.
    if (info.m_nPendingValue != kNothingAsked) ++info.m_nHeartBeatsSinceCheck;
    if (IsAbove(info.m_nUnanswered, option.m_nHeartBeatCheckMaxCount))
        return ReportOptionHack(option, player, kNoAnswer, info.m_nOffences);
    // A client may answer each beat and still leave the sums out. This count falls back only in
    // Settle or Reset, so it catches a question that stays open.
    return IsAbove(info.m_nHeartBeatsSinceCheck, option.m_nButeCheckMaxCount) &&
           ReportOptionHack(option, player, kNothingSettled, info.m_nOffences);
}

void HackHidden::OnHeartBeatAck(CPlayerObj* player, int gameType) {
    if (!player || !IsRoundRunning()) return;
    HiddenHackInfo_t& info = player->m_HiddenHackInfo;
    // Held at 0, so that surplus answers can't make up for later silence.
    info.m_nUnanswered = std::max(info.m_nUnanswered - 1, 0);
    if (gameType != GetGameType()) ReportOptionHack(Option(), player, kOtherGameType, info.m_nOffences);
}

void HackHidden::CheckBute(CPlayerObj* player, const GAMEPROTO_CS_HEARTBEAT_ACK& message) {
    if (!IsCheckActiveFor(Option(), player)) return;
    HiddenHackInfo_t& info = player->m_HiddenHackInfo;
    if (message.m_nCrc == 0 || message.m_nChecksum == 0) {
        // An answer without sums closes the question when the player is out of play; otherwise it
        // stays open and the beats go on counting.
        if (!IsInPlay(*player)) Settle(info);
        return;
    }
    const std::uint16_t asked = info.m_nPendingValue;
    if (asked == kNothingAsked) {
        PrintLog(PrintLevel::Information,
                 "[28_4Log] charIndex: %d, charCallName: %s, nCheckType: %d, tCurWeaponType: %d ",
                 player->tCharacterIndex, player->GetName(), info.m_nCheckKind, -1);
        return;
    }
    const ButeChecksum own = info.m_nCheckKind == kWeapon ? WeaponButeChecksum(asked) : CharacterButeChecksum(asked);
    if (Option().m_bCheckBute && own != ButeChecksum{message.m_nCrc, message.m_nChecksum}) {
        PrintLog(PrintLevel::Information, "[28_3 Log]tCurWeaponType:%d", asked);
        PrintLog(PrintLevel::Information, "[28_3 Log]HostCRC:%d, HostChecksum:%d\n", own.m_nCrc, own.m_nChecksum);
        PrintLog(PrintLevel::Information, "[28_3 Log]ClientCRC:%d, ClientChecksum:%d\n", message.m_nCrc,
                 message.m_nChecksum);
        ReportOptionHack(Option(), player, kOtherRecord, info.m_nOffences);
    }
    // Settles after a mismatch too, so one question is reported once at most and the next beat may
    // ask anew.
    Settle(info);
}
