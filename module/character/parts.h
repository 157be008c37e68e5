#pragma once

#include "engine/object.h"

class CParts : public BaseClass {};
