/*
 * Commands the bots' squads through a round, with one squad for each bot. StartSquads fills the
 * pools of orders, ties living bots to squads and gives out first orders; Think then deals with a
 * dropped or planted C4, and Notify passes what squads report to a handler. Reassign and
 * Reevaluate choose the next order from the side, the present order and the phase of the round.
 * Teams are numbered by side here, 0 for attackers and 1 for defenders, and the target site
 * m_nSite is shared by all squads.
 */
#include "bots/squads/command.h"

#include "bots/bot_points.h"
#include "bots/squads/actions.h"
#include "bots/squads/player.h"
#include "bots/squads/point_actions.h"
#include "bots/squads/squad_bot.h"
#include "bots/squads/squad_match.h"
#include "bots/table_agent.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "equipment/explosive.h"
#include "equipment/weapon.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "world/district.h"

#include <algorithm>
#include <initializer_list>
#include <limits>
#include <utility>

namespace {

/// Seconds of a round's opening and of its middle, by the level of the bots. Each round has one of the tables.
struct PhaseLengths {
    float m_fOpening, m_fMiddle;
};
constexpr std::array<std::array<PhaseLengths, 5>, 5> kPhaseTables{{
    {{{1, 1}, {1, 1}, {1, 1}, {1, 1}, {1, 1}}},
    {{{5, 15}, {10, 10}, {20, 90}, {10, 80}, {5, 15}}},
    {{{10, 20}, {10, 50}, {20, 100}, {10, 70}, {10, 110}}},
    {{{15, 50}, {10, 40}, {25, 85}, {15, 85}, {15, 50}}},
    {{{15, 30}, {15, 55}, {20, 70}, {20, 70}, {20, 50}}},
}};
constexpr float kUsualRound = 150;  // seconds

bool IsFighting(const CSquadAIServerObject& squad) { return squad.IsInAttackSubState(); }
AIBotPointFlag* FindSiteNear(const CSquadAIServerObject& squad) {
    return FindSitePoint(FindNearestSite(squad.GetLeaderPosition()));
}
// There are two sites: 0 gives the first order, and any other number the last.
int SiteOrder(int site) { return site == 0 ? kOrderFirstSite : kOrderLastSite; }

/// So many times each.
std::vector<int> MakeOrders(std::initializer_list<std::pair<int, SquadOrder>> shares) {
    std::vector<int> orders;
    for (const auto& [count, order] : shares) orders.insert(orders.end(), static_cast<std::size_t>(count), order);
    return orders;
}

/// 0 attacks, 1 defends. Some maps give the C4 to the second team.
int GetSide(const CCharacter& character) {
    // Any value but 1 means that the first team has the C4. With 1, a player whose slot belongs to
    // team 1 is on side 0, so results must not be compared with slot teams.
    const int bombTeam = GetRoomInfo()->nBombTeam == 1 ? 1 : 0;
    return GetTeamOfSlotIndex(character.tCharacterIndex) == bombTeam ? 0 : 1;
}

/// A living person of the other side.
template <class Step>
void ForEachEnemy(int team, Step&& step) {
    ForEachPerson(IsLiving, [&](CCharacter& person) {
        if (GetSide(person) != team) step(person);
    });
}

// Null when no enemy lives, which callers have to test. Of two at the same distance the first one
// visited stays.
CCharacter* FindNearestEnemy(int team, const LTVector& place) {
    CCharacter* nearest = nullptr;
    float best = std::numeric_limits<float>::infinity();
    ForEachEnemy(team, [&](CCharacter& person) {
        const float distance = VectorDistance(person.GetPosition(), place);
        if (distance >= best) return;
        best = distance;
        nearest = &person;
    });
    return nearest;
}

}  // namespace

// ---- Squads

