// Keeps every client's copy of who is a spy.
#pragma once

#include "engine/types.h"
#include "shell/singleton.h"

class CCharacter;

class SpyReplicationServerAgent : public CSingleton<SpyReplicationServerAgent> {
public:
    void Reset();  ///< forgets everybody
    void Update();  ///< tells all clients what has changed
    void OnClientLogIn(HCLIENT client, const CCharacter& character);
    void OnClientLogOut(const CCharacter& character);
};
