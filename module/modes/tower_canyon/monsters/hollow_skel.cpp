// It runs at its target and blows itself up beside it. Whoever shoots it in time hears no explosion.

#include "ai/fight_tools.h"
#include "ai/manager/spawn_work.h"
#include "character/damage_types.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "modes/tower_canyon/monsters/common/troopers.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"

namespace {

struct HollowSkelMind {
    float m_fBlastRange = 0;
    float m_fBlastDamage = 0;
};

class HollowSkelController : public WithLife<SeekerController, HollowSkelMind> {
public:
    // It hunts placed weapons as well as players.
    explicit HollowSkelController(AI3ServerObject* owner) : WithLife(owner, kFindPlayers | kFindPlacedWeapons) {}
    bool Init() override;
    void Reset() override;

private:
    enum State { kRises, kRuns = 2, kBurns = 5 };  // clients know others in between

    void Run();
    void Burn();
    void BlowUp();
};

// Rises for 2.2 s, runs until the target is within the range of attack 0, and then burns. No state
// leads back from burning, so a target that gets away no longer stops the explosion.
bool HollowSkelController::Init() {
    constexpr float kRiseTime = 2.2f;
    DefineState(kRises, {.begin = [this] { SetTimedNextState(kRuns, kRiseTime); }});
    DefineState(kRuns, {.begin = [] {}, .update = [this] { Run(); }});
    DefineState(kBurns, {.begin = [this] { StopOwner(); }, .update = [this] { Burn(); }});
    return true;
}

void HollowSkelController::Reset() {
    WithLife::Reset();
    // A monster in the pool must not start to rise.
    if (IsInPool()) return;
    ReadScriptClassValues(Monster().m_strScriptClass,
                          {{"Suicide_Range", &m_fBlastRange, 0, kCentimetres}, {"Suicide_Damage", &m_fBlastDamage, 0}});
    Monster().SetSpawnAnimation("M-Rezen");
    FSM::ChangeState(kRises);
}

void HollowSkelController::Run() {
    if (IsTargetInAttackRange(0)) {
        FSM::ChangeState(kBurns);
        // Leaves at once, so that the chase does not set it moving again after kBurns has stopped
        // it.
        return;
    }
    Look();
    m_Chaser.Update(*this, false);
}

/// As long as something protects it, it burns on.
void HollowSkelController::Burn() {
    constexpr float kBurnTime = 1;
    // Tested in each update: if the protection ends 3 s after the fire began, it blows up then,
    // without another second of burning.
    if (m_fTimeInState >= kBurnTime && Monster().CanBeKilled()) BlowUp();
}

// The blast belongs to this method and not to OnDeath, so a monster killed by others does no
// damage. It kills itself first and strikes afterwards, provided that the kill has not ended this
// life. Each strike may end it too, hence the test inside the loop. Cores are hit as well as
// players.
void HollowSkelController::BlowUp() {
    AI3ServerObject& monster = Monster();
    const SameLife sameLife(monster);
    monster.Kill(kKilledByLevel, &monster, kDamageUnscaled, -1);
    if (!sameLife) return;
    for (const HOBJECT object :
         g_pServer->ObjectsInSphere(GetOwnerPosition(), m_fBlastRange, kFindPlayers | kFindCores))
        if (sameLife) Strike(monster, object, {.damage = m_fBlastDamage});
}

}  // namespace

class HollowSkel : public AI3ServerObject {
public:
    HollowSkel() {
        m_strTypeName = "HollowSkel";
        m_fRemovalDelay = 1;
    }
    std::unique_ptr<AIObjectController> CreateController() override {
        return std::make_unique<HollowSkelController>(this);
    }
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
};
REGISTER_CLASS(HollowSkel);

/// Nothing of it is left.
void HollowSkel::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // Hidden before the base class handles the death, whether it was shot or blew itself up.
    ShowAIObject(m_hObject, false);
    AI3ServerObject::OnDeath(killer, blow);
}