CSquadAIServerObjectMgr::CSquadAIServerObjectMgr() {
    // If the class can't be found no squad is made; the loops then have nothing to visit and
    // StartSquads reports failure.
    const ClassDef* const squadClass = g_pServer->FindClass("CSquadAIServerObject");
    ForEachSquadBot([&](AIServerObject_Squad_Bot&) {
        auto* const squad =
            squadClass ? dynamic_cast<CSquadAIServerObject*>(g_pServer->CreateObject(squadClass, {})) : nullptr;
        if (!squad) return;
        // Handles are kept instead of pointers, so that a squad whose object has gone is noticed
        // when it is looked up.
        m_Squads.push_back(squad->m_hObject);
        AddColleague(*squad);
    });
}

CSquadAIServerObjectMgr::~CSquadAIServerObjectMgr() {
    for (const HOBJECT squad : m_Squads)
        if (g_pServer->ObjectOf(squad)) g_pServer->RemoveObject(squad);
}

// A squad's id is its index in m_Squads. An id out of range gives null, as does a squad whose
// object is gone.
CSquadAIServerObject* CSquadAIServerObjectMgr::GetSquad(int id) const {
    if (id < 0 || id >= std::ssize(m_Squads)) return nullptr;
    return FindObject<CSquadAIServerObject>(m_Squads[static_cast<std::size_t>(id)]);
}

// Passes over squads whose bot is dead, so searches and orders built on it concern the living
// only. Code that must reach the others, such as ResetForRound, goes through the ids itself.
template <class Step>
void CSquadAIServerObjectMgr::ForEachSquad(Step&& step) const {
    for (int id = 0; id < std::ssize(m_Squads); ++id)
        if (CSquadAIServerObject* const squad = GetSquad(id); squad && squad->IsBotAlive()) step(*squad);
}

// The loop can't be left early, so it goes through all squads; once one is found the condition
// isn't called again.
template <class Condition>
CSquadAIServerObject* CSquadAIServerObjectMgr::FindSquad(int team, Condition&& condition) const {
    CSquadAIServerObject* found = nullptr;
    ForEachSquad([&](CSquadAIServerObject& squad) {
        if (!found && squad.GetTeam() == team && condition(squad)) found = &squad;
    });
    return found;
}

// The condition is tested last, only for squads of the team that are nearer than the best so far.
// Null if none passes.
template <class Condition>
CSquadAIServerObject* CSquadAIServerObjectMgr::FindNearestSquad(int team, const LTVector& place,
                                                                Condition&& condition) const {
    CSquadAIServerObject* nearest = nullptr;
    float best = std::numeric_limits<float>::infinity();
    ForEachSquad([&](CSquadAIServerObject& squad) {
        const float distance = VectorDistance(squad.GetLeaderPosition(), place);
        if (squad.GetTeam() != team || distance >= best || !condition(squad)) return;
        best = distance;
        nearest = &squad;
    });
    return nearest;
}

bool CSquadAIServerObjectMgr::HasSquadWithOrder(int team, int order) const {
    return FindSquad(team, [=](const CSquadAIServerObject& squad) { return squad.GetOrder() == order; });
}

int CSquadAIServerObjectMgr::CountTeam(int team) const {
    return CountPlayers(IsLiving, [=](const CCharacter& player) { return GetSide(player) == team; });
}

// ---- The start of a round

void CSquadAIServerObjectMgr::AddPerson(int slot) {
    // A slot whose character is of another class fails the cast and is left out.
    if (auto* const person = dynamic_cast<GamePlayer_BotMode_TeamMatch*>(GetCharacterInSlot(slot)))
        AddColleague(*person);
}

