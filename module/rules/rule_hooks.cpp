/*
 * Passes the events and questions of a match on to the rule of the current game type, so that
 * callers needn't know which one is active. RuleHook_OnPostStartWorld selects the rule and has to
 * run before hooks that count on it. The usual way leads through ActiveRule, which falls back on
 * the plain rule; starting a match, updating respawns and request 89 look the rule up themselves
 * and do without a fallback. Some hooks add null checks or work of their own around the call. The
 * helpers at the end ask about one kind of rule or set a character's health.
 */
#include "rules/rule_hooks.h"

#include "ai/manager/object_manager.h"
#include "character/character.h"
#include "modes/aimode/ai_mode_rule.h"
#include "modes/arcade/racing.h"
#include "player/launches.h"
#include "protocol/throwing.h"
#include "rules/rule_object.h"
#include "rules/rule_selector.h"
#include "rules/test_objects.h"

namespace {

/// Without a rule of its own a match has the answers of the plain one.
GameRule& ActiveRule() {
    // Looked up at each call and not kept, so a change of the game type reaches the very next
    // hook. The result is a reference, and callers need no test for null.
    GameRule* rule = GetGameRule();
    return rule ? *rule : RuleObject<NoneGameRule>();
}

}  // namespace

void RuleHook_OnWorldStarting() {
    // Goes to the whole list and not to the active rule, because the game type is set only in
    // RuleHook_OnPostStartWorld. A rule's BeginWorld therefore also runs in worlds where its mode
    // isn't played, and must not take itself for the active one.
    for (GameRule* const rule : GetAllGameRules()) rule->BeginWorld();
}

void RuleHook_OnPostStartWorld(int gameType) {
    // Must come first: ActiveRule would otherwise still find the rule of the game type before, and
    // that one would get the call.
    GameRuleSelector::GetInstance().SetGameType(gameType);
    ActiveRule().OnPostStartWorld();
    SetRacingFlag(gameType);
}

void RuleHook_OnServerTerm() { ActiveRule().OnServerTerm(); }

void RuleHook_OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) { ActiveRule().SetRoom(roundMgr, users); }

void RuleHook_ReleaseMatchObjects() { ActiveRule().ReleaseMatchObjects(); }
void RuleHook_StartMatch() {
    // The plain rule isn't told of the start. Code put into NoneGameRule::StartMatch wouldn't run
    // through this hook when a match has no rule of its own.
    if (GameRule* rule = GetGameRule()) rule->StartMatch();
}
void RuleHook_OnAllPlayerRespawned() { ActiveRule().OnAllPlayerRespawned(); }
void RuleHook_OnRoundStart() { ActiveRule().OnRoundStart(); }
void RuleHook_Update(float seconds) { ActiveRule().Update(seconds); }
void RuleHook_UpdateEx(AIServerObjectManager* manager, float seconds) { ActiveRule().UpdateEx(manager, seconds); }

void RuleHook_UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) {
    // CRoundMgr::UpdateRound hands over its own records together with itself, so both arguments
    // show the same players. Without a rule nothing happens here: the plain rule isn't asked, and
    // no respawn time is counted through this hook.
    if (GameRule* rule = GetGameRule()) rule->UpdateRespawn(records, roundMgr, seconds);
}

void RuleHook_UpdateEscapePhase() { ActiveRule().UpdateEscapePhase(); }
// The result is passed by reference, so what the rule changes in it is what the caller goes on
// with.
void RuleHook_OnRoundEnd(RoundResult& result) { ActiveRule().OnRoundEnd(result); }
void RuleHook_FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) { ActiveRule().FillGameEndRecord(report); }
// The rule gets the state as the caller sees it and its answer replaces that state. A rule without
// an opinion has to return the argument unchanged.
bool RuleHook_FilterRoundInProgress(bool inProgress) { return ActiveRule().FilterRoundInProgress(inProgress); }
bool RuleHook_FilterFlag98(bool betweenRounds) { return ActiveRule().FilterFlag98(betweenRounds); }
float RuleHook_GetSpyRate() { return ActiveRule().GetSpyRate(); }
// The caller gets the rule's answer in place of the usual point, so a rule that has no point of
// its own must hand the usual one back.
GameStartPoint* RuleHook_GetGameStartPoint(GameStartPoint* usual) { return ActiveRule().GetGameStartPoint(usual); }

// Ownership of the new manager goes to the caller; this hook keeps no pointer to it.
std::unique_ptr<AIServerObjectManager> RuleHook_CreateAIServerObjectManager() {
    return ActiveRule().CreateAIServerObjectManager();
}

