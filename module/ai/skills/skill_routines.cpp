/*
 * Helpers shared by the skills: clock checks, animations, targets and hits, arena lookups and
 * script values. They keep no state of their own and work on the owner passed in and on the
 * engine's globals. A target can be kept as one number, which GetSkillTargetIndex makes and
 * FindSkillTarget turns back into a character. Missing data goes to ReportSkillFault, and the
 * caller carries on with a null or a default.
 */
#include "ai/skills/skill_routines.h"

#include "ai/animation_names.h"
#include "ai/level/sl_node.h"
#include "ai/manager/object_manager.h"
#include "ai/path_tools.h"
#include "ai/server_object.h"
#include "ai/skills/skill_manager.h"
#include "character/damage.h"
#include "character/find_character.h"
#include "modes/aimode/arena_bosses.h"
#include "protocol/monster_notices.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/object_list.h"
#include "shell/senders.h"

#include <string>

namespace {

constexpr int kFirstMonsterTarget = 100;

}  // namespace

void AnnouncePhase(const AIServerObject* owner, std::uint32_t skillType, int phase) {
    if (!owner) return;
    GAMEPROTO_SC_SKILL_CHANGEPHASE notice{
        .m_nPhase = phase, .m_nAIIndex = owner->GetAIIndex(), .m_nSkill = static_cast<std::int32_t>(skillType)};
    SendToClient(Pack(MSG_SC_SKILL_CHANGEPHASE, notice), {});
}

bool HasPassed(std::uint32_t since, std::int64_t span) {
    // The span must be exceeded, not just reached: from 1000 with a span of 500, it is false at
    // 1500 and true at 1501.
    return g_pServer->Milliseconds() - since > std::max<std::int64_t>(span, 0);
}

// ---- Animations

bool IsOwnerAnimationDone(const AIServerObject& owner) {
    const ILTModel::Playing playing = g_pModel->NowPlaying(owner.m_hObject, owner.m_nUpperTracker);
    // Without an animation on the tracker the answer is false, so a skill that waits for this
    // needs another way out if nothing was played.
    return playing.animation != -1 && playing.time >= playing.length;
}

void PlaySkillAnimation(AIServerObject& owner, std::string_view name, bool looping) {
    if (name.empty()) return;
    owner.PlayAnimation(g_pModel->FindAnimation(owner.m_hObject, name), owner.m_nUpperTracker, looping, 1);
}

// IsOwnerAnimationDone watches only the upper tracker, which gets the animation here too.
void PlayOnBothTrackers(AIServerObject& owner, std::string_view name, bool looping) {
    PlaySkillAnimation(owner, name, looping);
    if (!name.empty())
        owner.PlayAnimation(g_pModel->FindAnimation(owner.m_hObject, name), owner.m_nLowerTracker, looping, 1);
}

std::uint32_t GetSkillAnimationLength(const AIServerObject& owner, std::string_view name) {
    const int animation = name.empty() ? -1 : g_pModel->FindAnimation(owner.m_hObject, name);
    return animation == -1 ? 0 : g_pModel->AnimationLength(owner.m_hObject, animation);
}

void ReturnToHoverHeight(AIServerObject& owner) {
    constexpr float kAboveGround = 50;  // it may stand right on it
    // The height is set from the ground, not added to the present one: ground at 120 and a hover
    // height of 300 put it at 420. Where no ground is found, the monster stays where it is.
    if (const auto ground = CastToGround(owner.GetPosition(), kAboveGround, false))
        g_pServer->SetPosition(owner.m_hObject, ground->point + LTVector{0, owner.m_fHoverHeight, 0});
}

void FollowTarget(AIServerObject& owner) {
    LTVector target;
    // The path leads to a point, not to the target itself, so a chase needs repeated calls. When
    // the position can't be read, no new path is given.
    if (g_pServer->GetPosition(owner.m_Target.m_hObject, target)) owner.FollowPath(target);
}

// ---- Whom it hurts

void ApplyArenaHit(HOBJECT sender, HOBJECT victim, float amount, int damageType) {
    DamageStruct{.m_fDamageAmount = amount, .m_tWeaponType = 0, .m_eDamageType = damageType}.Send(sender, victim, true);
}

bool IsAliveTarget(const CCharacter* character) { return character && character->m_bAlive; }

bool IsEligibleTarget(const CCharacter* character) {
    return IsAliveTarget(character) && !IsCharacterComputerSlot(character->m_hObject);
}

