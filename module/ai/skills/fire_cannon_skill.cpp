/*
 * Fires a volley of shells at drawn players and keeps the fires that the shells leave behind.
 * Update runs two halves: UpdateVolley walks from wind-up through firing to recovery while
 * m_bFiring is set, and UpdateShells handles what FireShell has put into m_Shells. The second half
 * doesn't ask for m_bFiring, so shells still land and burn after End. No path is simulated: a
 * shell is a target and a flight time, and it lands once its progress passes that time. Burns are
 * kept by player number, not by shell, since several fires may cover one player.
 */
#include "ai/skills/arena_skills.h"
#include "ai/skills/engineer_skills.h"
#include "character/damage_types.h"
#include "nav/flight.h"
#include "protocol/boss.h"
#include "protocol/fire.h"
#include "rules/ai_levels.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/numbers.h"
#include "shell/senders.h"

#include <algorithm>
#include <limits>
#include <string_view>

namespace {

constexpr std::uint32_t kFirstShotDelay = 500, kBlinkDelay = 2000;  // ms

void SendBlink(int number, bool on) {
    MessageWriter message = Pack(MSG_SC_AE_BLINK);
    message.WriteBits(static_cast<std::uint32_t>(kFirstAIModeSlot + number), 32);
    message.WriteBits(on, 1);
    SendToClient(message, {});
}

/// A target that no arc reaches from there: the shell never lands.
float GetFlightTime(const LTVector& launch, const LTVector& target) {
    // The angle is about 60 degrees in radians. The distance is cut by one percent before the
    // speed is worked out, so 1000 counts as 990.
    constexpr float kAngle = 1.0471667f, kGravity = 9.8f, kShare = 0.99f;
    const float distance = HorizontalDistance(launch, target) * kShare;
    float speed = 0;
    // Infinity keeps the landing test in UpdateShells false; the life timer still removes such a
    // shell.
    if (!CalcLaunchSpeed(distance, target.y - launch.y, kGravity, kAngle, speed))
        return std::numeric_limits<float>::infinity();
    return CalcFlightTime(distance, speed, kAngle);
}

}  // namespace

bool ServerFireCannonSkill::Reset() {
    m_Shells.clear();
    m_nNextShell = 0;
    m_bFiring = false;
    m_ShotTimer = {};
    m_Burns = {};
    return TunedSkill::Reset();
}

void ServerFireCannonSkill::Release() {
    m_Shells.clear();
    m_nNextShell = 0;
    TunedSkill::Release();
}

void ServerFireCannonSkill::GiveBack() {
    // Goes before the clear, because the messages need the ids of the shells.
    for (const FireCannonShell& shell : m_Shells) SendOutFire(shell);
    m_Shells.clear();
    for (int number = 0; number < kEngineerVictims; ++number) StopBurning(number);
    m_bFiring = false;
}

bool ServerFireCannonSkill::Start(bool /*announce*/) {
    constexpr std::array<std::string_view, 3> kShotCounts = {
        "AI_BossFireCannon_ShotCount_1", "AI_BossFireCannon_ShotCount_2", "AI_BossFireCannon_ShotCount_3"};
    // Shells left from earlier volleys count: with a limit of 6 and 6 still in the list the start
    // is refused, with 5 it goes on. The limit is tested first, so that such a refusal leaves the
    // base skill untouched.
    if (std::ssize(m_Shells) >= m_Info.m_nShellCount || !ServerSkill::Start(true)) return false;
    m_bFiring = true;
    m_nPhase = kWindUp;
    m_nShotsFired = 0;
    // m_bOn stays as it is, since a fire of an earlier volley may still be burning somebody.
    for (Burn& burn : m_Burns) burn.m_fDamage = 0;
    if (const int phase = GetBossPhase(m_pOwner); phase > 0) {
        // Phase 1 reads entry 0. In phase 0, or when the script lacks the value, the shot count
        // stays what it was.
        const std::string_view name = kShotCounts[static_cast<std::size_t>(phase - 1)];
        if (HasScriptValue(name)) GetScriptInt(name, m_Info.m_nShotCount);
    }
    return true;
}

bool ServerFireCannonSkill::End() {
    if (HasOwner()) RestSkill(*m_pOwner, kSkillSpinAttack);
    // Stops the volley but leaves m_Shells alone: the fires burn out by their own timers.
    m_bFiring = false;
    return ServerSkill::End();
}

