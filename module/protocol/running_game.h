// A match in progress: the client that goes on with it as host gets it, and the server application sends it back.
#pragma once

#include "protocol/message_class.h"
#include "shell/room_info.h"

struct GAMEPROTO_SC_GAME_RUNNING_INFO : GAMEPROTO_SC_COMMON<GAMEPROTO_SC_GAME_RUNNING_INFO> {
    RoomExtInfo m_Match;

    template <class Archive>
    void Fields(Archive& ar);  ///< instantiated in running_game.cpp
};
