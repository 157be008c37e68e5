// How a monster comes into play: from its control row, until the clients have heard of it.

#include "ai/chains/chains.h"
#include "ai/manager/object_manager.h"
#include "ai/manager/spawn_work.h"
#include "ai/server_object.h"
#include "ai/states/controller.h"
#include "character/character_mgr.h"
#include "character/parts.h"
#include "data/ai_tables.h"
#include "engine/host_table.h"
#include "equipment/weapon.h"
#include "modes/wave/soldiers/soldier.h"
#include "protocol/ai.h"
#include "protocol/monster_notices.h"
#include "protocol/object_messages.h"
#include "rules/rule_hooks.h"
#include "rules/rule_selector.h"
#include "shell/globals.h"
#include "shell/log.h"
#include "shell/map_kinds.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/shell_state.h"

#include <algorithm>

namespace {

constexpr std::uint32_t kMonsterFlag2 = 8;  // of the second word
constexpr float kFirstUpdate = 0.1f;
// Wave soldiers think for the first time almost at once, well before the kFirstUpdate of other
// monsters.
constexpr float kFirstWaveUpdate = 0.001f;

/// From a row that has monsters left, set up and placed. Null when something that it needs is missing.
AIServerObject* Make(AIServerObjectManager& manager, const AICreateRecordPtr& row, bool defer) {
    if (!row || row->nCount <= 0) return nullptr;
    // Both rows are looked up before the pool is asked, so a gap in the tables leaves no object to
    // give back.
    const HostRow type = FindAIObjectTypeColumns(row->nObjectTypeId);
    const std::optional<AIWeaponRow> weapon = FindAIWeaponRow(row->nWeaponId);
    if (!type || !weapon) {
        // Names one missing row: table 22 when the type is missing, even if the weapon is missing
        // too, and table 26 when only the weapon is.
        PrintLog(PrintLevel::Error, "Host table 25, control row %d: host table %d has no row %d", row->nControlKey,
                 type ? 26 : 22, type ? row->nWeaponId : row->nObjectTypeId);
        return nullptr;
    }
    const int aiKind = type.Int("ai_kind");
    AIServerObjectBase* const object =
        manager.CreateFromPool(aiKind, manager.GetPooledClass(row->nObjectTypeId), defer);
    if (!object) {
        PrintLog(PrintLevel::Error, "Host table 22, row %d: no monster of AI kind %d can be made", row->nObjectTypeId,
                 aiKind);
        return nullptr;
    }
    auto* const monster = AsMonster(object);
    // A reused monster may still be in the state of its last life, so it is set to idle before the
    // creation record is applied.
    if (monster && monster->m_pController)
        monster->m_pController->ChangeState(kAIStateIdle);  // unless the row asks more
    if (!monster || !monster->m_pController || !monster->ApplyCreationRecord(row, 0)) {
        // The object stays valid after its return, because the pool keeps it; that is why it can
        // still be reset on the next line.
        manager.ReturnAIObject(object);
        object->ResetForReuse();
        return nullptr;
    }
    monster->m_nDamageMessageId = type.Int("damage_message");
    monster->m_bScoreDamage = row->bScoreDamage;
    // Must follow ApplyCreationRecord, since the behaviour state tested here depends on the row.
    if (WalksInChain(monster->m_eBehaviorState)) monster->SetMoveType(0);
    // Enters the people who are playing at this moment; ForgetAIObject undoes such entries with
    // RemovePlayerInfo when an object leaves.
    for (CCharacter* const character : g_pCharacterMgr->GetSlots())
        if (character && character->IsPlayingPerson()) monster->AddPlayerInfo(character);
    monster->SetOwnerManager(&manager);
    PrintLog(PrintLevel::Debug, "Respawn AI WeaponID %d \n", row->nWeaponId);
    monster->SpawnAt(static_cast<std::uint16_t>(weapon->nWeaponId), row->nSpawnParam);
    // An empty text in the table leaves the spawn animation alone.
    const std::string& animation = type.Text("spawn_animation");
    if (!animation.empty()) monster->SetSpawnAnimation(animation);
    return monster;
}

/// The level's events want to know when a row is used up.
void CountDown(const AIServerObject& monster, AICreateRecord& row) {
    static int s_nCreated = 0;
    // The death belonged to the monster before. With the mark cleared, IsDue holds the row back
    // until this new one dies.
    row.bHasDied = false;
    // The level hears of it once, at the last monster: a count of 2 goes to 1 in silence and to 0
    // with the message. Make refuses rows at zero, so the count doesn't go below it.
    if (--row.nCount == 0)
        g_pServer->SendToObject(Pack(GroupCreatedMessage{.m_nControlKey = static_cast<std::int32_t>(row.nControlKey)}),
                                monster.m_hObject, g_pSShell->m_hAIEventObject);
    PrintLog(PrintLevel::Debug, "%d : CreateAIObject() AI_INDEX : %d\n", ++s_nCreated, monster.GetAIIndex());
}

void Activate(HOBJECT object, bool shown, float firstUpdate) {
    // Undoes the hiding and the sleep that ReturnAIObject left the object in; without an update
    // time and the active state it would stand still.
    ShowAIObject(object, shown);
    g_pServer->SetActive(object, true);
    g_pServer->SetNextUpdate(object, firstUpdate);
}

bool SendWaveAdd(AIServerObject_Wave& soldier, HCLIENT client, bool catchUp) {
    GAMEPROTO_SC_WAVE_AI_ADD notice{.m_hObject = soldier.m_hObject, .m_nAIIndex = soldier.GetAIIndex()};
    soldier.FillAdd(notice);
    SendToClient(Pack(MSG_SC_WAVE_AI_ADD, notice), client);
    // For a client that joins late the soldier is already in play, so only its position is sent.
    // Activating it again would set back its update time.
    if (catchUp)
        soldier.SendForcePosition(client);
    else
        Activate(soldier.m_hObject, true, kFirstWaveUpdate);
    return true;
}

/// One member of a squad of four, in some patterns two, is a super soldier once its team has them.
bool MayBeSuperSoldier(int pattern, int member) {
    // In even patterns and on one-way maps only member 0 qualifies. On other maps pattern 1 takes
    // members 0 and 4, and a negative odd pattern takes nobody.
    if (pattern % 2 == 0 || GetCurrentMapKind() == kMapKindOneWay) return member == 0;
    return pattern > 0 && IsOneOf(member, 0, 4);
}

}  // namespace

