/*
 * Sends creeps to the level's volumes in batches of at most two, and makes the next batch once the
 * last creep of the current one has been removed. StartCreeps makes the first batch and Update
 * drives the creeps and triggers later ones; both go through MakeCreeps, which takes its order of
 * volumes and its kinds from ShuffleCandidates. Towers that fall in between leave records and tier
 * flags, which steer where the next creeps come and how soon.
 */
#include "modes/wave/creeps/creep_mgr.h"

#include "modes/wave/creeps/creep_kinds.h"
#include "modes/wave/creeps/creep_volume.h"
#include "modes/wave/structures/tower.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/random.h"

#include <algorithm>

namespace {

// MakeCreeps indexes m_Kinds with a count below this, so no list in GetKindsOfRound may be
// shorter; the one for late rounds has just two entries.
constexpr int kCreepsAtOnce = 2;

/// Early in a round creeps give something at once, late in it they help for a while.
std::vector<int> GetKindsOfRound() {
    // Both limits are exclusive: at 480 whole seconds only armor, laptop and medical come, at 481
    // all five kinds are possible, and from 781 only mortar and buff.
    const int seconds = TruncateToInt32(g_pRoundMgr->m_fRoundPlayTime);
    if (seconds > 780) return {kCreepMortar, kCreepBuff};
    if (seconds > 480) return {kCreepMortar, kCreepBuff, kCreepArmor, kCreepLaptop, kCreepMedical};
    return {kCreepArmor, kCreepLaptop, kCreepMedical};
}

}  // namespace

WaveCreepMgr& WaveCreepMgr::GetInstance() {
    static WaveCreepMgr manager;
    return manager;
}

WaveCreepMgr::WaveCreepMgr() = default;
WaveCreepMgr::~WaveCreepMgr() = default;

// --- The course of a match

void WaveCreepMgr::Reset() {
    ReleaseCreeps();
    m_Volumes.clear();
}

// Leaves m_Volumes and the tier flags alone; Reset also clears the volumes, StartCreeps the flags.
void WaveCreepMgr::ReleaseCreeps() {
    m_bFirstBatch = true;
    m_Creeps.clear();
    m_TowerRecords.clear();
}

/// At every start of a round: those of the last one go, and the match begins anew.
void WaveCreepMgr::StartCreeps() {
    m_Creeps.clear();
    m_bFirstBatch = true;
    m_bTierLost = {};
    MakeCreeps();
}

void WaveCreepMgr::Update(float seconds) {
    for (std::size_t i = 0; i < m_Creeps.size();) {
        // The copy keeps the creep alive through its own Update, which can empty m_Creeps. The
        // check after it compares identity, since another creep may then sit at the same index.
        const std::shared_ptr<WaveCreep> creep = m_Creeps[i];
        creep->Update(seconds);
        if (i >= m_Creeps.size() || m_Creeps[i] != creep) return;  // a death has ended the match
        if (!creep->IsRemovedInMgr()) {
            ++i;
            continue;
        }
        m_Creeps.erase(m_Creeps.begin() + static_cast<std::ptrdiff_t>(i));
        PrintLog(PrintLevel::Information, "[WAVE_ONEWAY] Update RemoveInMgr Total:%d", m_Creeps.size());
        if (m_Creeps.empty()) return MakeCreeps();
    }
}

/// What a volume asks for also counts for those that come after it.
void WaveCreepMgr::MakeCreeps() {
    const std::vector<HOBJECT> candidates = ShuffleCandidates();
    bool repeats = false;
    // Tier 2 is asked first, so it outranks tier 1: the first delay of a later batch is 30 after a
    // tier 2 loss, 60 after only a tier 1 loss, and otherwise 120.
    CreepDelays delays{.m_fFirst = 120, .m_fLater = 120};
    if (m_bFirstBatch)
        delays.m_fFirst = 180;
    else if (IsTierLost(2))
        delays.m_fFirst = 30;
    else if (IsTierLost(1))
        delays.m_fFirst = 60;
    m_bFirstBatch = false;

    int made = 0;
    for (const HOBJECT candidate : candidates) {
        auto* const volume = FindObject<CCReepVolume>(candidate);
        if (!volume || !volume->m_bTowerDestroyed) continue;
        if (made == kCreepsAtOnce) break;
        int kind = kCreepBuff;
        if (volume->m_nWeaponType == kCreepRandom) {
            // The index counts the creeps made so far, not the random ones: after a fixed mortar,
            // a random volume takes m_Kinds[1]. The entries differ, so two random volumes don't
            // get the same kind in one batch.
            kind = m_Kinds[made];
        } else if (volume->m_nWeaponType == kCreepMortar) {
            kind = kCreepMortar;
            repeats = true;
            delays = {.m_fFirst = 240, .m_fLater = 180};
        } else if (volume->m_nWeaponType == kCreepBuff) {
            repeats = true;
            delays = {.m_fFirst = 360, .m_fLater = 180};
        }
        ++made;
        PrintLog(PrintLevel::Information, "[WAVE_ONEWAY] MakeCreep Kind : %d, Count : %d", kind, made);
        m_Creeps.push_back(MakeWaveCreep(kind, *volume, repeats, delays));
        m_Creeps.back()->StartProcess();
    }
}

