/*
 * Chooses the mission cards that a round offers and runs the one that was picked. The host table
 * is first sorted into one card id for each kind and level; PrepareOffer draws kinds and then a
 * level for each, and ActivateOffered makes one of them current. There is one card object for each
 * kind, which SetupCard fills from a table row when needed. InitCards and SetObjectManager have to
 * come before any of this.
 */
#include "modes/kings/cards/card_agent.h"

#include "character/achievements.h"
#include "character/character.h"
#include "character/find_character.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "modes/kings/points.h"
#include "modes/kings/rule.h"
#include "protocol/kings.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr int kEnoughForMates = 4;  // followers

// Offers of a match, counted from 0, from which on there are harder cards.
constexpr int kFirstNormalOffer = 3;
constexpr int kFirstVeryHardOffer = 5;

// Kinds that are left out while there are fewer than kEnoughForMates followers.
bool NeedsMates(int kind) { return IsOneOf(kind, kCardMate, kCardMateJump, kCardThrowBomb); }

// A card's id is its row number in the table. Without the table the row is empty, which callers
// test for.
HostRow FindCardRow(int cardId) {
    const HostTable* const cards = g_pServer->GetHostTable(kMissionCardTable);
    return cards ? cards->GetRowAt(cardId) : HostRow{};
}

/// Also a chance of 0 comes true now and then.
bool IsDrawn(int chance) { return Rand() % 100 <= chance; }

}  // namespace

// ---- Worlds and matches

void CMissionCardAgent::InitCards() {
    // The position in m_Cards is the kind, which SetupCard relies on.
    for (int kind = 0; kind < kMissionCardKinds; ++kind) m_Cards.push_back(CreateMissionCard(kind));
    BuildKindRecords();
    ReadChances();
}

void CMissionCardAgent::SetObjectManager(KingsServerObjectManager* objects) {
    m_pObjects = objects;
    // Reaches the cards that exist now. Cards created afterwards need another call, as in
    // BeginMatch.
    for (const auto& card : m_Cards) card->m_pObjects = objects;
}

// Resets everything at once: the cards, the offers, the counter, the commander and also
// m_pCurrent, which points into the cards that go away here.
void CMissionCardAgent::ReleaseCards() { *this = {}; }

void CMissionCardAgent::BeginMatch() {
    if (m_Cards.empty()) return;  // the world is none of this mode
    // Kept aside because ReleaseCards clears it; the new cards get it at the end.
    KingsServerObjectManager* const objects = m_pObjects;
    ReleaseCards();
    InitCards();
    SetObjectManager(objects);
}

void CMissionCardAgent::NotifyRoundStart() {
    for (const auto& card : m_Cards) card->OnRoundStart();
}

void CMissionCardAgent::SetCommander(const CCharacter* character) {
    // Without a character the former commander stays.
    if (character) m_hCommander = character->m_hObject;
}

/// The last row of a kind and level counts.
void CMissionCardAgent::BuildKindRecords() {
    const HostTable* const cards = g_pServer->GetHostTable(kMissionCardTable);
    // Then no kind is in rotation, and BuildOffer fills every place with kCardDefault.
    if (!cards) PrintLog(PrintLevel::Error, "There is no host table %d: there are no missions", kMissionCardTable);
    for (int id = 0; cards && id < cards->GetRowCount(); ++id) {
        const HostRow row = cards->GetRowAt(id);
        const int kind = row.Int("kind"), level = row.Int("level");
        // Kind and level become array positions below, so rows outside their ranges are left out,
        // as are those that are not in rotation.
        if (kind < 0 || kind >= kMissionCardKinds || level < 0 || level >= kLevels || !row.Bool("in_rotation"))
            continue;
        MissionKindRecord& record = m_Kinds[static_cast<std::size_t>(kind)];
        record.m_bInRotation = true;
        // A level that no row fills stays 0, which the choice below reads as no card.
        record.m_nCards[static_cast<std::size_t>(level)] = id;
    }
}

