// What a character is as a mutant, hero or human boss, and how the clients hear of it.

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "character/nano_steps.h"
#include "cheat/checks.h"
#include "data/host_tables.h"
#include "data/map_bute.h"
#include "data/nano_character_bute.h"
#include "data/table_searches.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/nano.h"
#include "protocol/notices.h"
#include "protocol/player_health.h"
#include "protocol/roles.h"
#include "protocol/skills.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/map_kinds.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>

namespace {

// What GetRegain falls back on outside the modes with values of their own, and when the mutant's
// row is not found.
constexpr int kUsualRegain = 200;

// NanoTransform gives these kinds a weapon from the weapon table. Kind 15 also counts as grown up
// in IsGrownUp, so whoever reaches it gets the weapon but cannot transform again.
constexpr bool HasOwnWeapon(int nanoId) { return IsOneOf(nanoId, 13, 14, 15); }

/// Chooses a column by the kind of blow; null for blows that have no damage of their own.
const char* ChooseByBlow(const DamageStruct& hit, const char* plain, const char* bigShot) {
    // Callers have to expect the null: GetNanoAttackDamage then keeps the amount of the hit
    // itself, and GetHumanBossDamage leaves the caller's number alone.
    if (IsOneOf(hit.m_nAttackKind, kFirstBlow, kSecondBlow)) return plain;
    return hit.m_nAttackKind == kBigShot ? bigShot : nullptr;
}

// In the plain mutant mode the ceiling is not raised by the bonus but set to the new current
// health: 3000 of 5000 with a NanoAddHP of 1000 becomes 4000 of 4000, if the sum stays under its
// cap. Without `addHealth` nothing changes there. In other modes `addHealth` has no effect, and
// the room's table is searched by the form's NanoType, not by the id of the form.
void SetTransformedHealth(CCharacter& character, const NanoCharacterBute& form, bool addHealth, bool grown) {
    if (GetGameType() != kGameTypeNano)
        ApplyNanoHealth(character, form.NanoType, grown);
    else if (addHealth)
        character.m_nHealthCeiling = character.m_nHealth = CappedSum(character.m_nHealth, form.NanoAddHP);
}

void GiveNanoWeapon(CCharacter& character, int nanoId) {
    // The sign is tested before the id is narrowed to 16 bits, since -1 would turn into 65535.
    // Without a weapon id the spare slot keeps what it holds.
    if (const int weaponId = GetNanoWeaponId(character, nanoId); weaponId >= 0)
        character.m_anSpareWeapon[2] = CreateWeapon(static_cast<std::uint16_t>(weaponId), character.tCharacterIndex);
}

// Nano3 takes the amount from the room's settings and needs no table. The Zeda4 modes read it from
// the row of the mutant's kind, and whatever is left regains the usual 200.
int GetRegain(const CCharacter& character) {
    if (GetGameType() == kGameTypeNano3) return GetRoomInfo()->tNano.nRegain;
    const HostRow row = IsZeda4GameType(GetGameType()) ? GetNanoRow(character) : HostRow{};
    return row ? row.Int("regain") : kUsualRegain;
}

void EndEveOfDeath(CCharacter& character) {
    // The limit itself still belongs to the eve of death: at 500 the state lasts, at 501 it ends.
    // Callers must store the new health before they come here.
    if (!character.m_bEveOfDeath || character.m_nHealth <= kEveOfDeathHealth) return;
    character.SendNanoGhostEndEveOfDeath();
    character.m_bEveOfDeath = false;
}

/// To the own client; computer players have none.
void SendToOwner(const CCharacter& character, MessageReader message) {
    g_pServer->SendToClient(message, GetClientOf(&character), Delivery::Guaranteed);
}

}  // namespace

// A missing table gives an empty row instead of an error, so callers test the row before they
// trust its values.
HostRow GetNanoRow(const CCharacter& character) {
    const HostTable* const table = g_pServer->GetHostTable(kNanoTable);
    return table ? table->FindRowById(character.m_nNanoCharacterId) : HostRow{};
}

int GetNanoWeaponId(const CCharacter& character, int nanoId) {
    const HostTable* const weapons = g_pServer->GetHostTable(kNanoWeaponTable);
    const HostRow row = weapons ? weapons->FindRowByKey(character.m_nSpecialWeaponLevel) : HostRow{};
    // The level of the special weapon picks the row and the kind of mutant picks the column: level
    // 2 and kind 13 read "weapon_13" in the row with key 2.
    return row ? row.Int(FormatString("weapon_%d", nanoId).c_str()) : -1;
}

