// Where racers pass: the gates of a course, from which they start again after a death.
#pragma once

#include "world/pass_list.h"
#include "world/volume.h"

#include <string>
#include <vector>

/// Counts once for each person.
class RacerVolume : public WaveVolume {
public:
    bool CanEnter(HOBJECT object) override { return IsLivingUser(object) && !m_Passers.Has(object); }
    bool KeepInside(HOBJECT object) override;
    void OnEnter(HOBJECT object, float force) override;

    virtual void OnPass(HOBJECT racer) = 0;

    PassList m_Passers;
};

class CCheckPointVolume : public RacerVolume {
public:
    void ReadProp(ObjectCreateInfo& info) override;
    void OnAllObjectsCreated() override;
    void OnPass(HOBJECT racer) override;

    void MixStartPoints();     ///< at the start of a match: none has been taken
    HOBJECT PickStartPoint();  ///< each one before any comes again; null for none

private:
    std::int32_t m_nBonus = 0;
    std::vector<std::string> m_StartNames;
    std::vector<HOBJECT> m_StartPoints;
    std::size_t m_nNext = 0;
};

bool HasFinishLine();  ///< the level