const char* RuleHook_GetAIEventObjectClass() { return ActiveRule().GetAIEventObjectClass(); }
const char* RuleHook_GetDropBoxHandlerClass() { return ActiveRule().GetDropBoxHandlerClass(); }
void RuleHook_LogInClient(HCLIENT client, std::uint8_t player) { ActiveRule().LogInClient(client, player); }
void RuleHook_LogOutClient(HCLIENT client, std::uint8_t player) { ActiveRule().LogOutClient(client, player); }
void RuleHook_OnPlayerIn(CPlayerObj* player) { ActiveRule().OnPlayerIn(player); }

void RuleHook_OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character) {
    ActiveRule().OnClientExitWorld(report, character);
}

void RuleHook_OnClientExitWorldEx(HCLIENT client, std::uint8_t player) {
    ActiveRule().OnClientExitWorldEx(client, player);
}

void RuleHook_OnClientMessage(HCLIENT client, MessageReader message) {
    ActiveRule().OnClientMessage(client, message);
    // The test objects get the message after the rule, whether or not the rule had a use for it.
    OnTestObjectMessage(message);
}

void RuleHook_OnChatCommand(HCLIENT client, const GAMEPROTO_CS_CHEAT_CODE& command) {
    ActiveRule().OnChatCommand(client, command);
}

void RuleHook_OnRoundMgrMessage(HOBJECT sender, MessageReader message) {
    ActiveRule().OnRoundMgrMessage(sender, message);
}

void RuleHook_OnSendWeaponSlotInfo(CPlayerObj* player, const GAMEPROTO_SC_SET_WEAPONSLOT& slots) {
    ActiveRule().OnSendWeaponSlotInfo(player, slots);
}

void RuleHook_OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> records, std::uint8_t killer, int damageType) {
    ActiveRule().OnPlayerDie(victim, records, killer, damageType);
}

bool RuleHook_CanRespawn(CPlayerObj* player) { return ActiveRule().CanRespawn(player); }
int RuleHook_GetRespawnPointIndex() { return ActiveRule().GetRespawnPointIndex(); }
void RuleHook_OnRespawned(CCharacter* character) { ActiveRule().OnRespawned(character); }
void RuleHook_OnAI3Respawn(CCharacter* character) { ActiveRule().OnAI3Respawn(character); }
void RuleHook_OnNanoHPTable() { ActiveRule().OnNanoHPTable(); }

void RuleHook_OnObjectMessage(DamageStruct& hit, HOBJECT receiver, HOBJECT sender) {
    ActiveRule().OnObjectMessage(hit, receiver, sender);
}

// The amount is a reference: a rule can change the number that the caller goes on with, while the
// health is only a copy for it to read.
void RuleHook_OnCharacterKilledEx(HOBJECT victim, HOBJECT attacker, float& amount, int health, int damageType) {
    ActiveRule().OnCharacterKilledEx(victim, attacker, amount, health, damageType);
}

void RuleHook_OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) {
    ActiveRule().OnCharacterKilled(killer, victim, hit);
}

int RuleHook_GetBonusPerPlayerNum() { return ActiveRule().GetBonusPerPlayerNum(); }
void RuleHook_OnPlayerFire(CCharacter* shooter, DamageStruct& hit) { ActiveRule().OnPlayerFire(shooter, hit); }

void RuleHook_OnPlayerShot(CCharacter* shooter, DamageStruct& hit, HOBJECT target, const LTVector& point,
                           const LTRotation& rotation, int entry, int index) {
    ActiveRule().OnPlayerShot(shooter, hit, target, point, rotation, entry, index);
}

void RuleHook_OnPlayerFireEnd(CCharacter* shooter) { ActiveRule().OnPlayerFireEnd(shooter); }

void RuleHook_OnThrowGrenade(CCharacter* thrower, const GAMEPROTO_SC_THROWGRENADE& grenade) {
    // The launch is noted before the rule hears of it, so a rule that looks it up finds it. The
    // thrower is dereferenced here and must not be null, though the rule itself takes a pointer.
    NoteLaunch(*thrower, {.weaponId = grenade.m_nWeaponId, .start = grenade.m_vPosition});
    ActiveRule().OnThrowGrenade(thrower, grenade);
}

void RuleHook_OnC4Planted(std::uint8_t planter) { ActiveRule().OnC4Planted(planter); }
void RuleHook_OnSackChanged(CCharacter* character, int slot) { ActiveRule().OnSackChanged(character, slot); }

