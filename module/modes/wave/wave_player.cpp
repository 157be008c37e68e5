/*
 * Takes what a player's client reports of shots and damage, drops what doesn't concern him and
 * passes the rest to CPlayerObj. A shot runs through a WaveShot, which remembers whether it was
 * fired. Shots and deaths also set two flags, each of which allows one later request and is
 * cleared by its Take method.
 */
#include "modes/wave/wave_player.h"

#include "character/damage_types.h"
#include "character/find_character.h"
#include "cheat/checks.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/object_sets.h"
#include "modes/wave/strikes/air_support.h"
#include "player/shot.h"
#include "protocol/damage.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/utils.h"

#include <utility>

namespace {

class WaveShot : public PlayerShot {
public:
    using PlayerShot::PlayerShot;

    bool WasFired() const { return m_bFired; }

protected:
    // Noted for OnMsgClientFire, which can't see otherwise whether Handle got as far as firing.
    void Fire() override {
        m_bFired = true;
        PlayerShot::Fire();
    }
    bool CountsForMatch() const override {
        return g_pRoundMgr->IsRoundInProgressForRule() && g_pRoundMgr->m_bCountedRound;
    }
    bool IsHitOnCharacter(HOBJECT object) const override { return FindCharacterById(object); }
    bool IsGuarded(HOBJECT object) const override {
        return WaveObjectSets::GetInstance().HasStructure(object) && IsWaveStructure(object);
    }

private:
    bool m_bFired = false;
};

}  // namespace

REGISTER_CLASS(GamePlayer_Wave);

const FightSteps& GamePlayer_Wave::GetFightSteps() const {
    // Static, since a reference to it is returned.
    static constexpr FightSteps steps{.m_bHitBoxes = false};
    return steps;
}

void GamePlayer_Wave::OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) {
    const TechCard* const card = FindTechCard(m_hObject);
    // Asked before the shot is handled, because firing may change the answer.
    const bool isJokerShot = card && card->GetCardType() == kCardJoker && CanFireCardWeapon(this);
    WaveShot shot(*this, fire);
    shot.Handle();
    if (isJokerShot && shot.WasFired()) m_bJokerShot = true;
}

// ---- What his client reports of grenades, warheads and shells

/// What hits soldiers and structures is reported by its shooter alone. Mortars, which also hurt towers that rest, have
/// to have been fired.
void GamePlayer_Wave::OnMsgDamage(const GAMEPROTO_CS_DAMAGE& request) {
    // A report without a target counts as a hit on himself. He may report another's grenade that
    // hit him, or his own that hit somebody else, but not another's that hit a third player.
    const bool isHitHimself = request.m_bSelf || !request.m_hTarget || request.m_hTarget == m_hObject;
    const bool isShooter = request.m_nAttacker == tCharacterIndex;
    const bool isMortar = request.m_nDamageType == kDamageMortar;
    if (!isHitHimself && !isShooter) return;
    if (isMortar) {
        if (!WaveAirSupport::GetInstance().HasFiredMortar(request.m_nAttacker)) return;
        if (isShooter &&
            !HackDamageHack::CheckDamagePacket(this, request.m_nWeaponId, request.m_nDamage, kDamageMortar))
            return;
    }
    CPlayerObj::OnMsgDamage(request);
}

void GamePlayer_Wave::OnDamageAI(const GAMEPROTO_CS_DAMAGE_AI& report) {
    if (report.m_nAttacker != tCharacterIndex) return;
    // The id is there only during the base call, so nothing may return between adding and removing
    // it.
    AddBuffId(report.m_nWeaponId);  // soldiers ask for it
    CPlayerObj::OnDamageAI(report);
    RemoveBuffById(report.m_nWeaponId);
}

// ---- Once each time

/// A rule may let him fight on.
void GamePlayer_Wave::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    const bool wasAlive = m_bAlive;
    CPlayerObj::OnDeath(killer, blow);
    // A blow to somebody already dead gives no second explosion, and neither does a death that the
    // rule has averted.
    if (wasAlive && !m_bAlive) m_bDeathGrenade = true;
}

/// It may go off when he lives again.
bool GamePlayer_Wave::TakeDeathExplosion() { return std::exchange(m_bDeathGrenade, false); }

// Reads and clears in one step. Two joker shots before the first call still allow only one.
bool GamePlayer_Wave::TakeJokerShot() { return std::exchange(m_bJokerShot, false); }
