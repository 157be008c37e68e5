// The death of a monster: what it pays, who hears of it, and what dies with it. Whoever killed it tells the manager.

#include "ai/chains/attributes.h"
#include "ai/chains/chains.h"
#include "ai/fight_tools.h"
#include "ai/manager/object_manager.h"
#include "ai/monster_hit.h"
#include "ai/server_object.h"
#include "ai/skills/server_skill.h"
#include "ai/skills/skill_list.h"
#include "ai/states/controller.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/death_steps.h"
#include "character/senders.h"
#include "data/ai_tables.h"
#include "data/weapon_bute.h"
#include "engine/host_table.h"
#include "equipment/weapon.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/message_fields.h"
#include "protocol/player.h"
#include "rules/ai_levels.h"
#include "rules/participants.h"
#include "rules/round_mgr.h"
#include "rules/rule_hooks.h"
#include "shell/globals.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

namespace {

constexpr std::uint8_t kMonsters = 0, kPlayers = 1;  // teams

// The sphere results lose the monster in any case. The round death goes into the players' row only
// when there is a round manager and the monster is not among the manager's deferred objects.
// OnDeath calls this after its m_bAlive test, so a repeated call in the same life adds nothing.
void CountForPlayers(AIServerObject& monster) {
    if (!g_pAIServerObjectManager) return;
    g_pAIServerObjectManager->RemoveFromSphereResults(monster.GetAIIndex());
    if (g_pRoundMgr && !g_pAIServerObjectManager->FindDeferredAIObjectByHandle(monster.m_hObject))
        g_pRoundMgr->m_TeamTable.AddRoundDeath(kPlayers);
}

// Fills in what is known before any reward. A missing killer becomes kNoPlayer and a blow without
// a weapon kNoWeapon. The reward fields keep their defaults until PayKiller writes them, and
// m_bDecisive is read here, before EndLevel can change the round.
GAMEPROTO_SC_PLAYERDIE Describe(AIServerObject& monster, const CCharacter* killer, const DeathBlow& blow) {
    return {.m_hVictim = monster.m_hObject,
            .m_nVictim = monster.tCharacterIndex,
            .m_nAttacker = killer ? killer->tCharacterIndex : kNoPlayer,
            .m_nWeaponId = blow.m_pWeapon ? blow.m_pWeapon->WeaponId : kNoWeapon,
            .m_nHitNode = static_cast<std::uint32_t>(blow.m_nHitNode),
            .m_bKnifeAttack = blow.m_bKnifeAttack,
            .m_bDecisive = g_pRoundMgr && g_pRoundMgr->m_bGameEnded,
            .m_nAttackKind = blow.m_nAttackKind,
            .m_bNoHitEffects = blow.m_bNoHitEffects,
            .m_nAIIndex = monster.GetAIIndex(),
            .m_bBoss = monster.m_bBoss,
            .m_bAnnounced = monster.m_bDeathNoticeFlag,
            .m_bReportOnDeath = monster.TakeReportOnDeathFlag()};
}

void PayKiller(const AIServerObject& monster, CCharacter& killer, GAMEPROTO_SC_PLAYERDIE& notice) {
    enum Reward : int { kBoost = 1, kPoints = 2, kByRule = 4 };
    constexpr int kMonsterReward = 5;
    // Outside a running round nothing is paid, and the notice keeps its default reward fields.
    if (!g_pRoundMgr || !g_pRoundMgr->GetRoundInProgressFlag()) return;
    const int value = TruncateToInt32(monster.m_fKillRewardValue);
    notice.m_nRewardKind = static_cast<std::uint8_t>(monster.m_eKillReward);
    notice.m_nRewardValue = static_cast<std::int16_t>(value);
    switch (monster.m_eKillReward) {
        case kBoost:
            // Only a CPlayerObj can take the bonus. For another character nothing happens here,
            // though the notice still carries the kind and value.
            if (auto* const player = dynamic_cast<CPlayerObj*>(&killer)) player->ApplyAttackBonus(value);
            break;
        case kPoints:
            killer.AddAIRoundEndPoint(value);
            // The score in the notice is a tenth of the value before truncation, then cut itself:
            // 259.7 adds 259 points to the killer and sends 25.
            notice.m_nRewardScore = TruncateToInt32(monster.m_fKillRewardValue * 0.1);
            killer.SendScoreBoardOnce();
            break;
        case kByRule: RuleHook_RacingHook73(killer.m_hObject, value, kMonsterReward); break;
        default: break;
    }
}

/// The level ends, once: another one that would end it dies with all the others.
void EndLevel(AIServerObject& monster) {
    // KillAllAIObjects can bring other monsters with m_bKillAllOnDeath through OnDeath into this
    // function. The flag sends them back at once, so the level is advanced once. It is static and
    // outlives the call, so it has to be lowered after the kill or no later level could end.
    static bool s_bEnding = false;
    if (s_bEnding) return;
    if (g_pAIServerObjectManager) {
        g_pAIServerObjectManager->OnAIObjectDied(&monster);  // it counts for this level, not for the next one
        s_bEnding = true;
        g_pAIServerObjectManager->KillAllAIObjects(&monster, true);
        s_bEnding = false;
    }
    if (!g_pRoundMgr) return;
    constexpr int kNextLevel = 0;
    // The round manager gets the message and is updated at once, so the level may change within
    // this call. Afterwards the monster may be in its pool or in a new life, and callers must
    // check SameLife before touching it.
    g_pServer->SendToObject(Pack(AILevelMessage{.m_nLevel = kNextLevel}), monster.m_hObject, g_pRoundMgr->m_hObject);
    g_pRoundMgr->Update();
}

/// The others die with him, also those whom the level's events call then.
void EndBossFight(AIServerObject& monster) {
    constexpr int kBossRow = 5, kArenaStage = 7, kLeavesOthers = 59;
    // The control type decides who is a boss here, not m_bBoss. A monster without create info has
    // no such row and leaves without effect.
    if (!monster.m_pCreateInfo || monster.m_pCreateInfo->nControlType != kBossRow) return;
    // The notice and the end of the weapon scaling belong to the arena stage of the boss level.
    // The message and the kill further down apply to a boss of this row anywhere.
    if (IsAIGameType(GetGameType()) && GetRoomInfo()->nAILevel == kBossLevel &&
        FindAIMap().Int("stage_kind") == kArenaStage) {
        MessageWriter notice = Pack(MSG_SC_BOSSDEAD_EVENT);
        notice.WriteBits(0, 1);
        SendToClient(notice, {});
        SetAIModeWeaponScaling(GetGameType(), kArenaStage, false);
    }
    // Where his death has ended the level they are dead already, and others may be of the next one.
    const bool endsThem = !monster.m_bKillAllOnDeath && monster.GetAIKind() != kLeavesOthers;
    g_pServer->SendToObject(Pack(kObjectMessageAIDied), monster.m_hObject, g_pSShell->m_hAIEventObject);
    if (endsThem && g_pAIServerObjectManager) g_pAIServerObjectManager->KillAllAIObjects(nullptr, true);
}

void ReportKill(AIServerObject& monster, CCharacter* killer) {
    if (!monster.m_bReportKill) return;
    // Read before the message for the same reason: afterwards m_AIData may belong to another life.
    const int points = ToAIPoints(monster.m_AIData.fKillExperience);
    g_pServer->SendToObject(Pack(AIKindDiedMessage{.m_nAIKind = monster.GetAIKind()}), monster.m_hObject,
                            g_pSShell->m_hAIEventObject);
    // The event object hears of the death with or without a killer; only the points need one.
    if (!killer) return;
    killer->ADDAIKillScorePoint(points);
    killer->SendScoreBoardOnce();
}

// The object is used again from a pool, so what a special move, a patrol or the grinder has left
// must not reach its next life. ClearSlowEffects also puts the speed rate back to 1 if there were
// effects.
void StopMoves(AIServerObject& monster) {
    monster.m_bSpawnMoveStarted = false;
    monster.m_eSpecialMove = 0;
    monster.m_bFlyEndAction = false;
    monster.m_vecPatrolPoints.clear();
    monster.ClearSlowEffects();
    monster.m_bGrinderStarted = false;
    monster.m_vGrinderStart = {};
    monster.m_nGrinderStartTime = monster.m_nGrinderMoveTime = monster.m_nGrinderWarnTime = 0;
    monster.m_fGrinderRotation = 0;
    monster.m_bPatrolLoop = false;
}

// For a monster in kAIStateOneWayInChain, the count of pattern spawns drops by one and the place
// of death is recorded. Others leave the count alone.
void MarkPattern(AIServerObject& monster) {
    if (monster.m_eBehaviorState != kAIStateOneWayInChain || !g_pAIServerObjectManager) return;
    --g_pAIServerObjectManager->m_pChains->m_nPatternSpawnCount;
    g_pAIServerObjectManager->RecordPatternPoint(monster.GetPosition(), &monster, true);
}

// ---- What a fatal hit sets off

/// It leaves its chain. Those that a run has killed act on the others.
void KnockOutOfLine(MonsterHit& hit) {
    AIServerObject& monster = hit.monster;
    // The exchange tests and sets the flag in one step, so the chain is split once even if Die
    // runs again after a skill has held the death back. For a monster outside a chain the test
    // stops earlier and the flag is left as it was.
    if (!WalksInChain(monster.m_eBehaviorState) || std::exchange(monster.m_bElectrocuted, true)) return;
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->SplitChain(&monster);
    AIAttribute* const attribute = hit.Type() == kDamageChainRun ? FindAIAttribute(monster.m_nRuleKey) : nullptr;
    if (!attribute) return;
    // Later steps of Die read this mark: LeaveGroup then resolves the attribute, and PayForDeath
    // pays all players.
    monster.m_bRuleReward = true;
    attribute->Trigger(monster, hit.record);
}

/// The skill that takes the death over.
Skill* FindLastSkill(const MonsterHit& hit) {
    // Self-destruction comes first and answers any damage except the passed-on kind. The
    // attribute's skill is tried only for a kill by a chain run, and only if m_nRuleKey leads to
    // an attribute. Null lets Die go on with an ordinary death.
    AIServerObject& monster = hit.monster;
    if (hit.Type() == kDamagePassedOn || !monster.m_pSkillList) return nullptr;
    if (Skill* const skill = monster.m_pSkillList->GetSkill(kSkillSelfDestruct)) return skill;
    const bool hasAttribute = hit.Type() == kDamageChainRun && FindAIAttribute(monster.m_nRuleKey);
    return hasAttribute ? monster.m_pSkillList->GetSkill(JumaAttributeToSkill(monster.m_nRuleKey)) : nullptr;
}

/// What its attribute still does, and whether the others of its group close up.
void LeaveGroup(const MonsterHit& hit) {
    AIServerObject& monster = hit.monster;
    if (!WalksInChain(monster.m_eBehaviorState) ||
        IsOneOf(hit.Type(), kDamageLineEnd, kDamageChain, kDamageBarrierStage))
        return;
    AIAttribute* const attribute = monster.m_bRuleReward ? FindAIAttribute(monster.m_nRuleKey) : nullptr;
    // Without an attribute that has acted the group closes up; with one, it does so only if
    // Resolve returns 1. Resolve runs even when there is no manager.
    const bool closesUp = !attribute || attribute->Resolve(monster) == 1;
    if (!closesUp || !g_pAIServerObjectManager) return;
    const auto& groups = g_pAIServerObjectManager->m_pChains->m_mapGroups;
    // Looked up after Resolve, which may have changed the groups. The index handed on is that of
    // the last member, so a group of 5 gives 4. A group that is gone is skipped.
    const auto group = groups.find(monster.m_nSpawnNodeId);
    if (group != groups.end())
        g_pAIServerObjectManager->CheckGroupGaps(monster.m_nSpawnNodeId, static_cast<int>(group->second.size()) - 1);
}

/// A monster whose attribute has acted pays all players.
void RewardAll(const AIServerObject& monster) {
    constexpr int kFirstPaidByRun = 2, kLastPaidByRun = 3;  // attributes
    const bool paysForRun = monster.m_nRuleKey >= kFirstPaidByRun && monster.m_nRuleKey <= kLastPaidByRun;
    // Attributes 2 and 3 pay the run reward kept with the chains, others the monster's own
    // experience. Without a manager those two fall back to the experience as well.
    const int worth = paysForRun && g_pAIServerObjectManager ? g_pAIServerObjectManager->m_pChains->m_nRunReward
                                                             : TruncateToInt32(monster.m_AIData.fKillExperience);
    // This is the sum for each earning player, not a pot to share: a bonus of 1.5 and a worth of
    // 100 add 150 to both score entries in each such slot.
    const double points = 1.0 * g_pCharacterMgr->GetBonusPerPlayerNum(0) * worth;
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        CCharacter* const character = GetCharacterInSlot(slot);
        if (!character || !CanEarn(slot)) continue;
        for (const int entry : {kScoreAIKills, kScoreAIKillScore})
            character->m_tScore[entry] = ToWholeDamage(character->m_tScore[entry] + points);
        // Clamped before the score is read for the notice, so the client is told the value that is
        // kept.
        character->ClampAIScore();
        const UserInfo* const user = GetPresentUser(slot);
        const HCLIENT client = GetClientOf(character);
        // Only the notice needs a present user and a client; the score has been added already.
        if (!user || !client) continue;
        GAMEPROTO_SC_HPINFO_AI notice{
            .m_nAttacker = character->tCharacterIndex,
            .m_nUserNumber = user->nUserNumber,
            .m_nScore = static_cast<std::int32_t>(std::lround(character->m_tScore[kScoreAIKillScore] * 0.1))};
        notice.m_Targets.resize(1);
        notice.m_Targets[0] = {monster.m_hObject, monster.m_nHealth};
        SendToClient(Pack(MSG_SC_HP_INFO_AI, notice), client);
    }
}

