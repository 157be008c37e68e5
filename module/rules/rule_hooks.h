// The questions and notices to the active rule, for everybody outside the rules and modes. Each calls the operation of
// its name; game_rule.h tells what that is about. In a match without a rule they answer what `GameRule` answers, unless
// it says otherwise here.
#pragma once

#include "rules/game_rule.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>

struct GAMEPROTO_SC_PLAYERDIE;
struct WeaponBute;

// The course of a match.

void RuleHook_OnWorldStarting();               ///< to all rules: the next world may have another one than the last
void RuleHook_OnPostStartWorld(int gameType);  ///< also tells the selector the game type
void RuleHook_OnServerTerm();
void RuleHook_OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users);
void RuleHook_ReleaseMatchObjects();
void RuleHook_StartMatch();
void RuleHook_OnAllPlayerRespawned();
void RuleHook_OnRoundStart();
void RuleHook_Update(float seconds);
void RuleHook_UpdateEx(AIServerObjectManager* manager, float seconds);
void RuleHook_UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds);
void RuleHook_UpdateEscapePhase();
void RuleHook_OnRoundEnd(RoundResult& result);
void RuleHook_FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report);
bool RuleHook_FilterRoundInProgress(bool inProgress);
bool RuleHook_FilterFlag98(bool betweenRounds);
float RuleHook_GetSpyRate();
GameStartPoint* RuleHook_GetGameStartPoint(GameStartPoint* usual);
std::unique_ptr<AIServerObjectManager> RuleHook_CreateAIServerObjectManager();
const char* RuleHook_GetAIEventObjectClass();
const char* RuleHook_GetDropBoxHandlerClass();

// Clients and players.

void RuleHook_LogInClient(HCLIENT client, std::uint8_t player);
void RuleHook_LogOutClient(HCLIENT client, std::uint8_t player);
void RuleHook_OnPlayerIn(CPlayerObj* player);
void RuleHook_OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character);
void RuleHook_OnClientExitWorldEx(HCLIENT client, std::uint8_t player);
void RuleHook_OnClientMessage(HCLIENT client, MessageReader message);
void RuleHook_OnChatCommand(HCLIENT client, const GAMEPROTO_CS_CHEAT_CODE& command);
void RuleHook_OnRoundMgrMessage(HOBJECT sender, MessageReader message);
void RuleHook_OnSendWeaponSlotInfo(CPlayerObj* player, const GAMEPROTO_SC_SET_WEAPONSLOT& slots);

// Death and respawn.

void RuleHook_OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> records, std::uint8_t killer, int damageType);
/// The Wave modes' part of a death; fills in the respawn time.
void RuleHook_OnCharacterDeath(CCharacter* victim, CCharacter* killer, GAMEPROTO_SC_PLAYERDIE& notice);
bool RuleHook_CanRespawn(CPlayerObj* player);
int RuleHook_GetRespawnPointIndex();
void RuleHook_OnRespawnLoadout(CCharacter* character);
void RuleHook_OnRespawned(CCharacter* character);
void RuleHook_OnAI3Respawn(CCharacter* character);
void RuleHook_OnNanoHPTable();

// Damage.

void RuleHook_OnObjectMessage(DamageStruct& hit, HOBJECT receiver, HOBJECT sender);
void RuleHook_OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit);  ///< also books the damage
void RuleHook_OnCharacterKilledEx(HOBJECT victim, HOBJECT attacker, float& amount, int health, int damageType);
void RuleHook_OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit);
int RuleHook_GetBonusPerPlayerNum();

// Weapons, bags and animations.

void RuleHook_OnPlayerFire(CCharacter* shooter, DamageStruct& hit);
void RuleHook_OnPlayerShot(CCharacter* shooter, DamageStruct& hit, HOBJECT target, const LTVector& point,
                           const LTRotation& rotation, int entry, int index);
void RuleHook_OnPlayerFireEnd(CCharacter* shooter);
void RuleHook_OnThrowGrenade(CCharacter* thrower, const GAMEPROTO_SC_THROWGRENADE& grenade);
void RuleHook_OnC4Planted(std::uint8_t planter);
void RuleHook_OnSackChanged(CCharacter* character, int slot);
bool RuleHook_CanWearSack(CPlayerObj* player, const GAMEPROTO_CS_WEAR_SACK_REQ& request);  ///< false for null
void RuleHook_OnWearSack(CPlayerObj* player);
bool RuleHook_AllowClientRequest65();
bool RuleHook_AllowClientRequest89(CPlayerObj* player, int slot);  ///< false without a rule
bool RuleHook_CanPlayAnimation(CCharacter* character, int slot);
bool RuleHook_SelectAnimation(CCharacter* character, int animation, std::uint8_t tracker);
void RuleHook_OnClientRequest59(HOBJECT player, MessageReader message);
void RuleHook_OnClientRequest60(HOBJECT player, MessageReader message);
void RuleHook_OnClientWarheadFire(HOBJECT player, MessageReader message);
void RuleHook_OnClientWarheadRemove(HOBJECT player, MessageReader message);

// Monsters.

void RuleHook_OnAIManagerEvent();
void RuleHook_CreateAIObject(const std::string& className, const LTVector& position, const LTRotation& rotation,
                             HOBJECT aggressor, bool counted, int startNode);
void RuleHook_OnAIModePlayerInit(int kind);
bool IsHardFloorNow();  ///< above the hard maximum of a tower match; false under any other rule

// Wave and racing.

void RuleHook_WaveHook29(CCharacter* character);                   ///< his level has changed
void RuleHook_WaveHook44(int team, int tier);                      ///< a team has lost a tower
void RuleHook_WaveHook56();                                        ///< offers the air strikes that are due
void RuleHook_WaveHook57(HOBJECT monster, int team);               ///< joins its squad
void RuleHook_WaveHook58(HOBJECT monster);                         ///< leaves its squad
float RuleHook_GetRacingFactor61();                                ///< size of characters
float RuleHook_GetRacingFactor62();                                ///< size of weapon models and of what is attached
float RuleHook_GetRacingFactor63();                                ///< scale of distances, speeds and blast radii
void RuleHook_RacingHook73(HOBJECT player, int amount, int kind);  ///< fills his trick gauge
bool RuleHook_RacingHook74(CCharacter* character);                 ///< is he boosting; false for null
void RuleHook_RacingHook76(HCLIENT client, bool start, bool everybody, bool argument);  ///< boosts without end
void RuleHook_RacingHook77(HOBJECT player);                                             ///< sends him his points
bool RuleHook_RacingHook78();  ///< are collisions with monsters reported

bool IsWaveGameType();
bool IsWaveSpecialWeapon(const WeaponBute& weapon);
/// Adds a hit to the damage that both have dealt and taken.
void RecordWaveDamageStats(CCharacter* victim, HOBJECT attacker, int amount);
void SetCharacterHealth(CCharacter* character, int health);
void SetCharacterMaxHealth(CCharacter* character, int health);
