/*
 * Resolves a slot's stored handle on each call, so no character pointer is kept.
 */
#include "rules/respawn_info.h"

#include "character/character.h"
#include "shell/globals.h"

CCharacter* RespawnInfo::GetCharacter() const { return static_cast<CCharacter*>(g_pServer->ObjectOf(m_hCharacter)); }