bool IsSkillWeapon(const CCharacter& character, std::uint16_t weaponId) {
    // The id of the kind counts only while the character is a mutant; for others the answer is
    // false, whatever m_nNanoCharacterId holds.
    const NanoCharacterBute* const mutant =
        character.m_bNano ? GetNanoCharacterBute(character.m_nNanoCharacterId) : nullptr;
    return mutant && weaponId == mutant->NanoSkillWeaponIndex;
}

// Only the first row of the table is used. GetHumanBossKind reads from the result without a test,
// so an empty row has to go on giving 0 there.
HostRow GetHumanBossRow() {
    const HostTable* const table = g_pServer->GetHostTable(kHumanBossTable);
    return table ? table->GetRowAt(0) : HostRow{};
}

// The mode alone is enough, and so is the rule of the current map in another mode. An unknown map
// counts as one without that rule.
bool UsesSecondHumanBoss() {
    const MapBute* const map = GetMapBute(GetCurrentMapIndex());
    return GetGameType() == kGameTypeZeda4 || (map && map->MapRuleSubType == kMapKindHumanBoss);
}

int GetHumanBossKind() { return GetHumanBossRow().Int(UsesSecondHumanBoss() ? "kind_2" : "kind"); }

// Searches by kind and by the number of player characters at the moment of the call, so the same
// mutant can get other values once players join or leave. Modes other than Nano3 and the Zeda4
// ones are left alone. When no row fits, both health values stay as they were and only the log
// tells of it.
void ApplyNanoHealth(CCharacter& character, int nanoId, bool grown) {
    const int type = GetGameType();
    const bool isNano3 = type == kGameTypeNano3;
    if (!isNano3 && !IsZeda4GameType(type)) return;
    const HostTable* const table = isNano3 ? GetRoomInfo()->pNano3HPTable : GetRoomInfo()->pZeda4HPTable;
    const int players = g_pCharacterMgr->GetPlayerCharacterCount();
    if (const HostRow row = FindRowInRange(table, nanoId, players))
        ApplyRowModifier(row, grown, character.m_nHealth, character.m_nHealthCeiling);
    else
        PrintLog(PrintLevel::Information, "[%s NULL] NanoType:%d, NumPlayers:%d",
                 isNano3 ? "CNano3CharacterHPTable" : "CZeda4CharacterHPTable", nanoId, players);
}

// Changes the kind of a living character and reports whether it did. An unknown kind, the kind it
// already is, or a grown-up one (3, 6, 9, 12, 15, 27) is refused before anything is changed or
// sent.
bool CCharacter::NanoTransform(int nanoId, bool addHealth, int tableMode) {
    const NanoCharacterBute* const form = GetNanoCharacterBute(nanoId);
    if (!form || !m_bAlive || m_nNanoCharacterId == nanoId || IsGrownUp(m_nNanoCharacterId)) return false;
    // Comes before the notice, which carries the new ceiling.
    SetTransformedHealth(*this, *form, addHealth, tableMode != 0);
    m_nNanoCharacterId = nanoId;
    SendToClient(Pack(MSG_SC_NANO_TRANSFORM,
                      GAMEPROTO_SC_NANO_TRANSFORM{.m_nPlayer = tCharacterIndex,
                                                  .m_nNanoId = static_cast<std::uint8_t>(nanoId),
                                                  .m_nMaxHealth = static_cast<std::uint16_t>(m_nHealthCeiling)}),
                 {});
    if (GetGameType() == kGameTypeNano3) SendNanoMaxHp();
    if (HasOwnWeapon(nanoId)) GiveNanoWeapon(*this, nanoId);
    return true;
}

// The character is the one being hit; the row belongs to the attacker. Table values replace the
// dealt amount only in the Zeda4 modes, for a mutant attacker and a kind of blow that has a
// column. In every other case the amount of the hit comes back unchanged.
float CCharacter::GetNanoAttackDamage(const DamageStruct& hit, CCharacter* attacker) {
    const bool hasTable = IsZeda4GameType(GetGameType()) && attacker && attacker->m_bNano;
    const HostRow row = hasTable ? GetNanoRow(*attacker) : HostRow{};
    const char* const column = ChooseByBlow(hit, "normal_damage", "big_shot_damage");
    return row && column ? static_cast<float>(row.Int(column)) : hit.m_fDamageAmount;
}