bool RuleHook_CanWearSack(CPlayerObj* player, const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    // Without a player the answer is no, and the rule isn't asked. Rules can therefore use the
    // pointer without a test when they are called from here.
    return player && ActiveRule().CanWearSack(player, request);
}

void RuleHook_OnWearSack(CPlayerObj* player) {
    if (player) ActiveRule().OnWearSack(player);
}
bool RuleHook_AllowClientRequest65() { return ActiveRule().AllowClientRequest65(); }

bool RuleHook_AllowClientRequest89(CPlayerObj* player, int slot) {
    GameRule* rule = GetGameRule();
    // A match without a rule refuses the request. The plain rule has no say, unlike in
    // RuleHook_AllowClientRequest65.
    return rule && rule->AllowClientRequest89(player, slot);
}

bool RuleHook_CanPlayAnimation(CCharacter* character, int slot) {
    return ActiveRule().CanPlayAnimation(character, slot);
}

bool RuleHook_SelectAnimation(CCharacter* character, int animation, std::uint8_t tracker) {
    return ActiveRule().SelectAnimation(character, animation, tracker);
}

void RuleHook_OnClientRequest59(HOBJECT player, MessageReader message) {
    ActiveRule().OnClientRequest59(player, message);
}

void RuleHook_OnClientRequest60(HOBJECT player, MessageReader message) {
    ActiveRule().OnClientRequest60(player, message);
}

void RuleHook_OnClientWarheadFire(HOBJECT player, MessageReader message) {
    ActiveRule().OnClientWarheadFire(player, message);
}

void RuleHook_OnClientWarheadRemove(HOBJECT player, MessageReader message) {
    ActiveRule().OnClientWarheadRemove(player, message);
}

void RuleHook_OnAIManagerEvent() { ActiveRule().OnAIManagerEvent(); }

void RuleHook_CreateAIObject(const std::string& className, const LTVector& position, const LTRotation& rotation,
                             HOBJECT aggressor, bool counted, int startNode) {
    ActiveRule().CreateAIObject(className, position, rotation, aggressor, counted, startNode);
}

void RuleHook_OnAIModePlayerInit(int kind) { ActiveRule().OnAIModePlayerInit(kind); }
// Which rule gets this isn't checked against the game type: the active one is called, whatever its
// mode. The same holds for the numbered racing hooks below.
void RuleHook_WaveHook29(CCharacter* character) { ActiveRule().WaveHook29(character); }
void RuleHook_WaveHook44(int team, int tier) { ActiveRule().WaveHook44(team, tier); }
void RuleHook_WaveHook56() { ActiveRule().WaveHook56(); }
void RuleHook_WaveHook57(HOBJECT monster, int team) { ActiveRule().WaveHook57(monster, team); }
void RuleHook_WaveHook58(HOBJECT monster) { ActiveRule().WaveHook58(monster); }
float RuleHook_GetRacingFactor61() { return ActiveRule().GetRacingFactor61(); }
float RuleHook_GetRacingFactor62() { return ActiveRule().GetRacingFactor62(); }
float RuleHook_GetRacingFactor63() { return ActiveRule().GetRacingFactor63(); }
void RuleHook_RacingHook73(HOBJECT player, int amount, int kind) { ActiveRule().RacingHook73(player, amount, kind); }
// The only one of the racing hooks here that tests its pointer: null gives false without a call to
// the rule.
bool RuleHook_RacingHook74(CCharacter* character) { return character && ActiveRule().RacingHook74(character); }

void RuleHook_RacingHook76(HCLIENT client, bool start, bool everybody, bool argument) {
    ActiveRule().RacingHook76(client, start, everybody, argument);
}

void RuleHook_RacingHook77(HOBJECT player) { ActiveRule().RacingHook77(player); }
bool RuleHook_RacingHook78() { return ActiveRule().RacingHook78(); }

bool IsHardFloorNow() {
    // The cast gives null both when there is no rule and when the active one is of another kind,
    // so in either case the answer is false.
    auto* rule = dynamic_cast<CGameRule_AIMode*>(GetGameRule());
    return rule && rule->IsPastMaxRound();
}

void SetCharacterHealth(CCharacter* character, int health) {
    // Written as it is, without a comparison with the maximum: 150 stays 150 even if the maximum
    // is 100.
    if (character) character->m_nHealth = health;
}

void SetCharacterMaxHealth(CCharacter* character, int health) {
    // Leaves the present health alone. Lowering the maximum from 100 to 50 keeps a character at
    // 100 until SetCharacterHealth is called too.
    if (character) character->m_nMaxHealth = health;
}
