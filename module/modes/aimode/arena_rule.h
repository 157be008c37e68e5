// The boss arena: five players fight one boss after the other, each in a level of its own.
#pragma once

#include "modes/aimode/ai_mode_rule.h"

#include <vector>

struct BossArenaMatch {
    bool m_bBossDied = false;  ///< the level ends once none lives
};

class BossarenaGameRule : public RuleOfMatch<CGameRule_AIMode, BossArenaMatch> {
public:
    const char* GetPlayerClass() override { return "BossarenaPlayerController"; }
    const char* GetAIEventObjectClass() override { return "CBossArenaAIEventObject"; }
    const char* GetDropBoxHandlerClass() override { return "CBossArenaAIDropBoxHandler"; }
    std::unique_ptr<AIServerObjectManager> CreateAIServerObjectManager() override;

    void OnPostStartWorld() override;
    void StartMatch() override;
    void Update(float seconds) override;
    void OnClientExitWorldEx(HCLIENT client, std::uint8_t player) override;
    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;

    std::vector<HOBJECT> m_ActObjects;  ///< of the level; the last navigation point is the arena's centre
};
