#include "modes/wave/cards/tech_card_registry.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "data/item_bute.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/replication.h"
#include "player/player_obj.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/utils.h"

#include <algorithm>
#include <array>
#include <map>
#include <memory>
#include <optional>
#include <utility>
#include <vector>

namespace {

constexpr double kMilliseconds = 1000;

using CardPointer = std::unique_ptr<TechCard>;
using Cards = std::map<HOBJECT, CardPointer>;

Cards g_Active;
// Filled by SwapToTemporaryCard. A card in here gets no Update, so its cool down stands still
// until BringBack puts it in force again.
Cards g_Saved;
/// By player and type: the clock at which a card that was put away would have cooled down. Another one of its type
/// isn't ready sooner.
std::map<std::pair<HOBJECT, std::uint16_t>, std::uint32_t> g_CoolDowns;
std::map<HOBJECT, std::uint32_t> g_PassiveCoolDowns;  ///< the same for what cards do by themselves, whatever their type
std::vector<CardPointer> g_Retired;                   ///< a card may cause its own end: it stays until the next frame

struct CardFactories {
    TechCardFactory m_pUsual = nullptr;
    TechCardFactory m_pTM = nullptr;
};
// Constant initialization has the table ready before a TechCardRegistration writes into it, even
// one that is a static object of another source file. A type without a factory stays null and
// can't be created.
constinit std::array<CardFactories, kHighestCardType + 1> g_Factories{};

TechCard* Find(const Cards& cards, HOBJECT player) {
    const auto card = cards.find(player);
    return card != cards.end() ? card->second.get() : nullptr;
}

// Release runs at once, but the object lives until UpdateTechCards clears the list. So a method of
// the card that led to its removal can still return into it.
void Retire(CardPointer card) {
    card->Release();
    g_Retired.push_back(std::move(card));
}

std::uint32_t GetClockAfter(float seconds) { return g_pServer->Milliseconds() + ToMilliseconds(seconds); }

// Must run while the card still has its owner and its timers. For a dead or missing owner nothing
// is noted, and a temporary card leaves a note for the passive skill alone.
void NoteCoolDown(HOBJECT player, const TechCard& card) {
    const CPlayerObj* const owner = card.GetOwner();
    if (!owner || !owner->IsAlive()) return;
    if (const float rest = card.GetPassiveCoolDown(); rest > 0) g_PassiveCoolDowns[player] = GetClockAfter(rest);
    if (card.m_bTemporary) return;
    const bool isEmpty = card.m_bUsesCharges && card.m_nCharges < 1;
    // With a cool time of 30 s of which 12 have passed, the type is ready 18 s from now. A card
    // that is merely partly used has the whole 30 s ahead of it.
    if (card.IsCoolingDown() || isEmpty)
        g_CoolDowns[{player, card.GetCardType()}] = GetClockAfter(card.m_fCoolTime - card.m_fCoolElapsed);
    else if (card.IsPartlyUsed())
        g_CoolDowns[{player, card.GetCardType()}] = GetClockAfter(card.m_fCoolTime);
}

/// Seconds; 0 when it is over.
float GetRest(std::uint32_t end) {
    // The clock is an unsigned 32-bit count that wraps, so the difference is taken first and read
    // as signed. With an end of 100 and a clock 100 ms before the wrap, it is 200, which gives 0.2
    // s. An end that has passed gives a negative number and so 0.
    return static_cast<float>(std::max(static_cast<std::int32_t>(end - g_pServer->Milliseconds()), 0) / kMilliseconds);
}

// The note is taken out of the map, so it serves one card; that card writes a new one when it is
// removed.
void ResumeCoolDown(HOBJECT player, TechCard& card) {
    const auto noted = g_CoolDowns.extract({player, card.GetCardType()});
    const float rest = noted ? GetRest(noted.mapped()) : 0;
    if (rest > 0) card.ResumeCoolDown(rest);
}

/// It also runs on while he has cards without a passive skill.
void ResumePassiveCoolDown(HOBJECT player, TechCard& card) {
    // Unlike the note by type, this one stays in the map, so that the next card he changes to
    // finds it as well.
    const auto noted = g_PassiveCoolDowns.find(player);
    const float rest = noted != g_PassiveCoolDowns.end() ? GetRest(noted->second) : 0;
    if (rest > 0) card.ResumePassiveCoolDown(rest);
}

// Shared by both maps. The cool down is noted after EndContinuous, so it reflects the state in
// which that call leaves the card.
void Remove(Cards& cards, HOBJECT player) {
    if (TechCard* const card = Find(cards, player)) {
        card->EndContinuous(kEndCardGone);
        NoteCoolDown(player, *card);
    }
    // The player is looked up anew instead of keeping an iterator across the calls above. Without
    // a card for him the extracted node is empty and nothing is retired.
    if (auto place = cards.extract(player)) Retire(std::move(place.mapped()));
}

void ReleaseAll(Cards& cards) {
    // The map is emptied before the first Release, so a lookup in it during the loop finds no card
    // that is half gone. No cool downs are noted here, unlike in Remove.
    for (auto& [player, card] : std::exchange(cards, {})) Retire(std::move(card));
}

// A copy of the keys, for loops whose body changes the map.
std::vector<HOBJECT> GetPlayers(const Cards& cards) {
    std::vector<HOBJECT> players;
    players.reserve(cards.size());
    for (const auto& [player, card] : cards) players.push_back(player);
    return players;
}

void Add(HOBJECT player, CardPointer card) {
    // The place must be free: try_emplace keeps a card that is already there, and the new one
    // would be destroyed with the parameter. CreateTechCard checks for that, and BringBack removes
    // the old card first.
    const TechCard& added = *g_Active.try_emplace(player, std::move(card)).first->second;
    if (PlayerReplicationInfo* const info = FindPlayerReplicationInfo(player))
        info->m_TechCardType = added.GetCardType();
}

// Expects that the caller has taken the old card away, and answers false while one is still in
// force. `previous` matters just for a Commander card that follows another in the TM game type.
bool CreateTechCard(CPlayerObj& player, std::uint16_t type, bool isTemporary, const TechCard* previous) {
    if (type > kHighestCardType) return false;
    const bool isTM = GetGameType() == kGameTypeSuperSoldierTM;
    const TechCardFactory factory = isTM ? g_Factories[type].m_pTM : g_Factories[type].m_pUsual;
    if (!factory || FindTechCard(player.m_hObject)) return false;

    CardPointer card = factory(player);
    // The flag index and m_bTemporary are set before Init, so that Init can already go by them.
    if (isTM && type == kCardCommander && previous && previous->GetCardType() == kCardCommander)
        card->SetFlagFunctionIndex(previous->GetFlagFunctionIndex());
    card->m_bTemporary = isTemporary;
    card->Init();
    // Moving the pointer into the map doesn't move the card itself, so this reference stays good
    // after Add.
    TechCard& added = *card;
    Add(player.m_hObject, std::move(card));
    if (PlayerReplicationInfo* const info = FindPlayerReplicationInfo(player.m_hObject)) FollowHealth(*info);
    added.ApplyLevelHP(&player);
    added.SendActiveBegin();
    added.SendGemBonus();
    // A temporary card starts ready even if its type has a note, and the note stays for a later
    // card of his own. The passive cool down holds for both sorts.
    if (!isTemporary) ResumeCoolDown(player.m_hObject, added);
    ResumePassiveCoolDown(player.m_hObject, added);
    return true;
}

/// Takes the place of the card in force.
TechCard* BringBack(HOBJECT player) {
    // A player without a saved card keeps the one in force, since the test comes before
    // RemoveTechCard. No noted cool down is resumed here: the saved card is the same object and
    // still has its own timers.
    auto saved = g_Saved.extract(player);
    if (!saved) return nullptr;
    RemoveTechCard(player);
    TechCard& card = *saved.mapped();
    card.EndContinuous(kEndCardGone);
    card.Init();
    Add(player, std::move(saved.mapped()));
    card.ApplyLevelHP(card.GetOwner());
    return &card;
}

// A card with charges and instant recharge is finished at 0 charges: with 2 left it stays, whether
// it cools down or not. Others are finished as soon as they aren't cooling down. Neither counts
// before the active skill has ended.
bool IsFinished(const TechCard& card) {
    if (!card.m_bActiveFinished) return false;
    return card.m_bUsesCharges && card.m_bInstantRecharge ? card.m_nCharges < 1 : !card.m_bCoolingDown;
}

/// Those whose temporary card is used up.
void ApplySavedTechCards() {
    if (g_Saved.empty()) return;
    // BringBack takes entries out of g_Saved, so the loop goes over a copy of the players.
    for (const HOBJECT player : GetPlayers(g_Saved)) {
        const TechCard* const current = FindTechCard(player);
        if (!current || !IsFinished(*current)) continue;
        CPlayerObj* const owner = current->GetOwner();
        if (owner && owner->IsAlive()) PutCardWeaponAway(*owner);  // a launcher may have warheads left
        // Read before BringBack, which releases and retires the current card.
        const bool wasFlagCard = GetGameType() == kGameTypeSuperSoldierTM && current->GetCardType() == kCardCommander;
        TechCard* const card = BringBack(player);
        if (!card) continue;
        if (wasFlagCard)
            card->CancelActive();
        else
            card->SendActiveBegin();
        card->SendGemBonus();
    }
}

/// The card that he has brought along: an item, or in two of the game types a part of his bag.
std::optional<std::uint16_t> ChooseCardType(CPlayerObj& player) {
    // Nothing is answered when there is no user or, in the wave game type, no card in the
    // inventory. GiveOwnCard then leaves things as they are.
    const UserInfo* const user = GetUserInfoSlot(player.tCharacterIndex);
    if (GetGameType() == kGameTypeWave) {
        if (user) player.m_TechCard = user->tTechCard;
        const OwnedItem* const item = player.FindInventoryEntry(kUseTechCard);
        if (!item) return {};
        return static_cast<std::uint16_t>(item->nValue);
    }
    if (!user) return {};
    // A negative bag number counts as the first bag: -1 reads tBag[0].
    player.m_TechCard = user->tBag[std::max<int>(player.m_nBag, 0)].tTechCard;
    return static_cast<std::uint16_t>(player.m_TechCard.nType);
}

void GiveOwnCard(int slot) {
    auto* const player = PlaysInMatch(slot) ? dynamic_cast<CPlayerObj*>(GetCharacterInSlot(slot)) : nullptr;
    const auto type = player ? ChooseCardType(*player) : std::nullopt;
    if (type) ReplaceTechCard(player, *type);
}

}  // namespace

