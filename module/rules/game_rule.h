// The rules of a game type. One object of a class derived from GameRule is active at a time; rule_selector.h knows
// which. Everybody outside the rules and modes asks it through the functions in rule_hooks.h.
#pragma once

#include "engine/object.h"
#include "engine/types.h"

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class AIServerObjectManager;
class CCharacter;
class CPlayerObj;
class CRoundMgr;
class GameRule;
class GameStartPoint;
struct DamageStruct;
struct GAMEPROTO_CS_CHEAT_CODE;
struct GAMEPROTO_CS_WEAR_SACK_REQ;
struct GAMEPROTO_SC_HOST_USER_STAT;
struct GAMEPROTO_SC_SET_WEAPONSLOT;
struct GAMEPROTO_SC_THROWGRENADE;
struct GAMEPROTO_SS_GAMEEND;
struct RespawnInfo;
struct RoomExtInfo;
struct RoundResult;
struct UserInfo;
namespace Event {
class RoundEndBase;
}

/// What a mode does to damage and kills. Its rule keeps it in m_pMutator and calls it.
class GameRuleMutator {
public:
    virtual ~GameRuleMutator();

    virtual void Reset() {}
    virtual void AddBaseCamp(HOBJECT camp) {}
    virtual void RemoveBaseCamp(HOBJECT camp) {}
    virtual void OnObjectDamage(HOBJECT victim, HOBJECT attacker, float& amount, int damageType) {}
    virtual void OnCharacterDamageApplied(HOBJECT victim, HOBJECT attacker, float& amount, int health, int damageType) {
    }
    virtual void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) {}
    virtual void OnTeamPoints(GameRule& rule, int team, int points) {}
    virtual void OnPlayerShot(CCharacter* shooter, DamageStruct& hit) {}
    virtual void OnPlayerFireEnd(CCharacter* shooter) {}
    /// `share` is 1 for a kill and less for an assist; `victimKind` is one of GetObjectKind.
    virtual void GiveExp(CCharacter* character, float share, bool isKiller, int victimKind, int victimLevel) {}
    virtual float GetFactor() { return 1.0f; }
    virtual void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) {}
    virtual void OnLogIn(GameRule& rule, std::uint8_t player) {}
};

/// A part of a rule that lives as an engine object of its own; the rule makes it with CreateSubSystem.
class CGameRuleSubSystem : public BaseClass {
public:
    ~CGameRuleSubSystem() override;

    virtual void OnCreated() {}
    virtual void BeginMatch() {}  ///< it stays in the world, and begins each match as new
    virtual void Release() {}
    virtual void OnClientMessage(HCLIENT client, MessageReader message) {}
    virtual void OnLogInClient(HCLIENT client, std::uint8_t player) {}
    virtual void OnLogOutClient(HCLIENT client, std::uint8_t player) {}
    virtual void OnSendWeaponSlotInfo(CPlayerObj* player, const GAMEPROTO_SC_SET_WEAPONSLOT& slots) {}
};

/// Base of all rules. A rule replaces what its mode changes; it lives as long as the module, serves one world after the
/// other, and one match after the other in each. So what it knows is of two kinds:
/// - What the level brings, and what OnPostStartWorld makes, stays through all matches of the world. OnWorldStarting
///   forgets it.
/// - All else is the record of a match: see RuleOfMatch.
/// Hits pass it in this order: OnObjectMessage, OnCharacterDamaged, OnCharacterKilledEx, OnCharacterKilled.
class GameRule {
public:
    virtual ~GameRule();

    // What happens at the start of a world and of a match, in the steps that rules replace below.

    void BeginWorld();  ///< for every rule, before the world's objects are made
    void SetRoom(CRoundMgr& roundMgr, std::span<UserInfo> users);

    // What the match is made of. Class names are those of the engine's class list.

    virtual const char* GetPlayerClass() { return "CPlayerObj"; }
    virtual const char* GetAIClass() { return "CAIObj"; }  ///< computer players that a client drives
    virtual const char* GetAIEventObjectClass() { return "AIEventObject"; }
    virtual const char* GetDropBoxHandlerClass() { return "AIDropBoxHandler"; }
    virtual std::unique_ptr<AIServerObjectManager> CreateAIServerObjectManager();
    virtual std::unique_ptr<Event::RoundEndBase> GetRoundEndCondition();  ///< null: the usual one
    virtual GameStartPoint* GetGameStartPoint(GameStartPoint* usual) { return usual; }
    virtual void CreateSubSystems() {}

    // The course of a match.

