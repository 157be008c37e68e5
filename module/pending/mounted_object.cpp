#include "world/mounted_object.h"

[[gnu::weak]] void CMountedObject::SendInit(HCLIENT) {}
[[gnu::weak]] CMountedObject* CMountedObjectMgr::GetMount(int) { return nullptr; }
