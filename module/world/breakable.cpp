/*
 * Runs level objects that break in three stages. ReadProp takes the limits, effects and links from
 * the level, and OnAllObjectsCreated turns names into handles and prepares the creation message. A
 * hit goes from OnHit through ApplyDamage to ApplyStageDamage, which moves m_nState on until
 * OnDestroyed; SendState passes the news to the level's events and the clients. m_bActive and
 * m_nState together decide whether damage counts, and Reset brings both back for the next round.
 */
#include "world/breakable.h"

#include "ai/level/map_object_registry.h"
#include "character/find_character.h"
#include "character/senders.h"
#include "nav/nav_mesh_manager.h"
#include "protocol/object_messages.h"
#include "protocol/world.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/shell_state.h"
#include "world/damage_site.h"
#include "world/object_property.h"

#include <utility>

namespace {

constexpr PropertyDef kProperties[] = {
    Text("DamageableFlag", "Damageable All", kPropertyChoices),
    LongInt("Damage1"),  // ends the first stage
    LongInt("Damage2"),
    LongInt("Damage3"),
    Text("EffectName1"),
    Text("EffectName2"),
    Text("EffectName3"),
    Text("HitEffectName1"),
    Text("HitEffectName2"),
    Text("HitEffectName3"),
    Text("BreakEffectName1"),
    Text("BreakEffectName2"),
    Text("BreakEffectName3"),
    Text("SoundName1"),
    Text("SoundName2"),
    Text("SoundName3"),
    Text("SubEffectName"),  // is shown at SubObjectName
    Text("SubObjectName"),
    LongInt("IndexForAINavigator", -1),
    Text("BlendMode", "None", kPropertyChoices),
    Real("Alpha", 1),  // for the level editor
    LongInt("AIDropBreakableIndex", -1),
    LongInt("AIZumatopBossBreakableIndex", -1),  // from 200 on in the hard level
    LongInt("AIBombBreakableIndex", -1),
    LongInt("AITrooperIndex", -1),
    Vector("Dims", {}, kPropertyBox),  // where its boss hurts players
    Bool("FallObject"),
    Text("TouchNotifyFX"),  // these two are read by nobody
    Text("TouchNotifySnd"),
    Bool("HPObject"),
    Bool("NoDeath"),
    Text("LinkDamageZone", "", kPropertyObject),  // damage sites that go off when a stage ends
    Text("LinkDamageZone2", "", kPropertyObject),
    Text("LinkDamageZone3", "", kPropertyObject),
    Text("LinkDamageZone4", "", kPropertyObject),
    Text("LinkDamageZone5", "", kPropertyObject),
    Text("LinkDamageZone6", "", kPropertyObject),
    Text("LinkDamageZone7", "", kPropertyObject),
    Text("LinkDamageZone8", "", kPropertyObject),
    Text("LinkChangeObject", "", kPropertyObject),  // a breakable that takes its place
};

constexpr PropertyChoices kChoices[] = {{"BlendMode", kBlendModes}, {"DamageableFlag", kDamageableFlags}};

struct CBreakablePlugin : ChoicePlugin {
    CBreakablePlugin() : ChoicePlugin(kChoices) {}
};

MessageWriter PackState(HOBJECT object, std::uint32_t state, const LTVector& position, std::uint32_t damageable) {
    // The state travels in 8 bits and the damageable mask in 16, so higher bits of the mask don't
    // reach the receivers.
    return Pack(MSG_SC_BREAKABLE_STATE,
                GAMEPROTO_SC_BREAKABLE_STATE{.m_hObject = object,
                                             .m_nState = static_cast<std::uint8_t>(state),
                                             .m_vPosition = position,
                                             .m_nDamageable = static_cast<std::uint16_t>(damageable)});
}

/// Null for an object of another class, which is reported.
template <class Object>
HOBJECT FindLinked(const std::string& name, HOBJECT asker) {
    const HOBJECT found = FindObjectByName(name, asker);
    // A name that leads to no object is passed on as null without a report.
    if (!found || FindObject<Object>(found)) return found;
    PrintLog(PrintLevel::Error, "%s: \"%s\" is an object of another class", g_pServer->ObjectName(asker), name);
    return {};
}

}  // namespace

