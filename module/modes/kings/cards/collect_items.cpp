// Missions in which every follower has to get hold of something that lies at a place of the level.
//
// Levels have several layouts for them, of which one is drawn each time.

#include "character/character.h"
#include "character/find_character.h"
#include "modes/kings/cards/card_steps.h"
#include "modes/kings/objects/mission_item.h"
#include "modes/kings/objects/object_manager.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/random.h"

#include <algorithm>
#include <array>
#include <string>

namespace {

constexpr const char* kGeometry = "KingsMode_GetObjectLevel";
constexpr int kMostLayouts = 100;

// The derived card draws a layout at the start of the mission and creates the items of that
// layout. Update then turns takers into counts for each player, and JudgeResults reads nothing but
// these counts.
class CollectCard : public CMissionCard {
public:
    // Counts from an earlier use of the card would let a follower succeed without taking anything.
    void OnActivated() override { m_nCollected.fill(0); }
    void ReadScriptData() override;
    void Update(float seconds) override;
    void JudgeResults() override;

protected:
    CollectCard(int objectKind, const char* places, std::size_t mostPlaces)
        : m_nObjectKind(objectKind), m_sPlaces(places), m_nMostPlaces(mostPlaces) {
        m_Commander = kNoGrenades;
        m_Follower = kOnlyBlade;
    }
    // With 3 layouts this gives 0, 1 or 2. A count of 0 must not reach the modulo, so the layout
    // then stays as it was.
    void ChooseLayout() {
        if (m_nLayouts > 0) m_nLayout = Rand() % m_nLayouts;
    }
    // The item's class is a template parameter because the derived cards create different ones;
    // m_nObjectKind has to be the kind that belongs to that class.
    template <class Item>
    void CreateItems() const;
    int GetCollected(const CCharacter& character) const { return m_nCollected.at(character.tCharacterIndex); }

    int m_nLayouts = 1;
    int m_nLayout = 0;

private:
    int m_nObjectKind;
    // Only the pointer is kept, so the text must outlive the card, as a string literal does.
    const char* m_sPlaces;  ///< their names, before the number of the layout
    std::size_t m_nMostPlaces;
    std::array<int, kMaxPlayers> m_nCollected{};
    int m_nRegenTime = 0;  ///< seconds
};

void CollectCard::ReadScriptData() {
    CMissionCard::ReadScriptData();
    // The card's name is part of the script keys: a card named X reads Kings_X_MaxLevelCount and
    // Kings_X_ObjectRegenTime.
    const std::string card = std::string("Kings_") + GetMissionCardName(m_nKind);
    GetScriptCount(card + "_MaxLevelCount", m_nLayouts, kMostLayouts);
    GetScriptInt(card + "_ObjectRegenTime", m_nRegenTime);
}

template <class Item>
void CollectCard::CreateItems() const {
    constexpr int kMillisecondsPerSecond = 1000;
    for (const HOBJECT place : NeedMissionObjects(m_sPlaces, m_nLayout, m_nMostPlaces)) {
        LTVector position;
        g_pServer->GetPosition(place, position);
        // A negative time counts as 0, and 30 seconds become 30000. The cast comes before the
        // multiplication, which is therefore unsigned. A place whose item can't be created is left
        // out.
        if (Item* const item = CreateMissionObject<Item>(m_pObjects, m_nObjectKind))
            item->Place(position, static_cast<std::uint32_t>(std::max(m_nRegenTime, 0)) * kMillisecondsPerSecond);
    }
}

void CollectCard::Update(float) {
    for (MissionItem* const item : GetMissionObjects<MissionItem>(m_pObjects, m_nObjectKind)) {
        // Each item is asked on every update, whoever the taker is; the role decides only whether
        // it counts.
        const CCharacter* const taker = FindCharacterById(item->GiveTaker());
        // taker may be null when nobody has the item. The role test has to keep that case out,
        // because the next line reads the index. The count goes up before it is sent, so a first
        // item is reported as 1.
        if (GetKingsRole(taker) == kKingsFollower)
            SendScoreInfo(taker->tCharacterIndex, ++m_nCollected.at(taker->tCharacterIndex));
    }
}

// One item is enough, more make no difference. The role changes from follower to succeeded or
// failed, so a second call would no longer find these players as followers.
void CollectCard::JudgeResults() {
    for (CCharacter* const follower : GetKingsCharacters(kKingsFollower))
        SetKingsRole(follower, GetCollected(*follower) > 0 ? kKingsSucceeded : kKingsFailed);
}

/// The layout's own geometry is there as long as the mission.
class CMissionCard_Bricks : public CollectCard {
public:
    CMissionCard_Bricks() : CollectCard(kKingsObjectGetItem, "KingsMode_GetObjectItem", 4) {}

    // Every hit is restricted here, so the outcome rests on the items alone.
    bool IsRestrictedHit(CCharacter*, HOBJECT, const DamageStruct&) override { return true; }
    void StartMission() override {
        CMissionCard::StartMission();
        // The layout has to be drawn before the geometry is shown and the items are created, since
        // both go by m_nLayout.
        ChooseLayout();
        if (m_nLayouts > 0) ShowGeometry(m_nLayout, true);
        CreateItems<CKingsServerObjectGetItem>();
    }
    void EndMission() override {
        HideGeometry();
        CMissionCard::EndMission();
    }
    void ClearObjects() override {
        HideGeometry();  // the match may end before the mission
        CMissionCard::ClearObjects();
    }

private:
    void HideGeometry() const {
        // Goes through all layouts and not just the current one, so it needs no knowledge of which
        // was shown and may run twice, from EndMission and ClearObjects.
        for (int layout = 0; layout < m_nLayouts; ++layout) ShowGeometry(layout, false);
    }
    static void ShowGeometry(int layout, bool shown) {
        for (const HOBJECT object : FindMissionObjects(kGeometry, layout, 1)) ShowMissionObject(object, shown);
    }
};
REGISTER_MISSION_CARD(kCardGetItem, CMissionCard_Bricks);

/// Who falls dies, unless he has something already.
class CMissionCard_DeathJump : public CollectCard {
public:
    CMissionCard_DeathJump() : CollectCard(kKingsObjectDeathJump, "KingsMode_DeathJumpItem", 5) {}

    // Two cases are restricted: hits by a follower, and hits on somebody who has collected at
    // least one item. Other hits, such as the commander's on a follower with empty hands, are not.
    bool IsRestrictedHit(CCharacter* victim, HOBJECT attacker, const DamageStruct&) override {
        return GetKingsRole(FindCharacterById(attacker)) == kKingsFollower || (victim && GetCollected(*victim) > 0);
    }
    void StartMission() override {
        constexpr std::size_t kMostSpots = 10;
        CMissionCard::StartMission();
        ChooseLayout();
        // Must follow ChooseLayout: the jump spots and the items below carry the same layout
        // number and belong together.
        SendJumpSpots(m_nLayout, kMostSpots);
        CreateItems<CKingsServerObjectDeathJump>();
    }
};
REGISTER_MISSION_CARD(kCardDeathJump, CMissionCard_DeathJump);

// Marks of a level. Only their names, places and looks matter.

class KingsMode_GetObjectLevel : public BaseClass {};
class KingsMode_GetObjectItem : public BaseClass {};
class KingsMode_DeathJumpItem : public BaseClass {};
REGISTER_CLASS(KingsMode_GetObjectLevel);
REGISTER_CLASS(KingsMode_GetObjectItem);
REGISTER_CLASS(KingsMode_DeathJumpItem);

}  // namespace
