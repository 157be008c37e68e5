#include "engine/common_headers.h"
