// Ropes on which players slide down.
#pragma once

/// Removes areas and ropes when the last client has left.
void DestroyAllRappelAreas();
