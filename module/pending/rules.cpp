/*
 * Connects free RuleHook functions to the active GameRule: a hook fetches the rule, checks it for
 * null and forwards its arguments, so having no rule is a normal case. The selector must be given
 * the game type before the world-start hook asks for the rule. Wave queries and file-name
 * adjustments sit beside the hooks.
 */
#include "rules/game_rule.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "shell/numbers.h"
#include "shell/room_info.h"

[[gnu::weak]] void GameRule::OnStartMatch() {}
[[gnu::weak]] void GameRule::ResumeRound() {}

// The name is an in-out string and is left as passed, so the caller goes on with the file it
// chose.
[[gnu::weak]] void GameRuleSelector::ApplyHardMapFileName(std::string& file, int mapKind) const {}
[[gnu::weak]] void GameRuleSelector::ApplyHardNavMeshFileName(std::string& file, int mapKind, int wallVariant,
                                                              bool wall) const {}

// Hooks that do more than ask the rule.

[[gnu::weak]] void RuleHook_OnPostStartWorld(int gameType) {
    // Must come before GetGameRule below, so that the rule lookup runs with this game type already
    // set.
    GameRuleSelector::GetInstance().SetGameType(gameType);
    if (GameRule* rule = GetGameRule()) rule->OnPostStartWorld();
}
[[gnu::weak]] void RuleHook_OnClientMessage(HCLIENT client, MessageReader message) {
    if (GameRule* rule = GetGameRule()) rule->OnClientMessage(client, message);
}
[[gnu::weak]] void RuleHook_OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) {
    GameRule* rule = GetGameRule();
    // A missing rule or null victim drops the event. The attacker is passed on unchecked, and hit
    // goes by non-const reference, so a rule may change it for the caller.
    if (rule && victim) rule->OnCharacterDamaged(victim, attacker, hit);
}
[[gnu::weak]] void RuleHook_OnCharacterDeath(CCharacter* victim, CCharacter* killer, GAMEPROTO_SC_PLAYERDIE& notice) {}
[[gnu::weak]] void RuleHook_OnRespawnLoadout(CCharacter* character) {
    if (GameRule* rule = GetGameRule()) rule->OnRespawnLoadout(character);
}

// Not recursive: the argument selects the overload that takes a game type.
[[gnu::weak]] bool IsWaveGameType() { return IsWaveGameType(GetGameType()); }
[[gnu::weak]] bool IsWaveSpecialWeapon(const WeaponBute& weapon) { return false; }
[[gnu::weak]] void RecordWaveDamageStats(CCharacter* victim, HOBJECT attacker, int amount) {}
