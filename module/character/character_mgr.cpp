/*
 * Keeps the table of characters by slot and answers questions about it, from simple searches to
 * score ranks and bonuses. SetCharacter and RemoveCharacter write the entries and keep the two
 * counts in step with them, telling the server app about each change in the number of humans.
 * DeleteCharacter also cuts a character's ties to the others, his weapons and his client before
 * his object goes, while Forget merely takes him out of the table. An empty slot is a null
 * pointer, so searches have to allow for it.
 */
#include "character/character_mgr.h"

#include "character/lookups.h"
#include "cheat/checks.h"
#include "data/character_type.h"
#include "data/host_tables.h"
#include "data/item_abilities.h"
#include "data/item_bute.h"
#include "data/table_searches.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/message_class.h"
#include "protocol/server_app.h"
#include "rules/participants.h"
#include "shell/globals.h"

#include <algorithm>
#include <vector>

namespace {

// Everybody is far away from the server: that is worth a notice, once.
constexpr std::uint32_t kHighPing = 200;  // ms
constexpr int kPingPlayers = 4;
constexpr float kHighPingTime = 30;  // seconds
// Stored in the timer itself: a negative time means that the notice is out and stops further
// counting.
constexpr float kNoticeSent = -1;

bool IsPerson(const CCharacter& character) { return !character.IsComputerPlayer(); }

/// In the order of the slots; null for none.
template <class Test>
CCharacter* FindFirst(std::span<CCharacter* const> characters, Test fits) {
    // Empty slots are passed over here, so a test may take its character by reference.
    const auto found =
        std::ranges::find_if(characters, [&](const CCharacter* character) { return character && fits(*character); });
    return found != characters.end() ? *found : nullptr;
}

void TellHumanCount(int count) {
    MessageWriter notice = Pack(AppNotice::HumanCount);
    notice.WriteBits(static_cast<std::uint32_t>(count), 32);
    g_pServer->SendToServerApp(notice);
}

/// What the abilities of a player's items add to the points for monsters, percent.
int GetBonusOfAbility(CPlayerObj& player, int ability, int group) {
    const int count = player.GetItemEffectValue(ability, kAnyWeaponClass);
    if (count < 1) return 0;
    const HostRow row = FindRowMatch(g_pServer->GetHostTable(kItemAbilityTable), ability, 1, group, -1, 0, count);
    // The fraction is cut off, not rounded: 12.9 gives 12.
    return TruncateToInt32(row.Real("value_1"));
}

ScoreBoardRecord MakeScoreBoardRecord(const CCharacter& character, int slot) {
    const UserInfo& user = *GetUserInfoSlot(slot);
    ScoreBoardRecord record{.m_nPlayer = static_cast<std::uint8_t>(slot),
                            .m_szName = user.bInUse ? user.szUserCharname : character.GetName(),
                            .m_nHealth = character.m_nHealth,
                            .m_nPing = static_cast<std::int32_t>(character.m_nPing),
                            .m_nUserNumber = user.bInUse ? user.nUserNumber : -1,
                            .m_nRank = user.nRank,
                            .m_nAIScore = character.m_tScore[kScoreAIKillScore] / 10,
                            .m_tScore = character.m_tScore};
    // A user who is in the room but not in the match shows -2 for ping, kills and deaths; his
    // other scores stay as they are.
    if (user.bInUse && !PlaysInMatch(slot))
        record.m_nPing = record.m_tScore[kScoreKills] = record.m_tScore[kScoreDeaths] = -2;
    return record;
}

}  // namespace

// Who is where.

CCharacter* CCharacterMgr::GetCharacter(int slot) const { return IsSlot(slot) ? m_apCharacter[slot] : nullptr; }

CCharacter* CCharacterMgr::GetCharacterByHandle(HOBJECT object) const {
    return FindFirst(m_apCharacter, [=](const CCharacter& character) { return character.m_hObject == object; });
}

CCharacter* CCharacterMgr::GetCharacterByClient(HCLIENT client) const {
    const BaseClass* const object = g_pServer->ClientObject(client);
    static std::size_t s_nSlot = 0;  // clients mostly say several things in a row
    if (object && m_apCharacter[s_nSlot] == object) return m_apCharacter[s_nSlot];
    const auto found = std::ranges::find(m_apCharacter, object);
    // A null object would match the first empty slot; testing for it keeps the remembered slot
    // from moving there.
    if (!object || found == std::end(m_apCharacter)) return nullptr;
    s_nSlot = static_cast<std::size_t>(found - std::begin(m_apCharacter));
    return *found;
}

CCharacter* CCharacterMgr::GetFirstHumanCharacter() const { return FindFirst(m_apCharacter, IsPerson); }