REGISTER_CLASS(Breakable, kProperties, MakePlugin<CBreakablePlugin>);

Breakable::Breakable() = default;

Breakable::~Breakable() {
    // The registry holds a plain pointer to this object, so it has to leave before its memory
    // goes. The mask isn't asked, because events may have changed it since the object was added.
    if (g_pAIMapObjectRegistry) g_pAIMapObjectRegistry->RemoveAITarget(this);
}

std::uint32_t Breakable::EngineMessageFn(EngineMessage message, void* data, float value) {
    switch (message) {
        case EngineMessage::PreCreate: {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.objectType = ObjectType::WorldModel;
            info.flags |= 0x2 | kFlagVisible | kFlagSolid;
            // Without a level there are no properties to read, and the members keep their
            // defaults.
            if (value == kCreatedFromLevel) ReadProp(info);
            break;
        }
        case EngineMessage::InitialUpdate: g_pPhysics->SetGlobalForce({0, -300, 0}); break;  // for the whole world
        case EngineMessage::Touch: OnTouch(static_cast<Contact*>(data)->object); break;
        case EngineMessage::AllObjectsCreated: OnAllObjectsCreated(); break;
        case EngineMessage::PublishToSpectators:
            g_pServer->SendToSpectatingServer(PackState(m_hObject, m_nState, GetPosition(), m_nDamageable));
            break;
        default: break;
    }
    return ::BaseClass::EngineMessageFn(message, data, value);
}

std::uint32_t Breakable::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    MessageReader body = message;  // the parent gets the message unread
    switch (body.ReadBits(32)) {
        case kObjectMessageReset: Reset(); break;
        case kObjectMessageMatchStart: ForgetEvents(); break;
        case kObjectMessageStateRequest:
            // An empty client stands for a message to everyone, so the answer is sent only if the
            // sender leads to a client.
            if (const HCLIENT client = GetClientOf(FindCharacterById(sender))) SendState(client);
            break;
        case kObjectMessageDestroyed: Vanish(); break;
        case kObjectMessageArm: m_bArmed = true; break;
        case kObjectMessageDamageableOff:
            // Saves the mask only at the first of several such messages; a second one would save
            // the 0 set below. With a mask of 6, off, off and on end at 6 again.
            if (!m_bDamageOff) m_nSavedDamageable = m_nDamageable;
            m_bDamageOff = true;
            m_nDamageable = 0;
            SendState();
            break;
        case kObjectMessageDamageableOn:
            m_bDamageOff = false;
            m_nDamageable = m_nSavedDamageable;
            SendState();
            break;
        case kObjectMessageSendState: SendState(); break;
        default: break;
    }
    return BaseClass::ObjectMessageFn(sender, message);
}

void Breakable::OnHit(HOBJECT, const DamageStruct& hit) {
    // A hit without damage points changes nothing.
    if (const auto damage = GetDamagePoints(hit)) ApplyDamage(*damage);
}

// --- The level comes to life

