// What is known of the users of a match that goes on from another server.
#pragma once

class CCharacter;
class CRoundMgr;
struct RespawnInfo;
struct ResumeRecord;

/// Of the user in that slot, null for none. It counts until he has come back.
ResumeRecord* FindResumeRecord(int slot);

/// Whether he was alive in the round that goes on now.
bool GoesOnAlive(int slot);

/// He comes back; if he was alive, he plays on where he stood.
void ResumePlayer(RespawnInfo& player, ResumeRecord& record);

/// Gives a user back what he had reached.
void RestoreResumedResults(CRoundMgr& roundMgr, CCharacter& character);
/// The match ends before it could go on: it counts as it was handed over.
void RestoreResumedMatch(CRoundMgr& roundMgr);
