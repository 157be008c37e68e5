/*
 * Makes the monsters of the defence maps from a pool, announces them to clients and counts them by
 * kind. A monster is handed out only if it is of the right class and has a controller.
 */
#include "modes/defence/object_manager.h"

#include "data/ai_tables.h"
#include "engine/host_table.h"
#include "modes/defence/server_object.h"
#include "shell/log.h"

#include <algorithm>

/// Clients hear of a monster's own state right after it.
bool AI2ServerObjectManager::SendAIAdd(AIServerObjectBase* object, HCLIENT client, bool catchUp) {
    if (!AIServerObjectManagerEx::SendAIAdd(object, client, catchUp)) return false;
    object->SendRespawnData();
    return true;
}

AI2ServerObject* AI2ServerObjectManager::CreateAI2Object(int kind, const std::string& className) {
    const HostRow type = FindAIObjectTypeColumns(kind);
    AIServerObjectBase* const object = type ? CreateFromPool(type.Int("ai_kind"), className) : nullptr;
    auto* const monster = dynamic_cast<AI2ServerObject*>(object);
    if (monster && monster->GetController()) return monster;
    // An object came out of the pool but can't serve as a monster, so it goes back instead of
    // being lost.
    if (object) {
        ReturnAIObject(object);
        object->ResetForReuse();
    }
    // The insert succeeds only the first time, so a class is logged once, even if it fails later
    // for another kind.
    if (m_MissingKinds.insert(className).second)
        PrintLog(PrintLevel::Error,
                 type ? "No monster of class \"%s\" can be made (host table 22, row %d)"
                      : "The monster \"%s\" needs row %d of host table 22",
                 className, kind);
    return nullptr;
}

int AI2ServerObjectManager::CountOfKind(int aiKind) const {
    return static_cast<int>(
        std::ranges::count_if(m_mapAIObjects, [=](const auto& entry) { return entry.second->GetAIKind() == aiKind; }));
}
