// Fields on which so many players have to stand, no more and no fewer.
#pragma once

#include "modes/kings/objects/zone.h"

/// The commander can't hit who stands in a complete field of a jump with mates. Computer players never are safe.
bool IsMateJumpExposed(CCharacter* character);
void SetMateJumpExposed(CCharacter* character, bool exposed);

class MateField : public KingsZone {
public:
    void SetFieldParams(float radius, int goal);
    bool IsComplete() const { return m_nStatus == kComplete; }

    void Reset() override;
    void OnAnnounced(HCLIENT client) override;

protected:
    void OnMembersChanged() override;

private:
    /// The numbers go to the clients.
    enum Status : int { kTooFew, kComplete, kTooMany };

    void EvaluateField();
    void SendFieldSync() const;

    int m_nGoal = 0;
    int m_nStatus = kTooFew;
};

class CKingsServerObjectMate : public MateField {};

class CKingsServerObjectMateJump : public MateField {
public:
    void Shutdown() override { Reset(); }

private:
    void OnLeaveZone(CCharacter& character) override;
    void OnMembersChanged() override;
};
