// What the creeps give the team that has won them.
#pragma once

#include "modes/wave/creeps/creep.h"

#include <memory>

/// `kind` is a CreepWeapon, but not kCreepRandom.
std::shared_ptr<WaveCreep> MakeWaveCreep(int kind, CCReepVolume& volume, bool repeats, const CreepDelays& delays);

/// The weapon that belongs to the volume.
class WaveCreepMortar : public WaveCreep {
public:
    using WaveCreep::WaveCreep;
    void OnDominated(ScoreWaveCreepState& score) override;
};

/// Stronger soldiers.
class WaveCreepBuff : public WaveCreep {
public:
    using WaveCreep::WaveCreep;
    void OnDominated(ScoreWaveCreepState& score) override;
    void OnDestoryed() override;
    void SendPauseDestroy(float elapsed, float duration) const override;

private:
    std::uint32_t m_nTeamBuff = 0;
};

/// One that gives something at once, and shows a marker for a while.
class WaveCreepGift : public WaveCreep {
public:
    using WaveCreep::WaveCreep;
    ~WaveCreepGift() override;
    void OnDominated(ScoreWaveCreepState& score) final;
    void OnEndScore() override;

protected:
    struct Marker {
        const char* m_Model;
        const char* m_Skin;
        float m_fDepth;  ///< below the volume
    };
    virtual Marker GetMarker() const = 0;
    virtual void Give() = 0;

private:
    void CreateMarker();
    void RemoveMarker();

    HOBJECT m_hMarker;
};

class WaveCreepArmor : public WaveCreepGift {
    using WaveCreepGift::WaveCreepGift;
    Marker GetMarker() const override;
    void Give() override;
};

/// An air strike.
class WaveCreepLaptop : public WaveCreepGift {
    using WaveCreepGift::WaveCreepGift;
    Marker GetMarker() const override;
    void Give() override;
};

/// Full health.
class WaveCreepMedical : public WaveCreepGift {
    using WaveCreepGift::WaveCreepGift;
    Marker GetMarker() const override;
    void Give() override;
};
