#include "modes/wave/ai_states.h"
#include "modes/wave/soldier.h"
#include "rules/rule_hooks.h"

[[gnu::weak]] void AIServerObject_Wave::SpawnAt(int) {}
[[gnu::weak]] void AIServerObject_Wave::SetCreateData(const AICreateRecordPtr&) {}
[[gnu::weak]] void AIServerObject_Wave::SetTeamFromRecord(const CWaveAIControlTable::TableData&) {}
[[gnu::weak]] void AIServerObject_Wave::ApplyTeamGrowth() {}
[[gnu::weak]] void AIServerObject_Wave::FillAdd(GAMEPROTO_SC_WAVE_AI_ADD&) const {}
[[gnu::weak]] void AIServerObject_Wave::SendForcePosition(HCLIENT) {}
[[gnu::weak]] void AIServerObject_Wave::UpdateSelfKillCheck() {}
[[gnu::weak]] void AIServerObject_Wave::OnTurretDestroyed(HOBJECT) {}
[[gnu::weak]] bool IsWaveTeamSuper(int) { return false; }

[[gnu::weak]] std::unique_ptr<AIState> CreateWaveAIState(const AIStateFactory& makeDefault, int kind,
                                                         AIServerObjectBase* owner, AIObjectController* controller) {
    return IsWaveGameType() ? nullptr : makeDefault(kind, owner, controller);
}
