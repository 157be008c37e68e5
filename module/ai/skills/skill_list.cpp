/*
 * Fills a monster's skill slots from the host tables and picks the skill to use next. Init reads
 * the owner's set row and lets AddSkill borrow a pooled skill from the skill manager for each
 * usable entry. ChooseSkill later asks the slots through CanUse, which may roll dice, and settles
 * between several willing ones by a weighted draw. The slots only borrow their skills, so the list
 * has to be emptied with Clear or Forget before Init fills it again.
 */
#include "ai/skills/skill_list.h"

#include "ai/server_object.h"
#include "ai/skills/server_skill.h"
#include "ai/skills/skill_manager.h"
#include "ai/skills/skill_routines.h"
#include "ai/states/state_steps.h"
#include "character/find_character.h"
#include "data/host_tables.h"
#include "engine/host_table.h"
#include "rules/ai_levels.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>
#include <utility>

namespace {

constexpr float kWhole = 1000;  // a chance of 1

// Columns of a skill set. It has four skills, with five conditions each.
constexpr int kRate = 1, kSkillId = 5, kConditionKind = 9, kThreshold = 13, kChance = 33, kConditions = 5;
// Columns of a skill. skill_setup.cpp reads the others.
constexpr int kType = 1, kDuration = 2, kCoolDown = 3, kFirstAnimation = 10, kLastAnimation = 13;

/// False, and named in the log, when the monster's model lacks one. Some stand in lists, with commas between them.
bool HasAnimations(const AIServerObject& owner, HostRow skill) {
    for (int column = kFirstAnimation; column <= kLastAnimation; ++column) {
        // For this type the second animation column isn't treated as a name. Looking it up like
        // the others could reject the whole skill.
        const bool isNoName = skill.Int(kType) == kSkillPassiveWeakness && column == kFirstAnimation + 1;
        std::string_view names = isNoName ? std::string_view() : skill.Text(column);
        while (!names.empty()) {
            const std::string_view name = Trim(names.substr(0, names.find(',')));
            // Cuts off the name just read and its comma. "a,b" loses two characters and leaves
            // "b". Without a comma find gives npos, so the minimum takes the last index and the
            // rest goes, which ends the loop.
            names.remove_prefix(std::min(names.find(','), names.size() - 1) + 1);
            // Blank cells and blank list entries ask nothing of the model.
            if (name.empty() || g_pModel->FindAnimation(owner.m_hObject, name) != -1) continue;
            ReportSkillFault(
                FormatLogText("Host table 32, row %d: monsters of kind %d have no animation \"%s\"",
                              {ToLogValue(skill.Int(0)), ToLogValue(owner.GetAIKind()), ToLogValue(name)}));
            return false;
        }
    }
    return true;
}

bool Passes(float chance) {
    const float draw = GetRandomFloat(0, kWhole);
    // A chance of 0.25 passes for draws below 250. The comparison is strict, so a chance of 0
    // fails even on a draw of 0.
    return chance * kWhole > draw;
}

/// The first condition that holds decides by its chance.
bool PassesFirst(const std::vector<SkillCondition>& conditions, float value, float scale) {
    // Order matters: with thresholds 300 and 800, a value of 500 rolls only the second chance, and
    // 200 rolls only the first. A failed roll doesn't move on to the next condition, so a larger
    // threshold placed first hides the smaller ones after it.
    const auto fits = [&](const SkillCondition& condition) { return condition.m_fThreshold * scale >= value; };
    const auto first = std::ranges::find_if(conditions, fits);
    return first != conditions.end() && Passes(first->m_fChance);
}

template <class Test>
bool AnyPlayer(Test test) {
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        CCharacter* const player = GetCharacterInSlot(slot);
        if (player && player->m_bAlive && test(player->GetPosition())) return true;
    }
    return false;
}

}  // namespace

// ---- One skill

