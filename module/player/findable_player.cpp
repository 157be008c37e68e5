/*
 * Marks the engine object as a player once all objects exist, then hands every message to
 * CPlayerObj.
 */
#include "player/findable_player.h"

#include "shell/globals.h"

std::uint32_t FindablePlayer::EngineMessageFn(EngineMessage message, void* data, float value) {
    if (message == EngineMessage::AllObjectsCreated)
        g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindPlayer, kKindPlayer);
    return CPlayerObj::EngineMessageFn(message, data, value);
}