bool CSquadAIServerObjectMgr::StartSquads() {
    m_FetchTimer = m_DefenceTimer = {};
    m_bC4Found = m_bC4Lost = false;
    // Orders are drawn without being put back, so the shares hold for the whole side: twelve draws
    // by defenders give exactly three for the first site.
    m_Orders[0] = MakeOrders({{5, kOrderRoam}, {5, kOrderFallback}});
    m_Orders[1] = MakeOrders({{3, kOrderFirstSite}, {3, kOrderLastSite}, {4, kOrderRoam1}, {2, kOrderFallback}});
    for (std::vector<int>& orders : m_Orders) Shuffle(orders);
    m_Visits = {};
    m_nPhaseTable = static_cast<std::size_t>(Rand()) % kPhaseTables.size();
    m_nSite = GetRandomInt(0, 1);

    int count = 0;
    for (int slot = 0; slot < kMaxPlayers; ++slot) AddPerson(slot);
    ForEachSquadBot([&](AIServerObject_Squad_Bot& bot) {
        if (!bot.IsAlive()) return;
        // The first living bot sets the level that decides the phase lengths for all squads.
        if (count == 0) m_nLevel = static_cast<int>(bot.m_nBotLevel);
        // The count rises only when a squad was there to form, which keeps the ids in use without
        // gaps from 0. Squads from the count upwards have no bot this round and let go of their
        // old one below.
        if (CSquadAIServerObject* const squad = GetSquad(count)) FormSquad(*squad, count++, bot);
    });
    for (int id = count; id < std::ssize(m_Squads); ++id)
        if (CSquadAIServerObject* const squad = GetSquad(id)) squad->LeaveBot();
    // Logged for the first failure only; later rounds without squads return false silently.
    if (count == 0 && !std::exchange(m_bHasFailed, true)) PrintLog(PrintLevel::Error, "[AIBOT] : Create Squad Fail!");
    return count > 0;
}

void CSquadAIServerObjectMgr::FormSquad(CSquadAIServerObject& squad, int id, AIServerObject_Squad_Bot& bot) {
    squad.LeaveBot();
    // What the bot carries has to be known before ChooseFirstOrder, which reads both flags.
    squad.m_bCarriesC4 = GetWeapon(bot.GetWeaponSlotItem(kTargetSlotBomb)) != nullptr;
    squad.m_bSniper = bot.GetWeaponClass() == kWeaponClassSniper;
    squad.m_nBotKind = static_cast<int>(bot.m_nBotLevel);
    squad.m_nReplanCountdown = 0;
    squad.AssignBot(bot);
    const int team = GetSide(bot);
    squad.Start(id, team, ChooseFirstOrder(squad, team), m_nSite, kOpening);
}

int CSquadAIServerObjectMgr::ChooseFirstOrder(const CSquadAIServerObject& squad, int team) {
    // The C4 carrier and snipers get their orders by role and take nothing from the pool, so its
    // shares are left to the others.
    if (IsBombKind() && team == 0 && squad.m_bCarriesC4) return kOrderCarryC4;
    if (squad.m_bSniper) return kOrderSniper + team;
    const int order = TakePoolOrder(team);
    if (IsBombKind()) return order;
    if (team == 0) {
        // Without a bomb, about four in five attackers go over to one of the two orders after
        // kOrderRoam; the rest keep what they drew.
        const bool keepsToRoute = IsOneOf(order, kOrderRoam, kOrderFallback) && GetRandomUpTo(100) > 20;
        return keepsToRoute ? kOrderRoam + GetRandomInt(1, 2) : order;
    }
    if (order == kOrderRoam1) return kOrderRoam1 + GetRandomInt(0, 2);
    // Only a fallback is drawn again: 0 keeps it, while 2 turns it into kOrderRoam1 + 2. Site
    // orders get 0 and stay as they are.
    const int group = order == kOrderFallback ? GetRandomInt(0, 2) : 0;
    return group > 0 ? kOrderRoam1 + group : order;
}

int CSquadAIServerObjectMgr::TakePoolOrder(int team) {
    std::vector<int>& orders = m_Orders[static_cast<std::size_t>(team)];
    // A side with more bots than orders gets fallbacks once its pool is used up.
    if (orders.empty()) return kOrderFallback;
    const int order = orders.back();
    orders.pop_back();
    return order;
}

CSquadAIServerObjectMgr::Phase CSquadAIServerObjectMgr::GetPhase() const {
    if (!g_pRoundMgr) return kOpening;
    const auto& table = kPhaseTables[m_nPhaseTable];
    // Levels outside the table are moved to its nearest end, so a level of 7 uses the last entry.
    const auto [opening, middle] = table[std::min(static_cast<std::size_t>(std::max(m_nLevel, 0)), table.size() - 1)];
    const float left = g_pRoundMgr->m_fRoundTimeLeft;
    // Phases go by the time left, measured against 150 seconds. With {20, 90} the opening lasts
    // until 130 seconds are left and the middle until 40. A longer round simply stays in its
    // opening for longer.
    if (left < kUsualRound - (opening + middle)) return kEnd;
    return left < kUsualRound - opening ? kMiddle : kOpening;
}