CCharacter* CCharacterMgr::FindHumanByUsn(int userNumber) const {
    return FindFirst(m_apCharacter, [=](const CCharacter& character) {
        return IsPerson(character) && character.m_nUsn == userNumber;
    });
}

// Returns the player whose m_nChecker is this slot, so the slot is the checker's and not his own.
// There may be several; the lowest slot comes first.
CPlayerObj* CCharacterMgr::FindWatcherOf(int slot) const {
    return dynamic_cast<CPlayerObj*>(FindFirst(m_apCharacter, [=](const CCharacter& character) {
        const auto* const player = dynamic_cast<const CPlayerObj*>(&character);
        return player && IsPerson(character) && player->m_nChecker == slot;
    }));
}

CCharacter* CCharacterMgr::GetRandomAliveHuman() const {
    std::vector<CCharacter*> alive;
    std::ranges::copy_if(m_apCharacter, std::back_inserter(alive), [](const CCharacter* character) {
        return character && character->m_bAlive && IsPerson(*character);
    });
    return alive.empty() ? nullptr : alive[GetRandomInt(0, static_cast<int>(alive.size()) - 1)];
}

std::uint8_t CCharacterMgr::GetSlotIndex(const CCharacter* character) const {
    const auto found = std::ranges::find(m_apCharacter, character);
    // A null character would be found in an empty slot, hence the test of the pointer as well.
    return character && found != m_apCharacter.end() ? static_cast<std::uint8_t>(found - m_apCharacter.begin())
                                                     : kNoPlayer;
}

int CCharacterMgr::FindUserSlotByUserId(std::string_view userId) const {
    // Goes from the top slot down, so of two users with the same id the higher slot wins. An empty
    // id ends the loop before it starts.
    for (int slot = kMaxPlayers - 1; slot >= 0 && !userId.empty(); --slot)
        if (GetUserInfoSlot(slot)->bInUse && GetUserInfoSlot(slot)->szUserID == userId) return slot;
    return -1;
}

// The cursor stays where the last call left it, so people take turns: with playing people in slots
// 1, 4 and 6 and the cursor at 4, the next calls give 6, 1 and 4. The slot to skip isn't returned
// even if nobody else is there; the result is then kNoPlayer.
std::uint8_t CCharacterMgr::FindNextHumanSlot(int slotToSkip) {
    for (int i = 0; i < kMaxPlayers; ++i) {
        m_nCursor = (m_nCursor + 1) % kMaxPlayers;
        const CCharacter* const character = m_apCharacter[m_nCursor];
        if (m_nCursor != slotToSkip && character && character->IsPlayingPerson())
            return static_cast<std::uint8_t>(m_nCursor);
    }
    return kNoPlayer;
}

int CCharacterMgr::CountCharactersInPlay() const {
    return static_cast<int>(std::ranges::count_if(
        m_apCharacter, [](const CCharacter* character) { return character && character->m_bAlive; }));
}

// Characters come and go.

void CCharacterMgr::SetCharacter(CCharacter* character, int slot) {
    if (!IsSlot(slot)) return;
    DeleteCharacter(slot);
    m_apCharacter[slot] = character;
    ++m_nCount;
    if (character->IsPlayingPerson()) TellHumanCount(++m_nHumanCount);
}

// Does nothing unless the character really stands in that slot, so a repeated call can't lower the
// counts twice. IsPlayingPerson has to answer as it did in SetCharacter, or the human count
// drifts.
void CCharacterMgr::RemoveCharacter(CCharacter* character, int slot) {
    if (!character || GetCharacter(slot) != character) return;
    m_apCharacter[slot] = nullptr;
    --m_nCount;
    if (character->IsPlayingPerson()) TellHumanCount(--m_nHumanCount);
}

void CCharacterMgr::DeleteCharacter(int slot) {
    CCharacter* const character = GetCharacter(slot);
    if (!character) return;
    character->StopDefusing();
    // Must come before the new checkers are chosen: with the slot empty, FindNextHumanSlot can't
    // hand out the leaving character again.
    RemoveCharacter(character, slot);
    for (CCharacter* const other : m_apCharacter)
        if (other) other->m_setDamagers.reset(static_cast<std::size_t>(slot));  // the next one there hasn't helped

    // Each pass gives one player another checker, so he no longer matches and the search moves on
    // to the next until none is left.
    while (CPlayerObj* const checked = FindWatcherOf(slot)) {
        checked->m_nChecker = FindNextHumanSlot(checked->tCharacterIndex);
        ChangeChecker(checked, checked->m_nChecker);
    }
    ReleaseWeaponsOf(static_cast<std::uint8_t>(slot));
    character->TakeArmorOff();
    if (auto* const player = dynamic_cast<CPlayerObj*>(character)) {
        player->ClearItemEffectList();
        // A client that already has another object keeps it.
        if (g_pServer->ClientObject(player->m_hClient) == player)
            g_pServer->SetClientObject(player->m_hClient, nullptr);
        player->m_hClient = {};
    }
    character->ResetForRound();
    // Comes last, since the steps above still use the character.
    g_pServer->RemoveObject(character->m_hObject);
}

