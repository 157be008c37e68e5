// Level geometry that goes from place to place. The clients move it: the server tells them where to, and how fast.

#include "character/find_character.h"
#include "protocol/object_messages.h"
#include "protocol/world_machines.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "world/moving_part.h"
#include "world/object_property.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <limits>
#include <string>

namespace {

constexpr PropertyDef kProperties[] = {
    Bool("IsLoop", true),
    Vector("Position1"),
    Real("Time1"),  // seconds for the way there; 0 ends the row
    Vector("Position2"),
    Real("Time2"),
    Vector("Position3"),
    Real("Time3"),
    Vector("Position4"),
    Real("Time4"),
    Vector("Position5"),
    Real("Time5"),
    Vector("Position6"),
    Real("Time6"),
    Vector("Position7"),
    Real("Time7"),
    Text("Location1", "", kPropertyObject),  // these go with it
    Text("Location2", "", kPropertyObject),
    Text("Location3", "", kPropertyObject),
    Text("Location4", "", kPropertyObject),
};

// Times below this end the row. It is also the least divisor for a way, so nothing is divided by
// zero.
constexpr float kShortestTime = 0.001f;

}  // namespace

// Goes through its keyframes on a timer. OnUpdate picks the next goal, tells the clients and
// sleeps until the way's time is up. Where the part is at a given moment follows from m_vStart,
// m_pGoal and m_nGoalStart, so these three have to change together.
class CMoveLocation : public MovingPart {
    struct Keyframe {
        LTVector m_vPosition;
        float m_fSeconds = 0;
    };

    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnInitialUpdate() override { g_pServer->SetNextUpdate(m_hObject, kShortestTime); }
    void OnUpdate() override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    void OnAllObjectsCreated() override {
        if (g_pRoundMgr) g_pRoundMgr->RegisterRoundStartObject(m_hObject);
        SetCreationMessage(Pack(MSG_SC_MOVELOCATION, GAMEPROTO_SC_MOVELOCATION{.m_Name = m_sName}));
    }

    LTVector GetShift() const override;
    LTVector GetReach(float seconds) const override;
    std::uint32_t GetTimeAtHome() const override;

    float GetWayTime() const { return std::max(m_pGoal->m_fSeconds, kShortestTime); }
    void SendMove(float seconds, HCLIENT client) const;

    std::array<Keyframe, 7> m_Keyframes;
    // Points into m_Keyframes; null until the first way begins.
    const Keyframe* m_pGoal = nullptr;  ///< where it is, or is going
    LTVector m_vStart;                  ///< where it was when it set out
    std::uint32_t m_nGoalStart = 0;
    std::size_t m_nNext = 0;
    bool m_bLoop = false;
    std::string m_sName;
    std::array<std::string, 4> m_sCompanions;
};
REGISTER_CLASS(CMoveLocation, kProperties);

void CMoveLocation::OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) {
    info.flags |= 0x1602001;  // kFlagVisible, kFlagSolid, and what only clients look at
    info.objectType = ObjectType::WorldModel;
    info.rotation = {};
    // Without properties all times stay 0 and m_bLoop stays false, so OnUpdate returns at once and
    // the part doesn't move.
    if (!isFromLevel) return;
    info.modelFile = info.name;  // the level keeps its brushes by name
    m_sName = info.name;
    info.Read("IsLoop", m_bLoop);
    for (std::size_t i = 0; i < m_Keyframes.size(); ++i) {
        info.Read("Position" + std::to_string(i + 1), m_Keyframes[i].m_vPosition);
        info.Read("Time" + std::to_string(i + 1), m_Keyframes[i].m_fSeconds);
    }
    for (std::size_t i = 0; i < m_sCompanions.size(); ++i)
        ReadText(info, "Location" + std::to_string(i + 1), m_sCompanions[i]);
}

void CMoveLocation::OnUpdate() {
    // With the times 4, 2 and 0, m_nNext runs through 0 and 1 and stops at 2: a loop starts over,
    // any other row asks for no further update and stays at its last place. The size is tested
    // first, since m_nNext is 7 after a full row.
    if (m_nNext == m_Keyframes.size() || m_Keyframes[m_nNext].m_fSeconds < kShortestTime) {
        if (!m_bLoop) return;
        m_nNext = 0;
    }
    // Has to come before the next lines, because GetShift still needs the old goal and its start.
    // On the first way there is no goal, the shift is zero, and the part sets out from its place
    // in the level.
    m_vStart = GetPosition() + GetShift();
    m_pGoal = &m_Keyframes[m_nNext++];
    m_nGoalStart = g_pServer->Milliseconds();
    SendMove(m_pGoal->m_fSeconds, {});
    g_pServer->SetNextUpdate(m_hObject, m_pGoal->m_fSeconds);
}

