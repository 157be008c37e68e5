/*
 * Turns script tables into timed drops of boxes on the level's markers. OnCreated reads the tables
 * once; their events refer to lists of markers and of items by number. During a match OnNotice
 * keeps level, state and core loss in m_Match, and Update tests the events against them. A due
 * event goes to ScheduleDrop, which queues landings there, and Land later spawns each box and
 * tells the clients. The classes at the end only change where the tables are read from and whether
 * a match has states.
 */
#include "modes/defence/systems/care_packages.h"

#include "ai/level/drop_box_handler.h"
#include "data/text_values.h"
#include "protocol/defence_aid.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/map_kinds.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/start_point.h"

#include <algorithm>
#include <string_view>
#include <utility>

namespace {

constexpr int kMostRows = 1000;  // a count may be beyond all sense

/// Null when the level hasn't got it.
GameStartPoint* FindMarker(int number) {
    // Pads to two digits: 3 looks for "ItemBox03", 12 for "ItemBox12".
    return FindObject<GameStartPoint>(FindFirstObject(FormatString("ItemBox%02d", number)));
}

// Asked twice for a package: ScheduleDrop chooses among free markers, and Land asks again, since
// another box may have come during the wait.
GameStartPoint* FindFreeMarker(int number) {
    GameStartPoint* const marker = FindMarker(number);
    return marker && !marker->IsBoxOccupied() ? marker : nullptr;
}

/// What the items of the lists are: special weapons, by their rows in the host table, or fuel alone.
BoxGroup MakeBox(int item) {
    // Indexed by item: 1 to 4 give rows 11 to 14, 6 and 7 give 15 and 16. The 0 at place 5 is a
    // mere filler, as fuel is handled before the table is used.
    constexpr int kFuel = 5, kSpecialWeapons[] = {0, 11, 12, 13, 14, 0, 15, 16};
    BoxGroup box{.count = 1, .valueA = 2, .valueB = 0.01f};
    if (item == kFuel) {
        box.kinds = {kBoxOfMode};
    } else if (item > 0 && item < static_cast<int>(std::size(kSpecialWeapons))) {
        box.kinds = {kBoxSpecialWeapon};
        box.specials = {kSpecialWeapons[item]};
    }
    // An item outside 1 to 7 leaves `kinds` empty, and Land then spawns no box for it.
    return box;
}

/// Nothing when the marker has got another box meanwhile.
void Land(int number, int item) {
    const GameStartPoint* const marker = FindFreeMarker(number);
    if (!marker) return;
    GAMEPROTO_SC_AI2MODE_CAREPACKAGE_APPEAR notice{
        .m_hMarker = marker->m_hObject, .m_nMarker = number, .m_nItem = static_cast<std::uint16_t>(item)};
    g_pServer->GetPosition(marker->m_hObject, notice.m_vPosition);
    g_pServer->GetRotation(marker->m_hObject, notice.m_rRotation);
    const bool isBattleShip = GetCurrentMapKind() == kMapKindBattleShip;
    ReadScriptValues(
        {{isBattleShip ? "AI2BattleShipDropBox_DropBoxModelAppearTime" : "AI2DropBox_DropBoxModelAppearTime",
          &notice.m_fBoxTime},
         {"AI2DropBox_AirPlaneModelAppearTime", &notice.m_fPlaneTime}});
    BoxGroup box = MakeBox(item);
    // The marker is the group's only spot, so that the box belongs to the same place as the
    // notice.
    box.spots = {{marker->m_hObject, g_pServer->ObjectName(marker->m_hObject)}};
    if (AIDropBoxHandler* const boxes = GetDropBoxHandler(); boxes && !box.kinds.empty()) boxes->SpawnBoxGroup(box);
    SendToClient(Pack(MSG_SC_AI2MODE_CAREPACKAGE_APPEAR, notice), {});
}

}  // namespace

// --- Lists

