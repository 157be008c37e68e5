// The server's log. It goes out through the engine.
#pragma once

#include "engine/server.h"

#include <string>

/// Prints a built-in text with its values, at its own level. Numbers are 100 to 191; others print nothing.
void PrintLogMsg(int number, ...);

/// The text of a number, with places for its values; empty for an unknown one.
const char* GetLogMsgFormat(int number);

[[gnu::format(printf, 2, 3)]] void PrintLog(PrintLevel level, const char* format, ...);

/// The log texts of the server application, shared with the other servers of the machine.
bool InitLogger();
void TermLogger();