void ServerFireCannonSkill::Update() {
    if (HasOwner() && m_pOwner->m_bAlive && m_bFiring) UpdateVolley();
    if (HasOwner() && m_pOwner->m_bAlive) UpdateShells();
}

// ---- The volley

void ServerFireCannonSkill::SetPhase(Phase phase) {
    m_nPhase = phase;
    if (phase == kRecovery && m_pDurationTimer) m_pDurationTimer->Start(m_pDurationTimer->m_nDuration);
    AnnouncePhase(m_pOwner, m_nType, phase);
}

void ServerFireCannonSkill::UpdateVolley() {
    if (m_nPhase != kFire && HasWaitedTooLong()) {  // for its animation; a long volley may last
        End();
        return;
    }
    m_ShotTimer.Update(g_pServer->Milliseconds());
    switch (m_nPhase) {
        case kWindUp:
            if (!IsOwnerAnimationDone(*m_pOwner)) break;
            m_ShotTimer.Start(kFirstShotDelay);
            SetPhase(kFire);
            break;
        case kFire:
            if (!m_ShotTimer.m_bDone) break;
            // Tested after the wait, so recovery begins one interval after the last shot. A count
            // of 0 leads to recovery after the first delay, without a shot.
            if (m_nShotsFired >= m_Info.m_nShotCount)
                SetPhase(kRecovery);
            else
                FireShell();
            break;
        case kRecovery:
            if (!IsOwnerAnimationDone(*m_pOwner)) break;
            SetPhase(kFinished);
            End();
            break;
        case kFinished: break;
    }
}

/// Without anybody to fire at, the next update tries again.
void ServerFireCannonSkill::FireShell() {
    constexpr float kMuzzleHeight = 500;
    CCharacter* const victim = DrawEngineerVictim();
    if (!victim) return;
    LTVector launch = m_pOwner->GetPosition();
    launch.y += kMuzzleHeight;
    FireCannonShell& shell = m_Shells.emplace_back();
    // An id and not an index: erasing a shell shifts the places in m_Shells, while the shot and
    // its OUTFIRE message must name the same shell.
    shell.m_nId = m_nNextShell++;
    // Fixed at the shot, so a victim who keeps moving can get away.
    shell.m_vTarget = victim->GetPosition();
    // Runs from the shot, not from the landing: a long flight shortens the fire.
    shell.m_LifeTimer.Start(ToSpan(m_Info.m_nFireLifeTime));
    shell.m_fFlightTime = GetFlightTime(launch, shell.m_vTarget);
    ++m_nShotsFired;
    m_ShotTimer.Start(ToSpan(TruncateToInt32(m_Info.m_fShotInterval)));
    SendToClient(Pack(MSG_SC_FIRECANNON_FIRE,
                      GAMEPROTO_SC_AI_FIRECANNON_FIRE{.m_nAIIndex = m_pOwner->GetAIIndex(),
                                                      .m_vTarget = shell.m_vTarget,
                                                      .m_nShellId = static_cast<std::int32_t>(shell.m_nId),
                                                      .m_nSkillType = static_cast<std::uint8_t>(m_nType)}),
                 {});
}

// ---- The shells

/// A hit can end the level, and then they are all gone.
void ServerFireCannonSkill::UpdateShells() {
    const std::uint32_t now = g_pServer->Milliseconds();
    for (Burn& burn : m_Burns) burn.m_Timer.Update(now);
    Burned burned{};
    // The owner is asked for in each round because a hit may have taken him away. The index is
    // stepped by hand: after an erase at 1, the shell from place 2 stands at 1 and is looked at
    // next.
    for (std::size_t i = 0; HasOwner() && m_pOwner->m_bAlive && i < m_Shells.size();) {
        FireCannonShell& shell = m_Shells[i];
        shell.m_LifeTimer.Update(now);
        if (shell.m_LifeTimer.m_bDone) {
            SendOutFire(shell);
            // Whoever stands in it stops burning, even if another fire covers him too; that one
            // then starts his time anew.
            for (int number = 0; number < kEngineerVictims; ++number)
                if (IsInFire(number, shell)) StopBurning(number);
            m_Shells.erase(m_Shells.begin() + static_cast<std::ptrdiff_t>(i));
            continue;
        }
        ++i;
        if (shell.m_bLanded) {
            BurnPlayers(shell, burned);
            continue;
        }
        // With a frame time of 0.05, a fire speed of 2 and a time factor of 1 the progress grows
        // by 0.1 a frame, so a flight time of 3 takes about 30 frames.
        shell.m_fProgress += g_pServer->FrameTime() * static_cast<float>(m_Info.m_nFireSpeed) *
                             g_pServer->TimeFactor(m_pOwner->m_hObject);
        if (shell.m_fProgress > shell.m_fFlightTime) Explode(shell);
    }
    // By now burned tells who stood in a landed fire this frame. The others stop here, also when
    // there are no shells left.
    for (int number = 0; number < kEngineerVictims; ++number)
        if (!burned[static_cast<std::size_t>(number)]) StopBurning(number);
}

