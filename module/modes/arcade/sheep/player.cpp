/*
 * Holds what a player of the mode carries and what he is for a while: a wolf, hidden on the map,
 * or cursed. ReleaseAllSheep, ReleaseAllOnLeave and DropOneSheep all go through LetGo, which
 * settles what becomes of each sheep. The wolf and hidden states remember the round time at which
 * they began, and UpdateStates ends them. A curse is timed by the server clock instead and ends
 * when the player has asked for it. If he is dead when cursed, it waits in m_PendingCurse until
 * Respawn begins it.
 */
#include "modes/arcade/sheep/player.h"

#include "character/find_character.h"
#include "equipment/armor.h"
#include "modes/arcade/sheep/kinds.h"
#include "modes/arcade/sheep/manager.h"
#include "modes/arcade/sheep/rule.h"
#include "protocol/roles.h"
#include "rules/round_mgr.h"
#include "shell/capped_sum.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <utility>

REGISTER_CLASS(GamePlayer_SheepMode);

namespace {

constexpr float kWolfTime = 20;                 // seconds of the round
constexpr float kHiddenTime = 60;               // the same
constexpr std::uint32_t kShortestCurse = 2500;  // ms

float GetTimeLeft() { return g_pRoundMgr ? g_pRoundMgr->m_fRoundTimeLeft : 0; }

// The round clock runs down, so start minus now is the time gone by. A wolf since 200 seconds left
// is over at 179, as 21 > 20. A state without a start is never over.
bool IsOver(const std::optional<float>& start, float length) { return start && *start - GetTimeLeft() > length; }

void SendWolfMode(std::uint8_t slot, bool on, HCLIENT client) {
    MessageWriter message = Pack(MSG_SC_SHEEP_SETWOLFMODE);
    message.WriteBits(slot, 8);
    message.WriteBits(on, 1);
    SendToClient(message, client);
}

void SendHiddenIcon(std::uint8_t slot, bool hidden, HCLIENT client) {
    constexpr std::uint32_t kHiddenValue = 50;  // for the clients to know
    MessageWriter message = Pack(MSG_SC_SHEEP_HIDESHEEPICON);
    message.WriteBits(slot, 8);
    message.WriteBits(hidden, 1);
    message.WriteBits(hidden ? kHiddenValue : 0, 8);
    SendToClient(message, client);
}

void SendCursedInfo(std::uint8_t slot, bool cursed, bool wanted) {
    SendToClient(Pack(MSG_SC_SHEEP_CURSED_INFO,
                      GAMEPROTO_SC_SHEEP_CURSEDINFO{.m_nPlayer = slot, .m_bCursed = cursed, .m_bWanted = wanted}),
                 {});
}

}  // namespace

GamePlayer_SheepMode* FindSheepPlayer(HOBJECT object) {
    return dynamic_cast<GamePlayer_SheepMode*>(FindCharacterById(object));
}

GamePlayer_SheepMode* GetSheepPlayer(int slot) { return dynamic_cast<GamePlayer_SheepMode*>(GetCharacterInSlot(slot)); }

void GamePlayer_SheepMode::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    const GameRule_SheepMode& rule = GameRule_SheepMode::GetInstance();
    if (rule.m_bFinalPhase && rule.m_nMinigame == kMinigameWanted && m_bCursed) return;  // he is out
    GatheringPlayer::Respawn(nano, option, respawnCode);
    if (CountCarried() > 0) ReleaseAllSheep();
    // Assigns only the SheepPlayerLife part: attackers and the request to end a curse are cleared,
    // while score, curse and death count of the match stay.
    static_cast<SheepPlayerLife&>(*this) = {};
    if (rule.IsGoldMinigame()) EquipFinalPhaseWeapons();
    // The exchange empties the waiting curse, so it begins once. Whoever comes back cursed doesn't
    // become a wolf in the same respawn.
    if (const auto curse = std::exchange(m_PendingCurse, std::nullopt)) {
        TakeMeleeInHand();
        return BeginCurse(curse->m_bWanted, curse->m_nHealth);
    }
    if (GetCurrentMapIndex() == kPlainSheepMap || rule.m_bFinalPhase || rule.m_nWolfDeaths <= 0) return;
    // With m_nWolfDeaths at 3, a death count of 3 makes him a wolf and StartWolfMode sets the
    // count to 0. If a curse took that respawn, the next chance is at 6.
    if (m_nDeathCount > 0 && m_nDeathCount % rule.m_nWolfDeaths == 0) StartWolfMode();
}

