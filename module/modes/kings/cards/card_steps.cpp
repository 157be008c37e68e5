/*
 * Helpers that turn script values and numbered level objects into points and handles, and that
 * tell the clients about jump spots. Lookups that need something write a log line when it is
 * missing and still return, so the caller has to cope with null or an empty list.
 */
#include "modes/kings/cards/card_steps.h"

#include "data/text_values.h"
#include "engine/object.h"
#include "modes/kings/rule.h"
#include "protocol/kings_missions.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <string>

// A list longer than 511 characters is cut there, even in the middle of a number.
void ReadMissionPoints(const std::string& scriptValue, std::vector<int>& points) {
    constexpr std::size_t kLongestList = 511;  // characters
    std::string list;
    if (GetScriptString(scriptValue, list)) points = ParseIntList(list.substr(0, kLongestList));
}

const KingsMapPointRecord* FindMissionPoint(int point) {
    const KingsMapPointRecord* const place = FindKingsPoint(point);
    if (!place) PrintLog(PrintLevel::Error, "A mission needs the point %d, which the level doesn't have", point);
    return place;
}

// Name and number are simply joined: "CSubGravityZoneSpot" and 3 look for "CSubGravityZoneSpot3".
std::vector<HOBJECT> FindMissionObjects(std::string_view name, int number, std::size_t most) {
    std::vector<HOBJECT> found = g_pServer->FindObjects(std::string(name) + std::to_string(number));
    if (found.size() > most) found.resize(most);
    return found;
}

std::vector<HOBJECT> NeedMissionObjects(std::string_view name, int number, std::size_t most) {
    std::vector<HOBJECT> found = FindMissionObjects(name, number, most);
    if (found.empty())
        PrintLog(PrintLevel::Error, "A mission needs the object \"%s%d\", which the level doesn't have", name, number);
    return found;
}

void ShowMissionObject(HOBJECT object, bool shown) {
    constexpr std::uint32_t kFlags = kFlagVisible | kFlagSolid;
    // The mask names both flags, so hiding clears the two and leaves the object's other flags
    // alone.
    g_pCommon->SetFlags(object, FlagWord::Main, shown ? kFlags : 0, kFlags);
}

void SendJumpSpots(int set, std::size_t most) {
    GAMEPROTO_SC_KINGS_OBJECT_CREATE_DEATHJUMP_LEVEL notice{.m_nSpotSet = set};
    for (const HOBJECT spot : FindMissionObjects("CSubGravityZoneSpot", set, most))
        g_pServer->GetPosition(spot, notice.m_Spots.emplace_back());
    // The rule keeps the same list that the clients get. An empty one replaces the spots of an
    // earlier layout.
    GameRule_KingsMode::GetInstance().m_JumpSpots.assign(notice.m_Spots.begin(), notice.m_Spots.end());
    SendToClient(Pack(MSG_SC_KINGS_OBJECT_CREATE_DEATHJUMP_LEVEL, notice), {});
}
