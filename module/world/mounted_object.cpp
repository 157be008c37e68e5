#include "world/mounted_object.h"

CMountedObject::CMountedObject() = default;
CMountedObject::~CMountedObject() = default;
