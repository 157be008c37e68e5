// What a mission puts into the world. Objects wait in the manager's pools, hidden, for the next mission that needs
// them.
#pragma once

#include "protocol/kings_numbers.h"
#include "world/level_object.h"

#include <cstdint>

class KingsServerObjectManager;

class CKingsServerObjectBase : public LevelObject {
public:
    // OnUpdate of LevelObject is the engine's update: the manager asks for the first one, each one asks for the next.

    virtual void Shutdown() {}                   ///< the match objects go, handed out or not
    virtual void Reset() {}                      ///< taken back together with all others
    virtual void OnAnnounced(HCLIENT client) {}  ///< the client knows it now; null: all clients
    virtual void OnClientLogOut(HCLIENT client, std::uint8_t player) {}
    virtual void OnClientMessage(HCLIENT client, MessageReader message) {
    }  ///< each one of each client, from its number on

    void SetPosition(const LTVector& position) const;
    void SetRotation(const LTRotation& rotation) const;

    int m_nObjectId = -1;  ///< a new one each time that it is handed out
    int m_nKind = 0;
    int m_nTableValue = 0;
    LTVector m_vScale{1, 1, 1};
    KingsServerObjectManager* m_pManager = nullptr;
};
