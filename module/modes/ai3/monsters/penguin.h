// The penguin that players protect in the tower's bonus stage.
#pragma once

#include "modes/ai3/server_object.h"

struct PenguinLife {
    bool m_bKillable = false;  ///< by anybody: the bonus stage ends it
};

class Penguin : public WithLife<AI3ServerObject, PenguinLife> {
public:
    Penguin();
    void StopRunning();  ///< for good
};
