#include "player/player_obj.h"
#include "protocol/presence.h"
#include "shell/globals.h"

[[gnu::weak]] void CPlayerObj::OnMessage(HOBJECT, MessageReader message) {
    if (message.ReadBits(16) == MSG_CS_FROGJUMP)
        g_pServer->SendToAllClients(Pack(MSG_SC_FROGJUMP, GAMEPROTO_SC_FROGJUMP{.m_nPlayer = tCharacterIndex}),
                                    Delivery::Guaranteed);
}
[[gnu::weak]] void CPlayerObj::CheckMessageSequence(std::uint8_t) {}
[[gnu::weak]] void CPlayerObj::OnHackDetected(int, int, std::uint16_t) {}
[[gnu::weak]] void CPlayerObj::NotifyHacking(const ICheckHack&, int) {}
[[gnu::weak]] void CPlayerObj::ArmKickTimer(float) { g_pServer->DropClient(m_hClient); }
[[gnu::weak]] void CPlayerObj::SetKickInfo(bool, std::uint16_t, std::uint16_t, std::uint16_t) {}
[[gnu::weak]] bool CPlayerObj::GetKickInfo(KickInfo& out) { return CCharacter::GetKickInfo(out); }
[[gnu::weak]] void WriteDamageValidCheckLog(std::string_view) {}