bool CAI2CarePackageDropEvent::Parse(const std::string& row) {
    // A row for round time holds trigger, level, seconds and five common numbers, 8 fields in all;
    // one for the core holds trigger, percent and the same five, so 7. After false the event may
    // be half filled and must be dropped, as OnCreated does.
    const std::vector<std::string_view> fields = SplitList(row);
    m_nTrigger = fields.empty() ? 0 : ParseInt(fields[0]);
    if (m_nTrigger != kRoundTime && m_nTrigger != kCoreHP) return false;
    std::size_t next = m_nTrigger == kRoundTime ? 3 : 2;
    if (fields.size() < next + 5) return false;
    if (m_nTrigger == kRoundTime) {
        m_nLevel = ParseInt(fields[1]);
        m_fTime = static_cast<float>(ParseReal(fields[2]));
    } else {
        // The scripts give percent, IsDue compares shares: 50 becomes 0.5.
        m_fCoreShare = static_cast<float>(ParseReal(fields[1]) / 100);
    }
    for (int* const value : {&m_nState, &m_nMarkerList, &m_nItemList, &m_nMinimum, &m_nMaximum})
        *value = ParseInt(fields[next++]);
    return true;
}

// The canyon's tables are members of a script class. Managers that keep theirs elsewhere override
// this and ReadText together, since ReadRows uses both for one table.
bool CAI2CarePackageManager::ReadCount(const std::string& name, int& out) const {
    return GetScriptClassInt("AI3DezivIdovurDropBox", name, out);
}

bool CAI2CarePackageManager::ReadText(const std::string& name, std::string& out) const {
    return GetScriptClassString("AI3DezivIdovurDropBox", name, out);
}

/// Names those that `read` can't use.
template <class Read>
void CAI2CarePackageManager::ReadRows(const std::string& name, Read&& read) const {
    int count = 0;
    ReadCount(name + "Count", count);
    // A missing row is skipped silently, a refused one is logged, and the rest still load. The
    // others keep their own numbers, so references between the tables hold.
    for (int number = 1; number <= std::min(count, kMostRows); ++number) {
        std::string text;
        const std::string row = name + std::to_string(number);
        if (ReadText(row, text) && !read(number, text))
            PrintLog(PrintLevel::Error, "Care packages: %s isn't a whole row: \"%s\"", row, text);
    }
}

std::map<int, std::vector<int>> CAI2CarePackageManager::ReadLists(const std::string& name) const {
    std::map<int, std::vector<int>> lists;
    ReadRows(name, [&](int number, const std::string& text) {
        // Empty lists must not get in: ScheduleDrop takes a remainder by the size of an item list.
        std::vector<int> list = ParseIntList(text);
        return !list.empty() && lists.emplace(number, std::move(list)).second;
    });
    return lists;
}

void CAI2CarePackageManager::OnCreated() {
    m_MarkerLists = ReadLists("DropPositionList");
    m_ItemLists = ReadLists("DropItemList");
    // The row's number is also what m_setFired remembers an event by.
    ReadRows("DropEvent", [this](int number, const std::string& text) {
        CAI2CarePackageDropEvent event;
        return event.Parse(text) && m_Events.emplace(number, event).second;
    });
}

// --- The course of a match

void CAI2CarePackageManager::OnNotice(std::uint32_t code, MessageReader notice) {
    switch (code) {
        case kNoticeLevel: m_Match.m_nLevel = Unpack<LevelNotice>(notice).m_nLevel; break;
        case kNoticeCoreDamage: {
            const auto core = Unpack<CoreDamageNotice>(notice);
            // Keeps a limit of 0 out of the division. A total of 300 against a limit of 1000 gives
            // a loss of 0.3.
            if (core.m_nLimit > 0)
                m_Match.m_fCoreLoss = static_cast<float>(core.m_nTotal) / static_cast<float>(core.m_nLimit);
            break;
        }
        case kNoticeStageChange:
            // Without states a match stays in state 1, so events for state 2 never come due on
            // such a map.
            if (HasStates()) m_Match.m_nState = 2;
            break;
        default: break;
    }
}

// An event for the core is due once what is left is no more than its share: with a loss of 0.6,
// 0.4 is left, which meets a share of 0.5. A loss of 0 never counts, so even a share of 1 waits
// for the first damage. An event for a round needs that very level and is missed if the level
// passes before its time.
bool CAI2CarePackageManager::IsDue(const CAI2CarePackageDropEvent& event) const {
    if (event.m_nState != 0 && event.m_nState != m_Match.m_nState) return false;
    if (event.m_nTrigger == CAI2CarePackageDropEvent::kRoundTime)
        return event.m_nLevel == m_Match.m_nLevel && g_pRoundMgr && g_pRoundMgr->m_fRoundPlayTime2 >= event.m_fTime;
    return event.m_fCoreShare != 0 && m_Match.m_fCoreLoss != 0 && 1 - m_Match.m_fCoreLoss <= event.m_fCoreShare;
}

