// Damage sites of the tower that go on and off during a level.
#pragma once

class AI3RiveRarivDamageZoneSystem {
public:
    void Init();  ///< finds the level's sites and reads the scripts
    void ArmLevel(int level);
    void Update();
};
