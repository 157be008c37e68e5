// The state of one fighter, and all that every fighter can do: players, computer players and monsters derive from it.
//
// The operations stand in groups. Each group names the source file of its bodies, in this folder. Operations that are
// empty or answer a constant are for derived classes to replace; their bodies stand here.
#pragma once

#include "character/damage.h"
#include "character/fight_steps.h"
#include "character/inventory.h"
#include "character/kill_record.h"
#include "character/life.h"
#include "character/mission_progress.h"
#include "character/score.h"
#include "engine/object.h"
#include "equipment/weapon_place.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/timers.h"

#include <array>
#include <cstdint>
#include <list>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

class CBuffBase;
class CCharAchieve;
class Damage_CampingRecord;
class WaveRecvDamageQueue;
struct AppliedHit;
struct GAMEPROTO_SC_ANIM;
struct GAMEPROTO_SC_PLAYERDIE;
struct ItemBute;
struct KickInfo;
struct SubZoneProps;

/// Whose actions a character carries out (`CCharacter::m_nCharacterKind`).
enum CharacterKind : int {
    kCharacterHuman = 0,
    kCharacterComputer = 1,  ///< a computer player
    kCharacterObserver = 2,  ///< a user who doesn't take part
};

/// Far above what models have. Handlers ignore what clients ask beyond it.
inline constexpr float kMaxAnimationRate = 100;

inline constexpr int kWeaponSlots = 8;  ///< one for each TargetSlot

/// How a weapon comes into the hand.
struct WeaponSwitch {
    bool m_bHideOld = false;       ///< the old weapon's model disappears
    bool m_bResetModes = false;    ///< special bullets and dual magazine start anew
    bool m_bAtSpawnPoint = false;  ///< the sound is heard there, the character isn't placed yet
    bool m_bSilent = false;        ///< neither message nor sound
    bool m_bNoSound = false;
};

/// What a character did in a Wave match: to and from monsters (NPC) and structures (BD, DB).
struct WaveStats {
    std::uint32_t m_nDmgToPlayer = 0;
    std::uint32_t m_nDmgToNPC = 0;
    std::uint32_t m_nDmgToBD = 0;
    std::uint32_t m_nDmgFromPlayer = 0;
    std::uint32_t m_nDmgFromNPC = 0;
    std::uint16_t m_nMortarKill = 0;
    std::uint16_t m_nAirStrikeKill = 0;
    std::uint8_t m_nMortarDeath = 0;
    std::uint8_t m_nAirStrikeDeath = 0;
    std::uint8_t m_nMortarUse = 0;
    std::uint8_t m_nMortarBrekDB = 0;
    std::uint32_t m_nFirstDeathMs = 0;  ///< clock of the match
};

/// An item that a killed monster may drop for the character.
struct DropCandidate {
    std::int32_t m_nKey = 0;  ///< of the shell's probability tables
    std::int32_t m_nItemId = 0;
    std::int32_t m_nTries = 0;
    std::int32_t m_nChance = 0;  ///< of 10000
};

/// A buff that a commander's flag gives; it lives in the buff manager of the Wave modes.
struct FlagBuff {
    std::uint32_t m_nFlag = 0;
    std::uint32_t m_nBuff = 0;
};

/// While it runs, a mutant's health comes back step by step.
struct NanoTimer {
    bool m_bRunning = false;
    std::uint32_t m_nStart = 0;  ///< clock at the last update, ms
    std::uint32_t m_nCount = 0;  ///< ms since the last step
    LTVector m_vStart;           ///< where it has begun
};

/// Less damage for a while.
struct TimedModifier {
    bool m_bActive = false;
    float m_fFactor = 1;
    TimeController m_Timer;
};

class CCharacter : public BaseClass, public CharacterLifeRecord, public CharacterLifeStates {
public:
    CCharacter();
    ~CCharacter() override;

    // ---- Life of the object: engine_messages.cpp ----

    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    virtual void OnPreCreate(ObjectCreateInfo& info, float creationKind);
    /// Trackers and start values. Monsters pass true for the last one.
    virtual void InitialUpdate(void* data, float value, bool aiObject);
    /// False when the model has no such animation. -1 plays nothing, a rate of 0 keeps the tracker's own.
    virtual bool PlayAnimation(int animation, std::uint8_t tracker, bool looping, float rate);
    virtual void OnAnimRate(std::uint8_t tracker, float rate);  ///< told to all clients, like the next one
    virtual void OnSniperZoomIn(std::uint16_t zoom);
    /// Answers the start point, null when it is no object. Where none is found, the outputs stay as they are.
    virtual HOBJECT SelectRespawnPoint(LTVector& position, LTRotation& rotation, bool nano, std::uint32_t option);
    int GetActiveRespawnZone();  ///< -1 for none
    bool GetMapHostFlag1028();   ///< the map forgives hard landings

    // ---- Round, place and name: character.cpp ----

