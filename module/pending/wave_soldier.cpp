/*
 * Defines a Wave soldier that stays passive: it has no squad, path, attack or movement of its own.
 * Set-up and object messages still go through CCharacter, while updates, commands, damage and
 * position messages end here. State creation is handled separately by CreateWaveAIState, which
 * treats Wave game types differently from the rest.
 */
#include "ai/controller.h"
#include "modes/wave/ai_states.h"
#include "modes/wave/soldier.h"
#include "rules/rule_hooks.h"

// Each definition below carries the weak attribute through this macro, so a strong definition of a
// single method can replace it without touching the others.
#define STAND_IN [[gnu::weak]]

// The caller's last argument is ignored and the base class gets true each time.
STAND_IN void AIServerObject_Wave::InitialUpdate(void* data, float value, bool) {
    CCharacter::InitialUpdate(data, value, true);
}
// Nothing is forwarded to CCharacter here, unlike in InitialUpdate and ObjectMessageFn.
STAND_IN void AIServerObject_Wave::Update() {}
STAND_IN bool AIServerObject_Wave::PlayAnimation(int, std::uint8_t, bool, float) { return false; }
STAND_IN void AIServerObject_Wave::ReleaseParts() {}
STAND_IN std::uint32_t AIServerObject_Wave::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    return CCharacter::ObjectMessageFn(sender, message);
}
STAND_IN void AIServerObject_Wave::Reset() {}
STAND_IN void AIServerObject_Wave::SpawnAt(int) {}
STAND_IN void AIServerObject_Wave::SetCreateData(const AICreateRecordPtr&) {}
STAND_IN void AIServerObject_Wave::SetTeamFromRecord(const CWaveAIControlTable::TableData&) {}
STAND_IN void AIServerObject_Wave::ApplyTeamGrowth() {}
STAND_IN bool AIServerObject_Wave::SetAttackData(int) { return false; }
// Returns the amount as given, a multiplier of 1: 40 stays 40 for any weapon id.
STAND_IN int AIServerObject_Wave::ApplyWeaponClassMultiplier(std::uint16_t, int amount) const { return amount; }
STAND_IN void AIServerObject_Wave::ScaleMaxHealth(int) {}
STAND_IN void AIServerObject_Wave::SetMaxHealth(int) {}
STAND_IN void AIServerObject_Wave::OnCommand(int, MessageReader) {}
// SetSquad does not store its squad, so this stays null and callers have to test it.
STAND_IN WaveSquadAI* AIServerObject_Wave::GetSquad() const { return nullptr; }
STAND_IN void AIServerObject_Wave::SetSquad(const WaveSquadAI*, int) {}
STAND_IN void AIServerObject_Wave::ClearSquad() {}
STAND_IN void AIServerObject_Wave::TellSquad(int) {}
STAND_IN void AIServerObject_Wave::SetTarget(int, HOBJECT) {}
STAND_IN void AIServerObject_Wave::OnTurretDestroyed(HOBJECT) {}
// The kind is kAIStateNone no matter which state a controller is in.
STAND_IN int AIServerObject_Wave::GetStateKind() const { return kAIStateNone; }
STAND_IN bool AIServerObject_Wave::CheckCoverPoint(const LTVector&) { return false; }
STAND_IN void AIServerObject_Wave::FillAdd(GAMEPROTO_SC_WAVE_AI_ADD&) const {}
STAND_IN void AIServerObject_Wave::SendForcePosition(HCLIENT) {}
STAND_IN void AIServerObject_Wave::SendStoppedPosition() {}
STAND_IN void AIServerObject_Wave::SendMovingPosition() {}
STAND_IN void AIServerObject_Wave::SendPositionVelocity(const LTVector&, const LTVector&) {}
STAND_IN void AIServerObject_Wave::UpdateMovement() {}
// On false, neither the flag nor the vector has been written, so the caller must not read a next
// step from them.
STAND_IN bool AIServerObject_Wave::StepPath(bool&, LTVector&) { return false; }
STAND_IN bool AIServerObject_Wave::ResumePath() { return false; }
// Null means the way is free of other AI objects; the output vector is untouched.
STAND_IN AIServerObjectBase* AIServerObject_Wave::FindBlockingAIObject(const LTVector&, const LTVector&, LTVector&) {
    return nullptr;
}
STAND_IN bool AIServerObject_Wave::BuildPath(const LTVector&) { return false; }
// Every point counts as out of reach, which fits BuildPath refusing each target.
STAND_IN bool AIServerObject_Wave::IsReachable(const LTVector&, const LTVector&, bool) { return false; }
STAND_IN void AIServerObject_Wave::StandAttack(HOBJECT) {}
// The AttackHit is not filled in, so it carries meaning only after a true result.
STAND_IN bool AIServerObject_Wave::GetAttackRangePos(HOBJECT, const float*, const float*, AttackHit&) { return false; }
// An empty optional stands for no line of attack; it has to be tested before the line is taken
// out.
STAND_IN std::optional<AIServerObject_Wave::AttackLine> AIServerObject_Wave::GetAttackLine(HOBJECT,
                                                                                           const float*) const {
    return {};
}
STAND_IN bool AIServerObject_Wave::IsInAttackRange() const { return false; }
// Returns false and leaves the DamageStruct as it came in.
STAND_IN bool AIServerObject_Wave::ApplyDamage(HOBJECT, DamageStruct&) { return false; }
STAND_IN void AIServerObject_Wave::ApplyHitSlow(const DamageStruct&) {}
STAND_IN void AIServerObject_Wave::OnKilled(CCharacter*, const DeathBlow&) {}
STAND_IN void AIServerObject_Wave::UpdateSelfKillCheck() {}
// soldier_needs.cpp holds a weak definition with the same result, so the answer is false whichever
// of the two the linker keeps.
STAND_IN bool IsWaveTeamSuper(int) { return false; }

// Wave game types get a null state, so the caller has to cope with having none. In other game
// types the default factory makes the state from the same kind, owner and controller; it is not
// called at all in the Wave case.
STAND_IN std::unique_ptr<AIState> CreateWaveAIState(const AIStateFactory& makeDefault, int kind,
                                                    AIServerObjectBase* owner, AIObjectController* controller) {
    return IsWaveGameType() ? nullptr : makeDefault(kind, owner, controller);
}
