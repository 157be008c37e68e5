#include "bots/weapon_models.h"

#include "data/weapon_bute.h"
#include "engine/object.h"
#include "shell/globals.h"

#include <map>
#include <string>

namespace {

std::map<std::uint16_t, HOBJECT> g_Models;  ///< by weapon id

}  // namespace

HOBJECT GetOrCreateWeaponModel(std::uint16_t weaponId) {
    const auto known = g_Models.find(weaponId);
    if (known != g_Models.end()) return known->second;
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (!weapon) return {};
    ObjectCreateInfo info;
    info.objectType = ObjectType::Model;
    info.flags = 0x40;
    info.modelFile = weapon->ModelFileName.View();
    if (info.modelFile.find('.') == std::string::npos) info.modelFile += ".ltb";
    const BaseClass* const model = g_pServer->CreateObject(g_pServer->FindClass("BaseClass"), info);
    return g_Models[weaponId] = model ? model->m_hObject : HOBJECT{};
}

void ForgetWeaponModels() { g_Models.clear(); }

void RemoveWeaponModels() {
    for (const auto& [weaponId, model] : g_Models) g_pServer->RemoveObject(model);
    g_Models.clear();
}
