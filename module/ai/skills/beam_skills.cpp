// A boss's beams and his wave. Their phases go on by themselves, until something breaks the skill off.

#include "ai/server_object.h"
#include "ai/skills/arena_skills.h"
#include "ai/skills/laser_tools.h"
#include "ai/skills/living_players.h"
#include "ai/skills/skill_routines.h"
#include "ai/states/state_steps.h"
#include "character/find_character.h"
#include "player/player_obj.h"
#include "protocol/boss.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Both ends count, hence the 1: slots 2 to 5 would make 4.
constexpr std::size_t kSlots = kLastBearSlot - kFirstAIModeSlot + 1;

// What both skills share: a phase, the clock at the start and a timer. A derived Update first asks
// CanGoOn, then acts on m_nPhase.
template <class Info>
class PhasedSkill : public TunedSkill<Info> {
public:
    using TunedSkill<Info>::TunedSkill;

    bool Reset() override {
        m_nPhase = 0;
        // Set here as well as in Start, for a skill whose Update runs before any Start.
        m_nStart = g_pServer->Milliseconds();
        TunedSkill<Info>::Reset();
        this->TakeTimer(m_pTimer);
        return true;
    }
    void Release() override {
        // Gives back what Reset took, so the two have to stay paired.
        this->ReturnTimer(m_pTimer);
        TunedSkill<Info>::Release();
    }
    bool Start(bool /*announce*/) override {
        m_nStart = g_pServer->Milliseconds();
        return ServerSkill::Start(true) && this->m_pOwner->m_nHealth >= 1;
    }
    bool End() override {
        // Set before the base class ends the skill, so that a loop which is under way sees that
        // the phase has changed.
        m_nPhase = kOver;
        return ServerSkill::End();
    }

protected:
    // Lies above the phases of both skills, whose highest is 4, so their switches do nothing with
    // it.
    static constexpr int kOver = 5;

    // Tells the clients, too. A plain assignment to m_nPhase changes the phase silently.
    void SetPhase(int phase) {
        m_nPhase = phase;
        AnnouncePhase(this->m_pOwner, this->m_nType, phase);
    }
    // A dead owner halts the skill without ending it. After a timeout the phase is kOver, so even
    // if an owner is left and this returns true, the caller's switch does nothing.
    bool CanGoOn() {
        if (!this->m_pOwner->m_bAlive) return false;
        if (this->HasWaitedTooLong()) End();
        return this->HasOwner();
    }
    bool IsTimeOver() const { return IsDone(m_pTimer); }
    /// The last animation may never come to its end.
    bool IsAnimationOver() const {
        constexpr std::uint32_t kLongestWait = 60000;  // ms
        // The wait counts from the start of the skill, not from that of the animation.
        return IsOwnerAnimationDone(*this->m_pOwner) || HasPassed(m_nStart, kLongestWait);
    }

    int m_nPhase = 0;
    std::uint32_t m_nStart = 0;  ///< clock
    TimeController* m_pTimer = nullptr;
};

// ---- Up to three beams, each after a player of its own

class ServerMultiBeamSkill : public PhasedSkill<MultiBeamSkillInfo> {
public:
    using PhasedSkill::PhasedSkill;

    bool Start(bool announce) override;
    void Update() override;

private:
    enum Phase : int { kStarted = 1, kAims, kBurns, kFades };

    struct Beam {
        // Kept as a handle and looked up in each frame, since the player may be gone by then.
        HOBJECT target;
        LTVector point;
    };

    void PickTargets();
    void MoveBeams();
    void ApplyBeamDamage();

    std::array<Beam, 3> m_Beams;
    std::size_t m_nBeamCount = 0;
    // One sum per player slot, which all beams share.
    std::array<float, kSlots> m_afExposure{};
};

bool ServerMultiBeamSkill::Start(bool announce) {
    if (!PhasedSkill::Start(announce)) return false;
    // Start of the base class leaves the phase alone, and after an earlier use it would still be
    // kOver.
    m_nPhase = kStarted;
    m_afExposure.fill(0);
    return true;
}

void ServerMultiBeamSkill::Update() {
    if (!CanGoOn()) return;
    switch (m_nPhase) {
        case kStarted:
            m_nPhase = kAims;
            PickTargets();
            break;
        case kAims:
            // The beams already follow their players here, but do not hurt yet.
            MoveBeams();
            if (!IsAnimationOver()) break;
            m_pTimer->Start(ToSpan(m_Info.m_nShotTime));
            SetPhase(kBurns);
            break;
        case kBurns:
            MoveBeams();
            ApplyBeamDamage();
            // The damage may just have ended the skill, and then no phase must be announced.
            if (m_nPhase == kBurns && HasOwner() && IsTimeOver()) SetPhase(kFades);
            break;
        case kFades:
            if (IsAnimationOver()) End();
            break;
        default: break;
    }
}

