// The rule of cooperative matches against monsters, and the base of all rules of that kind.
#pragma once

#include "rules/game_rule.h"

#include <cstdint>
#include <deque>
#include <memory>
#include <span>
#include <vector>

class AIModeMissileAgent;

/// What belongs to one match.
struct AIModeMatch {
    /// A client wants to know a part of a monster; all clients get the answer.
    struct PartsRequest {
        std::int32_t m_nPartId = 0;
        std::int32_t m_nAIIndex = -1;
        std::int32_t m_nModelNode = -1;
        HOBJECT m_hPart;
        std::uint32_t m_nArrival = 0;  ///< milliseconds
    };
    std::deque<PartsRequest> m_PartsRequests;  ///< the oldest first
    std::shared_ptr<AIModeMissileAgent> m_pMissiles;

    AIModeMatch();
};

class CGameRule_AIMode : public RuleOfMatch<GameRule, AIModeMatch> {
public:
    const char* GetPlayerClass() override;
    void OnWorldStarting() override;
    void OnPostStartWorld() override;
    void ReleaseMatchObjects() override;
    void StartMatch() override;  ///< without OnStartMatch
    void Update(float seconds) override;
    void UpdateEx(AIServerObjectManager* manager, float seconds) override;
    void LogInClient(HCLIENT client, std::uint8_t player) override;
    void LogOutClient(HCLIENT client, std::uint8_t player) override;
    void OnRoundMgrMessage(HOBJECT sender, MessageReader message) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;
    bool SelectAnimation(CCharacter* character, int animation, std::uint8_t tracker) override;
    void OnClientWarheadFire(HOBJECT player, MessageReader message) override;
    void OnClientWarheadRemove(HOBJECT player, MessageReader message) override;

    virtual void TickSecondCountdown(float& countdown, float seconds) { countdown -= seconds; }
    virtual bool IsPastMaxRound() { return false; }
    /// Once in each frame for a dead player who has no life left: he comes back when his revive countdown has run out,
    /// unless he has given up.
    virtual void OnSecondCountdown(std::span<RespawnInfo> records, CRoundMgr& roundMgr, std::uint8_t player);

    // For the rules built on this one.

    void UpdatePlayerRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds);
    void BringBack(CRoundMgr& roundMgr, std::uint8_t player, RespawnInfo& record);  ///< a dead one, at once
    /// Looks at the revive countdown: who has given up gets his result, once.
    static bool HasGivenUp(CRoundMgr& roundMgr, std::uint8_t player, RespawnInfo& record);
    /// For LogInClient: his client only asks again. Nobody gains anything by that.
    static bool PlaysAlready(std::uint8_t player);
    void SendLoginMessage(std::uint8_t player);
    void NotifyRegisteredObjects();  ///< tells the sub-systems the level of the match
    void HoldRegisteredObjects();    ///< it hasn't begun: nothing of it may come yet, like its care packages
    void ProcessPartsRequests();     ///< answers those that have waited for a second

    std::vector<HOBJECT> m_JumpStands;  ///< those of the level, each once

private:
    void ForgetShots();
    void OnJumpStandRequest(HCLIENT client, MessageReader message, bool starts);
    void OnPartsRequest(MessageReader message);
};
