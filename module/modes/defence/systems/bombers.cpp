// Friendly bombers fly over the Shipyard's boss, again and again, and hit it twice each time.
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/damage.h"
#include "modes/defence/systems/sub_system.h"
#include "protocol/defence_aid.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <optional>
#include <sstream>
#include <string>
#include <vector>

namespace {

constexpr int kBossRound = 15;
constexpr int kMostPatterns = 1000;  // a count may be beyond all sense

/// A way to fly.
struct Pattern {
    // Counts against the sum of all weights, not as a percentage: with weights 30 and 10 the first
    // pattern comes three times in four. A weight of 0 is accepted, but PickPattern passes over
    // it.
    int weight = 0;
    bool first = false, second = false;  ///< only clients know what these mean
    float shortest = 0, longest = 0;     ///< seconds between both bombs
};

struct BomberMatch {
    struct Run {
        float gap;  ///< seconds between both bombs
        // Runs on from the start of the run and isn't set back after the first bomb, so both bombs
        // are timed from the same moment.
        float time = 0;
        int bombs = 0;
    };

    bool m_bActive = false;
    float m_fWait = 0;   ///< seconds since the round's start, until the bombers may come
    float m_fCycle = 0;  ///< seconds since they came last
    // Empty before the first run, after the second bomb, and when no pattern could be drawn.
    std::optional<Run> m_Run;
};

// Sends bombers over the boss in one round only: each level notice clears the state, and the boss
// round's one sets it going. From then on Update waits, counts the cycle and hands over to
// StartRun, which tells the clients, and to UpdateRun, which deals the damage. Settings and
// patterns are read once in OnCreated and outlast the matches; what changes during a match lives
// in m_Match.
class CAI2BomberSystem : public AI2SubSystem {
public:
    void OnCreated() override;
    void BeginMatch() override { m_Match = {}; }

private:
    void OnNotice(std::uint32_t code, MessageReader notice) override;
    void Update(float seconds) override;
    void LoadPatterns();
    const Pattern* PickPattern() const;  ///< null for none
    void StartRun(const AIServerObject& boss);
    void UpdateRun(const AIServerObject& boss, float seconds);

