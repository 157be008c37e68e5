// Monsters that run faster for a while after each hit. A part of a kind's life:
//
//     class Sprinter : public WithLife<AI2ServerObject, SpeedBurstLife> { …
//     void LoadKindRecord() override { … m_Burst.ReadTuning("Sprinter"); ApplyGradeScale(); }
//     void OnHit(const DamageStruct&, bool) override { m_Burst.Start(); }
//     void OnUpdate(float) override { m_Burst.Apply(*this); }
#pragma once

#include "modes/defence/monsters/common/avenger.h"
#include "shell/timers.h"

#include <string>

class SpeedBurst {
public:
    /// "Sprinter_AccelationTime" and "Sprinter_AccelationRate". `fromStart`: it runs fast until its first hit, too.
    void ReadTuning(const std::string& kind, bool fromStart = true);
    void Start();
    void Apply(AIServerObject& monster);  ///< its own rate takes the place of all others, also of the grade's

    float m_fTime = 1;  ///< seconds
    float m_fRate = 1;

private:
    TimeController m_Timer;
    bool m_bActive = false;
};

struct SpeedBurstLife {
    SpeedBurst m_Burst;
};

class SpeedBurstMonster : public WithLife<Avenger, SpeedBurstLife> {
public:
    void OnUpdate(float seconds) override;
    void OnHit(const DamageStruct& hit, bool isTaken) override;
};
