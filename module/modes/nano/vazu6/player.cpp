/*
 * Keeps what a player of a Vazu6 match is at the moment, soldier, mutant or human boss, and
 * changes him from one to another. Level agents call BecomeNano and BecomeHumanBoss, which set
 * health and flags, create the parts that the new role needs and tell the clients. In the other
 * direction FireEvent tells whoever has set a handler, so a change of kind goes out as an event
 * and comes back as a BecomeNano. The stance, roar and cutting parts are null unless his role has
 * them, so the methods that forward to them check first.
 */
#include "modes/nano/vazu6/player.h"

#include "character/nano_steps.h"
#include "character/senders.h"
#include "data/nano_character_bute.h"
#include "data/vazu6_rule.h"
#include "equipment/weapon.h"
#include "modes/nano/vazu6/cutting.h"
#include "modes/nano/vazu6/debuffs.h"
#include "modes/nano/vazu6/levels.h"
#include "modes/nano/vazu6/roar.h"
#include "modes/nano/vazu6/stance.h"
#include "modes/nano/vazu6/stiffness.h"
#include "modes/nano/vazu6/vazu6.h"
#include "protocol/nano.h"
#include "protocol/roles.h"
#include "shell/class_registration.h"
#include "shell/senders.h"

#include <algorithm>
#include <utility>

REGISTER_CLASS(GamePlayer_Vazu6);

namespace {

constexpr std::uint32_t kFirstSkillDelay = 100;  // ms
constexpr int kMostShieldCharges = 3;

}  // namespace

GamePlayer_Vazu6::GamePlayer_Vazu6() : m_pDebuffs(std::make_unique<Nano::DebuffManager>(*this)) {}
// Defined here because the header only declares the types of the parts, and unique_ptr needs them
// complete to delete them.
GamePlayer_Vazu6::~GamePlayer_Vazu6() = default;

void GamePlayer_Vazu6::UpdateComponents(float seconds) {
    if (m_pRoar) m_pRoar->Update(seconds);
    if (m_pCutting) m_pCutting->Update();
    if (m_pStiff) m_pStiff->Update(seconds);
}

void GamePlayer_Vazu6::CreateStiffActivator() { m_pStiff = std::make_unique<Nano::StiffActivator>(*this); }

void GamePlayer_Vazu6::SetEventHandler(Vazu6Event event, std::function<void()> handler) {
    m_Handlers[static_cast<std::size_t>(event)] = std::move(handler);
}

/// The handler may replace itself.
void GamePlayer_Vazu6::FireEvent(Vazu6Event event) {
    // Runs a copy, so that a handler which replaces itself doesn't destroy the function being
    // executed. An event without a handler does nothing.
    if (const std::function<void()> handler = m_Handlers[static_cast<std::size_t>(event)]) handler();
}

void GamePlayer_Vazu6::SendStateTo(HCLIENT client) {
    SendNanoGhostIndex(client, kGameTypeVazu6);
    if (m_pStance) m_pStance->SendStanceTo(client);
}

void GamePlayer_Vazu6::SendStiffAreasTo(HCLIENT client) {
    if (m_pStiff) m_pStiff->SendStateTo(client);
}

// ---- The shield

bool GamePlayer_Vazu6::SpendInfectionShield(const CCharacter* infector) {
    // Without a known infector no charge is spent.
    if (!infector || !HasShieldCharge()) return false;
    --m_nAntiNanoShield;
    SendAntiNanoShieldCount();
    SendDefenseNanoAttack(infector->tCharacterIndex);
    return true;
}

bool GamePlayer_Vazu6::AddShieldCharges(int count) {
    // Added up as int, so that the narrow counter can't wrap before the limit applies. Two charges
    // and one more make 3 and succeed; a sum of 4 is cut to 3 and returns false.
    const int sum = m_nAntiNanoShield + count;
    m_nAntiNanoShield = static_cast<std::uint8_t>(std::min(sum, kMostShieldCharges));
    if (sum > kMostShieldCharges) return false;
    SendAntiNanoShieldCount();
    return true;
}

// ---- The blade

bool GamePlayer_Vazu6::IsDefending() const { return m_pStance && m_pStance->IsDefending(); }
bool GamePlayer_Vazu6::IsDashing() const { return m_pStance && m_pStance->IsDashing(); }
bool GamePlayer_Vazu6::HasCutTarget() const { return m_pCutting && m_pCutting->HasTarget(); }
CCharacter* GamePlayer_Vazu6::GetCutTarget() const { return m_pCutting ? m_pCutting->GetTarget() : nullptr; }
bool GamePlayer_Vazu6::IsCutCoolingDown() const { return m_pCutting && m_pCutting->IsCoolingDown(); }

void GamePlayer_Vazu6::ClearCutTarget() {
    if (m_pCutting) m_pCutting->ClearTarget();
}

bool GamePlayer_Vazu6::TryBladeDefence(const LTVector& attackDirection) {
    // Only a player with a stance, the human boss, can turn an attack away; the sound is played
    // only when he did.
    if (!m_pStance || !m_pStance->TryDefend(attackDirection)) return false;
    SendPlaySound("GhostBladeDefense_Success", m_hObject);
    return true;
}

bool IsDashing(const CCharacter* character) {
    // The cast gives null for a null pointer as well as for characters of another class, and both
    // count as not dashing.
    const auto* const player = dynamic_cast<const GamePlayer_Vazu6*>(character);
    return player && player->IsDashing();
}

bool IsCutCoolingDown(const CCharacter* character) {
    const auto* const player = dynamic_cast<const GamePlayer_Vazu6*>(character);
    return player && player->IsCutCoolingDown();
}

