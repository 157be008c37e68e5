// A player of the spy match: what he is, and what the others may know of it.
#pragma once

#include "player/player_obj.h"
#include "protocol/spy.h"

#include <array>
#include <cstdint>
#include <memory>

namespace Spy {
class SpyDoubtCtrlr;
}

class SpyPlayerCtrlr : public CPlayerObj {
public:
    // --- What he is.

    SpyPlayerCtrlr();
    ~SpyPlayerCtrlr() override;
    void SetCharacterIndex(std::uint8_t slot) override;

    void ChangeSpyState(SpyState state, SpyReason reason);  ///< the rule hears of it, and whoever may know
    void StartActivity();                                   ///< of a hidden spy
    void ResetSpyState() { m_nSpyState = SpyState::Regular; }
    bool IsSpy() const { return m_nSpyState != SpyState::Regular; }
    bool IsHiddenSpy() const { return m_nSpyState == SpyState::Hidden || m_nSpyState == SpyState::Active; }
    void OnDoubtGaugeFull();

    /// The other team's spy, whose looks he wears. Null for none. All clients are told.
    void SetPartner(const SpyPlayerCtrlr* partner);
    std::uint8_t GetPartnerIndex() const;  ///< kNoPlayer for none

    // To a client, null for all of them.
    void SendSpyState(HCLIENT client, SpyReason reason) const;
    void SendCharacterChange(HCLIENT client) const;

    SpyState m_nSpyState = SpyState::Regular;
    bool m_bBombActor = false;                        ///< is busy with the bomb
    std::array<std::uint8_t, 14> m_nSpyStatistics{};  ///< of the match, as they are reported

    // Of the match, counted by the rule. Rounds at whose end he was a living, hidden spy.
    int m_nHiddenRoundsWon = 0;
    int m_nHiddenRounds = 0;

    // --- His life, and what he does. Bodies: player_actions.cpp

    void Update() override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void OnMsgAnim(const GAMEPROTO_CS_ANIM& report) override;
    void OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) override;
    void SendStartSetupC4(std::uint8_t player, float setupTime) override;
    void SendCancelSetupC4(std::uint8_t player) override;

    // --- What his client hears. Bodies: player_notices.cpp

    using CPlayerObj::OnMsgFirstUpdate;
    bool OnMsgFirstUpdate(HOBJECT sender, MessageReader message) override;
    void OnScoreInfoOnOff() override;  ///< the rule sends the score board, to everybody
    void SendBuyTimeEnd() override {}  ///< the rule tells it
    bool IsPlainMatchType() const override { return true; }

    // --- His weapons. Spies have no ammunition but that of supply boxes. Bodies: player_weapons.cpp

    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    void RefillWeaponSlot(int slot) override;  ///< both guns, whatever the slot
    void RegisterWeaponAndSubs(CWeapon& weapon) override;
    void DropPrimaryWeapon() override;
    bool OnTouchDistributionBox(MessageReader message) override;

private:
    const SpyPlayerCtrlr* GetPartner() const;
    void CountStateChange(SpyReason reason);
    void CreditKiller(CCharacter* killer);
    void LeaveToSpies();
    void PickUpDroppedWeapon(MessageReader message);
    bool MakeRoomFor(int slot);

    HOBJECT m_hPartner;
    std::unique_ptr<Spy::SpyDoubtCtrlr> m_pDoubt;  ///< since he became a spy
};
