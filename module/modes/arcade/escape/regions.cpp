#include "modes/arcade/escape/regions.h"

#include "character/character.h"
#include "modes/arcade/escape/vip.h"
#include "modes/arcade/escape/vip_manager.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "world/map_region.h"

#include <utility>

void CRegionController::AddRegion(std::string_view name, RegionTrigger trigger) {
    m_Regions.try_emplace(std::string(name), RegionEntry{.m_Trigger = std::move(trigger)});
}

void CRegionController::SetActive(std::string_view name, bool active) {
    const auto region = m_Regions.find(name);
    if (region != m_Regions.end()) region->second.m_bActive = active;
}

void CRegionController::ResetRegions() {
    for (auto& [name, region] : m_Regions) {
        region.m_bFired = region.m_bActive = false;
        region.m_Inside.reset();
    }
}

void CRegionController::Update() {
    for (auto& [name, region] : m_Regions) {
        if (!region.m_bActive) continue;
        if (region.m_Trigger.m_bForVip)
            CheckVip(name, region);
        else
            CheckPlayers(name, region);
    }
}

void CRegionController::Enter(RegionEntry& region, std::uint8_t player, const LTVector& place) {
    if (region.m_bFired && !region.m_Trigger.m_bRepeats) return;
    region.m_bFired = true;
    if (region.m_Trigger.m_OnEnter) region.m_Trigger.m_OnEnter(player, place);
}

void CRegionController::CheckPlayers(const std::string& name, RegionEntry& region) {
    ForEachPlayer(IsLiving, [&](const CCharacter& character) {
        const std::uint8_t player = character.tCharacterIndex, team = region.m_Trigger.m_nTeam;
        if (team != kNoTeam && GetTeamRecordOfCharacter(&character) != team) return;
        if (const LTVector* const place = FindRegionOf(name, character)) {
            region.m_Inside.set(player);
            Enter(region, player, *place);
        } else if (region.m_Inside.test(player)) {
            region.m_Inside.reset(player);
            if (region.m_Trigger.m_OnLeave) region.m_Trigger.m_OnLeave(player);
        }
    });
}

void CRegionController::CheckVip(const std::string& name, RegionEntry& region) {
    const AIVipServerObject* const vip = FindVip();
    if (const LTVector* const place = vip ? FindRegionOf(name, *vip) : nullptr) Enter(region, kNoPlayer, *place);
}

const LTVector* CRegionController::FindRegionOf(std::string_view name, const CCharacter& character) {
    LTVector place, dims;
    if (name.empty() || !g_pMapRegionMgr || !g_pServer->GetPosition(character.m_hObject, place)) return nullptr;
    g_pPhysics->GetDims(character.m_hObject, dims);
    const LTVector from = place - dims, to = place + dims;
    for (const MapRegionRecord& region : g_pMapRegionMgr->GetRegions()) {
        const LTVector &minimum = region.m_vMinimum, &maximum = region.m_vMaximum;
        if (region.m_sName.starts_with(name) && minimum.x <= to.x && maximum.x >= from.x && minimum.y <= to.y &&
            maximum.y >= from.y && minimum.z <= to.z && maximum.z >= from.z)
            return &region.m_vPosition;
    }
    return nullptr;
}