    virtual void ResetForRound();
    virtual LTVector GetPosition();  ///< of the object in the engine
    virtual void SetCharacterIndex(std::uint8_t slot) { tCharacterIndex = slot; }
    virtual void Set3rdPlayerIndex(std::uint8_t slot) { m_n3rdPlayerIndex = slot; }
    void SetName(std::string_view name);  ///< keeps 13 characters
    const std::string& GetName() const { return m_szName; }
    const LTVector& GetReportedPos() const { return m_vReportedPos; }
    bool HasSpecialDress() const;
    bool IsComputerPlayer() const;                                                ///< has no client of his own
    virtual bool IsInSubZone() const { return false; }                            ///< and his client has said so
    bool IsPlayingPerson() const { return m_nCharacterKind == kCharacterHuman; }  ///< and no observer
    bool IsAlive() const { return m_bAlive; }

    // Two stop watches.
    void StartAction();
    void TouchActionTime();
    void StartAction2();
    void TouchAction2Time();

    // ---- What the user brings along: belongings.cpp ----

    /// 0 for characters other than players. Class 13 stands for any.
    virtual int GetItemEffectValue(int /*effect*/, int /*weaponClass*/) { return 0; }
    virtual bool HasItemFlag(int /*ability*/, std::uint16_t /*itemId*/) { return false; }
    virtual bool OwnsWeaponItem(const CWeapon& /*weapon*/) { return false; }
    virtual void ClearItemEffectList() {}
    virtual void BuildItemEffectList() {}
    virtual int GetAIBonusPercent() { return m_nAIBonusPercent; }
    virtual void SetItemBonus(int percent) { m_nAIBonusPercent = percent; }
    virtual int GetVVIPRateWord2() { return 0; }

    OwnedItem* FindInventoryEntry(std::uint16_t key);  ///< by use kind; null for none, like the others
    OwnedItem* FindInventoryEntryById(std::int32_t itemId);
    const ItemBute* GetInventoryItemBute(std::uint16_t key);
    int GetInventoryCount() const { return m_nInventoryCount; }
    void LoadVVIPBuffValue();
    void LoadVVIPBuffWeapon();
    void LoadVVIPBuffRate();

    // ---- Health, armour, protection: health.cpp ----

    virtual void SetHealth(int health) { m_nHealth = health; }
    virtual void StartSuperMode(std::uint8_t slot);  ///< spawn protection of 3 s, or 2 s in a death match
    virtual void StartSuperModeFor(float seconds);
    virtual int GetArmorValue() { return 0; }
    void AddHealth(int health);                            ///< up to m_nMaxHealth
    void SetStateByte(int part, std::uint8_t armorIndex);  ///< part 0 to 2; 2 is the extra armour
    void TakeArmorOff();                                   ///< somebody else may have it then
    void ActivateExtraArmor();                             ///< the shield against mutants
    void FillExtraArmor();
    void EndExtraArmor();

    // ---- Damage: damage_intake.cpp (messages), damage_application.cpp (the rest) ----

    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    /// False for a hit that was refused; a processed one may still have taken nothing. The hit may be changed on the
    /// way: by the rule, or for the notice that follows.
    virtual bool ApplyDamage(HOBJECT attacker, DamageStruct& hit);
    /// Strikes, and what monsters do. Monsters add what their death earns to `kills`, which may be null.
    virtual bool ApplyDamageFromAI(HOBJECT attacker, DamageStruct& hit, StrikeKills* kills);
    virtual void AbsorbByShield(int /*damageType*/, int& /*damage*/) {}
    /// Whom a monster blames for this character's hit.
    virtual HOBJECT GetRetaliationObject(HOBJECT attacker, const DamageStruct& /*hit*/) { return attacker; }
    virtual bool CanBeTargeted() { return true; }
    /// Sound of a blow with the weapon, or the default.
    std::string GetItemSoundName(std::string_view defaultName, std::uint16_t weaponId);

    // Steps of a hit and of a death that a mode may replace, in their order. `AppliedHit`: applied_hit.h
    // Bodies: damage_application.cpp, damage_reduction.cpp, death.cpp

    virtual const FightSteps& GetFightSteps() const;                       ///< the small ones
    virtual bool RefusesHit(HOBJECT attacker, const DamageStruct& hit);    ///< of the living that nothing protects
    virtual CCharacter* FindAttacker(HOBJECT attacker);                    ///< who earns the hit; null for nobody
    virtual bool IsOnSideOf(const CCharacter& attacker) const;             ///< also where their teams differ
    virtual bool DivertHit(AppliedHit& /*applied*/) { return false; }      ///< true: something else takes it, not he
    virtual void TakeNanoAttack(AppliedHit& applied, CCharacter& mutant);  ///< what a mutant's hit does to a soldier
    virtual void DescribeDeath(const CCharacter* /*killer*/, GAMEPROTO_SC_PLAYERDIE& /*notice*/) {}
    virtual void CheckRoundEnd();  ///< once his death is booked and announced

    // ---- Death: death.cpp ----

