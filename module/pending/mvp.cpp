#include "rules/round_mgr.h"

[[gnu::weak]] bool CRoundMgr::IsRoundMvpOn() { return false; }
[[gnu::weak]] bool CRoundMgr::SendRoundMvpBestKiller(std::uint8_t winner) { return false; }
[[gnu::weak]] bool CRoundMgr::SendRoundMvpBestInfection(std::uint8_t winner) { return false; }
[[gnu::weak]] bool CRoundMgr::SendRoundMvpLastOneMan(std::uint8_t winner) { return false; }
[[gnu::weak]] void CRoundMgr::SendRoundMvpBestDamage(std::uint8_t winner) {}
[[gnu::weak]] bool CRoundMgr::SendRoundMvpNothingIfIdle() { return false; }
[[gnu::weak]] void CRoundMgr::SendRoundMvpNothing() {}
[[gnu::weak]] void CRoundMgr::FillRoundMvpPlayerBlocks(GAMEPROTO_SC_ROUNDMVP& message) {}
[[gnu::weak]] bool CRoundMgr::PickRoundMVPDefault(const RoundResult& result) { return false; }
[[gnu::weak]] bool IsRoundMvpCandidate(std::uint8_t slot, std::uint8_t winner, const CCharacter* character) {
    return false;
}
