// A player of the BattleShip map. In the bonus round he has a lightning rod that never runs out.
#pragma once

#include "modes/defence/player.h"

class CAI2BattleShip_PlayerController : public CAI2PlayerController {
public:
    CAI2BattleShip_PlayerController() { m_DefenceSystem.m_nMode = kModeBattleShip; }

    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    void OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) override;
    void GiveItemBack() override;
    void OnMsgThrowGrenade(const GAMEPROTO_CS_THROWGRENADE& request) override;
    bool UseDefenceWeapon(int kind, int category, int& result) override;

    // His client says which shields his shots have hit: no more than each shot has pellets.

    void NoteShot(std::uint16_t weaponId);
    bool TakeShieldHit(std::uint16_t weaponId);

    bool m_bAwaitsRod = false;  ///< he had no hand free when the bonus round began

private:
    bool m_bRespawnedInBonusRound = false;  ///< and hasn't chosen a bag since
    std::uint16_t m_nShotWeapon = 0;
    int m_nPelletsLeft = 0;
};
