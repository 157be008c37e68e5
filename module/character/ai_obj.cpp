#include "character/ai_obj.h"

#include "shell/class_registration.h"

REGISTER_CLASS(CAIObj);

CAIObj::CAIObj() { m_nCharacterKind = kCharacterComputer; }

CAIObj::~CAIObj() = default;
