/*
 * Builds one tower or armoured car for a place in the level and gives it its settings. OnPrecreate
 * reads the level's properties, then lets the host's table replace the tuning if it has a row for
 * the map. Once all objects exist, SpawnTower picks the class by group and map kind, creates it
 * and ties it to its two volumes. The tower reads team and tuning from here, so both have to be
 * final before it is created.
 */
#include "modes/wave/structures/tower_factory.h"

#include "data/host_tables.h"
#include "engine/host_table.h"
#include "modes/wave/creeps/creep_volume.h"
#include "modes/wave/structures/tower.h"
#include "modes/wave/structures/turret_volume.h"
#include "shell/choices.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/utils.h"
#include "world/object_property.h"

namespace {

constexpr TowerTuning kDefault;

constexpr PropertyDef kProperties[] = {
    Text("TurretClassName"),  // this and the next two: for the level editor alone
    Real("RespawnTime"),
    LongInt("RespawnCount", 1),
    LongInt("Team"),
    Text("MapKind", "Nangpa_La", kPropertyChoices),
    Text("TurreType", "Normal_Group1", kPropertyChoices),
    Text("Volume", "", kPropertyObject),       // where the players of its team recover
    Text("CreepVolume", "", kPropertyObject),  // where a creep may come once the tower is destroyed
    Real("AttackRange", kDefault.m_fAttackRange),
    Real("Damage", kDefault.m_fDamage),
    Real("AIDamage", kDefault.m_fAIDamage),
    Real("AttackInterval", kDefault.m_fAttackInterval),
    Real("Health", kDefault.m_fHealth),
    Real("RecoveryHP", kDefault.m_fRecovery),
};

constexpr PropertyChoices kChoices[] = {{"TurreType", kTowerGroups}, {"MapKind", kTowerMapKinds}};

struct WaveTowerFactoryPlugIn : ChoicePlugin {
    WaveTowerFactoryPlugIn() : ChoicePlugin(kChoices) {}
};

// Places 0 and 1 are towers, and the tier is the place plus 1, so a car gets tier 3.
constexpr int kArmouredCar = 2;  // in kTowerGroups

/// The object of that class, reported when it is none.
template <class Volume>
Volume* FindVolume(const std::string& name, HOBJECT asker) {
    const HOBJECT object = FindObjectByName(name, asker);
    auto* const volume = FindObject<Volume>(object);
    // A name that finds no object is passed over in silence; the log only tells of an object of
    // the wrong class.
    if (object && !volume)
        PrintLog(PrintLevel::Error, "%s: \"%s\" is no volume of the right class", g_pServer->ObjectName(asker), name);
    return volume;
}

}  // namespace

bool ReadTowerTuning(TowerGroup group, TowerTuning& tuning) {
    const HostTable* const table = g_pServer->GetHostTable(kWaveTowerTable);
    const HostRow row = table ? table->FindRowByKeyPair(GetCurrentMapIndex(), static_cast<int>(group)) : HostRow();
    // Without a table, or a row for this map and group, tuning is left as it was.
    if (!row) return false;
    tuning = {.m_fAttackRange = row.Real(2),
              .m_fDamage = row.Real(3),
              .m_fAIDamage = row.Real(4),
              .m_fAttackInterval = row.Real(5),
              .m_fHealth = row.Real(6),
              .m_fRecovery = row.Real(7)};
    return true;
}

void WaveTowerFactory::OnPrecreate(ObjectCreateInfo& info, bool /*isFromLevel*/) {
    info.Read("Team", m_nTowerTeam);
    std::string group;
    info.Read("TurreType", group);
    m_nTowerGroup = FindChoice(kTowerGroups, group);
    info.Read("MapKind", m_MapKind);
    info.Read("Volume", m_TurretVolume);
    info.Read("CreepVolume", m_CreepVolume);
    info.Read("AttackRange", m_Tuning.m_fAttackRange);
    info.Read("Damage", m_Tuning.m_fDamage);
    info.Read("AIDamage", m_Tuning.m_fAIDamage);
    info.Read("AttackInterval", m_Tuning.m_fAttackInterval);
    info.Read("Health", m_Tuning.m_fHealth);
    info.Read("RecoveryHP", m_Tuning.m_fRecovery);
    // A row replaces all six values read above, not single ones. Groups other than the car's take
    // the Tower row, an unknown one too, but SpawnTower then builds nothing.
    ReadTowerTuning(m_nTowerGroup == kArmouredCar ? TowerGroup::ArmouredCar : TowerGroup::Tower, m_Tuning);
    if (m_nTowerGroup < 0) PrintLog(PrintLevel::Error, "%s: there is no TurreType \"%s\"", info.name, group);
}

void WaveTowerFactory::OnAllObjectsCreated() {
    // Not earlier, since the volumes are looked up by name and have to exist.
    SpawnTower();
    WaveObject::OnAllObjectsCreated();
}

void WaveTowerFactory::SpawnTower() {
    if (m_nTowerGroup < 0) return;
    const bool isOneWay = m_MapKind == "OneWay";
    const char* const className = m_nTowerGroup == kArmouredCar
                                      ? (isOneWay ? "Wave_OneWayHummerTower" : "Wave_HummerTower")
                                      : (isOneWay ? "Wave_OneWayTower" : "Wave_Tower");
    // An object that can't be created, or is no WaveTurret, gives null here, and the factory stays
    // without a tower. The tower finds its way back to this factory by userValue.
    auto* const tower = dynamic_cast<WaveTurret*>(g_pServer->CreateObject(
        g_pServer->FindClass(className),
        {.position = FindStructureGround(GetPosition()), .rotation = GetRotation(), .userValue = m_hObject.id}));
    if (!tower) return;
    m_hTower = tower->m_hObject;
    tower->m_nTier = m_nTowerGroup + 1;
    if (auto* const volume = FindVolume<CTurretVolume>(m_TurretVolume, m_hObject)) tower->SetTurretVolume(*volume);
    if (auto* const volume = FindVolume<CCReepVolume>(m_CreepVolume, m_hObject)) tower->SetCreepVolume(*volume);
}

REGISTER_CLASS(WaveTowerFactory, kProperties, MakePlugin<WaveTowerFactoryPlugIn>);