    virtual void OnDeath(CCharacter* killer, const DeathBlow& blow);  ///< the killer may be null
    virtual bool RestoreSlotWeapon() { return true; }                 ///< first step of a death
    virtual void OnKilledBy(CCharacter* /*killer*/, std::uint8_t /*ownSlot*/, std::uint16_t /*weaponId*/) {}
    void SendDeathReport(CCharacter* killer, const DeathBlow& blow);  ///< to the round manager
    void SetKillAnimation(const DamageStruct& hit);                   ///< death_notice.cpp
    bool TakeReportOnDeathFlag() { return std::exchange(m_bReportOnDeathFlag, false); }

    // ---- Respawn: respawn.cpp, respawn_weapons.cpp, resumed_respawn.cpp ----

    /// `option` is for the choice of the start point; the code, a slot or -1, goes into the message.
    virtual void Respawn(bool nano, std::uint32_t option, int respawnCode);
    virtual bool ResumedRespawn(bool nano);  ///< in a resumed match; false when nothing is known of the user
    virtual void AdjustRespawnTime(float& /*seconds*/) {}
    virtual void SendReviveCountdown(int /*seconds*/, HCLIENT /*client*/) {}
    void GiveLoadoutWeapons();
    float GetLifeTime() const;  ///< seconds since the respawn; computer players' aren't counted

    // ---- Each frame, movement, falls: update.cpp ----

    virtual void Update();
    virtual void SendVelocity(const LTVector& position, const LTVector& velocity, bool flagA, bool flagB,
                              bool hasVelocity);
    /// Asks the rule, plays, tells all clients. False when refused, or when the model has no such animation.
    virtual bool StartAnimation(std::uint16_t animation, std::uint8_t tracker, bool looping, bool inZone,
                                std::uint8_t action, std::uint8_t clientValue, float rate);
    virtual void SetGunDirection(const EulerAngles& direction);
    virtual bool OnLandingDamage(float amount, bool intoWater);
    virtual void OnFallDamage(float amount);
    void UpdateCurrentZone();
    int FindDodgeZone();  ///< 0 to 18, -1 for none

    // ---- Observers and the spectating server: spectators.cpp ----

    virtual void SendPlayerInfoToObservers();  ///< health, kills and deaths of all sixteen
    void SendSpectatorBasicInfo();
    void SendSpectatorAmmoInfo();
    void SendSpectatorSlotInfo();
    void SendSpectatorShotInfo();
    void SendSpectatorPosRot();
    void SendAnimsToSpectator();
    void SendTotalDamageToSpectator();
    void SendSpectatorSnapshot();            ///< all of it, for a spectating server that has just come
    void Send3rdPlayerHpTo(HCLIENT client);  ///< health of the one whom this character watches
    void SendThirdPlayerHpToAll();           ///< own health, to the dead who watch this character

    // ---- Notices: notices.cpp ----

    virtual void OnMessage(HOBJECT /*player*/, MessageReader /*message*/) {}  ///< everything that a client sends
    virtual bool GetKickInfo(KickInfo& /*out*/) { return false; }
    virtual void SendAIScore() {}       ///< health and score, to the own client
    virtual void OnScoreInfoOnOff() {}  ///< the score board, when m_bScoreBoard asks for it
    void SendScoreBoardOnce();          ///< whether the client has it open or not
    virtual void SendMissionState() {}
    virtual void SendPlayerLevelUp() {}
    virtual void SendAIShotInfo() {}  ///< clip and reserve, to the own client
    virtual void SendWeaponSlotInfoToClient(int /*option*/) {}
    virtual void SendAckSwapSubWeapon() {}
    virtual void OnEnterAIMode() {}
    virtual void OnHealGiven(int /*health*/) {}
    void SendCurrentWeaponTo(HCLIENT client);
    void SendAchieveInfo();
    void SendChangeVScope(const CWeapon& weapon);  ///< its scope magnifies more or less now
    void SendTeamMatchAssistNotify();

    // ---- Joining: join.cpp ----

    virtual void OnMsgFirstUpdate();  ///< announces the character, and who is alive

    // ---- Who helped to kill it: assists.cpp ----

    void AddDamager(HOBJECT attacker);
    void CreditAssists(const WeaponBute* weapon, CCharacter* killer);  ///< both may be null
    void ForgetAsDamager();

    // ---- Weapon in hand, fire key: weapon_in_hand.cpp ----

    /// True when the change was announced. The two do the same; derived classes tell them apart.
    virtual bool SetCurrentWeapon(int slot, const WeaponSwitch& how);
    virtual bool SwitchWeaponSlot(int slot, const WeaponSwitch& how);
    virtual bool OnMsgFire(std::string_view key);  ///< "Shoot" or "Plant": throws or plants; guns answer true
    virtual int GetWeaponMaxAmmo(const UserInfo* user, const CWeapon* weapon);  ///< 0 when either is null
    virtual bool IsCurrentWeaponSpecial() { return false; }
    virtual bool IsAltWeaponInHand() { return m_bAltWeapon; }
    virtual void SetMarkByte(std::uint8_t mode) { m_nMarkByte = mode; }
    virtual std::uint8_t GetMarkByte() { return m_nMarkByte; }
    /// Does the item effect of a kind apply to this shot? Fills the target's m_fVVIPCriticalRate and m_nVVIPHeal.
    bool RollItemEffect(CCharacter& target, int kind, bool enabled);