// ---- Magazines

void GamePlayer_Vazu6::GrantExtraMagazines(int count) {
    // The count is a total, not an addition: going from 1 to 3 adds 2 magazines, and going from 3
    // to 1 adds none and takes no rounds away.
    const int added = std::max(count - std::exchange(m_nExtraMagazines, count), 0);
    // While he holds a lent weapon, the magazines go to his own stowed one.
    CWeapon* const weapon = GetWeapon(m_bLentWeapon ? GetStowedWeaponIfLent() : GetWeaponSlotItem(kTargetSlotPrimary));
    if (!weapon || count == 0) return;
    const int capacity = GetWeaponAmmoCapacity(GetUserInfoSlot(tCharacterIndex), *weapon);
    // A base reserve that already matches the capacity means there is nothing to add, so repeated
    // calls don't refill the weapon.
    if (weapon->m_nBaseReserve == capacity) return;
    // With 45 rounds in reserve, clips of 30 and 2 magazines added, this makes 105, before the cap
    // below.
    const int reserve = weapon->m_nReserve + weapon->GetMaxClip() * added;
    weapon->m_nBaseReserve = static_cast<std::int16_t>(capacity);
    weapon->SetReserveAmmo(std::min(reserve, weapon->GetMaxReserveAmmo()));
    SendAIShotInfo();
}

// ---- A mutant

void GamePlayer_Vazu6::BecomeNano(int health, int nanoId, std::uint8_t infector, bool notify, int gameType) {
    // The human boss can't be turned into a mutant.
    if (gameType != kGameTypeVazu6 || m_bHumanBoss) return;
    // Debuffs end only when a soldier turns; a mutant who changes kind keeps them and gets his
    // saved parameter back.
    if (!m_bNano)
        m_pDebuffs->Clear();
    else
        m_nNanoParamA = m_nSavedNanoParamA;
    m_nHealth = m_nHealthCeiling = health == -1 ? m_nSavedHealthCeiling : health;
    SaveHealthCeiling();  // he may get it while he is dead

    m_bNano = true;
    m_bEveOfDeath = false;
    m_tNanoTimer.m_bRunning = false;
    m_nNanoCharacterId = nanoId;
    m_pRoar = nullptr;  // which tells his client: before the new one does
    if (nanoId == kNanoArmoured) m_pRoar = std::make_unique<Nano::NanoRoarActivator>(*this);

    // Without notify, as for a dead character, the weapon isn't returned and nothing is announced,
    // but the abilities below are still sent.
    if (notify) {
        ReturnSpecialWeapon();
        AnnounceNano(*this, infector, gameType);
    }
    SendNanoAbilityAndSkill(nanoId);
    m_bNanoHealthSet = true;
    ResetMoveChecks(*this);
}

/// His level tells the others, and sets the health of the new kind.
bool GamePlayer_Vazu6::NanoTransform(int nanoId, bool /*addHealth*/, int /*tableMode*/) {
    // Refuses an unknown kind, a dead player, the kind he already is, and one who is grown up.
    if (!GetNanoCharacterBute(nanoId) || !m_bAlive || m_nNanoCharacterId == nanoId || IsGrownUp(m_nNanoCharacterId))
        return false;
    // Set before the event, because the level agent derives the final kind from it: asking for 7
    // at level 2 ends as 8.
    m_nNanoCharacterId = nanoId;
    FireEvent(Vazu6Event::KindChanged);
    return true;
}

bool GamePlayer_Vazu6::SendNanoAbilityAndSkill(int nanoId) {
    if (!CPlayerObj::SendNanoAbilityAndSkill(nanoId)) return false;
    // Resetting first drops what was left of the old kind's delay.
    m_NanoSkillTimer = {};
    m_NanoSkillTimer.Start(kFirstSkillDelay);
    return true;
}

// ---- The human boss

void GamePlayer_Vazu6::BecomeHumanBoss(int health) {
    const HostRow rule = GetVazu6Rule();
    // Everything is checked before the first change, so a refusal leaves him as he was.
    if (!m_bAlive || m_bNano || !rule) return;
    m_pStance = nullptr;  // which tells his client: before the new one does
    // Assigning directly would build the new stance before the old one is destroyed, hence the
    // separate null above.
    m_pStance = std::make_unique<Nano::PlayerStanceChanger>(*this);
    // Has to precede the announcement, which carries the health.
    m_nHealth = static_cast<std::uint16_t>(health);
    AnnounceHumanBoss({});
    ReturnSpecialWeapon();
    ArmMeleeOnly(static_cast<std::uint16_t>(rule.Int("boss_weapon")));
    SendThirdPlayerHpToAll();
    m_pCutting = std::make_unique<Nano::NanoCutting>(*this);
    // From here on BecomeNano refuses him, and SendHumanBossIndex answers clients who ask later.
    m_bHumanBoss = true;
    ResetMoveChecks(*this);
}

void GamePlayer_Vazu6::SendHumanBossIndex(HCLIENT client) {
    if (m_bHumanBoss) AnnounceHumanBoss(client);
}

void GamePlayer_Vazu6::AnnounceHumanBoss(HCLIENT client) {
    m_nHumanBossKind = GetVazu6Rule().Int("boss_kind");
    SendToClient(Pack(MSG_SC_ZEDA4_HUMANBOSS_INDEX,
                      GAMEPROTO_SC_HUMANBOSS_INDEX{.m_nPlayer = tCharacterIndex,
                                                   .m_nHealth = static_cast<std::int16_t>(m_nHealth),
                                                   .m_nKind = static_cast<std::uint8_t>(m_nHumanBossKind)}),
                 client);
}
