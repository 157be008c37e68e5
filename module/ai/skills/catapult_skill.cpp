/*
 * Lets a boss hurl parked monsters at living players in bursts, out of sockets whose places come
 * in a message. SetInfo bounds the numbers and fills the pool, and Start resets the run. Update
 * waits for SetSockets, then goes through wind-up, bursts and wind-down on one state clock.
 * UpdateBursts keeps the rhythm, Shoot counts, and ThrowAtSomebody spends a parked monster. End
 * refills the pool while the boss lives, so the next run finds its monsters ready.
 */
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/skills/living_players.h"
#include "ai/skills/reported_skills.h"
#include "ai/skills/skill_routines.h"
#include "protocol/boss.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr std::uint32_t kWindTime = 2000;  // before and after the bursts
constexpr int kShotsOfPause = 8;           // so many make the next burst wait longer
constexpr std::uint32_t kPause = 2000;
constexpr std::string_view kAnimation = "M-Skill_03";

int CountMonsters(int objectTypeId) {
    if (!g_pAIServerObjectManager) return 0;
    return static_cast<int>(std::ranges::count_if(g_pAIServerObjectManager->m_mapAIObjects, [=](const auto& entry) {
        return entry.second->GetAIData().nTypeId == objectTypeId;
    }));
}

const SkillRegistration<ServerCatapultSkill> kCatapult{kSkillCatapult};

}  // namespace

// One bad place refuses the whole set; an empty span passes.
bool AreSocketsOf(AIServerObject& owner, std::span<const LTVector> sockets) {
    constexpr float kReach = 5000;
    const LTVector place = owner.GetPosition();
    return std::ranges::all_of(
        sockets, [&](const LTVector& socket) { return IsFinite(socket) && VectorDistance(place, socket) <= kReach; });
}

bool ServerCatapultSkill::Reset() {
    m_Pool.Clear();
    m_nState = kWindUp;
    m_bHasSockets = false;
    return ServerSkill::Reset();
}

bool ServerCatapultSkill::SetInfo(const SkillInfo& info) {
    if (!TunedSkill::SetInfo(info)) return false;
    m_Info.m_nShotCount = LimitParkedCount(m_Info.m_nShotCount);
    // UpdateBursts casts the interval to unsigned, where a negative one would become a huge wait.
    m_Info.m_nShotInterval = std::max(m_Info.m_nShotInterval, 0);
    // Shoot's counter serves as the index into m_vSockets, so a burst can't be longer than that.
    m_Info.m_nBurstSize = std::clamp(m_Info.m_nBurstSize, 1, static_cast<int>(m_vSockets.size()));
    m_Pool.Open(m_pOwner);
    if (HasOwner()) FillPool();
    return true;
}

// Gives up at the first refusal of Park, or the loop would never end.
void ServerCatapultSkill::FillPool() {
    while (m_Pool.GetCount() < m_Info.m_nShotCount && m_Pool.Park(m_Info.m_nMonsterKind)) {
    }
}

bool ServerCatapultSkill::Start(bool announce) {
    constexpr int kMostOthers = 24;
    // With 16 shots, 40 monsters of this kind still allow a start and 41 don't.
    if (CountMonsters(m_Info.m_nMonsterKind) > m_Info.m_nShotCount + kMostOthers) {
        End();
        return false;
    }
    if (!ServerSkill::Start(announce)) return false;
    m_pOwner->m_bMoving = true;
    m_nShotsFired = m_nShot = 0;
    m_nBurstStart.reset();
    m_nLastShot.reset();
    m_bHasSockets = false;
    Enter(kWindUp);
    PlayOnBothTrackers(*m_pOwner, kAnimation, true);
    return true;
}

void ServerCatapultSkill::Enter(State state) {
    m_nState = state;
    m_nStateStart = g_pServer->Milliseconds();
}

