// The weapon master: everybody fights for himself and climbs from level to level, each with other weapons. Whoever gets
// beyond the last one has won; when the time is over, it is whoever has come furthest.
#pragma once

#include "modes/arcade/master/levels.h"
#include "rules/game_rule.h"
#include "shell/timers.h"

class PlayerController_WeaponMaster;

struct OpeningCount {
    TimeController m_CountTimer;  ///< of a step
    int m_nStepsSent = 0;
    bool m_bCountFinished = false;
};

/// A rule whose matches begin with a count that the clients show.
class GameRule_CommonUIMode : public RuleOfMatch<GameRule, OpeningCount> {
public:
    void StartMatch() override;
    void Update(float seconds) override;

    virtual float GetCountInterval() const = 0;  ///< milliseconds
    virtual int GetCountNumber() const = 0;
    virtual void OnCountFinished() = 0;

protected:
    void SendCount(int stepsLeft) const;
};

struct WeaponMasterScoreEntry {
    std::uint8_t m_nPlayer = kNoPlayer;
    int m_nKills = 0;
    int m_nDeaths = 0;
    int m_nPoints = 0;
    int m_nLevel = 1;
    bool m_bNewcomer = false;  ///< nothing has happened to him yet
};

enum class WeaponMasterPhase { None, Opening, Won, TimeOver };

struct WeaponMasterMatch {
    std::vector<WeaponMasterScoreEntry> m_Ranking;  ///< the best first, since the last time that it was sent
    WeaponMasterPhase m_nPhase = WeaponMasterPhase::None;
    TimeController m_PhaseTimer;
    bool m_bDecided = false;
    int m_nMaster = -1;      ///< user number of whoever has got beyond the last level
    bool m_bLeader = false;  ///< somebody has killed
    float m_fCatchUpTime = 0;
    int m_nCatchUpLevel = 1;  ///< with which somebody begins who comes late
};

class GameRule_WeaponMaster : public RuleOfMatch<GameRule_CommonUIMode, WeaponMasterMatch> {
public:
    GameRule_WeaponMaster();
    ~GameRule_WeaponMaster() override;
    static GameRule_WeaponMaster& GetInstance();

    const char* GetPlayerClass() override { return "PlayerController_WeaponMaster"; }
    const char* GetAIClass() override { return "AIObj_WeaponMaster"; }
    GameStartPoint* GetGameStartPoint(GameStartPoint* usual) override;

    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void StartMatch() override;
    void Update(float seconds) override;
    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    void OnRoundEnd(RoundResult& result) override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;

    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnChatCommand(HCLIENT client, const GAMEPROTO_CS_CHEAT_CODE& command) override;
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;
    bool AllowClientRequest65() override { return false; }
    bool AllowClientRequest89(CPlayerObj*, int) override { return false; }

    float GetCountInterval() const override { return 1000; }
    int GetCountNumber() const override { return 9; }
    void OnCountFinished() override;

    const MasterLevels& GetLevels() const { return m_Levels; }
    bool IsDecided() const { return m_bDecided; }  ///< nobody is hurt any more
    void RefreshEntry(const WeaponMasterScoreEntry& entry);
    void AnnounceWinner(const CCharacter* winner, int weaponId, bool byKill, bool lastOne);

private:
    WeaponMasterScoreEntry* FindEntry(std::uint8_t player);
    void SortRanking();
    void SendScores(bool withLeader);
    void SendLogInInfo(HCLIENT client) const;  ///< to everybody when it is null
    void EnterPhase(WeaponMasterPhase phase);
    void Crown(int userNumber);
    void UpdatePhase();
    void UpdateCatchUpLevel();

    MasterLevels m_Levels;
    std::unique_ptr<GameStartPoint> m_pStartPoints;
};
