// Where a follower stands is his answer, in rock, paper, scissors.
#pragma once

#include "modes/kings/objects/zone.h"

// Goes out in place of the commander's answer in the zone notices, so that followers don't learn
// it by walking around.
inline constexpr int kNoAnswer = 3;

class CKingsServerObjectRockPaperScissors : public KingsZone {
public:
    void InitAnswerZone(int answer, float radius);
    int GetAnswer() const { return m_nAnswer; }

    void OnAnnounced(HCLIENT client) override;

private:
    // Entering and leaving send the same message; only the flag tells them apart.
    void OnEnterZone(CCharacter& character) override { SendZoneNotice(character, false); }
    void OnLeaveZone(CCharacter& character) override { SendZoneNotice(character, true); }
    void SendZoneNotice(const CCharacter& character, bool left) const;

    int m_nAnswer = 0;
};
