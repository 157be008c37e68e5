/*
 * Throws a pool of parked monsters at drawn points of the map and lets them explode there. A
 * fragment wanders from m_Pool to m_Launched to m_Exploding, and the list that holds it tells how
 * far it has come. Clients drive two of the steps: OnSocketReport launches the volley from the
 * reported sockets, and OnFragmentBoom marks a fragment for explosion. Update does the rest: it
 * waits for the report, explodes marked fragments once they have landed, closes the volley after
 * its time and ends the skill. End then fills the pool again for the next start.
 */
#include "ai/level/map_tables.h"
#include "ai/server_object.h"
#include "ai/skills/arena_skills.h"
#include "ai/skills/reported_skills.h"
#include "ai/skills/skill_routines.h"
#include "character/find_character.h"
#include "protocol/boss.h"
#include "rules/ai_levels.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr int kKinds = 8;  // of fragments
constexpr int kHighestKind = 1'000'000;
constexpr std::uint32_t kVolleyTime = 8000;  // ms

// Null if the level lacks the drawn point; Launch then leaves the fragment parked.
const LTVector* DrawTarget() {
    const int number = kFirstDrawnPoint + Rand() % kDrawnPoints;
    const AIRespawnPointData* const point =
        g_pAIRespawnPointManager ? g_pAIRespawnPointManager->FindRespawnPoint(number) : nullptr;
    return point ? &point->m_vPosition : nullptr;
}

// The spread itself isn't reached: 30 and 10 give whole numbers from 21 to 39. It must not be 0,
// as it divides.
float DrawAround(int middle, int spread) {
    const int sign = Rand() % 2 == 1 ? 1 : -1;
    return static_cast<float>(middle + sign * (Rand() % spread));
}

void Disappear(SkillMonsters& fragments) {
    constexpr float kCorpseTime = 0.4f;  // seconds
    while (AIServerObject* const fragment = fragments.TakeFirst()) {
        // Sent before the kill, so that clients know the corpse time when the death reaches them.
        SendToClient(
            Pack(MSG_SC_DIEDISAPPERTIME_SET,
                 GAMEPROTO_SC_DIEDISAPPERTIME_SET{.m_nAIIndex = fragment->GetAIIndex(), .m_fSeconds = kCorpseTime}),
            {});
        KillForSkill(*fragment);
    }
}

const SkillRegistration<ServerFragmenSkill> kFragmen{kSkillFragmen};

}  // namespace

bool ServerFragmenSkill::Reset() {
    m_Pool.Clear();
    m_Launched.Clear();
    m_Exploding.Clear();
    m_nState = kIdle;
    return ServerSkill::Reset();
}

bool ServerFragmenSkill::SetInfo(const SkillInfo& info) {
    if (!TunedSkill::SetInfo(info)) return false;
    m_Info.m_nPoolSize = LimitParkedCount(m_Info.m_nPoolSize);
    // Leaves room for FillPool to add up to 7 without an overflow.
    m_Info.m_nBaseKind = std::clamp(m_Info.m_nBaseKind, 0, kHighestKind);
    // The pool needs its owner before FillPool can park anything in it.
    m_Pool.Open(m_pOwner);
    if (HasOwner()) FillPool();
    return true;
}

/// One attempt for each that is missing: a level needn't have all kinds.
void ServerFragmenSkill::FillPool() {
    // The number is worked out once: with a size of 10 and 7 parked there are three attempts, and
    // one that fails isn't made again until the next fill.
    for (int missing = m_Info.m_nPoolSize - m_Pool.GetCount(); missing > 0; --missing)
        m_Pool.Park(m_Info.m_nBaseKind + Rand() % kKinds);
}

bool ServerFragmenSkill::Start(bool announce) {
    if (!ServerSkill::Start(announce)) return false;
    PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[0], false);
    m_nState = kStarted;
    return true;
}

bool ServerFragmenSkill::End() {
    if (HasOwner()) m_pOwner->m_bMoving = true;
    ServerSkill::End();
    m_nState = kIdle;
    // Must come before the two clears, which would drop the parked ones from the lists, and before
    // FillPool, which would otherwise replace them with new ones.
    CollectParked();
    m_Launched.Clear();
    m_Exploding.Clear();
    if (HasOwner() && m_pOwner->m_bAlive) FillPool();
    return true;
}

void ServerFragmenSkill::GiveBack() {
    CollectParked();
    m_Pool.TakeBack();
}

/// Those of the volley that had no place to go.
void ServerFragmenSkill::CollectParked() {
    // Matters when a volley is cut short. After Close both lists are already empty.
    for (SkillMonsters* const fragments : {&m_Launched, &m_Exploding})
        while (const AIServerObject* const left = fragments->TakeFirst(IsParked)) m_Pool.Add(*left);
}