void Breakable::ReadProp(ObjectCreateInfo& info) {
    info.modelFile = info.name;  // the level keeps its brushes by name
    ReadDamageableFlag(info, m_nDamageable);
    for (std::size_t i = 0; i < m_Stages.size(); ++i) {
        Stage& stage = m_Stages[i];
        // The properties count from 1 and the stages from 0: "Damage1" belongs to m_Stages[0].
        const std::string number = std::to_string(i + 1);
        std::int32_t damage = 0;
        info.Read("Damage" + number, damage);
        stage.m_nDamage = static_cast<std::uint32_t>(damage);
        info.Read("SoundName" + number, stage.m_sSound);
        info.Read("EffectName" + number, stage.m_sEffect);
        info.Read("HitEffectName" + number, stage.m_sHitEffect);
        info.Read("BreakEffectName" + number, stage.m_sBreakEffect);
    }
    info.Read("SubEffectName", m_sSubEffect);
    info.Read("SubObjectName", m_sSubObject);
    info.Read("IndexForAINavigator", m_nPolygonGroup);
    info.Read("AIDropBreakableIndex", m_nDropIndex);
    info.Read("AIZumatopBossBreakableIndex", m_nBossIndex);
    info.Read("AIBombBreakableIndex", m_nBombIndex);
    info.Read("AITrooperIndex", m_nTrooperIndex);
    info.Read("Dims", m_vDims);
    info.Read("FallObject", m_bFalls);
    info.Read("HPObject", m_bShowsHealth);
    info.Read("NoDeath", m_bNoDeath);
    // The first name has no number, the second is "LinkDamageZone2", and so on up to 8.
    for (std::size_t i = 0; i < m_asDamageSites.size(); ++i)
        info.Read("LinkDamageZone" + (i ? std::to_string(i + 1) : ""), m_asDamageSites[i]);
    info.Read("LinkChangeObject", m_sReplacement);
    ApplyBlendMode(info);
}

void Breakable::OnAllObjectsCreated() {
    if (g_pRoundMgr) g_pRoundMgr->RegisterRoundStartObject(m_hObject);
    if (m_nDamageable & kDamageableByAI) g_pAIMapObjectRegistry->AddAITarget(kAITargetBreakable, this);
    // Noted before the object takes up its AI role, so that Reset can return a drop object to
    // where the level has put it.
    m_vHomePosition = GetPosition();
    EnterAIRole();
    if (!m_bActive) SetVisible(false);

    for (std::size_t i = 0; i < m_asDamageSites.size(); ++i)
        m_ahDamageSites[i] = FindLinked<DamageSite>(m_asDamageSites[i], m_hObject);
    m_hReplacement = FindLinked<Breakable>(m_sReplacement, m_hObject);
    if (Breakable* const replacement = GetReplacement()) {
        // Makes the replacement's own Reset put it back to waiting rather than whole.
        replacement->m_bReplacement = true;
        replacement->SetShown(false);
    }
    // Comes last, because the message contains the state as the steps above have left it.
    SendCreateMessage();
}

void Breakable::SendCreateMessage() {
    GAMEPROTO_SC_BREAKABLE description{.m_nDamageable = static_cast<std::uint16_t>(m_nDamageable),
                                       .m_nState = static_cast<std::uint8_t>(m_nState),
                                       .m_SubEffect = m_sSubEffect,
                                       .m_bFalls = m_bFalls,
                                       .m_bShowsHealth = m_bShowsHealth,
                                       .m_nHealth = static_cast<std::int32_t>(GetFullHealth())};
    for (const Stage& stage : m_Stages)
        description.m_Stages.push_back({.m_Effect = stage.m_sEffect,
                                        .m_HitEffect = stage.m_sHitEffect,
                                        .m_BreakEffect = stage.m_sBreakEffect,
                                        .m_Sound = stage.m_sSound});
    const HOBJECT subObject = FindObjectByName(m_sSubObject, m_hObject);
    g_pServer->GetPosition(subObject, description.m_vSubPosition);
    g_pServer->GetRotation(subObject, description.m_rSubRotation);

    MessageWriter message = Pack(MSG_SC_BREAKABLE, description);
    // These two follow the packed description as raw 32 bits, with -1 sent as 0xFFFFFFFF. Whoever
    // reads the message depends on their order.
    message.WriteBits(static_cast<std::uint32_t>(m_nPolygonGroup), 32);
    message.WriteBits(static_cast<std::uint32_t>(m_nBossIndex), 32);
    g_pServer->SetCreationMessage(m_hObject, message);
}

