/*
 * Keeps one model object for each weapon id and reads from its animations the times of the
 * "KnifeAttack" keys. The first question about a weapon creates the model, and the first about an
 * animation stores its times. Returned spans point into that store, so they end when either
 * function at the bottom clears it.
 */
#include "bots/weapon_models.h"

#include "data/weapon_bute.h"
#include "engine/object.h"
#include "shell/globals.h"

#include <functional>
#include <map>
#include <string>
#include <vector>

namespace {

struct WeaponModel {
    HOBJECT m_hObject;
    std::map<std::string, std::vector<std::uint32_t>, std::less<>> m_Strikes;  ///< by animation
};
std::map<std::uint16_t, WeaponModel> g_Models;  ///< by weapon id

HOBJECT CreateModel(std::uint16_t weaponId) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    if (!weapon) return {};
    ObjectCreateInfo info;
    info.objectType = ObjectType::Model;
    info.flags = 0x40;
    info.modelFile = weapon->ModelFileName.View();
    if (info.modelFile.find('.') == std::string::npos) info.modelFile += ".ltb";
    const BaseClass* const model = g_pServer->CreateObject(g_pServer->FindClass("BaseClass"), info);
    return model ? model->m_hObject : HOBJECT{};
}

}  // namespace

std::span<const std::uint32_t> GetStrikeTimes(std::uint16_t weaponId, std::string_view animation) {
    const auto [model, isNew] = g_Models.try_emplace(weaponId);
    if (isNew) model->second.m_hObject = CreateModel(weaponId);
    auto& [object, strikes] = model->second;
    if (const auto known = strikes.find(animation); known != strikes.end()) return known->second;
    const int index = g_pModel->FindAnimation(object, animation);
    // The entry is made before the result is known, so an animation that doesn't exist is
    // remembered as an empty list.
    auto& times = strikes[std::string(animation)];
    if (index != -1) times = g_pModel->KeyTimes(object, index, "KnifeAttack");
    return times;
}

void ForgetWeaponModels() { g_Models.clear(); }

void RemoveWeaponModels() {
    // The handles are held only here, so the objects must go before the map is cleared.
    for (const auto& [weaponId, model] : g_Models) g_pServer->RemoveObject(model.m_hObject);
    g_Models.clear();
}
