#include "rules/round_mgr.h"

[[gnu::weak]] bool CRoundMgr::AddPlayer(std::uint8_t slot, CCharacter* character, std::uint8_t team, bool observer) {
    return false;
}
[[gnu::weak]] bool CRoundMgr::OnPlayerDie(std::uint8_t victim, std::uint8_t killer, int damageType) { return false; }
[[gnu::weak]] bool CRoundMgr::OnNoDeathKill(std::uint8_t victim, std::uint8_t killer) { return false; }
[[gnu::weak]] void CRoundMgr::SetNanoRespawnTime(std::uint8_t slot, float seconds) {}
[[gnu::weak]] void CRoundMgr::AdvanceFirstKillState(bool reset) {}
