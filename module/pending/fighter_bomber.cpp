#include "modes/wave/fighter_bomber.h"

[[gnu::weak]] FighterBomberManager& FighterBomberManager::GetInstance() {
    static FighterBomberManager manager;
    return manager;
}
[[gnu::weak]] void FighterBomberManager::Update() {}
[[gnu::weak]] void FighterBomberManager::Clear() {}
[[gnu::weak]] void FighterBomberManager::StopOwner(HOBJECT owner) {}
[[gnu::weak]] void FighterBomberManager::CallStrikeEC(CCharacter*, const LTVector&, int, int) {}
