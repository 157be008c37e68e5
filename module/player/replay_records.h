// What a player who joins late must see of the others.
#pragma once

struct GAMEPROTO_CS_ATTACH_FX_REQ;
struct GAMEPROTO_SC_THROWGRENADE;
struct LTVector;

void StoreAttachFxRecord(int slot, const GAMEPROTO_CS_ATTACH_FX_REQ& request);
void RemoveAttachFxRecord(int slot);
void ClearAttachFxRecords();
void SendAttachFxListToPlayer(int slot);

void StoreThrowGrenadeRecord(int slot, const GAMEPROTO_SC_THROWGRENADE& grenade);
void MarkThrowGrenadeExploded(int slot, const LTVector& position);
void RemoveThrowGrenadeRecord(int slot);
void ClearThrownGrenadeRecords();
void ExpireThrowGrenadeRecords();

void ClearReplayRecords();  ///< both: at the end of each round, and before the first one
