#include "character/character_mgr.h"

[[gnu::weak]] void SendAttackSuccessToPlayers(std::uint8_t) {}