TechCardRegistration::TechCardRegistration(TechCardType type, TechCardFactory factory, TechCardFactory factoryTM) {
    g_Factories[type] = {factory, factoryTM};
}

TechCard* FindTechCard(HOBJECT player) { return Find(g_Active, player); }
TechCard* FindSavedTechCard(HOBJECT player) { return Find(g_Saved, player); }
void RemoveTechCard(HOBJECT player) { Remove(g_Active, player); }
void RemoveSavedTechCard(HOBJECT player) { Remove(g_Saved, player); }

bool IsCardType(std::uint16_t type) { return type <= kHighestCardType && g_Factories[type].m_pUsual; }

bool IsBaseCardType(std::uint16_t type) {
    return IsOneOf(type, kCardDemolition, kCardMedic, kCardMarksman, kCardJuggernaut, kCardBlaster, kCardPanther,
                   kCardHunter, kCardShock, kCardShield, kCardFuzzy, kCardCommander, kCardJoker);
}

// Both removals may note a cool down and CreateTechCard picks it up, so changing to the same type
// doesn't make a used card ready. The old cards go even when the new type turns out not to exist.
bool ReplaceTechCard(CCharacter* character, std::uint16_t type) {
    auto* const player = dynamic_cast<CPlayerObj*>(character);
    if (!player) return false;
    RemoveSavedTechCard(player->m_hObject);
    RemoveTechCard(player->m_hObject);
    return CreateTechCard(*player, type, false, nullptr);
}

