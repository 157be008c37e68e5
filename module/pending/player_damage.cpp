#include "player/player_obj.h"

[[gnu::weak]] bool CPlayerObj::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    return CCharacter::ApplyDamage(attacker, hit);
}
[[gnu::weak]] bool CPlayerObj::OnMsgDamage(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnDamageAI(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::CheckDamageMessage(const GAMEPROTO_CS_DAMAGE_AI&, DamageStruct&, CCharacter*,
                                                  GAMEPROTO_SC_HPINFO_AI&) {}
[[gnu::weak]] bool CPlayerObj::OnSpecialKick(MessageReader) { return true; }
[[gnu::weak]] void CPlayerObj::OnThrowingDamage(const GAMEPROTO_CS_THROWING_DAMAGE&) {}
[[gnu::weak]] void CPlayerObj::OnDamageCalculationResult(const GAMEPROTO_CS_DAMAGE_CALCULATION_RESULT&) {}
