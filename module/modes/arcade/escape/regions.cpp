/*
 * Watches boxes of the level and runs callbacks when living players or the VIP enter them or
 * players leave them. AddRegion gathers the boxes under a word, EnableRegion arms them, and Update
 * measures the bodies once and tests them against the armed regions. A reset disarms a region but
 * keeps its boxes and trigger, so the next round only has to enable it again.
 */
#include "modes/arcade/escape/regions.h"

#include "modes/arcade/escape/vip.h"
#include "modes/arcade/escape/vip_manager.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "world/map_region.h"

#include <algorithm>
#include <utility>

bool CRegionController::AddRegion(std::string_view name, RegionTrigger trigger) {
    if (m_Regions.contains(name)) return true;
    RegionEntry entry{.m_Trigger = std::move(trigger)};
    if (g_pMapRegionMgr)
        for (const MapRegionRecord& region : g_pMapRegionMgr->GetRegions())
            if (region.m_sName.starts_with(name))
                entry.m_Places.push_back({{region.m_vMinimum, region.m_vMaximum}, region.m_vPosition});
    if (entry.m_Places.empty()) return false;
    m_Regions.emplace(name, std::move(entry));
    return true;
}

void CRegionController::EnableRegion(std::string_view name) {
    const auto region = m_Regions.find(name);
    if (region != m_Regions.end()) region->second.m_bActive = true;
}

void CRegionController::ResetRegions() {
    for (auto& [name, region] : m_Regions) {
        region.m_bFired = region.m_bActive = false;
        region.m_Inside.reset();
    }
}

Box CRegionController::MeasureBody(HOBJECT object) {
    LTVector place, dims;
    g_pServer->GetPosition(object, place);
    g_pPhysics->GetDims(object, dims);
    return BoxAround(place, dims);
}

void CRegionController::Update() {
    // Spares the measuring of bodies when no armed region of that kind would look at them.
    const auto isWaiting = [this](bool forVip) {
        return std::ranges::any_of(m_Regions, [forVip](const auto& region) {
            return region.second.m_Trigger.m_bForVip == forVip && region.second.IsWaiting();
        });
    };
    m_Players.clear();
    if (isWaiting(false))
        ForEachPlayer(IsLiving, [this](const CCharacter& player) {
            m_Players.push_back(
                {MeasureBody(player.m_hObject), player.tCharacterIndex, GetTeamRecordOfCharacter(&player)});
        });
    const AIVipServerObject* const vip = isWaiting(true) ? FindVip() : nullptr;
    for (auto& [name, region] : m_Regions) {
        if (!region.IsWaiting()) continue;
        if (!region.m_Trigger.m_bForVip)
            for (const Body& player : m_Players) region.Test(player);
        else if (vip)
            region.Test({MeasureBody(vip->m_hObject)});
    }
}

bool CRegionController::RegionEntry::IsWaiting() const {
    // After its single entry a region stays under watch if it has an OnLeave, since Test must
    // still notice who goes out.
    return m_bActive && (!m_bFired || m_Trigger.m_bRepeats || m_Trigger.m_OnLeave);
}

void CRegionController::RegionEntry::Test(const Body& body) {
    // The VIP's body carries kNoTeam, so a trigger for him must leave its team unset or it never
    // matches.
    if (m_Trigger.m_nTeam != kNoTeam && body.m_nTeam != m_Trigger.m_nTeam) return;
    const auto place = std::ranges::find_if(m_Places, [&](const Box& box) { return BoxesOverlap(box, body); });
    const bool isInside = place != m_Places.end(), isPlayer = body.m_nPlayer < kMaxPlayers;
    // The VIP has no slot in the bitset, so his leaving isn't noticed.
    const bool wasInside = isPlayer && m_Inside.test(body.m_nPlayer);
    if (isPlayer) m_Inside.set(body.m_nPlayer, isInside);
    if (!isInside) {
        if (wasInside && m_Trigger.m_OnLeave) m_Trigger.m_OnLeave(body.m_nPlayer);
    } else if (!std::exchange(m_bFired, true) || m_Trigger.m_bRepeats) {
        if (m_Trigger.m_OnEnter) m_Trigger.m_OnEnter(body.m_nPlayer, place->m_vPosition);
    }
}
