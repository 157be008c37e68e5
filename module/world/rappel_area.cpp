#include "world/rappel_area.h"

CRappelArea::CRappelArea() = default;
CRappelArea::~CRappelArea() = default;