// True means that the human boss's table has settled the blow. The attacker is tested for null
// before its fields are read, and `damage` stays untouched when any condition fails.
bool CCharacter::GetHumanBossHitDamage(int& damage, const DamageStruct& hit, CCharacter* attacker) {
    return IsZeda4GameType(GetGameType()) && attacker && attacker->m_bHumanBoss && m_bNano &&
           GetHumanBossDamage(damage, hit);
}

bool GetHumanBossDamage(int& damage, const DamageStruct& hit) {
    const HostRow row = GetHumanBossRow();
    if (!row) return false;
    // A blow without a column still returns true, with `damage` as the caller passed it. Only a
    // missing row gives false.
    if (const char* const column = ChooseByBlow(hit, "damage", "damage_part_3")) damage = row.Int(column);
    return true;
}

bool CCharacter::SendNanoAbilityAndSkill(int nanoId) { return TellNanoSkill(*this, nanoId, 0); }

bool TellNanoSkill(const CCharacter& character, int nanoId, std::uint8_t extraSkill) {
    const NanoCharacterBute* const form = GetNanoCharacterBute(nanoId);
    if (!form || !character.IsPlayingPerson()) return false;
    // This is only logged; the message goes out all the same.
    if (form->NanoSkill == kSilentSkill) PrintLogMsg(kLogSilentNanoSkill, nanoId, character.tCharacterIndex);
    SendToOwner(character,
                Pack(MSG_SC_NANO_ENABLE_ABILITY_SKILL,
                     GAMEPROTO_SC_NANO_ENABLE_ABILITY_SKILL{.m_nAbility = static_cast<std::uint8_t>(form->NanoAbility),
                                                            .m_nSkill = static_cast<std::uint8_t>(form->NanoSkill),
                                                            .m_nReserved = extraSkill}));
    return true;
}

// ---- Health

void CCharacter::SetHealthClamped(int health) {
    // Only the upper end is limited here; the ceiling itself does not move.
    m_nHealth = std::min(health, m_nHealthCeiling);
    // The new health is stored for everyone, while the end of the eve of death and the notices are
    // for playing persons.
    if (!IsPlayingPerson()) return;
    EndEveOfDeath(*this);
    SendThirdPlayerHpToAll();
}

void CCharacter::NanoRegainHp() {
    // The sum is cut to the ceiling: 2900 of 3000 with a regain of 200 ends at 3000, not 3100.
    m_nHealth = std::min(CappedSum(m_nHealth, GetRegain(*this)), m_nHealthCeiling);
    if (!IsPlayingPerson()) return;
    // Looks at the health just regained: 400 plus 200 gives 600, which is above 500 and ends the
    // state.
    EndEveOfDeath(*this);
    SendToOwner(*this, Pack(MSG_SC_NANO_REGAIN_HP,
                            GAMEPROTO_SC_NANO_REGAIN_HP{.m_nHealth = static_cast<std::int16_t>(m_nHealth)}));
    SendThirdPlayerHpToAll();
}

// The timer stops and its count returns to zero for computer players too; only the message depends
// on a person being there.
void CCharacter::EndNanoRegainHp() {
    m_tNanoTimer.m_bRunning = false;
    m_tNanoTimer.m_nCount = 0;
    if (IsPlayingPerson()) SendToOwner(*this, Pack(MSG_SC_NANO_REGAIN_HP_END));
}

// ---- Who is what

void CCharacter::SendNanoGhostIndex(HCLIENT client, int gameType) {
    // In a Vazu6 room the notice goes out only when the caller names Vazu6 as the game type. In
    // other rooms any value passes and is handed on to the clients.
    if (!m_bNano || (GetGameType() == kGameTypeVazu6 && gameType != kGameTypeVazu6)) return;
    SendToClient(Pack(MSG_SC_NANOGHOST_INDEX,
                      GAMEPROTO_SC_NANOGHOST_INDEX{.m_nPlayer = tCharacterIndex,
                                                   .m_nNanoId = static_cast<std::uint8_t>(m_nNanoCharacterId),
                                                   .m_nMaxHealth = static_cast<std::uint16_t>(m_nHealthCeiling),
                                                   .m_nGameType = gameType}),
                 client);
    // The speed check starts anew after each notice that gets this far, even one meant for a
    // single client. The cast is needed because not every character is a player object.
    if (auto* const player = dynamic_cast<CPlayerObj*>(this); player && IsPlayingPerson()) HackMoveSpeed::Reset(player);
}

