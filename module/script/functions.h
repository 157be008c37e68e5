// What the module offers to all scripts beside its classes, and the functions of scripts that it has found.
#pragma once

/// "log", "RAND", "WRAND" and "VERSION".
void BindScriptFunctions();

/// They are looked for again: scripts are being loaded, or the machine closes.
void ForgetFoundScriptFunctions();