// ---- The course of a round

void CSquadAIServerObjectMgr::UpdateSquads(float seconds) {
    ForEachSquad([=](CSquadAIServerObject& squad) { squad.Update(seconds); });
}

void CSquadAIServerObjectMgr::Think(float seconds) {
    ForEachSquad([=](CSquadAIServerObject& squad) { squad.Think(seconds); });
    // The loss is dealt with here and not in Notify, because only now does the C4 lie on the
    // ground.
    if (std::exchange(m_bC4Lost, false)) GuardDroppedC4();
    const std::uint32_t now = g_pServer->Milliseconds();
    m_FetchTimer.Update(now);
    m_DefenceTimer.Update(now);
    if (!m_FetchTimer.IsRunning()) FetchC4();
    if (IsC4Planted()) Defend();
}

void CSquadAIServerObjectMgr::ResetForRound() {
    for (int id = 0; id < std::ssize(m_Squads); ++id)
        if (CSquadAIServerObject* const squad = GetSquad(id)) squad->ResetForRound();
}

/// The nearest attacker goes for the C4 on the ground. When somebody else has taken it, he gets another order.
void CSquadAIServerObjectMgr::FetchC4() {
    constexpr std::uint32_t kPause = 2000;  // ms
    const CWeapon* const c4 = FindDroppedC4();
    // The timer isn't started in this case, so a C4 that drops later is noticed in the next Think
    // and not after a pause.
    if (!c4) {
        ForEachSquad([this](CSquadAIServerObject& squad) {
            if (squad.GetOrder() == kOrderFetchC4) Reassign(squad);
        });
        return;
    }
    m_FetchTimer.Start(kPause);
    const LTVector place = c4->m_vDropPosition;
    // Attackers who fight or chase are passed over, so there may be nobody to send until the next
    // try, two seconds later.
    CSquadAIServerObject* const nearest = FindNearestSquad(0, place, [](const CSquadAIServerObject& squad) {
        return !IsFighting(squad) && squad.GetSubState() != kSquadChases;
    });
    if (CSquadAIServerObject* const sent =
            FindSquad(0, [](const CSquadAIServerObject& squad) { return squad.GetOrder() == kOrderFetchC4; })) {
        // Whoever was sent keeps going only while he is still the nearest and has moved. If he is
        // stuck, he loses the order and gets it again below, with a new way.
        if (sent == nearest && sent->HasMovedSinceLastCheck()) return;
        Reassign(*sent);
    }
    if (nearest) nearest->AssignOrderToC4Weapon(kOrderFetchC4, place);
}

/// One of the defenders goes to defuse the C4, the others to its site. While nobody has found it, each looks for it at
/// the nearest site.
void CSquadAIServerObjectMgr::Defend() {
    constexpr std::uint32_t kPause = 3000;  // ms
    if (!IsBombAlerted()) {
        // The search order goes to all defenders at once, so one who still has it shows that it
        // was given. It is repeated only when nobody has it any more.
        if (HasSquadWithOrder(1, kOrderNearestSite)) return;
        ForEachSquad([](CSquadAIServerObject& squad) {
            const AIBotPointFlag* const site = squad.GetTeam() == 1 ? FindSiteNear(squad) : nullptr;
            if (site) squad.AssignOrderAt(kOrderNearestSite, site->GetPosition());
        });
        return;
    }
    if (m_DefenceTimer.IsRunning()) return;
    m_DefenceTimer.Start(kPause);
    // Somebody is already at it, and new orders would only disturb him.
    if (FindSquad(1, [](CSquadAIServerObject& squad) { return squad.GetThink().Does(kSquadActionReleaseC4); })) return;
    const LTVector place = g_pExplosive->m_vPosition;
    const CSquadAIServerObject* const nearest = FindNearestSquad(1, place, [](const CSquadAIServerObject& squad) {
        return !IsFighting(squad) && squad.GetSubState() != kSquadChases && squad.GetOrder() != kOrderHuntInDistrict;
    });
    if (!nearest) return;
    ForEachSquad([&](CSquadAIServerObject& squad) {
        if (squad.GetTeam() != 1) return;
        if (&squad == nearest) {
            if (squad.GetOrder() != kOrderDefuse) squad.AssignDefuseOrder(kOrderDefuse, place);
        } else if (!IsOneOf(squad.GetOrder(), kOrderFirstSite, kOrderLastSite, kOrderHuntInDistrict)) {
            GoToTargetSite(squad);
        }
    });
}

