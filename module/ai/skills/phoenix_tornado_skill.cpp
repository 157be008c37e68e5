// The phoenix raises tornadoes, one after the other, and is faster meanwhile.

#include "ai/level/sl_node.h"
#include "ai/skills/arena_skills.h"
#include "ai/skills/phoenix_tornado.h"
#include "protocol/boss.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <array>
#include <string_view>

namespace {

class ServerBossPhoenixTornado : public ServerSkill {
public:
    using ServerSkill::ServerSkill;

    void SetOwner(AIServerObject* owner) override;
    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void GiveBack() override;
    void Update() override;

private:
    enum Phase { kWait = 1, kSpawn, kFinish };

    void ReadScripts();
    void ChooseNodes();
    void SpawnTornado();

    int m_nTargetCount = 0;
    float m_fSpeed = 1;
    int m_nRange = 0, m_nFlyTime = 0, m_nActivateTime = 0, m_nDamage = 0;

    Phase m_nPhase = kWait;
    std::uint32_t m_nPhaseStart = 0;
    std::size_t m_nSpawned = 0;
    std::vector<int> m_Nodes;  ///< for one tornado each
    ArenaPhoenix* m_pPhoenix = nullptr;
};

void ServerBossPhoenixTornado::SetOwner(AIServerObject* owner) {
    ServerSkill::SetOwner(owner);
    m_pPhoenix = dynamic_cast<ArenaPhoenix*>(owner);
    if (m_pPhoenix) m_pPhoenix->ClearTornadoes();
}

bool ServerBossPhoenixTornado::Reset() {
    ServerSkill::Reset();
    m_nSpawned = 0;
    m_Nodes.clear();
    return true;
}

void ServerBossPhoenixTornado::ReadScripts() {
    constexpr int kUsualCount = 4;
    constexpr float kFastest = 3, kUsualSpeed = 2;
    constexpr std::array<std::string_view, 3> kCounts = {"AI_BossPhoenixTornado_Phase1_TargetCount",
                                                         "AI_BossPhoenixTornado_Phase2_TargetCount",
                                                         "AI_BossPhoenixTornado_Phase3_TargetCount"};
    const int phase = GetBossPhase(m_pOwner);
    m_nTargetCount = phase ? GetSkillInt(kCounts[static_cast<std::size_t>(phase - 1)], kUsualCount) : kUsualCount;
    m_fSpeed = GetSkillFloat("AI_BossPhoenixTornado_Speed", 1);
    if (!(m_fSpeed >= 0 && m_fSpeed <= kFastest)) m_fSpeed = kUsualSpeed;
    m_nRange = GetSkillInt("AI_BossPhoenixTornado_Range");
    m_nFlyTime = GetSkillInt("AI_BossPhoenixTornado_FlyTime");
    m_nActivateTime = GetSkillInt("AI_BossPhoenixTornado_ActivateTime");
    m_nDamage = GetSkillInt("AI_BossPhoenixTornado_Damage");
}

bool ServerBossPhoenixTornado::Start(bool /*announce*/) {
    if (!ServerSkill::Start(true)) return false;
    m_nPhase = kWait;
    m_nPhaseStart = g_pServer->Milliseconds();
    m_nSpawned = 0;
    ReadScripts();
    m_pOwner->SetMoveSpeedRate(m_fSpeed);
    ChooseNodes();
    return true;
}

/// Only those that exist count: it would wait for the others for ever.
void ServerBossPhoenixTornado::ChooseNodes() {
    constexpr int kMost = 10;
    m_Nodes.clear();
    for (int node = 0; node < kPhoenixNodes; ++node)
        if (m_pPhoenix && !m_pPhoenix->HasTornadoOnNode(node) && GetSLNodeObject(node)) m_Nodes.push_back(node);
    Shuffle(m_Nodes);
    const auto count = static_cast<std::size_t>(std::clamp(m_nTargetCount, 0, kMost));
    m_Nodes.resize(std::min(count, m_Nodes.size()));
}

bool ServerBossPhoenixTornado::End() {
    ServerSkill::End();
    m_nSpawned = 0;
    m_Nodes.clear();
    if (!HasOwner()) return true;
    m_pOwner->SetMoveSpeedRate(1);
    PausePhoenixSkills(*m_pOwner);
    return true;
}

void ServerBossPhoenixTornado::GiveBack() {
    if (m_bActive) m_pOwner->SetMoveSpeedRate(1);
    if (m_pPhoenix) m_pPhoenix->ClearTornadoes();
}

void ServerBossPhoenixTornado::Update() {
    constexpr int kGap = 2000;
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    switch (m_nPhase) {
        case kWait:
            if (!HasPassed(m_nPhaseStart, kGap)) return;
            m_nPhaseStart = g_pServer->Milliseconds();
            m_nPhase = kSpawn;
            return;
        case kSpawn:
            m_nPhaseStart = g_pServer->Milliseconds();
            SpawnTornado();
            m_nPhase = m_nSpawned >= m_Nodes.size() ? kFinish : kWait;
            return;
        case kFinish:
            AnnouncePhase(m_pOwner, m_nType, kFinish);
            End();
            return;
    }
}

void ServerBossPhoenixTornado::SpawnTornado() {
    constexpr int kStartTime = 1000, kHoldBase = 1000;
    if (m_nSpawned >= m_Nodes.size()) return;
    const int number = m_Nodes[m_nSpawned++];
    const SLNode* const node = GetSLNodeObject(number);
    if (!node) return;
    GAMEPROTO_SC_PHOENIX_TARGETINFO notice{.m_nAIIndex = m_pOwner->GetAIIndex(),
                                           .m_nSkillType = static_cast<std::uint8_t>(m_nType)};
    notice.m_nNodes[0] = static_cast<std::uint8_t>(number);
    SendToClient(Pack(MSG_SC_PHOENIX_TARGETINFO, notice), {});

    PhoenixTornadoRecord tornado;
    tornado.Init(number, node->GetPosition());
    tornado.m_nRange = m_nRange;
    tornado.m_nFlyTime = m_nFlyTime;
    tornado.m_nHoldBase = kHoldBase;
    tornado.m_nStartTime = kStartTime;
    tornado.m_nActivateTime = m_nActivateTime;
    tornado.m_nDamage = m_nDamage;
    tornado.m_nPhoenix = m_pOwner->GetAIIndex();
    tornado.m_hPhoenix = m_pOwner->m_hObject;
    m_pPhoenix->AddTornado(tornado);
}

const SkillRegistration<ServerBossPhoenixTornado> kTornado{kSkillBossPhoenixTornado};

}  // namespace
