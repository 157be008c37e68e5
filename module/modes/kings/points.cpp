/*
 * Works out what an award is worth and keeps it pending at the character until the stage logic
 * commits or clears it. The worth of each kind comes from the scripts, and a mission can replace
 * the two values for its success and failure. Awards pass through AddPoints, which applies the
 * ratio of a random mission and the optional limit. Committing goes through the characters first
 * and then sends one notice with everybody's points, while clearing sends nothing.
 */
#include "modes/kings/points.h"

#include "modes/kings/kings.h"
#include "protocol/kings.h"
#include "script/script_host.h"
#include "shell/capped_sum.h"
#include "shell/senders.h"

#include <algorithm>
#include <string>

namespace {

/// In the order of KingsPointKind.
constexpr const char* kValueNames[kKingsPointKinds] = {
    "None",         "SelectionCommander", "UserKill",           "MissionSuccess", "MissionFail",
    "BlockSuccess", "FreeKill",           "BlockKingCandidate", "KingUserKill",   "FollowerAttacked"};

}  // namespace

CKingsPointMgr& CKingsPointMgr::GetInstance() {
    static CKingsPointMgr book;
    return book;
}

void CKingsPointMgr::ReadPointValues() {
    std::vector<ScriptValue> values{{"Kings_Point_RandomMissionRatio", &m_fRandomMissionRatio},
                                    {"Kings_Point_LimitedPoint", &m_nLimit}};
    // The kind is the index into both arrays, so kValueNames must keep the order of the enum. Kind
    // 3, for example, reads Kings_Point_MissionSuccess into m_nValues[3].
    for (std::size_t kind = 0; kind < m_nValues.size(); ++kind)
        values.push_back({std::string("Kings_Point_") + kValueNames[kind], &m_nValues[kind]});
    ReadScriptValues(values);
}

void CKingsPointMgr::AddPoints(CCharacter* character, int kind, int count, bool limited) {
    if (!character || kind < 0 || kind >= kKingsPointKinds) return;
    // The factor 1.0 makes the product a double, so a large value times a large count can't
    // overflow an int. A negative count is worth nothing.
    double points = 1.0 * m_nValues[static_cast<std::size_t>(kind)] * std::max(count, 0);
    if (m_bRandomMission) points *= m_fRandomMissionRatio;
    // The ratio comes before the limit, and fractions are cut off. A value of 5 with a ratio of
    // 1.5 gives 7.5 and so 7. A value of 100 for a count of 2 with the same ratio gives 300, which
    // a limit of 250 cuts to 250.
    int awarded = TruncateToInt32(points);
    if (limited) awarded = std::min(awarded, m_nLimit);
    SetPendingPoints(character, CappedSum(GetPendingPoints(character), awarded));
    // The success is counted even if the award came to 0.
    if (kind == kKingsPointMissionSuccess) AddMissionSuccess(character);
}

void CKingsPointMgr::SetPointValue(int kind, int value) {
    // Other kinds are ignored and keep what the scripts say. The new value holds until the next
    // call for that kind or the next ReadPointValues.
    if (kind == kKingsPointMissionSuccess || kind == kKingsPointMissionFail)
        m_nValues[static_cast<std::size_t>(kind)] = value;
}

void CKingsPointMgr::CommitPendingPoints() {
    for (CCharacter* const character : GetKingsCharacters()) CommitPoints(character);
    SendPointChange();
}

void CKingsPointMgr::ClearPendingPoints() {
    for (CCharacter* const character : GetKingsCharacters()) SetPendingPoints(character, 0);
}

void CKingsPointMgr::SendPointChange() const {
    GAMEPROTO_SC_KINGS_POINT_CHANGE notice;
    for (const CCharacter* const character : GetKingsCharacters()) {
        // The arrays are indexed by character index, so places without a character keep the
        // notice's defaults.
        notice.m_nPoints[character->tCharacterIndex] = GetKingsPoints(character);
        notice.m_nPendingPoints[character->tCharacterIndex] = GetPendingPoints(character);
    }
    SendToClient(Pack(MSG_SC_KINGS_POINT_CHANGE, notice), {});
}
