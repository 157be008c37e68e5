// The bear's gatling: its bullets follow somebody over the ground.

#include "ai/skills/arena_skills.h"
#include "ai/states/state_steps.h"
#include "character/damage_types.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/senders.h"

namespace {

// Moves a zone of bullets over the arena floor and hurts fighters who stand in it. Start picks a
// target, keeps its handle and puts the aim halfway towards it; Update then runs stay, chase and
// wind-down in turn, each timed from m_nPhaseStart, and ends the skill. Damage goes on through all
// three, but the aim moves only during the chase. The tuning values come from Reset, so it has to
// run before Start.
class ServerBigBearGatlingSkill : public TunedSkill<BigBearGatlingSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    enum Phase { kIdle, kStay, kChase, kWindDown };

    void SetPhase(Phase phase);
    CCharacter* FindTarget() const;  ///< null once he has left
    CCharacter* PickTarget() const;
    void SendTargetInfo(const CCharacter& target) const;
    void ChaseAim(CCharacter& target);
    bool BulletZoneDamage();

    float m_fFireTime = 0;
    float m_fMoveSpeed = 0;  ///< cm a millisecond
    float m_fZoneDamage = 0;
    float m_fZoneRange = 0;
    int m_nZoneGapTime = 0;
    int m_nMoveStartStayTime = 0;

    Phase m_nPhase = kIdle;
    std::uint32_t m_nPhaseStart = 0;
    std::uint32_t m_nLastChase = 0;
    std::uint32_t m_nLastBullets = 0;
    HOBJECT m_hTarget;
    LTVector m_vAim;
};

bool ServerBigBearGatlingSkill::Reset() {
    TunedSkill::Reset();
    m_nPhase = kIdle;
    m_hTarget = {};
    m_fFireTime = GetSkillFloat("Arena_BigBear_Gatling_FireTime");
    m_fMoveSpeed = GetSkillFloat("Arena_BigBear_Gatling_MoveSpeed");
    m_fZoneDamage = GetSkillFloat("Arena_BigBear_Gatling_BulletZoneDamage");
    m_fZoneRange = GetSkillFloat("Arena_BigBear_Gatling_BulletZoneRange");
    m_nZoneGapTime = GetSkillInt("Arena_BigBear_Gatling_BulletZoneGapTime");
    m_nMoveStartStayTime = GetSkillInt("Arena_BigBear_Gatling_MoveStartStayTime");
    return true;
}

void ServerBigBearGatlingSkill::SetPhase(Phase phase) {
    m_nPhase = phase;
    m_nPhaseStart = g_pServer->Milliseconds();
    AnnouncePhase(m_pOwner, m_nType, phase);
}

CCharacter* ServerBigBearGatlingSkill::FindTarget() const { return FindFighter(m_hTarget); }

// A decoy goes before any fighter. Otherwise the farthest eligible one wins; on a tie the lower
// slot keeps the place.
CCharacter* ServerBigBearGatlingSkill::PickTarget() const {
    if (CCharacter* const decoy = FindFirstDecoy(*m_pOwner)) return decoy;
    constexpr int kSlots = 16;
    CCharacter* found = nullptr;
    float farthest = 0;
    for (int slot = 0; slot < kSlots; ++slot) {
        CCharacter* const character = GetCharacterInSlot(slot);
        if (!IsEligibleTarget(character)) continue;
        const float distance = VectorDistanceSqr(m_pOwner->GetPosition(), character->GetPosition());
        // Squared distances are enough, as they are only compared: 30 away gives 900 and beats 20
        // away with 400. The !found test lets the first candidate in even at distance 0.
        if (!found || distance > farthest) farthest = distance, found = character;
    }
    return found;
}

