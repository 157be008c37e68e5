// Missions in which the commander and his followers shoot at targets that stand still, glide by, or have numbers.

#include "character/character.h"
#include "character/find_character.h"
#include "cheat/checks.h"
#include "modes/kings/cards/mission_players.h"
#include "modes/kings/cards/scored_card.h"
#include "modes/kings/map_point.h"
#include "modes/kings/objects/object_manager.h"
#include "modes/kings/objects/target.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr std::uint16_t kMovingTargetGun = 1502;  // weapon id

// Target number n belongs to point 1001 + n, so number 7 stands at 1008.
constexpr int kFirstTargetPoint = 1001;
constexpr int kFirstRoutePoint = 3000;  // of each two points the first is a start, and the second an end
constexpr int kLastRoutePoint = 3017;

CardLoadout MakeTargetLoadout(std::uint16_t gun) {
    CardLoadout loadout = MakeGunLoadout(gun);
    loadout.m_nItems[kTargetSlotSecondary] = CardLoadout::kKeep;
    return loadout;
}

// Gives 0 without a registry, so the loop in ForEachTargetPoint doesn't run and never touches the
// null pointer.
int CountTargetPoints() { return g_pKingsMapPointRegistry ? g_pKingsMapPointRegistry->CountBandPoints() : 0; }

/// For each point of a target: its number, from 0 on, and its place.
template <class Action>
void ForEachTargetPoint(Action act) {
    // A point that isn't found is left out, but its number isn't given to the next one.
    for (int number = 0, count = CountTargetPoints(); number < count; ++number)
        if (const KingsMapPointRecord* const point =
                g_pKingsMapPointRegistry->FindBandPoint(kFirstTargetPoint + number))
            act(number, *point);
}

// ---- Targets that stand still

class CMissionCard_ShootFixedTarget : public ShootingCard {
public:
    CMissionCard_ShootFixedTarget() { m_Commander = m_Follower = MakeTargetLoadout(kMissionRifle); }

    void ReadScriptData() override {
        ShootingCard::ReadScriptData();
        ReadScriptValues({{"Kings_FixedTarget_RespawnMinTime", &m_nRespawnMin},
                          {"Kings_FixedTarget_RespawnMaxTime", &m_nRespawnMax}});
    }
    // The targets are there from the activation on, and their hits can already score. StartMission
    // sets all scores back to 0, so points from before it don't count.
    void OnActivated() override {
        ForEachTargetPoint([this](int, const KingsMapPointRecord& point) {
            if (auto* const target =
                    CreateMissionObject<CKingsServerObjectFixedTarget>(m_pObjects, kKingsObjectFixedTarget))
                target->InitTarget(point.m_vPosition, point.m_rRotation, m_nRespawnMin, m_nRespawnMax);
        });
        BeginScores();
    }
    void StartMission() override {
        BeginScores();
        ShootingCard::StartMission();
    }
    void EndMission() override {
        // With an empty list AddScore takes no more points, so hits after the end score nothing.
        m_Scores.clear();
        ShootingCard::EndMission();
    }

private:
    int m_nRespawnMin = 0;  // seconds
    int m_nRespawnMax = 0;
};
REGISTER_MISSION_CARD(kCardShootFixedTarget, CMissionCard_ShootFixedTarget);

// ---- Targets that glide by

class CMissionCard_ShootMoveTarget : public ShootingCard {
public:
    CMissionCard_ShootMoveTarget() { m_Commander = m_Follower = MakeTargetLoadout(kMovingTargetGun); }

    void ReadScriptData() override;
    void ApplyCardWeapons(int player) override;
    void OnActivated() override;
    void StartMission() override;
    void Update(float seconds) override;
    void EndMission() override;
    void ClearObjects() override {
        ShootingCard::ClearObjects();
        m_Routes.clear();
    }

private:
    // One lane for targets. m_bWaiting means that a delay is running; once it is over, the next
    // target is sent and the flag falls.
    struct Route {
        LTVector m_vStart;
        LTRotation m_rRotation;
        LTVector m_vEnd;
        LTVector m_vDirection;  // level, of unit length; none without an end
        float m_fTime = 0;      // seconds that it has waited
        float m_fDelay = 0;
        bool m_bWaiting = false;
    };

    void Wait(Route& route) const {
        route.m_bWaiting = true;
        route.m_fTime = 0;
        route.m_fDelay = GetRandomFloat(m_fRespawnMin, m_fRespawnMax);
    }
    void SendTarget(const Route& route) const;

    int m_nMoveTime = 0;  // seconds, as the next two
    float m_fRespawnMin = 0;
    float m_fRespawnMax = 0;
    bool m_bRunning = false;
    std::vector<Route> m_Routes;
};
REGISTER_MISSION_CARD(kCardShootMoveTarget, CMissionCard_ShootMoveTarget);

