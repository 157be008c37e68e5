// Nobody can place a defence weapon yet.
#include "modes/ai2/defence_system.h"

#include "character/lookups.h"

#define STAND_IN(Result, Operation, Answer) \
    [[gnu::weak]] Result CAI2DefenceSystem::Operation { return Answer; }

[[gnu::weak]] CAI2DefenceSystem::CAI2DefenceSystem() = default;
[[gnu::weak]] CAI2DefenceSystem::~CAI2DefenceSystem() = default;

[[gnu::weak]] void CAI2DefenceSystem::Init(std::uint8_t slot) { m_nOwner = slot; }
[[gnu::weak]] int CAI2DefenceSystem::GetPurchaseCategory(Player&, int kind) const {
    return SelectDefenceCode(m_nMode, m_bUpgradeUnlock, kind, 1, false);
}
STAND_IN(void, SetUpgradeUnlock(bool), )
STAND_IN(void, Update(), )
STAND_IN(CAI2DefenceWeapon*, FindByKind(int) const, nullptr)
STAND_IN(CAI2DefenceWeapon*, FindPickedUp(int) const, nullptr)
STAND_IN(int, CountActive(int) const, 0)
STAND_IN(int, CountOfKind(int) const, 0)
STAND_IN(bool, IsPlacedActive(int) const, false)
STAND_IN(bool, HasActiveWeapon() const, false)
STAND_IN(int, GetHeldKind(const Player&) const, 65535)
STAND_IN(int, GetGrade(Player&, int) const, 1)
STAND_IN(HOBJECT, TranslateItemToWeapon(HOBJECT attacker, std::uint16_t) const, attacker)
STAND_IN(bool, SelectForPurchase(Player&, int), false)
STAND_IN(bool, UpgradePlaced(Player&, int, int&), false)
STAND_IN(bool, GiveHeldItem(Player&), false)
STAND_IN(bool, UseSelected(Player&, int&), false)
STAND_IN(bool, PickUp(Player&, int, HOBJECT, bool), false)
STAND_IN(void, ForwardSocket(HOBJECT, int, const LTVector&, const LTRotation&), )
STAND_IN(void, RemoveByHandle(HOBJECT), )
STAND_IN(void, RemoveAllPlaced(), )
STAND_IN(void, ClearAll(), )
STAND_IN(void, CarryOver(Player&), )
STAND_IN(void, RefundHeld(Player&), )
STAND_IN(void, OnOwnerDeath(Player&), )
STAND_IN(void, SetAI3Selected(int), )
STAND_IN(bool, IsAI3Selected(int) const, false)
STAND_IN(bool, CanUseAI3Selection() const, false)
STAND_IN(int, GetAI3Grade(Player&, int) const, 1)
STAND_IN(float, GetCoolTime(Player&, int, int) const, 0)
STAND_IN(float, GetAI3CoolTime(Player&, int) const, 0)
STAND_IN(bool, GiveHeldItemAI3(Player&), false)
