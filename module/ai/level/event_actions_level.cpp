// Events that change the level and what its players can do there.

#include "ai/level/drop_box_handler.h"
#include "ai/level/event_actions.h"
#include "ai/level/event_objects.h"
#include "ai/level/map_object_registry.h"
#include "ai/manager/object_manager.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "data/text_values.h"
#include "equipment/special_weapons.h"
#include "modes/wave/creeps/way_points.h"
#include "player/player_obj.h"
#include "protocol/level_events.h"
#include "protocol/object_messages.h"
#include "rules/ai_levels.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/camera_point.h"
#include "world/effect_point.h"
#include "world/sub_zone.h"

#include <algorithm>

// FreeTackles sets this and doesn't take it back. The gauges are filled just once, for those who
// play at that moment.
bool g_bUnlimitedTackle = false;
bool g_bUnlimitedRoundKick = false;

namespace {

/// Variants of TellTargets that aren't in its table.
enum TargetVariant : std::int32_t { kBreakTarget = 2008, kArmTargetsAndDrop = 2200 };

// A variant of TellTargets with the message it sends. doorState 0 means that no state is written
// at all: 2001 sends a use message with 1, 2002 the same message with 2, and 2003 sends a bare
// number.
struct TargetMessage {
    std::int32_t variant;
    ObjectMessage number;
    std::uint8_t doorState = 0;  ///< only in messages to doors
};
constexpr TargetMessage kTargetMessages[] = {
    {2001, kObjectMessageUse, 1},        {2002, kObjectMessageUse, 2},         {2003, kObjectMessageOn},
    {2005, kObjectMessageOff},           {2006, kObjectMessageDamageSiteOn},   {2007, kObjectMessageDamageSiteOff},
    {2009, kObjectMessageEnableTrigger}, {2010, kObjectMessageDisableTrigger}, {kArmTargetsAndDrop, kObjectMessageArm},
    {2201, kObjectMessageArm},           {3300, kObjectMessageDamageableOff},  {3301, kObjectMessageDamageableOn},
    {3302, kObjectMessageSendState},
};

void Tell(const EventRun& run, MessageReader message) {
    for (const HOBJECT target : run.m_Event.m_vecTargets) g_pServer->SendToObject(message, run.m_hSender, target);
}

template <class Act>
void ForEachAIModePlayer(Act act) {
    // Both end slots are included. The cast gives null for an empty slot and for a character who
    // isn't a player, so both are passed over.
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot)
        if (auto* const player = dynamic_cast<CPlayerObj*>(GetCharacterInSlot(slot))) act(*player);
}

}  // namespace

void TellTargets(const EventRun& run) {
    const std::int32_t variant = run.m_Event.m_nParam;
    if (run.m_Event.m_vecTargets.empty()) return;
    if (variant == kBreakTarget) {
        // Breaking works by damage instead of a message, and only on the first target.
        DamageStruct{.m_fDamageAmount = 10000}.Send(run.m_hSender, run.m_Event.m_vecTargets.front());
        return;
    }
    const auto entry = std::ranges::find(kTargetMessages, variant, &TargetMessage::variant);
    // A variant outside the table does nothing.
    if (entry == std::end(kTargetMessages)) return;
    MessageWriter message = Pack(entry->number);
    // The state follows the message number as 8 bits, only where the table has one.
    if (entry->doorState != 0) message.WriteBits(entry->doorState, 8);
    Tell(run, message);
    // 2200 and 2201 send the same message; this switch is the whole difference. Because of the
    // return at the top it stays untouched when the event has no targets.
    if (variant == kArmTargetsAndDrop && g_pAIServerObjectManager) g_pAIServerObjectManager->m_bDropEffectSwitch = true;
}

void TellSwitches(const EventRun& run) {
    switch (run.m_Event.m_nParam) {
        case 2701: return Tell(run, Pack(kObjectMessageUse));
        case 2702: return Tell(run, Pack(kObjectMessageRelease));
        case 2703: return Tell(run, Pack(kObjectMessageToggleSwitch));
        // Unlike TellTargets, an unknown variant still sends each target a message, an empty one.
        default: return Tell(run, MessageWriter());
    }
}

void DestroyTargets(const EventRun& run) {
    constexpr std::int32_t kVariant = 3200;
    if (run.m_Event.m_nParam == kVariant) Tell(run, Pack(kObjectMessageDestroyed));
}

