// The tech cards of the Wave modes: what all cards share. Each kind of card has a file of its own, and enters itself:
//
//     REGISTER_TECH_CARD(kCardHunter, HunterTech, HunterTech_TM);
//
// IsBaseCardType (tech_card_registry.cpp) names those that a Joker can draw.
#pragma once

#include "engine/message.h"
#include "engine/types.h"
#include "protocol/wave.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <initializer_list>
#include <memory>
#include <string_view>

class CCharacter;
class CPlayerObj;
class CWeapon;
struct DamageStruct;
struct GAMEPROTO_SC_THROWGRENADE;
struct PlayerReplicationInfo;
struct ScriptValue;
struct TechCardRecord;

/// Why a continuous effect ends, for clients.
enum ContinuousEnd : std::uint8_t { kEndStopped, kEndOwnerDied, kEndCardGone, kEndByCard };

/// The gems of a card, and what they add. Script names give each kind's worth.
struct TechCardGems {
    void Load(const TechCardRecord& record);

    float m_fAttackBonus = 0;
    float m_fDefenceBonus = 0;
    float m_fAmmoBonus = 0;
    float m_fMoveSpeedBonus = 0;
};

/// A player's card.
class TechCard {
public:
    TechCard(CPlayerObj& owner, TechCardType type, std::uint16_t weaponId);
    virtual ~TechCard();
    TechCard(const TechCard&) = delete;
    TechCard& operator=(const TechCard&) = delete;

    // Its life.

    virtual void Init();  ///< of a new card, and of one that comes back
    virtual void Update(float seconds);
    virtual void Release() {}  ///< before it is deleted
    virtual void OnGradeChanged() { ReadCardScriptData(); }
    virtual void ReadCardScriptData() {}

    // The active skill. It is there from the owner's fifth level on.

    virtual void SendActiveBegin();
    virtual bool IsActiveUnlocked() const;
    virtual void TryActivate();  ///< the owner wants to use it
    virtual void Activate();     ///< counts the use and starts the cool-down
    virtual void OnActiveAnimationEnd(bool value) {}
    virtual void OnWarheadFired() {}
    virtual void OnActiveStop() {}
    virtual void CancelActive();
    virtual bool IsCoolingDown() const { return m_bCoolingDown; }
    virtual void SetCoolTime(float seconds);         ///< once. A running cool-down doesn't get shorter
    virtual void SetCoolTimeAndBase(float seconds);  ///< for good
    virtual int GetMaxCharges() const { return 0; }

    // An effect that lasts for a while.

    virtual void BeginContinuous(float duration, bool broadcast);
    virtual void EndContinuous(std::uint8_t reason);
    virtual void UpdateContinuous(float seconds);
    virtual void WriteContinuousOn(MessageWriter& message);
    virtual void WriteContinuousOff(MessageWriter& message, std::uint8_t reason);

    // What the owner does and suffers. A card may change the hits.

    virtual void OnOwnerDeath(CCharacter* character);
    virtual void OnOwnerRespawn() {}
    virtual void OnOwnerLogOut(HCLIENT client, CCharacter* character) {}
    virtual void OnWeaponSlotChange(int slot) {}
    virtual void OnWeaponSlotSelect(int slot) {}
    virtual void OnSetCurrentWeapon(std::uint16_t weaponId) {}
    virtual void OnPickUpWeapon(int slot) {}
    virtual void OnPlayerFire(CCharacter* player, DamageStruct& hit) {}
    virtual void OnPlayerShot(CCharacter* attacker, DamageStruct& hit, HOBJECT target, const LTVector& point,
                              const LTRotation& rotation, int entry, int index) {}
    virtual void OnMutatorNotice(CCharacter* player) {}  ///< all hits of a shot are dealt
    virtual void OnDamaged(HOBJECT attacker, DamageStruct& hit) {}
    virtual void OnDamageDealt(DamageStruct& hit, CCharacter* victim) {}
    virtual void OnReloadFinish(CPlayerObj* player, CWeapon* weapon) {}
    virtual void OnAmmoReload(CPlayerObj* player, CWeapon* weapon) {}
    virtual void OnThrowGrenade(CCharacter* player, const GAMEPROTO_SC_THROWGRENADE& grenade) {}
    virtual void OnMountWeapon() {}
    virtual void OnDismount() {}

