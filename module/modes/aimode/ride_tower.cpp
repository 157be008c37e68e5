/*
 * Keeps a list of the ride towers that exist: the constructor enters a tower, the destructor takes
 * it out. The lookups and both sweeps over health walk this list, so they need no search through
 * the engine's objects. A tower is idle while its m_nPlayer is -1.
 */
#include "modes/aimode/ride_tower.h"

#include "protocol/message_class.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>
#include <vector>

namespace {

constexpr PropertyDef kAreaProperties[] = {
    Vector("Dims", {}, kPropertyBox),
};

std::vector<AIRideTower*>& Towers() {
    static std::vector<AIRideTower*> towers;
    return towers;
}

template <class Condition>
AIRideTower* FindTower(Condition condition) {
    const auto found = std::ranges::find_if(Towers(), condition);
    return found != Towers().end() ? *found : nullptr;
}

}  // namespace

REGISTER_CLASS(AIRideTower);
REGISTER_CLASS(AIRideTowerArea, kAreaProperties);

AIRideTower::AIRideTower() { Towers().push_back(this); }
AIRideTower::~AIRideTower() { std::erase(Towers(), this); }

// The creation data is changed before the base class gets the message, so the base already sees
// the model type and the flags.
std::uint32_t AIRideTower::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::PreCreate) {
        auto& info = *static_cast<ObjectCreateInfo*>(data);
        info.objectType = ObjectType::Model;
        info.flags |= kFlagVisible | kFlagSolid;
    }
    if (message == EngineMessage::InitialUpdate)
        g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindRideTower, kKindRideTower);
    return BaseClass::EngineMessageFn(message, data, value);
}

AIRideTower* FindRideTower(HOBJECT object) {
    return FindTower([=](const AIRideTower* tower) { return tower->m_hObject == object; });
}

AIRideTower* FindRideTowerOf(int slot) {
    // Idle towers hold -1, so without this check a slot of -1 would find the first idle tower.
    return slot < 0 ? nullptr : FindTower([=](const AIRideTower* tower) { return tower->m_nPlayer == slot; });
}

void ChargeIdleRideTowers() {
    for (AIRideTower* const tower : Towers()) {
        // Full towers are skipped too, so a notice goes out only for one whose health really
        // rises.
        if (tower->m_nPlayer != -1 || tower->m_fHealth >= AIRideTower::kFullHealth) continue;
        tower->m_fHealth = AIRideTower::kFullHealth;
        MessageWriter notice = Pack(MSG_SC_AIMODE_RIDETOWER_CHARGE_ACK);
        notice.WriteObject(tower->m_hObject);
        SendToClient(notice, {});
    }
}

void DamageAllRideTowers(int amount) {
    // A tower with 30 left that takes 50 ends at 0, not at -20.
    for (AIRideTower* const tower : Towers())
        tower->m_fHealth = std::clamp(tower->m_fHealth - static_cast<float>(amount), 0.0f, AIRideTower::kFullHealth);
}
