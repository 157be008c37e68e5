/*
 * Tells a client that has just come in how the match stands. DescribeRound leads through it and
 * needs a round manager, which the helpers use without asking. In a running round the client hears
 * of the start, the items, ghosts, countdown and what lies on the ground; in a pause only the rule
 * hook runs. The best players, the settings of the mode and the round time follow in either case.
 * The roles of all characters come last, and only if a round is running or resumed and the player
 * is no computer.
 */
#include "player/join_round.h"

#include "character/character_mgr.h"
#include "data/item_bute.h"
#include "equipment/in_game_item.h"
#include "player/life_notices.h"
#include "player/player_obj.h"
#include "player/replay_records.h"
#include "protocol/items.h"
#include "protocol/match_course.h"
#include "protocol/roles.h"
#include "protocol/round.h"
#include "protocol/sender_notices.h"
#include "protocol/skills.h"
#include "rules/participants.h"
#include "rules/resume.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/map_kinds.h"
#include "shell/senders.h"

namespace {

void SendRoundStart(CPlayerObj& player) {
    // Must come before the notice is built, since the notice reads the respawn time at once.
    RuleHook_LogInClient(player.m_hClient, player.tCharacterIndex);  // may set his respawn time
    GAMEPROTO_SC_ROUNDSTART notice{.m_bResumed = GoesOnAlive(player.tCharacterIndex),
                                   .m_bTeamChangeRoundStarted = g_pRoundMgr->m_bTeamChangeRoundStarted,
                                   .m_bTeamChange = g_pRoundMgr->m_bTeamChange,
                                   .m_fRoundTime = g_pRoundMgr->m_fRoundTimeLeft,
                                   .m_nRoomValues = GetRoomInfo()->anTeamHandicap,
                                   .m_fTimeToRespawn = g_pRoundMgr->GetTimeToRespawn(player.tCharacterIndex)};
    // Stands after the hook on purpose of order: in a race the hook still runs, and only the
    // notice is dropped.
    if (GetCurrentMapKind() == kMapKindRacing) return;  // who comes into a race is sent away
    g_pServer->SendToClient(Pack(MSG_SC_ROUNDSTART, notice), player.m_hClient, Delivery::Guaranteed);
}

/// Between two rounds of the match. Before the first one there is nothing to tell: its start takes in everybody.
bool IsPause() {
    // The match time is what tells a pause from the wait before the first round, where it is still
    // 0.
    return g_pRoundMgr->IsBetweenRounds() && g_pRoundMgr->GetMatchTime() > 0 && !g_pRoundMgr->IsGameOver();
}

void TellSoundItem(CPlayerObj& player) {
    if (IsGhostGameType(GetGameType()) && player.FindInventoryEntry(kUseGhostSound))
        g_pServer->SendToClient(Pack(MSG_SC_SETSOUNDITEM_INFO), player.m_hClient, Delivery::Guaranteed);
}

// Goes through all slots and sends the state of each character who has an object, the newcomer
// included.
void DescribeGhosts(CPlayerObj& player) {
    if (!IsGhostGameType(GetGameType())) return;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        const RespawnInfo& info = *g_pRoundMgr->GetRespawnInfo(slot);
        CCharacter* const other = g_pCharacterMgr->GetCharacter(slot);
        if (!other || !other->m_hObject) continue;
        GAMEPROTO_SC_FURYGHOST_INDEX notice{
            .m_nPlayer = slot, .m_bFuryGhost = other->m_bFuryGhost, .m_bRespawned = info.m_bInRound};
        g_pServer->SendToClient(Pack(MSG_SC_FURYGHOST_INDEX, notice), player.m_hClient, Delivery::Guaranteed);
        auto* const ghost = dynamic_cast<CPlayerObj*>(other);
        // The gauge is narrower than the notice above: only for living players in the world who
        // are not played by the computer.
        if (ghost && !info.m_bDead && IsInWorld(slot) && !ghost->IsComputerPlayer()) ghost->SendGhostGauge(true);
    }
    TellSoundItem(player);
}

// While the countdown runs, its remaining seconds are shown; once it is at 0 or below, the stage
// takes its place.
void DescribeCountdown(CPlayerObj& player) {
    if (g_pRoundMgr->m_fNanoCountdown > 0)
        SendMessage51Simple(kHelpRoundStarts, g_pRoundMgr->m_fNanoCountdown, 0);
    else
        g_pRoundMgr->m_TeamTable.SendStageInfo();
    if (GetCurrentMapKind() == kMapKindNoDeathTime) g_pRoundMgr->SendNoDeathTimeNotice(player.m_hClient);
}