/// Without players it ends, but shows itself all the same.
void ServerMultiBeamSkill::PickTargets() {
    LivingPlayers players(kLastBearSlot);
    // With two living players there are two beams.
    for (m_nBeamCount = 0; m_nBeamCount < m_Beams.size() && !players.IsEmpty(); ++m_nBeamCount) {
        CCharacter* const player = players.Draw();
        m_Beams[m_nBeamCount] = {player->m_hObject, player->GetPosition()};
    }
    // Calls the base class past PhasedSkill::End, so the phase stays kAims and does not become
    // kOver.
    if (m_nBeamCount == 0) ServerSkill::End();
}

void ServerMultiBeamSkill::MoveBeams() {
    // At a speed of 300 and a frame of 0.05 s the step is 15. A beam that is no farther than this
    // from its player stays where it is.
    const float step = static_cast<float>(m_Info.m_nSpeed) * g_pServer->FrameTime();
    GAMEPROTO_SC_MULTIBEAM_BEAM notice{.m_nAIIndex = m_pOwner->GetAIIndex(),
                                       .m_nBeamCount = static_cast<std::int32_t>(m_nBeamCount)};
    for (std::size_t i = 0; i < m_Beams.size(); ++i) {
        Beam& beam = m_Beams[i];
        // Without a living player the beam rests at its last point, and is still sent.
        CCharacter* const player = i < m_nBeamCount ? FindCharacterById(beam.target) : nullptr;
        if (IsAliveTarget(player)) {
            const LTVector way = player->GetPosition() - beam.point;
            if (step < VectorLength(way)) beam.point += Normalized(way) * step;
        }
        notice.m_vBeams[i] = beam.point;
    }
    SendToClient(Pack(MSG_SC_MULTIBEAM_BEAM, notice), {});
}

void ServerMultiBeamSkill::ApplyBeamDamage() {
    constexpr float kReach = 150;
    const LTVector origin = m_pOwner->GetPosition();
    // Scaled by the frame time, so the frame rate does not matter: 40 at 0.05 s gives 2. A player
    // within two beams gets this twice.
    const float gain = g_pServer->FrameTime() * static_cast<float>(m_Info.m_nDamage);
    for (std::size_t beam = 0; beam < m_nBeamCount; ++beam) {
        for (std::size_t i = 0; i < kSlots; ++i) {
            CCharacter* const player = GetCharacterInSlot(kFirstAIModeSlot + static_cast<int>(i));
            if (!IsAliveTarget(player) || !BeamHitsSphere(origin, m_Beams[beam].point, player->GetPosition(), kReach))
                continue;
            ExposeToBeam(*m_pOwner, *player, m_afExposure[i], gain);
            // A hit can take the owner away or change the phase, and the next round would use
            // both.
            if (!HasOwner() || m_nPhase != kBurns) return;
        }
    }
}

// ---- A wave that players must avoid at the right moment. A boss who gets the skill begins with one.

class ServerLaserWaveSkill : public PhasedSkill<LaserWaveSkillInfo> {
public:
    using PhasedSkill::PhasedSkill;

    bool Start(bool announce) override;
    void Update() override;

private:
    // kBegins is the 0 that Reset sets, so Update can roll a first wave without a Start. The other
    // values are announced, so the gap before kHits has to stay.
    enum Phase : int { kBegins = 0, kRolls = 1, kHits = 3, kFades = 4 };

    void HitPlayers();
};

bool ServerLaserWaveSkill::Start(bool announce) {
    if (!PhasedSkill::Start(announce)) return false;
    m_nPhase = kBegins;
    return true;
}

void ServerLaserWaveSkill::Update() {
    constexpr std::uint32_t kRollTime = 2034;  // ms
    if (!CanGoOn()) return;
    switch (m_nPhase) {
        case kBegins:
            SetPhase(kRolls);
            m_pTimer->Start(kRollTime);
            break;
        case kRolls:
            if (IsTimeOver()) SetPhase(kHits);
            break;
        case kHits:
            // The phase moves on in the same update, so a wave strikes once.
            HitPlayers();
            if (HasOwner() && m_nPhase == kHits) SetPhase(kFades);
            break;
        case kFades:
            if (IsAnimationOver()) End();
            break;
        default: break;
    }
}

void ServerLaserWaveSkill::HitPlayers() {
    // Asked again for each slot, because a hit can end the skill in the middle of the loop.
    for (int slot = kFirstAIModeSlot; slot <= kLastBearSlot && HasOwner() && m_nPhase == kHits; ++slot) {
        const auto* const player = dynamic_cast<const CPlayerObj*>(GetCharacterInSlot(slot));
        // A round kick or a set move state flag at this moment spares the player.
        if (IsAliveTarget(player) && !player->m_bRoundKick && !player->GetMoveStateFlag())
            ApplyArenaHit(m_pOwner->m_hObject, player->m_hObject, static_cast<float>(m_Info.m_nDamage));
    }
}

const SkillRegistration<ServerMultiBeamSkill> kMultiBeam{kSkillMultiBeam};
const SkillRegistration<ServerLaserWaveSkill> kLaserWave{kSkillLaserWave};

}  // namespace
