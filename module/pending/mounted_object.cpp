#include "world/mounted_object.h"

[[gnu::weak]] void CMountedObject::SendInit(HCLIENT) {}
