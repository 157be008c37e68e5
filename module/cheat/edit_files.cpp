// Files of clients that differ from the server's.

#include "cheat/edit_tools.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "protocol/cheat.h"
#include "protocol/player.h"
#include "protocol/weapon.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>
#include <string>

namespace {

// Only this many leading characters of a checksum are compared and logged.
constexpr std::size_t kChecksumLength = 16;
constexpr int kMostChecksums = 8;
constexpr int kUncheckedRecords = 2;  // the last ones of the resource list
constexpr std::size_t kMostListBytes = 8192;
constexpr std::size_t kMostLetters = 150;  // of a log line

using ResourceValue = std::uint16_t;
constexpr std::size_t kRecordValues = GAMEPROTO_CS_CHECK_TEX::kRecordValues;

/// Whether our file is another one than the client's. A file without a checksum is like any other.
bool IsDifferent(std::string_view own, std::string_view client) {
    // substr from 0 accepts shorter strings, so a missing checksum of the client differs from any
    // that we have.
    return !own.empty() && own.substr(0, kChecksumLength) != client.substr(0, kChecksumLength);
}

// The place is the index in the target list or the weapon slot, depending on the offence. The
// weapon may be null; the file name is then empty.
void LogDifference(EditOffence offence, int weaponId, std::size_t place, std::string_view checksum,
                   const WeaponBute* weapon) {
    PrintLogMsg(kLogWrongChecksum, GetEditOption().m_nCode, offence, weaponId, place,
                checksum.substr(0, kChecksumLength), weapon ? weapon->PViewSkinFileName.View() : std::string_view());
}

/// Weapons that have just been given to the player, and rooms that give everybody the same.
bool MayLookDifferent(const CPlayerObj& player, std::uint16_t weaponId, std::string_view checksum) {
    // For a weapon of the sack only a missing checksum is excused, not a wrong one. The other two
    // cases excuse any difference.
    return (checksum.empty() && player.IsWearSackWeapon(weaponId)) || player.m_nCharacterWeapon != kNoWeapon ||
           IsThrowingAxeRoom();
}

// The record count comes from the length of the whole file, but the values stop at kMostListBytes,
// so a long file has more records than values to fill them.
struct ResourceList {
    std::vector<ResourceValue> values;
    int records = 0;
};

std::optional<ResourceList> ReadResourceList() {
    const auto file = g_pServer->OpenDataFile("RezList.bin");
    if (!file) return {};
    const std::size_t length = file->Length();
    // 8192 bytes make at most 4096 values of two bytes; an odd last byte is dropped.
    ResourceList list{.values = std::vector<ResourceValue>(std::min(length, kMostListBytes) / sizeof(ResourceValue)),
                      .records = static_cast<int>(length / (sizeof(ResourceValue) * kRecordValues))};
    // Shrinks the list to what was really read. Without this, a short read would leave zeros at
    // the end that look like differences.
    list.values.resize(file->Read(list.values.data(), list.values.size() * sizeof(ResourceValue)) /
                       sizeof(ResourceValue));
    return list;
}

/// Where the lists differ, in records and tenths. False when they don't.
bool LogDifferences(const ResourceList& own, const GAMEPROTO_CS_CHECK_TEX& message) {
    // Of 12 own records 10 are compared. With a single one, 1 - 2 is raised to 0 before it becomes
    // unsigned, where -1 would be huge. The client's records and the values we hold limit the loop
    // as well.
    const std::size_t records =
        std::min<std::size_t>(std::max(own.records - kUncheckedRecords, 0), message.m_Records.size());
    const std::size_t count = std::min(records * kRecordValues, own.values.size());
    std::string places;
    bool isDifferent = false;
    for (std::size_t i = 0; i < count; ++i) {
        if (own.values[i] == message.m_Records[i / kRecordValues][i % kRecordValues]) continue;
        isDifferent = true;
        // The place is the value's index divided by ten: value 37 appears as "3.7/".
        places += FormatString("%.1f/", static_cast<double>(i) * 0.1);
        // The line is cut after the place that makes it too long, so it may exceed kMostLetters by
        // that one entry.
        if (places.size() <= kMostLetters) continue;
        PrintLog(PrintLevel::Information, "[31_9]rez error:%s", places);
        places.clear();
    }
    if (isDifferent) PrintLog(PrintLevel::Information, "[31_9]rez bin error:%s", places);
    return isDifferent;
}

}  // namespace

void HackEdit::SendTargets(CPlayerObj* player, GAMEPROTO_SC_PLAYERIN& message) {
    if (!IsCheckActiveFor(GetEditOption(), player)) return;
    const auto& targets = GetEditOption().m_Target;
    // Searches from the back for the last name that isn't empty; base() points just behind it.
    // Empty names at the end are left out, but those in between stay, or the later places would
    // shift: a, "", b, "" is sent as a, "", b. If all are empty, nothing is sent.
    const auto last = std::find_if(targets.rbegin(), targets.rend(), [](const auto& name) { return !name.empty(); });
    message.m_EditCheckTargets.assign(targets.begin(), last.base());  // the answer names them by their places
}

