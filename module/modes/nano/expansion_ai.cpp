// A computer player in kGameTypeZeda4Expansion with its expansion.

#include "character/ai_obj.h"
#include "modes/nano/expansion_fighter.h"
#include "shell/class_registration.h"

class GameAIObj_Zeda4ModeExpansion : public ExpansionCharacter<CAIObj> {};
REGISTER_CLASS(GameAIObj_Zeda4ModeExpansion);