void CMissionCardAgent::ReadChances() {
    ReadScriptValues({{"Kings_Probability_MissionCard_RandomCard_Chance", &m_nRandomCardChance},
                      {"Kings_Probability_MissionCard_VeryHard_Chance", &m_nVeryHardChance},
                      {"Kings_Probability_MissionCard_Normal_Chance", &m_nNormalChance}});
}

// ---- The choice

void CMissionCardAgent::PrepareOffer() {
    // Has to come first: it moves the old offer into m_nPreviousKinds and clears it, and
    // BuildOffer then leaves those kinds out.
    RememberOffer();
    BuildOffer();
    SendMissionChoice({});
}

void CMissionCardAgent::RememberOffer() {
    // A place whose card has no row keeps the kind that was noted there before.
    for (std::size_t i = 0; i < m_nOffers.size(); ++i)
        if (const HostRow row = FindCardRow(m_nOffers[i])) m_nPreviousKinds[i] = row.Int("kind");
    // The zeros matter to IsKindEligible, which looks through the offers.
    m_nOffers = {};
    ++m_nOfferCounter;
}

/// What was offered last time only comes again when there is too little else, and then the card between the missions.
void CMissionCardAgent::BuildOffer() {
    std::vector<int> kinds = GetEligibleKinds(LastOffer::Excluded);
    Shuffle(kinds);
    // Kinds from the last offer are shuffled on their own and put behind the fresh ones, so they
    // fill only the places that are left. Those already in the list are taken out first, so that
    // no kind comes twice.
    if (kinds.size() < kKingsOffers) {
        std::vector<int> more = GetEligibleKinds(LastOffer::Allowed);
        std::erase_if(more, [&](int kind) { return std::ranges::count(kinds, kind) > 0; });
        Shuffle(more);
        kinds.insert(kinds.end(), more.begin(), more.end());
    }
    // Cuts a list that is too long and pads one that is too short. If there were three places, two
    // kinds would be followed by one kCardDefault, and ten would lose the last seven.
    kinds.resize(kKingsOffers, kCardDefault);
    // Replaces a kind that was already drawn, so the number of offers stays the same.
    if (IsDrawn(m_nRandomCardChance))
        kinds[static_cast<std::size_t>(PickRandomOfferIndex())] =
            m_Kinds[kCardRandom].m_bInRotation ? kCardRandom : kCardDefault;
    for (std::size_t i = 0; i < m_nOffers.size(); ++i) m_nOffers[i] = ChooseCardIdForKind(kinds[i]);
}

bool CMissionCardAgent::IsKindEligible(int kind, int followers, LastOffer last) const {
    const MissionKindRecord& record = m_Kinds[static_cast<std::size_t>(kind)];
    // The random card has its own chance in BuildOffer. Leaving it out here also keeps
    // ReplaceRandomCard from drawing another one.
    if (!record.m_bInRotation || kind == kCardRandom) return false;
    if (followers < kEnoughForMates && NeedsMates(kind)) return false;
    if (last == LastOffer::Excluded && std::ranges::count(m_nPreviousKinds, kind) > 0) return false;
    if (std::ranges::count(m_nOffers, kind) > 0) return false;  // 0 while an offer is made: no card between missions
    // From here on all levels are open, so being in rotation is enough.
    if (m_nOfferCounter >= kFirstVeryHardOffer) return true;
    // A kind needs a card of a level that is open already. One that has nothing below level 1
    // comes from offer 3 on, and one with level 2 alone from offer 5 on.
    return record.m_nCards[0] != 0 || (m_nOfferCounter >= kFirstNormalOffer && record.m_nCards[1] != 0);
}

std::vector<int> CMissionCardAgent::GetEligibleKinds(LastOffer last) const {
    // Counted once, so that all kinds are judged by the same number.
    const int followers = static_cast<int>(GetKingsCharacters(kKingsFollower).size());
    std::vector<int> kinds;
    for (int kind = 0; kind < kMissionCardKinds; ++kind)
        if (IsKindEligible(kind, followers, last)) kinds.push_back(kind);
    return kinds;
}

