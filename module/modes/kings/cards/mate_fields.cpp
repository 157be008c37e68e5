// Missions in which the followers have to divide themselves up among fields.

#include "character/character.h"
#include "modes/kings/cards/card_steps.h"
#include "modes/kings/objects/mate_field.h"
#include "modes/kings/objects/object_manager.h"
#include "script/script_host.h"
#include "shell/math.h"
#include "shell/random.h"

#include <algorithm>
#include <string>

namespace {

// Shared part of the two cards below. It reads the field settings, builds fields at points that a
// subclass picks in OnActivated, and judges followers by those fields once the mission is over.
class MateCard : public CMissionCard {
public:
    void ReadScriptData() override;
    // Every hit is restricted here, whoever deals it, so it does nothing unless IsConvertedHit
    // lets it show.
    bool IsRestrictedHit(CCharacter*, HOBJECT, const DamageStruct&) override { return true; }
    // The base answers a change of bags by giving the card's weapons again; these cards leave that
    // step out.
    void OnClientMessage(HCLIENT, MessageReader) override {}
    void JudgeResults() override;

protected:
    explicit MateCard(int objectKind) : m_nObjectKind(objectKind) {
        m_Commander = kNoGrenades;
        m_Follower = kOnlyBlade;
    }
    template <class Field>
    void CreateFields(const std::vector<int>& points) const;

    int m_nFieldCount = 0;
    float m_fFieldRadius = 0;
    std::vector<int> m_FieldPoints;

private:
    // Key under which CreateFields makes the objects and JudgeResults finds them again, so both
    // must use the same one.
    int m_nObjectKind;
    int m_nGoalPersons = 0;
};

void MateCard::ReadScriptData() {
    CMissionCard::ReadScriptData();
    // The names depend on m_nKind, so the row has to be set first. The card named Mate reads
    // Kings_Mate_FieldCount, for example.
    const std::string card = std::string("Kings_") + GetMissionCardName(m_nKind);
    ReadScriptValues({{card + "_GoalPersons", &m_nGoalPersons},
                      {card + "_FieldCount", &m_nFieldCount},
                      {card + "_FieldRadius", &m_fFieldRadius}});
    ReadMissionPoints(card + "_RespawnInfo", m_FieldPoints);
}

template <class Field>
void MateCard::CreateFields(const std::vector<int>& points) const {
    for (const int point : points) {
        const KingsMapPointRecord* const place = FindMissionPoint(point);
        // An unknown point makes no object at all, so no field is left without a position. There
        // can be fewer fields than points.
        Field* const field = place ? CreateMissionObject<Field>(m_pObjects, m_nObjectKind) : nullptr;
        if (!field) continue;
        field->SetPosition(place->m_vPosition);
        field->SetFieldParams(m_fFieldRadius, m_nGoalPersons);
    }
}

void MateCard::JudgeResults() {
    // Without the object manager nobody is judged, and the followers keep their role.
    if (!m_pObjects) return;
    const std::vector<MateField*> fields = GetMissionObjects<MateField>(m_pObjects, m_nObjectKind);
    for (CCharacter* const follower : GetKingsCharacters(kKingsFollower)) {
        // One field must be both complete and hold this follower. Standing in an incomplete one
        // fails him, even if the others' fields are complete.
        const bool hasSucceeded = std::ranges::any_of(
            fields, [=](const MateField* field) { return field->IsComplete() && field->HasMember(*follower); });
        SetKingsRole(follower, hasSucceeded ? kKingsSucceeded : kKingsFailed);
    }
}

/// Its fields are drawn, and keep away from each other.
class CMissionCard_Mate : public MateCard {
public:
    CMissionCard_Mate() : MateCard(kKingsObjectMate) {}