bool ServerBigBearGatlingSkill::Start(bool /*announce*/) {
    if (!HasOwner() || !PartHostGate(*m_pOwner)) return false;
    // Set directly and not through SetPhase, so kStay itself is not announced.
    m_nPhase = kStay;
    m_nPhaseStart = g_pServer->Milliseconds();
    m_nLastBullets = GetStampOfDue(m_nZoneGapTime);
    CCharacter* const target = PickTarget();
    if (!target) {
        End();
        return false;
    }
    m_hTarget = target->m_hObject;
    m_pOwner->SetTarget(GetSkillTargetType(*target), m_hTarget);
    if (!TunedSkill::Start(true)) return false;

    const LTVector from = m_pOwner->GetPosition(), to = target->GetPosition();
    // A target 600 away on the same level puts the first aim 300 from the bear.
    m_vAim = from + Normalized(WayOverGround(from, to)) * (VectorDistance(from, to) / 2);
    PutOnArenaFloor(m_vAim);
    SendTargetInfo(*target);
    return true;
}

void ServerBigBearGatlingSkill::SendTargetInfo(const CCharacter& target) const {
    MessageWriter message = Pack(MSG_SC_BIGBEAR_GATLING_TARGETINFO);
    message.WriteBits(static_cast<std::uint32_t>(m_pOwner->GetAIIndex()), 32);
    message.WriteBits(m_nType, 8);
    message.WritePosition(m_vAim);
    message.WriteBits(static_cast<std::uint32_t>(GetSkillTargetIndex(target)), 8);
    message.WriteFloat(m_fMoveSpeed);
    SendToClient(message, {});
}

bool ServerBigBearGatlingSkill::End() {
    TunedSkill::End();
    m_hTarget = {};
    SetPhase(kIdle);
    return true;
}

void ServerBigBearGatlingSkill::Update() {
    constexpr int kWindDownTime = 1000;
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    // The handle is looked up anew on each update, because the target may be gone since the last
    // one.
    if (!FindTarget()) {
        End();
        return;
    }
    if (!BulletZoneDamage()) return;
    if (m_nPhase == kStay && HasPassed(m_nPhaseStart, m_nMoveStartStayTime)) {
        SetPhase(kChase);
        // The chase begins with no time owed. Without this, the first ChaseAim would count from a
        // stamp older than the phase and the aim would jump.
        m_nLastChase = m_nPhaseStart;
    } else if (m_nPhase == kChase && HasPassed(m_nPhaseStart, TruncateToInt32(m_fFireTime))) {
        SetPhase(kWindDown);
    } else if (m_nPhase == kWindDown && HasPassed(m_nPhaseStart, kWindDownTime)) {
        End();
        return;
    }
    CCharacter* const target = FindTarget();  // its bullets may have driven him out
    if (m_nPhase == kChase && IsAliveTarget(target)) ChaseAim(*target);
}

void ServerBigBearGatlingSkill::ChaseAim(CCharacter& target) {
    const std::uint32_t now = g_pServer->Milliseconds();
    ChasePoint(m_vAim, target.GetPosition(), now - m_nLastChase, m_fMoveSpeed);
    m_nLastChase = now;
}

bool ServerBigBearGatlingSkill::BulletZoneDamage() {
    const std::uint32_t now = g_pServer->Milliseconds();
    // Unsigned subtraction stays right when the clock wraps: a stamp 10 ms before the wrap and a
    // now of 5 give 15. True here means that no hit was due, so Update carries on.
    if (now - m_nLastBullets < ToSpan(m_nZoneGapTime)) return true;
    m_nLastBullets = now;
    const auto isInZone = [&](CCharacter& one) { return VectorDistance(one.GetPosition(), m_vAim) < m_fZoneRange; };
    // Decoys get their turn only if the pass over the players returned true; a false from either
    // makes Update stop at once.
    return HitArenaPlayers(*this, kLastAIModeSlot, BlowReach::First, m_fZoneDamage, kDamageExplosion, isInZone) &&
           HitArenaDecoys(*this, BlowReach::First, m_pOwner->m_hObject, m_fZoneDamage, isInZone);
}

const SkillRegistration<ServerBigBearGatlingSkill> kGatling{kSkillBigBearGatling};

}  // namespace