    // ---- Weapon slots and how a player changes between them: weapon_slots.cpp ----

    virtual bool ChangeWeapon(int slot);          ///< false when the rule refuses it, or while immortal
    virtual bool ChangeWeaponBySwitch(int slot);  ///< also while immortal

    // A slot holds the handle of a weapon, kNoWeapon when it is empty.
    std::uint16_t GetWeaponSlotItem(int slot) const;         ///< of the set in use
    bool SetWeaponSlotItem(int slot, std::uint16_t handle);  ///< false for a slot above 7
    void RemoveWeaponFromSlots(std::uint16_t handle);
    void SwapSpareWithSlot6();
    int GetCurrentWeaponSlot() const { return m_nCurrentWeaponSlot; }
    CWeapon* GetActiveWeapon() const { return m_bAltWeapon ? m_pAltWeapon : m_pWeapon; }
    std::uint16_t GetStowedWeaponIfLent() const { return m_bLentWeapon ? m_nStowedWeapon : kNoWeapon; }

    // ---- Weapon grants and ammunition: ammunition.cpp ----

    virtual bool GiveWeapon(std::uint16_t weaponId);  ///< into its own slot; also true for an unknown id
    virtual void RefillWeaponSlot(int slot);
    virtual void GiveFifthWeapon();  ///< the user's bomb
    virtual void ArmMeleeOnly(std::uint16_t weaponId);
    virtual bool ApplyAmmoItemBonus(std::uint16_t /*weaponId*/) { return false; }  ///< for a head kill
    void GivePrimaryWeapon(std::uint16_t weaponId);
    int GetItemAmmoBonus(const UserInfo* user, const CWeapon& weapon, bool scaled);  ///< rounds
    /// What every new or refilled weapon may hold. The user may be null.
    int GetWeaponAmmoCapacity(const UserInfo* user, const CWeapon& weapon);
    void LoadItemAmmo(CWeapon& weapon, int kind);  ///< one of kItemWeapons
    void RefillAmmoAndNotify();
    bool IsWeaponUsableHere(const CWeapon& weapon);
    bool IsWeaponUsableHere2(const CWeapon& weapon);

    // ---- Drops, reloads, weapon modes: weapon_drops.cpp ----

    virtual bool OnReload();            ///< false when refused
    virtual bool DropWeapon(int slot);  ///< a gun or the bomb; false when refused
    virtual void DropPrimaryWeapon();   ///< at death, then the next one
    virtual void ReleaseSecondaryAtDeath();
    void VVIPReplaceDropWeapon(CWeapon& dropped);
    void ChangeSpecialBullet(std::uint8_t request);
    void ChangeDualMag(std::uint8_t request);
    /// Whether the weapon has a buff that counts for this character in the room's game type.
    bool HasVVIPBuff(const WeaponBute* weapon);

    // ---- Lent weapons and ropes: lent_weapons.cpp ----

    virtual void TakeSpecialWeapon(HOBJECT lender, const CWeapon& offered);
    virtual void OnRappelInteractiveReq(int rappelId, float value, bool statusOnly);
    virtual void EndRappel(int rappelId);
    void TakeMountedWeapon(HOBJECT lender, const CWeapon& offered, std::uint16_t ammo);
    void ReturnSpecialWeapon();  ///< nothing while no weapon is lent

    // ---- Planting and defusing: bomb.cpp ----

    virtual bool OnReqCanDefuseC4();  ///< true: he defuses now
    virtual void OnCancelDefuseC4();
    virtual bool OnDefuseC4Success();
    void StopDefusing();  ///< he dies or leaves; nothing unless it is he who defuses
    bool HasPlantedThisLife() const { return m_bPlantedThisLife; }
    bool HasDefusedThisLife() const { return m_bDefusedThisLife; }

    // ---- Money and purchases: purchase.cpp ----

    void AddGameMoney(std::uint16_t amount);  ///< in the money match
    /// False for the dead, too little money, and what isn't for sale. `option`: with the weapon's item option.
    bool BuyWeapon(std::uint16_t weaponId, std::uint8_t option);
    /// Slot 0 or 1. Answers a `PurchaseResult`.
    int BuyAmmo(int slot, bool full);

    // ---- Kills: kill_statistics.cpp ----

    virtual void CountKill(const KillRecord& kill);
    void UpdateKillStreak(std::uint32_t window);                            ///< ms
    void CountWeaponHit(CCharacter* attacker);                              ///< on the one who was hit; null is nobody
    void CountWeaponDamageToAI(HOBJECT attacker, const DamageStruct& hit);  ///< on the monster that was hit
    void ResetMatchRecord();
    void ResetMatchRecordForLife();  ///< keeps what counts for the whole round

