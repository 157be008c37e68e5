#include "world/start_point.h"

#include "shell/class_registration.h"

REGISTER_CLASS(GameStartPoint);

GameStartPoint::GameStartPoint() { Reset(); }
GameStartPoint::~GameStartPoint() = default;