void PrepareForMode(CPlayerObj& player) {
    // Needed here, too, because DescribeGhosts runs only in a running round, while this is also
    // reached in a pause and before the first round.
    TellSoundItem(player);
    if (GetGameType() == kGameTypeZeda4) {
        // The rates are fields of the player, so each one gets them from the script when he comes
        // in.
        GetScriptFloat("GhostMovieGaugeRate", player.m_fMovingRate);
        GetScriptFloat("GhostStopGaugeRate", player.m_fStandStillRate);
    }
    if (IsThrowingAxeRoom()) player.InitRageState();
}

/// The best players of the match, once there are some.
void TellOfBest(HCLIENT client) {
    const auto tell = [client](MessageNumber number, int user) {
        // -1 means that nobody holds the title yet; the client then gets no message instead of an
        // invalid number.
        if (user != -1)
            g_pServer->SendToClient(Pack(number, UserNotice{.m_nUserNumber = user}), client, Delivery::Guaranteed);
    };
    tell(MSG_SC_PRESENT_ACEUSER, g_pRoundMgr->m_nAceUser);
    tell(MSG_SC_TOP_ESCAPE_USER, g_pRoundMgr->m_nTopEscapeUser);
}

/// He may have to watch until the next round: what lies there he hears of only now.
void DescribeGround(CPlayerObj& player) {
    TellOfDroppedWeapons(player);
    GAMEPROTO_SC_SENDC4OBJECT bomb = GetBombNotice();
    // A bomb that is still carried is not told of here; OnFirstUpdate and Introduce deal with
    // that.
    if (bomb.m_bPlanted)
        g_pServer->SendToClient(Pack(MSG_SC_SENDC4OBJECT, bomb), player.m_hClient, Delivery::Guaranteed);
}

/// What others have become, and what they have in hand.
void DescribeRoles(HCLIENT client, CCharacter& other) {
    other.SendCurrentWeaponTo(client);
    // The weapon in hand is told for everybody, the three notices inside only for mutants. Hero
    // and human boss are asked separately, so one character can lead to several messages.
    if (other.m_bNano) {
        other.SendNanoGhostIndex(client, GetGameType());
        other.SendNanoSpecialWeapon(client);
        if (other.m_bAbsorbedDeadNano) {
            GAMEPROTO_SC_ABSORBED_DEAD_NANO_INDEX notice{.m_nAbsorbed = other.tCharacterIndex};
            g_pServer->SendToClient(Pack(MSG_SC_ABSORBED_DEAD_NANO_INDEX, notice), client, Delivery::Guaranteed);
        }
    }
    if (other.m_bHero) other.SendHeroIndex(client);
    if (other.m_bHumanBoss) other.SendHumanBossIndex(client);
}

}  // namespace

void DescribeRound(CPlayerObj& player) {
    // Read once, so that both decisions below rest on the same state.
    const bool isRunning = g_pRoundMgr->GetRoundInProgressFlag();
    // Without a client there is nobody to send to, and the preparation for the mode is skipped as
    // well.
    if (player.m_hClient) {
        if (isRunning) {
            SendRoundStart(player);
            SendInGameItems(player.m_hClient);
            DescribeGhosts(player);
            SendAttachedEffectsTo(player.tCharacterIndex);
            DescribeCountdown(player);
            DescribeGround(player);
        } else if (IsPause()) {
            RuleHook_LogInClient(player.m_hClient, player.tCharacterIndex);
        }
        TellOfBest(player.m_hClient);
        PrepareForMode(player);
    }
    SendRoundTimeTo(player.m_hClient);
    // A resumed round already has its roles before it runs, so they are sent then, too. In any
    // other pause they are left out.
    if ((!isRunning && !g_pRoundMgr->m_bResumedRound) || player.IsComputerPlayer()) return;
    // GetCharacter is asked only for entries in use and may still find nobody. The player himself
    // is not left out.
    for (const RespawnInfo& info : g_pRoundMgr->m_RespawnInfo)
        if (CCharacter* const other = info.m_bInUse ? info.GetCharacter() : nullptr)
            DescribeRoles(player.m_hClient, *other);
}

// DescribeRound passes the newcomer's own slot, OnPlayerInReq the slot that was asked for; the log
// text is the same for both.
void SendAttachedEffectsTo(int slot) {
    SendAttachFxListToPlayer(slot);
    PrintLog(PrintLevel::Debug, "****** MSG_CS_PLAYERIN_REQ **********\r\n");
    PrintLog(PrintLevel::Debug, "RequestFXMapByMessage : character index: %d \r\n", slot);
    PrintLog(PrintLevel::Debug, "************************************\r\n");
}
