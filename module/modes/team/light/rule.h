// The rule of the light team match: short bomb rounds in which every attacker carries a bomb. In some rooms the bomb
// has two wires, of which the right one must be cut.
#pragma once

#include "rules/game_rule.h"

#include <array>
#include <cstdint>
#include <map>

struct LightTeamMatch {
    enum Ending { kExploded, kDefused, kWrongWire, kRightWire };

    std::array<std::uint8_t, 4> m_nEndings{};      ///< of the match's rounds, with wires only, for its report
    bool m_bWireCut = false;                       ///< from then on rounds aren't counted any more
    bool m_bPlantCountdown = false;                ///< the clients know that the time to plant runs out
    float m_fPlantCountdown = 0;                   ///< seconds
    std::map<std::int32_t, std::uint8_t> m_Wires;  ///< chosen in this round, by user number
};

class GameRule_LightTeamMatch : public RuleOfMatch<GameRule, LightTeamMatch> {
public:
    static GameRule_LightTeamMatch& GetInstance();

    const char* GetPlayerClass() override { return "GamePlayer_LightTeamMatch"; }
    void OnPostStartWorld() override;
    void OnRoomInfoSet(CRoundMgr& roundMgr, std::span<UserInfo> users) override;
    void Update(float seconds) override;
    void StartMatch() override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    void OnRoundEnd(RoundResult& result) override;
    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override;
    void OnPlayerIn(CPlayerObj* player) override;
    void OnC4Planted(std::uint8_t planter) override;
    bool AllowClientRequest89(CPlayerObj* player, int slot) override;  ///< the bomb in hand can't be dropped

private:
    void ChooseWire(HCLIENT client, std::uint8_t wire);
    void CutWire(HCLIENT client, std::uint8_t wire);
    void TellOfWire(std::uint8_t planter, HCLIENT client) const;  ///< his team, or one of them

    float m_fRoundTime = 0;  ///< seconds, like the next one
    float m_fBombTime = 0;
};
