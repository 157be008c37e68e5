/*
 * Turns a finished message into a send: to one client, to all clients or to the server
 * application. The small senders pack their fields and go through SendToClient, while an effect is
 * written field by field and handed to the engine together with its place. All of it goes through
 * g_pServer, which has to be set before the first call.
 */
#include "shell/senders.h"

#include "protocol/sender_notices.h"
#include "protocol/server_app.h"
#include "shell/globals.h"
#include "shell/log_messages.h"

namespace {

constexpr std::uint32_t kEffectMessage = 10001;

}  // namespace

void SendToClient(MessageReader message, HCLIENT client, Delivery delivery) {
    if (client)
        g_pServer->SendToClient(message, client, delivery);
    else
        g_pServer->SendToAllClients(message, delivery);
}

void TellServerApp(AppNotice notice) { g_pServer->SendToServerApp(Pack(notice)); }

void SendMessage51(std::uint8_t kind, int, float value, std::uint8_t extra) {
    SendToClient(Pack(MSG_SC_HELPMSG, GAMEPROTO_SC_HELPMSG{.m_nKind = kind, .m_fValue = value, .m_nExtra = extra}), {});
}

void SendMessage51Simple(std::uint8_t kind, float value, std::uint8_t extra) { SendMessage51(kind, 0, value, extra); }

void PlayClientFX(std::string_view effect, HOBJECT object, HOBJECT target, const LTVector* position,
                  const LTRotation* rotation, const LTVector* targetPosition, std::uint32_t flags) {
    LTVector place = position ? *position : LTVector{};
    LTRotation direction = rotation ? *rotation : LTRotation{};
    // An object without kClientFXOwnPosition gives the place itself, and both lookups must
    // succeed; otherwise position and rotation must both be given. Flags of 0x30 contain 0x20, so
    // with them the arguments decide even if there is an object.
    const bool isPlaced = object && !(flags & kClientFXOwnPosition)
                              ? g_pServer->GetPosition(object, place) && g_pServer->GetRotation(object, direction)
                              : position && rotation;
    if (!isPlaced) return PrintLogMsg(kLogEffectWithoutPlace, effect);

    MessageWriter message;
    message.WriteBits(kEffectMessage, 16);
    message.WriteString(effect);
    message.WriteBits(flags, 32);
    message.WritePosition(place);
    message.WriteRotation(direction);
    const bool hasTarget = target || targetPosition;
    message.WriteBits(hasTarget, 8);
    if (hasTarget) {
        LTVector targetPlace = targetPosition ? *targetPosition : LTVector{};
        if (target) g_pServer->GetPosition(target, targetPlace);
        // The object is written even when only targetPosition is given, as hasTarget alone tells
        // the reader that both fields follow.
        message.WriteObject(target);
        message.WritePosition(targetPlace);
    }
    message.WriteBits(bool{object}, 8);
    if (object) message.WriteObject(object);
    message.WriteBits(0, 1);
    g_pServer->SendEffect(message, place);
}

void SendClientFXSimple(std::string_view effect, HOBJECT object, const LTVector* position, const LTRotation* rotation,
                        std::uint32_t flags) {
    PlayClientFX(effect, object, {}, position, rotation, nullptr, flags);
}