bool AISkillSlot::CanUse() const {
    AIServerObject* const owner = m_pSkill ? m_pSkill->GetOwner() : nullptr;
    if (!owner || !owner->m_bAlive || !m_pSkill->IsReady()) return false;
    // The qualified call takes CCharacter's own position, even where the monster's class overrides
    // GetPosition.
    const LTVector place = owner->CCharacter::GetPosition();
    const auto isInReach = [&](float range) {
        return AnyPlayer([&](const LTVector& player) { return VectorDistance(place, player) <= range; });
    };
    const auto isAtHeight = [&](float range) {
        return AnyPlayer([&](const LTVector& player) { return std::abs(place.y - player.y) <= range; });
    };
    const float scale = RuleHook_GetRacingFactor63();  // scale of distances
    switch (m_nConditionKind) {
        case kSkillByHealth: return PassesFirst(m_Conditions, static_cast<float>(owner->m_nHealth), 1);
        // Refused as well when the target's position can't be read, so the distance is never taken
        // from an unset vector.
        case kSkillByTargetDistance: {
            LTVector target;
            return !IsObjectTargetType(owner->m_Target.m_eType) &&
                   g_pServer->GetPosition(owner->m_Target.m_hObject, target) &&
                   PassesFirst(m_Conditions, VectorDistance(place, target), scale);
        }
        // The thresholds count as they stand in the table here, without the scale.
        case kSkillByFirstPlayerDistance: {
            CCharacter* const player = GetCharacterInSlot(kFirstAIModeSlot);
            return player && !IsObjectTargetType(owner->m_Target.m_eType) &&
                   PassesFirst(m_Conditions, VectorDistance(place, player->GetPosition()), 1);
        }
        case kSkillAlways: return true;
        // Unlike PassesFirst, each condition in reach rolls until one succeeds. With two in reach
        // at a chance of 0.5 each, the skill passes three times in four.
        case kSkillByNearPlayer:
            return std::ranges::any_of(m_Conditions, [&](const SkillCondition& condition) {
                return isInReach(scale * condition.m_fThreshold) && Passes(condition.m_fChance);
            });
        // Only the difference in height counts, upwards or downwards, however far away the player
        // is.
        case kSkillByPlayerHeight:
            return std::ranges::any_of(m_Conditions, [&](const SkillCondition& condition) {
                return isAtHeight(scale * condition.m_fThreshold);
            });
        default: return false;
    }
}

// ---- The list

bool AISkillList::Init(AIServerObject* owner) {
    // Cleared first, so that each early return below leaves the list disabled.
    m_bEnabled = false;
    if (!owner || owner->m_nCurrentSkillId == -1 || !g_pSkillManager) return false;
    const HostTable* const sets = g_pServer->GetHostTable(kSkillSetTable);
    if (!sets || !g_pServer->GetHostTable(kSkillTable)) return false;
    const HostRow set = sets->FindRowById(owner->m_nCurrentSkillId);
    if (!set) {
        // An id of 0 without a row is taken as having no skills and stays out of the log, as does
        // the -1 above.
        if (owner->m_nCurrentSkillId != 0)
            ReportSkillFault(FormatLogText("Host table 31 has no row %d", {ToLogValue(owner->m_nCurrentSkillId)}));
        return false;
    }
    std::size_t count = 0;
    // The columns follow place, the slots follow count. If the first entry is left out and the
    // second works, slot 0 gets the second's rate, and its conditions from column 18 on. The
    // filled slots thus stay together at the front.
    for (int place = 0; place < std::ssize(m_Slots); ++place) {
        const int skillId = set.Int(kSkillId + place);
        AISkillSlot& slot = m_Slots[count];
        if (skillId == 0 || !AddSkill(*owner, slot, skillId)) continue;
        slot.m_fRate = set.Real(kRate + place);
        slot.m_nConditionKind = static_cast<std::uint32_t>(set.Int(kConditionKind + place));
        // The first threshold that isn't above 0 ends the entry's conditions; whatever stands
        // after it is ignored.
        for (int i = place * kConditions; i < (place + 1) * kConditions && set.Real(kThreshold + i) > 0; ++i)
            slot.m_Conditions.push_back({set.Real(kThreshold + i), set.Real(kChance + i)});
        ++count;
    }
    // The result only says that the set was found. A set whose skills were all left out still
    // returns true, and IsEnabled tells the difference.
    m_bEnabled = count > 0;
    return true;
}