void PayForDeath(const MonsterHit& hit) {
    AIServerObject& monster = hit.monster;
    const bool isSilent = IsOneOf(hit.Type(), kDamageLineEnd, kDamageChain);
    // A death by kDamageLineEnd pays nothing even with the mark set, and the second branch keeps
    // it silent too. One by kDamageChain still pays if the attribute has acted, and otherwise
    // makes no sound.
    if (monster.m_bRuleReward && hit.Type() != kDamageLineEnd)
        RewardAll(monster);
    else if (WalksInChain(monster.m_eBehaviorState) && !isSilent)
        SendPlaySound("PropertyMob_Down", monster.m_hObject);
    monster.m_bRestrictDamage = false;
}

/// The boss in front of the group feels it when one of its barrier dies.
void HurtHead(const MonsterHit& hit) {
    const AIServerObject& monster = hit.monster;
    AIServerObjectManager* const manager = g_pAIServerObjectManager;
    if (!manager || monster.m_nBarrierStage == 0 || monster.m_bRemovedFromMap || manager->m_pChains->m_bHeadPhaseChange)
        return;
    // The damage is a share of the dead monster's own full health, not of the blow: a rate of 0.25
    // and 2000 health give 500. Attacker and weapon are those of the fatal hit.
    manager->ForwardDamageToHead(
        hit.attacker, hit.record.m_tWeaponType,
        ToWholeDamage(double{manager->m_pChains->m_fJumaRuleDamageRate} * monster.m_AIData.nMaxHealth),
        monster.m_nSpawnNodeId);
}

}  // namespace

