// How finished messages reach clients, and the senders of a few small ones that many need.
#pragma once

#include "engine/message.h"
#include "engine/server.h"
#include "engine/types.h"
#include "shell/numbers.h"

#include <string_view>

enum class AppNotice : std::uint8_t;

/// To everybody when the client is null.
void SendToClient(MessageReader message, HCLIENT client, Delivery delivery = Delivery::Guaranteed);

void TellServerApp(AppNotice notice);  ///< the server application, by a message without fields

/// A help notice. It reaches everybody, whatever the second argument.
void SendMessage51(std::uint8_t kind, int reserved, float value, std::uint8_t extra);
void SendMessage51Simple(std::uint8_t kind, float value, std::uint8_t extra);

// Flags of an effect.
inline constexpr std::uint32_t kClientFXPlaced = 0x10;  ///< stays where it is shown
/// PlayClientFX takes the position from its arguments even if there is an object.
inline constexpr std::uint32_t kClientFXOwnPosition = 0x20;

/// Shows an effect at an object, or where position and rotation say. What doesn't matter is null.
void PlayClientFX(std::string_view effect, HOBJECT object, HOBJECT target, const LTVector* position,
                  const LTRotation* rotation, const LTVector* targetPosition, std::uint32_t flags);
void SendClientFXSimple(std::string_view effect, HOBJECT object, const LTVector* position, const LTRotation* rotation,
                        std::uint32_t flags);
