#include "data/item_converter.h"

CItemConverterCharacter::~CItemConverterCharacter() = default;
