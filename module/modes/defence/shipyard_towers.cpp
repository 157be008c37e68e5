// The two towers of which the Shipyard map's core has one: whoever takes the first shoots himself, the second shoots
// for him at monsters near the core.
#include "ai/manager/object_manager.h"
#include "ai/server_object_base.h"
#include "character/character.h"
#include "character/find_character.h"
#include "modes/defence/defence_weapon.h"
#include "modes/defence/tower_controller.h"
#include "protocol/defence_level.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

namespace {

// The one that is ridden differs from its base class in two things: it reads the blast radius from
// the script as well, and it reports its state in the Shipyard map's own message. That message
// leaves m_bAimsItself and m_nPlayer at their defaults, which the other tower fills in.
class CAI2ShipyardRideTowerController : public CAI2DefenceTowerContoller {
public:
    using CAI2DefenceTowerContoller::CAI2DefenceTowerContoller;

private:
    void ReadTuning() override {
        CAI2DefenceTowerContoller::ReadTuning();
        ReadScriptValues({{"AI2_DefenceTower_SplashRange", &m_fBlastRadius, 0, kCentimetres}});
    }
    void SendState(HCLIENT client) const override {
        SendToClient(Pack(MSG_SC_AI2MODE_DEFENCETOWER_CHANGESTATE,
                          ShipyardTowerState{.m_hTower = m_hTower,
                                             .m_nState = static_cast<std::uint8_t>(m_State),
                                             .m_fOperatingTime = m_fOperatingTime}),
                     client);
    }
};

// While it attacks, each update either looks for a target or turns to the one it has and counts
// towards the next shot. A target is kept as an AI index and looked up again each time. Hits are
// dealt in the rider's name, so the tower needs him although it aims by itself.
class CAI2ShipyardAutoControlTowerController : public DefenceTowerCycle {
public:
    using DefenceTowerCycle::DefenceTowerCycle;

private:
    void ReadTuning() override {
        DefenceTowerCycle::ReadTuning();
        ReadScriptValues({{"AI2_DefenceTower_SearchRange", &m_fSearchRange, 0, kCentimetres},
                          {"AI2_DefenceTower_SplashRange", &m_fSplashRange, 0, kCentimetres}});
    }
    // Target, previous target and shot timer are cleared first, so each state begins without a
    // target and the first shot of an attack needs a full interval.
    void ChangeState(State state) override {
        m_nTarget = m_nPreviousTarget = -1;
        m_fShotTimer = 0;
        DefenceTowerCycle::ChangeState(state);
    }
    // The rider is looked up at each sending. When his character can't be found, kNoPlayer goes
    // out in place of his slot.
    void SendState(HCLIENT client) const override {
        const CCharacter* const player = FindCharacterById(m_hRider);
        SendToClient(Pack(MSG_SC_AI2MODE_DEFENCETOWER_CHANGESTATE,
                          ShipyardTowerState{.m_hTower = m_hTower,
                                             .m_nState = static_cast<std::uint8_t>(m_State),
                                             .m_fOperatingTime = m_fOperatingTime,
                                             .m_bAimsItself = true,
                                             .m_nPlayer = player ? player->tCharacterIndex : kNoPlayer}),
                     client);
    }