bool SwapToTemporaryCard(CCharacter* character, std::uint16_t type, const TechCard* previous) {
    auto* const player = dynamic_cast<CPlayerObj*>(character);
    if (!player) return false;
    if (TechCard* const card = FindTechCard(player->m_hObject)) {
        card->EndContinuous(kEndCardGone);
        if (auto own = g_Active.extract(player->m_hObject)) {
            // If he already plays a temporary card, his own one is in g_Saved and insert refuses
            // the second. The refused node comes back in `kept.node` and is retired, so his own
            // card is never replaced there by a temporary one.
            const auto kept = g_Saved.insert(std::move(own));
            if (!kept.inserted) Retire(std::move(kept.node.mapped()));
        }
    }
    if (type == kCardJoker) {
        // Drawn again until IsBaseCardType accepts the number.
        do type = static_cast<std::uint16_t>(GetRandomInt(1, kHighestCardType));
        while (!IsBaseCardType(type));
    }
    return CreateTechCard(*player, type, true, previous);
}

// Doesn't ask whether the temporary card is used up, as ApplySavedTechCards does. Without a saved
// card nothing happens.
void RestoreSavedTechCard(CCharacter* character) {
    TechCard* const card = BringBack(character->m_hObject);
    if (!card) return;
    card->SendActiveBegin();
    card->SendGemBonus();
}

