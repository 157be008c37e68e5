// The seven kinds of sheep. Some change the fight of whoever has them.
#pragma once

#include "modes/arcade/gathering/sheep_base.h"

enum SheepKind : int {
    kSheepNormal = 0,
    kSheepScary = 1,  ///< a weapon of its own, and less damage
    kSheepRecovery = 2,
    kSheepSafeGuard = 3,
    kSheepStealth = 4,  ///< nobody sees on the map where its carrier is
    kSheepGold = 5,
    kSheepCurse = 6,  ///< for all who have more points than the one who takes it
    kSheepKinds = 7,
};

class Sheep : public CSheepBase {
public:
    explicit Sheep(SheepKind kind) : m_eKind(kind) {}
    int GetKind() const override { return m_eKind; }
    void ReadTuning() override;

    virtual void OnCarrierKills() {}

private:
    const SheepKind m_eKind;
};

const char* GetSheepClass(int kind);  ///< a normal one for an unknown kind
