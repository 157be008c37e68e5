// What the big bear does itself: it leaps at somebody, and it roars at all around it.

#include "ai/animation_names.h"
#include "ai/skills/arena_skills.h"
#include "ai/states/state_steps.h"
#include "character/damage_types.h"
#include "modes/aimode/arena_bosses.h"
#include "player/player_obj.h"
#include "protocol/boss.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <cmath>

namespace {

/// While one of its weapons is at work, the bear waits.
bool IsBearBusy(const AIServerObject* owner) {
    // The cast gives null for a null owner or one that isn't an ArenaBear, and such an owner
    // counts as not busy.
    const auto* const bear = dynamic_cast<const ArenaBear*>(owner);
    return bear && !bear->m_bPartsIdle;
}

// ---- Ambush

class ServerBigBearAmbushSkill : public TunedSkill<BigBearAmbushSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    void Release() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    // Start sets kApproach silently; the later phases go through SetPhase and are announced by
    // number, so their order matters.
    enum Phase { kApproach, kLeap, kLanding, kPause, kDone };

    void SetPhase(Phase phase);
    int FindFarthestPlayer() const;  ///< his slot, -1 for nobody
    void LookAtTarget();
    void Approach();
    void Leap(const LTVector& target);
    bool LandingDamage();

    Phase m_nPhase = kApproach;
    // An index as GetSkillTargetIndex gives it for a decoy, or a player's slot. Approach looks the
    // target up by it on each update.
    int m_nTarget = -1;
    LTVector m_vTarget;  ///< from the leap on, where it lands
    // Borrowed: Reset takes it and Release hands it back.
    TimeController* m_pPauseTimer = nullptr;
};

bool ServerBigBearAmbushSkill::Reset() {
    TunedSkill::Reset();
    TakeTimer(m_pPauseTimer);
    return true;
}

void ServerBigBearAmbushSkill::Release() {
    ReturnTimer(m_pPauseTimer);
    TunedSkill::Release();
}

void ServerBigBearAmbushSkill::SetPhase(Phase phase) {
    m_nPhase = phase;
    AnnouncePhase(m_pOwner, m_nType, phase);
}

// Compares plain distances over both end slots inclusive; on a tie the lower slot stays.
int ServerBigBearAmbushSkill::FindFarthestPlayer() const {
    int found = -1;
    float farthest = 0;
    for (int slot = kFirstAIModeSlot; slot <= kLastBearSlot; ++slot) {
        CCharacter* const character = GetCharacterInSlot(slot);
        if (!IsEligibleTarget(character)) continue;
        const float distance = VectorDistance(m_pOwner->GetPosition(), character->GetPosition());
        if (distance > farthest) farthest = distance, found = slot;
    }
    return found;
}

bool ServerBigBearAmbushSkill::Start(bool announce) {
    // The base Start comes last, so a busy bear is refused before anything has begun.
    if (!HasOwner() || IsBearBusy(m_pOwner) || !TunedSkill::Start(announce)) return false;
    m_nPhase = kApproach;
    CCharacter* const decoy = FindFirstDecoy(*m_pOwner);
    m_nTarget = decoy ? GetSkillTargetIndex(*decoy) : FindFarthestPlayer();
    // With nobody found m_nTarget is -1, and the skill counts on that lookup giving null to end
    // here.
    CCharacter* const target = decoy ? decoy : GetCharacterInSlot(m_nTarget);
    if (!target) {
        End();
        return false;
    }
    m_vTarget = target->GetPosition();
    // Without a first animation the turn is left to Approach, which faces the target anyway.
    if (m_Info.m_Animations[0].empty()) return true;
    PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[0], false);
    LookAtTarget();
    return true;
}

// Movement is stopped before the base End, and only for an ArenaBear. The cast also copes with a
// null owner.
bool ServerBigBearAmbushSkill::End() {
    if (dynamic_cast<ArenaBear*>(m_pOwner)) m_pOwner->StopMoving();
    return TunedSkill::End();
}

