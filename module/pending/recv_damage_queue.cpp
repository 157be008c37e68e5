/*
 * Ignores reported wave damage; OnOwnerKilled returns false whatever AddDamage was given before.
 */
#include "modes/wave/recv_damage_queue.h"

[[gnu::weak]] void WaveRecvDamageQueue::AddDamage(HOBJECT attacker, int amount) {}
[[gnu::weak]] bool WaveRecvDamageQueue::OnOwnerKilled(CCharacter* killer, CCharacter* victim) { return false; }
