// The rule of the Wave mode. Two teams defend their towers and their camp, and the first with three points has won.
// Bodies: rule_match.cpp the course of a match, rule_players.cpp who comes and goes, rule_fight.cpp damage and death,
// rule_levels.cpp experience, rule_cards.cpp and rule_requests.cpp what clients ask for, rule_end.cpp the report.
// rules/game_rule.h says what each numbered hook is for.
#pragma once

#include "rules/game_rule.h"
#include "shell/numbers.h"
#include "shell/timers.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <map>

struct PlayerReplicationInfo;
class AIServerObjectManager;

inline constexpr int kHighestWaveLevel = 20;  ///< of a player

struct WaveMatch {
    std::array<std::int32_t, 2> m_nTeamScore{};  ///< players killed by each team, for the score board
    std::int32_t m_nTargetPoints = 3;            ///< points that win
    /// For fallen structures of the other team; all at once when it surrenders or nobody is left in it.
    std::array<std::int32_t, 2> m_nTeamPoints{};
    bool m_byMatchState = false;  ///< a match is running
    bool m_bHasCounted = false;   ///< and has had a round that counts
    bool m_bGameOver = false;     ///< it is decided: nothing is hurt any more
    std::int32_t m_nWinnerTeam = kNoWinner;
    std::int32_t m_nRespawnRoomValue = 0;  ///< difficulty, 0 is easy
    bool m_bCeremonySent = false;

    std::map<int, std::array<int, 2>> m_RejoinLevels;  ///< of those who left, by user number and team; 0 for none
    std::array<std::uint8_t, 2> m_byRejoinCount{};     ///< how many came back

    std::int32_t m_nFirstDeathMs = 0;  ///< clock of the match at its first death, 0 before
    float m_fEndDelay = 15;            ///< seconds from the decision to the report
    float m_fEndTimer = 0;

    TimeController m_TimeBonusTimer;
    float m_fTimeBonusGap = 0;  ///< seconds, 0 for no bonus
    float m_fTimeBonusExp = 0;  ///< the last one

    static constexpr int kNoWinner = 2;

    /// The next frame may still have to notice.
    bool IsDecided() const { return m_bGameOver || std::ranges::max(m_nTeamPoints) >= m_nTargetPoints; }
};

class WaveGameInfo : public RuleOfMatch<GameRule, WaveMatch> {
public:
    WaveGameInfo();
    static WaveGameInfo& GetInstance();  ///< of kGameTypeWave. GetWaveRule knows the active one

    const char* GetPlayerClass() override { return "GamePlayer_Wave"; }

    // The course of a match.

    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void ReleaseMatchObjects() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void UpdateEx(AIServerObjectManager* manager, float seconds) override;
    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void AddTeamPoints(int team, int points) override;
    bool CheckGameOver() override;
    void EndGame() override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;

    // Players come and go.

    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character) override;
    void OnRespawnLoadout(CCharacter* character) override;
    void OnRespawned(CCharacter* character) override;
    float GetRespawnTime(int level, std::uint8_t player) override;

    // Fights.

    void OnObjectMessage(DamageStruct& hit, HOBJECT receiver, HOBJECT sender) override;
    void OnCharacterDamaged(CCharacter* victim, HOBJECT attacker, DamageStruct& hit) override;
    void OnCharacterKilledEx(HOBJECT victim, HOBJECT attacker, float& amount, int health, int damageType) override;
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;
    void OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> records, std::uint8_t killer, int damageType) override;
    void OnPlayerFire(CCharacter* shooter, DamageStruct& hit) override;
    void OnPlayerShot(CCharacter* shooter, DamageStruct& hit, HOBJECT target, const LTVector& point,
                      const LTRotation& rotation, int entry, int index) override;
    void OnPlayerFireEnd(CCharacter* shooter) override;
    void OnThrowGrenade(CCharacter* thrower, const GAMEPROTO_SC_THROWGRENADE& grenade) override;
    bool SelectAnimation(CCharacter* character, int animation, std::uint8_t tracker) override;
    void WaveHook44(int team, int tier) override;

    // Levels, bags and tech cards.

    void WaveHook29(CCharacter* character) override;
    void OnSackChanged(CCharacter* character, int slot) override;
    void OnWearSack(CPlayerObj* player) override;
    void WaveHook51(CPlayerObj* player) override;
    void SetCardEnchantLevel(HOBJECT player, int level);

    // What clients ask for.

    void OnClientMessage(HCLIENT client, MessageReader message) override;
    void WaveHook30(HCLIENT client) override;
    void WaveHook31(HCLIENT client, MessageReader message) override;
    void WaveHook32(HCLIENT client, MessageReader message) override;
    void WaveHook33(HCLIENT client, MessageReader message) override;
    void WaveHook34(HCLIENT client, MessageReader message) override;
    void WaveHook35(HCLIENT client, MessageReader message) override;
    void WaveHook36() override;
    void WaveHook71(HCLIENT client, MessageReader message) override;
    void OnMarksmanSecurityCheck(HCLIENT client, MessageReader message);
    void OnFuzzyPlaceRequest(HCLIENT client, MessageReader message);
    void OnFuzzyTargetRequest(HCLIENT client, MessageReader message);

    // Difficulty, creeps, air strikes, squads.

    int WaveHook45() override { return m_nRespawnRoomValue; }
    void WaveHook46(int difficulty) override;
    void WaveHook47() override;
    void WaveHook55(int team) override;
    void WaveHook56() override;
    void WaveHook57(HOBJECT monster, int team) override;
    void WaveHook58(HOBJECT monster) override;

    // What the variants replace.

    virtual int GetMaxHPForLevel(int level);
    virtual void ApplyLevelUpHP(PlayerReplicationInfo& player);
    virtual void SetupJoiningPlayer(CCharacter& character, int mapKind);
    virtual void SetupStartLevel(PlayerReplicationInfo& player, int mapKind);
    virtual bool MayTakeCard(const CPlayerObj& /*player*/) const { return true; }  ///< another one, now

protected:
    void SendTeamScores(HCLIENT client) const;  ///< null for all clients
    /// Everybody who has to know forgets the player. Answers his team, -1 for none.
    int ForgetPlayer(HCLIENT client, std::uint8_t player);
    void TellOfMatch(HCLIENT client, std::uint8_t player);  ///< creeps, cards and buffs, to a newcomer
    void ForgetWait();                                      ///< at each start of a round

private:
    void UpdateTimeBonus();
    void StartTimeBonus();
    void UpdateCharacterTimers();
    bool IsSoleActiveTeamMember(std::uint8_t player) const;
    void StoreRejoinLevel(const CCharacter& character);
};

/// Null in other game types.
WaveGameInfo* GetWaveRule();
/// A match has been played in this world: the next one needs its structures again.
bool IsWaveLevelUsedUp();
