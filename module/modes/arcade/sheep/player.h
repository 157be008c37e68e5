// Players of the sheep mode. Whoever kills a player takes sheep from him.
#pragma once

#include "modes/arcade/gathering/player.h"

#include <bitset>
#include <optional>

/// Of one life.
struct SheepPlayerLife {
    std::bitset<kMaxPlayers> m_Attackers;  ///< their slots, since he and they came back to life
    bool m_bUncurseAsked = false;
};

/// Of one match.
struct SheepPlayerMatch : SheepPlayerLife {
    int m_nScore = 0;
    int m_nPhaseStartScore = 0;  ///< when the last minigame began
    int m_nPickedUp = 0;
    int m_nStolen = 0;
    int m_nWolves = 0;  ///< how often he was one
    int m_nLost = 0;
    int m_nRank = -1;  ///< from 1, -1 before the first ranking

    bool m_bKilledCarrier = false;  ///< since he last died with sheep
    int m_nDeathCount = 0;          ///< toward his next time as a wolf

    // A curse takes his sheep and his armour. He asks for its end.
    bool m_bCursed = false;
    std::uint32_t m_nCurseStart = 0;  ///< clock
    struct PendingCurse {
        bool m_bWanted = false;
        int m_nHealth = 0;
    };
    std::optional<PendingCurse> m_PendingCurse;  ///< for the dead
    bool m_bWanted = false;                      ///< in the minigame

    // Seconds that were left of the round when they began.
    std::optional<float> m_fWolfStart;
    std::optional<float> m_fHiddenStart;  ///< of his icon on the map
};

class GamePlayer_SheepMode : public GatheringPlayer, public SheepPlayerMatch {
public:
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    bool OnSetArmorReq(MessageReader message) override;
    void OnFollowerAdded(CSheepBase& sheep, bool isFirstTake) override;
    int GetShownScore() const override;

    int CountCarried() const;
    int CountCarried(int kind) const;
    void AddPointsPerSecond();
    void ReleaseAllSheep() { LetGo(GetCarried()); }
    void ReleaseAllOnLeave();
    bool DropOneSheep();  ///< for a better one; false when he has none that he could do without

    void UpdateStates();  ///< in each frame: what he is for a while ends by itself
    void StartWolfMode();
    void EndWolfMode();  ///< tells everybody, whether he was one or not
    void SetHiddenIcon(bool hidden);
    void TellStates(HCLIENT client) const;    ///< to somebody who has come late
    void Curse(bool wanted, int health = 0);  ///< a dead one when he comes back
    void Uncurse();

    // Deaths. Bodies: sheep_theft.cpp

    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;

    // Weapons. Bodies: player_weapons.cpp

    void SetupWeaponSlots(bool refill) override;
    void OnPickUpWeaponReq(const GAMEPROTO_CS_PICKUPWEAPONREQ& request) override;
    bool KeepsSlot(int slot) const override;
    bool MayCarry(const WeaponBute& weapon, int place) override;
    std::uint16_t ChooseBagWeapon(std::uint16_t weaponId) const override;
    bool HasLookCheck() const override;

    void TakeSheepWeapon();
    void PutSheepWeaponAway();
    void RefillAmmo();
    void EquipFinalPhaseWeapons();

private:
    void LetGo(const std::vector<CSheepBase*>& sheep, bool isTold = true);
    std::uint16_t MakeBagMelee();
    void SetArmourEquipped(bool equipped);
    void BeginCurse(bool wanted, int health);
    int CountSheepFor(const GamePlayer_SheepMode& thief, const DeathBlow& blow) const;
    void LoseSheep(GamePlayer_SheepMode* thief, const DeathBlow& blow);
    void TakeMeleeInHand();

    bool m_bHasSheepWeapon = false;
    WeaponPlace m_nOwnMelee;  ///< meanwhile
    int m_nMeleeBag = -1;     ///< of that one
};

GamePlayer_SheepMode* FindSheepPlayer(HOBJECT object);
GamePlayer_SheepMode* GetSheepPlayer(int slot);