bool ServerCatapultSkill::End() {
    ServerSkill::End();
    m_bHasSockets = false;
    if (HasOwner() && m_pOwner->m_bAlive) FillPool();
    return true;
}

void ServerCatapultSkill::GiveBack() {
    while (AIServerObject* const monster = m_Pool.TakeFirst()) KillForSkill(*monster);
}

void ServerCatapultSkill::SetSockets(const GAMEPROTO_CS_CATAPULT_SOCKET& message) {
    // m_bActive comes first: the owner is only asked during a run. A later message in the same run
    // replaces the places.
    if (!m_bActive || !AreSocketsOf(*m_pOwner, message.m_vSockets)) return;
    m_bHasSockets = true;
    m_vSockets = message.m_vSockets;
}

void ServerCatapultSkill::Update() {
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    // The wind-up clock has been running since Start, so the time spent waiting here counts
    // towards it.
    if (!m_bHasSockets) {
        if (IsReportOverdue()) End();
        return;
    }
    const bool isWindOver = g_pServer->Milliseconds() - m_nStateStart > kWindTime;
    if (m_nState == kBursts) {
        UpdateBursts();
    } else if (m_nState == kWindUp && isWindOver) {
        Enter(kBursts);
    } else if (m_nState == kWindDown && isWindOver) {
        Enter(kOver);
        End();
    }
}

void ServerCatapultSkill::UpdateBursts() {
    constexpr std::uint32_t kFirstShot = 1001;  // as if the last one had been so long ago
    if (m_nShotsFired >= m_Info.m_nShotCount) return Enter(kWindDown);
    const std::uint32_t now = g_pServer->Milliseconds();
    const auto shots = static_cast<std::uint64_t>(m_Info.m_nShotCount);
    const auto interval = static_cast<std::uint32_t>(m_Info.m_nShotInterval);
    // Counts from the start of the burst before. An interval of 500 and 20 shots give 500 * 20 +
    // 20 / 8 * 2000 = 14000 ms; the division drops the rest. The 64-bit count keeps the product
    // from wrapping.
    if (!m_nBurstStart || now - *m_nBurstStart > interval * shots + shots / kShotsOfPause * kPause) {
        m_nBurstStart = now;
        // With an interval up to 1000 the first shot goes off in this very update; with 1500 it
        // comes 500 ms later.
        m_nLastShot = now - kFirstShot;
        m_nShot = 0;
    }
    if (m_nLastShot && now - *m_nLastShot > interval) Shoot();
}

/// One without a monster or a target counts, too.
void ServerCatapultSkill::Shoot() {
    // An empty m_nLastShot keeps UpdateBursts quiet until the next burst sets it again.
    if (m_nShot >= m_Info.m_nBurstSize) return m_nLastShot.reset();
    ++m_nShotsFired;
    m_nLastShot = g_pServer->Milliseconds();
    ThrowAtSomebody(m_nShot++);
}

void ServerCatapultSkill::ThrowAtSomebody(int socket) {
    CCharacter* const target = LivingPlayers().Draw();
    // Without a target no monster leaves the pool. One whose throw fails goes back into it.
    AIServerObject* const monster = target ? m_Pool.TakeFirst() : nullptr;
    if (!monster) return;
    LTRotation rotation;
    g_pServer->GetRotation(m_pOwner->m_hObject, rotation);
    if (!ThrowParkedMonster(*monster, m_vSockets[static_cast<std::size_t>(socket)], target->GetPosition(), rotation,
                            static_cast<float>(m_Info.m_nLaunchAngle), static_cast<float>(m_Info.m_nJumpValue)))
        return m_Pool.Add(*monster);
    monster->m_bMoving = true;
    SendToClient(
        Pack(MSG_SC_CATAPULT_EFFECT, GAMEPROTO_SC_CATAPULT_EFFECT{.m_nAIIndex = m_pOwner->GetAIIndex(),
                                                                  .m_nShot = static_cast<std::uint8_t>(socket)}),
        {});
}
