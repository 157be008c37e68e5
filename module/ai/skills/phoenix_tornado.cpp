#include "ai/skills/phoenix_tornado.h"

#include "ai/level/sl_node.h"
#include "ai/skills/arena_skills.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/boss.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <array>
#include <string_view>

namespace {

constexpr std::uint16_t kHeldItem = 1142;  ///< in the hands of somebody in a tornado

}  // namespace

// ---- A tornado

void PhoenixTornadoRecord::Init(int node, const LTVector& position) {
    *this = {.m_nNode = node, .m_nTimeStamp = g_pServer->Milliseconds(), .m_vPosition = position};
}

CPlayerObj* PhoenixTornadoRecord::GetCaptive() const {
    return m_nCaptive < 0 ? nullptr : dynamic_cast<CPlayerObj*>(FindCharacterById(m_hCaptive));
}

void PhoenixTornadoRecord::Update(std::uint32_t now) {
    constexpr std::uint32_t kWarningTime = 3500;
    if (m_bFinished) return;
    const std::uint32_t age = now - m_nTimeStamp;
    if (m_nCaptive < 0) {
        if (age > ToSpan(m_nStartTime) + ToSpan(m_nActivateTime)) {
            SendInfo(true, false, false);
            m_bFinished = true;
        } else if (age > ToSpan(m_nStartTime)) {
            TryCatch();
        }
        return;
    }
    const std::uint32_t hold = ToSpan(m_nHoldBase) + ToSpan(m_nFlyTime);
    if (!m_bWarned && age + kWarningTime > hold) {
        m_bWarned = true;
        SendInfo(false, true, true);
    }
    if (age > hold) {
        Release();
        DropDamage();
    }
}

void PhoenixTornadoRecord::SendInfo(bool finished, bool holding, bool warning) const {
    MessageWriter message = Pack(MSG_SC_PHOENIX_TORNADO_INFO);
    message.WriteBits(static_cast<std::uint32_t>(m_nPhoenix), 32);
    message.WriteBits(static_cast<std::uint32_t>(m_nCaptive), 32);
    message.WriteBits(holding, 1);
    message.WriteBits(warning, 1);
    message.WriteBits(static_cast<std::uint32_t>(m_nNode), 32);
    message.WriteBits(finished, 1);
    SendToClient(message, {});
    if (CPlayerObj* const captive = GetCaptive()) captive->RestoreSlotWeapon();
}

bool PhoenixTornadoRecord::TryCatch() {
    for (int slot = kFirstArenaSlot; slot <= kLastArenaSlot; ++slot) {
        auto* const player = dynamic_cast<CPlayerObj*>(GetCharacterInSlot(slot));
        if (!IsAliveTarget(player) ||
            HorizontalDistance(player->GetPosition(), m_vPosition) >= static_cast<float>(m_nRange))
            continue;
        m_nCaptive = slot;
        m_hCaptive = player->m_hObject;
        m_nTimeStamp = g_pServer->Milliseconds();
        const CWeapon* const weapon = player->m_pWeapon;
        if (weapon && weapon->m_nWeaponId != kHeldItem) m_nCaptiveWeapon = weapon->m_nWeaponId;
        g_pSpecialWeaponMgr->ReleaseOwnedBy(player->tCharacterIndex, player);
        SendInfo(false, true, false);
        player->ChangeToModeWeaponA(kHeldItem);
        player->m_bHeldByTornado = true;
        return true;
    }
    return false;
}

void PhoenixTornadoRecord::Release() {
    if (CPlayerObj* const captive = GetCaptive()) {
        if (captive->m_bAlive && captive->HasModeWeapon()) {
            int& saved = captive->m_SavedWeapon.m_nWeaponId;
            if (saved == kHeldItem && m_nCaptiveWeapon != 0) saved = m_nCaptiveWeapon;
            captive->ChangeToModeWeaponB();
        }
        captive->m_bHeldByTornado = false;
    }
    SendInfo(true, false, false);
    m_bFinished = true;
}

void PhoenixTornadoRecord::DropDamage() {
    const CPlayerObj* const captive = GetCaptive();
    m_hCaptive = {};  // another one may catch him at once
    if (IsAliveTarget(captive) && !captive->m_bSuperMode)
        ApplyArenaHit(m_hPhoenix, captive->m_hObject, static_cast<float>(m_nDamage));
}

// ---- All of a phoenix

void ArenaPhoenix::AddTornado(const PhoenixTornadoRecord& tornado) { m_Tornadoes.push_back(tornado); }

void ArenaPhoenix::UpdateTornadoes(std::uint32_t now) {
    m_bUpdating = true;
    for (PhoenixTornadoRecord& tornado : m_Tornadoes) tornado.Update(now);
    m_bUpdating = false;
    DiscardFinished();
}

void ArenaPhoenix::DiscardFinished() {
    if (m_bUpdating) return;
    for (PhoenixTornadoRecord& tornado : m_Tornadoes)
        if (tornado.m_bFinished) tornado.Release();
    std::erase_if(m_Tornadoes, [](const PhoenixTornadoRecord& tornado) { return tornado.m_bFinished; });
}

void ArenaPhoenix::ClearTornadoes() {
    for (PhoenixTornadoRecord& tornado : m_Tornadoes) tornado.m_bFinished = true;
    DiscardFinished();
}

bool ArenaPhoenix::HasTornadoOnNode(int node) const {
    return std::ranges::find(m_Tornadoes, node, &PhoenixTornadoRecord::m_nNode) != m_Tornadoes.end();
}

void ArenaPhoenix::ReleaseTornadoOfCaptive(int slot) {
    for (PhoenixTornadoRecord& tornado : m_Tornadoes)
        if (tornado.m_nCaptive == slot) tornado.m_bFinished = true;
    DiscardFinished();
}

// ---- The skill that raises them, one after the other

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