void EndTechCardContinuous(HOBJECT player, std::uint8_t reason) {
    if (TechCard* const card = FindTechCard(player)) card->EndContinuous(reason);
}

void ForgetCoolDowns(HOBJECT player) {
    std::erase_if(g_CoolDowns, [=](const auto& entry) { return entry.first.first == player; });
    g_PassiveCoolDowns.erase(player);
}

// The card stays his; just what it is doing ends.
void StopTechCardActive(HOBJECT player) {
    TechCard* const card = FindTechCard(player);
    if (!card) return;
    card->EndContinuous(kEndStopped);
    card->CancelActive();
}

// Releasing first also clears the notes, so no cool down of an earlier match reaches the new
// cards.
void CreateTechCardsForMatch() {
    ReleaseTechCards();
    for (int slot = 0; slot < kMaxPlayers; ++slot) GiveOwnCard(slot);
}

void ReleaseTechCards() {
    ReleaseAll(g_Active);
    ReleaseAll(g_Saved);
    g_CoolDowns.clear();
    g_PassiveCoolDowns.clear();
}

void UpdateTechCards(float seconds) {
    g_Retired.clear();
    // An Update may add or remove cards, which could break an iterator into g_Active. So the
    // players are copied first and each is looked up again; one whose card has gone meanwhile is
    // skipped.
    std::array<HOBJECT, kMaxPlayers> players;
    std::size_t count = 0;
    for (const auto& [player, card] : g_Active)
        if (count < players.size()) players[count++] = player;
    for (std::size_t i = 0; i < count; ++i)
        if (TechCard* const card = FindTechCard(players[i])) card->Update(seconds);
    // Comes after the updates, so a temporary card that finishes in this frame gives way in the
    // same frame.
    ApplySavedTechCards();
}

void ReloadTechCardScripts() {
    for (const auto& [player, card] : g_Active) card->ReadCardScriptData();
}

void OnTechCardLogIn(HCLIENT client, std::uint8_t slot) {
    if (!GetCharacterInSlot(slot)) return;
    GiveOwnCard(slot);
    // His own card has been dealt by now, so its state is among those that he gets.
    for (const auto& [player, card] : g_Active) card->SendStateToClient(client);
}

void OnTechCardLogOut(HCLIENT client, std::uint8_t slot) {
    CCharacter* const character = GetCharacterInSlot(slot);
    if (!character) return;
    if (TechCard* const card = FindTechCard(character->m_hObject)) card->OnOwnerLogOut(client, character);
    RemoveTechCard(character->m_hObject);
    RemoveSavedTechCard(character->m_hObject);
    // Has to come last: the two removals above may just have noted cool downs under his handle.
    ForgetCoolDowns(character->m_hObject);
}