    // ---- General kill booking, knock-down, drops of monsters: kill_booking.cpp ----

    virtual void OnKillCredit(const KillRecord& kill);
    virtual void OnPlayerNoDie(CCharacter* killer, const DeathBlow& blow);  ///< in the no-death time: nobody dies
    void AddDropCandidate(std::int32_t key, std::int32_t itemId, std::int32_t tries, float chance);  ///< percent
    bool RollKillDrops();  ///< on the killer; true when something was won
    void ConsumeDropCandidate(std::int32_t key, std::int32_t itemId, std::int32_t count);

    // ---- Score: score.cpp ----

    /// Damage that this character has done. To a monster it may earn points.
    virtual void AddTotalKillScoreFromGivenDamage(int damage, bool toMonster, bool earnsPoints);
    virtual void AddNanoModeScore(int event, int userNumber);  ///< for a NanoScoreEvent
    virtual bool ShareSpecialItemScore(std::uint16_t /*weaponId*/, int /*damage*/, bool /*score*/) { return false; }
    virtual bool TryItemEffect15() { return false; }  ///< at the end of the last round
    void ADDAIKillScorePoint(int points);
    void ADDAIStrikeBombScorePoint(int points);
    void AddAIRoundEndPoint(int points);
    void ClampAIScore();
    void AddAIStageDamage(int damage);
    void CountAIStageEvent(int flag);

    // Of m_tScore. The weapons are the guns and the knife of bags 0 and 1.
    WeaponUse GetWeaponUse(int bag, int targetSlot) const;
    void SetWeaponUse(int bag, int targetSlot, const WeaponUse& use);
    void CountBombExplosion() { ++m_tScore[kScoreBombsExploded], m_bPlantedThisLife = true; }
    void AddAIKillCount(int points) {  ///< restored for a user who has come back
        if (points > 0) m_tScore[kScoreAIKillScore] = m_tScore[kScoreAIKills] += points;
    }

    // Of m_tMatchRecord.
    int GetScoreUserNumber() const { return m_tMatchRecord.m_nUserNumber; }
    int GetMatchCounterA() const { return m_tMatchRecord.m_nPoints; }
    int GetMatchCounterB() const { return m_tMatchRecord.m_nObjectives; }
    int GetMatchCounterC() const { return m_tMatchRecord.m_nAssists; }
    int GetMatchCounterD() const { return m_tMatchRecord.m_nDamageDealt; }
    int GetMatchCounterE() const { return m_tMatchRecord.m_nHeadshots; }
    int GetMatchCounterF() const { return m_tMatchRecord.m_nMultiKills; }
    int GetMatchCounterG() const { return m_tMatchRecord.m_nAceKills; }
    int GetMatchCounterH() const { return m_tMatchRecord.m_nMovedDistance; }
    int GetShotsFired() const { return m_tMatchRecord.m_nShotsFired; }
    int GetShotsHit() const { return m_tMatchRecord.m_nShotsHit; }
    void AddMatchEntry4(int damage) { m_tMatchRecord.m_nDamageDealt += damage; }
    void AddMatchEntry19(float distance) { m_tMatchRecord.m_nMovedDistance += TruncateToInt32(distance); }
    void AddShotsFired(int count) { m_tMatchRecord.m_nShotsFired += count; }
    void AddFireCount(int count) { m_tMatchRecord.m_nFireCount += count; }
    void AddShotsHit(int count) { m_tMatchRecord.m_nShotsHit += count; }
    void SetPlantedBomb(bool planted) { m_tMatchRecord.m_bPlantedBomb = planted; }

    // ---- Becoming a mutant, a hero or the human boss, and growing: nano_growth.cpp ----

    /// `infector` is a slot or 255. The game type, or 0, only travels in the notice.
    virtual void BecomeNano(int health, int nanoId, std::uint8_t infector, bool notify, int gameType);
    virtual void OnAbsorbDeadNano(bool absorbed, bool byDamage);
    virtual void DrainNanoHealth(int skill);
    virtual void BecomeHumanBoss(int health);  ///< a table has the health; derived classes take it from here
    virtual void SendNano3NanoStep() {}
    void BecomeHero(int health, std::uint8_t hero, std::uint16_t weaponId);
    void UpdateNanoRegain();
    void AddDamageToNano(int damage);  ///< on the human who did it: a kill for each 1000

    // ---- State and notices of mutants: nano_state.cpp ----

