#include "ai/path_util.h"

AIObjectPathUtil::~AIObjectPathUtil() = default;