void ShowAIObject(HOBJECT object, bool shown) {
    constexpr std::uint32_t kFlags = kFlagVisible | kFlagSolid;
    // The last argument is the mask of bits that may change, so the object's other flags survive
    // both showing and hiding.
    g_pCommon->SetFlags(object, FlagWord::Main, shown ? kFlags : 0, kFlags);
    g_pCommon->SetFlags(object, FlagWord::Second, shown ? kMonsterFlag2 : 0, kMonsterFlag2);
}

// --- From a control row

AIServerObject* AIServerObjectManager::CreateAIObject(const AICreateRecordPtr& row) {
    AIServerObject* const monster = Make(*this, row, false);
    if (!monster) return nullptr;
    // A monster that walks in a chain is handed to the chain and not queued for announcement here.
    if (WalksInChain(monster->m_eBehaviorState))
        m_pChains->Insert(*monster, *row);
    else
        QueuePendingAdd(monster);
    // Comes last because its message may make the level call more monsters; by then this one is
    // already in its chain or queue.
    CountDown(*monster, *row);
    return monster;
}

AIServerObject* AIServerObjectManager::CreateAIObject(const AICreateRecordPtr& row, int respawnMode, HOBJECT target,
                                                      bool defer) {
    AIServerObject* const monster = Make(*this, row, defer);
    if (!monster) return nullptr;
    monster->m_nAnnounceGroup = row->nTimeValue;
    monster->m_bDeferredAdd = defer;
    // The chain is tested first, so the respawn mode and the target have no effect on a monster
    // that walks in one.
    if (WalksInChain(monster->m_eBehaviorState)) {
        m_pChains->Insert(*monster, *row);
    } else if (respawnMode == kComesWithinASecond) {
        monster->m_fRespawnDelay = GetRandomFloat(0, 1);
        m_listRespawnDelay.push_back(monster);
        // One start time serves the whole list. A new entry moves it on, and those still waiting
        // are measured from the new start as well.
        m_pWork->m_fRespawnDelayStart = g_pServer->GameTime();
        monster->SetTarget(kAITargetCharacter, target);
    } else {
        QueuePendingAdd(monster);
    }
    CountDown(*monster, *row);
    return monster;
}

void AIServerObjectManager::UpdateRespawnDelayTimeList() {
    if (m_listRespawnDelay.empty()) return;
    const float elapsed = g_pServer->GameTime() - m_pWork->m_fRespawnDelayStart;
    std::erase_if(m_listRespawnDelay, [&](AIServerObject* monster) {
        // With 0.4 gone since the common start, a delay of 0.3 is over and one of 0.7 still waits.
        if (monster->m_fRespawnDelay > elapsed) return false;
        monster->m_fRespawnDelay = 0;
        // Puts the monster in a different list from the one being thinned out here, so the running
        // erase isn't disturbed.
        QueuePendingAdd(monster);
        return true;
    });
}

