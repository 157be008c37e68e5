/*
 * Weak defaults for the AI mode's rule, each giving way to a strong definition of the same member
 * at link time. With these in place the match hooks and message handlers have no effect. Just two
 * members do more: SelectAnimation answers true, and UpdatePlayerRespawn hands its work to the
 * round manager.
 */
#include "rules/ai_mode_rule.h"

#include "rules/round_mgr.h"

[[gnu::weak]] void CGameRule_AIMode::ReleaseMatchObjects() {}
[[gnu::weak]] void CGameRule_AIMode::StartMatch() {}
[[gnu::weak]] void CGameRule_AIMode::Update(float seconds) {}
[[gnu::weak]] void CGameRule_AIMode::LogInClient(HCLIENT client, std::uint8_t player) {}
[[gnu::weak]] void CGameRule_AIMode::LogOutClient(HCLIENT client, std::uint8_t player) {}
[[gnu::weak]] void CGameRule_AIMode::OnRoundMgrMessage(HOBJECT sender, MessageReader message) {}
[[gnu::weak]] void CGameRule_AIMode::OnClientMessage(HCLIENT client, MessageReader message) {}
[[gnu::weak]] bool CGameRule_AIMode::SelectAnimation(CCharacter* character, int animation, std::uint8_t tracker) {
    return true;
}
[[gnu::weak]] void CGameRule_AIMode::OnClientWarheadFire(HOBJECT player, MessageReader message) {}
[[gnu::weak]] void CGameRule_AIMode::OnClientWarheadRemove(HOBJECT player, MessageReader message) {}
// The records and the elapsed time go unused: UpdateRespawns takes no arguments, so it works from
// what roundMgr itself holds.
[[gnu::weak]] void CGameRule_AIMode::UpdatePlayerRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr,
                                                         float seconds) {
    roundMgr.UpdateRespawns();
}
[[gnu::weak]] void CGameRule_AIMode::SendLoginMessage(std::uint8_t player) {}
[[gnu::weak]] void CGameRule_AIMode::NotifyRegisteredObjects() {}
[[gnu::weak]] void CGameRule_AIMode::ProcessPartsRequests() {}