LTVector CMoveLocation::GetShift() const {
    if (!m_pGoal) return {};
    const float elapsed = static_cast<float>(g_pServer->Milliseconds() - m_nGoalStart) / 1000;
    // Stays at 1 after the arrival. On a way from x 0 to 200 in 4 s, after 1 s this is 0.25 and x
    // is 50.
    const float part = std::min(elapsed / GetWayTime(), 1.0f);
    return m_vStart + (m_pGoal->m_vPosition - m_vStart) * part - GetPosition();
}

/// As far as its fastest way leads in that time, but no farther than all its ways together.
LTVector CMoveLocation::GetReach(float seconds) const {
    if (!m_pGoal) return {};
    LTVector reach;
    for (float LTVector::*const axis : {&LTVector::x, &LTVector::y, &LTVector::z}) {
        float fastest = 0, all = 0;
        const auto add = [&](const LTVector& from, const Keyframe& to) {
            const float way = std::abs(to.m_vPosition.*axis - from.*axis);
            fastest = std::max(fastest, way / std::max(to.m_fSeconds, kShortestTime));
            all += way;
        };
        add(GetPosition(), m_Keyframes[0]);
        std::size_t last = 0;
        while (last + 1 < m_Keyframes.size() && m_Keyframes[last + 1].m_fSeconds >= kShortestTime) {
            add(m_Keyframes[last].m_vPosition, m_Keyframes[last + 1]);
            ++last;
        }
        if (m_bLoop) add(m_Keyframes[last].m_vPosition, m_Keyframes[0]);
        // Ways of 300 in 3 s and 100 in 0.5 s give 200 per second at the fastest: 200 for 1 s, but
        // for 5 s the sum, 400, instead of 1000.
        reach.*axis = std::min(fastest * seconds, all);
    }
    return reach;
}

/// One that moves counts as away, also when it passes the place.
std::uint32_t CMoveLocation::GetTimeAtHome() const {
    // It hasn't set out yet, so it counts as home for as long as can be, and the checks against
    // kLateReport pass it over.
    if (!m_pGoal) return std::numeric_limits<std::uint32_t>::max();
    if (m_pGoal->m_vPosition != GetPosition()) return 0;
    const std::uint32_t elapsed = g_pServer->Milliseconds() - m_nGoalStart;
    const auto way = static_cast<std::uint32_t>(GetWayTime() * 1000);
    // 5.5 s after setting out on a way of 4 s this is 1500; while the part is still coming home it
    // is 0.
    return elapsed > way ? elapsed - way : 0;
}

void CMoveLocation::SendMove(float seconds, HCLIENT client) const {
    const auto send = [&](const std::string& name) {
        SendToClient(Pack(MSG_SC_MOVELOCATION_MOVE,
                          GAMEPROTO_SC_MOVELOCATION_MOVE{
                              .m_fSeconds = seconds, .m_vTarget = m_pGoal->m_vPosition, .m_Name = name}),
                     client);
    };
    // Companions get the same target and time as the part itself. There has to be a goal by now.
    for (const std::string& companion : m_sCompanions)
        if (!companion.empty()) send(companion);
    send(m_sName);
}

/// Whoever joins sees it where it began, and lets it catch up.
std::uint32_t CMoveLocation::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // A copy, so that the base class reads the message from its beginning.
    MessageReader body = message;
    const HCLIENT client = GetClientOf(FindCharacterById(sender));
    if (body.ReadBits(32) == kObjectMessageStateRequest && client && m_pGoal) {
        const float elapsed = static_cast<float>(g_pServer->Milliseconds() - m_nGoalStart) / 1000;
        // After the arrival the rest is negative, and the shortest time puts the part there nearly
        // at once.
        SendMove(std::max(m_pGoal->m_fSeconds - elapsed, kShortestTime), client);
    }
    return BaseClass::ObjectMessageFn(sender, message);
}
