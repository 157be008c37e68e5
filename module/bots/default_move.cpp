// How a bot walks the routes of the map's script. Between two updates it asks for at most a few ways: none may exist.
#include "bots/bot.h"
#include "bots/bot_path_point.h"
#include "bots/jump.h"
#include "bots/map_info.h"
#include "bots/other_bots.h"
#include "bots/states.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "data/weapon_bute.h"
#include "rules/player_records.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/random.h"

#include <algorithm>
#include <string>
#include <utility>

namespace {

constexpr int kCommonClass = AIBotPathScript::kCommonClass;

// The result can be null. NextPath tests it before it calls any step that dereferences it, so a
// new way into those steps needs the same test.
constexpr auto GetScript = AIBotPathScriptManager::GetScript;

// A chance of 30 succeeds on draws 1 to 30. Zero or less cannot succeed and 100 or more cannot
// fail, so sums of a chance and a bonus need no clamping.
bool HappensIn(int percent) { return GetRandomInt(1, 100) <= percent; }

}  // namespace

AIBotState_DefaultMove::AIBotState_DefaultMove(AIServerObject_Bot& bot, AIObjectController_Bot& controller)
    : AIBotState(true, kBotStateDefaultMove, bot, controller) {}

// The route of an earlier stay is kept, and only an unfinished search is dropped. NextPath then
// goes on along it if the bot is still at its point, or looks for a way back.
void AIBotState_DefaultMove::Enter() {
    m_Life.bSearches = false;
    RefreshTeam();
    NextPath();
}

// Looks for enemies and nothing else. The walk goes on only when NextPath is called.
void AIBotState_DefaultMove::Update() {
    if (m_Bot.IsAlive()) TakeEnemyInSight();
}

void AIBotState_DefaultMove::Exit() {
    if (m_Bot.IsAlive()) m_Bot.StopMoving(BotStance::Stand);
}

void AIBotState_DefaultMove::RefreshTeam() { m_Life.m_tMyTeam = GetTeamOfSlotIndex(m_Bot.tCharacterIndex); }

/// Each second, while it stands there, it tries again. The log says it once.
void AIBotState_DefaultMove::GiveUp(PrintLevel level, std::string_view why) {
    constexpr std::uint32_t kRest = 1000;
    // The flag is exchanged, so only the first of several failures in a row is printed.
    // TakeRoutePoint clears it, and a failure after that is told again.
    if (!std::exchange(m_Life.bToldWhy, true)) g_pServer->Print(level, std::string(why));
    m_Life.bSearches = false;
    m_Life.rest.Start(kRest);
}

// One step of the walk. It does nothing without a weapon record, in the air or during the rest
// after a failure. Otherwise it resumes a running search, draws a list for an empty route, goes on
// from a point it has reached, or finds its way back to a route. The second and the last of these
// lead into a new search.
void AIBotState_DefaultMove::NextPath() {
    if (!m_Bot.GetWeaponRecord() || !m_Bot.GetJump()->IsOnLand() || !IsOver(m_Life.rest)) return;
    if (!GetScript())
        return GiveUp(PrintLevel::Error, "[AIBOT] bot path script is null : AIBotState_DefaultMove::NextPath");
    if (m_Life.bSearches) return SearchReachablePoint();
    if (m_Life.route.IsEmpty()) {
        if (!ChooseList()) return;
    } else if (IsAtRoutePoint()) {
        return GoOnAlongRoute();
    } else if (!ReturnToRoute()) {
        return;
    }
    // The search may need several calls. While this flag is set, NextPath comes straight back to
    // it, so the counter and the unreachable points are reset here and not in the search itself.
    m_Life.bSearches = true;
    m_Life.nTries = 0;
    m_Life.unreachable.clear();
    SearchReachablePoint();
}

// ---- Which route

/// Weapons of many kinds have lists of their own. Where there are none, or it doesn't want to, it takes the common
/// ones.
template <class Count>
int AIBotState_DefaultMove::DrawWeaponClass(Count&& count) {
    constexpr int kMostSnipers = 2;  // of a team, that lie in wait
    const int weaponClass = m_Bot.GetWeaponClass(), team = m_Life.m_tMyTeam;
    const bool isSniper = weaponClass == kWeaponClassSniper;
    // Cleared before the test, so a return with the common class leaves it false. Only a sniper
    // that takes lists of its own sets it again.
    m_Life.bOwnLists = false;
    // The chance is drawn last, once lists exist and the limit on snipers is kept. The common
    // class is returned without a look at its count, which may be zero: callers must test that.
    if (count(weaponClass) == 0 || (isSniper && CountBotsWithOwnLists(team) >= kMostSnipers) ||
        !HappensIn(GetScript()->GetWeaponStrategicChance(team, weaponClass)))
        return kCommonClass;
    m_Life.bOwnLists = isSniper;
    return weaponClass;
}