    float m_fStartDelay = 0, m_fCycleTime = 0;
    float m_fDamageDelay = 0;  ///< from the start of a run to the first bomb; 0: none falls
    int m_nDamage = 0;
    std::vector<Pattern> m_Patterns;
    int m_nTotalWeight = 0;
    LTRotation m_rPlane;
    BomberMatch m_Match;
};
REGISTER_CLASS(CAI2BomberSystem);

void CAI2BomberSystem::OnCreated() {
    const std::string prefix = "AI2_ShipyardAirBomberEvent_";
    ReadScriptValues({{prefix + "StartDelay", &m_fStartDelay},
                      {prefix + "BomberCycle", &m_fCycleTime},
                      {prefix + "BomberDamageDelay", &m_fDamageDelay},
                      {prefix + "BomberDamage", &m_nDamage}});
    LoadPatterns();
    g_pServer->GetRotation(FindFirstObject("ItemBox01"), m_rPlane);
}

/// Rows like "30,1,0 2.5 4.0".
void CAI2BomberSystem::LoadPatterns() {
    const std::string name = "AI2_ShipyardAirBomberEvent_AirPlanePattern";
    int count = 0;
    ReadScriptValues({{name + "Count", &count}});
    // Rows count from 1, and a number without a row is passed over in silence, so the list may
    // have gaps.
    for (int i = 1; i <= std::min(count, kMostPatterns); ++i) {
        std::string text;
        if (!GetScriptString(name + std::to_string(i), text)) continue;
        std::string values = text;
        std::ranges::replace(values, ',', ' ');
        std::istringstream row(values);
        int first = 0, second = 0;
        Pattern pattern;
        // With blanks for commas, the sample row gives weight 30, flags 1 and 0, and a gap of 2.5
        // to 4 seconds. A negative weight is refused, as it would lower the total and upset the
        // draw.
        if (row >> pattern.weight >> first >> second >> pattern.shortest >> pattern.longest && pattern.weight >= 0) {
            pattern.first = first != 0;
            pattern.second = second != 0;
            m_nTotalWeight += pattern.weight;
            m_Patterns.push_back(pattern);
        } else {
            PrintLog(PrintLevel::Error, "%s%d isn't a whole row: %s", name, i, text);
        }
    }
}

// Takes the weights off a random number until it falls below zero. With weights 30, 20 and 50, a
// draw of 45 leaves 15 after the first and -5 after the second, so the second is picked. Without
// patterns, or with a total of 0, there is nothing to pick.
const Pattern* CAI2BomberSystem::PickPattern() const {
    float draw = GetRandomFloat(0, static_cast<float>(m_nTotalWeight));
    for (const Pattern& pattern : m_Patterns)
        if ((draw -= static_cast<float>(pattern.weight)) < 0) return &pattern;
    return nullptr;
}

void CAI2BomberSystem::OnNotice(std::uint32_t code, MessageReader notice) {
    if (code != kNoticeLevel) return;
    // A run still under way ends here, so none of its bombs falls in the next round.
    m_Match = {};
    m_Match.m_bActive = Unpack<LevelNotice>(notice).m_nLevel == kBossRound;
}

void CAI2BomberSystem::Update(float seconds) {
    // A cycle of 0 or less turns the bombers off; without this check a run would start on each
    // tick.
    if (!m_Match.m_bActive || m_fCycleTime <= 0) return;
    if (m_Match.m_fWait < m_fStartDelay) {
        m_Match.m_fWait += seconds;
        return;
    }
    const AIServerObject* const boss =
        g_pAIServerObjectManager ? g_pAIServerObjectManager->FindBossAIObject() : nullptr;
    // The cycle is counted below this line, so it stands still while no boss is alive.
    if (!boss || !boss->IsAlive()) return;
    m_Match.m_fCycle += seconds;
    // The cycle starts from 0, so the first run comes a whole cycle after the start delay, not
    // right at its end.
    if (m_Match.m_fCycle >= m_fCycleTime) StartRun(*boss);
    if (m_Match.m_Run && m_fDamageDelay > 0) UpdateRun(*boss, seconds);
}

void CAI2BomberSystem::StartRun(const AIServerObject& boss) {
    // Set back before the draw, so that a failed one waits for another whole cycle. A run whose
    // second bomb is still to come is dropped too.
    m_Match.m_fCycle = 0;
    m_Match.m_Run.reset();
    const Pattern* const pattern = PickPattern();
    if (!pattern) return;
    const float gap =
        pattern->shortest == pattern->longest ? pattern->shortest : GetRandomFloat(pattern->shortest, pattern->longest);
    // The clients get the same gap as the run keeps, so what they show can stay in step with the
    // damage.
    m_Match.m_Run = {.gap = gap};
    SendToClient(
        Pack(MSG_SC_AI2MODE_SHIPYARD_AIRBOMB, GAMEPROTO_SC_AI2MODE_SHIPYARD_AIRBOMB{.m_nBoss = boss.m_nAIIndex,
                                                                                    .m_rPlane = m_rPlane,
                                                                                    .m_bFirst = pattern->first,
                                                                                    .m_bSecond = pattern->second,
                                                                                    .m_fGap = gap}),
        {});
}

void CAI2BomberSystem::UpdateRun(const AIServerObject& boss, float seconds) {
    BomberMatch::Run& run = *m_Match.m_Run;
    run.time += seconds;
    if (run.time < m_fDamageDelay + (run.bombs == 0 ? 0 : run.gap)) return;
    if (++run.bombs == 2) m_Match.m_Run.reset();  // before the hit, which may end the match
    DamageStruct{.m_fDamageAmount = static_cast<float>(m_nDamage)}.Send({}, boss.m_hObject, true);
}

}  // namespace
