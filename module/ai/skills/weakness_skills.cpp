// Skills that open parts of a boss: there he can be hurt.

#include "ai/animation_names.h"
#include "ai/server_object.h"
#include "ai/skills/reported_skills.h"
#include "ai/skills/skill_list.h"
#include "ai/skills/skill_routines.h"
#include "ai/skills/weak_points.h"
#include "ai/states/state_steps.h"
#include "character/damage_types.h"
#include "character/parts.h"
#include "protocol/monster_notices.h"
#include "protocol/skills.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <span>
#include <utility>

namespace {

/// At the commas; empty ones don't count. Those for which there is no place are left out.
void SplitNames(std::string_view text, std::span<std::string> names) {
    std::size_t count = 0;
    while (!text.empty() && count < names.size()) {
        const std::size_t end = std::min(text.find(','), text.size());
        if (const std::string_view name = Trim(text.substr(0, end)); !name.empty()) names[count++] = name;
        // After the last name, end + 1 lies past the text, and remove_prefix may not go that far.
        text.remove_prefix(std::min(end + 1, text.size()));
    }
}

}  // namespace

// ---- The boss stops and opens a part for a while. Enough damage meanwhile breaks it.

namespace {

// Opening, three idle stages and recovery follow one another, then the skill ends itself. Enough
// lost health in the opening or the first two idle stages leads to kBroken and kBreaking instead.
// Advance changes the stages, and TestBreak watches the health.
class ServerWeaknessSkill : public TunedSkill<WeaknessSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool SetInfo(const SkillInfo& info) override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    // The order counts: Update tests for a break just in the stages before kIdle3.
    enum Stage { kOpening, kIdle1, kIdle2, kIdle3, kRecovery, kBroken, kBreaking };

    void Advance();
    void Enter(Stage stage, std::string_view animation, bool looping);
    void TestBreak();
    void Finish();
    void SetPart(PartState state) const;

    Stage m_nStage = kOpening;
};

// The second text of the row lists the idle animations, the third those for recovery and break, as
// in "recover,break". The base class goes first, as the names are split from m_Info.
bool ServerWeaknessSkill::SetInfo(const SkillInfo& info) {
    if (!TunedSkill::SetInfo(info)) return false;
    SplitNames(m_Info.m_Animations[1], m_Info.m_IdleAnimations);
    std::array<std::string, 2> last;
    SplitNames(m_Info.m_Animations[2], last);
    m_Info.m_strRecoverAnimation = last[0];
    m_Info.m_strBreakAnimation = last[1];
    return true;
}

void ServerWeaknessSkill::SetPart(PartState state) const {
    CParts::SetPartsState(m_pOwner->m_hObject, state, {}, m_pOwner->m_nDamageEffectStep);
}

bool ServerWeaknessSkill::Start(bool announce) {
    if (!ServerSkill::Start(announce)) return false;
    m_nStage = kOpening;
    PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[0], false);
    m_pOwner->SetMoveSpeedRate(0);
    SetPart(kPartShown);
    // TestBreak measures the damage from here, so health lost before the start doesn't count.
    m_Info.m_fStartHealth = static_cast<float>(m_pOwner->m_nHealth);
    m_Info.m_fElapsed = 0;
    return true;
}

bool ServerWeaknessSkill::End() {
    if (HasOwner()) {
        m_pOwner->m_bSkillLock = false;
        m_pOwner->SetMoveSpeedRate(1);
    }
    ServerSkill::End();
    if (HasOwner()) SetPart(kPartPlain);
    return true;
}

void ServerWeaknessSkill::Update() {
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    Skill::Update();
    if (!m_bActive) return;
    m_Info.m_fElapsed += g_pServer->FrameTime(m_pOwner->m_hObject) * 1000;
    Advance();
    // Comes after Advance, so the frame that enters kIdle3 no longer tests for a break.
    if (m_bActive && m_nStage < kIdle3) TestBreak();
}

void ServerWeaknessSkill::Advance() {
    const bool isDone = IsOwnerAnimationDone(*m_pOwner);
    // Each idle stage lasts the full delay, as Enter sets the time back to 0: with 2000 the three
    // take about six seconds together.
    const bool isDue = m_Info.m_fElapsed >= m_Info.m_fStageDelay;
    switch (m_nStage) {
        case kOpening:
            if (isDone) Enter(kIdle1, m_Info.m_IdleAnimations[0], true);
            break;
        case kIdle1:
            if (isDue) Enter(kIdle2, m_Info.m_IdleAnimations[1], true);
            break;
        case kIdle2:
            if (isDue) Enter(kIdle3, m_Info.m_IdleAnimations[2], true);
            break;
        case kIdle3:
            if (isDue) Enter(kRecovery, m_Info.m_strRecoverAnimation, false);
            break;
        case kBroken:
            // Being broken is a stage of its own, so the part is destroyed in the update after the
            // hit and not within it. This call may end the skill, hence the test that follows.
            SetPart(kPartDestroyed);
            if (m_bActive) Enter(kBreaking, m_Info.m_strBreakAnimation, false);
            break;
        case kRecovery:
        case kBreaking:
            if (isDone) Finish();
            break;
    }
}

