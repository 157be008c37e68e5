/*
 * Requests the score table from the round manager for a player whose board is open: with a pause
 * of 4, one call sends and the next four only count down.
 */
#include "bots/score_table.h"

#include "player/player_obj.h"
#include "protocol/object_messages.h"
#include "shell/globals.h"

void RequestScoreTable(CPlayerObj* player, std::uint8_t pause) {
    if (!player->m_bScoreBoard) return;
    if (player->m_nScoreBoardWait > 0) {
        --player->m_nScoreBoardWait;
        return;
    }
    player->m_nScoreBoardWait = pause;
    if (!g_pRoundMgr) return;
    MessageWriter request = Pack(kObjectMessageScoreTable);
    request.WriteObject(player->m_hObject);
    g_pServer->SendToObject(request, player->m_hObject, g_pRoundMgr->m_hObject);
}
