#include "rules/round_mgr.h"

[[gnu::weak]] void CRoundMgr::FilterTeamDamage(HOBJECT victim, HOBJECT attacker, int damageTaken,
                                               const DamageStruct& damage) {}
[[gnu::weak]] void CRoundMgr::SendVVIPAccessoryBuff(HOBJECT victim, HOBJECT attacker, const DamageStruct& damage) {}
[[gnu::weak]] void CRoundMgr::SetAllAmmoSupplySitesActive(bool active) {}
[[gnu::weak]] void CRoundMgr::SetAmmoSupplySiteActive(int index, bool active) {}
[[gnu::weak]] DamageSite* CRoundMgr::FindDamageSite(HOBJECT object) { return nullptr; }
[[gnu::weak]] void CRoundMgr::CountFunctionItemUse() {}
[[gnu::weak]] void CRoundMgr::CountLivingByGhostFlag(int& ghosts, int& others) const {}
[[gnu::weak]] bool CRoundMgr::CountLivingSides(int& ghosts, int& others) const { return false; }
[[gnu::weak]] void CRoundMgr::CountFiveKillSurvivors() {}
[[gnu::weak]] bool IsObjectInAmmoSupplySite(HOBJECT object) { return false; }
[[gnu::weak]] AIBurrowSite* BurrowSite::IsObjectSite(HOBJECT object, int burrowIndex) { return nullptr; }
