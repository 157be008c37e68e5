// Lasers that the clients draw. What they do here: turn, hold still, and choose whom they aim at.

#include "ai/animation_names.h"
#include "ai/server_object.h"
#include "ai/skills/laser_tools.h"
#include "ai/skills/living_players.h"
#include "ai/skills/skill_routines.h"
#include "ai/states/state_steps.h"
#include "protocol/skills.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// ---- One that is aimed once, in up to four animations

class ServerLaserSkill : public TunedSkill<LaserSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    // The return value tells whether the skill runs. The direction to the target is taken here
    // once, and `Update` only changes animations and never turns the owner again.
    bool Start(bool announce) override;
    void Update() override;

private:
    // An empty name means that the record has no such animation. Steps in `Update` build on each
    // other, so a missing one also keeps the later ones from beginning.
    bool Has(std::size_t animation) const { return !m_Info.m_Animations[animation].empty(); }

    int m_nPhase = 0;  ///< how many of the last three have begun
};

bool ServerLaserSkill::Start(bool /*announce*/) {
    // The object serves many uses, and a phase left from the last one would keep the second
    // animation from starting.
    m_nPhase = 0;
    if (!ServerSkill::Start(true)) return false;
    const AITargetRecord& target = m_pOwner->m_Target;
    LTVector place;
    if (!g_pServer->GetPosition(target.m_hObject, place) || IsObjectTargetType(target.m_eType) ||
        m_pOwner->m_nHealth <= 0)
        return false;
    // Without a first animation the start still succeeds, but the owner is not turned and the
    // clients get no turn.
    if (!Has(0)) return true;
    PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[0], false);
    const LTVector direction = Normalized(place - m_pOwner->GetPosition());
    m_pOwner->SetFacingVector(direction);
    m_pOwner->BroadcastAnimation(kAnimTurn, direction);
    return true;
}

void ServerLaserSkill::Update() {
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    Skill::Update();
    if (!HasOwner() || !g_pServer->ObjectOf(m_pOwner->m_Target.m_hObject)) return;
    const ILTModel::Playing playing = g_pModel->NowPlaying(m_pOwner->m_hObject, m_pOwner->m_nUpperTracker);
    if (playing.animation == -1) return;
    // The upper tracker must have played its animation to the end before phase 1 begins. -1 above
    // means that nothing plays, and then the phases stand still.
    if (playing.time >= playing.length && m_nPhase == 0 && Has(1)) {
        PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[1], true);
        // The interval before the last animation counts from here, not from the start of the skill
        // or of the third animation.
        m_Info.m_nStartTime = g_pServer->Milliseconds();
        m_nPhase = 1;
    }
    // This needs no wait of its own: with both names present, one update goes from phase 0 through
    // 1 to 2.
    if (m_nPhase == 1 && Has(2)) {
        PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[2], false);
        m_nPhase = 2;
    }
    if (m_nPhase == 2 && Has(3) && HasPassed(m_Info.m_nStartTime, m_Info.m_nInterval)) {
        PlaySkillAnimation(*m_pOwner, m_Info.m_Animations[3], false);
        m_nPhase = 3;
    }
}

// ---- The boss hangs still until a client says that it is over

template <class Info>
class HoldingLaserSkill : public TunedSkill<Info> {
public:
    using TunedSkill<Info>::TunedSkill;

    // However the skill ends, what `Hold` did to the owner is undone first.
    bool End() override {
        LetGo();
        return ServerSkill::End();
    }
    // The base update is not called. All that happens here is the way out when the end is not
    // reported in time.
    void Update() override {
        if (this->m_bActive && this->m_pOwner->m_bAlive && this->HasWaitedTooLong()) End();
    }
    // `LetGo` writes to the owner without asking who held it. Without this test, giving back an
    // unused skill would set a monster moving that something else had stopped.
    void GiveBack() override {
        if (this->m_bActive) LetGo();
    }

protected:
    // Needs an owner. Each call must be matched by `LetGo`, which restores the movement and the
    // phase.
    void Hold() {
        this->m_Info.m_nStartTime = g_pServer->Milliseconds();
        this->m_pOwner->m_bMoving = false;
        this->m_pOwner->SetSkillPhase(kLineIdles, true);
    }
    void LetGo() {
        if (!this->HasOwner()) return;
        this->m_pOwner->m_bMoving = true;
        this->m_pOwner->SetSkillPhase(kLineRises, false);
    }
};

class ServerMultiLaserSkill : public HoldingLaserSkill<MultiLaserSkillInfo> {
public:
    using HoldingLaserSkill::HoldingLaserSkill;

    bool Start(bool /*announce*/) override {
        // The base start comes first in the condition, so that a refused start ends it before the
        // owner is read.
        if (!ServerSkill::Start(true) || m_pOwner->m_nHealth <= 0) return false;
        Hold();
        return true;
    }
};

