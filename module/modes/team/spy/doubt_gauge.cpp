/*
 * Keeps a spy's doubt gauge and has him exposed when it reaches 100. Update raises it for living
 * players near him and for a melee weapon in his hand, or lets it sink when neither adds anything;
 * OnDoubtEvent adds a fixed gain for a shot or a blow. Both work through Add, which moves the
 * gauge, sends the owner's client a notice at intervals with the reasons gathered since the last
 * one, and calls the owner back at the top. All gauges share one set of settings, which is loaded
 * again whenever a gauge is made.
 */
#include "modes/team/spy/doubt_gauge.h"

#include "character/achievements.h"
#include "character/character_mgr.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "modes/team/spy/player.h"
#include "protocol/spy.h"
#include "rules/player_records.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

namespace Spy {

namespace {

constexpr float kFull = 100;
constexpr int kMostCounted = 3;  // of each side

/// What has raised the gauge since the last notice.
enum Reason : std::uint64_t { kCompany = 1, kMeleeInHand = 2, kEvent = 4 };

/// Points, and points per second where it says "rate".
struct SpyDoubtSettings {
    float m_fDetectDistance = 1000;
    float m_afEventGain[4] = {15, 45, 30, 45};  ///< by DoubtEvent
    float m_fAllyRate = 10;                     ///< for each player
    float m_fEnemyRate = 5;
    float m_fMeleeRate = 5;
    float m_fDecreaseRate = 5;
    float m_fSendInterval = 0.1f;  ///< seconds

    void Load();
};

/// What a script doesn't say stays as it was.
void SpyDoubtSettings::Load() {
    CallScriptFunction("InitSpyDoubtGauge");
    ReadScriptValues({{"DETECT_DISTANCE", &m_fDetectDistance},
                      {"ADD_GAUGE_GUN_SHOT", &m_afEventGain[0]},
                      {"ADD_GAUGE_GUN_KNIFE", &m_afEventGain[1]},
                      {"ADD_GAUGE_KNIFE_NORMAL", &m_afEventGain[2]},
                      {"ADD_GAUGE_KNIFE_BIGSHOT", &m_afEventGain[3]},
                      {"INCREASE_FROM_NEAR_ALLY", &m_fAllyRate},
                      {"INCREASE_FROM_NEAR_ENEMY", &m_fEnemyRate},
                      {"INCREASE_PER_SECOND", &m_fMeleeRate},
                      {"DECREASE_PER_SECOND", &m_fDecreaseRate}});

    constexpr float kUsualInterval = 0.2f;
    std::int32_t notices = 0;
    GetScriptInt("PACKET_SEND_COUNT_PER_SECOND", notices);
    // Ten notices per second make an interval of 0.1 s. Zero takes the usual interval, since
    // dividing by it would give an infinite one that the send timer never passes.
    m_fSendInterval = notices == 0 ? kUsualInterval : 1.0f / static_cast<float>(notices);
}

SpyDoubtSettings g_Settings;

}  // namespace

SpyDoubtCtrlr::SpyDoubtCtrlr(SpyPlayerCtrlr& owner) : m_Owner(owner) {
    g_Settings.Load();
    const float decrease = ApplyStatBonusByType(*owner.m_pAchieve, kAchieveLessDoubt, 0);
    PrintLog(PrintLevel::Information, "[SPY DOUBT GAUGE] set decrease value = %f, character index = %d", decrease,
             owner.tCharacterIndex);
    // A bonus of 30 leaves 0.7 of each gain. The clamp keeps a bonus above 100 from turning gains
    // into losses. The speed at which the gauge sinks isn't scaled.
    m_fGainFactor = std::clamp(1 - decrease * 0.01f, 0.0f, 1.0f);
}

void SpyDoubtCtrlr::OnDoubtEvent(DoubtEvent event) {
    // Set before Add, which may send the reasons and clear them.
    m_nReasons |= kEvent;
    Add(m_fGainFactor * g_Settings.m_afEventGain[static_cast<int>(event)]);
}

void SpyDoubtCtrlr::Update(float seconds) {
    // Runs on while the gauge is inactive, so the first change after activation needn't wait for a
    // new interval.
    m_fSendTimer += seconds;
    if (!m_bActive) return;
    float increase = MeasureCompany(seconds);
    if (HoldsMelee()) {
        increase += m_fGainFactor * g_Settings.m_fMeleeRate * seconds;
        m_nReasons |= kMeleeInHand;
    }
    // With the default rates and a factor of 1, two allies, one enemy and a knife in hand give 20
    // + 5 + 5 = 30 points per second, or 3 in a step of 0.1 s.
    Add(increase == 0 ? -g_Settings.m_fDecreaseRate * seconds : increase);
}

float SpyDoubtCtrlr::MeasureCompany(float seconds) {
    const LTVector position = m_Owner.GetPosition();
    const std::uint8_t team = GetTeamRecordOfCharacter(&m_Owner);
    // Squared once here, because the loop compares squared distances.
    const float reach = g_Settings.m_fDetectDistance * g_Settings.m_fDetectDistance;
    int allies = 0, enemies = 0;
    for (CCharacter* const other : g_pCharacterMgr->GetSlots()) {
        if (!other || other == &m_Owner || !other->m_bAlive) continue;
        if (VectorDistanceSqr(other->GetPosition(), position) > reach) continue;
        ++(GetTeamRecordOfCharacter(other) == team ? allies : enemies);
    }
    if (allies + enemies > 0) m_nReasons |= kCompany;
    const auto rise = [&](float rate, int players) {
        // The cap makes five allies count as three: 3 * 10 = 30 points per second by default.
        return m_fGainFactor * (rate * seconds * static_cast<float>(std::min(players, kMostCounted)));
    };
    return rise(g_Settings.m_fAllyRate, allies) + rise(g_Settings.m_fEnemyRate, enemies);
}

bool SpyDoubtCtrlr::HoldsMelee() const {
    const WeaponBute* const record = m_Owner.m_pWeapon ? m_Owner.m_pWeapon->m_pRecord : nullptr;
    return record && record->TargetSlot == kTargetSlotMelee;
}

void SpyDoubtCtrlr::Add(float amount) {
    if (!m_bActive || amount == 0 || (m_fGauge == 0 && amount < 0)) return;
    m_fGauge = std::max(m_fGauge + amount, 0.0f);
    if (m_fSendTimer > g_Settings.m_fSendInterval) {
        GAMEPROTO_SC_SPYGAUGEINFO notice{.m_fGauge = m_fGauge, .m_nReasons = std::exchange(m_nReasons, 0)};
        if (m_Owner.m_hClient) SendToClient(Pack(MSG_SC_SPYGAUGEINFO, notice), m_Owner.m_hClient);
        m_fSendTimer = 0;
    }
    if (m_fGauge < kFull) return;
    m_fGauge = kFull;
    m_Owner.OnDoubtGaugeFull();  // the last step: the gauge may go with it
}

}  // namespace Spy
