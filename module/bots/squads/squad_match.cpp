// The match of people and squads of bots with a bomb: kGameTypeBotTeamMatch. Its rounds are those of any bomb match.
#include "bots/squads/squad_match.h"

#include "bots/bot_map.h"
#include "bots/bot_points.h"
#include "bots/grenade_reports.h"
#include "bots/play_info.h"
#include "bots/rewards.h"
#include "bots/squads/command.h"
#include "bots/squads/squad_bot.h"
#include "bots/table_agent.h"
#include "character/find_character.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "protocol/game_end.h"
#include "rules/game_rule.h"
#include "rules/rule_object.h"
#include "shell/globals.h"
#include "shell/math.h"

namespace {

constexpr std::uint32_t kFormationDelay = 3000;  // ms
constexpr int kThoughtsPerSecond = 7;

// The rule below inherits these as its own members, which is why its methods and CountSquadGrenade
// use them directly.
struct SquadMatch {
    std::unique_ptr<CSquadAIServerObjectMgr> m_pCommand;  ///< from the first frame on
    BotPlayInfos m_Infos;
    BotMode::RuleProcessor_BotMode_Grenade m_Grenades;
    TimeController m_FormationTimer;
    TimeController m_ThoughtTimer;
    bool m_bSquadsFormed = false;
    std::uint16_t m_nGrenades = 0;  ///< that squad bots have thrown
};

}  // namespace

namespace BotMode {

class GameRule_BotMode_TeamMatch : public RuleOfMatch<GameRule, SquadMatch> {
public:
    const char* GetPlayerClass() override { return "GamePlayer_BotMode_TeamMatch"; }
    const char* GetAIClass() override { return "AIServerObject_Squad_Bot"; }

    void OnPostStartWorld() override { TableAgent::BotTableHostAgent::GetInstance().LoadSquadHostTables(); }
    void OnRoomInfoSet(CRoundMgr& /*roundMgr*/, std::span<UserInfo> /*users*/) override { LoadBotMap(); }

    void ReleaseMatchObjects() override {
        // The bots are cut off from the mediator and their movers reset while the squads still
        // exist. Only then can the command go, and the map after it.
        ForEachSquadBot([](AIServerObject_Squad_Bot& bot) {
            bot.ClearMediator();
            bot.GetMoveController().Reset();
        });
        m_pCommand.reset();
        m_bSquadsFormed = false;
        ReleaseBotMap();
    }

    void StartMatch() override {
        GameRule::StartMatch();
        m_FormationTimer.Start(kFormationDelay);
        m_bSquadsFormed = false;
    }

    void UpdateRespawn(std::span<RespawnInfo> records, CRoundMgr& roundMgr, float seconds) override {
        GameRule::UpdateRespawn(records, roundMgr, seconds);
        m_FormationTimer.Update(g_pServer->Milliseconds());
        // Squads form once the delay is over and the first Update has made the command. After that
        // the flag keeps this from running again until it is cleared.
        if (!m_FormationTimer.m_bDone || !m_pCommand || m_bSquadsFormed) return;
        m_bSquadsFormed = m_pCommand->StartSquads();
        // A failed attempt waits another three seconds, so attempts go on until one succeeds.
        if (!m_bSquadsFormed) m_FormationTimer.Start(kFormationDelay);
    }

    void Update(float seconds) override {
        // Squads are updated in every frame, but think only about seven times a second: 1000 / 7
        // gives 142 ms between thoughts.
        if (m_bSquadsFormed && m_pCommand) m_pCommand->UpdateSquads(seconds);
        m_ThoughtTimer.Update(g_pServer->Milliseconds());
        if (!m_ThoughtTimer.IsRunning()) {
            m_ThoughtTimer.Start(1000 / kThoughtsPerSecond);
            if (m_bSquadsFormed && m_pCommand) m_pCommand->Think(seconds);
        }
        // The movers come after the squads, so that an order given in this frame already moves the
        // bot in this frame.
        ForEachSquadBot([=](AIServerObject_Squad_Bot& bot) { bot.GetMoveController().Update(seconds); });
        // Made at the end of the first frame. Until then the pointer is null, which is why its
        // other users test it.
        if (!m_pCommand) m_pCommand = std::make_unique<CSquadAIServerObjectMgr>();
    }