// Relies on the order that SendTargets gave: checksum i answers target i. The first difference is
// reported and ends the check, so one message brings one report at most.
void HackEdit::CheckTargetChecksums(CPlayerObj* player, const GAMEPROTO_CS_CHECK_TEX& message) {
    if (!IsCheckActiveFor(GetEditOption(), player) || player->m_bHackReported) return;
    const auto& targets = GetEditOption().m_Target;
    for (std::size_t i = 0; i < std::min(targets.size(), message.m_Checksums.size()); ++i) {
        const auto own = g_pServer->FileChecksum(targets[i]);
        // If the host can't get a checksum of its own, the whole check ends, including the targets
        // that follow.
        if (!own) return;
        const std::string_view checksum = message.m_Checksums[i];
        if (!IsDifferent(*own, checksum)) continue;
        LogDifference(EditOffence::TargetFile, message.m_nWeaponId, i, checksum, GetWeaponBute(message.m_nWeaponId));
        ReportEdit(*player, EditOffence::TargetFile, false);
        return;
    }
}

void HackEdit::CheckWearSack(CPlayerObj* player, const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    if (!IsCheckActiveFor(GetEditOption(), player) || player->m_bHackReported) return;
    // With too many checksums none is compared; the count is only logged.
    if (request.m_nChecksumCount > kMostChecksums) {
        PrintLogMsg(kLogTooManyChecksums, GetEditOption().m_nCode, EditOffence::WeaponSkin, request.m_nChecksumCount);
        return;
    }
    for (int slot = 0; slot < kWeaponSlots; ++slot) {
        const CWeapon* const weapon = GetWeapon(player->GetWeaponSlotItem(slot));
        // An empty slot, or a weapon without a record, has no skin file to compare.
        if (!weapon || !weapon->m_pRecord) continue;
        const auto own = g_pServer->FileChecksum(weapon->m_pRecord->PViewSkinFileName.View());
        if (!own) return;
        const auto place = static_cast<std::size_t>(slot);
        // A slot for which the client sent nothing gets an empty checksum. That differs from ours,
        // unless MayLookDifferent excuses it.
        const std::string_view checksum =
            place < request.m_Checksums.size() ? std::string_view(request.m_Checksums[place]) : std::string_view();
        if (!IsDifferent(*own, checksum) || MayLookDifferent(*player, weapon->m_nWeaponId, checksum)) continue;
        LogDifference(EditOffence::WeaponSkin, weapon->m_nWeaponId, place, checksum, weapon->m_pRecord);
        ReportEdit(*player, EditOffence::WeaponSkin, false);
        return;
    }
}

// The arrival of the message is the accusation; its contents aren't read.
void HackEdit::OnResourceDuplicate(CPlayerObj* player, const GAMEPROTO_CS_CHECK_TEX& /*message*/) {
    if (IsCheckActiveFor(GetEditOption(), player) && GetEditOption().m_bEnabledCheckRezDupl)
        ReportEdit(*player, EditOffence::DuplicateFile, true);
}

void HackEdit::CheckRezList(CPlayerObj* player, const GAMEPROTO_CS_CHECK_TEX& message) {
    if (!IsCheckActiveFor(GetEditOption(), player) || !GetEditOption().m_bRezBinaryCheck) return;
    const auto own = ReadResourceList();
    // Without a list of its own the host has nothing to compare, so the player isn't blamed.
    if (!own) {
        PrintLog(PrintLevel::Information, "[31_9]Host RezList.bin open failed");
        return;
    }
    const int count = message.m_nRecordCount;
    // The counts are compared first because LogDifferences stops at the shorter list and leaves
    // out the last records: an added or missing record could go unnoticed there.
    if (count != own->records) {
        PrintLog(PrintLevel::Information, "[31_9]rez count error: ClientCount: %d, HostCount: %d", count, own->records);
        ReportEdit(*player, EditOffence::ResourceList, true);
        return;
    }
    if (LogDifferences(*own, message)) {
        PrintLog(PrintLevel::Information, "[31_9]rez ClientCount: %d, HostCount: %d", count, own->records);
        ReportEdit(*player, EditOffence::ResourceList, true);
    } else if (const UserInfo* const user = GetUserInfoSlot(player->tCharacterIndex)) {
        PrintLog(PrintLevel::Information, "[31_9]Rez Binary Check Success: charIdx: %d, charID: %s",
                 player->tCharacterIndex, user->szUserCharname);
    }
}
