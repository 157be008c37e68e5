// What drives Uranus: he roars, walks along the nodes of the canyon, turns to where most players are, and chooses his
// attacks.
#pragma once

#include "modes/tower_canyon/controller.h"
#include "modes/tower_canyon/monsters/common/skill_messages.h"
#include "modes/tower_canyon/monsters/common/strikes.h"
#include "modes/tower_canyon/monsters/uranus_attacks.h"
#include "modes/tower_canyon/server_object.h"
#include "shell/timers.h"

#include <array>

class AI3EventVolumeRegistry;
class Uranus;

struct UranusMind {
    /// As the clients hear them. Those between the turn and the head laser are the head laser, too.
    enum State : int {
        kIdle = 0,
        kWalks = 1,
        kTurns = 2,
        kHeadLaserAtOnce = 3,
        kHeadLaser = 9,
        kMissiles,
        kOverloadRay,
        kEarthquake,
        kTentacleLaser,
        kPathBreath,
        kChosenBreath,
        kReacts,
    };
    /// Where players fight: event volumes. Seen from him the middle lies between the others, which he passes in this
    /// order when he turns clockwise.
    enum Area : int { kLeftArea = 6, kMiddleArea = 8, kRightArea = 7 };
    enum Reaction : int { kNoReaction, kAnger, kPain };
    enum Opening : int { kNotTold, kPlays, kOver };

    TimeController m_StateTimer;
    TimeController m_WaitTimer;  ///< before the next attack
    int m_eReaction = kAnger;    ///< waits until he is idle; he comes with a roar
    Opening m_eOpening = kNotTold;
    int m_nWalkNode = 1001;  ///< he goes there
    int m_nLastNode = 1001;
    int m_nArea = kMiddleArea;  ///< he looks there
    LTVector m_vTurnTo;
    float m_fTurnRate = 0;        ///< degrees a second; below 0: to his left
    float m_fOverloadHealth = 0;  ///< share of his health from which on he uses the overload ray

    /// In the order of the scripts' percentages, see uranus_controller.cpp.
    struct Choice {
        std::array<int, 2> percents{};  ///< how often it comes while he is strong, and when he is weak
        float coolTime = 0;             ///< seconds
        TimeController coolDown;
    };
    std::array<Choice, 6> m_Choices;

    Uranus_HeadLaser m_HeadLaser;
    Uranus_OverloadRay m_OverloadRay;
    Uranus_TentacleLaser m_TentacleLaser;
    Uranus_ActionBreath m_Breath;
    Uranus_Missile m_Missile;
    Uranus_Earthquake m_Earthquake;
};

class UranusController : public WithLife<AI3ObjectController, UranusMind> {
public:
    explicit UranusController(Uranus* owner);

    using FSM::Reset;
    using WithLife::Reset;
    using WithLife::Update;
    bool Init() override;
    void Reset() override;
    void Update() override;
    void Update(float seconds) override;  ///< the machine's: only while he lives
    void AddDamage(HOBJECT attacker, int amount) override;

    void TellBreath(HCLIENT client) const;  ///< to one who has joined in the middle of it

    // --- For his attacks

    /// Turns on for this frame. True once he looks there, and for no direction at all. Heights don't count.
    bool Turn(const LTVector& direction, float rate);
    float GetTurnRate(const LTVector& direction, bool left) const;  ///< to be there in three seconds
    float GetTurnTo(const LTVector& direction) const;               ///< degrees the short way, below 0 to his left
    void ShowTurn(float rate) const;

    template <class... Values>
    void Tell(State attack, const Values&... values) const {
        AnnounceSkillStep(Monster(), static_cast<int>(attack), values...);
    }
    /// As `StrikePlayers`, without those whom nothing can hit now.
    template <class Fits>
    bool Strike(const MonsterStrike& strike, Fits&& fits) const {
        return StrikePlayers(Monster(), strike,
                             [&](CCharacter& player) { return player.CanBeTargeted() && fits(player); });
    }
    void DamageRideTowers(const char* value) const;  ///< by so much as the scripts say
    float GetBonus(const char* attack) const;        ///< of the match's grade
    static const AI3EventVolumeRegistry& GetVolumes();
    LTVector GetWayTo(Area area) const;  ///< zero where the level hasn't got it

private:
    template <class Attack>
    void DefineAttack(State state, Attack& attack, State next, std::uint32_t wait = 1000);
    void GoTo(State state, std::uint32_t wait = 1000);  ///< ms until he may attack

    void BeginReaction();
    void UpdateReaction();
    void TellReaction() const;
    void UpdateWalk();
    void EndWalk();
    void ChooseArea();
    void ChooseAttack();
};