// False means that a skill has taken the death over: health is 0, but OnDeath has not been called
// from here. True means that the death is done, here or through the group. KnockOutOfLine must
// come first, because it sets the reward mark that LeaveGroup and PayForDeath read.
bool Die(MonsterHit& hit) {
    AIServerObject& monster = hit.monster;
    monster.m_nHealth = 0;
    KnockOutOfLine(hit);
    Skill* const skill = FindLastSkill(hit);
    // A skill already running counts too, so a further hit does not start it again. If UseSkill
    // refuses, the monster dies in the ordinary way below.
    if (skill && (skill->m_bActive || monster.UseSkill(skill))) return false;
    LeaveGroup(hit);
    if (!monster.m_bAlive) return true;  // the others of its group have taken it along

    const SameLife sameLife(monster);
    monster.OnDeath(hit.FindAttacker(), MakeDeathBlow(hit.record, hit.weapon, hit.amount));
    if (!sameLife) return true;  // the death has ended the round
    if (g_pAIServerObjectManager) {
        g_pAIServerObjectManager->OnAIObjectDied(&monster);
        g_pAIServerObjectManager->StartKillTimer();
    }
    if (monster.m_eKnockState == kKnockFlight) monster.m_bKnockDead = true;
    PayForDeath(hit);
    HurtHead(hit);
    return true;
}