/// Of its record, it keeps what all lasers have.
class ServerRollingLaserSkill : public HoldingLaserSkill<LaserSkillInfo> {
public:
    using HoldingLaserSkill::HoldingLaserSkill;

    bool SetInfo(const SkillInfo& info) override {
        // The cast only checks the kind of record: any other is refused before the base takes
        // something from it.
        return dynamic_cast<const RollingLaserSkillInfo*>(&info) && HoldingLaserSkill::SetInfo(info);
    }
    // Here the owner is held before the base start, unlike in the multi laser. So all tests that
    // need no start come first, and a failed start has to let go again.
    bool Start(bool /*announce*/) override {
        // Only `kSkillRollingLaser` depends on the height. The second type begins anywhere.
        if (!HasOwner() || m_pOwner->m_nHealth <= 0 || (m_nType == kSkillRollingLaser && !IsLowEnough())) return false;
        Hold();
        if (ServerSkill::Start(true)) return true;
        LetGo();
        return false;
    }

private:
    // Only the height counts, and the limit itself is too high: with a target at y 500, 399 passes
    // and 400 does not.
    bool IsLowEnough() const {
        constexpr float kDepth = 100;
        return m_pOwner->GetPosition().y < m_pOwner->m_vKindTarget.y - kDepth;
    }
};

// ---- Some players at once

class ServerTwinLaserSkill : public LaserSkill<TwinLaserSkillInfo> {
public:
    using LaserSkill::LaserSkill;

    bool Start(bool announce) override;
    void Update() override {
        if (m_pOwner->m_bAlive) Skill::Update();
    }
    bool SendUsedSkill(HCLIENT client) override {
        SendToClient(Pack(MSG_SC_USED_SKILL, m_Announcement), client);
        return true;
    }

private:
    void Announce(std::span<const int> slots);

    GAMEPROTO_SC_USED_SKILL m_Announcement;  ///< who joins later hears the same
};

bool ServerTwinLaserSkill::Start(bool /*announce*/) {
    // The base start gets false because the targets are not drawn yet; `Announce` tells the
    // clients once they are.
    if (!ServerSkill::Start(false) || m_pOwner->m_nHealth <= 0) return false;
    LivingPlayers players;
    std::array<int, kLastAIModeSlot - kFirstAIModeSlot + 1> slots{};
    std::size_t count = 0;
    // `Draw` removes whom it returns, so no slot comes twice. The array has a place for each slot
    // of the mode, so a large target count cannot overrun it: asking for 5 with 2 alive gives 2.
    while (!players.IsEmpty() && static_cast<int>(count) < m_Info.m_nTargetCount)
        slots[count++] = players.Draw()->tCharacterIndex;
    if (count == 0) {
        // The base has already started, so it must be ended before the failure is reported.
        End();
        return false;
    }
    Announce(std::span(slots).first(count));
    return true;
}

// Needs at least one slot, as the loop starts at size minus one. With slots 9, 8 and 11 and a
// first slot of 8, `others` becomes 3, then 30, and the target field 9 * 10 + 3 = 93. The count in
// its last digit shows how many digits of `others` matter, even when leading ones are zero.
void ServerTwinLaserSkill::Announce(std::span<const int> slots) {
    int others = 0;  // a digit for each, the first one last
    for (std::size_t i = slots.size() - 1; i > 0; --i) others = others * 10 + slots[i] - kFirstAIModeSlot;
    const auto count = static_cast<int>(slots.size());
    const auto middle = static_cast<std::size_t>(Rand() % count);
    m_nAIIndex = static_cast<std::uint32_t>(m_pOwner->GetAIIndex());
    // The x of the position is no coordinate but the slot of one target, picked at random.
    m_Announcement = {.m_nTarget = static_cast<std::uint8_t>(slots[0] * 10 + count),
                      .m_nSkillType = static_cast<std::uint16_t>(m_nType),
                      .m_vPosition = {static_cast<float>(slots[middle]), 0, 0},
                      .m_nAIIndex = m_pOwner->GetAIIndex(),
                      .m_nSkillId = static_cast<std::uint16_t>(m_nSkillId),
                      .m_nAttackPower = static_cast<std::uint16_t>(others),
                      .m_nSkillSet = static_cast<std::uint8_t>(m_pOwner->m_nCurrentSkillId)};
    SendUsedSkill({});
}

const SkillRegistration<ServerLaserSkill> kLaser{kSkillLaser};
const SkillRegistration<ServerMultiLaserSkill> kMultiLaser{kSkillMultiLaser, kSkillMultiLaser2};
const SkillRegistration<ServerRollingLaserSkill> kRollingLaser{kSkillRollingLaser, kSkillRollingLaser2};
const SkillRegistration<ServerTwinLaserSkill> kTwinLaser{kSkillTwinLaser, kSkillTwinLaser2};

}  // namespace
