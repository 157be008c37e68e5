#include "world/jump_stand.h"

JumpStand::JumpStand() = default;
JumpStand::~JumpStand() = default;
AI3JumpStand::AI3JumpStand() = default;
AI3JumpStand::~AI3JumpStand() = default;
