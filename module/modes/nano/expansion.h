// The expansion of the nano modes, for everybody outside it.
#pragma once

bool IsZeda4ExpansionActive();  ///< also in a test room
