#pragma once

class HeadlessEngine;
class ILTServer;

/// The interface that the module gets. There is one in a process, until the process ends; behind it stands the engine
/// that was made last, or one without a match.
ILTServer& TheServer();

/// Null: there is no match any more.
void SetEngineBehindServer(HeadlessEngine* engine);