    virtual bool NanoTransform(int nanoId, bool addHealth, int tableMode);  ///< false when refused
    virtual float GetNanoAttackDamage(const DamageStruct& hit, CCharacter* attacker);
    /// True for the hit of a human boss on a mutant; its damage then comes from a table.
    virtual bool GetHumanBossHitDamage(int& damage, const DamageStruct& hit, CCharacter* attacker);
    virtual void SendNanoGhostIndex(HCLIENT client, int gameType);  ///< null client: to all, like the next two
    virtual void SendHeroIndex(HCLIENT client);
    virtual void SendHumanBossIndex(HCLIENT client);
    virtual bool SendNanoAbilityAndSkill(int nanoId);  ///< true when sent
    virtual void SendAntiNanoShieldCount() {}
    virtual void SendNanoMaxHp() {}
    void SendNanoSpecialWeapon(HCLIENT client);
    void SendNanoGhostEveOfDeath();
    void SendNanoGhostEndEveOfDeath();
    void Send1000DamageToNanoGhost();
    void SendDefenseNanoAttack(std::uint8_t infector);
    void SendNanoPoint();
    void SendFuryGhostIndex(bool furyGhost, bool respawned);
    void GiveAntiNanoShield();
    void NanoRegainHp();
    void EndNanoRegainHp();
    void SetHealthClamped(int health);  ///< of a mutant: up to m_nHealthCeiling

    // ---- Growth of mutants in numbers: nano_params.cpp ----

    void AddNanoDamage(const DamageStruct& hit);  ///< on the mutant who took it: it grows
    void AdvanceNanoStage();                      ///< its next form; growth ends when there is none after that
    virtual void SetNanoKind(int nanoId);         ///< start values of growth
    void SetHumanBossNanoParams();
    void ClearNanoParams();
    void SaveNanoParamA() { m_nSavedNanoParamA = m_nNanoParamA; }
    void SaveHealthCeiling() { m_nSavedHealthCeiling = m_nHealthCeiling; }
    std::uint32_t StartLifeTimer();  ///< health comes back from now on; answers the clock
    bool HasSpecialWeaponLevel() const { return m_nSpecialWeaponLevel != 0; }
    bool IsSpecialBodyType() const;  ///< a boss among the mutants

    // ---- Timed items, effects, immortality: timed_effects.cpp; match items: match_items.cpp ----

    virtual void StartTimedModifier(int kind);
    void UseMatchItem(int item);  ///< 0 to 9
    void EndMatchItems();         ///< with the life, or the round
    void SendTimeItemsTo(HCLIENT client);
    void SendAddTimeItem(int item, float value, std::uint8_t slot);  ///< the value 0 ends it
    bool UpdateTimedModifier();                                      ///< whether it is active
    /// A weapon's own item effect, drawn for the animation that plays. Fills the same members as RollItemEffect.
    bool RollWeaponAnimBuff(CCharacter& target, const WeaponBute& weapon);
    void StartImmortal(float seconds);
    void UpdateImmortal();
    void EndImmortal();
    void StartCommanderBuff(std::uint32_t duration);  ///< ms
    void UpdateCommanderBuff();
    void AddHealthAndNotify(int health);  ///< 0 to 200; tells all clients
    OwnedItem* FindInventoryEntryByIds(int effectCode, int effectValue);
    OwnedItem* FindInventoryEntryByIds2(int code3, int code4);

    // ---- Rage in the room of the throwing axes: throwing_axe.cpp ----

    void InitRageState();
    void UpdateThrowAxeRage();  ///< whether the own deaths bring it
    void CountThrowAxeRage();   ///< a kill uses it up
    void ApplyRageDamageRate(std::uint16_t weaponId, int& damage);

    // ---- Extras of some modes: mode_extras.cpp ----

    void DropSoccerBall(bool lost, HCLIENT client);
    void AddBuffId(std::uint16_t weaponId) { m_lstBuffIds.push_back(weaponId); }
    void RemoveBuffById(std::uint16_t weaponId);  ///< one of them
    bool HasBuffId(std::uint16_t weaponId) const;
    void ClearBuffIds() { m_lstBuffIds.clear(); }
    void PushFrontFlagBuff(std::uint32_t flag, std::uint32_t buff) { m_lstFlagBuffs.push_front({flag, buff}); }
    void PushBackFlagBuff(std::uint32_t flag, std::uint32_t buff) { m_lstFlagBuffs.push_back({flag, buff}); }
    CBuffBase* FindFlagBuff(int kind);  ///< the first one that is alive, or null
    CBuffBase* TakeFlagBuff(std::uint32_t flag, int kind);

    // ======== Members ========

    // What each life begins anew stands in character/life.h.

    // Who it is. They last for the match.
    std::string m_szName;                      ///< at most 13 characters
    std::uint8_t tCharacterIndex = kNoPlayer;  ///< slot in the manager and among the room's users
    int m_nCharacterKind = kCharacterHuman;    ///< monsters have numbers of their own
    bool m_bAIObject = false;                  ///< a monster
    std::int32_t m_nUsn = -1;                  ///< user number
    std::uint32_t m_nJoinTime = 0;             ///< clock, ms
    bool m_bFirstUpdateRequested = false;
    bool m_bFirstUpdateDone = false;    ///< announced: in the world
    std::uint32_t m_nPing = 0;          ///< ms
    int m_n3rdPlayerIndex = kNoPlayer;  ///< whom it watches while it is dead
    bool m_bScoreBoard = false;         ///< the own client has its score board open
    std::uint8_t m_nScoreBoardWait = 0;

