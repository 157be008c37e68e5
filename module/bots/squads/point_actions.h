// What a squad does at the points of its way.
#pragma once

#include "engine/types.h"
#include "shell/timers.h"

class AIBotPointFlag;
class CSquadAIServerObject;

class CPointAction_SquadEvaluator {
public:
    void ActAtPoint(CSquadAIServerObject& squad);  ///< all that the point is for
    void SetAction(CSquadAIServerObject& squad);   ///< the next leg, unless the squad has something to do

private:
    LTVector m_vLastPoint;   ///< of its way, when it was last near one
    LTVector m_vLastPlace;   ///< of its leader
    TimeController m_Still;  ///< runs while the leader stays there
};

/// The points next to a leader. There is a jump point only if that is the nearest of all.
struct NearPoints {
    explicit NearPoints(const LTVector& place);

    AIBotPointFlag* flag;
    AIBotPointFlag* jump;
};

enum class JumpAhead { None, Jumps, OutOfReach };
JumpAhead JumpToNextPoint(CSquadAIServerObject& squad, const AIBotPointFlag& from);  ///< if that lies higher

bool HurryToC4(CSquadAIServerObject& squad);  ///< true when its leader runs there: it is planted, or to be fetched
