// What the level's sites and the players' accessories ask of the round manager.
#include "ai/level/burrow_site.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "character/lookups.h"
#include "data/item_abilities.h"
#include "modes/wave/cards/tech_card.h"
#include "player/player_obj.h"
#include "protocol/hit_notices.h"
#include "rules/round_mgr.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/ammo_supply_site.h"
#include "world/damage_site.h"

namespace {

// Null both when the handle leads to no character and when that character is of another class, so
// one test by the caller covers both cases.
CPlayerObj* FindPlayer(HOBJECT object) { return dynamic_cast<CPlayerObj*>(FindCharacterById(object)); }

/// Placed weapons and tech cards hit by themselves.
bool IsAutomaticWeapon(HOBJECT attacker, std::uint16_t weaponId) {
    // In kGameTypeAI2 the weapon alone decides, whoever the attacker is. In the wave modes the
    // attacker must have a tech card, and the hit must come from that card's own weapon: a hit
    // with another weapon counts as an ordinary one.
    const int gameType = GetGameType();
    if (gameType == kGameTypeAI2) return IsSpecialItem(weaponId);
    if (!IsWaveGameType(gameType)) return false;
    const TechCard* const card = FindTechCard(attacker);
    return card && card->m_wCardWeapon == weaponId;
}

// Lists the modes without the notice, so a new mode has it unless it is added here.
bool HasAttackerNotices(int gameType) {
    return !IsAIGameType(gameType) && !IsWaveGameType(gameType) && !IsTransformationGameType(gameType) &&
           !IsGhostGameType(gameType) && !IsOneOf(gameType, kGameTypeVazu6, kGameTypeGhostMatch);
}

}  // namespace

// --- Hits

void CRoundMgr::FilterTeamDamage(HOBJECT victim, HOBJECT attacker, int, const DamageStruct& damage) {
    // The damage itself stays as it is: it comes in as const and nothing is returned. These tests
    // only settle whether the victim is told about his attacker.
    if (IsAutomaticWeapon(attacker, damage.m_tWeaponType)) return;
    if (damage.m_bNoHitEffects || victim == attacker) return;
    CPlayerObj* const victimPlayer = FindPlayer(victim);
    if (!victimPlayer) return;
    // Teams are compared only when the attacker is a CPlayerObj too. Another attacker goes on to
    // the sender, which drops him if he is no character.
    if (const CPlayerObj* const attackerPlayer = FindPlayer(attacker))
        if (m_TeamTable.GetTeamOfPlayer(victimPlayer->tCharacterIndex) ==
            m_TeamTable.GetTeamOfPlayer(attackerPlayer->tCharacterIndex))
            return;
    if (victimPlayer->GetItemEffectValue(kAbilityAttackerNotice, kAnyWeaponClass) > 0)
        SendVVIPAccessoryBuff(victim, attacker, damage);
}

void CRoundMgr::SendVVIPAccessoryBuff(HOBJECT victim, HOBJECT attacker, const DamageStruct&) {
    if (!HasAttackerNotices(GetGameType())) return;
    const CPlayerObj* const player = FindPlayer(victim);
    const CCharacter* const enemy = FindCharacterById(attacker);
    // The victim has to be a playing person with a client, while the attacker may be a character
    // of whatever class. The client is tested because an empty handle names no single receiver.
    if (!player || !enemy || !player->m_hClient || !player->IsPlayingPerson()) return;
    SendToClient(
        Pack(MSG_SC_VVIP_ACCESSARY_BUFF, GAMEPROTO_SC_VVIP_ACCESSARY_BUFF{.m_nAttacker = enemy->tCharacterIndex}),
        player->m_hClient);
}

// --- Sites

bool IsObjectInAmmoSupplySite(HOBJECT object) {
    if (!g_pRoundMgr) return false;
    // Sites are kept as handles and looked up at each use, so one whose object isn't found is
    // passed over. The first site around the object settles the answer.
    for (const HOBJECT handle : g_pRoundMgr->m_AmmoSupplySites)
        if (const auto* const site = FindObject<AmmoSupplySite>(handle); site && site->IsInside(object)) return true;
    return false;
}

void CRoundMgr::SetAllAmmoSupplySitesActive(bool active) {
    for (const HOBJECT handle : m_AmmoSupplySites)
        if (auto* const site = FindObject<AmmoSupplySite>(handle)) site->SetActive(active);
}

void CRoundMgr::SetAmmoSupplySiteActive(int index, bool active) {
    // The index is the site's own number, not its place in the list. The loop goes on after a
    // match, so sites that share a number are switched together.
    for (const HOBJECT handle : m_AmmoSupplySites)
        if (auto* const site = FindObject<AmmoSupplySite>(handle); site && site->GetIndex() == index)
            site->SetActive(active);
}

// The first site found with this number decides: if the object is outside it, the miss is logged
// and null returned, without a look at later sites. An unknown number gives null with no log line.
AIBurrowSite* BurrowSite::IsObjectSite(HOBJECT object, int burrowIndex) {
    if (!g_pRoundMgr) return nullptr;
    for (const HOBJECT handle : g_pRoundMgr->m_BurrowSites) {
        auto* const site = FindObject<AIBurrowSite>(handle);
        if (!site || site->GetIndex() != burrowIndex) continue;
        if (site->IsObjectInside(object)) return site;
        const CCharacter* const character = FindCharacterById(object);
        PrintLog(PrintLevel::Information,
                 "[Racing] Fail BurrowSite::IsObjectSite() - BurrowIndex : %d, PlayerIndex : %s", burrowIndex,
                 character ? std::to_string(character->tCharacterIndex) : "NonePlayer");
        return nullptr;
    }
    return nullptr;
}

// A handle that isn't in m_DamageSites gives null before the lookup, whatever object it belongs
// to.
DamageSite* CRoundMgr::FindDamageSite(HOBJECT object) {
    for (const HOBJECT handle : m_DamageSites)
        if (handle == object) return FindObject<DamageSite>(handle);
    return nullptr;
}
