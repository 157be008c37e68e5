// Players with clients, who live and die:
//
//     TEST_F(Deaths, …) {
//         CPlayerObj& victim = AddPlayer(0, 0);
//         EXPECT_EQ(Heard<GAMEPROTO_SC_YOUDEAD>(victim, MSG_SC_YOUDEAD).size(), 1u);
#pragma once

#include "data/host_tables.h"
#include "host/host_tables.h"
#include "player/player_obj.h"
#include "protocol/message_class.h"
#include "shell/shell_state.h"
#include "tests/player/request.h"
#include "tests/support/armoury.h"

class LifeFixture : public Armoury {
protected:
    using Armoury::Armoury;

    template <class Player = CPlayerObj>
    Player& AddPlayer(std::uint8_t slot, std::uint8_t team) {
        auto& player = Add<Player>(slot, team);
        player.m_hClient = engine.AddClient();
        player.SetName("player" + std::to_string(slot));
        GetUserInfoSlot(slot)->szUserCharname = player.GetName();
        *g_pRoundMgr->GetRespawnInfo(slot) = {.m_bInUse = true, .m_hCharacter = player.m_hObject};
        ForgetMessages();
        return player;
    }

    using MatchFixture::Heard;
    /// What a player's client has been sent, for it alone or for all.
    template <class Message>
    std::vector<Message> Heard(const CPlayerObj& player, std::uint32_t number) {
        return Heard<Message>(player.m_hClient, number);
    }
    std::size_t CountHeard(const CPlayerObj& player, std::uint32_t number) {
        return Heard(player.m_hClient, number).size();
    }

    /// The AI map that is being played.
    void SetAIMap(int stageKind) {
        g_pSShell->m_nMapIndex = 1;
        engine.SetTable(kAIMapTable, host::ParseHostTable("unused_0..1:i map:i stage_kind:i difficulty:i\n0 0 1 " +
                                                              std::to_string(stageKind) + " 0\n",
                                                          "24"));
    }
};
