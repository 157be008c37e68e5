/*
 * Brings the boxes in a cycle: Update counts a period, announces a free box ahead of its end,
 * opens it at the end and starts the next period. ResetBoxes begins the cycle anew, with the first
 * box, for a match and after a round; a period of 0 stops it. When a box is taken, OnBoxTaken
 * closes it, arms the living players of the taker's team and tells the clients that it is gone.
 */
#include "modes/arcade/grenades/rule.h"

#include "data/text_values.h"
#include "modes/arcade/grenades/drop_box.h"
#include "modes/arcade/grenades/player.h"
#include "player/slot_weapon.h"
#include "protocol/round.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "rules/rule_object.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <cstdlib>
#include <string>
#include <utility>

namespace {

using State = GrenadeKnifeDropBox::State;

// The order matters: the first of these that the level has becomes the first box of a round.
// GetBoxes has room for kBoxes, that is 5, so a sixth name needs a higher kBoxes as well.
constexpr const char* kBoxNames[] = {"DropBoxFirst", "DropBox01", "DropBox02", "DropBox03", "DropBox04"};
constexpr int kLastKills = 10;  // a team that needs no more than these gets no new box

// In the order of BoxTimes: first, interval, lifetime, notice. In each row a box is gone before
// the next one is announced. By rounds, one that opens at 0 s ends at 20 s, and the next
// announcement comes at 30 - 7 = 23 s.
BoxTimes GetUsualTimes() {
    switch (GetRoomInfo()->nWinType) {
        case kWinByRounds: return {19, 30, 20, -7};
        case kWinByKills:
        case kWinByTime: return {39, 40, 30, -7};
        default: return {19, 20, 10, -7};
    }
}

}  // namespace

template <>
GameRule& RuleObject<CGameRuleGrenadeKnife>() {
    static CGameRuleGrenadeKnife rule;
    return rule;
}

CGameRuleGrenadeKnife* GetGrenadeKnifeRule() { return dynamic_cast<CGameRuleGrenadeKnife*>(GetGameRule()); }

void CGameRuleGrenadeKnife::OnPostStartWorld() {
    m_Boxes.clear();
    for (const char* const name : kBoxNames) {
        const HOBJECT box = FindFirstObject(name);
        if (FindObject<GrenadeKnifeDropBox>(box))
            m_Boxes.push_back(box);
        else
            PrintLog(PrintLevel::Information, "Grenades and knives need a box \"%s\", which the level hasn't", name);
    }
}

CGameRuleGrenadeKnife::Boxes CGameRuleGrenadeKnife::GetBoxes() const {
    Boxes boxes;
    // The handles are looked up anew on each call, so a box whose object is gone drops out instead
    // of leaving a dangling pointer.
    for (const HOBJECT handle : m_Boxes)
        if (auto* const box = FindObject<GrenadeKnifeDropBox>(handle)) boxes.push_back(box);
    return boxes;
}

void CGameRuleGrenadeKnife::ReleaseMatchObjects() {
    // Update counts no further while the period is 0.
    m_fPeriod = 0;
    for (GrenadeKnifeDropBox* const box : GetBoxes()) box->Close();
}

void CGameRuleGrenadeKnife::StartMatch() {
    GameRule::StartMatch();
    ResetBoxes();
    // ResetBoxes has already started a period, but with the times from before. That is why
    // StartPeriod has to run once more after the new ones are set.
    m_Times = GetUsualTimes();
    StartPeriod();
}

void CGameRuleGrenadeKnife::OnRoundEnd(RoundResult& /*result*/) {
    ResetBoxes();
    // Takes the grenades from boxes as well, which KeepsSlot holds on to.
    ForEachPerson<CPlayerObj>(PlaysInMatch, [](CPlayerObj& player) { EmptySlot(player, kTargetSlotThrowable1); });
}

// --- When boxes come

void CGameRuleGrenadeKnife::ResetBoxes() {
    for (GrenadeKnifeDropBox* const box : GetBoxes()) box->Close();
    m_bFirstBox = true;
    m_bAnnounced = false;
    StartPeriod();
}

void CGameRuleGrenadeKnife::StartPeriod() {
    // m_bFirstBox is cleared when the first box is announced, not when it opens. If no
    // announcement was allowed in a period, the next one has the first length again.
    m_fPeriod = m_bFirstBox ? m_Times.m_fFirst : m_Times.m_fInterval;
    m_fElapsed = 0;
    m_nLastTick = g_pServer->Milliseconds();
    GAMEPROTO_SC_GRENADEKNIFE_CHEAT_RESPAWN_TIME notice;
    notice.m_fFirst = m_Times.m_fFirst;
    notice.m_fInterval = m_Times.m_fInterval;
    notice.m_fLifetime = m_Times.m_fLifetime;
    notice.m_fNotifyOffset = m_Times.m_fNotifyOffset;
    SendToClient(Pack(MSG_SC_GRENADEKINFE_CHEAT_RESPWAN_TIME, notice), {});
}