// ---- Events

void CSquadAIServerObjectMgr::Notify(int id, int event) {
    // Must come before the lookup: a person's slot used as an id could find a squad that has
    // nothing to do with it.
    if (event == kSquadLostC4) {  // also told by people, with their slot
        m_nSite = GetRandomInt(0, 1);
        m_bC4Lost = true;  // it falls to the ground after this call
        return;
    }
    CSquadAIServerObject* const squad = GetSquad(id);
    if (!squad || !squad->GetBot()) return;
    switch (event) {
        case kSquadNextStep: return squad->SetOrder(kOrderNextStep);
        case kSquadHasPlanted: return OnPlanted(*squad);
        case kSquadEngages: return OnEngaged(*squad);
        case kSquadDisengages:
        case kSquadReevaluates: return Reevaluate(*squad);
        case kSquadPlants: return OnPlanting(*squad);
        case kSquadCountsVisit: return CountVisit(*squad);
        case kSquadWantsOrder: return Reassign(*squad);
        case kSquadInSpecialZone: return LookForEnemies(*squad);
        case kSquadTookC4:
            // In the end phase Reassign should choose by phase at once, without a countdown that
            // is still running.
            if (GetPhase() == kEnd) squad->m_nReplanCountdown = 0;
            // The new target has to be set before Reassign, which may pass it on to the squad.
            m_nSite = GetRandomInt(0, 1);
            squad->StopLeader();
            return Reassign(*squad);
        case kSquadFoundPlantedC4: m_bC4Found = true; return;
        case kSquadWantsPhase: squad->m_nPhase = GetPhase(); return;
        case kSquadPersists: {
            constexpr float kNear = 1000;
            const LTVector place = squad->GetLeaderPosition();
            CCharacter* const enemy = FindNearestEnemy(squad->GetTeam(), place);
            // The squad stays with what it does as long as an enemy is within 1000 units, and gets
            // a new order otherwise.
            if (!enemy || VectorDistance(enemy->GetPosition(), place) >= kNear) Reassign(*squad);
            return;
        }
        default: return;
    }
}

/// Defenders who are far from it go to the site that the C4 lies near.
void CSquadAIServerObjectMgr::GuardDroppedC4() {
    constexpr float kNearSite = 5000, kOnGuard = 2000;
    const CWeapon* const c4 = GetPhase() != kOpening ? FindDroppedC4() : nullptr;
    if (!c4) return;
    const int site = FindNearestSite(c4->m_vDropPosition);
    const AIBotPointFlag* const point = FindSitePoint(site);
    // A C4 more than 5000 units from its nearest site doesn't tell where the attackers will go, so
    // nobody is moved.
    if (!point || VectorDistance(point->GetPosition(), c4->m_vDropPosition) > kNearSite) return;
    ForEachSquad([&](CSquadAIServerObject& squad) {
        if (squad.GetTeam() != 1 || squad.GetOrder() == SiteOrder(site)) return;
        if (VectorDistance(squad.GetLeaderPosition(), point->GetPosition()) < kOnGuard) return;
        // The less eager a squad is, the likelier it goes on guard: with an eagerness of 30 about
        // seven times in ten.
        if (GetRandomUpTo(100) >= squad.GetEagerness()) squad.ReissueOrder(SiteOrder(site));
    });
}