    // Model and animation.
    std::uint8_t m_nUpperTracker = 1;
    std::uint8_t m_nLowerTracker = 2;
    std::unique_ptr<GAMEPROTO_SC_ANIM> m_msgUpperAnim;  ///< last ones told to the clients; never null
    std::unique_ptr<GAMEPROTO_SC_ANIM> m_msgLowerAnim;
    bool m_bTallBody = false;  ///< 28 cm higher than the animation says

    // Place and movement.
    LTVector m_vReportedPos;                ///< as the client reported it
    LTVector m_vRespawnPos;                 ///< where the last respawn put the character
    bool m_bKeepPositionOnRespawn = false;  ///< the next respawn prefers the reported position
    std::int8_t m_nStartSlot = -1;          ///< of the start points
    LTRotation m_rRotation;
    EulerAngles m_GunDirection;  ///< as last reported
    LTVector m_vFacing;
    float m_fMoveSpeed = 0;
    bool m_bJustSpawned = false;                     ///< until the next movement message, which tells it
    HOBJECT m_hCurrentRegion;                        ///< the sub zone it stands in
    std::unique_ptr<SubZoneProps> m_tCurrentRegion;  ///< its properties; never null
    bool m_bInSmoke = false;
    std::string m_strMidAttackVolume;  ///< name of the monsters' attack volume it stands in
    int m_nRappelId = -1;

    // Life. A respawn sets them, each in its own way.
    bool m_bAlive = false;
    int m_nHealth = 0;
    int m_nMaxHealth = 100;
    std::uint32_t m_nRespawnCount = 0;  ///< lives begun in the match
    bool m_bSuperMode = false;          ///< nothing hurts
    float m_fSuperModeTime = 0;         ///< seconds that are left
    bool m_bReportOnDeathFlag = false;  ///< of the hit that killed it; the death message reports it once
    std::uint8_t m_nKillAnimIndex = 0;  ///< the same

    // Lives of the AI modes.
    int m_nBaseLife = 0;
    int m_nMaxBaseLife = 0;
    int m_nSecondLife = 0;
    int m_nExtraLife = 0;
    int m_nBaseLivesUsed = 0;
    int m_nShield = 0;
    int m_nAIArmorBonus = 0;
    int m_nFuncItemUses = 0;  ///< revives used
    int m_nHealUses = 0;

    // Armour: places in the armour pool, 255 for none.
    std::array<std::uint8_t, 2> m_anArmorIndex{255, 255};
    std::uint8_t m_nExtraArmorIndex = 255;  ///< carries the shield against mutants

    // Weapons: equipment/weapon_place.h
    WeaponInHand m_pWeapon;
    WeaponInHand m_pAltWeapon;       ///< the second part of one
    bool m_bAltWeapon = false;       ///< that one is in use
    std::uint8_t m_nMarkByte = 255;  ///< its mode
    HOBJECT m_hWeaponModel;          ///< attachment that holds the weapon's model in the hand
    int m_nCurrentWeaponSlot = 0;
    int m_nPrevWeaponSlot = 0;   ///< before the last change
    int m_nPrevWeaponSlot2 = 0;  ///< before that
    bool m_bFirstSlotHeld = false;
    std::array<std::array<WeaponPlace, kWeaponSlots>, kBagCount> m_anWeaponSlot;
    std::int8_t m_nWeaponSlotSet = 0;            ///< row in use
    std::array<WeaponPlace, 3> m_anSpareWeapon;  ///< the first belongs to kTargetSlotBomb
    std::uint16_t m_nLastPrimaryId = kNoWeapon;  ///< last given into kTargetSlotPrimary
    std::uint16_t m_nLastSecondaryId = kNoWeapon;
    int m_nItemAmmo20 = -1;  ///< rounds left of the two item weapons; -1: not read yet
    int m_nItemAmmo60 = -1;
    int m_nItemAmmoKind = -1;        ///< which of them is in its slot: one of kItemWeapons
    WeaponPlace m_nBossSkillWeapon;  ///< that a boss skill gives (AI modes)
    std::uint16_t m_nGameMoney = 0;

    // A lent weapon in kTargetSlotPrimary: special, mounted or on a rope.
    bool m_bLentWeapon = false;
    WeaponPlace m_nStowedWeapon;  ///< what was there before
    HOBJECT m_hLendingObject;
    StockTable m_aStock;
    StockEntry m_tMountedStock;

    // Belongings.
    std::array<OwnedItem, kOwnedItemCount> m_aInventory;
    int m_nInventoryCount = 0;
    std::vector<TimeItemEntry> m_vecTimeItems;  ///< until death or the end of the round
    int m_nAIBonusPercent = 0;                  ///< on points for monsters
    float m_fVVIPCriticalRate = 1;              ///< set by RollItemEffect, like the next one
    int m_nVVIPHeal = 0;
    std::uint16_t m_nVVIPBuffValue = 65535;  ///< 65535: no special kick
    std::uint16_t m_nVVIPWeaponValue = 65535;
    WeaponPlace m_nVVIPWeapon;                 ///< the character type's own
    float m_fVVIPBuffRate = 0;                 ///< seconds between two transformations by skill
    std::unique_ptr<CCharAchieve> m_pAchieve;  ///< never null

