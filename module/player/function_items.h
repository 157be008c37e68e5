// Items that a player uses up, to heal himself or to bring somebody back to life. His client says that it uses one, and
// then what that does.
#pragma once

class CPlayerObj;
struct OwnedItem;
struct RespawnInfo;

inline constexpr int kRespawnTicket = 659;  ///< item id: brings its owner back in test rooms

/// Dead, and nothing will bring him back by itself.
bool IsOutOfLives(const RespawnInfo& record);
/// Takes one of the entry and does what it does, to whom `m_nFuncItemTarget` says. Both clients hear of it.
void UseFunctionItem(CPlayerObj& player, OwnedItem& entry, bool namesTargetFirst);
