/*
 * Takes scripted monsters from the manager's pool, shows the dead ones to a player who is being
 * told of the monsters, and passes on the loss of a target. Creation goes from the kind's table
 * row to a pooled object of the wanted class, which is then given its script class, manager and
 * kind.
 */
#include "ai/scripted/object_manager_ex.h"

#include "ai/scripted/server_object_ex.h"
#include "data/ai_tables.h"
#include "player/player_obj.h"
#include "shell/globals.h"
#include "shell/log.h"

AIServerObjectManagerEx::~AIServerObjectManagerEx() = default;

AIServerObjectEx* AIServerObjectManagerEx::CreateAI3Object(int kindId, std::string_view className,
                                                           std::string_view scriptClass) {
    const auto type = FindAIObjectTypeRow(kindId);
    if (!type) {
        PrintLog(PrintLevel::Error, "%s: host table 22 has no row %d", scriptClass, kindId);
        return nullptr;
    }
    AIServerObjectBase* object = CreateFromPool(type->nAIKind, className);
    // An unknown class name falls back on the general one, so a wrong name alone gives no error
    // here.
    if (!object) object = CreateFromPool(type->nAIKind, "AI3ServerObject");
    auto* const monster = dynamic_cast<AIServerObjectEx*>(object);
    if (!monster) {
        PrintLog(PrintLevel::Error, "%s: no monster of class \"%s\" and AI kind %d can be made", scriptClass, className,
                 type->nAIKind);
        if (object) {
            // The pool has given out an object of another type; it goes back and is reset, or it
            // would stay taken.
            ReturnAIObject(object);
            object->ResetForReuse();
        }
        return nullptr;
    }
    monster->m_strScriptClass = scriptClass;
    monster->SetOwnerManager(this);
    monster->SetKindId(kindId);
    // Comes last, when the kind id and the script class are set.
    monster->LoadKindRecord();
    return monster;
}

/// Their clients also want to know who lies dead.
void AIServerObjectManagerEx::TellOfMonsters(CPlayerObj& player) {
    AIServerObjectManager::TellOfMonsters(player);
    for (const auto& [index, object] : m_mapAIObjects) {
        if (object->m_bAlive || !g_pServer->IsReadyOnClients(object->m_hObject)) continue;
        SendAIAdd(object, player.m_hClient, true);
        object->AddPlayerInfo(&player);
        object->SyncToClient(player.m_hClient);
    }
    // These get the player's info without a message from here.
    for (AIServerObjectBase* const object : m_listDeferredAdd) object->AddPlayerInfo(&player);
}

void AIServerObjectManagerEx::NotifyTargetLost(HOBJECT target, int reason) {
    for (const int index : GetAIIndices())
        if (auto* const monster = dynamic_cast<AIServerObjectEx*>(GetAIObject(index)))
            monster->OnTargetLost(target, reason);
}
