#include "player/player_obj.h"

[[gnu::weak]] bool CPlayerObj::OnMsgClientFire(MessageReader) { return true; }
[[gnu::weak]] bool CPlayerObj::OnMsgFire(std::string_view key) { return CCharacter::OnMsgFire(key); }
[[gnu::weak]] bool CPlayerObj::CheckFireItem(const GAMEPROTO_CS_CLIENTFIRE&) { return false; }
[[gnu::weak]] void CPlayerObj::SendAckFireChargeShot(std::uint16_t) {}
[[gnu::weak]] void MarkFirstShot(DamageStruct&, bool&) {}
[[gnu::weak]] bool FireMessageHasAITarget(const GAMEPROTO_CS_CLIENTFIRE&) { return false; }
