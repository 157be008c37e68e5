/*
 * Keeps a piece of the level either in place or broken, and passes changes on to its linked
 * objects. Hits add up in ApplyDamage until they reach the armor; then Break hides the piece and
 * NotifyLinks sends each link its order. Those orders come in through ObjectMessageFn, so one link
 * can drive the next. Two things describe the state: m_nDamage equal to m_nArmor means broken,
 * while the visible flag decides whether the navigation mesh is open. Break and Restore change
 * both together.
 */
#include "world/breakable_link.h"

#include "ai/level/map_object_registry.h"
#include "character/senders.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/monster_notices.h"
#include "protocol/object_messages.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "world/object_property.h"

#include <utility>

namespace {

// EngineMessageFn reads the values by these names, so a name has to change in both places.
constexpr PropertyDef kProperties[] = {
    Text("DamageableFlag", "Damageable All", kPropertyChoices),
    LongInt("Armor"),
    Text("SoundName"),
    Text("EffectObject", "", kPropertyObject),
    Text("ResetObject", "", kPropertyObject),
    Text("HideObject", "", kPropertyObject),
    LongInt("IndexForAINavigator", -1),
};

constexpr PropertyChoices kChoices[] = {{"DamageableFlag", kDamageableFlags}};

struct CBreakableLinkPlugin : ChoicePlugin {
    CBreakableLinkPlugin() : ChoicePlugin(kChoices) {}
};

}  // namespace

REGISTER_CLASS(BreakableLink, kProperties, MakePlugin<CBreakableLinkPlugin>);

BreakableLink::BreakableLink() = default;

BreakableLink::~BreakableLink() {
    // This also runs for links that were never added, as only those that the AI can damage are.
    if (g_pAIMapObjectRegistry) g_pAIMapObjectRegistry->RemoveAITarget(this);
}

std::uint32_t BreakableLink::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::PreCreate) {
        auto& info = *static_cast<ObjectCreateInfo*>(data);
        info.objectType = ObjectType::WorldModel;
        info.flags |= 0x2 | kFlagVisible | kFlagSolid;
        // An object created in another way has no level properties and keeps the defaults of its
        // members, with an armor of 0.
        if (value == kCreatedFromLevel) {
            info.modelFile = info.name;  // the level keeps its brushes by name
            ReadDamageableFlag(info, m_nDamageable);
            std::int32_t armor = 0;
            info.Read("Armor", armor);
            m_nArmor = static_cast<std::uint32_t>(armor);
            info.Read("SoundName", m_sSound);
            info.Read("EffectObject", m_sEffectObject);
            info.Read("ResetObject", m_sResetObject);
            info.Read("HideObject", m_sHideObject);
            info.Read("IndexForAINavigator", m_nPolygonGroup);
        }
    } else if (message == EngineMessage::AllObjectsCreated) {
        OnAllObjectsCreated();
    }
    // The parent comes last, so at PreCreate it gets the info with type, flags and model filled
    // in.
    return ::BaseClass::EngineMessageFn(message, data, value);
}

void BreakableLink::OnAllObjectsCreated() {
    if (g_pRoundMgr) g_pRoundMgr->RegisterRoundStartObject(m_hObject);
    if (m_nDamageable & kDamageableByAI) g_pAIMapObjectRegistry->AddAITarget(kAITargetBreakableLink, this);
    // Names are looked up only now because a linked object may be created after this one.
    m_hResetObject = FindObjectByName(m_sResetObject, m_hObject);
    m_hHideObject = FindObjectByName(m_sHideObject, m_hObject);
    m_hEffectObject = FindObjectByName(m_sEffectObject, m_hObject);
    // Needs the handles from above. A link that hears this sets m_bHasOwner and no longer restores
    // itself when a round starts.
    NotifyLinks(News::Owner);
    g_pServer->SetCreationMessage(
        m_hObject, Pack(MSG_SC_BREAKABLELINK,
                        GAMEPROTO_SC_BREAKABLELINK{.m_nDamageable = static_cast<std::uint16_t>(m_nDamageable)}));
}

