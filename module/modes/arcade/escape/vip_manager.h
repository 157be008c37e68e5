// The manager of the one VIP of an escape: it makes him, and tells clients of him.
#pragma once

#include "ai/scripted/object_manager_ex.h"

#include <cstdint>
#include <set>
#include <string>
#include <vector>

class AIVipServerObject;

class AIVipServerObjectManager : public AIServerObjectManagerEx {
public:
    void Clear() override;
    void Update(float seconds) override;
    bool SendAIAdd(AIServerObjectBase* object, HCLIENT client, bool catchUp) override;

    /// In place of the last one. Null when a table hasn't what he needs. `Respawn` brings him into the level.
    AIVipServerObject* CreateVip(int characterType, int weaponId, std::uint8_t team);
    AIVipServerObject* GetVip();  ///< null for none

    // A client hears of him a little later. Asking again while that is due changes nothing.

    void QueueVipForClient(HCLIENT client) { QueueObjectForClient(client, m_nVipIndex); }
    void QueueObjectForClient(HCLIENT client, int aiIndex);
    void RemoveClientRequests(HCLIENT client);

    std::set<std::string> m_NamedLacks;

private:
    struct ReqObjectData {
        std::uint32_t m_nTime = 0;  ///< clock, ms
        HCLIENT m_hClient;
        HOBJECT m_hObject;
    };

    void DeleteVip(AIVipServerObject& vip);
    void AnswerRequests();

    int m_nVipIndex = -1;
    std::vector<ReqObjectData> m_Requests;  ///< oldest first
};

AIVipServerObjectManager* GetVipManager();  ///< null in all other modes
AIVipServerObject* FindVip();               ///< null for none
void NameVipLack(const std::string& line);  ///< in the log, once a match: each round finds it again
