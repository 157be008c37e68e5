// How a mutant grows, in numbers.

#include "character/nano_steps.h"
#include "cheat/checks.h"
#include "data/nano_character_bute.h"
#include "player/player_obj.h"
#include "shell/globals.h"

namespace {

constexpr int kGrownUpA = 5, kGrownUpB = 10;  // where growth ends

constexpr bool IsSecondForm(int nanoId) { return IsOneOf(nanoId, 1, 5, 8, 11, 14, 17, 20, 26); }
constexpr bool IsThirdForm(int nanoId) { return IsOneOf(nanoId, 3, 6, 9, 12, 15, 18, 21, 27); }

}  // namespace

void CCharacter::AddNanoDamage(const DamageStruct& hit) {
    const int step = GetRoomInfo()->tNano.nDamageStep;
    if (step <= 0) return;
    m_fDamageStepAccum += hit.m_fDamageAmount;
    const int steps = TruncateToInt32(m_fDamageStepAccum / static_cast<float>(step));
    if (steps < 1) return;
    // The remainder is kept for the next hit. With a step of 1000, 700 held and a hit of 2500 make
    // 3200: three steps are taken and 200 stay.
    m_fDamageStepAccum -= static_cast<float>(step) * static_cast<float>(steps);
    for (int i = 0; i < steps; ++i) OnAbsorbDeadNano(false, true);
}

void CCharacter::AdvanceNanoStage() {
    const NanoCharacterBute* const now = GetNanoCharacterBute(m_nNanoCharacterId);
    const int nextId = now ? now->NextLevelNanoType : 0;
    const NanoCharacterBute* const next = GetNanoCharacterBute(nextId);
    if (next && NanoTransform(nextId, true, 1)) {
        SendNanoAbilityAndSkill(nextId);
        if (IsPlayingPerson()) {
            SendAIScore();
            if (auto* const player = dynamic_cast<CPlayerObj*>(this)) HackAnim::Reset(player);
        }
    }
    // The mutant is also grown up when the form it moves to leads no further, so growth stops on
    // reaching the last form.
    const bool isGrownUp = !next || next->NextLevelNanoType == 0;
    if (isGrownUp) SetHumanBossNanoParams();  // those numbers stand for a mutant that grows no more
}

// Starts the points at the threshold of the form. A mutant that begins in the second form has 2
// and 5, and needs only 3 more A points or 5 more B points to reach the next step.
void CCharacter::SetNanoKind(int nanoId) {
    m_nNanoParamA = m_nNanoParamB = 0;
    if (IsSecondForm(nanoId)) m_nNanoParamA = 2, m_nNanoParamB = 5;
    if (IsThirdForm(nanoId)) m_nNanoParamA = kGrownUpA, m_nNanoParamB = kGrownUpB;
    m_bNanoParamSet = true;
}

void CCharacter::SetHumanBossNanoParams() {
    m_nNanoParamA = kGrownUpA;
    m_nNanoParamB = kGrownUpB;
    // With this flag off, OnAbsorbDeadNano returns at once and the mutant gains no more points.
    m_bNanoParamSet = false;
}

void CCharacter::ClearNanoParams() {
    m_nNanoParamA = m_nNanoParamB = 0;
    m_bNanoParamSet = false;
}

std::uint32_t CCharacter::StartLifeTimer() {
    // Assigning the whole struct also puts the fields not named here back to their defaults.
    // UpdateNanoRegain measures time and distance from these values.
    m_tNanoTimer = {.m_bRunning = true, .m_nStart = g_pServer->Milliseconds(), .m_vStart = GetPosition()};
    return m_tNanoTimer.m_nStart;
}

bool CCharacter::IsSpecialBodyType() const { return IsBossNano(m_nNanoCharacterId); }