void CAI2CarePackageManager::Update(float seconds) {
    for (const auto& [number, event] : m_Events)
        if (!m_Match.m_setFired.contains(number) && IsDue(event)) {
            // Marked whatever ScheduleDrop makes of it: an event that finds no free marker is
            // spent and isn't tried again.
            m_Match.m_setFired.insert(number);
            ScheduleDrop(event);
        }
    // Collected first and landed after the queue is cleaned up, so that Land doesn't call out
    // while the queue is being changed. Landings queued just above are looked at too, so one with
    // no wait lands in this same tick.
    std::vector<CarePackageMatch::Landing> due;
    std::erase_if(m_Match.m_Landings, [&](CarePackageMatch::Landing& landing) {
        if (landing.wait > 0 && (landing.wait -= seconds) > 0) return false;
        due.push_back(landing);
        return true;
    });
    for (const CarePackageMatch::Landing& landing : due) Land(landing.marker, landing.item);
}

/// The first package lands at once, each further one a second later.
void CAI2CarePackageManager::ScheduleDrop(const CAI2CarePackageDropEvent& event) {
    // The upper end is raised to the minimum if it lies below: 3 and 1 always give 3.
    const int wanted = GetRandomInt(event.m_nMinimum, std::max(event.m_nMinimum, event.m_nMaximum));
    const auto markers = m_MarkerLists.find(event.m_nMarkerList), items = m_ItemLists.find(event.m_nItemList);
    if (wanted <= 0 || markers == m_MarkerLists.end() || items == m_ItemLists.end()) return;
    std::vector<int> free = markers->second;
    // Works on a copy, as the map's own list must stay whole for later events.
    std::erase_if(free, [](int number) { return !FindFreeMarker(number); });
    if (free.empty()) return;
    Shuffle(free);
    // Each marker gets one package at most: if 4 are wanted and 2 markers are free, 2 come. The
    // shuffle makes the first ones a random choice.
    const int count = std::min(wanted, static_cast<int>(free.size()));
    for (int i = 0; i < count; ++i) {
        // Drawn anew for each package, so several may hold the same item.
        const int item = items->second[static_cast<std::size_t>(Rand()) % items->second.size()];
        m_Match.m_Landings.push_back({free[static_cast<std::size_t>(i)], item, static_cast<float>(i)});
    }
    // Sent once for the whole drop, and not at all when nothing was queued.
    SendToClient(Pack(MSG_SC_AI2MODE_CAREPACKAGE_SHOW_UI), {});
}

// --- The maps

namespace {

/// Its lists are no members of a table: a prefix tells them apart.
class DefenceCarePackageManager : public CAI2CarePackageManager {
public:
    // The prefix goes before the whole name: "AI2Shipyard" makes "AI2ShipyardDropItemListCount"
    // and "AI2ShipyardDropItemList1".
    explicit DefenceCarePackageManager(const char* prefix) : m_strPrefix(prefix) {}

private:
    bool ReadCount(const std::string& name, int& out) const override { return GetScriptInt(m_strPrefix + name, out); }
    bool ReadText(const std::string& name, std::string& out) const override {
        return GetScriptString(m_strPrefix + name, out);
    }

    const std::string m_strPrefix;
};

/// Of both forms of that map.
struct CAI2CarePackageManager_BrokenStationHard : DefenceCarePackageManager {
    CAI2CarePackageManager_BrokenStationHard() : DefenceCarePackageManager("AI2BrokenStationHard") {}
};

struct CAI2CarePackageManager_BattleShip : DefenceCarePackageManager {
    CAI2CarePackageManager_BattleShip() : DefenceCarePackageManager("AI2BattleShip") {}
};

struct CAI2CarePackageManager_Shipyard : DefenceCarePackageManager {
    CAI2CarePackageManager_Shipyard() : DefenceCarePackageManager("AI2Shipyard") {}
    // Lets a change of the stage move the match to state 2, so this map's events can be tied to
    // one part of it.
    bool HasStates() const override { return true; }
};

}  // namespace

REGISTER_CLASS(CAI2CarePackageManager);
REGISTER_CLASS(CAI2CarePackageManager_BrokenStationHard);
REGISTER_CLASS(CAI2CarePackageManager_BattleShip);
REGISTER_CLASS(CAI2CarePackageManager_Shipyard);
