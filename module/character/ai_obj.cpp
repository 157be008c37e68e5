#include "character/ai_obj.h"

CAIObj::CAIObj() { m_nCharacterKind = kCharacterComputer; }

CAIObj::~CAIObj() = default;