bool GamePlayer_SheepMode::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // Noted before the base class applies the damage, and whatever it returns, so the slot is
    // already there if this hit kills.
    if (const GamePlayer_SheepMode* const player = FindSheepPlayer(attacker)) m_Attackers.set(player->tCharacterIndex);
    return GatheringPlayer::ApplyDamage(attacker, hit);
}

int GamePlayer_SheepMode::GetShownScore() const {
    return GameRule_SheepMode::GetInstance().m_bFinalPhase ? m_nPhaseStartScore : m_nScore;
}

// ---- His sheep

void GamePlayer_SheepMode::OnFollowerAdded(CSheepBase& sheep, bool isFirstTake) {
    // The bonus is for the first take alone; a sheep that changes hands later brings none.
    if (isFirstTake) m_nScore = CappedSum(m_nScore, sheep.m_nTakeBonus);
}

int GamePlayer_SheepMode::CountCarried() const { return static_cast<int>(GetCarried().size()); }

int GamePlayer_SheepMode::CountCarried(int kind) const {
    const std::vector<CSheepBase*> carried = GetCarried();
    return static_cast<int>(std::ranges::count(carried, kind, &CSheepBase::GetKind));
}

void GamePlayer_SheepMode::AddPointsPerSecond() {
    for (const CSheepBase* const sheep : GetCarried()) m_nScore = CappedSum(m_nScore, sheep->m_nPointsPerSecond);
}

/// Curses go back to where ordinary sheep stood, and whose place a curse has taken is gone.
void GamePlayer_SheepMode::LetGo(const std::vector<CSheepBase*>& sheep, bool isTold) {
    CSheepManager& flock = GameRule_SheepMode::GetInstance().m_Sheep;
    std::vector<KnownSheep> released;
    std::vector<HOBJECT> curses, removed;
    for (CSheepBase* const one : sheep) {
        // Copied while the sheep still has its owner and still exists, because the follow message
        // goes out after both may have changed.
        released.emplace_back(*one);
        one->SetOwner({});
        // A curse gives its point back to a normal sheep, and one with point -1 has no place left
        // and is deleted. Any other stays in the level without an owner.
        if (one->GetKind() == kSheepCurse) {
            curses.push_back(one->m_hObject);
        } else if (one->m_nPoint == -1) {
            removed.push_back(one->m_hObject);
            flock.RemoveSheep(*one);
        }
    }
    if (!removed.empty()) SendSheepDelete(removed, {});
    if (isTold) SendSheepFollow(released, kNoPlayer, tCharacterIndex);
    // Comes last: the curses have no owner by now, and the follow message that names them is out
    // before they are deleted.
    flock.RestoreCursePoints(curses);
}

void GamePlayer_SheepMode::ReleaseAllOnLeave() {
    // Without the follow message, but deleted sheep are still announced.
    LetGo(GetCarried(), false);
    m_Attackers.reset();
}

bool GamePlayer_SheepMode::DropOneSheep() {
    // A normal sheep goes first, then the first one found that is not scary. That can be a curse,
    // which LetGo turns back into a normal one at its point.
    CSheepBase* dropped = FindCarriedKind(kSheepNormal);
    if (!dropped) {
        const std::vector<CSheepBase*> carried = GetCarried();
        const auto other =
            std::ranges::find_if(carried, [](const CSheepBase* sheep) { return sheep->GetKind() != kSheepScary; });
        if (other == carried.end()) return false;
        dropped = *other;
    }
    LetGo({dropped});
    return true;
}