    void OnRoundEnd(RoundResult& /*result*/) override {
        // The command itself lives on from round to round; only its state is reset.
        if (m_pCommand) m_pCommand->ResetForRound();
        m_bSquadsFormed = false;  // nobody fetches or plants the C4 between two rounds
        // This stops a delay that may still be running. StartMatch begins the next one.
        m_FormationTimer = {};
    }

    void LogInClient(HCLIENT /*client*/, std::uint8_t player) override {
        if (m_pCommand) m_pCommand->AddPerson(player);
    }

    void OnClientMessage(HCLIENT client, MessageReader message) override {
        // Reading the 16 bits moves the reader on, so the handler gets the message from behind its
        // number.
        if (message.ReadBits(16) == MSG_CS_GRENADEBOOM_INFO) m_Grenades.HandleGrenadeBoom(client, message);
    }

    void OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> /*records*/, std::uint8_t killer,
                     int /*damageType*/) override {
        m_Infos.CountDeath(victim, killer);
    }

    void OnClientExitWorld(GAMEPROTO_SC_HOST_USER_STAT& report, CCharacter* character) override {
        m_Infos.FillLeaveReport(report, character);
    }

    void FillGameEndRecord(GAMEPROTO_SS_GAMEEND& report) override {
        report.m_nRuleValue = m_nGrenades;
        m_Infos.FillGameEndRecord(report);
        // Has to come last, since it works on the values that were just filled in.
        CutBotMatchRewards(report, GetRewardRate());
    }

private:
    static double GetRewardRate() {
        const int level = TableAgent::BotRoomDataAgent::GetInstance().GetRoomBotLevel();
        // Level 1 keeps 80 percent of the reward and level 2 keeps 90; any other level keeps all
        // of it.
        return level == 1 ? 0.8 : level == 2 ? 0.9 : 1.0;
    }
};

}  // namespace BotMode

namespace {

// The one rule object, made at first use. RuleObject and CountSquadGrenade must share it, or the
// grenades would be counted where the report doesn't look.
BotMode::GameRule_BotMode_TeamMatch& GetSquadRule() {
    static BotMode::GameRule_BotMode_TeamMatch rule;
    return rule;
}

}  // namespace

template <>
GameRule& RuleObject<BotMode::GameRule_BotMode_TeamMatch>() {
    return GetSquadRule();
}

CWeapon* FindDroppedC4() {
    for (CWeapon* const weapon : GetDroppedWeapons())
        if (weapon->m_pRecord && weapon->m_pRecord->TargetSlot == kTargetSlotBomb) return weapon;
    return nullptr;
}

// The counter has 16 bits and starts again at 0 after 65535.
void CountSquadGrenade() { ++GetSquadRule().m_nGrenades; }

AIBotPointFlag* FindSitePoint(int site) {
    static std::vector<AIBotPointFlag*> points;  // keeps its memory: squads ask often
    points.clear();
    AIBotPointManagerEx::GetInstance().CollectPlantFlags(kBotPointPlant, points);
    if (points.empty()) return nullptr;
    // The order in which the manager collects the flags decides which site is first. With a single
    // flag both ends are the same, so either number gives that point.
    return site == 0 ? points.front() : points.back();
}

int FindNearestSite(const LTVector& place) {
    const AIBotPointFlag* const first = FindSitePoint(0);
    const AIBotPointFlag* const last = FindSitePoint(1);
    const auto distance = [&](const AIBotPointFlag* point) { return VectorDistance(point->GetPosition(), place); };
    // Testing the first point is enough, as both come from the same list and are null together.
    // Distances of 400 and 300 give 1; equal ones give 0, which also covers a map with one site.
    return first && distance(last) < distance(first) ? 1 : 0;
}