// Reads m_vTarget, so callers must store the newest position there first.
void ServerBigBearAmbushSkill::LookAtTarget() {
    const LTVector direction = Normalized(m_vTarget - m_pOwner->GetPosition());
    m_pOwner->SetFacingVector(direction);
    m_pOwner->BroadcastAnimation(kAnimTurn, direction);
}

void ServerBigBearAmbushSkill::Update() {
    constexpr std::uint32_t kPauseTime = 500;
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    // Checked ahead of the phases, so that a jump or an animation that never finishes can't hold
    // the skill for ever.
    if (HasWaitedTooLong()) {
        End();
        return;
    }
    switch (m_nPhase) {
        case kApproach: return Approach();
        case kLeap:
            // WallNaviJump set this move; until it is back to none the bear is still in the air.
            if (m_pOwner->m_eSpecialMove != kSpecialMoveNone) return;
            PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[2], false);
            // The phase moves on only if both damage passes returned true.
            if (LandingDamage()) SetPhase(kLanding);
            return;
        case kLanding:
            if (!IsOwnerAnimationDone(*m_pOwner)) return;
            SetPhase(kPause);
            if (m_pPauseTimer) m_pPauseTimer->Start(kPauseTime);
            return;
        case kPause:
            if (!IsDone(m_pPauseTimer)) return;
            SetPhase(kDone);
            End();
            return;
        case kDone: return;
    }
}

// Follows the target while the first animation plays. Once that is done, the position read on this
// same update becomes the one leapt at, and later moves of the target no longer count.
void ServerBigBearAmbushSkill::Approach() {
    CCharacter* const target = FindSkillTarget(*m_pOwner, m_nTarget);
    if (!target) {
        End();
        return;
    }
    m_vTarget = target->GetPosition();
    LookAtTarget();
    if (IsOwnerAnimationDone(*m_pOwner)) Leap(m_vTarget);
}

void ServerBigBearAmbushSkill::Leap(const LTVector& target) {
    PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[1], false);
    const LTVector from = m_pOwner->GetPosition();
    const LTVector direction = Normalized(target - from);
    // Lands short of the target by the front range: from 0 towards x = 1000 with a range of 200,
    // it comes down at 800. The direction includes height, so for a target at x 600 and y 800 only
    // 120 is taken off x. Approach passes m_vTarget itself as the argument, so after this line
    // target is the landing point too.
    m_vTarget = {target.x - direction.x * m_Info.m_fFrontRange, target.y,
                 target.z - direction.z * m_Info.m_fFrontRange};
    LTRotation rotation;
    g_pServer->GetRotation(m_pOwner->m_hObject, rotation);
    m_pOwner->WallNaviJump(from, m_vTarget, rotation, std::trunc(m_Info.m_fSpeed), std::trunc(m_Info.m_fAngle));
    if (m_pOwner->m_eSpecialMove == kSpecialMoveNone) {  // it can't get there
        End();
        return;
    }
    // Comes after the check, so a leap that failed is never announced as one.
    SetPhase(kLeap);
    SendToClient(Pack(MSG_SC_PHOENIX_TARGETINFO,
                      GAMEPROTO_SC_PHOENIX_TARGETINFO{.m_nAIIndex = m_pOwner->GetAIIndex(),
                                                      .m_nSkillType = static_cast<std::uint8_t>(m_nType),
                                                      .m_vPosition = m_vTarget}),
                 {});
}

bool ServerBigBearAmbushSkill::LandingDamage() {
    // The blast is centred where the bear really came down, not on the planned m_vTarget. Height
    // is ignored, and somebody exactly m_fSize away is spared.
    const LTVector centre = m_pOwner->GetPosition();
    const auto isNear = [&](CCharacter& one) { return HorizontalDistance(one.GetPosition(), centre) < m_Info.m_fSize; };
    const auto amount = static_cast<float>(m_Info.m_nDamage);
    return HitArenaPlayers(*this, kLastBearSlot, BlowReach::Everybody, amount, kDamageExplosion, isNear) &&
           HitArenaDecoys(*this, BlowReach::Everybody, m_pOwner->m_hObject, amount, isNear);
}