void CCharacterMgr::Forget(const CCharacter* character) {
    const auto slot = std::ranges::find(m_apCharacter, character);
    // A null may match an empty slot, but RemoveCharacter ignores it.
    if (slot != m_apCharacter.end()) RemoveCharacter(*slot, static_cast<int>(slot - m_apCharacter.begin()));
}

// Questions about the whole room.

void CCharacterMgr::UpdateReversePing(float seconds, int slot) {
    // With fewer than four humans the timer stands still; it is neither raised nor reset.
    if (m_fReversePingTimer < 0 || m_nHumanCount < kPingPlayers) return;
    const bool isSomebodyNear = std::ranges::any_of(m_apCharacter, [](const CCharacter* character) {
        return character && character->IsPlayingPerson() && character->m_nPing < kHighPing;
    });
    // One playing person with a ping under 200 sets the time back to 0, so the thirty seconds have
    // to be unbroken.
    m_fReversePingTimer = isSomebodyNear ? 0 : m_fReversePingTimer + seconds;
    if (m_fReversePingTimer < kHighPingTime) return;
    m_fReversePingTimer = kNoticeSent;
    if (const auto* const player = dynamic_cast<CPlayerObj*>(GetCharacter(slot)))
        g_pServer->SendToClient(Pack(MSG_SC_REVERSEPING), player->m_hClient, Delivery::Guaranteed);
}

int CCharacterMgr::GetBonusPerPlayerNum(int extraPlayers) const {
    constexpr int kPercent[] = {1, 5, 10, 20, 25};
    // Three humans and one extra player make 4, which gives 20 percent; from five on it stays at
    // 25.
    return kPercent[std::clamp(m_nHumanCount + extraPlayers, 1, 5) - 1];
}

void CCharacterMgr::ApplyItemBonusTotals(std::span<std::uint16_t, kMaxPlayers> totals) {
    if (!g_pServer->GetHostTable(kItemAbilityTable)) return;
    int shared = 0;
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        auto* const player = dynamic_cast<CPlayerObj*>(m_apCharacter[slot]);
        if (!player) continue;
        totals[slot] = static_cast<std::uint16_t>(GetBonusOfAbility(*player, kAbilityOwnPoints, 1));
        for (const ItemAbility ability : {kAbilitySharedPoints, kAbilitySharedPoints2})
            shared += GetBonusOfAbility(*player, ability, 2);
    }
    // Needs a second pass, because the shared sum is complete only after all players have been
    // asked. Own bonuses of 10 and 0 with shared ones of 5 and 3 end as 18 and 8. A slot without a
    // player adds the sum to whatever the caller had put there.
    for (int slot = 0; slot < kMaxPlayers; ++slot) {
        totals[slot] = static_cast<std::uint16_t>(totals[slot] + shared);
        if (m_apCharacter[slot]) m_apCharacter[slot]->SetItemBonus(totals[slot]);
    }
}

int CCharacterMgr::WriteCharacterNames(std::span<ScoreBoardRecord, kMaxPlayers> out) const {
    int count = 0;
    // Records are packed from the front: characters in slots 0 and 3 fill out[0] and out[1], and
    // m_nPlayer keeps the slot.
    for (int slot = 0; slot < kMaxPlayers; ++slot)
        if (m_apCharacter[slot]) out[count++] = MakeScoreBoardRecord(*m_apCharacter[slot], slot);
    return count;
}

int CCharacterMgr::GetScoreRank(int slot) const {
    const CCharacter* const ranked = GetCharacter(slot);
    if (!ranked) return 0;
    // Counts those with strictly more kills, so ranks start at 0 and equals share one: 12, 9, 9
    // and 4 kills give 0, 1, 1 and 3.
    return static_cast<int>(std::ranges::count_if(m_apCharacter, [&](const CCharacter* character) {
        return character && character->m_tScore[kScoreKills] > ranked->m_tScore[kScoreKills];
    }));
}

int CCharacterMgr::GetCharacterTypeByDressItems(const UserInfo* user) const {
    if (!user) return -1;
    for (const std::int32_t dress : user->aDressItemInfoIndex) {
        const ItemBute* const item = GetItemBute(static_cast<std::uint32_t>(dress));
        if (GetSpecialDressId(item) == -1) continue;
        // The type is the one whose record has the same item name. Type 0 isn't tried, and no
        // match ends in -1.
        for (int type = 1; type < GetCharacterTypeCount(); ++type)
            if (GetCharacterTypeBute(type)->ItemName == item->ItemName) return type;
        break;  // only the first one counts
    }
    return -1;
}