void ServerWeaknessSkill::Enter(Stage stage, std::string_view animation, bool looping) {
    m_nStage = stage;
    m_Info.m_fElapsed = 0;
    // Without a name the stage and its clock still change, and the animation that is playing goes
    // on.
    if (animation.empty()) return;
    PlayOnBothTrackers(*m_pOwner, animation, looping);
    m_pOwner->BroadcastAnimation(kAnimSkillStep, {}, animation, looping);
}

void ServerWeaknessSkill::TestBreak() {
    // It takes strictly more: with a threshold of 100 and 5000 health at the start, 4900 isn't
    // enough and 4899 is.
    if (!(m_Info.m_fStartHealth - static_cast<float>(m_pOwner->m_nHealth) > m_Info.m_fDamageThreshold)) return;
    // Set before the hit, so that whatever the hit sets off finds the stage already changed.
    m_nStage = kBroken;
    ApplyArenaHit({}, m_pOwner->m_hObject, m_Info.m_fBreakDamage, kDamageWeakPoint);
}

void ServerWeaknessSkill::Finish() {
    SendToClient(
        Pack(MSG_SC_INTERRUPT_SKILL_ACK, GAMEPROTO_SC_INTERRUPT_SKILL_ACK{.m_nAIIndex = m_pOwner->GetAIIndex()}), {});
    End();
}

const SkillRegistration<ServerWeaknessSkill> kWeakness{kSkillWeakness};
const SkillRegistration<ServerPassiveWeaknessSkill> kPassiveWeakness{kSkillPassiveWeakness};

}  // namespace

// ---- Parts that are open all the time

bool ServerPassiveWeaknessSkill::Reset() {
    m_bTriggered = false;
    m_BrokenParts.clear();
    return ServerSkill::Reset();
}

bool ServerPassiveWeaknessSkill::SetInfo(const SkillInfo& info) {
    constexpr int kMostParts = 64;
    if (!TunedSkill::SetInfo(info)) return false;
    // Bounds the loop below: 200 in the table becomes 64. With 0 or less no part is shown, and
    // Update starts nothing.
    m_Info.m_nPartCount = std::min(m_Info.m_nPartCount, kMostParts);
    for (int part = 1; HasOwner() && part <= m_Info.m_nPartCount; ++part)
        CParts::SetPartsState(m_pOwner->m_hObject, kPartShown, {}, part);
    return true;
}

bool ServerPassiveWeaknessSkill::Start(bool announce) {
    const bool isStarted = ServerSkill::Start(announce);
    // Here m_bActive means that a broken part waits to be destroyed. OnPartBroken sets it, so a
    // start must not leave it on.
    m_bActive = false;
    return isStarted;
}

void ServerPassiveWeaknessSkill::Update() {
    constexpr std::uint32_t kLongestWait = 60000;  // ms, for the client that sees it break
    if (!HasOwner() || !m_pOwner->m_bAlive) return;
    // If no request comes from the client, the parts go after a minute all the same.
    if (!m_BrokenParts.empty() && g_pServer->Milliseconds() - m_nBreakTime > kLongestWait) return OnDestroyRequest();
    if (m_bTriggered || m_Info.m_nPartCount < 1) return;
    if (!IsDone(m_pOwner->m_pTimer[kSkillTimer])) return;
    // Set before Start and cleared in Reset, so a start that fails isn't tried again until then.
    m_bTriggered = true;
    Start(true);
}

void ServerPassiveWeaknessSkill::OnPartBroken(const CParts& part) {
    // Just the first part sets the clock: with parts broken at 10 and 50 seconds, both go soon
    // after 70.
    if (m_BrokenParts.empty()) m_nBreakTime = g_pServer->Milliseconds();
    if (std::ranges::find(m_BrokenParts, part.m_hObject) == m_BrokenParts.end())
        m_BrokenParts.push_back(part.m_hObject);
    SendToClient(Pack(MSG_SC_PASSIVEWEAK_DESTROY, MonsterNotice{.m_nAIIndex = m_pOwner->GetAIIndex()}), {});
    m_bActive = true;
}

void ServerPassiveWeaknessSkill::OnDestroyRequest() {
    if (!HasOwner() || m_BrokenParts.empty()) return;
    // The list is emptied first, so a call that comes back here while a part is being destroyed
    // finds nothing to do.
    for (const HOBJECT object : std::exchange(m_BrokenParts, {}))
        if (CParts* const part = CParts::FindPart(object)) part->SetState(kPartDestroyed);
    m_bActive = false;
    // Tested again, since destroying a part may have taken the owner away.
    if (!HasOwner()) return;
    m_pOwner->SetSkillPhase(kLineDivesDeep, true);
    m_pOwner->m_nDiveStartTime = g_pServer->Milliseconds();
    m_pOwner->m_fDiveStartHeight = m_pOwner->GetPosition().y;
    m_pOwner->m_bDiving = m_pOwner->m_bMoving = true;
}

bool GivePartToSkill(AIServerObject& owner, CParts& part) {
    Skill* const skill = owner.m_pSkillList ? owner.m_pSkillList->GetSkill(kSkillPassiveWeakness) : nullptr;
    // A null skill stays null through the cast, so an owner without a list needs no case of its
    // own.
    auto* const weakness = dynamic_cast<ServerPassiveWeaknessSkill*>(skill);
    if (weakness) weakness->OnPartBroken(part);
    return weakness != nullptr;
}
