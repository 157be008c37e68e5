// A boss with a chain of cubes behind him: he makes them all shoot, or throw poison, at once.

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/skills/laser_tools.h"
#include "ai/skills/living_players.h"
#include "ai/skills/parked_monsters.h"
#include "ai/skills/skill_routines.h"
#include "character/find_character.h"
#include "protocol/skills.h"
#include "shell/globals.h"
#include "shell/numbers.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <array>

namespace {

// ---- The boss

template <SkillType kOfCubes>
class CubeControlSkill : public ServerSkill {
public:
    using ServerSkill::ServerSkill;

    /// Not before his first phase.
    bool Start(bool /*announce*/) override {
        // A refused start still goes through End, like the other refusals here.
        if (!HasOwner() || m_pOwner->m_nPhaseValue == 0) {
            End();
            return false;
        }
        // Announces whatever the caller asked for.
        if (!ServerSkill::Start(true)) return false;
        if (g_pAIServerObjectManager) g_pAIServerObjectManager->CommandGroupSkill(kOfCubes);
        // The command makes other monsters act, so the owner is asked for once more before success
        // is reported.
        return HasOwner();
    }
    void Update() override {
        // Calls Skill::Update by name, past ServerSkill.
        if (m_bActive && m_pOwner->m_bAlive) Skill::Update();
    }
};
using ServerCubeLaserControlSkill = CubeControlSkill<kSkillCubeLaser>;
using ServerCubePoisonControlSkill = CubeControlSkill<kSkillCubePoison>;

// ---- A cube's beam

class ServerCubeLaserSkill : public TunedSkill<CubeLaserSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Start(bool announce) override;
    void Update() override;
    bool SendUsedSkill(HCLIENT client) override {
        SendToClient(Pack(MSG_SC_USED_SKILL, m_Announcement), client);
        return true;
    }

private:
    // Update steps through these by adding one and uses them as an index into its table of times,
    // so the order must fit that table. kOver has no time of its own.
    enum Phase : int { kTurns, kWarns, kCharges, kFires, kFades, kOver };

    void Announce(int target);
    void Enter(Phase phase);
    void ApplyBeamDamage();

    Phase m_ePhase = kTurns;
    std::uint32_t m_nPhaseStart = 0;         ///< clock
    GAMEPROTO_SC_USED_SKILL m_Announcement;  ///< who joins later hears the same
    // A handle instead of a pointer: if the player leaves during the charge, asking for his
    // position fails and the skill ends.
    HOBJECT m_hTarget;
    // Set once, at the end of the charge; the beam doesn't follow him afterwards.
    LTVector m_vAim;
    LTVector m_vOrigin;
    // One sum for each slot from the first to the last, both included, kept from frame to frame.
    std::array<float, kLastAIModeSlot - kFirstAIModeSlot + 1> m_afExposure{};
};

bool ServerCubeLaserSkill::Start(bool /*announce*/) {
    // The base stays silent because Announce sends a message of its own, which also names the
    // target.
    if (!ServerSkill::Start(false)) return false;
    const CCharacter* const target = LivingPlayers().Draw();
    if (!target) {
        End();
        return false;
    }
    m_hTarget = target->m_hObject;
    Announce(target->tCharacterIndex);
    m_ePhase = kTurns;
    m_nPhaseStart = g_pServer->Milliseconds();
    m_vOrigin = m_pOwner->GetPosition();
    m_afExposure.fill(0);
    return true;
}

void ServerCubeLaserSkill::Announce(int target) {
    m_nAIIndex = static_cast<std::uint32_t>(m_pOwner->GetAIIndex());
    // Kept as a member so that SendUsedSkill can repeat it unchanged for a single client.
    m_Announcement = {.m_nTarget = static_cast<std::uint8_t>(target),
                      .m_nSkillType = static_cast<std::uint16_t>(m_nType),
                      .m_nAIIndex = m_pOwner->GetAIIndex(),
                      .m_nSkillId = static_cast<std::uint16_t>(m_nSkillId),
                      .m_nSkillSet = static_cast<std::uint8_t>(m_pOwner->m_nCurrentSkillId)};
    SendUsedSkill({});
}

void ServerCubeLaserSkill::Enter(Phase phase) {
    m_ePhase = phase;
    // The next phase counts from this update, not from the moment the last one was due, so late
    // updates add up.
    m_nPhaseStart = g_pServer->Milliseconds();
    AnnouncePhase(m_pOwner, m_nType, phase);
}

void ServerCubeLaserSkill::Update() {
    // The beam burns from 3500 ms after the start (1000 + 1000 + 1500) until 6500, and the skill
    // ends at 8000, plus the delays of the updates.
    constexpr std::array<std::uint32_t, kOver> kTimes{1000, 1000, 1500, 3000, 1500};  // ms
    if (!m_bActive || !m_pOwner->m_bAlive || m_ePhase == kOver) return;
    if (m_ePhase == kFires) ApplyBeamDamage();
    // The damage may have ended the skill, so m_bActive is read again. The check for kOver above
    // keeps the index inside the table.
    if (!m_bActive || !HasPassed(m_nPhaseStart, kTimes[static_cast<std::size_t>(m_ePhase)])) return;
    // Only the end of the charge needs the target. If he is gone, the next phase is still entered
    // and announced before the skill ends.
    const bool hasTarget = m_ePhase != kCharges || g_pServer->GetPosition(m_hTarget, m_vAim);
    Enter(static_cast<Phase>(m_ePhase + 1));
    if (!hasTarget || m_ePhase == kOver) End();
}