    // An update that has to choose a target does nothing else; turning and counting begin with the
    // next one.
    void UpdateAttack(float seconds) override {
        AIServerObjectBase* const target = FindTarget();
        if (!target) return ChooseTarget();
        const LTVector way = target->GetPosition() - GetPosition();
        // At a distance of zero there is no direction to normalise, so the tower then keeps its
        // rotation.
        if (way != LTVector{}) g_pServer->SetRotation(m_hTower, MakeRotationFromForwardUp(Normalized(way)));
        m_fShotTimer += seconds;
        if (m_fShotTimer >= m_fAttackInterval) Shoot(*target);
    }
    bool IsInRange(AIServerObjectBase& monster) const {
        return VectorDistance(monster.GetPosition(), GetPosition()) <= m_fSearchRange;
    }
    /// It keeps one as long as that lives and is near.
    AIServerObjectBase* FindTarget() {
        // The index -1 means no target and skips the lookup. No pointer is kept between updates,
        // as the monster may be gone by the next one.
        AIServerObjectBase* const target = m_nTarget < 0 ? nullptr : g_pAIServerObjectManager->GetAIObject(m_nTarget);
        if (target && target->m_bAlive && IsInRange(*target)) return target;
        m_nTarget = -1;
        return nullptr;
    }
    // Takes the first living monster that the sphere search returns and that is in range, which
    // need not be the nearest. If there is none, m_nTarget stays -1 and the next update searches
    // again.
    void ChooseTarget() {
        for (const HOBJECT object : g_pServer->ObjectsInSphere(GetPosition(), m_fSearchRange, kFindMonsters)) {
            AIServerObjectBase* const monster = FindLivingMonster(object);
            if (!monster || !IsInRange(*monster)) continue;  // only its body touches the range
            m_nTarget = monster->GetAIIndex();
            // The clients hear of a target when the rest of the attack is longer than one
            // interval. With an attack time of 20, a state time of 17 and an interval of 4, the
            // rest is 3: the target is taken, but no notice goes out.
            if (m_fAttackTime - m_fStateTime > m_fAttackInterval)
                SendToClient(Pack(MSG_SC_AI2MODE_SHIPYARD_DEFENCETOWER_TARGETING,
                                  GAMEPROTO_SC_AI2MODE_SHIPYARD_DEFENCETOWER_TARGETING{
                                      .m_nTarget = m_nTarget,
                                      .m_bSameAsBefore = m_nTarget == m_nPreviousTarget,
                                      .m_fAttackInterval = m_fAttackInterval}),
                             {});
            return;
        }
    }
    // A shot needs the rider's character, in whose name the damage is dealt; without it the tower
    // goes down instead of firing.
    void Shoot(AIServerObjectBase& target) {
        if (!FindCharacterById(m_hRider)) return ChangeState(State::Down);
        // Rider, place and index are copied before the hit, because it may kill the target and
        // what follows from that may change them. The splash needs the place where the target
        // stood.
        const HOBJECT shooter = m_hRider;
        const LTVector place = target.GetPosition();
        const int index = m_nTarget;
        m_fShotTimer = 0;
        // Remembered so that the next targeting notice can say whether the tower stays with the
        // same monster.
        m_nPreviousTarget = index;
        Hit(shooter, target.m_hObject, m_fDamage);
        SendToClient(Pack(MSG_SC_AI2MODE_DEFENCETOWER_FIRE, AutoTowerFire{.m_hTower = m_hTower, .m_nTarget = index}),
                     {});
        Splash(shooter, place);
    }
    /// The farther from the middle, the more it hurts.
    void Splash(HOBJECT shooter, const LTVector& centre) const {
        // A count or range of zero turns the splash off. This also keeps the division below from
        // dividing by zero.
        if (m_nMaxDamageCount <= 0 || !(m_fSplashRange > 0)) return;
        int hits = 0;
        for (const HOBJECT object : g_pServer->ObjectsInSphere(centre, m_fSplashRange, kFindMonsters)) {
            AIServerObjectBase* const monster = FindLivingMonster(object);
            if (!monster) continue;
            // The share of the damage is the distance divided by the range: with a damage of 100
            // and a range of 4, a monster at 1 takes 25 and one at 3 takes 75.
            Hit(shooter, object, m_fDamage * VectorDistance(centre, monster->GetPosition()) / m_fSplashRange);
            // The limit counts monsters hit by the splash; the direct hit in Shoot isn't part of
            // it.
            if (++hits >= m_nMaxDamageCount) return;
        }
    }
    LTVector GetPosition() const {
        LTVector position;
        g_pServer->GetPosition(m_hTower, position);
        return position;
    }

    float m_fSearchRange = 0;
    float m_fSplashRange = 0;
    int m_nTarget = -1;  ///< AI index, like the next one
    int m_nPreviousTarget = -1;
    float m_fShotTimer = 0;
};

}  // namespace

// Any type but zero gives the tower that is ridden. Zero, which is also the value set before the
// script is read, gives the one that aims by itself. The caller owns the result, which has already
// been given its operating time.
std::unique_ptr<DefenceTowerCycle> MakeCoreTower(HOBJECT core) {
    std::int32_t type = 0;
    float operatingTime = 0;
    ReadScriptValues({{"AI2_ShipyardDefenceTower_Type", &type}, {"AI2_DefenceTower_OperatingTime", &operatingTime}});
    std::unique_ptr<DefenceTowerCycle> tower;
    if (type != 0)
        tower = std::make_unique<CAI2ShipyardRideTowerController>(core);
    else
        tower = std::make_unique<CAI2ShipyardAutoControlTowerController>(core);
    tower->Init(operatingTime);
    return tower;
}