/// If possible one that no bot of its team follows.
bool AIBotState_DefaultMove::ChooseList() {
    constexpr int kMostRepeats = 21;
    RefreshTeam();
    const int team = m_Life.m_tMyTeam;
    const auto count = [team](int weaponClass) { return GetScript()->CountWeaponRoutes(team, weaponClass); };
    const int weaponClass = DrawWeaponClass(count), lists = count(weaponClass);
    // A reference, so each draw below is written straight into the bot's life.
    int& list = m_Life.m_nStrategicAreaType;
    if (lists > 0) list = GetRandomInt(0, lists - 1);
    // With one list there is no choice, and it is shared. With more, a taken list is drawn again
    // up to 21 times; if the last draw is taken as well, the bot logs it and follows that list
    // together with another bot.
    for (int repeats = 0; lists > 1 && IsListIndexTakenByOtherBot(m_Bot.tCharacterIndex, team, list); ++repeats) {
        if (repeats == kMostRepeats) {
            g_pServer->Print(PrintLevel::Error, "[AIBOT] strategic area search loop count 20 over...");
            break;
        }
        list = GetRandomInt(0, lists - 1);
    }
    if (lists > 0 && m_Life.route.Take(GetScript()->GetWeaponRoute(team, weaponClass, list)) && m_Life.route.Begin())
        return true;
    // Leaves nothing of a route that could not be taken or begun, nor of its list number.
    m_Life.route = {};
    m_Life.bOwnLists = false;
    list = -1;
    GiveUp(PrintLevel::Error, "[AIBOT] strategic area count is zero.");
    return false;
}

/// From wherever a fight has led it, by a list through the next area towards the enemies.
bool AIBotState_DefaultMove::ReturnToRoute() {
    RefreshTeam();
    const int team = m_Life.m_tMyTeam;
    const ABMapInfo& map = ABMapInfo::GetInstance();
    const int area = map.GetForwardArea(team, m_Bot.GetPosition());
    // Counts only routes through the area ahead, so DrawWeaponClass may settle on another class
    // here than in ChooseList.
    const auto count = [=](int weaponClass) {
        return GetScript()->CountWeaponRoutesThroughArea(team, weaponClass, area);
    };
    const int weaponClass = DrawWeaponClass(count), lists = count(weaponClass);
    // If no list leads through that area, the bot keeps its old route and its list number. After a
    // change the number is -1, because the one drawn here counts among the routes of this area and
    // is no index for GetWeaponRoute.
    if (lists > 0 &&
        m_Life.route.Take(GetScript()->GetWeaponRouteThroughArea(team, weaponClass, area, GetRandomInt(0, lists - 1))))
        m_Life.m_nStrategicAreaType = -1;
    if (m_Life.route.BeginNear(m_Bot.GetPosition(), map.GetTeamArea(team).direction, !m_Life.bToldWhy)) return true;
    GiveUp(PrintLevel::Information,
           "[Bot] AIBotState_DefaultMove::NextPath() - tpNearestPathPointIndex == def_ABPathPointLinkNone");
    return false;
}

// ---- From point to point

/// Something else may have led it away since it was sent there.
bool AIBotState_DefaultMove::IsAtRoutePoint() const {
    // Both are needed: a bot may be on a path to some other point, or have left the path while the
    // target number still stands.
    return m_Bot.m_Walk.m_bOnPath && m_Bot.m_Walk.m_nTargetPoint == m_Life.route.m_CurPathIndex;
}

// Records the target that IsAtRoutePoint compares later. It also ends the search and lets the next
// failure be logged.
void AIBotState_DefaultMove::TakeRoutePoint(bool jumps) {
    m_Life.bJumps = jumps;
    m_Bot.m_Walk.m_nTargetPoint = m_Life.route.m_CurPathIndex;
    m_Bot.SetOnPath(true);
    m_Life.bSearches = m_Life.bToldWhy = false;
}

void AIBotState_DefaultMove::GoOnAlongRoute() {
    StrategicRoute& route = m_Life.route;
    if (!route.Advance())
        return GiveUp(PrintLevel::Information,
                      "[Bot] AIBotState_DefaultMove::NextPath() - _CheckPathPointIndex == FALSE");
    const AIBotPathScript& script = *GetScript();
    const int from = route.m_OldPathIndex, to = route.m_CurPathIndex;
    const AIBotPathPointData* const start = AIBotPathScriptManager::FindPathPoint(from);
    // The jump needs the bot to stand near the link's start. Elsewhere, or if that point is
    // unknown, it asks for an ordinary way to the far end instead.
    if (script.IsJumpLink({from, to}) && start && m_Bot.IsNear(start->position)) {  // no way may have led there
        m_Bot.JumpToPathPoint(to);
        return TakeRoutePoint(true);
    }
    RefreshTeam();
    const int team = m_Life.m_tMyTeam;
    // With 30 from the script and a bonus of 10, it walks on draws 1 to 40 and runs on the other
    // 60.
    const bool walks = HappensIn(script.GetChanceWalk(team, to) + GetTuning().m_nWalkPathChanceBonus);
    TryGrenade(script.GetChanceGrenadChange(team, to));
    m_Bot.RequestPath(to, walks ? BotStance::Walk : BotStance::Run);
    // No chance jump where either point belongs to a jump link, even if this stretch is not the
    // link itself.
    if (!script.IsJumpLinkPoint(from) && !script.IsJumpLinkPoint(to) &&
        HappensIn(script.GetChanceJump(team, to) + GetTuning().m_nJumpPathChanceBonus))
        m_Bot.JumpToCurrentPoint();
    TakeRoutePoint();
}