AIServerObject_Wave* WaveCreateAIObject(const CWaveAIControlTable::TableData& row, int pattern, int member,
                                        bool countPlayerKills) {
    AIServerObjectManager* const manager = g_pAIServerObjectManager;
    const std::optional<AIObjectTypeRow> type = FindAIObjectTypeRow(row.prototypeId);
    const std::optional<AIWeaponRow> weapon = FindAIWeaponRow(row.weaponId);
    // The pool is asked only when both table rows exist, so a bad wave row takes no object out of
    // it.
    auto* const soldier =
        manager && type && weapon
            ? dynamic_cast<AIServerObject_Wave*>(manager->CreateFromPool(type->nAIKind, "AIServerObject_Wave"))
            : nullptr;
    if (!soldier) {
        PrintLog(PrintLevel::Error, "[WAVE] AI Create AIObject NULL!");
        if (!type || !weapon)
            PrintLog(PrintLevel::Error, "Host table %d has no row %d", type ? 26 : 22,
                     type ? row.weaponId : row.prototypeId);
        return nullptr;
    }
    soldier->m_nDamageMessageId = type->nDamageMessageId;
    // CreateFromPool leaves this call out for wave soldiers, as it doesn't know the team.
    RuleHook_WaveHook57(soldier->m_hObject, row.team);  // it joins a squad
    // The record is built for this soldier alone and is in none of the control lists. No row is
    // counted down for it, and the wave row's index serves as both control key and spawn
    // parameter.
    soldier->SetCreateData(std::make_shared<AICreateRecord>(AICreateRecord{.nControlKey = row.index,
                                                                           .nSpawnParam = row.index,
                                                                           .nObjectTypeId = row.prototypeId,
                                                                           .nAITableIndex = row.pattern,
                                                                           .nWeaponId = row.weaponId}));
    soldier->SetTeamFromRecord(row);
    if (MayBeSuperSoldier(pattern, member)) {
        if (IsWaveTeamSuper(row.team)) soldier->SetGrowthGrade(kSuperSoldierGrade);
        // Set for each member that may be a super soldier, whether or not its team has them yet.
        soldier->m_bCountPlayerKills = countPlayerKills;
    }
    soldier->ApplyTeamGrowth();
    soldier->SpawnAt(row.index);
    // From here a soldier takes the same way as other monsters: it stays hidden until
    // FlushPendingAIAdds announces it.
    manager->QueuePendingAdd(soldier);
    return soldier;
}

// --- What the clients hear

void AIServerObjectManager::QueuePendingAdd(AIServerObjectBase* object) { m_listPendingAdd.push_back(object); }

void AIServerObjectManager::FlushPendingAIAdds() {
    std::erase_if(m_listPendingAdd, [this](AIServerObjectBase* object) {
        // Whoever died while waiting is dropped without an announcement.
        if (!object->m_bAlive) return true;
        // The notice names the object by its handle, so it waits until the clients have the
        // object; the entry stays for the next flush.
        if (!g_pServer->IsReadyOnClients(object->m_hObject)) return false;
        // The answer is not looked at: a monster that SendAIAdd holds back leaves the list all the
        // same.
        SendAIAdd(object, {}, false);
        auto* const monster = AsMonster(object);
        if (monster && monster->m_eBehaviorState == kAIStateOneWayInChain && monster->m_bSendMakeRot)
            SendBossToMakeRot(monster);
        return true;
    });
}

bool AIServerObjectManager::SendAIAdd(AIServerObjectBase* object, HCLIENT client, bool catchUp) {
    if (!object || !object->m_hObject) return false;
    // Wave soldiers have a message of their own, so none of the conditions below apply to them.
    if (auto* const soldier = dynamic_cast<AIServerObject_Wave*>(object)) return SendWaveAdd(*soldier, client, catchUp);

    const bool isInChain = WalksInChain(object->m_eBehaviorState);
    const auto* const monster = AsMonster(object);
    const bool isKnown =
        monster && (monster->m_bAnnounced || monster->GetHoldsGroupPause());  // a boss that comes again
    // Such a monster is neither announced nor activated here. One announced before, or one that
    // holds the group's pause, passes even in a chain.
    if (monster && !isKnown && (isInChain || monster->m_eSpecialMove == kSpecialMoveDrop)) return false;

    GAMEPROTO_SC_AI_ADD notice{.m_hObject = object->m_hObject,
                               .m_nAIIndex = object->GetAIIndex(),
                               .m_nWeaponId = object->m_pWeapon ? object->m_pWeapon->m_nWeaponId : kNoWeapon,
                               .m_nAIKind = static_cast<std::uint8_t>(object->GetAIKind()),
                               .m_nAITableIndex = static_cast<std::uint16_t>(object->GetAITableIndex()),
                               .m_nMaxHealth = object->GetAIData().nMaxHealth};
    LTRotation rotation;
    g_pServer->GetPosition(object->m_hObject, notice.m_vPosition);
    g_pServer->GetRotation(object->m_hObject, rotation);
    notice.m_vDirection = GetRotationForward(rotation);
    SendToClient(Pack(MSG_SC_AI_ADD, notice), client);

    // Whoever joins late finds it as it is: a boss may be away from the map.
    if (!catchUp) Activate(object->m_hObject, isInChain || object->m_bAnnouncePhysicsFlag, kFirstUpdate);
    // The parts follow the add notice, so a client hears of the monster before it hears what hangs
    // on it.
    CParts::SendAddPartsToPlayer(object->m_hObject, client);
    return true;
}

void AIServerObjectManager::SendAIRemove(const AIServerObjectBase* object) {
    // Only tells the clients, by index, and a null object sends nothing. The lists and the pool
    // are left to ReturnAIObject, which changes no index, so the two don't depend on each other's
    // order.
    if (object) SendToClient(Pack(MSG_SC_AI_REMOVE, GAMEPROTO_SC_AI_REMOVE{.m_nAIIndex = object->m_nAIIndex}), {});
}
