// What the module offers to all scripts beside its classes, and what it remembers of them.
#pragma once

/// "log", "RAND", "WRAND" and "VERSION".
void BindScriptFunctions();

/// Those that are still missing are logged again.
void ForgetMissingScriptNames();
