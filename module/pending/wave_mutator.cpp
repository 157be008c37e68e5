// The whole file goes with the first line of the real class.
#include "modes/wave/mutator.h"

// These definitions are not weak, so a second definition of any of them in the program is a
// duplicate symbol at link time. The mutator itself is built on first use.
WaveMutator& WaveMutator::GetInstance() {
    static WaveMutator mutator;
    return mutator;
}
void WaveMutator::Reset() {}
void WaveMutator::AddBaseCamp(HOBJECT) {}
void WaveMutator::RemoveBaseCamp(HOBJECT) {}
// The float comes by reference and is not written, so damage passes through at its incoming value.
void WaveMutator::OnObjectDamage(HOBJECT, HOBJECT, float&, int) {}
void WaveMutator::OnCharacterDamageApplied(HOBJECT, HOBJECT, float&, int, int) {}
void WaveMutator::OnCharacterKilled(HOBJECT, CCharacter*, DamageStruct&) {}
void WaveMutator::OnTeamPoints(GameRule&, int, int) {}
void WaveMutator::OnPlayerShot(CCharacter*, DamageStruct&) {}
void WaveMutator::OnPlayerFireEnd(CCharacter*) {}
void WaveMutator::GiveExp(CCharacter*, float, bool, int, int) {}
void WaveMutator::OnCharacterDamaged(CCharacter*, HOBJECT, DamageStruct&) {}
void WaveMutator::OnLogIn(GameRule&, std::uint8_t) {}
void WaveMutator::SendAIHealth(HOBJECT, int, HOBJECT) {}