void CMissionCard_ShootMoveTarget::ReadScriptData() {
    ShootingCard::ReadScriptData();
    ReadScriptValues({{"Kings_ShootMove_TargetMoveTime", &m_nMoveTime},
                      {"Kings_ShootMove_TargetRespawnMinTime", &m_fRespawnMin},
                      {"Kings_ShootMove_TargetRespawnMaxTime", &m_fRespawnMax}});
}

void CMissionCard_ShootMoveTarget::ApplyCardWeapons(int player) {
    ShootingCard::ApplyCardWeapons(player);
    GamePlayer_KingsMode* const character = FindKingsPlayer(GetCharacterInSlot(player));
    if (!character) return;
    // The secondary gun, which the loadout leaves at kKeep, is set to no ammunition, and
    // m_bUnlimitedAmmo is cleared below. Both come after the base method, so that it can't
    // overwrite them.
    SetAmmo(*character, kTargetSlotSecondary, 0);
    HackAnim::SetFireBanTime(character, 0, 0);
    character->m_bUnlimitedAmmo = false;
}

// Builds up to nine routes from points 3000 to 3017. An even index opens a route, and an odd one
// gives its end to the first route that has none yet: 3000 and 3001 make the first, 3002 and 3003
// the second. An end with no open route is dropped.
void CMissionCard_ShootMoveTarget::OnActivated() {
    BeginScores();
    m_Routes.clear();
    std::size_t route = 0;
    for (int index = kFirstRoutePoint; index <= kLastRoutePoint; ++index) {
        const KingsMapPointRecord* const point = FindKingsPoint(index);
        if (!point) continue;
        if (index % 2 == 0) {
            m_Routes.push_back({.m_vStart = point->m_vPosition, .m_rRotation = point->m_rRotation});
        } else if (route < m_Routes.size()) {
            Route& ended = m_Routes[route++];
            ended.m_vEnd = point->m_vPosition;
            const LTVector way = ended.m_vEnd - ended.m_vStart;
            // Height is left out of the direction: a way of (3, 5, 4) gives (0.6, 0, 0.8). The
            // check avoids normalizing a vector without length when the end lies straight above or
            // below the start.
            if (way.x != 0 || way.z != 0) ended.m_vDirection = Normalized({way.x, 0, way.z});
        }
    }
}

void CMissionCard_ShootMoveTarget::StartMission() {
    BeginScores();
    // Each route draws its own delay, so the first targets can come at different times.
    for (Route& route : m_Routes)
        if (!route.m_bWaiting) Wait(route);
    m_bRunning = true;
    ShootingCard::StartMission();
}

void CMissionCard_ShootMoveTarget::Update(float seconds) {
    if (!m_bRunning) return;
    for (Route& route : m_Routes) {
        // The update after a target was sent draws the next delay. Nothing here waits for that
        // target to arrive, so with a delay shorter than m_nMoveTime a route sends the next one
        // while the last is still due to move.
        if (!route.m_bWaiting) {
            Wait(route);
            continue;
        }
        route.m_fTime += seconds;
        if (route.m_fTime < route.m_fDelay) continue;
        route.m_bWaiting = false;
        SendTarget(route);
    }
}

void CMissionCard_ShootMoveTarget::SendTarget(const Route& route) const {
    auto* const target = CreateMissionObject<CKingsServerObjectFixedTarget>(m_pObjects, kKingsObjectFixedTarget);
    if (!target) return;
    target->InitTarget(route.m_vStart, route.m_rRotation, 0, 0);
    target->StartMove(route.m_vDirection, VectorDistance(route.m_vStart, route.m_vEnd),
                      static_cast<float>(m_nMoveTime));
}

void CMissionCard_ShootMoveTarget::EndMission() {
    m_bRunning = false;
    // With the flags down, the next StartMission draws fresh delays instead of going on with old
    // ones.
    for (Route& route : m_Routes) route.m_bWaiting = false;
    BeginScores();
    ShootingCard::EndMission();
}

// ---- Targets with numbers. Some numbers don't count; the players are shown which.

class CMissionCard_ShootNumberTarget : public ShootingCard {
public:
    CMissionCard_ShootNumberTarget() { m_Commander = m_Follower = MakeTargetLoadout(kMissionRifle); }

