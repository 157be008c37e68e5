#include "ai/skills/phoenix_breath.h"

#include "ai/skills/arena_skills.h"
#include "ai/skills/living_players.h"
#include "ai/skills/phoenix_tornado.h"
#include "protocol/boss.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/senders.h"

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
    return (!phoenix || phoenix->m_bBreathReady) && ServerSkill::IsReady();
}

void ServerBossPhoenixBreath::SetPhase(Phase phase) {
    m_nPhase = phase;
    m_nPhaseStart = g_pServer->Milliseconds();
    AnnouncePhase(m_pOwner, m_nType, phase);
}

CCharacter* ServerBossPhoenixBreath::FindTarget() const { return FindCharacterById(m_hTarget); }

bool ServerBossPhoenixBreath::PickTarget(int spared) {
    LivingPlayers players;
    players.Keep(
        [spared](const CCharacter& player) { return player.tCharacterIndex != spared && IsEligibleTarget(&player); });
    CCharacter* const target = players.Draw();
    const bool isFirst = !m_hTarget;
    m_hTarget = target ? target->m_hObject : HOBJECT{};
    if (!target) return false;
    if (isFirst) m_vBreath = target->GetPosition();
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
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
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

const SkillRegistration<ServerBossPhoenixBreath> kBreath{kSkillBossPhoenixBreath};

}  // namespace
