/*
 * Gives FSM its virtual destructor, so that derived machines can be deleted through a pointer to
 * it.
 */
#include "ai/fsm.h"

FSM::~FSM() = default;
