#include "modes/wave/wave_player.h"

#include "character/find_character.h"
#include "cheat/checks.h"
#include "equipment/weapon.h"
#include "modes/wave/air_support.h"
#include "modes/wave/card_weapon.h"
#include "modes/wave/tech_card.h"
#include "modes/wave/wave_rule.h"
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
    void Fire() override {
        m_bFired = true;
        PlayerShot::Fire();
    }
    bool CountsForMatch() const override {
        return g_pRoundMgr->IsRoundInProgressForRule() && g_pRoundMgr->m_bCountedRound;
    }
    bool IsHitOnCharacter(HOBJECT object) const override { return FindCharacterById(object); }
    bool IsGuarded(HOBJECT object) const override {
        return WaveGameInfo::IsRegisteredObject(object) && IsWaveStructure(object);
    }

private:
    bool m_bFired = false;
};

}  // namespace

REGISTER_CLASS(GamePlayer_Wave);

const FightSteps& GamePlayer_Wave::GetFightSteps() const {
    static constexpr FightSteps steps{.m_bHitBoxes = false};
    return steps;
}

void GamePlayer_Wave::OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) {
    const TechCard* const card = FindTechCard(m_hObject);
    const bool isJokerShot = card && card->GetCardType() == kCardJoker && HoldsCardWeapon(this);
    WaveShot shot(*this, fire);
    shot.Handle();
    if (isJokerShot && shot.WasFired()) m_bJokerShot = true;
}

/// What hits soldiers and structures is reported by its shooter alone. Mortars, which also hurt towers that rest, have
/// to have been fired.
void GamePlayer_Wave::OnMsgDamage(const GAMEPROTO_CS_DAMAGE& request) {
    const bool isHitHimself = request.m_bSelf || !request.m_hTarget || request.m_hTarget == m_hObject;
    const bool isShooter = request.m_nAttacker == tCharacterIndex;
    if (!isHitHimself && !isShooter) return;
    if (request.m_nDamageType == kDamageMortar) {
        if (!WaveAirSupport::GetInstance().HasFiredMortar(request.m_nAttacker)) return;
        if (isShooter &&
            !HackDamageHack::CheckDamagePacket(this, request.m_nWeaponId, request.m_nDamage, kDamageMortar))
            return;
    }
    CPlayerObj::OnMsgDamage(request);
}

bool GamePlayer_Wave::TakeDeathExplosion() {
    return !m_bAlive && std::exchange(m_nExplodedLife, m_nRespawnCount) != m_nRespawnCount;
}

bool GamePlayer_Wave::TakeJokerShot() { return std::exchange(m_bJokerShot, false); }
