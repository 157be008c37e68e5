// A person in a Vazu6 match. He begins each round as a soldier; an infection makes a mutant of him, or his level the
// human boss. What both sides can do lies in parts of their own.
#pragma once

#include "player/player_obj.h"

#include <array>
#include <cstdint>
#include <functional>
#include <memory>

struct GAMEPROTO_CS_MOVE_DASH;
struct GAMEPROTO_CS_MOVE_DASH_END;
struct GAMEPROTO_CS_STIFFAREA_ACTIVATE;

namespace Nano {
class DebuffManager;
class NanoCutting;
class NanoRoarActivator;
class PlayerStanceChanger;
class StiffActivator;
}  // namespace Nano

/// What his level and his score hear of.
enum class Vazu6Event { BoxTaken, KindChanged, Cut, kCount };

/// What he can do as what he has become. It ends with each life.
struct Vazu6PlayerLife {
    std::unique_ptr<Nano::PlayerStanceChanger> m_pStance;  ///< of the human boss
    std::unique_ptr<Nano::NanoRoarActivator> m_pRoar;      ///< of the armoured mutant
    std::unique_ptr<Nano::NanoCutting> m_pCutting;         ///< of the human boss
};

class GamePlayer_Vazu6 : public CPlayerObj, private Vazu6PlayerLife {
public:
    // For the rule and his controller.

    GamePlayer_Vazu6();
    ~GamePlayer_Vazu6() override;

    void UpdateComponents(float seconds);  ///< every frame
    void CreateStiffActivator();           ///< at each round start: the old areas close
    /// One for each event; an empty one ends it.
    void SetEventHandler(Vazu6Event event, std::function<void()> handler);
    void FireEvent(Vazu6Event event);
    // For a client who has just come.
    void SendStateTo(HCLIENT client);
    void SendStiffAreasTo(HCLIENT client);

    // The shield against infections.
    bool HasShieldCharge() const { return m_nAntiNanoShield > 0; }
    bool SpendInfectionShield(const CCharacter* infector);  ///< false when it doesn't help
    bool AddShieldCharges(int count);                       ///< false when he has all that he can carry

    // The human boss and his blade.
    bool IsDefending() const;
    bool IsDashing() const;
    bool TryBladeDefence(const LTVector& attackDirection);  ///< true: the attack is turned away
    bool HasCutTarget() const;
    CCharacter* GetCutTarget() const;  ///< null for none
    void ClearCutTarget();
    bool IsCutCoolingDown() const;

    // Magazines that his level adds.
    int GetExtraMagazineCount() const { return m_nExtraMagazines; }
    void GrantExtraMagazines(int count);  ///< in all

    // What becomes of him: a mutant, another kind of mutant, the human boss.

    /// Nothing for another game type. -1: with the health that he had as a mutant.
    void BecomeNano(int health, int nanoId, std::uint8_t infector, bool notify, int gameType) override;
    bool NanoTransform(int nanoId, bool addHealth, int tableMode) override;
    bool SendNanoAbilityAndSkill(int nanoId) override;
    void BecomeHumanBoss(int health) override;
    void SendHumanBossIndex(HCLIENT client) override;

    // Life, damage and weapons. Bodies: player_life.cpp

    void ResetForRound() override;
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    const FightSteps& GetFightSteps() const override;
    bool RefusesHit(HOBJECT, const DamageStruct&) override { return false; }
    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    bool ApplyDamageFromAI(HOBJECT attacker, DamageStruct& hit, StrikeKills* kills) override;
    void TellOfDamage(HOBJECT attacker, const DamageStruct& hit) override;
    void OnScoreInfoOnOff() override;
    void StartTimedModifier(int kind) override;
    int GetWeaponMaxAmmo(const UserInfo* user, const CWeapon* weapon) override;
    void RefillWeaponSlot(int slot) override;
    void TakeSpecialWeapon(HOBJECT lender, const CWeapon& offered) override;

    // Requests of his client. Bodies: player_requests.cpp

    void OnMessage(HOBJECT sender, MessageReader message) override;
    void OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) override;
    bool OnNanoTransformReq(MessageReader message) override;
    void OnNanoReportActiveSkill(const GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL& report) override;
    bool OnNanoSpecialWeaponReq(MessageReader message) override;
    bool OnTouchDistributionBox(MessageReader message) override;
    bool MayCarry(const WeaponBute& weapon, int place) override;
    void OnMsgMoveDash(const GAMEPROTO_CS_MOVE_DASH& request);
    void OnMoveDashEnd(const GAMEPROTO_CS_MOVE_DASH_END& request);
    void OnStanceChange();
    void OnDefenceStart();
    void OnDefenceEnd();
    void OnUseCutting(MessageReader message);
    void OnRoarStart();
    void OnRoarEnd();
    void OnStiffArea(const GAMEPROTO_CS_STIFFAREA_ACTIVATE& request);

private:
    void AnnounceHumanBoss(HCLIENT client);
    bool TakeBox(int boxId);
    bool MayHarden();

    std::array<std::function<void()>, static_cast<int>(Vazu6Event::kCount)> m_Handlers;
    int m_nExtraMagazines = 0;
    TimeController m_HardSkinTimer{.m_bDone = true};  ///< until he can harden again
    std::unique_ptr<Nano::DebuffManager> m_pDebuffs;  ///< never null
    std::unique_ptr<Nano::StiffActivator> m_pStiff;   ///< of the round; null before the first
};
