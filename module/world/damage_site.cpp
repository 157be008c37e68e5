/*
 * Hurts the living players inside a box at a fixed interval while the site is on. Settings come
 * from the level at creation, and object messages switch the site through SetOn, which starts or
 * stops the updates and tells all clients. Each update counts down a limited time, if there is
 * one, then schedules the next and deals the damage. A client can ask for the current state by
 * itself.
 */
#include "world/damage_site.h"

#include "character/character.h"
#include "character/find_character.h"
#include "protocol/object_messages.h"
#include "protocol/world.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <bit>

namespace {

constexpr PropertyDef kProperties[] = {
    Bool("StartOn"),
    Vector("Dimension", {}, kPropertyBox),
    LongInt("DamagePerUpdate", 1),  // characters don't feel less than 2
    Real("UpdateInterval", 3),
    LongInt("DamageSiteType"),
    Bool("RenderEffect", true),
};

}  // namespace

REGISTER_CLASS(DamageSite, kProperties);

DamageSite::DamageSite() = default;
DamageSite::~DamageSite() = default;

std::uint32_t DamageSite::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::PreCreate) {
        auto& info = *static_cast<ObjectCreateInfo*>(data);
        info.flags |= kFlagForClients;
        // A site made in another way keeps an interval of 0 and so gets no updates until that
        // changes.
        if (value == kCreatedFromLevel) {
            info.Read("StartOn", m_bStartOn);
            info.Read("Dimension", m_vDims);
            info.Read("DamagePerUpdate", m_nDamagePerUpdate);
            info.Read("UpdateInterval", m_fUpdateInterval);
            info.Read("DamageSiteType", m_nType);
            info.Read("RenderEffect", m_bShowEffect);
        }
    } else if (message == EngineMessage::Update) {
        Update();
    } else if (message == EngineMessage::AllObjectsCreated) {
        OnAllObjectsCreated();
    }
    return BaseClass::EngineMessageFn(message, data, value);
}

void DamageSite::OnAllObjectsCreated() {
    if (g_pRoundMgr) {
        g_pRoundMgr->RegisterRoundStartObject(m_hObject);
        g_pRoundMgr->RegisterDamageSite(m_hObject);
    }
    // Read once: the damage box stays here even if the object is moved later.
    g_pServer->GetPosition(m_hObject, m_vPosition);
    g_pServer->SetCreationMessage(
        m_hObject,
        Pack(MSG_SC_DAMAGESITE,
             GAMEPROTO_SC_DAMAGESITE{.m_vDims = m_vDims, .m_nType = m_nType, .m_bShowEffect = m_bShowEffect}));
}

std::uint32_t DamageSite::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // Reading goes on in a copy, so that the base class gets the message from its start.
    MessageReader body = message;
    switch (body.ReadBits(32)) {
        case kObjectMessageReset: SetOn(m_bStartOn); break;
        case kObjectMessageStateRequest:
            if (const HCLIENT client = GetClientOf(FindCharacterById(sender))) SendState(client);
            break;
        case kObjectMessageDamageSiteOn: SetOn(true); break;
        case kObjectMessageDamageSiteOff: SetOn(false); break;
        case kObjectMessageDamageSiteOnFor:
            m_fTimeLeft = Unpack<DamageSiteOnForMessage>(body).m_fSeconds;
            // A site that is already on only gets the new time; SetOn would restart the running
            // interval.
            if (!m_bOn) SetOn(true);
            break;
        default: break;
    }
    return BaseClass::ObjectMessageFn(sender, message);
}

void DamageSite::SetOn(bool on) {
    m_bOn = on;
    g_pServer->SetNextUpdate(m_hObject, on ? m_fUpdateInterval : 0);
    SendState({});
}

void DamageSite::SendState(HCLIENT client) {
    SendToClient(Pack(MSG_SC_DAMAGESITE_STATE, GAMEPROTO_SC_DAMAGESITE_STATE{.m_hSite = m_hObject, .m_bOn = m_bOn}),
                 client);
}

void DamageSite::Update() {
    if (m_fTimeLeft > 0) {
        // Time passes in whole intervals: 10 seconds at an interval of 3 leave 7, 4, 1 and -2, so
        // a site switched on by the message hurts three times and goes off at the fourth update,
        // after 12 seconds.
        m_fTimeLeft -= m_fUpdateInterval;
        if (m_fTimeLeft <= 0) {
            m_fTimeLeft = 0;
            SetOn(false);
        }
    }
    if (!m_bOn) return;
    // Scheduled before the damage, so that a SetOn called during it has the last word on the
    // updates.
    g_pServer->SetNextUpdate(m_hObject, m_fUpdateInterval);
    HurtEverybodyInside();  // a death can end the round, which sets the site anew
}

void DamageSite::HurtEverybodyInside() {
    const Box box = BoxAround(m_vPosition, m_vDims);
    ForEachPlayer(IsLiving, [&](CCharacter& player) {
        LTVector position;
        // Only the position of a player counts, not the size of the body, and the damage takes the
        // path of a fall.
        if (g_pServer->GetPosition(player.m_hObject, position) && IsPointInsideBox(position, box))
            player.OnFallDamage(static_cast<float>(m_nDamagePerUpdate));
    });
}
