/*
 * Puts script values of the elites over those of the monsters and weapons they derive from.
 * Loading runs in two passes: the base class reads its usual values, then the entries under the
 * elite's name overwrite them, so the base call has to come first. Monsters name their weapon by a
 * string, and the gun its projectile, which is why these classes are registered although nothing
 * outside can name them as types.
 */
#include "modes/defence/monsters/elites.h"

#include "protocol/game_objects.h"
#include "script/script_host.h"
#include "shell/class_registration.h"

REGISTER_CLASS(EliteBigCrawler);
REGISTER_CLASS(EliteCrawler);
REGISTER_CLASS(EliteDemolisher);
REGISTER_CLASS(EliteDisaster);
REGISTER_CLASS(EliteEnergySpeater);
REGISTER_CLASS(EliteSparkMole);
REGISTER_CLASS(EliteStagger);

void EliteDemolisher::LoadKindRecord() {
    Elite::LoadKindRecord();
    ReadSkillValues("EliteDemolisher");
}

void EliteDisaster::LoadKindRecord() {
    Elite::LoadKindRecord();
    // Entries without a third value leave what Disaster has loaded. The time differs: if it is
    // missing it becomes 0, a rage without end, and not the time of the usual Disaster.
    ReadScriptValues({{"EliteDisaster_ActiveBerserkHPRate", &m_fActiveBerserkHPRate},
                      {"EliteDisaster_BerserkTime", &m_fBerserkTime, 0},
                      {"EliteDisaster_BerserkSpeed", &m_fBerserkSpeed},
                      {"EliteDisaster_BerserkDefense", &m_fBerserkDefense}});
}

// --- Their claws differ in the damage only

namespace {

/// The script values "EliteCrawler_Weapon_Damage1" and so on take the place of the usual damages.
template <class Weapon>
class EliteClaws : public Weapon {
public:
    explicit EliteClaws(const char* kind) : m_szKind(kind) {}

    void LoadTuning() override {
        Weapon::LoadTuning();
        // ReadDamages comes from a template parameter, so the compiler finds it only through
        // this->.
        this->ReadDamages(m_szKind);
    }

private:
    // Only the pointer is kept, so the name must outlive the weapon. String literals, as used
    // below, do.
    const char* m_szKind;
};

struct EliteBigCrawlerWeapon : EliteClaws<BigCrawlerWeapon> {
    EliteBigCrawlerWeapon() : EliteClaws("EliteBigCrawler") {}
};
REGISTER_CLASS(EliteBigCrawlerWeapon);

struct EliteCrawlerWeapon : EliteClaws<CrawlerWeapon> {
    EliteCrawlerWeapon() : EliteClaws("EliteCrawler") {}
};
REGISTER_CLASS(EliteCrawlerWeapon);

struct EliteDisasterWeapon : EliteClaws<DisasterWeapon> {
    EliteDisasterWeapon() : EliteClaws("EliteDisaster") {}
};
REGISTER_CLASS(EliteDisasterWeapon);

struct EliteSparkMoleWeapon : EliteClaws<SparkMoleWeapon> {
    EliteSparkMoleWeapon() : EliteClaws("EliteSparkMole") {}
};
REGISTER_CLASS(EliteSparkMoleWeapon);

struct EliteStaggerWeapon : EliteClaws<StaggerWeapon> {
    EliteStaggerWeapon() : EliteClaws("EliteStagger") {}
};
REGISTER_CLASS(EliteStaggerWeapon);

struct EliteDemolisherWeapon : EliteClaws<DemolisherWeapon> {
    // The base weapon is built with its default kind "Demolisher". The name given here reaches
    // ReadDamages alone.
    EliteDemolisherWeapon() : EliteClaws("EliteDemolisher") {}
};
REGISTER_CLASS(EliteDemolisherWeapon);

// --- The gun

struct EliteEnergySpeaterGun : EnergySpeaterGun {
    const char* GetProjectileClass() const override { return "EliteEnergySpeaterProjectile"; }
    void LoadTuning() override {
        EnergySpeaterGun::LoadTuning();
        // A missing value keeps what "Speater" gave, except for the range: its entry has a default
        // of 0, which replaces the usual range.
        ReadGunValues("EliteSpeater");
    }
};
REGISTER_CLASS(EliteEnergySpeaterGun);

struct EliteEnergySpeaterProjectile : EnergySpeaterProjectile {
    EliteEnergySpeaterProjectile() { m_nObjectKind = kObjectEliteEnergySpeaterProjectile; }
};
REGISTER_CLASS(EliteEnergySpeaterProjectile);

}  // namespace