// The level of the bot decides what follows: 1 hunts enemies, 2 to 4 go to the target site, and
// other levels roam.
void CSquadAIServerObjectMgr::OnPlanted(CSquadAIServerObject& squad) {
    squad.m_bCarriesC4 = false;
    switch (squad.m_nBotKind) {
        case 1: return Hunt(squad);
        case 2:
        case 3:
        case 4: return GoToTargetSite(squad);
        default: return squad.ReissueOrder(kOrderRoam1);
    }
}

void CSquadAIServerObjectMgr::OnEngaged(CSquadAIServerObject& squad) {
    CCharacter* const target = squad.GetBot()->FindAttackTargetCharacter();
    if (!target) return;
    // Updated during a fight as well, since Reevaluate later uses it to decide whether there is
    // somebody to pursue. The rest is for the start of a fight only.
    squad.m_nTargetSlot = target->tCharacterIndex;
    if (IsFighting(squad)) return;
    // A grenade action under way is allowed to finish; any other plan is dropped for the fight.
    if (!squad.GetThink().Does(kSquadActionGrenade)) {
        squad.GetThink().EndAllSubActions();
        squad.StopLeader();
        squad.ChooseCombatSubState();
    }
    // Giving up these orders frees the task, so that Defend or FetchC4 can send another squad.
    if (IsOneOf(squad.GetOrder(), kOrderDefuse, kOrderFetchC4)) squad.SetOrder(kOrderFallback);
    CallSupport(squad, target->GetPosition());
}

/// Everybody comes against a last enemy. Otherwise those who are far away seldom do.
void CSquadAIServerObjectMgr::CallSupport(const CSquadAIServerObject& squad, const LTVector& target) {
    constexpr float kNear = 1500;
    const int team = squad.GetTeam();
    const int own = CountTeam(team), others = CountTeam(1 - team);
    ForEachSquad([&](CSquadAIServerObject& other) {
        if (&other == &squad || other.GetTeam() != team) return;
        const int roll = GetRandomUpTo(100);
        // Beyond 1500 units a squad comes only with an eagerness of 50 or more and a roll of at
        // least 75. One 2000 away with 60 comes on a roll of 80 but not on 50. With a single enemy
        // left the test is skipped.
        if (others != 1 && VectorDistance(other.GetLeaderPosition(), target) > kNear &&
            (roll < 75 || other.GetEagerness() < 50))
            return;
        const int order = other.GetOrder();
        // These squads have a task that matters more than the fight. One on its next step is also
        // left alone unless it is the last of its side.
        if (IsOneOf(order, kOrderCarryC4, kOrderDefuse, kOrderHuntInDistrict, kOrderFetchC4)) return;
        if (order == kOrderNextStep && own >= 2) return;
        if (IsFighting(other) || IsOneOf(other.GetSubState(), kSquadSupports, kSquadChases)) return;
        if (other.GetThink().Does(kSquadActionPlantC4, kSquadActionGrenade)) return;
        // The squad keeps its own order and only the place is new, so later decisions can go on
        // from that order.
        other.AssignOrderAtAppend(order, target);
        other.SetSubState(kSquadSupports);
    });
}

void CSquadAIServerObjectMgr::OnPlanting(const CSquadAIServerObject& squad) {
    constexpr float kNear = 1000;
    const LTVector place = squad.GetLeaderPosition();
    ForEachSquad([&](CSquadAIServerObject& other) {
        // A roll below 30 keeps a squad away, so about seven in ten come to support the planting.
        if (&other == &squad || other.GetTeam() != squad.GetTeam() || GetRandomInt(1, 100) < 30) return;
        if (other.GetThink().Does(kSquadActionStandBy) && VectorDistance(other.GetLeaderPosition(), place) <= kNear)
            return;
        other.AssignOrderAt(kOrderSupport, place);
    });
}