// Carries the current health, whereas the notice for mutants carries the ceiling.
void CCharacter::SendHeroIndex(HCLIENT client) {
    if (!m_bHero) return;
    SendToClient(Pack(MSG_SC_HERO_INDEX, GAMEPROTO_SC_HERO_INDEX{.m_nPlayer = tCharacterIndex,
                                                                 .m_nHero = GetRoomInfo()->tNano.nHero,
                                                                 .m_nHealth = static_cast<std::int16_t>(m_nHealth),
                                                                 .m_bAltWeapon = IsAltWeaponInHand()}),
                 client);
}

// The kind is read from the table at each call, so it follows the mode and the current map.
void CCharacter::SendHumanBossIndex(HCLIENT client) {
    if (!m_bHumanBoss) return;
    SendToClient(Pack(MSG_SC_ZEDA4_HUMANBOSS_INDEX,
                      GAMEPROTO_SC_HUMANBOSS_INDEX{.m_nPlayer = tCharacterIndex,
                                                   .m_nHealth = static_cast<std::int16_t>(m_nHealth),
                                                   .m_nKind = static_cast<std::uint8_t>(GetHumanBossKind())}),
                 client);
}

void CCharacter::SendNanoSpecialWeapon(HCLIENT client) {
    if (!m_bNano || !HasSpecialWeaponLevel()) return;
    SendToClient(Pack(MSG_SC_NANO_SPECIALWEAPON,
                      GAMEPROTO_SC_NANO_SPECIALWEAPON{.m_nPlayer = tCharacterIndex, .m_nLevel = m_nSpecialWeaponLevel}),
                 client);
}

// Both flags come straight from the caller; nothing is stored or checked against the character's
// own state.
void CCharacter::SendFuryGhostIndex(bool furyGhost, bool respawned) {
    SendToClient(Pack(MSG_SC_FURYGHOST_INDEX,
                      GAMEPROTO_SC_FURYGHOST_INDEX{
                          .m_nPlayer = tCharacterIndex, .m_bFuryGhost = furyGhost, .m_bRespawned = respawned}),
                 {});
}

// ---- Small notices

void CCharacter::SendNanoGhostEveOfDeath() {
    // Only tells the clients. m_bEveOfDeath is not touched here, so the caller has to keep it in
    // step.
    if (m_bNano)
        SendToClient(
            Pack(MSG_SC_NANOGHOST_EVE_OF_DEATH, GAMEPROTO_SC_NANOGHOST_EVE_OF_DEATH{.m_nPlayer = tCharacterIndex}), {});
}

void CCharacter::SendNanoGhostEndEveOfDeath() {
    if (m_bNano)
        SendToClient(Pack(MSG_SC_NANOGHOST_END_EVE_OF_DEATH,
                          GAMEPROTO_SC_NANOGHOST_END_EVE_OF_DEATH{.m_nPlayer = tCharacterIndex}),
                     {});
}

void CCharacter::Send1000DamageToNanoGhost() {
    if (IsPlayingPerson()) SendToOwner(*this, Pack(MSG_SC_1000_DAMAGE_TO_NANOGHOST));
}

void CCharacter::SendDefenseNanoAttack(std::uint8_t infector) {
    SendToClient(Pack(MSG_SC_DEFENSE_NANO_ATTACK,
                      GAMEPROTO_SC_DEFENSE_NANO_ATTACK{.m_nPlayer = tCharacterIndex, .m_nInfector = infector}),
                 {});
}

void CCharacter::SendNanoPoint() {
    if (IsPlayingPerson())
        SendToOwner(*this, Pack(MSG_SC_NANO_NANOPOINT,
                                GAMEPROTO_SC_NANO_NANOPOINT{.m_nPoints = static_cast<std::uint8_t>(m_nNanoParamA)}));
}

void CCharacter::GiveAntiNanoShield() {
    if (m_bHero || m_bHumanBoss) return;
    // Raises none to one but neither adds up nor takes away: 0 becomes 1, and 3 stays 3. The count
    // is sent even when it did not change.
    m_nAntiNanoShield = std::max<std::uint8_t>(m_nAntiNanoShield, 1);
    if (IsPlayingPerson())
        SendToOwner(*this, Pack(MSG_SC_ANTI_NANO_SHIELD_COUNT,
                                GAMEPROTO_SC_ANTI_NANO_SHIELD_COUNT{.m_nCount = m_nAntiNanoShield}));
}
