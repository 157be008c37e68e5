/*
 * Weakly defines a function that answers zero, yielding at link time to an ordinary definition.
 */
#include "protocol/message_class.h"

[[gnu::weak]] std::uint8_t GetHostKey() { return 0; }
