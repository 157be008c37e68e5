// What a mission puts into the world. Objects wait in the manager's pools, hidden, for the next mission that needs
// them.
#pragma once

#include "world/level_object.h"

#include <cstdint>

class KingsServerObjectManager;

/// Kinds, by their rows in the table of objects. What the table has beside them belongs to it alone.
enum KingsObjectKind : int {
    kKingsObjectMate = 0,
    kKingsObjectC4 = 1,
    kKingsObjectThrownC4 = 2,
    kKingsObjectGetItem = 3,
    kKingsObjectDeathJump = 6,
    kKingsObjectRockPaperScissors = 7,
    kKingsObjectMateJump = 8,
    kKingsObjectLaserTrap = 54,
};

class CKingsServerObjectBase : public LevelObject {
public:
    // OnUpdate of LevelObject is the engine's update: the manager asks for the first one, each one asks for the next.

    virtual void Shutdown() {}                   ///< the match objects go, handed out or not
    virtual void Reset() {}                      ///< taken back together with all others
    virtual void OnAnnounced(HCLIENT client) {}  ///< the client knows it now; null: all clients
    virtual void OnClientLogIn(HCLIENT client, std::uint8_t player) {}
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