void ServerFragmenSkill::OnOwnerDeath() {
    // The cast gives the three pointers one type, as the list needs.
    for (SkillMonsters* const fragments : {static_cast<SkillMonsters*>(&m_Pool), &m_Launched, &m_Exploding})
        Disappear(*fragments);
    m_nState = kIdle;
    // The base is ended directly: with the lists emptied, there is nothing to collect or refill
    // for a dead boss.
    ServerSkill::End();
}

// ---- What clients report

void ServerFragmenSkill::OnSocketReport(const GAMEPROTO_CS_FRAGMEN_SOCKET& message) {
    // One report a volley: from kVolley on, further ones are ignored, which relies on the order of
    // the states. With an empty pool the state stays kStarted, until Update finds the report
    // overdue.
    if (!m_bActive || !m_pOwner->m_bAlive || m_nState >= kVolley || m_Pool.GetCount() == 0 ||
        !AreSocketsOf(*m_pOwner, message.m_vSockets))
        return;
    m_Launched.Clear();
    LTRotation rotation;
    g_pServer->GetRotation(m_pOwner->m_hObject, rotation);
    // Sockets are used in turn: with 4 of them, the fifth fragment leaves from the first again.
    // The loop runs until the pool is empty.
    for (std::size_t i = 0; AIServerObject* const fragment = m_Pool.TakeFirst(); ++i) {
        m_Launched.Add(*fragment);
        Launch(*fragment, message.m_vSockets[i % message.m_vSockets.size()], rotation);
    }
    AnnounceVolley();
    m_nState = kVolley;
    m_nVolleyStart = g_pServer->Milliseconds();
}

/// Without a place to go it stays parked, to the end of the volley.
void ServerFragmenSkill::Launch(AIServerObject& fragment, const LTVector& socket, const LTRotation& rotation) {
    const LTVector* const target = DrawTarget();
    if (!target) return;
    const float timeRate = DrawAround(30, 10);
    const float degrees = DrawAround(60, 20);
    ThrowParkedMonster(fragment, socket, *target, rotation, timeRate, degrees);
}

void ServerFragmenSkill::AnnounceVolley() {
    GAMEPROTO_SC_FRAGMEN_CATAPULT notice{.m_nAIIndex = m_pOwner->GetAIIndex()};
    // Places beyond m_nCount keep -1, so that they can't be taken for an index.
    notice.m_nFragments.fill(-1);
    notice.m_nCount = static_cast<std::uint8_t>(m_Launched.CopyIndices(notice.m_nFragments));
    SendToClient(Pack(MSG_SC_FRAGMEN_CATAPULT, notice), {});
}

void ServerFragmenSkill::OnFragmentBoom(std::uint32_t aiIndex) {
    if (!m_bActive) return;
    // An index that isn't in m_Launched has no effect, and so a second report for the same
    // fragment does nothing.
    if (const AIServerObject* const fragment = m_Launched.Take(static_cast<int>(aiIndex))) m_Exploding.Add(*fragment);
}

// ---- Every frame

void ServerFragmenSkill::Update() {
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    const bool isAnimationDone = IsOwnerAnimationDone(*m_pOwner);
    switch (m_nState) {
        case kStarted:
            // Bridges the wait for the socket report.
            if (isAnimationDone) PlayOnBothTrackers(*m_pOwner, m_Info.m_Animations[1], true);
            if (IsReportOverdue()) End();
            break;
        case kVolley: UpdateVolley(); break;
        case kClosing:
            if (isAnimationDone || HasWaitedTooLong()) End();
            break;
        default: break;
    }
}

void ServerFragmenSkill::UpdateVolley() {
    // A client may report the boom early. The fragment then waits in m_Exploding until the server,
    // too, sees it down.
    const auto hasLanded = [](const AIServerObject& fragment) { return !IsStillFlying(fragment); };
    while (AIServerObject* const fragment = m_Exploding.TakeFirst(hasLanded)) {
        Explode(*fragment);
        // A hit may have ended the skill, and End has then changed the lists.
        if (!m_bActive) return;
    }
    if (g_pServer->Milliseconds() - m_nVolleyStart > kVolleyTime) Close();
}

void ServerFragmenSkill::Explode(AIServerObject& fragment) {
    // Read before the kill, while the fragment still has its place.
    const LTVector place = fragment.GetPosition();
    KillForSkill(fragment);
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot && HasOwner(); ++slot) {
        CCharacter* const player = GetCharacterInSlot(slot);
        if (IsAliveTarget(player) && HorizontalDistance(player->GetPosition(), place) < m_Info.m_fRadius)
            ApplyArenaHit(m_pOwner->m_hObject, player->m_hObject, m_Info.m_fDamage);
    }
}

void ServerFragmenSkill::Close() {
    m_nState = kClosing;
    PlayOnBothTrackers(*m_pOwner, m_Info.m_Animations[2], false);
    // What is left goes without damage, including those that were never thrown for want of a
    // target.
    for (SkillMonsters* const fragments : {&m_Launched, &m_Exploding})
        while (AIServerObject* const fragment = fragments->TakeFirst()) KillForSkill(*fragment);
}