    virtual void OnWorldStarting() {}  ///< forgets all of the old world. Its objects are gone: there is none to remove
    virtual void OnPostStartWorld() {}
    virtual void OnServerTerm() {}
    virtual void BeginMatch();  ///< for RuleOfMatch; whatever else is to begin anew does so in OnRoomInfoSet
    virtual void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) {}  ///< all 16 user records
    /// Removes what the match has in the world: the last human player has left, or a new room follows. The next match
    /// needs what the level and OnPostStartWorld have made, and nobody makes it again.
    virtual void ReleaseMatchObjects() {}
    virtual void StartMatch() { OnStartMatch(); }  ///< at every round start, before the players respawn
    virtual void OnStartMatch();                   ///< sends the clients three random values
    virtual void OnAllPlayerRespawned() {}
    virtual void OnRoundStart() {}  ///< the last of the three steps of a round start
    virtual void Update(float seconds) {}
    virtual void UpdateEx(AIServerObjectManager* manager, float seconds) {}  ///< the AI step of each frame
    virtual void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds);
    virtual void UpdateEscapePhase() {}  ///< once a round, when the freeze time ends
    virtual bool CheckGameOver() { return false; }
    virtual void EndGame() {}
    virtual void OnRoundEnd(RoundResult& result) {}  ///< may change the result
    virtual void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) {}
    virtual void ResumeRound();  ///< restarts the round in place, with everybody alive
    virtual bool FilterRoundInProgress(bool inProgress) { return inProgress; }
    virtual bool FilterFlag98(bool betweenRounds) { return betweenRounds; }
    virtual void AddTeamPoints(int team, int amount) {}
    virtual float GetSpyRate() { return -1.0f; }  ///< seconds played in the spy round

    // Clients and players. A player's number is his slot.

    /// He joins during the match, and has loaded the level: tells him what the mode has become.
    virtual void LogInClient(HCLIENT client, std::uint8_t player) {}
    virtual void LogOutClient(HCLIENT client, std::uint8_t player) {}
    virtual void OnPlayerIn(CPlayerObj* player) {}  ///< late in the first update of a player
    virtual void OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character) {}
    virtual void OnClientExitWorldEx(HCLIENT client, std::uint8_t player) {}
    virtual void OnClientMessage(HCLIENT client, MessageReader message) {}  ///< before the player's object reads it
    virtual void OnChatCommand(HCLIENT client, const GAMEPROTO_CS_CHEAT_CODE& command) {}  ///< a line after "/ct "
    virtual void OnRoundMgrMessage(HOBJECT sender, MessageReader message) {}  ///< what the round manager was sent
    virtual void OnSendWeaponSlotInfo(CPlayerObj* player, const GAMEPROTO_SC_SET_WEAPONSLOT& slots) {}

    // Death and respawn.

    virtual void OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> records, std::uint8_t killer, int damageType) {
    }
    virtual float GetRespawnTime(int level, std::uint8_t player) { return 0.0f; }
    virtual bool CanRespawn(CPlayerObj* player) { return true; }  ///< are his movement reports taken
    virtual int GetRespawnPointIndex() { return -1; }             ///< the phase of a soccer match
    virtual void OnRespawnLoadout(CCharacter* character) {}       ///< before all other steps of a respawn
    virtual void OnRespawned(CCharacter* character) {}            ///< not for mutants, nor in their game types
    virtual void OnAI3Respawn(CCharacter* character) {}
    virtual void OnNanoHPTable() {}

    // Damage.

    virtual void OnObjectMessage(DamageStruct& hit, HOBJECT receiver, HOBJECT sender) {}
    virtual void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) {}
    /// Every hit, fatal or not, before it takes health; may change the amount.
    virtual void OnCharacterKilledEx(HOBJECT victim, HOBJECT attacker, float& amount, int health, int damageType) {}
    virtual void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) {}
    virtual int GetBonusPerPlayerNum();  ///< percent on the scores for kills of monsters

    // Weapons, bags and animations.

    virtual void OnPlayerFire(CCharacter* shooter, DamageStruct& hit) {}
    /// One hit of a shot; `entry` and `index` number it within the client's message.
    virtual void OnPlayerShot(CCharacter* shooter, DamageStruct& hit, HOBJECT target, const LTVector& point,
                              const LTRotation& rotation, int entry, int index) {}
    virtual void OnPlayerFireEnd(CCharacter* shooter) {}
    virtual void OnThrowGrenade(CCharacter* thrower, const GAMEPROTO_SC_THROWGRENADE& grenade) {}
    virtual void OnC4Planted(std::uint8_t planter) {}
    virtual void OnSackChanged(CCharacter* character, int slot) {}
    virtual bool CanWearSack(CPlayerObj* player, const GAMEPROTO_CS_WEAR_SACK_REQ& request) { return true; }
    virtual void OnWearSack(CPlayerObj* player) {}
    virtual bool AllowClientRequest65() { return true; }                              ///< may weapons be dropped now
    virtual bool AllowClientRequest89(CPlayerObj* player, int slot) { return true; }  ///< may he drop this one
    virtual bool CanPlayAnimation(CCharacter* character, int slot) { return true; }   ///< may he change to this slot
    virtual bool SelectAnimation(CCharacter* character, int animation, std::uint8_t tracker) { return true; }
    virtual void OnClientRequest59(HOBJECT player, MessageReader message) {}  ///< a warhead is shot
    virtual void OnClientRequest60(HOBJECT player, MessageReader message) {}  ///< a warhead goes off
    virtual void OnClientWarheadFire(HOBJECT player, MessageReader message) {}
    virtual void OnClientWarheadRemove(HOBJECT player, MessageReader message) {}

    // Monsters.

    virtual void OnAIManagerEvent() {}
    /// A monster that another one calls. `aggressor` is its first target, `startNode` -1 for none; the death of one
    /// that isn't counted is no kill.
    virtual void CreateAIObject(const std::string& className, const LTVector& position, const LTRotation& rotation,
                                HOBJECT aggressor, bool counted, int startNode) {}
    virtual void OnAIModePlayerInit(int kind) {}  ///< counts a defence weapon

    // The Wave rules.

    virtual void WaveHook29(CCharacter* character) {}                  ///< his level has changed
    virtual void WaveHook30(HCLIENT client) {}                         ///< wants to use his tech card
    virtual void WaveHook31(HCLIENT client, MessageReader message) {}  ///< its animation has ended
    virtual void WaveHook32(HCLIENT client, MessageReader message) {}  ///< wants another card
    virtual void WaveHook33(HCLIENT client, MessageReader message) {}  ///< a grenade went off
    virtual void WaveHook34(HCLIENT client, MessageReader message) {}  ///< an ampule broke
    virtual void WaveHook35(HCLIENT client, MessageReader message) {}  ///< the Destiny card's explosion
    virtual void WaveHook36() {}                                       ///< reads the scripts of all cards again
    virtual void WaveHook44(int team, int tier) {}                     ///< a team has lost a tower
    virtual int WaveHook45() { return 1; }                             ///< difficulty, 0 is easy
    virtual void WaveHook46(int difficulty) {}
    virtual void WaveHook47() {}                                       ///< creeps come back sooner
    virtual void WaveHook51(CPlayerObj* player) {}                     ///< gives the card's weapon
    virtual void WaveHook55(int team) {}                               ///< offers an air strike
    virtual void WaveHook56() {}                                       ///< offers those that are due
    virtual void WaveHook57(HOBJECT monster, int team) {}              ///< joined its squad
    virtual void WaveHook58(HOBJECT monster) {}                        ///< left its squad
    virtual void WaveHook71(HCLIENT client, MessageReader message) {}  ///< a shield has stopped a hit

    // The racing rule.

    virtual float GetRacingFactor61() { return 1.4f; }  ///< scale of new characters
    virtual float GetRacingFactor62() { return 1.0f; }  ///< scale of weapon models and of what is attached
    virtual float GetRacingFactor63() { return 1.0f; }  ///< of distances, speeds and blast radii
    virtual void RacingHook73(HOBJECT player, int amount, int kind) {}                       ///< fills his trick gauge
    virtual bool RacingHook74(CCharacter* character) { return false; }                       ///< is he boosting
    virtual int RacingHook75(CCharacter* character) { return 0; }                            ///< his trick gauge
    virtual void RacingHook76(HCLIENT client, bool start, bool everybody, bool argument) {}  ///< boosts without end
    virtual void RacingHook77(HOBJECT player) {}                                             ///< sends him his points
    virtual bool RacingHook78() { return true; }  ///< are collisions with monsters reported

    void CreateSubSystem(std::string_view className);
    void RemoveSubSystems();  ///< releases them first
    void SubSystemsObjectMessage(HOBJECT sender, MessageReader message);
    void SubSystemsClientMessage(HCLIENT client, MessageReader message);
    void SubSystemsLogIn(HCLIENT client, std::uint8_t player);
    void SubSystemsLogOut(HCLIENT client, std::uint8_t player);
    void SubSystemsSendWeaponSlotInfo(CPlayerObj* player, const GAMEPROTO_SC_SET_WEAPONSLOT& slots);

    GameRuleMutator* m_pMutator = nullptr;  ///< set and cleared by the mode's rule
    std::vector<HOBJECT> m_SubSystems;      ///< in the order in which they were made
};

/// A rule with a record of its match, whose members are its own. There is always one, also in a world for which no room
/// is ordered, and each room gets a new one.
///
///     struct TaggingMatch {
///         bool m_bBombScene = false;
///     };
///     class GameRule_TM2 : public RuleOfMatch<GameRule, TaggingMatch> { … };
template <class Base, class Match>
class RuleOfMatch : public Base, public Match {
public:
    void BeginMatch() override {
        Base::BeginMatch();
        static_cast<Match&>(*this) = Match();
    }
};

/// The rule of game types that have none of their own.
class NoneGameRule : public GameRule {};