/// What the events of the last round have done to it.
void Breakable::ForgetEvents() {
    // The exchange clears the mark as well, so a second call doesn't write the saved mask over a
    // newer one.
    if (std::exchange(m_bDamageOff, false)) m_nDamageable = m_nSavedDamageable;
    m_bArmed = false;
    // Everything else about the respawn falls back to its default; only m_bArmed is carried over.
    m_BombRespawn = {.m_bArmed = m_BombRespawn.m_bArmed};
}

/// At each round start. What has been moved away, hidden or has fallen stays so, but drop objects are for the next try.
void Breakable::Reset() {
    // Must stand before m_bActive is set below, since being inactive is how a used drop object is
    // recognised.
    if (!m_bActive && !m_bNoDeath && m_nDropIndex != -1) g_pServer->SetPosition(m_hObject, m_vHomePosition);
    m_nStageDamage = m_nTotalDamage = 0;
    m_bActive = true;
    m_nState = m_bReplacement ? kWaiting : kWhole;
    SetSolid(!m_bReplacement);
    ParkForRole();
    // After a round in which it broke, being whole again differs from what the events heard last,
    // so they get a notice too.
    SendState();
    // Takes back what OnDestroyed or Vanish opened for navigation.
    g_pNavMeshManager->ClosePolygonGroup(m_nPolygonGroup, 0);
}

// --- Damage

bool Breakable::IsDamageableBy(std::uint32_t who) const { return (m_nDamageable & who) != 0 && m_nState < kDestroyed; }

void Breakable::ApplyDamage(int amount) {
    // Negative amounts must be stopped before the casts, which would turn -1 into 4294967295.
    if (!CanTakeDamage() || amount < 0) return;
    m_nTotalDamage += static_cast<std::uint32_t>(amount);
    ApplyStageDamage(static_cast<std::uint32_t>(amount));
}

bool Breakable::CanTakeDamage() const { return m_nDamageable != 0 && m_nState < kDestroyed && m_bActive; }

void Breakable::ApplyStageDamage(std::uint32_t amount) {
    // Asked again for the rest of a hit, because the events told by SendState may meanwhile have
    // switched damage off or made the object vanish.
    if (!CanTakeDamage()) return;
    m_nStageDamage += amount;
    // The state is the index of the current stage, which holds only below kDestroyed;
    // CanTakeDamage has made sure of that.
    const std::uint32_t limit = m_Stages[m_nState].m_nDamage;
    if (m_nStageDamage < limit) return SendHPInfo();
    // Drop objects leave the normal course here: the state isn't moved on and the stage's damage
    // isn't cleared, so a later hit can come here again.
    if (m_nDropIndex != -1) return TryBreakDrops();

    // With limits of 100, 50 and 50, a hit of 130 ends the first stage and takes 30 into the
    // second. A stage with limit 0 ends at once, even when the rest is 0.
    const std::uint32_t rest = m_nStageDamage - limit;
    m_nStageDamage = 0;
    ++m_nState;
    // Happens at the end of every stage, not just the last, and covers all linked sites each time.
    for (const HOBJECT handle : m_ahDamageSites)
        if (DamageSite* const site = g_pRoundMgr ? g_pRoundMgr->FindDamageSite(handle) : nullptr) site->SetOn(false);
    if (m_nBombIndex != -1)
        BreakBomb();
    else
        SendState();

    if (m_nState >= kDestroyed) return OnDestroyed();
    ApplyStageDamage(rest);  // the next stage takes it
    SendHPInfo();
}

void Breakable::OnDestroyed() {
    // Opened before the falling case returns, so navigation treats the place as free in either
    // case.
    g_pNavMeshManager->OpenPolygonGroup(m_nPolygonGroup, 0);
    m_bActive = false;
    // A falling object stays as solid and visible as it was at this point, and its replacement
    // isn't shown here.
    if (m_bFalls) return StartFall();
    SetSolid(false);
    // The name is tested, not the handle: an object whose link leads to nothing usable is hidden
    // all the same.
    if (m_sReplacement.empty()) return;
    SetVisible(false);
    if (Breakable* const replacement = GetReplacement()) replacement->SetShown(true);
}

