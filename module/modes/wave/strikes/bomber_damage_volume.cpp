// A shelter: whoever is inside isn't hurt by air strikes.

#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "modes/wave/damage_observers.h"
#include "shell/class_registration.h"
#include "world/volume.h"

// Works by watching damage: whoever enters gets this volume as an observer, and loses it on
// leaving.
class CBomberDamageVolume : public WaveVolume, public DamageObserver {
public:
    bool CanEnter(HOBJECT object) override { return FindCharacterById(object) != nullptr; }

    // Unregisters what is no longer a character by itself, without counting on OnLeave.
    bool KeepInside(HOBJECT object) override {
        if (FindCharacterById(object)) return true;
        DamageObserverRegistry::GetInstance().Unregister(object, *this);
        return false;
    }

    void OnEnter(HOBJECT object, float /*force*/) override {
        DamageObserverRegistry::GetInstance().Register(object, *this);
    }
    void OnLeave(HOBJECT object) override { DamageObserverRegistry::GetInstance().Unregister(object, *this); }

    // Changes the hit in place: an air strike of 500 becomes 0, while other damage types keep
    // their amount.
    void OnDamaged(BaseClass* /*victim*/, HOBJECT /*attacker*/, DamageStruct& hit) override {
        if (hit.m_eDamageType == kDamageAirStrike) hit.m_fDamageAmount = 0;
    }
};

REGISTER_CLASS(CBomberDamageVolume);