void ServerCubeLaserSkill::ApplyBeamDamage() {
    constexpr float kReach = 60;
    // Scaled by the frame time, so that the frame rate doesn't change the total: 0.05 at a rate of
    // 100 gives 5.
    const float gain = g_pServer->FrameTime() * m_Info.m_fDamageRate;
    // A hit can end the skill, and then the remaining slots are left alone.
    for (std::size_t i = 0; i < m_afExposure.size() && m_bActive; ++i) {
        CCharacter* const player = GetCharacterInSlot(kFirstAIModeSlot + static_cast<int>(i));
        if (IsAliveTarget(player) && BeamHitsSphere(m_vOrigin, m_vAim, player->GetPosition(), kReach))
            ExposeToBeam(*m_pOwner, *player, m_afExposure[i], gain);
    }
}

// ---- A cube's poison: a monster that waits for it

class ServerCubePoisonSkill : public TunedSkill<CubePoisonSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override {
        m_Waiting.Clear();
        return TunedSkill::Reset();
    }
    bool SetInfo(const SkillInfo& info) override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;
    void GiveBack() override { m_Waiting.TakeBack(); }

private:
    AICreateRecordPtr FindRow() const;  ///< null for none
    void Throw(AIServerObject& monster);

    std::uint32_t m_nStart = 0;  ///< clock
    ParkedMonsters m_Waiting;
};

// Looked up anew for each monster, so no row is held between runs.
AICreateRecordPtr ServerCubePoisonSkill::FindRow() const {
    return g_pAIServerObjectManager ? g_pAIServerObjectManager->FindEventRow(m_Info.m_nMonsterId) : nullptr;
}

bool ServerCubePoisonSkill::SetInfo(const SkillInfo& info) {
    if (!TunedSkill::SetInfo(info)) return false;
    m_Waiting.Open(m_pOwner);
    // Without a row it ends through the base: this class's own End would look for the same row
    // again. The info counts as accepted either way.
    if (const AICreateRecordPtr row = FindRow())
        m_Waiting.Park(row);
    else
        ServerSkill::End();
    return true;
}

bool ServerCubePoisonSkill::Start(bool /*announce*/) {
    // End parks a new monster if none waits, so a refused start also prepares the next try.
    if (m_Waiting.GetCount() == 0 || m_Info.m_nFlightTime <= 0) {
        End();
        return false;
    }
    m_nStart = g_pServer->Milliseconds();
    return ServerSkill::Start(true);
}

bool ServerCubePoisonSkill::End() {
    ServerSkill::End();
    // Parks only into an empty list, which keeps it at one monster.
    if (HasOwner() && m_pOwner->m_bAlive && m_Waiting.GetCount() == 0) m_Waiting.Park(FindRow());
    return true;
}

void ServerCubePoisonSkill::Update() {
    constexpr std::uint32_t kDelay = 2000;  // ms
    // Stands before the check for m_bActive: a dead cube gives its monster back even when the
    // skill isn't running.
    if (!m_pOwner->m_bAlive) return m_Waiting.TakeBack();
    if (!m_bActive || !HasPassed(m_nStart, kDelay)) return;
    if (AIServerObject* const monster = m_Waiting.TakeFirst()) Throw(*monster);
    // Comes after the throw, because End sees the empty list and parks the next monster.
    End();
}

/// Some part of the way to the middle of the arena.
void ServerCubePoisonSkill::Throw(AIServerObject& monster) {
    const LTVector from = m_pOwner->GetPosition(), middle = GetShellMapOffset();
    // In hundredths of the way: 0.25 to 0.75 makes 50 steps, so the part lies between 0.25 and
    // 0.74, and the farthest value itself isn't reached. Equal or swapped limits give the nearest
    // one and avoid a division by zero.
    const int range = TruncateToInt32((m_Info.m_fFarthest - m_Info.m_fNearest) * 100);
    const float part = m_Info.m_fNearest + (range > 0 ? static_cast<float>(Rand() % range) / 100 : 0);
    const LTVector way = WayOverGround(from, middle);
    FlyParkedMonster(monster, from, from + way * part, static_cast<float>(m_Info.m_nFlightTime));
}

// The controls have types of their own, apart from those which they pass to CommandGroupSkill.
const SkillRegistration<ServerCubeLaserControlSkill> kLaserControl{kSkillCubeLaserControl};
const SkillRegistration<ServerCubePoisonControlSkill> kPoisonControl{kSkillCubePoisonControl};
const SkillRegistration<ServerCubeLaserSkill> kCubeLaser{kSkillCubeLaser};
const SkillRegistration<ServerCubePoisonSkill> kCubePoison{kSkillCubePoison};

}  // namespace