int GetSkillTargetIndex(const CCharacter& target) {
    const auto* const monster = dynamic_cast<const AIServerObjectBase*>(&target);
    // The offset keeps monsters apart from character slots: monster 7 becomes 107, and
    // FindSkillTarget takes the 100 off again.
    return monster ? monster->GetAIIndex() + kFirstMonsterTarget : target.tCharacterIndex;
}

CCharacter* FindSkillTarget(const AIServerObject& owner, int index) {
    if (index <= kFirstMonsterTarget) return IsSlot(index) ? GetCharacterInSlot(index) : nullptr;
    return owner.m_pOwnerManager ? owner.m_pOwnerManager->GetAIObject(index - kFirstMonsterTarget) : nullptr;
}

int GetDecoyCount(const AIServerObject& owner) {
    const std::vector<HOBJECT>* const decoys = GetArenaDecoys(owner.m_pOwnerManager);
    return decoys ? static_cast<int>(decoys->size()) : 0;
}

CCharacter* FindUsableDecoy(const AIServerObject& owner, int number) {
    // A number below the count also proves that there is a list, which the next line dereferences.
    if (number < 0 || number >= GetDecoyCount(owner)) return nullptr;
    const HOBJECT handle = (*GetArenaDecoys(owner.m_pOwnerManager))[static_cast<std::size_t>(number)];
    CCharacter* const decoy = owner.m_pOwnerManager->GetAIObjectByHandle(handle);
    // A dead decoy gives null but keeps its place in the list, so callers can go through the
    // numbers up to GetDecoyCount and skip the nulls.
    return IsAliveTarget(decoy) ? decoy : nullptr;
}

CCharacter* FindFirstDecoy(const AIServerObject& owner) { return FindUsableDecoy(owner, 0); }

// ---- The arena

bool PartHostGate(AIServerObject& part) {
    const ArenaPartHost found = GetArenaPartHost(part);
    if (!found.m_bIsPart) return true;
    // A host busy with a skill of his own is left alone; stopping him here would disturb it.
    if (!found.m_pHost || found.m_pHost->m_pCurrentSkill) return false;
    found.m_pHost->StopMoving();
    found.m_pHost->BroadcastAnimation(kAnimIdle, {});
    // This was read before the stop above, so a host who was still moving gives false, and the
    // caller has to ask again later.
    return found.m_bSettled;
}

HOBJECT FindSkillNode(int index, unsigned type) {
    // An index beyond 16 bits counts as missing. The cast alone would turn 65537 into 1 and find
    // the wrong node.
    const bool isNumber = index == static_cast<std::int16_t>(index);
    const HOBJECT node = isNumber ? FindSLNodeHandle(static_cast<std::int16_t>(index), type) : HOBJECT{};
    if (!node)
        ReportSkillFault(FormatLogText("The level has no SLNode %d of type %d", {ToLogValue(index), ToLogValue(type)}));
    return node;
}

SLNode* GetSLNodeObject(int index) {
    const HOBJECT node = FindSkillNode(index, kSLNodeNormal);
    return FindObject<SLNode>(node);
}

void PausePhoenixSkills(AIServerObject& owner) {
    constexpr std::uint32_t kPause = 5000;  // ms
    // Owners without this timer are left as they are.
    if (owner.m_pTimer[kSkillTimer]) owner.m_pTimer[kSkillTimer]->Start(kPause);
}

// ---- Script values

namespace {

template <class T>
T GetSkillValue(std::string_view name, T missing, bool (&get)(std::string_view, T&)) {
    // Asked separately so that the log can tell an absent value from one that isn't a number.
    if (!HasScriptValue(name))
        ReportSkillFault(FormatLogText("The scripts have no %s", {ToLogValue(name)}));
    else if (!get(name, missing))
        ReportSkillFault(FormatLogText("%s is no number in the scripts", {ToLogValue(name)}));
    // The parameter doubles as the result: get writes the script's value over this local copy, and
    // an absent value leaves the caller's default.
    return missing;
}

}  // namespace

int GetSkillInt(std::string_view name, int missing) { return GetSkillValue<int>(name, missing, GetScriptInt); }
float GetSkillFloat(std::string_view name, float missing) {
    return GetSkillValue<float>(name, missing, GetScriptFloat);
}

void ReportSkillFault(std::string_view fault) {
    // Without a skill manager the fault is dropped, as the manager keeps the record of what has
    // been logged.
    if (g_pSkillManager) g_pSkillManager->ReportOnce(fault);
}
