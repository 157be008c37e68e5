/*
 * Follows one player through soldier, mutant, death and return. His side is embodied by an agent
 * for experience and damage and a collector for points; both are swapped at a change of side, in
 * BecomeSoldier() at the start of a round and in Infect() during it. OnDeath() decides whether he
 * comes back, and Update() counts down to RespawnAsNano(). The character is looked up by his
 * handle at each use and may be gone, so the result needs a check for null.
 */
#include "modes/nano/vazu6/controller.h"

#include "character/achievements.h"
#include "character/character.h"
#include "character/find_character.h"
#include "modes/nano/vazu6/player.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/globals.h"

#include <algorithm>

namespace Nano {

namespace {

constexpr float kRespawnDelay = 1;  // of a mutant, seconds
constexpr int kAbilityLevel = 2;

}  // namespace

// Leaves agent and collector set from the start, which is why the other methods use them
// unchecked.
GamePlayerController_Vazu6::GamePlayerController_Vazu6(const CCharacter& owner) : m_hOwner(owner.m_hObject) {
    BecomeSoldier();
}

GamePlayerController_Vazu6::~GamePlayerController_Vazu6() = default;

CCharacter* GamePlayerController_Vazu6::GetOwner() const { return FindCharacterById(m_hOwner); }

GamePlayer_Vazu6* GamePlayerController_Vazu6::GetPlayer() const { return dynamic_cast<GamePlayer_Vazu6*>(GetOwner()); }

bool GamePlayerController_Vazu6::IsNano() const {
    const CCharacter* const owner = GetOwner();
    return owner && owner->m_bNano;
}

bool GamePlayerController_Vazu6::IsSurviving() const { return !m_bDead || (m_bRespawns && IsNano()); }

bool GamePlayerController_Vazu6::IsTopLevel() const { return m_pAgent->IsTopLevel(); }

// ---- The course of the match

void GamePlayerController_Vazu6::OnRoundStart(bool keepsSpawn) {
    // Must come before Respawn(), which reads m_bNano to choose the side he comes back on.
    BecomeSoldier();
    m_fRespawnTimer = 0;
    m_bInRound = true;
    m_bDead = m_bRespawns = false;
    if (GamePlayer_Vazu6* const player = GetPlayer()) player->CreateStiffActivator();
    if (CCharacter* const owner = GetOwner()) owner->m_pAchieve->ResetRoundFlags();
    if (!keepsSpawn) Respawn();
    m_Score.ClearRound();
}

void GamePlayerController_Vazu6::BecomeSoldier() {
    CCharacter* const owner = GetOwner();
    if (owner) owner->m_bNano = owner->m_bNanoHealthSet = false;
    // The argument is the new total, as in OnSoldierLevel(), so what he gained in the last round
    // doesn't carry over.
    if (GamePlayer_Vazu6* const player = GetPlayer()) player->GrantExtraMagazines(0);
    m_Abilities.reset();
    m_pAgent = std::make_unique<SoldierPrefermentAgent_Vazu6>(*this);
    auto collector = std::make_unique<SoldierScoreCollector_Vazu6>(*this);
    // Start() belongs to the soldier's collector only, so a reference of that type is kept before
    // the pointer moves into the member of the base type.
    SoldierScoreCollector_Vazu6& started = *collector;
    m_pCollector = std::move(collector);
    // Only after the assignment above: it destroys the old collector, whose destructor empties the
    // same Cut handler and would wipe out a new one.
    started.Start();
}

void GamePlayerController_Vazu6::OnRoundEnd(bool soldiersWon) {
    CCharacter* const owner = GetOwner();
    if (!owner) return;
    // A mutant has won when the soldiers have not, and a soldier when they have. The dead share in
    // the win points of their side, but the two counters below ask for survival too.
    const bool hasWon = IsNano() != soldiersWon, survives = IsSurviving();
    if (hasWon) m_pCollector->OnRoundWin();
    if (hasWon && soldiersWon && survives) ++owner->m_tScore[kScoreHumanWins];
    if (survives) ++owner->m_tScore[kScoreRoundsSurvived];
    if (m_bInRound) m_Score.AddSurvivalBonus();
}

void GamePlayerController_Vazu6::Update(float seconds) {
    if (GamePlayer_Vazu6* const player = GetPlayer()) player->UpdateComponents(seconds);
    m_pAgent->Update(seconds);
    if (!m_bDead) {
        CCharacter* const owner = GetOwner();
        // Abilities run only while he lives; a dead mutant keeps them, but they stand still until
        // RespawnAsNano().
        if (!owner || !m_Abilities) return;
        m_Abilities->m_Regeneration.Update(*owner, seconds);
        m_Abilities->m_ThermalVision.Update(*owner, seconds);
    } else if (m_bRespawns) {
        m_fRespawnTimer -= seconds;
        if (m_fRespawnTimer <= 0) RespawnAsNano();
    }
}

/// Also in the books of the round manager, which brings nobody back itself in this mode.
void GamePlayerController_Vazu6::Respawn() {
    CCharacter* const owner = GetOwner();
    if (!owner) return;
    RespawnInfo* const record = GetRespawnRecordOfSlot(owner->tCharacterIndex);
    // Without a record he still comes back, only with no buy time.
    if (record) {
        record->m_bDead = false;
        record->m_bInRound = true;
    }
    owner->Respawn(owner->m_bNano, 0, -1);
    if (record) StartBuyTime(*g_pRoundMgr, owner->tCharacterIndex);
}

void GamePlayerController_Vazu6::RespawnAsNano() {
    // Cleared before the owner is looked up, so that a player who has gone isn't brought back
    // again on each Update().
    m_fRespawnTimer = 0;
    m_bDead = m_bRespawns = false;
    CCharacter* const owner = GetOwner();
    if (!owner) return;
    Respawn();
    if (owner->m_bNano) owner->BecomeNano(-1, owner->m_nNanoCharacterId, kNoPlayer, true, kGameTypeVazu6);
    if (!m_Abilities) return;
    // These are the abilities from before his death, so they have to start over.
    m_Abilities->m_Regeneration.Reset(*owner);
    m_Abilities->m_ThermalVision.Reset(*owner);
}

void GamePlayerController_Vazu6::OnDeath(const DamageStruct& hit) {
    // A second report of the same death must not be charged again or restart the delay.
    if (m_bDead) return;
    m_bDead = true;
    m_pAgent->OnDeath();
    m_pCollector->OnDeath();
    // A knife blow, which the cut of the human boss counts as, keeps a mutant dead. For a soldier
    // this stays false unless Infect() sets it afterwards.
    m_bRespawns = IsNano() && !hit.m_bKnifeAttack;
    m_fRespawnTimer = kRespawnDelay;
}

void GamePlayerController_Vazu6::OnKilledOther(const GamePlayerController_Vazu6& victim) {
    m_pCollector->OnKill(victim.IsTopLevel());
}

// ---- Infections

bool GamePlayerController_Vazu6::TrySpendInfectionShield(const GamePlayerController_Vazu6* infector) {
    GamePlayer_Vazu6* const player = GetPlayer();
    return infector && player && player->SpendInfectionShield(infector->GetOwner());
}

bool GamePlayerController_Vazu6::Infect(GamePlayerController_Vazu6* infector, int players) {
    // The shield is asked last because asking spends it: a mutant or the human boss is turned down
    // before it is touched. With no infector it isn't spent at all.
    if (!GetOwner() || IsNano() || IsTopLevel() || TrySpendInfectionShield(infector)) return false;
    int experience = 0;
    std::uint8_t infectorSlot = kNoPlayer;
    if (infector) {
        // The new mutant starts with half of his infector's experience in whole numbers, 7 giving
        // 3, and never below 0. Without an infector he starts with 0.
        experience = std::max(infector->m_pAgent->GetExperience() / 2, 0);
        if (const CCharacter* const other = infector->GetOwner()) infectorSlot = other->tCharacterIndex;
        // An infection counts as a kill too, priced by the infector's collector.
        infector->OnKilledOther(*this);
        infector->m_pCollector->OnInfect();
    }

    auto agent = std::make_unique<NanoPrefermentAgent_Vazu6>(*this, experience);
    // The agent is in its place before Start() runs, so whoever asks the controller meanwhile
    // meets the mutant's agent and not the soldier's.
    NanoPrefermentAgent_Vazu6& started = *agent;
    m_pAgent = std::move(agent);
    started.Start(m_bDead, players, infectorSlot);
    // Drops the soldier's collector, and with it his unpaid damage and his handler for cuts.
    m_pCollector = std::make_unique<NanoScoreCollector_Vazu6>(*this);
    // He died as a soldier, so OnDeath() left m_bRespawns false; without this he would be a mutant
    // who stays dead. The delay starts anew from here.
    if (m_bDead) {
        m_bRespawns = true;
        m_fRespawnTimer = kRespawnDelay;
    }
    return true;
}

// ---- Hits

float GamePlayerController_Vazu6::ModifyDamage(float amount, std::uint16_t weaponId, int damageType,
                                               int attackKind) const {
    return m_pAgent->ModifyDamage(amount, weaponId, damageType, attackKind);
}

void GamePlayerController_Vazu6::OnDamageDealt(const GamePlayerController_Vazu6& victim, int damageType, float amount) {
    if (IsNano()) m_pAgent->OnDamageDealt(*victim.m_pAgent, damageType);
    m_pCollector->OnDamageDealt(TruncateToInt32(amount));
}

void GamePlayerController_Vazu6::InterruptAbilities() {
    // A hit disturbs the healing only; the thermal vision goes on.
    if (CCharacter* const owner = GetOwner(); owner && m_Abilities) m_Abilities->m_Regeneration.Interrupt(*owner);
}

// ---- Levels

void GamePlayerController_Vazu6::AddSoldierExperience(float amount) { m_pAgent->AddExperience(amount); }

void GamePlayerController_Vazu6::SetSoldierExperience(float seconds) {
    // The cast fails for a mutant's agent, and the call then does nothing.
    if (auto* const agent = dynamic_cast<SoldierPrefermentAgent_Vazu6*>(m_pAgent.get())) agent->SetExperience(seconds);
}

void GamePlayerController_Vazu6::SetUpAbilities(int level) {
    CCharacter* const owner = GetOwner();
    if (!owner || !owner->m_bNano || level < kAbilityLevel)
        m_Abilities.reset();
    else if (!m_Abilities)
        m_Abilities.emplace(*owner);
}

/// Each level above the first adds its magazines to those he has; the human boss needs none.
void GamePlayerController_Vazu6::OnSoldierLevel(int level) {
    GamePlayer_Vazu6* const player = GetPlayer();
    if (!player) return;
    // Level 2 adds 1 and level 3 adds 2, so a soldier who reaches both has 3 more. The maximum
    // keeps a level of 0 from taking one away.
    player->GrantExtraMagazines(level == kTopLevel ? 0 : player->GetExtraMagazineCount() + std::max(level - 1, 0));
}

// ---- Newcomers

void GamePlayerController_Vazu6::SendStateTo(HCLIENT client) {
    if (!IsSurviving()) return;
    if (GamePlayer_Vazu6* const player = GetPlayer()) player->SendStateTo(client);
    m_pAgent->AddExperience(0);
}

// Unlike SendStateTo(), this doesn't ask whether he survives: the areas of a dead player are sent
// too.
void GamePlayerController_Vazu6::SendStiffAreasTo(HCLIENT client) {
    if (GamePlayer_Vazu6* const player = GetPlayer()) player->SendStiffAreasTo(client);
}

}  // namespace Nano
