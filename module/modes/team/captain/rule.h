// The rule of the captain match: match.h tells how it is played.
#pragma once

#include "modes/team/captain/match.h"
#include "modes/team/captain_match.h"
#include "protocol/message_numbers.h"
#include "rules/game_rule.h"

class GameRule_CaptainMatch : public RuleOfMatch<GameRule, CaptainMatch> {
public:
    /// The clients know these numbers.
    enum ResultKind : std::uint8_t { kFightDecided = 1, kRoundDecided = 2, kTagAccepted = 3 };

    static GameRule_CaptainMatch& GetInstance();

    const char* GetPlayerClass() override { return "GamePlayer_CaptainMatch"; }
    const char* GetAIClass() override { return "GameAIObj_CaptainMatch"; }
    void OnPostStartWorld() override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    void OnPlayerIn(CPlayerObj* player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    bool AllowClientRequest65() override { return m_nPhase != CaptainPhase::BattleList; }
    void SetPlayerState(CCharacter& character, CaptainState state);

    // The fights. Bodies: fights.cpp

    void StartMatch() override;
    void OnAllPlayerRespawned() override;
    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override;
    void OnRespawned(CCharacter* character) override;  ///< a winner goes on with the health he had
    bool IsFightRunning() const { return m_nPhase == CaptainPhase::Fight; }
    float GetFightTime() const { return m_fFightTime; }

    // A fighter hands his place to a reserve. Bodies: tags.cpp

    void Update(float seconds) override;

    // Battle points and the round's result. Bodies: results.cpp

    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;
    void OnRoundEnd(RoundResult& result) override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;
    int GetBattlePointValue(int event) const;
    void CountTeamEvent(std::uint8_t team, BattleEvent event);
    bool IsFinalWin(std::uint8_t player) const;

private:
    using Fighters = std::array<std::uint8_t, 2>;  ///< slots, by team

    Fighters GetFighters() const;

    // fights.cpp

    void FillBattleList(std::uint8_t team);
    void ResetPlayersForMatch();
    bool CheckBattleOver(std::uint8_t& winner) const;
    bool IsFightOver(const CRoundMgr& roundMgr) const;
    std::uint8_t DecideFight();  ///< the winning team, kNoTeam for a draw
    void EndFight(CRoundMgr& roundMgr);
    void EndRound(CRoundMgr& roundMgr);
    void StartFight(CRoundMgr& roundMgr);
    void ShowResult(CRoundMgr& roundMgr);
    void ShowBattleList();
    void RespawnAllByState();

    // tags.cpp

    void RequestTag(HCLIENT client);
    void AcceptTag(HCLIENT client);
    void CancelTag(std::uint8_t team);

    // notices.cpp; a null client is everybody

    void SendBattleSlot(MessageNumber number, HCLIENT client) const;
    void SendSyncData() const;
    void SendStartInfo() const;
    void SendFightEndInfo(ResultKind kind, std::uint8_t winner, const Fighters& fighters, std::uint8_t taggingTeam,
                          bool isDraw);

    // results.cpp

    std::uint8_t GetFightResultCode(ResultKind kind, std::uint8_t winner, const Fighters& fighters) const;
    bool PickRoundMVP(const RoundResult& result) const;

    // The scripts say them. Seconds, but where it says otherwise.
    float m_fFightTime = 0;
    float m_fFirstBattleListTime = 0;
    float m_fBattleListTime = 0;
    float m_fTagResultTime = 0;
    float m_fFightResultTime = 0;
    int m_nTeamTags = 0;       ///< in a round
    int m_nTagAcceptTime = 0;  ///< milliseconds
    std::array<int, kBattleEvents> m_nPoints{};
};
