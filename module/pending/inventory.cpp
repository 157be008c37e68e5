#include "character/inventory.h"

[[gnu::weak]] void StockTable::AddEntry(std::uint16_t id, std::uint16_t countA, std::uint16_t countB) {}
[[gnu::weak]] std::uint16_t StockTable::GetCountA(std::uint16_t id) const { return 0; }
[[gnu::weak]] std::uint16_t StockTable::GetCountB(std::uint16_t id) const { return 0; }
[[gnu::weak]] void StockTable::SetCountA(std::uint16_t id, std::uint16_t count) {}
[[gnu::weak]] void StockTable::ResetCounts() {}
