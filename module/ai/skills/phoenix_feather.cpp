// Feathers of the phoenix fall on nodes, a while after all have been told where.

#include "ai/level/sl_node.h"
#include "ai/skills/arena_skills.h"
#include "ai/skills/phoenix_tornado.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <array>
#include <string_view>
#include <vector>

namespace {

class ServerBossPhoenixFeather : public ServerSkill {
public:
    using ServerSkill::ServerSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    enum Phase { kIdle, kFirstWait, kFlight, kWarning, kAfterFall };

    void SetPhase(Phase phase);
    void ReadScripts();
    bool BuildTargets();  ///< false when a node is missing: those before it count
    void SendTargetInfo() const;
    bool Explode();

    int m_nTargetCount = 0;
    int m_nRange = 0;
    float m_fDamage = 0;
    int m_nTargetTime = 0, m_nFlyTime = 0, m_nWarningTime = 0;

    Phase m_nPhase = kIdle;
    TimeController m_PhaseTimer;
    std::vector<int> m_Nodes;  ///< where they fall
};

bool ServerBossPhoenixFeather::Reset() {
    ServerSkill::Reset();
    m_nPhase = kIdle;
    m_Nodes.clear();
    return true;
}

void ServerBossPhoenixFeather::SetPhase(Phase phase) {
    m_nPhase = phase;
    AnnouncePhase(m_pOwner, m_nType, phase);
}

void ServerBossPhoenixFeather::ReadScripts() {
    constexpr int kUsualCount = 6;
    constexpr std::array<std::string_view, 3> kCounts = {"AI_BossPhoenixFeather_Phase1_TargetCount",
                                                         "AI_BossPhoenixFeather_Phase2_TargetCount",
                                                         "AI_BossPhoenixFeather_Phase3_TargetCount"};
    const int phase = GetBossPhase(m_pOwner);
    m_nTargetCount = phase ? GetSkillInt(kCounts[static_cast<std::size_t>(phase - 1)], kUsualCount) : kUsualCount;
    m_nRange = GetSkillInt("AI_BossPhoenixFeather_Range");
    m_fDamage = GetSkillFloat("AI_BossPhoenixFeather_Damage");
    m_nTargetTime = GetSkillInt("AI_BossPhoenixFeather_TargetTime");
    m_nFlyTime = GetSkillInt("AI_BossPhoenixFeather_FlyTime");
    m_nWarningTime = GetSkillInt("AI_BossPhoenixFeather_WarningTime");
}

/// Beside the time that the scripts give.
constexpr std::uint32_t kMoreTime = 1000;

bool ServerBossPhoenixFeather::Start(bool /*announce*/) {
    if (!ServerSkill::Start(true)) return false;
    ReadScripts();
    m_Nodes.clear();
    m_PhaseTimer.Start(ToSpan(m_nTargetTime) + kMoreTime);
    SetPhase(kFirstWait);
    return true;
}

bool ServerBossPhoenixFeather::End() {
    ServerSkill::End();
    if (HasOwner()) PausePhoenixSkills(*m_pOwner);
    return true;
}

void ServerBossPhoenixFeather::Update() {
    constexpr std::uint32_t kAfterFallTime = 400;
    if (!m_bActive || !m_pOwner->m_bAlive || !IsStepTimerDone(m_PhaseTimer)) return;
    switch (m_nPhase) {
        case kIdle: return;
        case kFirstWait:
            m_PhaseTimer.Start(ToSpan(m_nFlyTime) + kMoreTime);
            SetPhase(kFlight);
            BuildTargets();
            return;
        case kFlight:
            m_PhaseTimer.Start(ToSpan(m_nWarningTime));
            m_nPhase = kWarning;
            return;
        case kWarning:
            if (!Explode()) return;
            SetPhase(kAfterFall);
            m_PhaseTimer.Start(kAfterFallTime);
            return;
        case kAfterFall: End(); return;
    }
}

bool ServerBossPhoenixFeather::BuildTargets() {
    m_Nodes.clear();
    for (int node = 0; node < kPhoenixNodes; ++node) m_Nodes.push_back(node);
    Shuffle(m_Nodes);
    m_Nodes.resize(static_cast<std::size_t>(std::clamp(m_nTargetCount, 0, kPhoenixNodes)));
    const auto missing = std::ranges::find_if(m_Nodes, [](int node) { return !GetSLNodeObject(node); });
    if (missing != m_Nodes.end()) {
        m_Nodes.erase(missing, m_Nodes.end());
        return false;
    }
    SendTargetInfo();
    return true;
}

void ServerBossPhoenixFeather::SendTargetInfo() const {
    const std::uint32_t target = ToSpan(m_nTargetTime), fly = ToSpan(m_nFlyTime), warning = ToSpan(m_nWarningTime);
    MessageWriter message = Pack(MSG_SC_PHOENIX_TARGETINFO);
    message.WriteBits(static_cast<std::uint32_t>(m_pOwner->GetAIIndex()), 32);
    message.WriteBits(m_nType, 8);
    for (const std::uint32_t time : {target, fly, warning}) message.WriteBits(time, 32);
    message.WriteBits(static_cast<std::uint32_t>(m_Nodes.size()), 8);
    for (const int node : m_Nodes) {
        message.WriteBits(static_cast<std::uint32_t>(node), 8);
        message.WriteBits(target + fly + warning, 32);
    }
    SendToClient(message, {});
}

bool ServerBossPhoenixFeather::Explode() {
    const auto isUnderOne = [&](CCharacter& one) {
        return std::ranges::any_of(m_Nodes, [&](int number) {
            const SLNode* const node = GetSLNodeObject(number);
            return node && VectorDistance(node->GetPosition(), one.GetPosition()) < static_cast<float>(m_nRange);
        });
    };
    return HitArenaPlayers(*this, kLastAIModeSlot, BlowReach::Everybody, m_fDamage, 0, isUnderOne);
}

const SkillRegistration<ServerBossPhoenixFeather> kFeather{kSkillBossPhoenixFeather};

}  // namespace
