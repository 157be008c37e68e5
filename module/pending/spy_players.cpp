/*
 * Keeps a spy player's state in memory while partners, replication and quests do nothing.
 * SpyPlayerCtrlr stores a state change but sends no message, the replication agent ignores log-ins
 * and log-outs, and the quest manager takes events without counting them. Every definition is weak
 * and gives way to a strong one at link time.
 */
#include "modes/team/spy/player.h"
#include "modes/team/spy/quests.h"
#include "modes/team/spy/replication.h"

// Only the field changes: the reason is dropped, and neither SendSpyState nor StartActivity is
// called from here.
[[gnu::weak]] void SpyPlayerCtrlr::ChangeSpyState(SpyState state, SpyReason reason) { m_nSpyState = state; }
[[gnu::weak]] void SpyPlayerCtrlr::StartActivity() {}
[[gnu::weak]] void SpyPlayerCtrlr::SetPartner(const SpyPlayerCtrlr* partner) {}
// Matches SetPartner, which stores nothing, so the answer is kNoPlayer even after a partner was
// set.
[[gnu::weak]] std::uint8_t SpyPlayerCtrlr::GetPartnerIndex() const { return kNoPlayer; }
[[gnu::weak]] void SpyPlayerCtrlr::SendSpyState(HCLIENT client, SpyReason reason) const {}
[[gnu::weak]] void SpyPlayerCtrlr::SendCharacterChange(HCLIENT client) const {}

[[gnu::weak]] void SpyReplicationServerAgent::Reset() {}
[[gnu::weak]] void SpyReplicationServerAgent::Update() {}
[[gnu::weak]] void SpyReplicationServerAgent::OnClientLogIn(HCLIENT client, const CCharacter& character) {}
[[gnu::weak]] void SpyReplicationServerAgent::OnClientLogOut(const CCharacter& character) {}

namespace Quest {

// The manager is constructed on the first call, and later calls return the same object.
[[gnu::weak]] InGameQuestManager& InGameQuestManager::GetInstance() {
    static InGameQuestManager manager;
    return manager;
}
[[gnu::weak]] void InGameQuestManager::StartQuest(HOBJECT player, std::uint8_t team, int kind) {}
[[gnu::weak]] void InGameQuestManager::Update(float seconds) {}
[[gnu::weak]] void InGameQuestManager::OnRoundEnd(std::uint8_t winner) {}
[[gnu::weak]] void InGameQuestManager::OnKill(CCharacter* killer, CCharacter* victim, const DamageStruct& hit) {}
[[gnu::weak]] void InGameQuestManager::OnObjectiveEvent(HOBJECT player, ObjectiveEvent event) {}
[[gnu::weak]] void InGameQuestManager::OnPickUpWeapon(const CCharacter* player, const CWeapon* weapon) {}
[[gnu::weak]] void InGameQuestManager::OnExposed(HOBJECT player) {}
[[gnu::weak]] void InGameQuestManager::RemovePlayer(HOBJECT player) {}
[[gnu::weak]] void InGameQuestManager::Clear() {}

}  // namespace Quest