void CGameRuleGrenadeKnife::Update(float /*seconds*/) {
    for (GrenadeKnifeDropBox* const box : GetBoxes()) {
        if (!box->HasExpired()) continue;
        box->SendDestroy({}, kNoPlayer, false);
        box->Close();
    }
    if (!(m_fPeriod > 0)) return;
    const std::uint32_t now = g_pServer->Milliseconds();
    // Measured by the server's clock, not by the frame time passed in. The difference is unsigned,
    // so it stays right when the clock wraps around to 0.
    m_fElapsed += static_cast<float>(now - m_nLastTick) / 1000;
    m_nLastTick = now;
    const bool isOver = m_fElapsed >= m_fPeriod;
    // Opening comes before announcing, so a box announced in this very frame isn't opened at once.
    // If one long frame skips the whole notice time, that box opens at the end of the next period.
    if (isOver) OpenBoxes();
    // The offset is negative: with a first period of 19 s and -7, the notice goes out at 12 s and
    // the box opens at 19 s.
    if (!m_bAnnounced && m_fElapsed >= m_fPeriod + m_Times.m_fNotifyOffset) {
        m_bAnnounced = true;
        AnnounceNextBox();
    }
    if (!isOver) return;
    m_bAnnounced = false;
    StartPeriod();
}

bool CGameRuleGrenadeKnife::MayBringBoxes() const {
    const RoomInfo& room = *GetRoomInfo();
    if (IsOneOf(room.nWinType, kWinByRounds, kWinByTime))
        return m_Times.m_fNotifyOffset <= g_pRoundMgr->m_fRoundTimeLeft;
    // With a goal of 50, a best team at 39 still needs 11 and a box may come; at 40 it needs 10
    // and none does.
    return room.nWinType != kWinByKills || room.nGoal - g_pRoundMgr->m_TeamTable.GetMaxRoundWins() > kLastKills;
}

void CGameRuleGrenadeKnife::AnnounceNextBox() {
    Boxes boxes = GetBoxes();
    if (boxes.empty() || !MayBringBoxes()) return;
    // GetBoxes keeps the order of kBoxNames, so this leaves the first box alone. It needs a list
    // that isn't empty, which was checked above.
    if (std::exchange(m_bFirstBox, false)) boxes.resize(1);
    boxes.erase(std::ranges::remove_if(boxes, [](const auto* box) { return box->GetState() != State::Free; }).begin(),
                boxes.end());
    if (boxes.empty()) return;
    // The cast to an unsigned type keeps the index from being negative.
    GrenadeKnifeDropBox& next = *boxes[static_cast<std::size_t>(Rand()) % boxes.size()];
    next.Announce(m_nNextBoxId++);
    SendToClient(Pack(MSG_SC_NOTIFY_GRENADEKNIFE_DROP_BOX, next.Describe(false)), {});
}

void CGameRuleGrenadeKnife::OpenBoxes() {
    for (GrenadeKnifeDropBox* const box : GetBoxes()) {
        if (box->GetState() != State::Announced) continue;
        box->Open(ToMilliseconds(m_Times.m_fLifetime));
        SendToClient(Pack(MSG_SC_CREATE_GRENADEKNIFE_DROP_BOX, box->Describe(false)), {});
    }
}

void CGameRuleGrenadeKnife::LogInClient(HCLIENT client, std::uint8_t /*player*/) {
    for (const GrenadeKnifeDropBox* const box : GetBoxes()) {
        if (box->GetState() == State::Free) continue;
        const MessageNumber number =
            box->GetState() == State::Open ? MSG_SC_CREATE_GRENADEKNIFE_DROP_BOX : MSG_SC_NOTIFY_GRENADEKNIFE_DROP_BOX;
        SendToClient(Pack(number, box->Describe(true)), client);
    }
}

// --- Who gets what

void CGameRuleGrenadeKnife::OnBoxTaken(GrenadeKnifeDropBox& box, const CCharacter& taker) {
    // Closed before anything is handed out, so CanEnter turns away whoever comes next.
    box.Close();
    const auto team = GetTeamRecordOfCharacter(&taker);
    for (CCharacter* const character : g_pCharacterMgr->GetSlots()) {
        auto* const player = dynamic_cast<GamePlayer_GrenadeKnife*>(character);
        if (!player || !player->m_hClient) continue;
        const bool isTaker = player == &taker;
        // GiveSlot3Weapon stands last because it changes the player: it must not run for the dead
        // or for the other team.
        const bool isGiven = IsLiving(*player) && GetTeamRecordOfCharacter(player) == team &&
                             player->GiveSlot3Weapon(kBoxGrenade, isTaker);
        if (isGiven) player->SendWeapons();
        box.SendDestroy(player->m_hClient, taker.tCharacterIndex, isGiven && !isTaker);
    }
}

// --- Test rooms

/// "/ct boxnext 25"
void CGameRuleGrenadeKnife::OnChatCommand(HCLIENT /*client*/, const GAMEPROTO_CS_CHEAT_CODE& command) {
    const std::string line = ToLowerCopy(command.m_Command);
    const auto set = [&](const std::string& start, float& value) {
        if (!line.starts_with(start)) return false;
        // Skips the command and one separator: "/ct boxnext" has 11 characters, so the number is
        // read from the 12th on, counted from 0. Without a number the value is 0.
        value = line.size() > start.size() ? std::strtof(line.c_str() + start.size() + 1, nullptr) : 0;
        return true;
    };
    // The first command that fits ends the chain. Values set earlier stay in m_TestTimes, so
    // several commands add up.
    if (!set("/ct boxnext", m_TestTimes.m_fInterval) && !set("/ct boxoff", m_TestTimes.m_fLifetime) &&
        !set("/ct boxnotify", m_TestTimes.m_fNotifyOffset))
        return;
    m_Times = m_TestTimes;
    StartPeriod();
}