// The mission mark needs hasRank and a victim whose rank is not above the killer's: ranks 3
// against 5 set it, 6 against 5 do not. A blow without a weapon leaves slot and weapon id at their
// defaults.
void TellKiller(const CCharacter& monster, const CCharacter& killer, const DeathBlow& blow, bool hasRank) {
    KillRecord kill{.m_bHeadshot = IsHeadNode(blow.m_nHitNode),
                    .m_bMission = hasRank && monster.m_tMissionProgress.m_nRank <= killer.m_tMissionProgress.m_nRank,
                    .m_bAIVictim = true,
                    .m_bKnifeAttack = blow.m_bKnifeAttack,
                    .m_nDamageType = static_cast<std::uint16_t>(blow.m_nDamageType),
                    .m_nAttackKind = static_cast<std::uint16_t>(blow.m_nAttackKind)};
    if (blow.m_pWeapon) {
        kill.m_nTargetSlot = static_cast<std::int8_t>(blow.m_pWeapon->TargetSlot);
        kill.m_nWeaponId = blow.m_pWeapon->WeaponId;
    }
    MessageWriter message = Pack(kObjectMessageKill);
    FieldWriter ar(message);
    // hasRank also chooses which list of fields is written. The writer fills the message itself,
    // so this has to come before sending.
    hasRank ? kill.Fields(ar) : kill.MonsterFields(ar);
    g_pServer->SendToObject(message, monster.m_hObject, killer.m_hObject);
}