    // Damage.
    int m_nLastDamageTaken = 0;
    bool m_bDamageTenth = false;        ///< takes a tenth
    bool m_bRoundFactorActive = false;  ///< own attacks do m_fRoundFactor times as much
    float m_fRoundFactor = 1;
    TimedModifier m_tTimedModifier;
    std::unique_ptr<WaveRecvDamageQueue> m_RecvDamageQueue;   ///< never null
    std::unique_ptr<Damage_CampingRecord> m_pCampingTracker;  ///< null on maps without camping regions

    // Kills.
    std::uint32_t m_nKillsSinceFire = 0;
    std::uint32_t m_nHeadshotStreak = 0;
    std::uint32_t m_nHeadshotDeathRun = 0;  ///< deaths by head hits since the last own kill
    std::uint32_t m_nDeathRun = 0;          ///< other deaths since then
    std::uint32_t m_nKillsSinceDown = 0;
    std::uint32_t m_nGameType9Kills = 0;
    KillRecord m_tLastKillInfo;
    std::int32_t m_nRevengeTarget = -1;  ///< user number of the enemy who last killed this one

    // Books of the match.
    ScoreBlock m_tScore{};
    MatchRecord m_tMatchRecord;
    RoundTotals m_tRoundTotals;
    MissionProgress m_tMissionProgress;
    WaveStats m_WaveStats;
    std::uint32_t m_nStreakKillCount = 0;
    std::uint32_t m_nHeadshotKillCount = 0;
    std::uint32_t m_nShotCount = 0;     ///< while a round is in progress
    std::uint32_t m_nShotHitCount = 0;  ///< of those, the ones that hit a character
    std::uint32_t m_nAIStageCount = 0;
    std::uint32_t m_nAwardCount = 0;
    std::uint32_t m_nAwardReward = 0;               ///< sum of what the awards paid
    std::array<std::uint16_t, 11> m_anAwardKind{};  ///< by award kind, from 1
    std::uint16_t m_nFiveKillSurvivals = 0;         ///< rounds survived with five kills
    std::uint32_t m_nVoteKickRequests = 0;          ///< in the match
    std::uint32_t m_nLifeVoteKickRequests = 0;

    // What killed monsters drop.
    std::list<DropCandidate> m_lstDropCandidates;  ///< most important first
    int m_nDropTotal = 0;                          ///< tries left in all, at most 100
    std::uint32_t m_nConfirmedDrops = 0;           ///< at 100 there are no more

    // Mutants, heroes and the human boss.
    bool m_bNano = false;
    bool m_bNanoHealthSet = false;  ///< was a mutant before
    int m_nNanoCharacterId = 2;     ///< a NanoKind; kNanoUsual unless he is a mutant
    int m_nHealthCeiling = 0;       ///< a mutant's maximum health
    int m_nReentryHealth = 0;       ///< with which it comes back
    int m_nSavedNanoParamA = -1;
    int m_nSavedHealthCeiling = -1;
    NanoTimer m_tNanoTimer;
    std::uint32_t m_nRegainDelayMs = 0;  ///< from step to step
    float m_fDamageStepAccum = 0;        ///< taken as a mutant, towards the next step of growth
    bool m_bFuryGhost = false;           ///< side in kGameTypeGhostElimination and kGameTypeGhostInjection

    // States of some modes.
    bool m_bHoldsSoccerBall = false;
    bool m_bRageState = false;  ///< throwing-axe room
    float m_fRageStateMoveSpeedRate = 1;
    float m_fRageStateAttackSpeedRate = 1;
    float m_fRageStateDecreaseDamageRate = 1;
    int m_nRageUses = 0;
    TimeController m_tImmortalTimer;
    HOBJECT m_hDeferredKiller;
    DeathBlow m_tDeferredDeath;                                       ///< takes effect when the immortal state ends
    bool m_bCommanderBuffReady = false;                               ///< its client was told
    TimeController m_tCommanderBuff{.m_bDone = true, .m_fValue = 1};  ///< ready from the start
    std::list<std::uint16_t> m_lstBuffIds;                            ///< weapon ids, in the order added
    std::list<FlagBuff> m_lstFlagBuffs;                               ///< the first one of a kind counts
    std::uint32_t m_nActionStart = 0;                                 ///< stop watches; clock, ms
    std::uint32_t m_nActionTime = 0;
    std::uint32_t m_nAction2Start = 0;
    std::uint32_t m_nAction2Time = 0;

    RecordedRandom m_tRandom;  ///< each life seeds it
};

/// Whether the weapon is thrown: "TargetSlot" 3, 4 or 5. Body: weapon_drops.cpp
bool IsThrowableSlot(const WeaponBute& weapon);