    // What his client reports and asks for. The message stands behind its number.

    virtual bool OnFireWarhead(MessageReader message);
    virtual void OnAmpuleBroken(CCharacter* player, MessageReader message) {}
    virtual void OnDestinyExplosion(CCharacter* player, MessageReader message) {}  ///< once for each of his deaths
    virtual void OnSecurityCheckValue(float value) {}
    virtual void OnC4FlightReport(const LTVector& reference, MessageReader message) {}
    virtual void OnAdhereRequest(MessageReader message) {}      ///< the Demolition card's charge sticks
    virtual void OnC4Damage(HOBJECT attacker, float amount) {}  ///< somebody hits it; the amount is above 0
    virtual void SetWarheadExtra(float value) {}                ///< how far a Panther's warhead is charged
    virtual bool CreateAttachObject(const LTVector& position, const LTRotation& rotation) { return false; }  ///< Fuzzy
    virtual void Explode(int kind, const LTVector& point) {}                                                 ///< Fuzzy

    // What others ask.

    std::uint16_t GetCardType() const { return static_cast<std::uint16_t>(m_nCardType); }
    virtual float GetAttackRate(const DamageStruct& hit) const { return 0; }
    virtual float GetDefenceRate(const DamageStruct& hit) const { return 0; }
    virtual float GetExpRate() const { return 0; }
    virtual float GetShotDamage() const { return 0; }     ///< the most that a shot of the card does
    virtual bool HasJustFired() const { return false; }   ///< a Panther, and be it his last charge
    virtual float GetMoveSpeedRate() const { return 0; }  ///< a part of the usual speed
    virtual bool IsHiddenFromAI() const { return false; }
    virtual bool AbsorbsBlast(const LTVector& source, CCharacter* character) const { return false; }
    virtual bool IsCardObject(HOBJECT object, int team) const { return false; }  ///< that it has placed, for an enemy
    virtual bool GetCardObjectPos(LTVector& position) const { return false; }
    virtual float GetJokerDuration() const { return 0; }          ///< how long a Joker stops the card of his victim
    virtual int GetFlagFunctionIndex() const { return 0; }        ///< of a Commander's flag
    virtual void SetFlagFunctionIndex(int index) {}               ///< before `Init`, for the card of his next life
    virtual void FillWarheadParams(std::array<float, 4>& out) {}  ///< may leave some as they are
    virtual void AddStacks(int count) {}
    void ApplyLevelHP(CCharacter* player);
    void ApplyLevelHP(CCharacter* player, int healthOfLevel);  ///< for who knows it already
    virtual bool PrepareCardWeapon(std::uint16_t weapon);      ///< its ammunition; false for an unknown handle
    void SendCardChange(HCLIENT client);                       ///< null: to all
    virtual void SendStateToClient(HCLIENT client) { SendCardChange(client); }

    void ResetCoolDown();
    void ResumeCoolDown(float seconds);  ///< of another card of this type

    // What a player can't renew by taking another card.

    virtual bool IsPartlyUsed() const { return false; }     ///< a use goes on, and has cost something
    virtual float GetPassiveCoolDown() const { return 0; }  ///< what is left of it
    virtual void ResumePassiveCoolDown(float seconds) {}
    void UpdateGrade();  ///< the owner's level has changed
    void SetEnchantLevel(int level);
    void SetCharges(int charges);
    void HealOwner(CCharacter* character, int amount, int extra);
    void SendCardMessage(const MessageWriter& message, bool toAll);  ///< else to the owner
    void SendGemBonus();
    bool RequestWarheadFire(std::uint16_t type, HCLIENT client);
    bool SendWarheadAck(HCLIENT client);

    CPlayerObj* GetOwner() const;                   ///< null when he is gone
    PlayerReplicationInfo* GetReplication() const;  ///< null without a record
    const TechCardGems& GetGems() const { return m_Gems; }

