/*
 * Books points, hits, kills, infections and deaths in the PlayerScore_Vazu6 that the controller
 * owns. The controller holds one collector for the player's side and replaces it when he changes
 * sides. Prices are read from the rule at the moment of the event. The soldier's collector alone
 * carries state: damage saved towards the next payment, and a handler on the player that lasts
 * from Start() to the destructor.
 */
#include "modes/nano/vazu6/collector.h"

#include "character/character.h"
#include "data/vazu6_rule.h"
#include "modes/nano/vazu6/controller.h"
#include "modes/nano/vazu6/player.h"
#include "shell/capped_sum.h"

namespace Nano {

ScoreCollector_Vazu6::ScoreCollector_Vazu6(GamePlayerController_Vazu6& controller)
    : m_Controller(controller), m_Score(controller.GetScore()) {}

// ---- Mutants

void NanoScoreCollector_Vazu6::OnRoundWin() { m_Score.AddPoints(GetVazu6Rule().Int("nano_win")); }

void NanoScoreCollector_Vazu6::OnDamageDealt(int damage) {
    const HostRow rule = GetVazu6Rule();
    int points = rule.Int(m_Controller.IsTopLevel() ? "nano_armoured_hit" : "nano_hit");
    // Collected before the bonus is added, so the two sums part here: with a price of 10 and a
    // bonus of 5, 10 are collected and 15 go to the points.
    m_Score.AddCollected(points);
    const CCharacter* const owner = m_Controller.GetOwner();
    if (owner && owner->HasSpecialWeaponLevel()) points = CappedSum(points, rule.Int("nano_hit_bonus"));
    m_Score.AddPoints(points);
    m_Score.AddDamage(damage);
}

void NanoScoreCollector_Vazu6::OnKill(bool) {
    const int points = GetVazu6Rule().Int("nano_kill");
    m_Score.AddPoints(points);
    m_Score.AddKill();
    m_Score.AddCollected(points);
}

// Brings no points itself; Infect() reports the victim as a kill first, and that is what pays.
void NanoScoreCollector_Vazu6::OnInfect() { m_Score.AddInfection(); }

void NanoScoreCollector_Vazu6::OnDeath() {
    const int points = GetVazu6Rule().Int("nano_death");
    m_Score.AddPoints(points);
    m_Score.AddDeath();
    m_Score.AddCollected(points);
}

// ---- Soldiers

SoldierScoreCollector_Vazu6::~SoldierScoreCollector_Vazu6() {
    // The handler holds this collector's address, so it must not outlive it.
    if (GamePlayer_Vazu6* const player = m_Controller.GetPlayer()) player->SetEventHandler(Vazu6Event::Cut, {});
}

void SoldierScoreCollector_Vazu6::Start() {
    if (GamePlayer_Vazu6* const player = m_Controller.GetPlayer())
        player->SetEventHandler(Vazu6Event::Cut, [this] { m_Score.AddPoints(GetVazu6Rule().Int("soldier_damage")); });
}

void SoldierScoreCollector_Vazu6::OnRoundWin() { m_Score.AddPoints(GetVazu6Rule().Int("soldier_win")); }

/// Only the hit that fills a unit is counted as damage.
void SoldierScoreCollector_Vazu6::OnDamageDealt(int damage) {
    const HostRow rule = GetVazu6Rule();
    const int unit = rule.Int("soldier_damage_unit");
    // Without this, a unit of 0 would make each hit pay.
    if (unit <= 0) return;
    m_nDamage = CappedSum(m_nDamage, damage);
    if (m_nDamage < unit) return;
    // A hit pays for one unit at most and the rest stays saved: with a unit of 1000, 900 saved and
    // a hit of 300, the sum of 1200 pays once and leaves 200, while AddDamage() gets the 300 of
    // the hit.
    m_nDamage -= unit;
    const int points = rule.Int("soldier_damage");
    m_Score.AddPoints(points);
    m_Score.AddDamage(damage);
    m_Score.AddCollected(points);
    if (CCharacter* const owner = m_Controller.GetOwner()) owner->Send1000DamageToNanoGhost();
}

void SoldierScoreCollector_Vazu6::OnKill(bool topLevel) {
    const int points = GetVazu6Rule().Int(topLevel ? "soldier_armoured_kill" : "soldier_kill");
    m_Score.AddPoints(points);
    m_Score.AddKill();
    m_Score.AddCollected(points);
}

void SoldierScoreCollector_Vazu6::OnDeath() { m_Score.AddDeath(); }

}  // namespace Nano