void ChangeZones(const EventRun& run) {
    constexpr std::int32_t kVariant = 3000;
    constexpr std::uint8_t kPriority = 18, kWaterAcceleration = 22;
    if (run.Text(1).empty() || run.m_Event.m_nParam != kVariant) return;
    GAMEPROTO_SC_CHANGE_ZONE_PROPS change;
    change.m_nProperty = static_cast<std::uint8_t>(run.Number(1));
    // The type says which of the two values counts. For any other property both the type and the
    // value keep their defaults, and text 2 isn't read.
    if (change.m_nProperty == kPriority) {
        change.m_nType = GAMEPROTO_SC_CHANGE_ZONE_PROPS::kFloat;
        change.m_fValue = run.Real(2, 0);
    } else if (change.m_nProperty == kWaterAcceleration) {
        change.m_nType = GAMEPROTO_SC_CHANGE_ZONE_PROPS::kFlag;
        // Only the low byte decides: 256 counts as false, 257 as true.
        change.m_bValue = (run.Number(2) & 0xFF) != 0;
    }
    for (const HOBJECT zone : run.m_Event.m_vecTargets) {
        // One notice serves all targets, with only the zone changed between them.
        change.m_hZone = zone;
        CSubZoneMgr::GetInstance().ChangeZoneProps(zone, change, {});
    }
}

void StartCameraShot(const EventRun& run) {
    if (g_pCameraPointMgr) g_pCameraPointMgr->StartFromAction(&run.m_Event, run.m_Event.m_aLinkEventID.front());
}

void ShowEffect(const EventRun& run) {
    if (g_pEffectPointList) g_pEffectPointList->StartEffect(&run.m_Event, run.m_hClient);
}

void ArmBombs(const EventRun& run) {
    const std::vector<std::int32_t> interval = ParseShortList(run.Text(0));
    // Places that the list lacks count as 0: "5" gives 5 and 0.
    const auto at = [&](std::size_t i) { return i < interval.size() ? static_cast<float>(interval[i]) : 0; };
    if (g_pAIMapObjectRegistry)
        g_pAIMapObjectRegistry->ArmBombBreakables(run.m_Event.m_nLevelValue, at(0), at(1), run.Number(2));
}

void BreakBossObjects(const EventRun& run) {
    if (g_pAIMapObjectRegistry) g_pAIMapObjectRegistry->BreakHardBossBreakables(run.Number(0), run.Number(1) != 0);
}

void RenewBoxes(const EventRun& run) {
    // An event without keys leaves the boxes that are there alone.
    if (run.m_Event.m_vecValues.empty()) return;
    if (g_pSpecialWeaponMgr) g_pSpecialWeaponMgr->EraseReleased();
    // The old special boxes go before the new groups come. The other way round, the removal could
    // take new ones with it.
    RemoveSpecialBoxes();
    for (const std::int32_t key : run.m_Event.m_vecValues)
        if (AIDropBoxHandler* const boxes = GetDropBoxHandler())
            boxes->SpawnGroupsByKey(static_cast<std::uint32_t>(key));
}

void FlyHelicopter(const EventRun& run) {
    constexpr int kHelicopterPoint = 1;
    constexpr std::size_t kMost = 30;
    std::vector<int> points;
    // Names are trimmed, so blanks after the commas do no harm, and a name without a point of this
    // type is skipped.
    for (const std::string_view name : SplitList(run.Text(0)))
        if (const WayPoint* const point = WayPointList::GetInstance().FindByTypeAndName(kHelicopterPoint, Trim(name)))
            points.push_back(point->m_nIndex);
    if (points.empty()) return;
    // The limit counts the points found, not the names: 35 names of which 3 are unknown leave 32
    // points, and the first 30 are sent. It also keeps the count within its 8 bits.
    points.resize(std::min(points.size(), kMost));
    MessageWriter notice = Pack(MSC_SC_NJ_CARGO_HELICOPTER);
    notice.WriteBits(static_cast<std::uint32_t>(points.size()), 8);
    for (const int point : points) notice.WriteBits(static_cast<std::uint32_t>(point), 16);
    SendToClient(notice, run.Everybody());
}

// ---- The players

void FreeTackles(const EventRun&) {
    g_bUnlimitedTackle = true;
    // The gauge is filled on the server first, then the player's client is told. FreeRoundKicks
    // works the same way.
    ForEachAIModePlayer([](CPlayerObj& player) {
        player.FillTackleGauge();
        player.SendInitTackle(0);
    });
}

void FreeRoundKicks(const EventRun&) {
    g_bUnlimitedRoundKick = true;
    ForEachAIModePlayer([](CPlayerObj& player) {
        player.FillRoundKickGauge();
        player.SendRoundKickResult(0, true);
    });
}

void BoostRacers(const EventRun& run) {
    // Boosts without end
    RuleHook_RacingHook76(run.m_hClient, run.Number(0) != 0, run.Number(1) != 0, run.Number(2) != 0);
}
