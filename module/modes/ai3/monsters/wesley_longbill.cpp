/*
 * Registers the boss's class and sets its type name; the three calls about his explosive do
 * nothing, whether the player is null or not.
 */
#include "modes/ai3/monsters/wesley_longbill.h"

#include "shell/class_registration.h"

REGISTER_CLASS(WesleyLongbill);

WesleyLongbill::WesleyLongbill() { m_strTypeName = "WesleyLongbill"; }

void WesleyLongbill::StartBreakupSettingC4(CCharacter*) {}
void WesleyLongbill::StopBreakupSettingC4(CCharacter*) {}
void WesleyLongbill::BreakupSettingC4(CCharacter*) {}
