#include "modes/wave/fighter_bomber.h"

[[gnu::weak]] FighterBomberManager& FighterBomberManager::GetInstance() {
    static FighterBomberManager manager;
    return manager;
}
[[gnu::weak]] void FighterBomberManager::Clear() {}
[[gnu::weak]] void FighterBomberManager::StopOwner(HOBJECT owner) {}
