// The followers stand on layers of boxes, and the commander breaks them under their feet. Whoever falls below the
// lowest box dies.

#include "character/character.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/kings/cards/card_steps.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "world/breakable.h"

#include <algorithm>
#include <map>
#include <optional>
#include <string>

namespace {

constexpr int kCentrePoint = 999;
// The first follower gets point 5000, the second 5001, and so on.
constexpr int kFirstFollowerPoint = 5000;
constexpr int kLevelKey = 16;          // for the script: as many players as there can be
constexpr int kNumbersOfLayer = 1000;  // box 2 of the first layer is number 1002
constexpr int kMostLayers = 50;
constexpr float kFallCheckDelay = 1;  // seconds, until everybody stands
constexpr float kFallDamage = 1000;

/// What the script's functions have answered. 0 is no answer yet.
class ScriptDataAgent {
public:
    int GetPlayLevel(int key) {
        return Ask(m_PlayLevels, key, "GetKingsModeCubeLevel", "KM_CUBE_CUBE_PLAY_LEVEL", kMostLayers);
    }
    int GetBoxCount(int layer) {
        return Ask(m_BoxCounts, layer, "GetKingsModeCubeCount", "KM_CUBE_CUBE_BOX_COUNT", kNumbersOfLayer);
    }

private:
    // The script function leaves its answer in a script value, which is read right after the call.
    // An answer of 0 isn't stored, so the function is asked again next time.
    static int Ask(std::map<int, int>& known, int key, const char* function, const char* answer, int most) {
        if (const auto found = known.find(key); found != known.end()) return found->second;
        CallScriptFunction(function, key);
        int value = 0;
        GetScriptCount(answer, value, most);
        if (value != 0) known[key] = value;
        return value;
    }

    std::map<int, int> m_PlayLevels;
    std::map<int, int> m_BoxCounts;
};

class CMissionCard_CubeCube : public CMissionCard {
public:
    CMissionCard_CubeCube() {
        m_Commander = kNoGrenades;
        m_Follower = kOnlyBlade;
    }

    // The number of layers has to be read first, because ResetBreakables goes through that many.
    void OnRoundStart() override {
        ReadScriptData();
        ResetBreakables();
    }
    void ReadScriptData() override { GetScriptCount("KM_CUBE_CUBE_MAX_LEVEL", m_nLayers, kMostLayers); }
    void StartMission() override {
        CMissionCard::StartMission();
        // The order matters: the level decides which boxes are reset and measured, and the boxes
        // are reset before the players are placed on their points.
        m_nPlayLevel = m_Scripts.GetPlayLevel(kLevelKey);
        FindLowestBreakable();
        PlaceCubePlayers();
        m_fFallCheckDelay = kFallCheckDelay;
    }
    void Update(float seconds) override;
    void JudgeResults() override { JudgeByLife(); }
    void EndMission() override {
        CMissionCard::EndMission();
        ResetBreakables();
        m_fFallCheckDelay = 0;
    }
    // Landing damage is the one type that isn't restricted. Update sends its deadly damage with
    // this type, so that it isn't held back here.
    bool IsRestrictedHit(CCharacter*, HOBJECT, const DamageStruct& hit) override {
        return hit.m_eDamageType != kDamageLanding;
    }

private:
    void FindLowestBreakable();
    static void PlaceCubePlayers();
    void ResetBreakables();
    /// For all boxes of so many layers, from the lowest number on.
    template <class Action>
    void ForEachBox(int layers, Action act);

    ScriptDataAgent m_Scripts;
    int m_nLayers = 0;  ///< that the level has
    int m_nPlayLevel = 0;
    std::optional<float> m_LowestHeight;  ///< none without boxes: nobody can fall then
    float m_fFallCheckDelay = 0;
};
REGISTER_MISSION_CARD(kCardCubeCube, CMissionCard_CubeCube);

// Box 2 of the second layer is (1 + 1) * 1000 + 2, "Breakable2002". A layer has room for 1000
// boxes, 0 to 999, before its numbers run into the next one. A name that fits no object, or
// several, is passed over.
template <class Action>
void CMissionCard_CubeCube::ForEachBox(int layers, Action act) {
    for (int layer = 0; layer < layers; ++layer) {
        const int first = (layer + 1) * kNumbersOfLayer;
        for (int box = 0, count = m_Scripts.GetBoxCount(layer); box < count; ++box) {
            const std::vector<HOBJECT> found = g_pServer->FindObjects("Breakable" + std::to_string(first + box));
            if (found.size() != 1) continue;
            if (auto* const breakable = FindObject<Breakable>(found.front())) act(*breakable);
        }
    }
}

// Does two things in one pass: it resets the boxes of the layers in play and finds the lowest of
// them. The old height is dropped first, or it would survive into a mission without boxes.
void CMissionCard_CubeCube::FindLowestBreakable() {
    m_LowestHeight.reset();
    ForEachBox(m_nPlayLevel, [this](Breakable& box) {
        box.ResetForMission();
        LTVector position;
        g_pServer->GetPosition(box.m_hObject, position);
        // The first box is compared with itself, so no starting value is needed. Heights of 300,
        // 100 and 200 give 300, 100 and 100.
        m_LowestHeight = std::min(m_LowestHeight.value_or(position.y), position.y);
    });
}

// Marks the boxes as destroyed, in all layers of the level and not only those in play.
// FindLowestBreakable resets the ones that the next mission needs.
void CMissionCard_CubeCube::ResetBreakables() {
    ForEachBox(m_nLayers, [](Breakable& box) { box.SetDestroyed(); });
}

void CMissionCard_CubeCube::PlaceCubePlayers() {
    const KingsMapPointRecord* const point = FindMissionPoint(kCentrePoint);
    const LTVector centre = point ? point->m_vPosition : LTVector{};
    int next = kFirstFollowerPoint;
    for (CCharacter* const character : GetKingsCharacters()) {
        // The dead, the commander and those who wait are passed over before a point is taken, so
        // they leave no gap in the numbers.
        if (!character->IsAlive() || IsOneOf(GetKingsRole(character), kKingsCommander, kKingsWaiting)) continue;
        // The number goes up even when the point is missing. That player stays where he is, and
        // the next one still gets his own point. Those placed look towards the centre.
        if (const KingsMapPointRecord* const place = FindMissionPoint(next++))
            PlaceKingsCharacter(*character, place->m_vPosition, centre - place->m_vPosition, StoreView::Yes);
    }
}

void CMissionCard_CubeCube::Update(float seconds) {
    // The update that uses up the delay still returns. With steps of 0.4 seconds the delay goes
    // 0.6, 0.2, -0.2, and the fourth update is the first to check heights.
    if (m_fFallCheckDelay > 0) {
        m_fFallCheckDelay -= seconds;
        return;
    }
    if (!m_LowestHeight) return;
    for (CCharacter* const character : GetKingsCharacters()) {
        // The height is that of the box's position. Somebody exactly at it hasn't fallen yet.
        if (!character->IsAlive() || character->GetPosition().y >= *m_LowestHeight) continue;
        const DamageStruct fall{.m_fDamageAmount = kFallDamage, .m_eDamageType = kDamageLanding};
        // Sent with an empty handle in place of an attacker. JudgeResults later goes by who is
        // still alive.
        fall.Send({}, character->m_hObject);
    }
}

}  // namespace