// ---- Roar

class ServerBigBearRoarSkill : public TunedSkill<BigBearRoarSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    // Only kHit and kOver are announced, as 4 and 6; a step put in before them would change those
    // numbers.
    enum Step { kIdle, kWindUp, kCharge, kRoar, kHit, kAfterRoar, kOver };

    bool RoarDamage();

    Step m_nStep = kIdle;
    TimeController m_StepTimer;
};

bool ServerBigBearRoarSkill::Reset() {
    TunedSkill::Reset();
    m_nStep = kIdle;
    m_StepTimer = {};
    return true;
}

// The step and the timer are set back before the base Start, so a new roar never goes on from
// where the last one stopped.
bool ServerBigBearRoarSkill::Start(bool /*announce*/) {
    if (IsBearBusy(m_pOwner)) return false;
    m_nStep = kWindUp;
    m_StepTimer = {};
    return TunedSkill::Start(true);
}

bool ServerBigBearRoarSkill::End() {
    TunedSkill::End();
    m_StepTimer = {};
    return true;
}

void ServerBigBearRoarSkill::Update() {
    TunedSkill::Update();
    // Tested after the base Update, so that a change to m_bActive made there already counts.
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    switch (m_nStep) {
        case kIdle: return;
        case kWindUp:
            if (IsOwnerAnimationDone(*m_pOwner)) m_nStep = kCharge;
            return;
        case kCharge:
            if (m_Info.m_Animations[1].empty()) return;
            PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[1], true);
            m_nStep = kRoar;
            m_StepTimer.Start(ToSpan(m_Info.m_nChargeTime));
            return;
        case kRoar:
            if (!IsStepTimerDone(m_StepTimer)) return;
            if (!m_Info.m_Animations[2].empty()) {
                PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[2], false);
                m_nStep = kHit;
            }
            // The one timer serves twice: first for the charge, now for the delay from the start
            // of the roar animation to the blow. A charge of 2000 and a delay of 300 put the
            // damage about 2300 ms after the charge began.
            m_StepTimer.Start(ToSpan(m_Info.m_nHitDelayTime));
            return;
        case kHit:
            // The order matters: RoarDamage strikes when it is called, so it must not run before
            // the timer is done.
            if (!IsStepTimerDone(m_StepTimer) || !RoarDamage()) return;
            AnnouncePhase(m_pOwner, m_nType, kHit);
            m_StepTimer = {};
            m_nStep = kAfterRoar;
            return;
        case kAfterRoar:
            if (IsOwnerAnimationDone(*m_pOwner)) m_nStep = kOver;
            return;
        case kOver:
            AnnouncePhase(m_pOwner, m_nType, kOver);
            End();
            return;
    }
}

bool ServerBigBearRoarSkill::RoarDamage() {
    const LTVector centre = m_pOwner->GetPosition();
    const auto isNear = [&](CCharacter& one) {
        return HorizontalDistance(one.GetPosition(), centre) < m_Info.m_fHitSize;
    };
    const auto hearsIt = [&](CCharacter& one) {
        const auto* const player = dynamic_cast<const CPlayerObj*>(&one);
        // Players with m_bRoundKick or a move state flag set are spared, and so is anybody who
        // isn't a CPlayerObj. The decoy pass uses isNear alone, so these exceptions don't apply
        // there.
        return player && !player->m_bRoundKick && !player->GetMoveStateFlag() && isNear(one);
    };
    return HitArenaPlayers(*this, kLastBearSlot, BlowReach::Everybody, m_Info.m_fDamage, kDamageExplosion, hearsIt) &&
           HitArenaDecoys(*this, BlowReach::Everybody, m_pOwner->m_hObject, m_Info.m_fDamage, isNear);
}

const SkillRegistration<ServerBigBearAmbushSkill> kAmbush{kSkillBigBearAmbush};
const SkillRegistration<ServerBigBearRoarSkill> kRoaring{kSkillBigBearRoar};

}  // namespace
