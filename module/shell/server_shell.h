/*
 * Derives the shell class of this server from the engine's shell interface.
 */
#pragma once

#include "engine/shell.h"

class CLTServerShell : public IServerShell {};