// ---- What he is for a while

void GamePlayer_SheepMode::UpdateStates() {
    if (IsOver(m_fWolfStart, kWolfTime)) EndWolfMode();
    if (IsOver(m_fHiddenStart, kHiddenTime)) SetHiddenIcon(false);
    // A request that comes early is kept, not refused: asked for after 1000 ms, the curse ends in
    // the first frame at or after 2500 ms.
    if (m_bCursed && m_bUncurseAsked && g_pServer->Milliseconds() - m_nCurseStart >= kShortestCurse) Uncurse();
}

void GamePlayer_SheepMode::StartWolfMode() {
    m_nDeathCount = 0;
    m_fWolfStart = GetTimeLeft();
    ++m_nWolves;
    SendWolfMode(tCharacterIndex, true, {});
}

void GamePlayer_SheepMode::EndWolfMode() {
    m_fWolfStart.reset();
    SendWolfMode(tCharacterIndex, false, {});
}

void GamePlayer_SheepMode::SetHiddenIcon(bool hidden) {
    // Hiding again while hidden starts the 60 seconds anew.
    m_fHiddenStart = hidden ? std::optional(GetTimeLeft()) : std::nullopt;
    SendHiddenIcon(tCharacterIndex, hidden, {});
}

void GamePlayer_SheepMode::TellStates(HCLIENT client) const {
    if (m_fWolfStart) SendWolfMode(tCharacterIndex, true, client);
    if (m_fHiddenStart) SendHiddenIcon(tCharacterIndex, true, client);
}

void GamePlayer_SheepMode::SetArmourEquipped(bool equipped) {
    // The pieces stay in their places and only the flag changes, so Uncurse can put the same
    // armour on again.
    for (const std::uint8_t index : {m_anArmorIndex[0], m_anArmorIndex[1], m_nExtraArmorIndex})
        if (CArmor* const armour = GetArmor(index)) armour->m_bEquipped = equipped;
}

/// Clients put it on in each life, also in that of somebody who has come back with a curse.
bool GamePlayer_SheepMode::OnSetArmorReq(MessageReader message) {
    // The base class goes first, so that whatever it puts on is taken off again below.
    const bool isHeard = GatheringPlayer::OnSetArmorReq(message);
    if (m_bCursed) {
        SetArmourEquipped(false);
        SendAIScore();
    }
    return isHeard;
}

void GamePlayer_SheepMode::Curse(bool wanted, int health) {
    // Only ever added to, so an ordinary curse doesn't take the wanted mark from somebody who has
    // it.
    m_bWanted |= wanted;
    if (!m_bAlive) {
        m_PendingCurse = {wanted, health};
        return;
    }
    ReleaseAllSheep();
    if (wanted) TakeMeleeInHand();
    BeginCurse(wanted, health);
}

void GamePlayer_SheepMode::BeginCurse(bool wanted, int health) {
    // An ordinary curse comes with the default health of 0, which must not be set.
    if (wanted) SetHealth(health);
    SetArmourEquipped(false);
    SendAIScore();
    m_bCursed = true;
    m_bUncurseAsked = false;
    // Counted from here, so for a curse that waited the shortest time starts at the respawn and
    // not at the call of Curse.
    m_nCurseStart = g_pServer->Milliseconds();
    SendCursedInfo(tCharacterIndex, true, wanted);
}

void GamePlayer_SheepMode::Uncurse() {
    m_bCursed = m_bUncurseAsked = false;
    m_PendingCurse.reset();
    SetArmourEquipped(true);
    SendAIScore();
    SendCursedInfo(tCharacterIndex, false, false);
}
