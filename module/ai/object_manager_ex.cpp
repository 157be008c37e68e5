/*
 * Gives the destructor its one definition, with the default behaviour.
 */
#include "ai/object_manager_ex.h"

AIServerObjectManagerEx::~AIServerObjectManagerEx() = default;
