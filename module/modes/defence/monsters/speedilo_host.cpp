/*
 * Defines a claw monster that can speed up for a while: its weapon table, its centre offset and
 * the values it loads.
 */
#include "modes/defence/monsters/speedilo_host.h"

#include "data/weapon_ids.h"
#include "shell/class_registration.h"

REGISTER_CLASS(SpeediloHost);
REGISTER_CLASS(SpeediloHostWeapon);

SpeediloHostWeapon::SpeediloHostWeapon()
    : ClawWeapon({.kind = "SpeediloHost",
                  .attacks = {{"M-combo1", kAnimAttack}, {"M-combo1", kAnimAttack}},
                  .damageRange = 400}) {
    // An inherited member can't stand in the initializer list, so it is set once ClawWeapon has
    // been built.
    m_nHitWeaponId = kSpeediloClaws;
}

SpeediloHost::SpeediloHost() {
    m_strTypeName = "SpeediloHost";
    m_vCenterOffset = {0, 100, 0};
}

std::unique_ptr<AIObjectController> SpeediloHost::CreateController() {
    return std::make_unique<SpeediloHostController>(this);
}

void SpeediloHost::LoadKindRecord() {
    SpeedBurstMonster::LoadKindRecord();
    ReadKindValues("SpeediloHost");
    ReadScriptValues({{"SpeediloHost_SearchCharacterRange", &m_fSearchRange, 10, kCentimetres}});
    // Read before the grade scale, like the other values under this kind's name.
    m_Burst.ReadTuning("SpeediloHost");
    ApplyGradeScale();
}
