// The blow with which the human boss ends a mutant for the rest of the round. It takes a moment, in which the mutant is
// his alone.
#pragma once

#include "engine/message.h"
#include "engine/types.h"
#include "shell/numbers.h"
#include "shell/timers.h"

#include <array>

class CCharacter;
class GamePlayer_Vazu6;

namespace Nano {

class NanoCutting {
public:
    explicit NanoCutting(GamePlayer_Vazu6& owner);

    void Use(HOBJECT target);
    void Update();
    bool HasTarget() const { return GetTarget() != nullptr; }
    CCharacter* GetTarget() const;  ///< null for none, and once he has left
    void ClearTarget();
    bool IsCoolingDown() const { return m_bCoolingDown; }

private:
    bool MayCut(CCharacter* target) const;
    void UpdateMarks();
    void SendMark(int slot, HOBJECT nano) const;
    void Cut(CCharacter& target);

    GamePlayer_Vazu6& m_Owner;
    HOBJECT m_hTarget;
    TimeController m_CutTimer;

    std::array<HOBJECT, kMaxPlayers> m_Marks;  ///< mutants whom his client shows as worth a cut, by slot
    bool m_bCoolingDown = false;
    TimeController m_CoolDown;
};

/// The human boss who holds the mutant; null for none.
GamePlayer_Vazu6* FindCutterOf(const CCharacter& mutant);

}  // namespace Nano
