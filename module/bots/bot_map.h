// What bots know of the map that is played.
#pragma once

void LoadBotMap();     ///< meshes, path points, routes and the squads' points: when the room has been set
void ReleaseBotMap();  ///< at the end of a match
