#include "character/lookups.h"

[[gnu::weak]] int GetSpecialDressId(const ItemBute* item) { return -1; }
[[gnu::weak]] int GetDressItemKind(const UserInfo* user) { return 65535; }
[[gnu::weak]] int GetSpecialItemId(int kind, int grade) { return 65535; }
[[gnu::weak]] int GetSpecialItemKind(int itemId) { return 65535; }
[[gnu::weak]] int SelectDefenceCode(int mode, bool unlocked, int kind, int grade, bool owned) { return 25; }
[[gnu::weak]] int GetDefenceCodeKind(int code) { return 14; }
[[gnu::weak]] int GetDefenceCodeRate(int code, int level, int mode) { return 0; }
[[gnu::weak]] int GetDefenceMultiplier(int mode, int kind) { return 1; }
[[gnu::weak]] int GetDefenceTypeValue(int mode, bool unlocked, int kind) { return 1; }
[[gnu::weak]] int MapDropBoxKind(int kind) { return -1; }
[[gnu::weak]] void MakeRingPoints(std::vector<LTVector>& out, const LTVector& centre, float radius, int count) {}
[[gnu::weak]] bool HasVVIPBuffFlags(int slot) { return false; }
[[gnu::weak]] bool IsCurrentMapFlagSet() { return false; }
