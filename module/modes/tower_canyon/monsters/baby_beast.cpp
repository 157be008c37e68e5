// A small beast that leaps now and then, when it stands near the middle of the floor.

#include "ai/scripted/tree_leaves.h"
#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/high_leap.h"
#include "modes/tower_canyon/monsters/common/skill_messages.h"
#include "modes/tower_canyon/monsters/common/tree.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/random.h"
#include "shell/utils.h"

namespace {

struct BabyBeastLife {
    float m_fLeapPercent = 0;
};

class BabyBeastController : public AI3ObjectController {
public:
    using AI3ObjectController::AI3ObjectController;
    void BuildBehaviorTree() override {
        FightTree tree(*this);
        // It hunts without any condition, but strikes with weapon 0 only while the target is in
        // range of it.
        tree.Hunt<MoveTowardTarget>({}, 0);
        tree.Attack({tree.IsInRangeOf(0)}, {0});
    }
    /// It turns to whoever has hurt it more.
    bool CanChangeTarget(HOBJECT present, HOBJECT other) override {
        return !present || m_pOwnerEx->CompareAggro(present, other);
    }
};

}  // namespace

// It decides only when to leap; once BeginLeap has run, HighLeaper carries it through the steps
// and starts the next pause at the end.
class BabyBeast : public WithLife<HighLeaper, BabyBeastLife> {
public:
    BabyBeast() : WithLife(Style{.height = 1600, .riseTime = 1000, .restHeight = 140, .landsFarAhead = false}) {
        m_strTypeName = "BabyBeast";
    }
    std::unique_ptr<AIObjectController> CreateController() override {
        return std::make_unique<BabyBeastController>(this);
    }
    void CallScriptRespawn() override;
    void Update() override;
    void ResendVelocity() override;
    void TellLeapStep() override { AnnounceSkillStep(*this, m_eLeap); }

private:
    void TryLeap();
};
REGISTER_CLASS(BabyBeast);

void BabyBeast::CallScriptRespawn() {
    constexpr std::uint32_t kFirstLeap = 5000;  // ms
    WithLife::CallScriptRespawn();
    ReadLeapValues({}, "BabyBeast_");
    ReadScriptValues({{"BabyBeast_BigleapPercent", &m_fLeapPercent, 50}});
    // The first pause is fixed at 5 seconds; later ones last m_fLeapPause, which the scripts set.
    m_LeapPause.Start(kFirstLeap);
}

void BabyBeast::Update() {
    // Asked before the base update, so that a leap begun here already rises in the same update.
    // All four conditions matter: a second BeginLeap in the air would set a new apex above the
    // present height.
    if (m_bAlive && m_eLeap == kOnGround && m_LeapPause.m_bDone && !IsAttacking()) TryLeap();
    WithLife::Update();
}

void BabyBeast::TryLeap() {
    constexpr int kLeap = 0;
    const LTVector position = GetPosition();
    // The pause isn't started again here, so it asks anew at each update until it is near enough.
    if (!IsNearCentre(position)) return;
    // A failed draw costs a whole pause: at 50 percent, a draw of 70 makes it wait m_fLeapPause
    // seconds before the next try.
    if (static_cast<float>(Rand() % 100) > m_fLeapPercent) {
        m_LeapPause.Start(ToMilliseconds(m_fLeapPause));
        return;
    }
    BeginLeap(position);
    AnnounceSkill(*this, kLeap);
}

void BabyBeast::ResendVelocity() {
    if (m_bAlive) WithLife::ResendVelocity();
}
