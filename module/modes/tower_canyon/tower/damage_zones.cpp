/*
 * Drives up to four damage sites through a cycle of warning, damage and pause. Init finds the
 * sites and reads the scripts' data, and has to come before ArmLevel, which gives the sites of a
 * level their times and first delay. Update then runs each site's timer, and Begin enters the next
 * phase, starts its time and tells the clients. The site object itself hears only when its damage
 * goes on or off.
 */
#include "modes/tower_canyon/tower/damage_zones.h"

#include "modes/tower_canyon/rule.h"
#include "protocol/message_class.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/damage_site.h"

#include <cmath>

namespace {

enum SiteEffect : std::uint32_t { kWarningEffect = 3, kDamageEffect = 4 };

void SendSiteEffect(std::size_t index, HOBJECT site, SiteEffect effect, bool on, HCLIENT client = {}) {
    LTVector position;
    LTRotation rotation;
    g_pServer->GetPosition(site, position);
    g_pServer->GetRotation(site, rotation);
    MessageWriter notice = Pack(MSG_SC_EVENT_START_EFFECT);
    notice.WriteBits(on, 1);
    notice.WriteBits(1, 1);
    notice.WriteBits(effect, 8);
    notice.WriteBits(static_cast<std::uint32_t>(index), 16);
    notice.WritePosition(position);
    notice.WriteRotation(rotation);
    SendToClient(notice, client);
}

void SwitchSite(HOBJECT site, bool on) {
    g_pServer->SendToObject(Pack(on ? kObjectMessageDamageSiteOn : kObjectMessageDamageSiteOff), {}, site);
}

}  // namespace

void AI3RiveRarivDamageZoneSystem::Init() {
    m_Sites = {};
    for (std::size_t i = 0; i < m_Sites.size(); ++i) {
        // Names count from 0 and the scripts' numbers from 1: number 1 is DamageSite_3F_00, number
        // 4 is DamageSite_3F_03.
        const std::string name = "DamageSite_3F_0" + std::to_string(i);
        const HOBJECT site = FindFirstObject(name);
        if (!site) {
            if (CAI3Base_GameRule* const rule = GetAI3Rule()) rule->ReportMissing(name);
            // The first missing name ends the search, so the places after it keep their empty
            // handles.
            break;
        }
        if (FindObject<DamageSite>(site)) m_Sites[i].m_hSite = site;
    }
    // Entries of an earlier Init must not stay beside those that the script function fills in.
    m_Data.clear();
    CallScriptFunction("RiveRariv_SetDemageZoneData", m_Data);
}

void AI3RiveRarivDamageZoneSystem::SwitchOff() {
    for (std::size_t i = 0; i < m_Sites.size(); ++i) {
        const HOBJECT site = m_Sites[i].m_hSite;
        SendSiteEffect(i, site, kWarningEffect, false);
        if (m_Sites[i].m_ePhase == kHurting) SendSiteEffect(i, site, kDamageEffect, false);
        SwitchSite(site, false);
        // Keeps nothing but the handle. The phase falls back to kOff, which makes Update pass over
        // the site until a level arms it.
        m_Sites[i] = {.m_hSite = site};
    }
}

void AI3RiveRarivDamageZoneSystem::ArmLevel(int level) {
    SwitchOff();
    for (const AI3RiveRarivDZData& entry : m_Data) {
        if (entry.m_nRound != level) continue;
        for (const int number : entry.m_Sites) {
            // Numbers outside 1 to 4 are passed over, as the index below would leave the array.
            if (number < 1 || number > static_cast<int>(m_Sites.size())) continue;
            Site& site = m_Sites[static_cast<std::size_t>(number - 1)];
            // If two entries of the level name the same site, the later one replaces the times of
            // the earlier.
            site = {.m_hSite = site.m_hSite,
                    .m_ePhase = kArmed,
                    .m_fWarningTime = entry.m_fFirstTime,
                    .m_fDamageTime = entry.m_fSecondTime,
                    .m_fPauseTime = entry.m_fLoopTime};
            // The first delay counts in whole seconds: 2.7 becomes 2.
            site.m_Timer.Start(ToMilliseconds(std::trunc(entry.m_fStartCoolTime)));
        }
    }
}

void AI3RiveRarivDamageZoneSystem::Begin(std::size_t index, Phase phase) {
    Site& site = m_Sites[index];
    site.m_ePhase = phase;
    switch (phase) {
        case kWarning:
            site.m_Timer.Start(ToMilliseconds(site.m_fWarningTime));
            SendSiteEffect(index, site.m_hSite, kWarningEffect, true);
            break;
        // Both phases make the same calls with opposite values, so the pause takes back what the
        // damage phase has turned on.
        case kHurting:
        case kPause:
            site.m_Timer.Start(ToMilliseconds(phase == kHurting ? site.m_fDamageTime : site.m_fPauseTime));
            SendSiteEffect(index, site.m_hSite, kDamageEffect, phase == kHurting);
            SwitchSite(site.m_hSite, phase == kHurting);
            break;
        default: break;
    }
}

void AI3RiveRarivDamageZoneSystem::Update() {
    const std::uint32_t now = g_pServer->Milliseconds();
    for (std::size_t i = 0; i < m_Sites.size(); ++i) {
        Site& site = m_Sites[i];
        if (site.m_ePhase == kOff) continue;
        // A finished timer moves its site on in the update after the one that finished it. From
        // kPause the way leads back to kWarning and not to kArmed, so the first delay is waited
        // for only once.
        if (!site.m_Timer.m_bDone)
            site.m_Timer.Update(now);
        else
            Begin(i, site.m_ePhase == kPause ? kWarning : static_cast<Phase>(site.m_ePhase + 1));
    }
}

// Armed and pausing sites are left out: they have no effect to show yet, and Begin tells the
// clients when the next one starts.
void AI3RiveRarivDamageZoneSystem::SyncClient(HCLIENT client) const {
    for (std::size_t i = 0; i < m_Sites.size(); ++i)
        if (const Site& site = m_Sites[i]; IsOneOf(site.m_ePhase, kWarning, kHurting))
            SendSiteEffect(i, site.m_hSite, site.m_ePhase == kWarning ? kWarningEffect : kDamageEffect, true, client);
}
