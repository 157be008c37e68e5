#pragma once

#include "engine/object.h"

class CRoundMgr : public BaseClass {};