std::uint32_t BreakableLink::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    MessageReader body = message;  // the parent gets the message unread
    switch (body.ReadBits(32)) {
        case kObjectMessageReset: OnReset(sender, body); break;
        case kObjectMessageSetOwner: m_bHasOwner = true; break;
        case kObjectMessageDisable:
            // A break travels on down the chain, even if this link was broken already. Enable
            // below restores this link alone and tells no others.
            Break();
            NotifyLinks(News::Broken);
            break;
        case kObjectMessageEnable: Restore(); break;
        default: break;
    }
    return BaseClass::ObjectMessageFn(sender, message);
}

void BreakableLink::OnHit(HOBJECT, const DamageStruct& hit) {
    // Hits that yield no damage points are ignored.
    if (const auto damage = GetDamagePoints(hit)) ApplyDamage(*damage);
}

/// A round starts: the round manager tells every link, and each link those that it owns.
void BreakableLink::OnReset(HOBJECT sender, MessageReader message) {
    // A link with an owner waits for that owner's order, which comes in a message of its own.
    if (!m_bHasOwner) Restore();
    if (sender) {
        // The second word is the order that NotifyLinks writes behind the reset. Without a sender
        // there is none to read.
        const std::uint32_t order = message.ReadBits(32);
        if (order == kObjectMessageDisable) Break();
        if (order == kObjectMessageEnable) Restore();
    }
    TellMeshes();  // they may have been loaded since it last changed
    // Only the message without a sender is passed on. Otherwise the news would run through a whole
    // chain again from every link in it.
    if (!sender) NotifyLinks(News::RoundStart);
}

bool BreakableLink::IsDamageableBy(std::uint32_t who) const { return (m_nDamageable & who) != 0 && !IsBroken(); }

void BreakableLink::ApplyDamage(int amount) {
    if (m_nDamageable == 0 || IsBroken() || amount < 0) return;
    // With an armor of 100, a first hit of 60 does nothing visible; a second makes 120 and breaks
    // the link.
    m_nDamage += static_cast<std::uint32_t>(amount);
    if (m_nDamage < m_nArmor) return;
    SendPlaySound(m_sSound, m_hObject);
    Break();
    NotifyLinks(News::Broken);
    // Sent after NotifyLinks, which has just told the same object to disable: it is hidden first
    // and then plays.
    g_pServer->SendToObject(Pack(kObjectMessageOn), m_hObject, m_hEffectObject);
}

void BreakableLink::Break() {
    // IsBroken tests for equality, so the sum has to be cut back to the armor. Left at 120 of 100,
    // the link would count as whole and could break again.
    m_nDamage = m_nArmor;
    if (SetThere(false)) TellMeshes();
}

void BreakableLink::Restore() {
    // With an armor of 0 the link becomes visible but still counts as broken, and takes no damage.
    m_nDamage = 0;
    if (SetThere(true)) TellMeshes();
}

bool BreakableLink::IsThere() const { return g_pCommon->Flags(m_hObject, FlagWord::Main) & kFlagVisible; }

void BreakableLink::TellMeshes() const {
    if (IsThere())
        g_pNavMeshManager->ClosePolygonGroup(m_nPolygonGroup, 0);
    else
        g_pNavMeshManager->OpenPolygonGroup(m_nPolygonGroup, 0);
}

// Comparing first spares the navigation mesh an update when an order repeats the present state.
bool BreakableLink::SetThere(bool there) {
    constexpr std::uint32_t kFlags = kFlagVisible | kFlagSolid;
    if (there == IsThere()) return false;
    g_pCommon->SetFlags(m_hObject, FlagWord::Main, there ? kFlags : 0, kFlags);
    return true;
}

void BreakableLink::NotifyLinks(News news) {
    // In a ring where A tells B and B tells A, the second call in A ends here, because the first
    // is still sending.
    if (std::exchange(m_bNotifying, true)) return;
    const std::pair<HOBJECT, ObjectMessage> orders[] = {{m_hResetObject, kObjectMessageEnable},
                                                        {m_hHideObject, kObjectMessageDisable},
                                                        {m_hEffectObject, kObjectMessageDisable}};
    for (const auto& [object, order] : orders) {
        MessageWriter message;
        // At a round start the reset comes first and the order second, as OnReset reads them.
        if (news == News::RoundStart) message.WriteBits(kObjectMessageReset, 32);
        message.WriteBits(news == News::Owner ? kObjectMessageSetOwner : order, 32);
        g_pServer->SendToObject(message, m_hObject, object);
    }
    m_bNotifying = false;
}
