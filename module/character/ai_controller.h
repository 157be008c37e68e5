#pragma once

/// Chooses the client that drives the bots, and tells everybody. Also at every round start.
void FindAndSetAIControllerIndex();
