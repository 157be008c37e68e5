/*
 * Keeps the health of the wall cores and passes it on to the rule and the clients. OnHit lowers it
 * and tells the rule at once, while OnUpdate gathers the changes through m_bChanged, sends them to
 * the clients and reports a core that is gone. Each change also renews the creation message, so
 * that it carries the current health.
 */
#include "modes/tower_canyon/defense_core.h"

#include "character/damage.h"
#include "protocol/object_messages.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr std::uint32_t kUserFlagsAtStart = 0xF0000000, kUserFlagsWhenLost = 1;

class AI3WallCore1 : public AI3DefenseCore {
public:
    AI3WallCore1() { m_strScriptClass = "AI3WallCore1"; }
};

class AI3WallCore2 : public AI3DefenseCore {
public:
    // The kind is set here too, since the base class starts as the first wall core.
    AI3WallCore2() {
        m_strScriptClass = "AI3WallCore2";
        m_nKind = kObjectSecondWallCore;
    }
};

}  // namespace

REGISTER_CLASS(AI3DefenseCore);
REGISTER_CLASS(AI3WallCore1);
REGISTER_CLASS(AI3WallCore2);

void AI3DefenseCore::OnPrecreate(ObjectCreateInfo& info, bool) {
    constexpr float kFirstUpdate = 0.001f;
    info.objectType = ObjectType::Model;
    info.flags = kFlagSolid;
    info.modelFile = "Models/character/AI_Boss_Arena/AI_PoisonScorpion_Tail.ltb";
    info.nextUpdate = kFirstUpdate;
}

void AI3DefenseCore::OnAllObjectsCreated() {
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindCore, kKindCore);
    // A core without a script class keeps a health of 0: OnHit ignores it, and HasFallen() stays
    // false because that needs a maximum above 0.
    if (!m_strScriptClass.empty())
        ReadScriptClassValues(m_strScriptClass, {{"Health", &m_fMaxHealth, 0.0f}, {"Radius", &m_fRadius, 0.0f}});
    m_fHealth = m_fMaxHealth;
    g_pCommon->SetFlags(m_hObject, FlagWord::User, kUserFlagsAtStart, kUserFlagsAtStart);
    SetCreateMessage();
    // Told last, when health, radius and creation message are ready for the rule to use.
    TellRule(Pack(WallCoreAddedMessage{.m_nKind = static_cast<std::uint16_t>(m_nKind)}), m_hObject);
}

void AI3DefenseCore::Restore() {
    m_bChanged = false;
    // The full mask also takes away the mark of ShowAsLost. This comes before the health check,
    // since an undamaged core may have been shown as lost.
    g_pCommon->SetFlags(m_hObject, FlagWord::User, kUserFlagsAtStart, ~0u);
    if (m_fHealth == m_fMaxHealth) return;
    m_fHealth = m_fMaxHealth;
    SetCreateMessage();
    SendHealth();
}

void AI3DefenseCore::ShowAsLost() const { g_pCommon->SetFlags(m_hObject, FlagWord::User, kUserFlagsWhenLost, ~0u); }

void AI3DefenseCore::OnHit(HOBJECT, const DamageStruct& hit) {
    // A core at 0 takes no more hits, so its end is reported once until Restore. The negated
    // comparison also turns away a damage that is not a number.
    if (m_fHealth <= 0 || !(hit.m_fDamageAmount > 0)) return;
    m_fHealth = std::max(m_fHealth - hit.m_fDamageAmount, 0.0f);
    m_bChanged = true;
    TellRule(Pack(kObjectMessageWallCoreHit), m_hObject);
}

/// Several hits make one notice.
void AI3DefenseCore::OnUpdate() {
    constexpr float kInterval = 0.2f;
    // Each update has to ask for the next one, even when there is nothing to send.
    g_pServer->SetNextUpdate(m_hObject, kInterval);
    if (!m_bChanged) return;
    m_bChanged = false;
    SetCreateMessage();
    SendHealth();
    if (m_fHealth <= 0) TellRule(Pack(WallCoreGoneMessage{.m_nKind = static_cast<std::uint16_t>(m_nKind)}), m_hObject);
}

void AI3DefenseCore::SetCreateMessage() const {
    MessageWriter message = Pack(MSG_SC_GAMEOBJECT_CREATE);
    message.WriteBits(static_cast<std::uint32_t>(m_nKind), 16);
    message.WriteObject(m_hObject);
    message.WriteFloat(m_fMaxHealth);
    message.WriteFloat(m_fHealth);
    message.WriteString(g_pServer->ObjectName(m_hObject));
    SetCreationMessage(message);
}

void AI3DefenseCore::SendHealth() const {
    MessageWriter message = Pack(MSG_SC_GAMEOBJECT_MESSAGE);
    message.WriteBits(static_cast<std::uint32_t>(m_nKind), 16);
    message.WriteObject(m_hObject);
    message.WriteFloat(m_fHealth);
    SendToClient(message, {});
}