    HOBJECT m_hOwner;
    float m_fCoolTime = 10;  ///< seconds, as all times here
    float m_fBaseCoolTime = 10;
    bool m_bCoolTimeDirty = false;  ///< to be made from the base again
    float m_fCoolElapsed = 0;
    std::uint32_t m_nCardType;
    bool m_bActiveBeginSent = false;
    bool m_bCoolingDown = false;
    bool m_bUsesCharges = false;  ///< they stand for the ammunition of its weapon
    int m_nCharges = -1;
    bool m_bInstantRecharge = false;
    int m_nGrade = 1;        ///< of the passive skill, 1 to 5
    int m_nActiveGrade = 0;  ///< 0: none yet
    float m_fEnchantFactor = 0;
    int m_nEnchantLevel = 0;
    std::uint16_t m_wCardWeapon;  ///< id of the weapon that it gives
    std::uint16_t m_wSavedWeapon = kNoWeapon;
    int m_nSavedWeaponSlot = kTargetSlotMelee;
    bool m_bContinuous = false;
    bool m_bContinuousBroadcast = false;
    float m_fContinuousTime = 0;
    float m_fContinuousElapsed = 0;
    bool m_bActivating = false;      ///< a use has begun and is not finished
    bool m_bActiveFinished = false;  ///< a card that was set aside may come back
    bool m_bTemporary = false;       ///< stands in for one that was set aside

protected:
    // "ActiveData_Hunter" and the like fill in script values for the card's grade. They end in "_TM" in
    // kGameTypeSuperSoldierTM.

    /// Nothing before there is an active skill. Its cool time goes into `m_fBaseCoolTime`.
    void ReadActiveData(std::string_view card, std::initializer_list<ScriptValue> values);
    void ReadPassiveData(std::string_view card, std::initializer_list<ScriptValue> values) const;
    void GiveWeapon();      ///< the card's, and notes what was in hand
    void TakeWeaponBack();  ///< and puts into hand again what was there
    void PutAwayThrown();   ///< he takes something else in hand by himself

    /// A team-mate's bullets do no harm, unless the room wants it so.
    bool IsHurtBy(HOBJECT attacker, const DamageStruct& hit) const;

    void WriteOwner(MessageWriter& message) const;  ///< his slot
    MessageWriter MakeCardInfo() const;             ///< what other clients show of it; the card adds its values
    void SendActiveEnd();                           ///< the cool-down begins, for the owner's client
    void RecomputeCoolTime();
    void NoteWarhead() const;  ///< what it hits will be reported

private:
    virtual int GetMaxHealth(int levelHealth) const { return levelHealth; }
    virtual void UpdateCharges(float seconds) {}                   ///< of a card that has some, in place of a cool-down
    virtual void WriteCardChange(MessageWriter& message) const {}  ///< what the card adds

    bool ReadEnchantFactor(int level);
    void UpdateCoolDown(float seconds);

    TechCardGems m_Gems;
};

/// What stops a line between the objects of cards: the level, and whatever is placed or driven.
bool CardIntersectFilter(HOBJECT object);

using TechCardFactory = std::unique_ptr<TechCard> (*)(CPlayerObj& owner);

class TechCardRegistration {
public:
    TechCardRegistration(TechCardType type, TechCardFactory factory, TechCardFactory factoryTM);
};

template <class Card>
std::unique_ptr<TechCard> MakeTechCard(CPlayerObj& owner) {
    return std::make_unique<Card>(owner);
}

/// `CardTM` is its class in kGameTypeSuperSoldierTM, mostly the same one.
#define REGISTER_TECH_CARD(type, Card, CardTM) \
    static const TechCardRegistration s_Registered##Card(type, MakeTechCard<Card>, MakeTechCard<CardTM>)

TechCard* FindTechCard(HOBJECT player);            ///< null without a card, so in every other mode
void RestoreSavedTechCard(CCharacter* character);  ///< the card that was set aside, at each respawn
