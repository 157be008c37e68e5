/*
 * Switches structures of the level on for fuel and off again, and keeps clients informed. An offer
 * comes as a notice, TakeFuel decides on it, Activate starts the structure, and a reply tells the
 * sender what it cost. Derived classes override Activate and Deactivate but have to call these
 * here, which set m_bActive and send the state.
 */
#include "modes/defence/level/defence_structure.h"

#include "protocol/ai_rounds.h"
#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/senders.h"

#include <algorithm>

REGISTER_CLASS(AI2DefenceStructure);

void SetDefenceObjectMessage(HOBJECT object, GameObjectKind kind) {
    MessageWriter message = Pack(MSG_SC_GAMEOBJECT_CREATE);
    message.WriteBits(kind, 16);
    message.WriteObject(object);
    g_pServer->SetCreationMessage(object, message);
}

void SwitchOffDefenceStructures() {
    // Goes through each structure's own message handler, where one that is off already ignores it.
    LevelList<AI2DefenceStructure>::ForEach([](AI2DefenceStructure& structure) {
        g_pServer->SendToObject(Pack(kNoticeSwitchOff), {}, structure.m_hObject);
    });
}

// For a single client: structures that are off are left out, so he has to take silence for off.
void SendWorkingDefenceStructures(HCLIENT client) {
    LevelList<AI2DefenceStructure>::ForEach([=](const AI2DefenceStructure& structure) {
        if (structure.IsSwitchedOn()) structure.SendState(client);
    });
}

std::uint32_t AI2DefenceStructure::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    MessageReader body = message;
    if (body.ReadBits(32) == kObjectMessageNotice) {
        switch (body.ReadBits(32)) {
            case kNoticeFuelOffer: OnFuelOffer(sender, Unpack<FuelOfferNotice>(body).m_nFuel); break;
            case kNoticeSwitchOff:
                if (m_bActive) Deactivate();
                break;
            default: break;
        }
    }
    return BaseClass::ObjectMessageFn(sender, message);
}

/// One that works already costs nothing, and doesn't begin anew.
void AI2DefenceStructure::OnFuelOffer(HOBJECT sender, int fuel) {
    // This reply stands for one that works already: accepted, at a cost of 0.
    FuelReplyNotice reply{.m_nFuel = 0, .m_bAccepted = true};
    if (!m_bActive) {
        reply.m_bAccepted = TakeFuel(fuel);
        reply.m_nFuel = fuel;
        if (reply.m_bAccepted) Activate(sender);
    }
    g_pServer->SendToObject(Pack(reply), m_hObject, sender);
}

// Takes the offer in `amount` and leaves the price there. With a requirement of 100, an offer of
// 250 becomes 100 and is accepted; 60 stays 60 and is refused. Without a requirement it becomes 0
// and is refused too.
bool AI2DefenceStructure::TakeFuel(int& amount) const {
    if (m_nFuelRequirement <= 0) amount = 0;
    if (m_nFuelRequirement <= 0 || amount < m_nFuelRequirement) return false;
    amount = m_nFuelRequirement;
    return true;
}

void AI2DefenceStructure::Activate(HOBJECT) {
    m_bActive = true;
    // Has to be set before SendState, which works out the time left from it.
    m_nActivation = g_pServer->Milliseconds();
    SendState({});
}

void AI2DefenceStructure::Deactivate() {
    m_bActive = false;
    SendState({});
}

void AI2DefenceStructure::SendState(HCLIENT client) const {
    // Milliseconds to seconds: 12000 passed of an operating time of 30 leave 18 to send, and the
    // result never falls below 0. This only informs clients; switching off when the time is up is
    // left to the derived class.
    const float passed = static_cast<float>(g_pServer->Milliseconds() - m_nActivation) * 0.001f;
    SendToClient(Pack(MSG_SC_AI2MODE_DEFENCESTRUCTURE_STATE,
                      GAMEPROTO_SC_AI2_DEFENCESTRUCTURE_STATE{
                          .m_bActive = m_bActive,
                          .m_fTime = m_bActive ? std::max(m_fOperatingTime - passed, 0.0f) : 0,
                          .m_hStructure = m_hObject}),
                 client);
}