// Looked up from the handle at each use instead of keeping a pointer, and null if there is no such
// breakable.
Breakable* Breakable::GetReplacement() const { return FindObject<Breakable>(m_hReplacement); }

void Breakable::SetShown(bool shown) {
    // The damage counters stay as they are; clearing them is left to Reset.
    m_nState = shown ? kWhole : kWaiting;
    SetVisible(shown);
    SetSolid(shown);
    SendState();
}

/// Only while it stands there. What falls has flags of its own.
void Breakable::SetSolid(bool solid) {
    // The last argument limits the change to this one flag; the others in the word are kept.
    if (!m_bFalls) g_pCommon->SetFlags(m_hObject, FlagWord::Main, solid ? kFlagSolid : 0, kFlagSolid);
}

void Breakable::SetVisible(bool visible) {
    constexpr std::uint32_t kFlag = kFlagVisible;
    g_pCommon->SetFlags(m_hObject, FlagWord::Main, visible ? kFlag : 0, kFlag);
}

// --- Who hears of it

void Breakable::SendState(HCLIENT client) { SendStateAt(GetPosition(), client); }

void Breakable::SendStateAt(const LTVector& position, HCLIENT client) {
    const std::uint32_t state = m_nState, damageable = m_nDamageable;  // the level's events may change them
    // The new state is noted before anyone is told. If the events answer by causing another
    // SendState, the same state is no longer news and they aren't told over and over. A client
    // that merely asks for the state causes no notice either, as long as nothing has changed.
    const bool isNews = std::exchange(m_nStateOfEvents, state) != state && state != kWaiting;
    if (isNews) {
        MessageWriter notice = Pack(kObjectMessageDamage);
        notice.WriteBits(state, 32);
        g_pServer->SendToObject(notice, m_hObject, g_pSShell->m_hAIEventObject);
    }
    SendToClient(PackState(m_hObject, state, position, damageable), client);
    // The end is told after the clients have received the state, and once for each change to
    // kDestroyed.
    if (isNews && state == kDestroyed) TellEventsOfEnd();
}

void Breakable::TellEventsOfEnd() {
    g_pServer->SendToObject(Pack(kObjectMessageDestroyed), m_hObject, g_pSShell->m_hAIEventObject);
}

void Breakable::SendHPInfo() {
    if (!m_bShowsHealth) return;
    // The last hit may exceed the health: 200 - 230 wraps as unsigned, becomes -30 through the
    // cast, and is sent as 0.
    const auto left = static_cast<std::int32_t>(GetFullHealth() - m_nTotalDamage);
    SendToClient(
        Pack(MSG_SC_HPOBJECT_INFO, GAMEPROTO_SC_HPOBJECT_INFO{.m_hObject = m_hObject, .m_nHealth = std::max(left, 0)}),
        {});
}

std::uint32_t Breakable::GetFullHealth() const {
    // The stages' limits add up, because each stage starts counting from 0: 100, 50 and 50 make
    // 200.
    return m_Stages[0].m_nDamage + m_Stages[1].m_nDamage + m_Stages[2].m_nDamage;
}

/// Until the next reset. It is an event's doing, which the events needn't hear of.
void Breakable::Vanish() {
    // Setting both keeps a later SendState from treating the end as news for the events.
    m_nState = m_nStateOfEvents = kDestroyed;
    m_bActive = false;
    SetSolid(false);
    g_pNavMeshManager->OpenPolygonGroup(m_nPolygonGroup, 0);
    // Goes around SendState to the clients directly. The message says that nothing can damage it,
    // while m_nDamageable keeps its value for after the reset.
    SendToClient(PackState(m_hObject, kDestroyed, GetPosition(), 0), {});
}
