#include "engine/object.h"
