// The bear's launcher: a salvo, each missile in its own time at a place of its own.

#include "ai/level/sl_node.h"
#include "ai/skills/arena_skills.h"
#include "character/damage_types.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <vector>

namespace {

// Fires a salvo of missiles at level nodes, each with its own timer and state. Start reads the
// tuning values, and BuildTargets draws the nodes and times and tells the clients about them.
// Update steps each missile whose timer is done through Advance, which launches it, lands it and
// at last calls Explode. When every missile is kDone, Update ends the skill.
class ServerBigBearLauncherSkill : public TunedSkill<BigBearLauncherSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;

private:
    // Start announces 1, the value of kWaiting; Advance announces kFlying and kDone but not
    // kLanded. The numbers go out through AnnouncePhase, so a reordering changes what is sent.
    enum State { kWaiting = 1, kFlying, kLanded, kDone };
    struct LauncherTarget {
        int m_nNode = 0;
        std::uint32_t m_nFlyTime = 0;
        std::uint32_t m_nTargetTime = 0;  ///< until it starts
        TimeController m_Timer;
        State m_eState = kWaiting;
    };

    void ReadScripts();
    bool BuildTargets();  ///< false when a node is missing: the salvo ends with the one before
    void SendTargetInfo() const;
    bool Advance(LauncherTarget& target);  ///< false once the skill is over
    bool Explode(int node);

    int m_nTargetCount = 0;
    int m_nRange = 0;
    float m_fDamage = 0;
    int m_nFireStayTime = 0;
    int m_nTargetTimeMin = 0, m_nTargetTimeMax = 0;
    int m_nFlyTimeMin = 0, m_nFlyTimeMax = 0;
    std::vector<LauncherTarget> m_Targets;
    std::vector<int> m_Nodes;
};

// Only the old salvo is dropped here; the tuning values are read again at each Start.
bool ServerBigBearLauncherSkill::Reset() {
    TunedSkill::Reset();
    m_Targets.clear();
    return true;
}

void ServerBigBearLauncherSkill::ReadScripts() {
    constexpr int kUsualCount = 6;
    m_nTargetCount = GetSkillInt("Arena_BigBear_Launcher_TargetCount", kUsualCount);
    m_nRange = GetSkillInt("Arena_BigBear_Launcher_Range");
    m_fDamage = GetSkillFloat("Arena_BigBear_Launcher_Damage");
    m_nFireStayTime = GetSkillInt("Arena_BigBear_Launcher_Fire_StayTime");
    m_nTargetTimeMin = GetSkillInt("Arena_BigBear_Launcher_TargetTime_Min");
    m_nTargetTimeMax = GetSkillInt("Arena_BigBear_Launcher_TargetTime_Max");
    m_nFlyTimeMin = GetSkillInt("Arena_BigBear_Launcher_FlyTime_Min");
    m_nFlyTimeMax = GetSkillInt("Arena_BigBear_Launcher_FlyTime_Max");
}

bool ServerBigBearLauncherSkill::Start(bool announce) {
    constexpr int kBegun = 1;
    if (!HasOwner() || !PartHostGate(*m_pOwner) || !TunedSkill::Start(announce)) return false;
    // Must come before BuildTargets, which uses the count and the time ranges read here.
    ReadScripts();
    AnnouncePhase(m_pOwner, m_nType, kBegun);
    // The result isn't needed: a shortened salvo still flies. With no targets at all, Update ends
    // the skill on its next active run, since all_of holds for an empty list.
    BuildTargets();
    return true;
}

bool ServerBigBearLauncherSkill::End() {
    SendEndSkill();
    return TunedSkill::End();
}

