/*
 * Runs the cocoons, which wait for a timer, hatch at most one monster and then kill themselves.
 * The first update looks around once and may cut the wait short. Hatch draws the monster by the
 * script's percentages, and OnDeath may add a crawler when a player was the killer. Creating a
 * monster or handling a death can end the cocoon's own life, so both check that before they go on.
 */
#include "modes/defence/monsters/cocoon.h"

#include "ai/fight_tools.h"
#include "ai/unarmed_hits.h"
#include "character/damage_types.h"
#include "rules/rule_hooks.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <algorithm>
#include <utility>

namespace {

struct Hatchling {
    const char* name;
    const char* percent;  ///< of the scripts
};
// The order is shared with m_anPercent, which holds the chance of each entry at the same index. A
// further entry needs a longer array there too.
constexpr std::array<Hatchling, 4> kHatchlings{{{"CocoonSpeedilo", "Cocoon_Speedilo"},
                                                {"CocoonEnergySpeater", "Cocoon_EnergySpeater"},
                                                {"CocoonBigCrawler", "Cocoon_BigCrawler"},
                                                {"CocoonSuicideBoomCrawler", "Cocoon_BoomCrawler"}}};

struct CocoonController : AI2ObjectController {
    using AI2ObjectController::AI2ObjectController;
    bool CanChangeTarget(HOBJECT, HOBJECT) override { return false; }
};

}  // namespace

struct BossChildCocoon : Cocoon {
    BossChildCocoon() { m_strTypeName = "BossChildCocoon"; }
    bool AreHatchlingsCounted() const override { return false; }
};
/// Only a target.
struct BonusCocoon : AI2ServerObject {
    BonusCocoon() { m_strTypeName = "BonusCocoon"; }
    std::unique_ptr<AIObjectController> CreateController() override { return std::make_unique<CocoonController>(this); }
    void LoadKindRecord() override {
        AI2ServerObject::LoadKindRecord();
        ReadScriptValues({{"BonusCocoon_HP", &m_nHP, 300}});
        m_fMoveSpeed = 0;
        m_nCoreDamage = 0;
        ApplyGradeScale();
    }
};
REGISTER_CLASS(Cocoon);
REGISTER_CLASS(BossChildCocoon);
REGISTER_CLASS(BonusCocoon);

std::unique_ptr<AIObjectController> Cocoon::CreateController() { return std::make_unique<CocoonController>(this); }

void Cocoon::LoadKindRecord() {
    WithLife::LoadKindRecord();
    int delay = 0, percent = 0;  // seconds
    float radius = 0;            // metres
    ReadScriptValues({{"Cocoon_Fuel", &m_nFuel, 5},
                      {"Cocoon_CreateDelayTime", &delay, 100},
                      {"Cocoon_KillAndRespawnAIPercent", &m_nCrawlerPercent, 100}});
    // A name that the scripts don't have is worth as much as the one before it.
    for (std::size_t i = 0; i < kHatchlings.size(); ++i) {
        ReadScriptValues({{kHatchlings[i].percent, &percent}});
        m_anPercent[i] = percent;
    }
    ReadScriptValues({{"Cocoon_RespawnNearLengthCharacter", &radius, 1}});
    m_fCharacterRadius = radius * kCentimetres;
    // No default is given here, so without this name the weapons get the same radius as the
    // characters.
    ReadScriptValues({{"Cocoon_RespawnNearLengthWeapon", &radius}});
    m_fWeaponRadius = radius * kCentimetres;
    constexpr int kLongest = 1'000'000;
    // The limits keep the product within 32 bits: the longest delay gives 1,000,000,000 ms. A
    // negative one becomes zero.
    m_nDelay = static_cast<std::uint32_t>(std::clamp(delay, 0, kLongest)) * 1000;
    m_bRemoveCorpseAtOnce = true;
    ApplyGradeScale();
}

void Cocoon::OnSpawn(const LTVector& position, const LTRotation& rotation, int team) {
    WithLife::OnSpawn(position, rotation, team);
    m_HatchTimer.Start(m_nDelay);
}

void Cocoon::OnUpdate(float) {
    if (!m_bAlive) return;
    m_HatchTimer.Update(g_pServer->Milliseconds());
    if (!std::exchange(m_bHasLookedAround, true) && IsAnybodyNear()) m_HatchTimer.m_bDone = true;
    // A cocoon that can't be killed yet stays due and tries again in the next update, since
    // hatching ends with its own death.
    if (m_HatchTimer.m_bDone && CanBeKilled()) Hatch();
}

// Monsters count as well as players, but not the cocoon itself or the dead. For placed weapons it
// is enough that one is in range.
bool Cocoon::IsAnybodyNear() {
    const LTVector place = GetPosition();
    const auto characters = g_pServer->ObjectsInSphere(place, m_fCharacterRadius, kFindMonsters | kFindPlayers);
    return std::ranges::any_of(characters,
                               [this](HOBJECT found) {
                                   const auto* const character = FindObject<CCharacter>(found);
                                   return character && character != this && character->m_bAlive &&
                                          character->m_nHealth > 0;
                               }) ||
           !g_pServer->ObjectsInSphere(place, m_fWeaponRadius, kFindPlacedWeapons).empty();
}

const char* Cocoon::PickHatchling() const {
    const int draw = GetRandomInt(0, 100);
    int sum = 0;
    for (std::size_t i = 0; i < kHatchlings.size(); ++i)
        if ((sum += std::clamp(m_anPercent[i], 0, 100)) >= draw) return kHatchlings[i].name;
    return nullptr;
}

void Cocoon::Hatch() {
    const SameLife sameLife(*this);
    if (const char* const hatchling = PickHatchling())
        RuleHook_CreateAIObject(hatchling, GetPosition(), GetRotation(), {}, AreHatchlingsCounted(), m_nStartNode);
    // It dies even if nothing hatched. No killer is named, so OnDeath sends no crawler after
    // anybody.
    if (sameLife) Kill(kKilledByLevel, nullptr, kDamageUnscaled, kScriptedHit);
}

void Cocoon::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    constexpr int kNearestWayPoint = -1;
    const SameLife sameLife(*this);
    // The killer must be a player, and damage of type 0 or passed on doesn't count. At 25 percent
    // about one kill in four calls a crawler.
    const bool calls = killer && HasObjectKindFlags(kKindPlayer, killer->m_hObject) &&
                       !IsOneOf(blow.m_nDamageType, 0, kDamagePassedOn) && GetRandomClosed() * 100 <= m_nCrawlerPercent;
    // The handle is taken now, because the killer may not outlast the handling of the death.
    const HOBJECT prey = killer ? killer->m_hObject : HOBJECT{};
    WithLife::OnDeath(killer, blow);
    if (calls && sameLife)
        RuleHook_CreateAIObject("CocoonCrawler", GetPosition(), GetRotation(), prey, true, kNearestWayPoint);
}
