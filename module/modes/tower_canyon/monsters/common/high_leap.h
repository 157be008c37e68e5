// Beasts that leap high over the middle of the floor, fly after their target there, and come down on players.
#pragma once

#include "modes/tower_canyon/monsters/common/corpse_fall.h"
#include "modes/tower_canyon/server_object.h"

#include <string>

struct HighLeapLife {
    enum LeapStep {  // as the clients hear it
        kOnGround,
        kRises,
        kFlies,
        kComesDown,
        kIsKnockedDown,
        kLiesGroggy,
        kLands,
        kGetsUp,
    } m_eLeap = kOnGround;
    TimeController m_LeapPause;  ///< before the next one
    TimeController m_LeapTimer;  ///< how long it flies, or lies there
    TimeController m_ShortestFlight;
    LTVector m_vApex;
    std::uint32_t m_nLeapClock = 0;  ///< when it began to rise
    CorpseFall m_CorpseFall;

    // Of its scripts, in seconds and centimetres.

    float m_fLeapPause = 0;
    float m_fLongestFlight = 0;
    float m_fShortestFlight = 0;  ///< before that nobody below ends it
    float m_fGroggyTime = 0;
    float m_fLandingDamage = 0;
    float m_fLandingRange = 0;
    float m_fLeapRange = 0;    ///< so far it looks for players below
    float m_fCentreRange = 0;  ///< so far from the middle of the floor it leaps and flies
    int m_nKnockDownDamage = 0;
};

class HighLeaper : public WithLife<AI3ServerObject, HighLeapLife> {
public:
    struct Style {
        float height;            ///< cm that it rises
        std::uint32_t riseTime;  ///< ms
        float restHeight;        ///< cm over the middle of the floor, where its corpse comes to rest
        bool landsFarAhead;      ///< when nobody was below all the time; else just where it is
    };
    explicit HighLeaper(const Style& style) : m_Style(style) {}

    void Update() override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void DelayedAttack(AIWeapon* weapon) override;  ///< no blow lands while it does something else

    // In the air it moves along its path, high above it. It stops where the middle of the floor ends.

    void SetVelocityToward(const LTVector& point, float speed) override;
    bool StepAlongPath(bool& arrived, LTVector& arrivedAt) override;
    void ResendVelocity() override;
    bool FollowPath(const LTVector& target, bool* reachesTarget = nullptr) override;
    LTVector FindGroundPoint(const LTVector& point, bool objectsFirst, bool* found = nullptr) override;
    bool UpdateSpawnMovement() override;
    virtual bool CanMove();

protected:
    /// "BigleapRange" and the like: members of that script class, or without one values with the prefix.
    void ReadLeapValues(const std::string& scriptClass, const std::string& prefix = {});
    bool IsNearCentre(const LTVector& place, float margin = 0) const;
    void BeginLeap(const LTVector& from);
    void EnterLeapStep(LeapStep step);
    void ComeDownAt(const LTVector& place);
    float GetRestHeight() const;

    virtual bool IsUsingSkill() const { return m_eLeap != kOnGround; }
    virtual void TellLeapStep() = 0;  ///< to all clients
    virtual void OnFlightBegins() {}
    virtual void OnFlight() {}
    virtual void OnLeapOver() {}
    virtual float GetLandingDamage() { return m_fLandingDamage; }

private:
    void UpdateLeap();
    void Rise();
    void Fly();
    LTVector ChooseLanding(bool isAbovePlayer);
    void ComeDown();
    void Strike();
    void EndLeap();

    const Style m_Style;
};