bool AISkillList::AddSkill(AIServerObject& owner, AISkillSlot& slot, int skillId) {
    // Init has already checked that this table and the skill manager exist, so AddSkill must not
    // be called before those checks.
    const HostRow row = g_pServer->GetHostTable(kSkillTable)->FindRowById(skillId);
    if (!row) {
        ReportSkillFault(FormatLogText("Host table 32 has no row %d", {ToLogValue(skillId)}));
        return false;
    }
    const int type = row.Int(kType);
    // Checked before a skill is taken from the pool, since a refusal afterwards would have to give
    // it back.
    if (!HasAnimations(owner, row)) return false;
    ServerSkill* const skill = g_pSkillManager->CreateSkill(static_cast<std::uint32_t>(type));
    if (!skill) {
        ReportSkillFault(FormatLogText("Host table 32, row %d: there is no skill of type %d",
                                       {ToLogValue(skillId), ToLogValue(type)}));
        return false;
    }
    // Set only once nothing can fail any more. After a refusal the slot is still empty, and Init
    // offers it to the next entry.
    slot.m_pSkill = skill;
    skill->m_nSkillId = static_cast<std::uint32_t>(skillId);
    // A negative time becomes 0; a bare cast would turn -1 into more than four billion
    // milliseconds.
    skill->m_nDuration = ToSpan(row.Int(kDuration));
    skill->SetOwner(&owner);
    skill->m_nCoolDown = ToSpan(row.Int(kCoolDown));
    ConfigureSkill(*skill);
    return true;
}

void AISkillList::Clear() {
    // Has to come before Forget, which empties the pointers needed here.
    for (const AISkillSlot& slot : m_Slots)
        if (slot.m_pSkill) slot.m_pSkill->GiveBack();
    Forget();
}

void AISkillList::Forget() {
    m_bEnabled = false;
    for (AISkillSlot& slot : m_Slots) {
        // The slot is emptied before the skill is told, so code reached from that call no longer
        // finds it in the list.
        if (ServerSkill* const skill = std::exchange(slot.m_pSkill, nullptr)) skill->Forget();
        slot.m_Conditions.clear();
    }
}

void AISkillList::EndActiveSkills() {
    for (const AISkillSlot& slot : m_Slots)  // an end can kill the monster, and then the slots are empty
        if (slot.m_pSkill && slot.m_pSkill->m_bActive) slot.m_pSkill->End();
}

Skill* AISkillList::GetSkill(std::uint32_t type) {
    AISkillSlot* const slot = FindSlot(type);
    return slot ? slot->m_pSkill : nullptr;
}

// With two slots of the same type the first one wins, whereas SetRate and SetCoolDown change them
// all.
AISkillSlot* AISkillList::FindSlot(std::uint32_t type) {
    for (AISkillSlot& slot : m_Slots)
        if (slot.m_pSkill && slot.m_pSkill->m_nType == type) return &slot;
    return nullptr;
}

void AISkillList::SetRate(std::uint32_t type, float percent) {
    for (AISkillSlot& slot : m_Slots)
        if (slot.m_pSkill && slot.m_pSkill->m_nType == type) slot.m_fRate = percent / 100;
}

void AISkillList::SetCoolDown(std::uint32_t type, std::uint32_t milliseconds) {
    for (const AISkillSlot& slot : m_Slots)
        if (slot.m_pSkill && slot.m_pSkill->m_nType == type) slot.m_pSkill->m_nCoolDown = milliseconds;
}

Skill* AISkillList::ChooseSkill() {
    const auto isRunning = [](const AISkillSlot& slot) { return slot.m_pSkill && slot.m_pSkill->m_bActive; };
    // One skill at a time: while one runs, no conditions are tested and no random numbers drawn.
    if (!m_bEnabled || std::ranges::any_of(m_Slots, isRunning)) return nullptr;
    std::array<AISkillSlot*, 4> candidates{};
    std::size_t count = 0;
    for (AISkillSlot& slot : m_Slots)
        if (slot.CanUse()) candidates[count++] = &slot;
    // A lone candidate skips the draw, so a rate of 0.2 is as good as 1 here. Only a rate of 0
    // holds it back.
    if (count == 1) return candidates[0]->m_fRate > 0 ? candidates[0]->m_pSkill : nullptr;
    return count == 0 ? nullptr : PickWeighted(std::span(candidates).first(count));
}

/// Nothing when the rates don't add up to 1 and the draw is beyond them.
Skill* AISkillList::PickWeighted(std::span<AISkillSlot* const> candidates) {
    // Rates of 0.3 and 0.5 give the sums 300 and 800: a draw of 100 takes the first, 500 the
    // second, 900 none. If the rates exceed 1 together, the later candidates lose out: after 0.8,
    // another 0.8 gets only the last 200.
    const float draw = GetRandomFloat(0, kWhole);
    float sum = 0;
    for (const AISkillSlot* const slot : candidates) {
        if (slot->m_fRate == 0) continue;
        sum += slot->m_fRate * kWhole;
        if (sum > draw) return slot->m_pSkill;
    }
    return nullptr;
}