    void OnActivated() override { CreateFields<CKingsServerObjectMate>(ChooseFieldPoints()); }

private:
    std::vector<int> ChooseFieldPoints() const;
    bool IsTooClose(const LTVector& place, const std::vector<int>& points) const;
};
REGISTER_MISSION_CARD(kCardMate, CMissionCard_Mate);

bool CMissionCard_Mate::IsTooClose(const LTVector& place, const std::vector<int>& points) const {
    // Two circles of the same radius touch when their centres are two radii apart. With radius
    // 100, centres 150 apart are too close (22500 < 40000), while exactly 200 passes. The points
    // are dereferenced unchecked, so callers may pass only existing ones.
    const float distance = 2 * m_fFieldRadius;
    return std::ranges::any_of(points, [&](int point) {
        return VectorDistanceSqr(place, FindKingsPoint(point)->m_vPosition) < distance * distance;
    });
}

/// A draw that leads nowhere begins anew. When there may be no room for all, the most that were found have to do.
std::vector<int> CMissionCard_Mate::ChooseFieldPoints() const {
    constexpr int kMostDraws = 20000;
    std::vector<int> candidates = m_FieldPoints;
    std::erase_if(candidates, [](int point) { return !FindMissionPoint(point); });
    // A negative count becomes 0 before the cast, which would otherwise make it huge. With 0
    // wanted the loop never runs, so an empty candidate list is never used as a divisor below.
    const std::size_t wanted = std::min(candidates.size(), static_cast<std::size_t>(std::max(m_nFieldCount, 0)));

    std::vector<int> best, chosen;
    for (std::size_t draws = 0, attempts = 0; draws < kMostDraws && best.size() < wanted; ++draws, ++attempts) {
        // An early choice can block the rest: of points at 0, 100 and 200 with radius 100, taking
        // the middle one first excludes both ends. With 3 wanted, ten draws make one attempt; the
        // next draw clears the choice and starts another.
        if (attempts > wanted * wanted) {
            attempts = 0;
            chosen.clear();
        }
        const int point = candidates[static_cast<std::size_t>(Rand()) % candidates.size()];
        // The count check matters with a radius of 0, when a point isn't too close even to itself.
        if (std::ranges::count(chosen, point) > 0 || IsTooClose(FindKingsPoint(point)->m_vPosition, chosen)) continue;
        chosen.push_back(point);
        if (chosen.size() > best.size()) best = chosen;
    }
    // Keeps the candidates that are in best: {4, 7, 9} with best {9, 4} leaves {4, 9}. Erasing
    // from best as they match also drops a point that the script lists twice.
    std::erase_if(candidates, [&](int point) { return std::erase(best, point) == 0; });
    return candidates;  // in the order of the script
}

/// There is a field on each point, and what one needs to jump there.
class CMissionCard_MateJump : public MateCard {
public:
    CMissionCard_MateJump() : MateCard(kKingsObjectMateJump) {}

    bool IsConvertedHit(CCharacter* victim, HOBJECT attacker, const DamageStruct& hit) override {
        return CMissionCard::IsConvertedHit(victim, attacker, hit) && IsMateJumpExposed(victim);
    }
    void OnActivated() override { CreateFields<CKingsServerObjectMateJump>(m_FieldPoints); }
    void StartMission() override {
        constexpr int kSpotSet = 100;
        // The base empties the rule's jump spots, so it runs before any are sent.
        CMissionCard::StartMission();
        if (ShowJumpPlatforms(true)) SendJumpSpots(kSpotSet, 1);
        ExposeAll();
    }
    void EndMission() override {
        // The base calls its own ClearObjects by qualified name, not the override below, so the
        // platforms have to be hidden here as well.
        CMissionCard::EndMission();
        ShowJumpPlatforms(false);
        ExposeAll();
    }
    void ClearObjects() override {
        CMissionCard::ClearObjects();
        ShowJumpPlatforms(false);  // the match may end before the mission
    }

private:
    static void ExposeAll() {
        for (CCharacter* const character : GetKingsCharacters()) SetMateJumpExposed(character, true);
    }

    /// Up to the first one that is missing; false if there is such a one.
    bool ShowJumpPlatforms(bool shown) const {
        // Platforms before a missing one have already been changed and stay so. With four of them
        // and number 2 missing, 0 and 1 are shown, 3 is left alone, and no jump spots are sent.
        for (int platform = 0; platform < m_nFieldCount; ++platform) {
            const auto find = shown ? NeedMissionObjects : FindMissionObjects;
            const std::vector<HOBJECT> found = find("KingMode_MateJump", platform, 1);
            if (found.empty()) return false;
            ShowMissionObject(found.front(), shown);
        }
        return true;
    }
};
REGISTER_MISSION_CARD(kCardMateJump, CMissionCard_MateJump);

}  // namespace