/// A harder card stands in for a missing easier one, or takes its place by chance.
int CMissionCardAgent::ChooseCardIdForKind(int kind) const {
    const CCharacter* const commander = FindCharacterById(m_hCommander);
    // Percentage points that the commander adds to both chances; 0 when he can't be found.
    const int bonus =
        commander ? TruncateToInt32(ApplyStatBonusByType(*commander->m_pAchieve, kAchieveHarderCards, 0)) : 0;
    const auto& cards = m_Kinds[static_cast<std::size_t>(kind)].m_nCards;

    int card = cards[0];
    // Early offers stay with the easy card. If there is none, the tests below take a harder one
    // without a draw.
    if (m_nOfferCounter < kFirstNormalOffer && card != 0) return card;
    // Example for offer 6 with cards 11, 12 and 13, chances of 30 and 10 and a bonus of 5: a draw
    // of 20 is within 35 and gives 12, then a draw of 60 is above 15, so 12 stays.
    if (cards[1] != 0 && (card == 0 || IsDrawn(m_nNormalChance + bonus))) card = cards[1];
    if (m_nOfferCounter < kFirstVeryHardOffer && card != 0) return card;
    // Follows on the step before, so the hardest card can replace either of the easier ones.
    if (cards[2] != 0 && (card == 0 || IsDrawn(m_nVeryHardChance + bonus))) card = cards[2];
    return card;
}

int CMissionCardAgent::GetOfferedCardId(int index) const {
    // Answers -1 rather than 0 for a bad index, since 0 is the card between the missions.
    return index >= 0 && index < kKingsOffers ? m_nOffers[static_cast<std::size_t>(index)] : -1;
}

int CMissionCardAgent::PickRandomOfferIndex() const { return Rand() % kKingsOffers; }

int CMissionCardAgent::ReplaceRandomCard(int index) {
    const HostRow row = FindCardRow(GetOfferedCardId(index));
    // Tells the caller that there was nothing to replace.
    if (!row || row.Int("kind") != kCardRandom) return -1;
    std::vector<int> kinds = GetEligibleKinds(LastOffer::Excluded);
    // Kinds of the last offer come back only if there is no other, and kCardDefault is the last
    // resort, so the list is not empty when its size divides the draw.
    if (kinds.empty()) kinds = GetEligibleKinds(LastOffer::Allowed);
    if (kinds.empty()) kinds = {kCardDefault};
    const int kind = kinds[static_cast<std::size_t>(Rand()) % kinds.size()];
    // Written back into the offer, so that ActivateOffered with the same index starts the card
    // that was drawn.
    return m_nOffers[static_cast<std::size_t>(index)] = ChooseCardIdForKind(kind);
}

void CMissionCardAgent::ApplyOfferWeapons(int index) {
    // Loads the card without making it current, so weapons can be given before ActivateCard runs.
    CMissionCard* const card = SetupCard(GetOfferedCardId(index));
    for (int player = 0; card && player < kMaxPlayers; ++player) card->ApplyCardWeapons(player);
}

void CMissionCardAgent::PlaceOfferPlayers(int index) {
    if (CMissionCard* const card = SetupCard(GetOfferedCardId(index))) card->PlaceCardPlayers();
}

bool CMissionCardAgent::GetCardSwitchOf(int cardId, int index) {
    // Not a plain query: SetupCard may load this card into the object of its kind.
    const CMissionCard* const card = SetupCard(cardId);
    return card && card->GetSwitch(index);
}

// ---- The current card

