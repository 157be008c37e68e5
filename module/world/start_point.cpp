#include "world/start_point.h"

GameStartPoint::GameStartPoint() { Reset(); }
GameStartPoint::~GameStartPoint() = default;