void ServerFireCannonSkill::Explode(FireCannonShell& shell) {
    shell.m_bLanded = true;
    // A copy, because a hit may clear m_Shells, and the reference would then point to nothing.
    const LTVector centre = shell.m_vTarget;
    for (int number = 0; number < kEngineerVictims && HasOwner(); ++number) {
        CCharacter* const victim = GetEngineerVictim(number);
        if (victim && HorizontalDistance(victim->GetPosition(), centre) < m_Info.m_fBoomSize)
            ApplyArenaHit(m_pOwner->m_hObject, victim->m_hObject, m_Info.m_fBoomDamage);
    }
}

bool ServerFireCannonSkill::IsInFire(int number, const FireCannonShell& shell) const {
    CCharacter* const victim = GetEngineerVictim(number);
    // Height doesn't count, so a player above the fire is in it as well.
    return victim && HorizontalDistance(victim->GetPosition(), shell.m_vTarget) < m_Info.m_fFireSize;
}

/// The first fire that he stands in burns him. One before it in the list, in which he doesn't stand, lets his time
/// begin anew.
void ServerFireCannonSkill::BurnPlayers(const FireCannonShell& shell, Burned& burned) {
    constexpr float kLeastDamage = 5;
    for (int number = 0; number < kEngineerVictims && HasOwner(); ++number) {
        const auto place = static_cast<std::size_t>(number);
        CCharacter* const victim = GetEngineerVictim(number);
        // One fire a frame is enough: overlapping fires don't add up.
        if (!victim || burned[place]) continue;
        if (!IsInFire(number, shell)) {
            StopBurning(number);
            continue;
        }
        burned[place] = true;
        Burn& burn = m_Burns[place];
        // Small amounts are saved up: at a rate of 40 and a frame time of 0.05 he gathers 2 a
        // frame, and the third frame deals 6 in one hit. StopBurning keeps what is left over, and
        // Start clears it.
        burn.m_fDamage += g_pServer->FrameTime() * m_Info.m_fFireDamage;
        if (!burn.m_bOn) {
            burn.m_bOn = true;
            // The blink waits for 2000 ms of unbroken burning.
            burn.m_Timer.Start(kBlinkDelay);
        } else if (burn.m_Timer.m_bDone) {
            SendBlink(number, true);
        }
        if (burn.m_fDamage >= kLeastDamage)
            ApplyArenaHit(m_pOwner->m_hObject, victim->m_hObject, std::exchange(burn.m_fDamage, 0.0f), kDamageFire);
    }
}

void ServerFireCannonSkill::StopBurning(int number) {
    // Sends nothing for a player who wasn't burning, so UpdateShells can call it every frame.
    if (std::exchange(m_Burns[static_cast<std::size_t>(number)].m_bOn, false)) SendBlink(number, false);
}

void ServerFireCannonSkill::SendOutFire(const FireCannonShell& shell) const {
    // Takes the index kept in the skill and not the owner's, so GiveBack can send this without an
    // owner.
    SendToClient(Pack(MSG_SC_FIRECANNON_OUTFIRE,
                      GAMEPROTO_SC_AI_FIRECANNON_OUTFIRE{.m_nAIIndex = static_cast<std::int32_t>(m_nAIIndex),
                                                         .m_nShellId = static_cast<std::int32_t>(shell.m_nId),
                                                         .m_nValue = static_cast<std::int8_t>(m_nType)}),
                 {});
}

namespace {

const SkillRegistration<ServerFireCannonSkill> kFireCannon{kSkillFireCannon};

}  // namespace