/// Those of fallen towers come first, in place of others.
std::vector<HOBJECT> WaveCreepMgr::ShuffleCandidates() {
    std::vector<HOBJECT> candidates;
    for (const HOBJECT volume : m_Volumes)
        if (std::ranges::find(m_TowerRecords, volume, &TowerRecord::m_hVolume) == m_TowerRecords.end())
            candidates.push_back(volume);
    Shuffle(candidates);
    // With one other volume and two records the list must grow to two, or the copy would write
    // past its end. With five others and two records it stays at five, and the first two shuffled
    // ones give way.
    candidates.resize(std::max(candidates.size(), m_TowerRecords.size()));
    std::ranges::transform(m_TowerRecords, candidates.begin(), &TowerRecord::m_hVolume);
    // A fallen tower draws creeps to its volume for one batch only.
    m_TowerRecords.clear();
    if (candidates.size() < kCreepsAtOnce)
        PrintLog(PrintLevel::Information, "[WAVE_ONEWAY] Creep ShuffleSize %d", candidates.size());

    m_Kinds = GetKindsOfRound();
    Shuffle(m_Kinds);
    return candidates;
}

// --- The level

void WaveCreepMgr::RegisterVolume(CCReepVolume* volume) { m_Volumes.push_back(volume->m_hObject); }

void WaveCreepMgr::OnVolumeEnter(CCReepVolume* volume, CCharacter* character) {
    if (!volume || !character) return;
    for (const auto& creep : m_Creeps)
        if (creep->GetVolume() == volume) creep->OnMemberEnter(*character);
}

void WaveCreepMgr::OnVolumeLeave(CCReepVolume* volume, CCharacter* character) {
    if (!volume || !character) return;
    for (const auto& creep : m_Creeps)
        if (creep->GetVolume() == volume) creep->OnMemberLeave(*character);
}

// The tier counts even if the tower has no volume. Each team keeps one record, replaced only by a
// higher tier: losing tier 1, then 2, then 1 again leaves the place of tier 2.
void WaveCreepMgr::OnTowerDestroyed(const WaveTurret& tower) {
    SetTowerLost(tower.m_nTier);
    const CCReepVolume* const volume = tower.GetCreepVolume();
    if (!volume) return;
    const auto record = std::ranges::find(m_TowerRecords, tower.m_nTeam, &TowerRecord::m_nTeam);
    if (record == m_TowerRecords.end())
        m_TowerRecords.push_back({tower.m_nTeam, tower.m_nTier, volume->m_hObject});
    else if (tower.m_nTier > record->m_nTier)
        *record = {tower.m_nTeam, tower.m_nTier, volume->m_hObject};
}

void WaveCreepMgr::SetTowerLost(int tier) {
    if (tier == 1 || tier == 2) m_bTierLost[tier - 1] = true;
}

bool WaveCreepMgr::IsTierLost(int tier) const { return (tier == 1 || tier == 2) && m_bTierLost[tier - 1]; }

// --- Clients

void WaveCreepMgr::OnClientLogIn(HCLIENT client) {
    for (const auto& creep : m_Creeps) creep->OnClientLogIn(client);
}

// Where the character stood isn't known here, so all creeps hear of it.
void WaveCreepMgr::OnClientLogOut(CCharacter* character) {
    if (!character) return;
    for (const auto& creep : m_Creeps) creep->OnMemberLeave(*character);
}

// --- Ends of what a creep gives

WaveCreep* WaveCreepMgr::FindScoring(int kind) const {
    for (const auto& creep : m_Creeps)
        if (creep->GetKind() == kind && creep->IsScoring()) return creep.get();
    return nullptr;
}

/// Not only of the creep that has lent the mortar.
void WaveCreepMgr::OnMortarEndScore() {
    PrintLog(PrintLevel::Information, "[WAVE_ONEWAY] OnMortarEndScore");
    if (WaveCreep* const creep = FindScoring(kCreepMortar)) creep->OnEndScore();
}

/// Not only of the creep that has given the buff.
void WaveCreepMgr::OnBuffEndScore(const WaveCreep* creep) {
    PrintLog(PrintLevel::Information, "[WAVE_ONEWAY] OnBuffEndScore");
    WaveCreep* const scoring = FindScoring(kCreepBuff);
    if (!scoring) return;
    if (scoring == creep) PrintLog(PrintLevel::Information, "[WAVE_ONEWAY] Same Creep");
    scoring->OnEndScore();
}

void WaveCreepMgr::ShortenResetWaits() {
    for (const auto& creep : m_Creeps) creep->ShortenResetWait();
}