void CSquadAIServerObjectMgr::CountVisit(CSquadAIServerObject& squad) {
    // Stays at -1 when there is nothing to count: no route, no point, or a point without cover
    // links.
    squad.m_nVisits = -1;
    if (squad.GetRoute().IsEmpty()) return;
    AIBotPointManagerEx& points = AIBotPointManagerEx::GetInstance();
    const AIBotPointFlag* const point = points.FindNearestFlagPoint(squad.GetRoute().CurrentPoint());
    if (!point || point->coverLinks.empty()) return;
    // A new point starts at -1 and is raised at once, so the first visit gives 0 and the second 1.
    // Each side has its own counts, which begin anew with the round.
    squad.m_nVisits = ++m_Visits[static_cast<std::size_t>(squad.GetTeam())].try_emplace(point->id, -1).first->second;
}

void CSquadAIServerObjectMgr::LookForEnemies(CSquadAIServerObject& squad) {
    if (IsFighting(squad) || squad.GetThink().Does(kSquadActionReleaseC4)) return;
    // The defuser leaves his task only when another defender is already hunting in a district.
    if (squad.GetOrder() == kOrderDefuse && !HasSquadWithOrder(1, kOrderHuntInDistrict)) return;
    const CDistrictMgr& districts = CDistrictMgr::GetInstance();
    const std::uint16_t district = districts.FindDistrictAt(squad.GetLeaderPosition());
    LTVector minimum, maximum;
    if (district == CDistrictMgr::kNoDistrict || !districts.GetDistrictBox(district, minimum, maximum)) return;
    CCharacter* enemy = nullptr;
    ForEachEnemy(squad.GetTeam(), [&](CCharacter& person) {
        // Takes the first enemy found inside the box, not the nearest.
        if (!enemy && IsPointInBox(person.GetPosition(), minimum, maximum)) enemy = &person;
    });
    if (enemy) squad.AssignOrderAtAppend(kOrderHuntInDistrict, enemy->GetPosition());
}

// ---- Orders

void CSquadAIServerObjectMgr::Reassign(CSquadAIServerObject& squad) {
    constexpr int kSmallTeam = 2;
    const int team = squad.GetTeam();
    squad.SetSubState(kSquadSubStateNone);
    // Each call takes one off a running countdown. From 2, the first call goes on below and the
    // second starts the squad anew with the C4 order; at 0 no countdown runs.
    if (team == 0 && squad.m_nReplanCountdown >= 1 && --squad.m_nReplanCountdown == 0)
        return squad.Start(squad.GetSquadId(), team, kOrderCarryC4, m_nSite, GetPhase());
    if (IsOneOf(squad.GetOrder(), kOrderNearestSite, kOrderSupport)) return GoToTargetSite(squad);
    // A side with two or fewer living players acts as in the end phase, however much time is left.
    const Phase phase = CountTeam(team) > kSmallTeam ? GetPhase() : kEnd;
    if (phase == kOpening) return squad.ReissueOrder(ChooseOpeningOrder(squad));
    // After the opening the defuser keeps his order untouched, since issuing it anew would
    // interrupt him.
    if (squad.GetOrder() == kOrderDefuse) return;
    if (phase == kMiddle)
        squad.ReissueOrder(ChooseMiddleOrder(squad));
    else
        GiveEndOrder(squad);
}

// Squads keep their order unless they carry the C4 or were sent to fetch it. A carrier gets one of
// the two orders after kOrderRoam; a fetcher without the C4 gets kOrderRoam itself if the match
// has a bomb.
int CSquadAIServerObjectMgr::ChooseOpeningOrder(const CSquadAIServerObject& squad) const {
    const int order = squad.GetOrder();
    if (!squad.m_bCarriesC4 && order != kOrderFetchC4) return order;
    return !squad.m_bCarriesC4 && IsBombKind() ? kOrderRoam : kOrderRoam + GetRandomInt(1, 2);
}

