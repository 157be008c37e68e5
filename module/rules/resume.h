// A match that goes on from another server: how it is taken up here. server/hand_over.h gives it away.
#pragma once

#include <cstdint>

class CCharacter;
class CRoundMgr;
struct ResumeRecord;

/// How long the others wait for somebody who is on his way from the other server, in seconds.
inline constexpr float kTimeToComeBack = 15;

/// Whether the round of the other server goes on here; otherwise the next one begins. True until it has been taken up:
/// its mode doesn't begin again then what has happened there.
bool GoesOnInRound();

/// Of the user in that slot, null for none. It counts until he has come back.
ResumeRecord* FindResumeRecord(int slot);

/// Whether he was alive in the round that goes on now, and will be again.
bool GoesOnAlive(int slot);

/// Into the round that goes on: if he was alive, he plays on where he stood. False when nothing is known of him, or
/// another round has begun: then he comes like everybody else.
bool ResumePlayer(CRoundMgr& roundMgr, int slot);

/// Who was dead there, and comes while the round goes on, has what was left of his time to wait. False for others.
bool ResumeWait(CRoundMgr& roundMgr, std::uint8_t slot);

/// Nothing is kept for him any more: he begins anew, and the bomb that he carried lies where he stood.
void ForgetResumedUser(int userNumber);

/// Gives a user back what he had reached.
void RestoreResumedResults(CRoundMgr& roundMgr, CCharacter& character);
/// The match ends before it could go on, or its next round begins: what was handed over counts.
void RestoreResumedMatch(CRoundMgr& roundMgr);
