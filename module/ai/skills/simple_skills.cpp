// Skills that only take their time, and do something at its beginning or end.

#include "ai/fight_tools.h"
#include "ai/skills/server_skill.h"
#include "character/damage.h"
#include "character/damage_types.h"

namespace {

// ---- Speed

/// The monster has its own speed again afterwards.
template <class Info>
class PaceSkill : public TunedSkill<Info> {
public:
    using TunedSkill<Info>::TunedSkill;

    // The owner is asked for after ServerSkill::End, since the event sent there may have taken it
    // away.
    bool End() override {
        ServerSkill::End();
        if (this->HasOwner()) this->m_pOwner->SetMoveSpeedRate(1);
        return true;
    }
    void GiveBack() override {
        // An idle skill leaves the rate alone, as End has already set it back.
        if (this->m_bActive) this->m_pOwner->SetMoveSpeedRate(1);
    }
};

class ServerSpeedSkill : public PaceSkill<SpeedSkillInfo> {
public:
    using PaceSkill::PaceSkill;

    // A rate of 1 keeps the last monster's value from reaching the next one if no record is set.
    bool Reset() override {
        m_Info.m_fSpeedRate = 1;
        return TunedSkill::Reset();
    }
    bool Start(bool /*announce*/) override {
        if (!ServerSkill::Start(true)) return false;
        m_pOwner->SetMoveSpeedRate(m_Info.m_fSpeedRate);
        return true;
    }
};

/// It stands while it aims.
template <class Info>
class StandingSkill : public PaceSkill<Info> {
public:
    using PaceSkill<Info>::PaceSkill;

    // StopMoving ends the present movement, and the rate of 0 holds the monster in place until End
    // or GiveBack sets it to 1.
    bool Start(bool /*announce*/) override {
        if (!ServerSkill::Start(true)) return false;
        this->m_pOwner->StopMoving();
        this->m_pOwner->SetMoveSpeedRate(0);
        return true;
    }
};
using ServerLockOnSkill = StandingSkill<LockOnSkillInfo>;
using ServerMultiLockOnSkill = StandingSkill<MultiLockOnSkillInfo>;

// ---- Its end kills the monster

class ServerDeathSkill : public ServerSkill {
public:
    using ServerSkill::ServerSkill;

protected:
    // The monster is both attacker and victim. It may be gone afterwards, so callers check
    // HasOwner before they touch it again.
    void HurtOwner(float amount);
};

/// By its own weapon.
void ServerDeathSkill::HurtOwner(float amount) {
    SendFatalHit(
        *m_pOwner, m_pOwner->m_hObject,
        {.m_fDamageAmount = amount, .m_tWeaponType = GetWeaponIdInHand(*m_pOwner), .m_eDamageType = kDamagePassedOn});
}

class ServerSelfDestructSkill : public ServerDeathSkill {
public:
    using ServerDeathSkill::ServerDeathSkill;

    // Each step can cost the skill its owner: first the event of ServerSkill::End, then the fatal
    // hit. That is why HasOwner is asked twice.
    bool End() override {
        ServerSkill::End();
        if (HasOwner()) HurtOwner(GetFatalDamage(m_pOwner->m_nHealth));
        if (HasOwner()) m_pOwner->ClearDeathList();
        return true;
    }
};
using ServerPoisonBoom = ServerSelfDestructSkill;

/// What else happens to its chain is up to its attribute.
class ServerJumaSkill : public ServerDeathSkill {
public:
    using ServerDeathSkill::ServerDeathSkill;

    bool End() override {
        ServerSkill::End();
        if (HasOwner()) HurtOwner(GetAmount(m_pOwner->m_nHealth));
        return true;
    }

private:
    // The point where a derived skill changes the damage without repeating the order of steps in
    // End.
    virtual float GetAmount(int health) const { return GetFatalDamage(health); }
};
using ServerJumaRangeBoomSkill = ServerJumaSkill;
using ServerJumaBackStepSkill = ServerJumaSkill;
using ServerJumaStopSkill = ServerJumaSkill;
using ServerJumaNoneSkill = ServerJumaSkill;

class ServerJumaGroupBoomSkill : public ServerJumaSkill {
    using ServerJumaSkill::ServerJumaSkill;

    // At a health of 0 or less the hit is still sent, but with an amount of 0; at 50 it is
    // GetFatalDamage(50).
    float GetAmount(int health) const override { return health > 0 ? GetFatalDamage(health) : 0; }
};

// These use ServerSkill as it is: notice, duration and cool-down, with no effect of their own.
// Skill::SetInfo accepts a record of whatever kind and keeps its SkillInfo part.
const SkillRegistration<ServerSkill> kPlain{kSkillPlain2, kSkillPlain3, kSkillPlain5, kSkillPlain6, kSkillPlain7};
const SkillRegistration<ServerSpeedSkill> kSpeed{kSkillSpeed};
const SkillRegistration<ServerLockOnSkill> kLockOn{kSkillLockOn, kSkillLockOn2};
const SkillRegistration<ServerMultiLockOnSkill> kMultiLockOn{kSkillMultiLockOn};
const SkillRegistration<ServerSelfDestructSkill> kSelfDestruct{kSkillSelfDestruct};
const SkillRegistration<ServerPoisonBoom> kPoisonBoom{kSkillPoisonBoom};
// This type and the next three run the same code. What sets them apart is m_nType, from which
// JumaSkillToAttribute gets the attribute: 1 for kSkillJumaRangeBoom, 5 for kSkillJumaNone.
const SkillRegistration<ServerJumaRangeBoomSkill> kRangeBoom{kSkillJumaRangeBoom};
const SkillRegistration<ServerJumaBackStepSkill> kBackStep{kSkillJumaBackStep};
const SkillRegistration<ServerJumaStopSkill> kStop{kSkillJumaStop};
const SkillRegistration<ServerJumaNoneSkill> kNone{kSkillJumaNone};
const SkillRegistration<ServerJumaGroupBoomSkill> kGroupBoom{kSkillJumaGroupBoom};

}  // namespace