int CSquadAIServerObjectMgr::ChooseMiddleOrder(const CSquadAIServerObject& squad) const {
    const int order = squad.GetOrder();
    // Attackers stay with their site. Defenders change to the route order at the same offset: the
    // first site gives kOrderFirstRoute1.
    if (IsOneOf(order, kOrderFirstSite, kOrderLastSite))
        return squad.GetTeam() == 0 ? order : order - kOrderFirstSite + kOrderFirstRoute1;
    if (squad.m_bCarriesC4) return kOrderCarryC4;
    if (IsBombKind()) return order == kOrderFetchC4 ? kOrderRoam : order;
    // Used only without a bomb: snipers return to their own order, the others roam or fall back
    // with equal chances.
    const auto choose = [&](int sniperOrder, int roamOrder) {
        if (squad.m_bSniper) return sniperOrder;
        return GetRandomInt(1, 2) == 1 ? roamOrder : static_cast<int>(kOrderFallback);
    };
    if ((order >= kOrderFirstRoute && order <= kOrderLastRoute) || IsOneOf(order, kOrderFetchC4, kOrderHuntInDistrict))
        return choose(kOrderSniper, kOrderRoam);
    if (order >= kOrderFirstRoute1 && order <= kOrderLastRoute1) return choose(kOrderSniper1, kOrderRoam1);
    return order;
}

// The checks go by priority: the C4 comes first, then an attacker's site. Squads hunt while
// nothing is planted; after a planting, or when they were fetching the C4, they go to the target
// site.
void CSquadAIServerObjectMgr::GiveEndOrder(CSquadAIServerObject& squad) {
    const int order = squad.GetOrder();
    if (squad.m_bCarriesC4) return squad.ReissueOrder(kOrderCarryC4);
    if (squad.GetTeam() == 0 && IsOneOf(order, kOrderFirstSite, kOrderLastSite)) return squad.ReissueOrder(order);
    if (!IsC4Planted() && order != kOrderFetchC4) return Hunt(squad);
    GoToTargetSite(squad);
}

/// It has lost its enemy.
void CSquadAIServerObjectMgr::Reevaluate(CSquadAIServerObject& squad) {
    squad.SetSubState(kSquadSubStateNone);
    const CCharacter* const target = GetCharacterInSlot(squad.m_nTargetSlot);
    if (target && target->IsAlive()) {
        // A living target is pursued before anything else is considered. If that isn't possible it
        // is forgotten, so the next call doesn't try again.
        if (squad.Pursue()) return;
        squad.m_nTargetSlot = kNoPlayer;
    }
    if (squad.GetTeam() == 0 && squad.m_bCarriesC4) return squad.ReissueOrder(kOrderCarryC4);
    if (!IsC4Planted()) return Reassign(squad);
    if (squad.GetTeam() == 0) return GoToTargetSite(squad);
    // The C4 is planted but the defenders don't know where, so the squad looks at the site nearest
    // to it.
    if (!IsBombAlerted()) {
        if (const AIBotPointFlag* const site = FindSiteNear(squad))
            squad.AssignOrderStraight(kOrderNearestSite, site->GetPosition());
        return;
    }
    // OnEngaged took the defuse order from a squad that began to fight. It gets it back here
    // unless another has taken over.
    if (HasSquadWithOrder(1, kOrderDefuse))
        GoToTargetSite(squad);
    else
        squad.AssignDefuseOrder(kOrderDefuse, g_pExplosive->m_vPosition);
}

// With no living enemy left to go for, the squad falls back, so it always ends up with an order.
void CSquadAIServerObjectMgr::Hunt(CSquadAIServerObject& squad) {
    if (CCharacter* const enemy = FindNearestEnemy(squad.GetTeam(), squad.GetLeaderPosition()))
        squad.AssignOrderAtAppend(kOrderHunt, enemy->GetPosition());
    else
        squad.ReissueOrder(kOrderFallback);
}

void CSquadAIServerObjectMgr::GoToTargetSite(CSquadAIServerObject& squad) {
    // Once the C4 is planted its real site counts, not the planned one: with m_nSite at 0 and the
    // bomb at site 1 the squad gets kOrderLastSite.
    squad.ReissueOrder(SiteOrder(IsC4Planted() ? g_pExplosive->m_nSite : m_nSite));
}