bool ServerBigBearLauncherSkill::BuildTargets() {
    constexpr int kFirstNode = 13, kNodes = 21;
    m_Targets.clear();
    m_Nodes.clear();
    for (int i = 0; i < kNodes; ++i) m_Nodes.push_back(kFirstNode + i);
    Shuffle(m_Nodes);
    // Cutting a shuffled list gives nodes without repeats, drawn from 13 to 33. A count of 6 keeps
    // six of them, 30 is held to 21 and -1 to 0.
    m_Nodes.resize(static_cast<std::size_t>(std::clamp(m_nTargetCount, 0, kNodes)));
    for (const int node : m_Nodes) {
        if (!GetSLNodeObject(node)) return false;
        LauncherTarget target{.m_nNode = node};
        target.m_nFlyTime = ToSpan(GetRandomInt(m_nFlyTimeMin, m_nFlyTimeMax));
        // A drawn time of 1500 and a stay of 500 give a launch after 2000 ms. With a flight of
        // 800, SendTargetInfo reports 2800 as the total.
        target.m_nTargetTime = ToSpan(GetRandomInt(m_nTargetTimeMin, m_nTargetTimeMax)) + ToSpan(m_nFireStayTime);
        // Started before push_back, because the vector gets a copy of this local.
        target.m_Timer.Start(target.m_nTargetTime);
        m_Targets.push_back(target);
    }
    SendTargetInfo();
    return true;
}

void ServerBigBearLauncherSkill::SendTargetInfo() const {
    MessageWriter message = Pack(MSG_SC_BIGBEAR_TARGETINFO);
    message.WriteBits(static_cast<std::uint32_t>(m_pOwner->GetAIIndex()), 32);
    message.WriteBits(m_nType, 8);
    message.WriteBits(static_cast<std::uint32_t>(m_Targets.size()), 8);
    for (const LauncherTarget& target : m_Targets) {
        message.WriteBits(static_cast<std::uint32_t>(target.m_nNode), 8);
        message.WriteBits(target.m_nTargetTime + target.m_nFlyTime, 32);
        message.WriteBits(target.m_nFlyTime, 32);
        message.WriteBits(target.m_nTargetTime, 32);
    }
    SendToClient(message, {});
}

void ServerBigBearLauncherSkill::Update() {
    if (!m_bActive || !m_pOwner->m_bAlive) return;
    for (LauncherTarget& target : m_Targets)
        if (IsStepTimerDone(target.m_Timer) && !Advance(target)) return;
    if (std::ranges::all_of(m_Targets, [](const LauncherTarget& target) { return target.m_eState == kDone; })) End();
}

bool ServerBigBearLauncherSkill::Advance(LauncherTarget& target) {
    constexpr std::uint32_t kPause = 1000;
    switch (target.m_eState) {
        case kWaiting:
            target.m_Timer.Start(target.m_nFlyTime);
            target.m_eState = kFlying;
            AnnouncePhase(m_pOwner, m_nType, kFlying);
            break;
        // The timer isn't started again. The explosion follows on a later call, as Update advances
        // a missile at most once each time.
        case kFlying: target.m_eState = kLanded; break;
        case kLanded:
            // Set before the explosion, so that this missile can't explode twice, whatever Explode
            // returns.
            target.m_eState = kDone;
            if (!Explode(target.m_nNode)) return false;
            AnnouncePhase(m_pOwner, m_nType, kDone);
            target.m_Timer.Start(kPause);
            break;
        case kDone: break;
    }
    return true;
}

bool ServerBigBearLauncherSkill::Explode(int number) {
    const SLNode* const node = GetSLNodeObject(number);
    // A node that is gone costs this one blast; true lets the rest of the salvo go on.
    if (!node) return true;
    const LTVector centre = node->GetPosition();
    const auto isNear = [&](CCharacter& one) {
        return VectorDistance(one.GetPosition(), centre) < static_cast<float>(m_nRange);
    };
    return HitArenaPlayers(*this, kLastAIModeSlot, BlowReach::First, m_fDamage, kDamageExplosion, isNear) &&
           HitArenaDecoys(*this, BlowReach::First, {}, m_fDamage, isNear);
}

const SkillRegistration<ServerBigBearLauncherSkill> kLauncher{kSkillBigBearLauncher};

}  // namespace
