#include "equipment/in_game_item.h"

[[gnu::weak]] void CInGameItem::Spawn(int kind, std::uint8_t index, const LTVector& position, HCLIENT client) {}
[[gnu::weak]] void CInGameItem::PlaceAtSpot(std::uint8_t index, InGameItemSpot& spot, HCLIENT client) {}
[[gnu::weak]] void CInGameItem::OnPickUp(std::uint8_t slot) {}
[[gnu::weak]] CInGameItem* GetInGameItem(int index) { return nullptr; }
[[gnu::weak]] void SendInGameItems(HCLIENT client) {}
[[gnu::weak]] void ClearInGameItems() {}