void AIServerObject::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    // Sent before the test below, so a call for a monster already dead still reports but changes
    // nothing else.
    SendDeathReport(killer, blow);
    if (!m_bAlive) return;
    CountForPlayers(*this);
    m_nHealth = 0;
    m_hLastAttacker = killer ? killer->m_hObject : HOBJECT{};
    m_nKillsSinceDown = 0;
    // Cleared before the steps that can lead back here. A nested OnDeath in this life then stops
    // at the test above and neither counts nor pays again.
    m_bAlive = false;

    // What its death sets off may end the level, and then it waits in its pool, or is another one already.
    const SameLife sameLife(*this);
    // Taken now, because the monster may be in another life when the notice is sent.
    // DescribeDeath, PayKiller and EarnsAmmo still add to it until then.
    GAMEPROTO_SC_PLAYERDIE notice = Describe(*this, killer, blow);
    DescribeDeath(killer, notice);
    if (m_pCreateInfo && g_pRoundMgr) {
        m_pCreateInfo->bHasDied = true;
        m_pCreateInfo->fDeathTime = g_pRoundMgr->m_fRoundPlayTime;
    }
    if (killer) {
        TellKiller(*this, *killer, blow);
        if (m_pCreateInfo && FindAIObjectTypeColumns(m_pCreateInfo->nObjectTypeId).Bool("item_drop"))
            killer->RollKillDrops();
        PayKiller(*this, *killer, notice);
        if (!IsKind128to130()) notice.m_bItemHeadshot = EarnsAmmo(*killer, blow);
    }
    if (m_bKillAllOnDeath) EndLevel(*this);
    // The current skill may be read only in the same life. With no skill, or one that is not a
    // ServerSkill, the cast gives null and nothing is told.
    if (auto* const skill = sameLife ? dynamic_cast<ServerSkill*>(m_pCurrentSkill) : nullptr) skill->OnOwnerDeath();
    // Goes out even if the level's end has taken the monster, since the notice is a separate copy.
    // What follows touches the object itself and needs the same life.
    SendToClient(Pack(MSG_SC_PLAYERDIE, notice), {});
    if (!sameLife) return;

    m_eMoveState = 3;
    m_pController->ChangeState(kAIStateIdle);
    if (g_pRoundMgr) g_pRoundMgr->m_TeamTable.AddDeath(kMonsters);
    EndBossFight(*this);
    // EndBossFight and ReportKill both send to the level's event object, which may lead to a reuse
    // of the monster, so the life is checked after each.
    if (!sameLife) return;
    ReportKill(*this, killer);
    if (!sameLife) return;
    if (m_bWeaponObject && m_pWeapon) g_pServer->SetActive(m_pWeapon->m_hWorldObject, false);
    if (g_pAIServerObjectManager) g_pAIServerObjectManager->RemoveFromGrid(this);
    ClearDeathList();
    MarkPattern(*this);
    StopMoves(*this);
    CountWeaponHit(killer);
}