CMissionCard* CMissionCardAgent::SetupCard(int cardId) {
    const HostRow row = FindCardRow(cardId);
    const int kind = row.Int("kind");
    // Without InitCards there are no objects, and then no kind passes.
    if (!row || kind < 0 || kind >= static_cast<int>(m_Cards.size())) return nullptr;
    CMissionCard& card = *m_Cards[static_cast<std::size_t>(kind)];
    // Loaded already, so the scripts are not read again.
    if (card.m_nCardId == cardId) return &card;
    // Replaces only the part that comes from the table; the object and its other members stay. As
    // a kind has one object, another card of the same kind overwrites the row of the one before,
    // also where m_pCurrent points to it.
    static_cast<MissionCardRow&>(card) = {.m_nCardId = cardId,
                                          .m_nKind = kind,
                                          .m_nLevel = row.Int("level"),
                                          .m_fMissionTime = static_cast<float>(row.Int("time")),
                                          .m_fStunTime = row.Real("stun_time"),
                                          .m_fRate = row.Real("rate"),
                                          .m_nSuccessPoints = row.Int("success_points"),
                                          .m_nFailPoints = row.Int("fail_points"),
                                          .m_bPenalty = row.Bool("penalty"),
                                          .m_bCommanderHit = row.Bool("commander_hit"),
                                          .m_bStun = row.Bool("stun"),
                                          .m_bSwitches = {row.Bool("switch_0"), row.Bool("switch_1")}};
    // Comes after the row, so that the card can go by its id and level.
    card.ReadScriptData();
    return &card;
}

bool CMissionCardAgent::ActivateCard(int cardId) {
    CKingsPointMgr& book = CKingsPointMgr::GetInstance();
    // Cleared before the change is sent, as the message carries this flag.
    if (cardId == 0) book.m_bRandomMission = false;
    // The old card tidies up while m_pCurrent still points to it.
    if (m_pCurrent) m_pCurrent->ClearObjects();
    m_pCurrent = SetupCard(cardId);
    // With an unknown card there is no current one any more, and clients hear nothing.
    if (!m_pCurrent) return false;
    // Clients learn of the card before anything that OnActivated sends about it.
    SendMissionCardChange(cardId, {});
    m_pCurrent->OnActivated();
    // What success and failure are worth belongs to the card, so the point book is set anew with
    // every activation.
    book.SetPointValue(kKingsPointMissionSuccess, m_pCurrent->m_nSuccessPoints);
    book.SetPointValue(kKingsPointMissionFail, m_pCurrent->m_nFailPoints);
    return true;
}

void CMissionCardAgent::ActivateOffered(int index) {
    if (index < 0 || index >= kKingsOffers) {
        // An index outside the offer means that no valid choice was made; one of the offers is
        // drawn, and it doesn't count as a random mission.
        CKingsPointMgr::GetInstance().m_bRandomMission = false;
        index = PickRandomOfferIndex();
    }
    ActivateCard(GetOfferedCardId(index));
}

// ---- Notices

void CMissionCardAgent::SendCardStateToClient(HCLIENT client, int ruleStage) {
    // Brings a single client up to date. The offer goes out only during the choice, and the card
    // comes before its own details, as in ActivateCard.
    if (ruleStage == kKingsChoice) SendMissionChoice(client);
    if (!m_pCurrent) return;
    SendMissionCardChange(m_pCurrent->m_nCardId, client);
    m_pCurrent->OnClientLogIn(client);
}

void CMissionCardAgent::SendMissionChoice(HCLIENT client) const {
    SendToClient(Pack(MSG_SC_KINGS_MISSION_CHOICE, GAMEPROTO_SC_KINGS_MISSION_CHOICE{.m_nCards = m_nOffers}), client);
}

void CMissionCardAgent::SendMissionCardChange(int cardId, HCLIENT client) const {
    // All but the id is taken from the current card, so cardId has to be that card's.
    if (!m_pCurrent) return;
    SendToClient(
        Pack(MSG_SC_KINGS_MISSIONCARD_CHANGE,
             GAMEPROTO_SC_KINGS_MISSIONCARD_CHANGE{.m_nCard = cardId,
                                                   .m_nKind = static_cast<std::int16_t>(m_pCurrent->m_nKind),
                                                   .m_nLevel = m_pCurrent->m_nLevel,
                                                   .m_bCommanderCanBeHit = m_pCurrent->m_bCommanderHit,
                                                   .m_fRate = m_pCurrent->m_fRate,
                                                   .m_bRandomMission = CKingsPointMgr::GetInstance().m_bRandomMission}),
        client);
}