void AIBotState_DefaultMove::TryGrenade(int chance) {
    const int bonus = GetTuning().m_nGrenadeChangeChanceBonus;
    // A bonus or a script chance of zero switches this off, whatever the other one says. With a
    // bonus of 20 and a chance of 15 it happens in 35 of 100 cases.
    if (m_Bot.IsHoldingThrowable() || !m_Bot.HasAmmoInSlot(kTargetSlotThrowable1) || bonus <= 0 || chance < 1 ||
        !HappensIn(bonus + chance))
        return;
    m_Bot.TakeWeapon(kTargetSlotThrowable1);
    m_Controller.StartGrenadeDelay();
}

/// Takes the first point of its route to which there is a way. Where there are many without one, it goes on with the
/// next update.
void AIBotState_DefaultMove::SearchReachablePoint() {
    constexpr int kMostWays = 3;      // in one update
    constexpr float kSameFloor = 50;  // a way may end under a point
    int ways = 0;
    // The counter is a member and goes on over several updates. A return from inside the loop
    // doesn't raise it, so the next call begins with the same point.
    for (; m_Life.nTries < kMostTries; ++m_Life.nTries) {
        const int index = m_Life.route.m_CurPathIndex;
        const AIBotPathPointData* const point = AIBotPathScriptManager::FindPathPoint(index);
        if (!point)
            return GiveUp(PrintLevel::Information,
                          "[Bot] AIBotState_DefaultMove::NextPath() - m_CurPathIndex == def_ABPathPointLinkNone");
        // A point can come up again as the route advances. One that is known to be unreachable
        // costs a try, but no further request for a way.
        if (std::ranges::find(m_Life.unreachable, index) == m_Life.unreachable.end()) {
            if (VectorDistanceSqr(m_Bot.GetPosition(), point->position) < kSameFloor * kSameFloor)
                return TakeRoutePoint();
            // Three ways are asked for in one call. The fourth point that needs one is left
            // untouched for the next call.
            if (++ways > kMostWays) return;
            const std::optional<LTVector> end = m_Bot.RequestPathToPosition(point->position, BotStance::Run);
            // For a point at height 200, a way that ends at 151 will do, but one that ends at 150
            // counts as a floor below.
            if (end && end->y > point->position.y - kSameFloor) return TakeRoutePoint();
            if (!end && m_Bot.GetCurrentPoint()) return;  // it finishes a jump first
            // Drops the refused way before the next point is tried.
            m_Bot.StopMoving(BotStance::Stand);
            m_Life.unreachable.push_back(index);
        }
        if (!m_Life.route.Advance()) break;
    }
    GiveUp(PrintLevel::Information, "[Bot] AIBotState_DefaultMove::NextPath() - tpDieCount > 100");
}

// ---- Out of the level

void AIBotState_DefaultMove::NoMoveDie() {
    constexpr float kDeadly = 100000;
    const StrategicRoute& route = m_Life.route;
    // Each text is a format with one %d, so every value is turned into an int, flags included.
    const std::pair<std::string_view, int> values[] = {
        {"m_OldPathIndex : %d", route.m_OldPathIndex},
        {"m_CurPathIndex : %d", route.m_CurPathIndex},
        {"m_nStrategicAreaType : %d", m_Life.m_nStrategicAreaType},
        {"m_nStrategicIndex : %d", route.m_nStrategicIndex},
        {"m_enStrategicIndexStart : %d\r\n", route.m_enStrategicIndexStart},
        {"m_enStrategicIndexEnd : %d\r\n", route.m_enStrategicIndexEnd},
        {"m_bLoopStrategic : %d\r\n", route.m_bLoopStrategic},
        {"m_nPathPointType : %d\r\n", route.m_nPathPointType},
        {"m_nPathPointIndex : %d\r\n", route.m_nPathPointIndex},
        {"m_tMyTeam : %d\r\n", static_cast<std::int8_t>(m_Life.m_tMyTeam)},
    };
    for (const auto& [text, value] : values)
        PrintLog(PrintLevel::Information, std::string("[Bot] AIBotState_DefaultMove::NoMoveDie() -> ").append(text),
                 value);
    // Sent with an empty handle where the blast of a grenade names its thrower.
    DamageStruct{.m_fDamageAmount = kDeadly, .m_eDamageType = kDamageLost}.Send({}, m_Bot.m_hObject, true);
}
