// Breath and feathers of the phoenix. After each of its skills it waits for a while.

#include "ai/level/sl_node.h"
#include "ai/skills/arena_skills.h"
#include "ai/skills/phoenix_breath.h"
#include "ai/skills/phoenix_tornado.h"
#include "protocol/boss.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <array>
#include <string_view>

// ---- Breath

bool ServerBossPhoenixBreath::Reset() {
    ServerSkill::Reset();
    m_nPhase = kIdle;
    m_hTarget = {};
    m_Zones.clear();
    m_fBreathTime = GetSkillFloat("AI_BossPhoenixBreath_BreathTime");
    m_fChaseSpeed = GetSkillFloat("AI_BossPhoenixBreath_ChaseSpeed");
    m_fMagmaDamage = GetSkillFloat("AI_BossPhoenixBreath_MagmaDamage");
    m_fMagmaRange = GetSkillFloat("AI_BossPhoenixBreath_MagmaRange");
    m_nMagmaLifeTime = GetSkillInt("AI_BossPhoenixBreath_MagmaLifeTime");
    m_nMagmaGapTime = GetSkillInt("AI_BossPhoenixBreath_MagmaGapTime");
    return true;
}

bool ServerBossPhoenixBreath::IsReady() {
    const auto* const phoenix = dynamic_cast<const ArenaPhoenix*>(m_pOwner);
    return !m_bActive && (!phoenix || phoenix->m_bBreathReady) && ServerSkill::IsReady();
}

void ServerBossPhoenixBreath::SetPhase(Phase phase) {
    m_nPhase = phase;
    m_nPhaseStart = g_pServer->Milliseconds();
    AnnouncePhase(m_pOwner, m_nType, phase);
}

CCharacter* ServerBossPhoenixBreath::FindTarget() const { return FindCharacterById(m_hTarget); }

bool ServerBossPhoenixBreath::PickTarget(int spared) {
    CCharacter* players[kLastArenaSlot - kFirstArenaSlot + 1];
    int count = 0;
    for (int slot = kFirstArenaSlot; slot <= kLastArenaSlot; ++slot)
        if (CCharacter* const character = GetCharacterInSlot(slot); slot != spared && IsEligibleTarget(character))
            players[count++] = character;
    const bool isFirst = !m_hTarget;
    m_hTarget = {};
    if (count == 0) return false;
    CCharacter& target = *players[Rand() % count];
    m_hTarget = target.m_hObject;
    if (isFirst) m_vBreath = target.GetPosition();
    return true;
}

bool ServerBossPhoenixBreath::Start(bool /*announce*/) {
    if (!ServerSkill::Start(true)) return false;
    m_nPhase = kPrepare;
    m_nPhaseStart = g_pServer->Milliseconds();
    m_nLastDrop = m_nLastMagma = GetStampOfDue(m_nMagmaGapTime);
    m_hTarget = {};
    m_Zones.clear();
    if (!PickTarget()) {
        End();
        return false;
    }
    PutOnArenaFloor(m_vBreath);
    SendTargetInfo();
    return true;
}

bool ServerBossPhoenixBreath::End() {
    ServerSkill::End();
    m_Zones.clear();
    m_hTarget = {};
    SetPhase(kIdle);
    if (HasOwner()) PausePhoenixSkills(*m_pOwner);
    return true;
}

void ServerBossPhoenixBreath::OnPlayerLeft(HCLIENT /*client*/, int slot) {
    const CCharacter* const target = m_bActive ? FindTarget() : nullptr;
    if (!target || target->tCharacterIndex != slot) return;
    m_hTarget = {};
    if (!PickTarget(slot)) End();
}

void ServerBossPhoenixBreath::SendTargetInfo() const {
    const CCharacter* const target = FindTarget();
    SendToClient(Pack(MSG_SC_PHOENIX_TARGETINFO,
                      GAMEPROTO_SC_PHOENIX_TARGETINFO{.m_nAIIndex = m_pOwner->GetAIIndex(),
                                                      .m_nSkillType = static_cast<std::uint8_t>(m_nType),
                                                      .m_nPlayer = target ? target->tCharacterIndex : kNoPlayer,
                                                      .m_vPosition = m_vBreath}),
                 {});
}

void ServerBossPhoenixBreath::Update() {
    constexpr int kPrepareTime = 3000, kWindDownTime = 400;
    UpdateMagma();
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    if (m_nPhase == kPrepare && HasPassed(m_nPhaseStart, kPrepareTime)) {
        SetPhase(kBreathe);
        m_nLastChase = m_nPhaseStart;
    } else if (m_nPhase == kBreathe && HasPassed(m_nPhaseStart, TruncateToInt32(m_fBreathTime))) {
        SetPhase(kWindDown);
    } else if (m_nPhase == kWindDown && HasPassed(m_nPhaseStart, kWindDownTime)) {
        End();
    }
    if (m_nPhase != kBreathe) return;
    if (IsAliveTarget(FindTarget()) || PickTarget())
        ChaseTarget();
    else
        End();
}

void ServerBossPhoenixBreath::ChaseTarget() {
    const std::uint32_t now = g_pServer->Milliseconds();
    ChasePoint(m_vBreath, FindTarget()->GetPosition(), now - m_nLastChase, m_fChaseSpeed);
    m_nLastChase = now;
    if (!HasPassed(m_nLastDrop, m_nMagmaGapTime)) return;
    m_nLastDrop = now;
    m_Zones.push_back({m_vBreath, now});
    SendTargetInfo();
}

void ServerBossPhoenixBreath::UpdateMagma() {
    const std::uint32_t now = g_pServer->Milliseconds();
    if (!m_bActive || m_Zones.empty() || now - m_nLastMagma < ToSpan(m_nMagmaGapTime)) return;
    m_nLastMagma = now;
    std::erase_if(m_Zones, [&](const MagmaZone& zone) { return HasPassed(zone.m_nCreated, m_nMagmaLifeTime); });
    for (int slot = kFirstArenaSlot; slot <= kLastArenaSlot; ++slot) {
        CCharacter* const character = GetCharacterInSlot(slot);
        if (!IsAliveTarget(character)) continue;
        const LTVector position = character->GetPosition();
        const auto isInside = [&](const MagmaZone& zone) {
            return VectorDistance(zone.m_vPosition, position) < m_fMagmaRange;
        };
        if (std::ranges::none_of(m_Zones, isInside)) continue;
        const HCLIENT client = GetClientOf(character);
        ApplyArenaHit(m_pOwner->m_hObject, character->m_hObject, m_fMagmaDamage);
        if (client) {
            MessageWriter blink = Pack(MSG_SC_AE_BLINK);
            blink.WriteBits(static_cast<std::uint32_t>(slot), 32);
            blink.WriteBits(1, 1);
            SendToClient(blink, client);
        }
        if (!m_bActive) return;
    }
}

namespace {

// ---- Feathers: they fall on nodes, a while after all have been told where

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
        case kIdle:
            return;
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
        case kAfterFall:
            End();
            return;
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
    return HitArenaPlayers(*this, kLastArenaSlot, BlowReach::Everybody, m_fDamage, 0, isUnderOne);
}

const SkillRegistration<ServerBossPhoenixBreath> kBreath{kSkillBossPhoenixBreath};
const SkillRegistration<ServerBossPhoenixFeather> kFeather{kSkillBossPhoenixFeather};

}  // namespace