    void ReadScriptData() override {
        ShootingCard::ReadScriptData();
        ReadScriptValues({{"NumberIgnoreCountMax", &m_nIgnoreCount}, {"NumberFontMoveTime", &m_fShowTime}});
    }
    void StartMission() override;
    void Update(float seconds) override;
    bool IsMissionOver() override { return m_nRemaining < 1; }
    // Each hit by a character brings the end nearer, the commander's as well as a follower's.
    // Numbers are not looked at here, since Update tells the targets themselves which of them
    // ignore hits.
    void OnTargetHit(HOBJECT shooter, const DamageStruct& hit) override {
        ShootingCard::OnTargetHit(shooter, hit);
        if (FindCharacterById(shooter)) m_nRemaining = std::max(m_nRemaining - 1, 0);
    }
    void EndMission() override {
        m_fShowTimeLeft = 0;
        ShootingCard::EndMission();
    }
    void ClearObjects() override {
        ShootingCard::ClearObjects();
        m_Ignored.clear();
    }

private:
    void DealNumbers();
    void SpawnNumberTargets() const;

    int m_nIgnoreCount = 0;
    float m_fShowTime = 0;  // seconds
    float m_fShowTimeLeft = 0;
    bool m_bRevealed = false;  // the numbers that don't count have been told to the targets
    int m_nRemaining = 0;      // hits until the end
    std::vector<bool> m_Ignored;
};
REGISTER_MISSION_CARD(kCardShootNumberTarget, CMissionCard_ShootNumberTarget);

void CMissionCard_ShootNumberTarget::StartMission() {
    // Has to come before the mission runs: m_nRemaining starts at 0, for which IsMissionOver is
    // already true. The deal sets both this count and the ignored numbers that Update passes on.
    DealNumbers();
    SpawnNumberTargets();
    BeginScores();
    m_fShowTimeLeft = m_fShowTime;
    m_bRevealed = false;
    ShootingCard::StartMission();
}

void CMissionCard_ShootNumberTarget::DealNumbers() {
    const int count = CountTargetPoints();
    // With 10 points and 3 to ignore, 7 hits remain and three entries below become 1. A script
    // value of 12 leaves 0, so all ten are ignored and the mission is over at once; a negative one
    // counts as 0. The number of entries to fill therefore lies between 0 and count.
    m_nRemaining = std::max(count - std::max(m_nIgnoreCount, 0), 0);
    // Bytes, because the elements of std::vector<bool> are proxies and can't be swapped through
    // plain references.
    std::vector<std::uint8_t> ignored(static_cast<std::size_t>(count));
    std::fill_n(ignored.begin(), count - m_nRemaining, 1);
    Shuffle(ignored);
    m_Ignored.assign(ignored.begin(), ignored.end());

    MessageWriter message = Pack(MSG_SC_KINGS_NUMBER_TARGET_IGNOREDAMAGE_INFO);
    message.WriteFloat(m_fShowTime);
    message.WriteBits(static_cast<std::uint32_t>(count), 32);
    // Clients get numbers from 1 on, though m_Ignored begins at 0: m_Ignored[0] goes out as number
    // 1.
    std::uint32_t number = 0;
    for (const bool isIgnored : m_Ignored) {
        message.WriteBits(++number, 16);
        message.WriteBits(isIgnored, 1);
    }
    SendToMissionPlayers(message);
}

/// They stay down once they have been hit.
void CMissionCard_ShootNumberTarget::SpawnNumberTargets() const {
    // The respawn time given to the targets is as long as the mission, in whole seconds.
    const int missionTime = TruncateToInt32(m_fMissionTime);
    ForEachTargetPoint([&](int number, const KingsMapPointRecord& point) {
        // The kind carries the number, and Update gets it back by subtracting
        // kKingsObjectFirstNumber.
        const int kind = kKingsObjectFirstNumber + number;
        auto* const target = CreateMissionObject<CKingsServerObjectFixedTarget>(m_pObjects, kind);
        if (target) target->InitTarget(point.m_vPosition, point.m_rRotation, missionTime, missionTime);
    });
}

// Does its work once per mission: when the show time is up, the targets learn which of them are
// ignored. m_bRevealed is set before the check of m_pObjects, so without an object manager it
// isn't tried again.
void CMissionCard_ShootNumberTarget::Update(float seconds) {
    if (m_bRevealed) return;
    m_fShowTimeLeft = std::max(m_fShowTimeLeft - seconds, 0.0f);
    if (m_fShowTimeLeft > 0) return;
    m_bRevealed = true;
    if (!m_pObjects) return;
    for (const auto& [id, handle] : m_pObjects->GetObjects()) {
        auto* const target = FindObject<CKingsServerObjectFixedTarget>(handle);
        if (!target || target->m_nKind < kKingsObjectFirstNumber || target->m_nKind > kKingsObjectLastNumber) continue;
        const auto number = static_cast<std::size_t>(target->m_nKind - kKingsObjectFirstNumber);
        if (number < m_Ignored.size()) target->SetIgnoreHits(m_Ignored[number]);
    }
}

}  // namespace
