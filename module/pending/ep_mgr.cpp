#include "rules/ep_mgr.h"

[[gnu::weak]] void CEPMgr::RegisterUser(int userNumber) {}
[[gnu::weak]] void CEPMgr::RestoreUserEP(int userNumber, int runningEP, int committedEP) {}
[[gnu::weak]] void CEPMgr::CalcEventEP(int userNumber, int event, int value, unsigned index) {}
[[gnu::weak]] void CEPMgr::BeginRound() {}
[[gnu::weak]] void CEPMgr::CheckAbusingRoundEnd() {}
[[gnu::weak]] void CEPMgr::CommitRoundEP() {}
[[gnu::weak]] void CEPMgr::DiscardRoundEP() {}
[[gnu::weak]] void CEPMgr::ApplyRoundMVP(int userNumber) {}
[[gnu::weak]] int CEPMgr::GetLastRoundEarner() const { return -1; }
[[gnu::weak]] void CEPMgr::LogRoundEP() const {}
[[gnu::weak]] int CEPMgr::GetCommittedEP(int userNumber) const { return 0; }
[[gnu::weak]] int CEPMgr::GetUserBasicEP(int userNumber) const { return 0; }
[[gnu::weak]] int CEPMgr::LogUserEP(int userNumber) { return 0; }
[[gnu::weak]] int FilterBasicEP(int ep, int event) { return ep; }
[[gnu::weak]] void AppendEPLog(std::string_view text) {}
[[gnu::weak]] void GPAwardTable::RegisterUser(int userNumber) {}
[[gnu::weak]] void GPAwardTable::RestoreUserGP(int userNumber, int runningGP, int committedGP) {}
[[gnu::weak]] void GPAwardTable::BeginRound() {}
[[gnu::weak]] void GPAwardTable::CommitRoundGP() {}
[[gnu::weak]] void GPAwardTable::DiscardRoundGP() {}
[[gnu::weak]] int GPAwardTable::Get(int userNumber) const { return 0; }
[[gnu::weak]] int GPAwardTable::GetCommittedGP(int userNumber) const { return 0; }
[[gnu::weak]] int GetGPAward(int userNumber, int kind, std::uint8_t team, int value) { return 0; }
[[gnu::weak]] float GetAcquireGPBLRate() { return 0; }
