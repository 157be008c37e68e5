// A connected player: his character, and a handler for each request of his client.
//
// The declarations stand in groups; each says which files of this folder hold its bodies. `message` is a client's
// message behind its number. A handler that reads it answers false when it is broken; the dispatcher then reports the
// player. Messages with floats come read, so that what is no number is settled before: dispatch.h
//
// What each of his lives begins anew stands in player/life.h.
//
// Where a mode changes a part of something common, it replaces that step and not the whole: see "Steps" in the groups,
// and for shots player/shot.h.
#pragma once

#include "character/character.h"
#include "cheat/records.h"
#include "engine/message.h"
#include "player/bag.h"
#include "player/client_talk.h"
#include "player/gauges.h"
#include "player/hit_record.h"
#include "player/life.h"
#include "player/session.h"
#include "player/swapped_weapons.h"
#include "shell/timers.h"

#include <boost/circular_buffer.hpp>
#include <boost/container/static_vector.hpp>

#include <array>
#include <cstdint>
#include <map>
#include <span>
#include <string_view>
#include <vector>

class CWeapon;
class ICheckHack;
struct ItemBute;
struct UserInfo;
struct WeaponBute;

struct GAMEPROTO_CS_3RDPLAYER_INDEX;
struct GAMEPROTO_CS_ABSORB_DEAD_NANO;
struct GAMEPROTO_CS_AI_AMMORELOAD;
struct GAMEPROTO_CS_AI_ANIM;
struct GAMEPROTO_CS_AI_BUYWEAPON;
struct GAMEPROTO_CS_AI_CLIENTFIRE;
struct GAMEPROTO_CS_AI_COLLISION;
struct GAMEPROTO_CS_AI_DAMAGE;
struct GAMEPROTO_CS_AI_DEAD_POS;
struct GAMEPROTO_CS_AI_GUNDIRROT;
struct GAMEPROTO_CS_AI_REQ;
struct GAMEPROTO_CS_AI_REQ_CHANGEWEAPON;
struct GAMEPROTO_CS_AI_VELANDROT;
struct GAMEPROTO_CS_AMMORELOAD;
struct GAMEPROTO_CS_AMMORELOAD_CANCELED;
struct GAMEPROTO_CS_ANIM;
struct GAMEPROTO_CS_APPLY_FUNCITEMEFFECT_REQ;
struct GAMEPROTO_CS_ATTACH_FX_REQ;
struct GAMEPROTO_CS_BUYAMMO;
struct GAMEPROTO_CS_BUYWEAPON;
struct GAMEPROTO_CS_C4HOBJECT_REQ;
struct GAMEPROTO_CS_CANCELDEFUSEC4;
struct GAMEPROTO_CS_CATAPULT_SOCKET;
struct GAMEPROTO_CS_CHANGE_SLIDINGEFFECT;
struct GAMEPROTO_CS_CHANGE_VSCOPE;
struct GAMEPROTO_CS_CHAT;
struct GAMEPROTO_CS_CHECK_TEX;
struct GAMEPROTO_CS_CLIENTFIRE;
struct GAMEPROTO_CS_CLIENT_RESUME_INFO;
struct GAMEPROTO_CS_DAMAGE;
struct GAMEPROTO_CS_DAMAGE_AI;
struct GAMEPROTO_CS_DAMAGE_CALCULATION_RESULT;
struct GAMEPROTO_CS_DEFUSEC4_SUCCESS;
struct GAMEPROTO_CS_DETACH_FX_REQ;
struct GAMEPROTO_CS_DROPPEDWEAPON_REQ;
struct GAMEPROTO_CS_END_SLIDINGWALL;
struct GAMEPROTO_CS_FORCELEAVE_POLLSELECT;
struct GAMEPROTO_CS_FRAGMEN_CATAPULT_BOOM;
struct GAMEPROTO_CS_FRAGMEN_SOCKET;
struct GAMEPROTO_CS_GAMERULE_CHECK;
struct GAMEPROTO_CS_GET_EVENT_SOCKET;
struct GAMEPROTO_CS_GHOST_KEY_STATE;
struct GAMEPROTO_CS_GO_DECISION;
struct GAMEPROTO_CS_GUNDIRROT;
struct GAMEPROTO_CS_HEARTBEAT_ACK;
struct GAMEPROTO_CS_INIT_MOUNTED_WEAPON_REQ;
struct GAMEPROTO_CS_INTERRUPT_SKILL_REQ;
struct GAMEPROTO_CS_MOTION_CHANGE_NOTIFY;
struct GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ;
struct GAMEPROTO_CS_MOVEAI_TOCAMERA;
struct GAMEPROTO_CS_NANO_REGAIN_HP_CANCEL;
struct GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL;
struct GAMEPROTO_CS_PICKUPWEAPONREQ;
struct GAMEPROTO_CS_PING;
struct GAMEPROTO_CS_RAPPEL_INTERACTIVE_REQ;
struct GAMEPROTO_CS_RAPPEL_VELANDROT;
struct GAMEPROTO_CS_RELOAD_FINISH;
struct GAMEPROTO_CS_REQ_CANDEFUSEC4;
struct GAMEPROTO_CS_REQ_CHANGEWEAPON;
struct GAMEPROTO_CS_REQ_DROPWEAPON;
struct GAMEPROTO_CS_REQ_FORCECHANGEWEAPON;
struct GAMEPROTO_CS_REQ_LINKWEAPON;
struct GAMEPROTO_CS_REQ_ROUNDKICK;
struct GAMEPROTO_CS_REQ_SPRINT;
struct GAMEPROTO_CS_REQ_SUBLINKWEAPON;
struct GAMEPROTO_CS_REQ_SWAPSUBWEAPON;
struct GAMEPROTO_CS_REQ_TACKLE;
struct GAMEPROTO_CS_RESPAWN_ACK;
struct GAMEPROTO_CS_SCOREINFO_ONOFF;
struct GAMEPROTO_CS_SET_CHARATER;
struct GAMEPROTO_CS_SET_RANDOM_KNIFE;
struct GAMEPROTO_CS_SET_SLOW_AI;
struct GAMEPROTO_CS_SET_WEAPONSLOT;
struct GAMEPROTO_CS_SOCCER_BALLGOAL_IN;
struct GAMEPROTO_CS_SOCCER_DROP_BALL;
struct GAMEPROTO_CS_SOCCER_DROP_BALL_LAST_POS;
struct GAMEPROTO_CS_SOCCER_DROP_BALL_MOVE_POS;
struct GAMEPROTO_CS_SOCCER_PICKUP_BALL;
struct GAMEPROTO_CS_SPECIALWEAPON_ATTACHSENSOR;
struct GAMEPROTO_CS_SPECIALWEAPON_LASERSIGHT;
struct GAMEPROTO_CS_SPECIAL_KICK;
struct GAMEPROTO_CS_SPRAY;
struct GAMEPROTO_CS_START_SETUP_C4;
struct GAMEPROTO_CS_STUN_PLAYER;
struct GAMEPROTO_CS_SUBTYPE_GRENADEWEAPON_FIRE;
struct GAMEPROTO_CS_THROWGRENADE;
struct GAMEPROTO_CS_THROWING_DAMAGE;
struct GAMEPROTO_CS_UCCSPRAY;
struct GAMEPROTO_CS_VELANDROT;
struct GAMEPROTO_CS_VVIP_SCAN;
struct GAMEPROTO_CS_VVIP_THERE;
struct GAMEPROTO_CS_WEAR_SACK_REQ;
struct GAMEPROTO_CS_YAWPITCH;
struct GAMEPROTO_SC_AI_CUT_SCENE_ALLSTOP_FLAG;
struct GAMEPROTO_SC_ALLSCORES;
struct GAMEPROTO_SC_ENDSKILL_REQ;
struct GAMEPROTO_SC_HPINFO_AI;
struct GAMEPROTO_SC_PASSIVEWEAKNESS_DESTORY_REQ;
struct GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_REQ;
struct GAMEPROTO_SC_ZUMABOSS_DODIVE_REQ;

/// Why a client is dropped; it hears the number.
enum DropReason : int { kSendsNonsense = 2, kBreaksRule = 5 };

class CPlayerObj : public CCharacter, public PlayerLife {
public:
    CPlayerObj();
    ~CPlayerObj() override;

    void RememberPickedWeaponId(std::uint16_t weaponId);
    bool HasPickedWeaponId(std::uint16_t weaponId) const;
    /// Null for a bag or slot that doesn't exist: so before the first bag.
    BagSlot* GetBagSlot(int bag, int slot);
    BagSlot* GetWornBagSlot(int slot) { return GetBagSlot(m_nBag, slot); }

    // --- Messages in general. Bodies: client_requests.cpp, integrity.cpp

    void OnMessage(HOBJECT sender, MessageReader message) override;  ///< the whole message, from its number on

    void CheckMessageSequence(std::uint8_t sequence);
    void OnHackDetected(DropReason reason, int code, std::uint16_t message);  ///< drops the client after 2 s
    void NotifyHacking(const ICheckHack& option, int subCode);                ///< drops him after 5 s
    void ArmKickTimer(float seconds);                                         ///< 0: 2 s; a running one goes on
    bool IsBeingKicked() const { return m_fKickTimer > 0; }
    virtual void SetKickInfo(bool set, std::uint16_t code, std::uint16_t subCode, std::uint16_t kickPoint);
    bool GetKickInfo(KickInfo& out) override;

    HCLIENT m_hClient;             ///< null without a client
    std::uint16_t m_nMessage = 0;  ///< number of the message being handled
    std::uint8_t m_nLastSequence = 0;
    int m_nSequenceMisses = 0;
    ClientTalk m_Talk;                                                ///< what his client may not know yet
    boost::circular_buffer<MsgSequenceRecord> m_SequenceHistory{51};  ///< oldest first
    float m_fKickTimer = 0;                                           ///< seconds; at 0 the client is dropped
    KickInfo m_KickInfo;

    // --- Cheat checks. Bodies: integrity.cpp

    bool QueryRuleForPlayer();
    void SetAutoAimRotation(float yaw, float pitch);
    void RunPositionCheck();  ///< at the end of the freeze time

    speedHackInfo_t m_SpeedHackInfo;
    fullbagInfo_t m_FullbagInfo;
    sprayAbuseInfo_t m_SprayAbuseInfo;
    c4kitAbuseInfo_t m_C4KitAbuseInfo;
    knifeHackInfo_t m_KnifeHackInfo;
    attackSpeedHackInfo_t m_AttackSpeedHackInfo;
    wallHackInfo_t m_WallHackInfo;
    damageHackInfo_t m_DamageHackInfo;
    animHackInfo_t m_AnimHackInfo;
    escapeWarpHackInfo_t m_EscapeWarpHackInfo;
    flashBangHackInfo_t m_FlashBangHackInfo;
    CheckUserPositionHackInfo_t m_UserPositionHackInfo;
    grenadeTypeHackInfo_t m_GrenadeTypeHackInfo;
    earthHackInfo_t m_EarthHackInfo;
    ItemAbuseInfo_t m_ItemAbuseInfo;
    HiddenHackInfo_t m_HiddenHackInfo;
    GachaInfo_t m_GachaInfo;
    AutoAimInfo_t m_AutoAimInfo;
    KnockBackInfo_t m_KnockBackInfo;
    EditHackInfo_t m_EditHackInfo;
    SoccerHackInfo_t m_SoccerHackInfo;

    std::uint8_t m_nChecker = kNoPlayer;  ///< whose client checks this player
    bool m_bKickPositionLock = false;     ///< `KickUserPosition` is refused
    bool m_bSuperJump = false;            ///< as his checkers were told
    int m_nInvalidDamage = 0;             ///< deviations from the server's values

    // --- Every frame. Bodies: update.cpp

    void Update() override;
    virtual void OnUpdated() {}            ///< late step of the update; AI-mode players use it
    virtual bool IsRefilledForPractice();  ///< in test rooms, when the weapon in hand is empty

    void CheckSkillWeaponTime();  ///< drops a client that never ends the skill
    void UpdateGrab();            ///< the weapons come back after a grab
    void SetGrabbed(bool grabbed);

    float m_fPlayTime = 0;  ///< seconds since the last reward
    float m_fAwardTime = 0;

    // States in which the server or a monster moves the player.
    bool m_bGrabbed = false;  ///< his weapons come back afterwards
    float m_fGrabStart = 0;   ///< game time
    bool m_bCarriedByGrab = false;
    bool m_bHeldByTornado = false;

    // --- Shots. Bodies: shot.cpp; the shot itself: shot.h

    virtual void OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire);  ///< a mode hands it to a PlayerShot of its own
    bool CheckFireItem(const GAMEPROTO_CS_CLIENTFIRE& fire);      ///< does the shot have an item's effect

    bool m_bFireItem = false;    ///< the last answer, kept for the rest of a combo
    bool m_bVoteKicked = false;  ///< the weapon in hand shoots no more

    // --- Shots that must be charged first. Bodies: charge_shot.cpp

    int CountBagWeaponsWithFlags(std::uint32_t mask) const;
    void RefillChargeRecords();
    void AddPickedWeapon(std::uint16_t weaponId);  ///< only its charge record
    void ArmScanChargeWeapon();
    void UpdateChargeShot(float seconds);
    void SetChargeReady();
    void SendAckFireChargeShot(std::uint16_t weaponId);
    void SelectChargeRecord(int slot);
    void RefreshBagChargeState();
    void AnnounceChargeState();
    void AnnounceChargeStateOf(std::uint16_t weaponId);

    std::map<std::uint16_t, ChargeRecord> m_ChargeRecords;  ///< by weapon id
    bool m_bHasChargeWeapons = false;                       ///< a bag holds one
    bool m_bChargeReady = false;

    // --- Damage. Bodies: damage_reports.cpp, attack.cpp, thrown_damage.cpp, kick.cpp

    bool ApplyDamage(HOBJECT attacker, DamageStruct& hit) override;
    virtual void OnMsgDamage(const GAMEPROTO_CS_DAMAGE& request);
    virtual void OnDamageAI(const GAMEPROTO_CS_DAMAGE_AI& request);
    virtual void CheckDamageMessage(const GAMEPROTO_CS_DAMAGE_AI& request, DamageStruct& hit, CCharacter* attacker,
                                    GAMEPROTO_SC_HPINFO_AI& notice);
    virtual void OnSpecialKick(const GAMEPROTO_CS_SPECIAL_KICK& request);
    void OnThrowingDamage(const GAMEPROTO_CS_THROWING_DAMAGE& request);
    void OnDamageCalculationResult(const GAMEPROTO_CS_DAMAGE_CALCULATION_RESULT& request);

    // Steps. Those of a hit and of a death stand in character/character.h.
    virtual void TellOfDamage(HOBJECT attacker, const DamageStruct& hit);  ///< to his own client, after each hit
    virtual bool KnocksBack(const DamageStruct& hit) const;                ///< which his client has to confirm
    virtual float AdjustReportedDamage(std::uint16_t damage) const;        ///< of MSG_CS_DAMAGE
    /// Whether this player hears of his hit. Of most he hears from his own shots, of some the victim's client reports.
    virtual bool BooksHitOn(const CCharacter& victim, bool isReported) const;
    virtual void TellMonsterHealth(const CCharacter& attacker, GAMEPROTO_SC_HPINFO_AI& notice);  ///< to all

    DamageValues m_DamageValues;  ///< the least that MSG_CS_DAMAGE_CALCULATION_RESULT may report of him

    // --- Throws. Bodies: throw.cpp, sub_weapon.cpp

    virtual void OnMsgThrowGrenade(const GAMEPROTO_CS_THROWGRENADE& request);
    // Steps.
    virtual bool MayThrowGrenade();  ///< mutants need their skill
    /// After a throw that he might do, from kTargetSlotThrowable1.
    virtual void EndThrowSkill(const WeaponBute& thrown);
    // These answer true when they have dealt with the throw.
    virtual bool OnThrowSpecialGrenade(const GAMEPROTO_CS_THROWGRENADE& request);  ///< axes
    virtual bool OnThrowGrenadeVariant(const GAMEPROTO_CS_THROWGRENADE& request);
    bool ThrowRapidGrenade(const GAMEPROTO_CS_THROWGRENADE& request);
    bool ThrowBurstGrenade(const GAMEPROTO_CS_THROWGRENADE& request);
    bool OnReqFireSubWeapon();
    bool OnFireSubWeapon(MessageReader message);
    bool OnReqSubTypeGrenadeWeapon();
    bool OnSubTypeThrowGrenadeWeapon(const GAMEPROTO_CS_SUBTYPE_GRENADEWEAPON_FIRE& request);
    bool CanUseThrowOption(const WeaponBute& weapon) const;

    int m_nPermittedWeapon = -1;      ///< weapon id: he may have dropped it when he launches
    std::uint32_t m_nNextThrow = 0;   ///< clock, ms
    std::uint32_t m_nDeathClock = 0;  ///< ms; something may still leave his hand
    LTVector m_vDeathPlace;

    // --- Movement and the ghost gauge. Bodies: movement.cpp, ghost_gauge.cpp

    void OnMsgVelAndRot(const GAMEPROTO_CS_VELANDROT& report);
    virtual bool TakesMovement(GAMEPROTO_CS_VELANDROT& report);  ///< as it is, or as a mode has changed it
    virtual void OnMsgAnim(const GAMEPROTO_CS_ANIM& report);
    void OnMsgGunDirRot(const GAMEPROTO_CS_GUNDIRROT& report);
    void OnReqSprint(const GAMEPROTO_CS_REQ_SPRINT& request);
    void UpdateSprint(float seconds);
    void SendSprintState();
    void OnYawPitch(const GAMEPROTO_CS_YAWPITCH& request);
    void SendYawPitch(float yaw, float pitch);
    void OnChangeSlidingEffect(const GAMEPROTO_CS_CHANGE_SLIDINGEFFECT& request);
    void SendSlidingEffect(std::uint8_t first, std::uint8_t second);
    virtual bool GetMoveStateFlag() const;  ///< of the last movement report

    void OnGaugeRecoveryReq();
    void OnGhostMoveKeyInfo(const GAMEPROTO_CS_GHOST_KEY_STATE& keys);
    void OnNvsGhostStopTime();
    void RegainGhostGaugeByMove(float speed);
    void TickNvsGaugeOnMove();
    void AddGhostGaugeForShot();  ///< after every shot; acts in the ghost match only
    void AddGhostGauge(float amount);
    void SetGhostMoveKey(bool pressed);
    void StampGhostGaugeTime();
    void AddGhostGaugeShotCost(const WeaponBute& weapon);
    void SetShotGaugeState();
    void SetGhostGaugeLevel();
    void DecayGhostGauge();
    void DecayShotGauge();
    void SendGhostGauge(bool force);
    void SendNvsGhostGauge();
    void ResetGhostGauge();
    void StartGhostGauge();

    bool m_bMoveState = false;
    bool m_bSprint = false;
    float m_fSprintTime = 0;
    GhostGauge m_GhostGauge;
    // Of kGameTypeZeda4: full at 100, worth a kill.
    float m_fStandStillGauge = 0;
    float m_fStandStillRate = 0;
    float m_fMovingRate = 0;
    bool m_bStandStillFull = false;
    SubZoneState m_SubZone;

    // --- Joining. Bodies: join.cpp, ai_join.cpp

    using CCharacter::OnMsgFirstUpdate;
    virtual bool OnMsgFirstUpdate(HOBJECT sender, MessageReader message);
    virtual void OnJoined() {}                                                  ///< last step of the first update
    virtual void OnIntrusion(bool /*aboveLimit*/, const UserInfo& /*user*/) {}  ///< joins late on a defence map
    virtual bool OnPlayerInReq(MessageReader message);
    void SendEnergyStealCount(std::uint8_t slot, CCharacter* character);
    bool IsInSubZone() const override { return m_SubZone.m_bEntered && !IsComputerPlayer(); }
    virtual bool IsPlainMatchType() const;           ///< who joins hears of the bomb
    virtual bool IsAboveRoomLimit(int entry) const;  ///< is a late player announced
    void OnSetCharacter(const GAMEPROTO_CS_SET_CHARATER& request);

    void ApplyAttackBonus(int points);
    void InitAIModeJoinBonus();
    void SendCorrectionY();
    void SendAIModeStateToJoiner();
    void AnnounceIntrusion();
    void SendIntrusionCurrentRound();
    void ReportJoinToServerApp();

    bool m_bJoined = false;       ///< the first update has run
    bool m_bPingEnabled = false;  ///< the ping comes with MSG_CS_PING, not from the update

    // --- Life and death. Bodies: player_respawn.cpp, resumed_respawn.cpp, player_death.cpp,
    // hit_statistics.cpp, scan_offer.cpp

    /// An `option` keeps the hit records in kGameTypeEscape. The code is his new checker; -1 or 255 chooses one.
    void Respawn(bool nano, std::uint32_t option, int respawnCode) override;
    bool ResumedRespawn(bool nano) override;
    virtual void QuickRespawn() {}  ///< after a revive in the AI modes
    void SendWaveRespawn();
    void OnRespawnAck(const GAMEPROTO_CS_RESPAWN_ACK& request);
    void OnClientResumeInfo(const GAMEPROTO_CS_CLIENT_RESUME_INFO& request);
    void StartSuperMode(std::uint8_t slot) override;  ///< and tells all
    void ResetItemGridState();                        ///< all of `m_BagCache`
    void ReleaseItemGridWeapons();

    void OnDeath(CCharacter* killer, const DeathBlow& blow) override;
    void OnPlayerNoDie(CCharacter* killer, const DeathBlow& blow) override;
    virtual void RecordHit(const HitReport& hit);  ///< a hit that this player dealt
    void ClearHitRecords();
    void GetResultStats(std::span<HitStatistics> out, float& accuracy, float& percentage, int& counter) const;
    bool OfferKillerWeaponForScan(CCharacter* killer, const WeaponBute* weapon);
    void RestoreFullHealth();
    bool SendPlayerWarp(const LTVector& position);  ///< moves him here and at his client

    bool m_bFirstRespawn = true;  ///< until the first respawn
    float m_fEndGameCountdown = 0;
    boost::container::static_vector<HitRecord, 10> m_HitRecords;  ///< newest first
    int m_nDamageDealt = 0;                                       ///< in the match
    int m_nExtraLifeItems = 0;                                    ///< lives from items

    // --- What the player wears. Bodies: loadout.cpp, character_weapon.cpp, bag.cpp

    void SendWeaponSlotInfoToClient(int option) override;
    void ReportSlots(int option);      ///< the message of it, also with nothing in hand
    void SendWeapons(int option = 0);  ///< the same, the weapon in hand and the ammunition
    void SendGetMyWeapon();
    virtual void SetupWeaponSlots(bool refill);  ///< the character type's own secondary weapon
    bool ToggleCharacterWeapon(int slot);        ///< false refuses the change
    virtual void RegisterWeaponAndSubs(CWeapon& weapon);
    void RefillWeaponForOwner(CWeapon* weapon);
    float GetWeaponChangeTime(std::uint16_t fromWeaponId, std::uint16_t toWeaponId);  ///< factor, 0 without items
    bool OwnsWeaponItem(const CWeapon& weapon) override;

    // What he may buy. Bodies: buy_requests.cpp

    /// Whether he has it in a bag, or everybody does. `item`: with its item option.
    bool FindOwnedWeaponItem(std::uint16_t weaponId, std::uint8_t& item) const;
    /// False when he can't carry one more grenade; `code` says why.
    bool CheckSpecialWeaponPurchase(std::uint16_t weaponId, std::uint32_t& code) const;

    // Changing the bag. Bodies: bag.cpp, bag_change.cpp, bag_rules.cpp, scanned_weapon.cpp

    virtual void OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request);
    virtual bool AllowSlot151(int /*slot*/) { return true; }  ///< may a bag fill this slot
    // Steps.
    virtual bool KeepsSlot(int /*slot*/) const { return false; }          ///< what it holds stays, whatever the bag has
    virtual bool MayCarry(const WeaponBute& weapon, int place);           ///< from that place of the bag
    virtual std::uint16_t ChooseBagWeapon(std::uint16_t weaponId) const;  ///< which one is made for it
    virtual void ReequipAfterBagChange();                                 ///< chooses the weapon in hand
    virtual bool HasLookCheck() const;                                    ///< does the server compare how they look

    bool PlaceFixedRoomWeapon(int targetSlot, int bag, int place);  ///< false: it placed one
    void RefreshMainWeaponDmzFlag();
    bool IsWearSackWeapon(std::uint16_t weaponId) const;  ///< in one of the bags
    bool InsertScannedWeapon(int bag, int slot, UserInfo& user, bool intoEmptySlot);
    void SendVvipScanCount();
    bool HasScanSlotItem() const;

    std::int8_t m_nBag = -1;  ///< 0 to 6, -1 before the first
    std::int8_t m_nPrevBag = -1;
    BagCache m_BagCache;
    bool m_bBagChanged = false;  ///< since the last report of the slots
    bool m_bFirstBagDone = false;
    bool m_bReequip = false;    ///< a bag change is choosing the weapon in hand
    bool m_bLinkSlot2 = false;  ///< kTargetSlotMelee changes to its linked weapon when it is next selected
    bool m_bLinkSlot0 = false;
    bool m_bKeepId = false;  ///< the rule's replacements don't apply
    bool m_bVVIPBag = false;
    std::uint16_t m_anPickedWeapon[2] = {kNoWeapon, kNoWeapon};  ///< ids of the two guns in the AI modes
    int m_anDefaultWeapon[2] = {-1, -1};                         ///< the same when nothing was picked up
    // The two weapons that share kTargetSlotSecondary.
    WeaponPlace m_nBagWeapon;
    WeaponPlace m_nCharacterWeapon;
    bool m_bShowBagWeapon = true;
    bool m_bSlot1Selected = false;
    ScannedWeapon m_ScannedWeapon;

    // --- Changing weapons. Bodies: weapon_change.cpp, linked_weapons.cpp, random_weapon.cpp, nano_weapon.cpp,
    // motion_change.cpp

    void OnReqChangeWeapon(const GAMEPROTO_CS_REQ_CHANGEWEAPON& request);
    bool OnReqLinkWeapon(const GAMEPROTO_CS_REQ_LINKWEAPON& request);  ///< answers what the client hears
    void OnReqForceChangeWeapon(const GAMEPROTO_CS_REQ_FORCECHANGEWEAPON& request);
    void OnReqSubLinkChangeWeapon(const GAMEPROTO_CS_REQ_SUBLINKWEAPON& request);
    virtual bool OnNano3ChangeWeapon(MessageReader message);
    void OnMotionChangeNotify(const GAMEPROTO_CS_MOTION_CHANGE_NOTIFY& request);
    virtual bool IsAlwaysFalse189() { return false; }  ///< true: no weapon change, and jump reports are ignored
    virtual bool CanLinkWeapon(const CWeapon& /*weapon*/) { return true; }
    virtual void OnLinkWeapon(CWeapon& /*from*/, CWeapon& /*to*/, bool& /*ack*/) {}  ///< before the slot holds it
    /// At the spawn point the random and charge weapons stay out of it; without sound (a linked weapon) nothing but the
    /// character's own change happens.
    bool SetCurrentWeapon(int slot, const WeaponSwitch& how) override;
    bool SwitchWeaponSlot(int slot, const WeaponSwitch& how) override;
    virtual void PrepareSlotWeaponCharge();  ///< tables of the random weapons
    void OnSetRandomKnife(const GAMEPROTO_CS_SET_RANDOM_KNIFE& request);
    bool RestoreSlotWeapon() override;
    bool IsCurrentWeaponSpecial() override;
    void MarkRandomSelectWeapon(int slot);
    void RollRandomSelectWeapon(int slot);
    void SendAckLinkWeapon(bool ack);
    void SendAckForceChangeWeapon();
    void SendAckSubLinkChangeWeapon();
    void SendJumaChangeWeapon(std::uint16_t weaponId);
    void SendNanoChangeWeapon(std::uint16_t weaponId);

    // A melee weapon that turns into another one at random.
    bool m_bRandomSlot2 = false;
    bool m_bFirstRandomWeapon = false;  ///< the next roll takes the first entry
    bool m_bRandomRearm = false;
    bool m_bRandomWeapon = false;  ///< the last change to kTargetSlotMelee found one of the entries there
    bool m_bRandomPicked = false;  ///< the last roll chose a new one
    std::uint16_t m_nRandomKey = kNoWeapon;
    std::map<std::uint16_t, RandomWeapons> m_RandomWeapons;  ///< by the weapon id that turns into them

    std::uint16_t m_nMotion = 0;

    // --- Weapons that take the place of others. Bodies: swap.cpp, mode_weapon.cpp, skill_weapon.cpp

    void SendFalCustomTimeLeft(float time, float duration);
    void StartLevelWeaponSwap();
    void SendChangeOriginalWeapon();  ///< ends the level weapon
    void StartSpecialWeaponSwap(std::uint16_t weaponId, bool restored);
    virtual void SendChangeRealWeapon();  ///< ends the special weapon
    virtual bool ChangeToModeWeaponA(std::uint16_t weaponId);
    virtual bool ChangeToModeWeaponB();  ///< back to what `ChangeToModeWeaponA` saved
    bool OnJumaChangeWeaponReq(MessageReader message);
    void JumaChangeWeapon();  ///< ends the boss-skill weapon
    void EndSkillWeapon();    ///< ends `m_Boost` when its time is over
    virtual void OnBoostEnd() {}
    bool HasSpecialWeapon() const { return m_nSpecialWeapon.IsSet(); }
    CWeapon* GetWeaponChangeWeapon() const;  ///< the special weapon, null without one

    LevelWeapon m_LevelWeapon;
    WeaponPlace m_nSpecialWeapon;
    SpecialWeapon m_SpecialWeapon;
    SavedWeapon m_SavedWeapon;
    bool m_bModeWeapon = false;
    std::array<WeaponPlace, kWeaponSlots> m_anRealWeapon;  ///< the slots' own weapons meanwhile
    BoostState m_Boost;

    // --- Dropping and picking up. Bodies: drop.cpp

    virtual void OnReqDropWeapon(const GAMEPROTO_CS_REQ_DROPWEAPON& request);
    virtual void OnPickUpWeaponReq(const GAMEPROTO_CS_PICKUPWEAPONREQ& request);
    virtual void ForceDropWeapon() {}  ///< a monster strikes it away; AI-mode players drop it
    void SendCompletePickWeapon(std::uint16_t weaponId);
    bool IsPendingSlotWeapon(std::uint16_t weaponId) const {
        return m_nCharacterWeapon == weaponId && m_nBagWeapon == kNoWeapon;
    }

    // --- Ammunition. Bodies: ammo.cpp, shot_info.cpp

    virtual bool OnUseAmmoSupplySiteReq(MessageReader message, bool force);
    void SendRechargeAllWeapon(bool force);  ///< the two guns; `force` skips the rules of time and place
    void RefillIfUsable(CWeapon* weapon);
    void OnReqSwapSubWeapon(const GAMEPROTO_CS_REQ_SWAPSUBWEAPON& request);
    /// From one part of the weapon in hand to the other.
    virtual void ActivateLinkedWeapon(std::uint32_t slot, std::uint8_t mode);
    void SendAckSwapSubWeapon() override;
    bool AddDroppedHpCapsule();  ///< false with 30 items

    bool OnReload() override;
    void SendShotInfo();                    ///< refills the weapon in hand first
    void RefillAndSendShotInfo(int which);  ///< 1: the linked weapon
    void SendAIShotInfo() override;         ///< ammunition as it stands
    virtual void SendShotInfoEx();
    bool ApplyAmmoItemBonus(std::uint16_t weaponId) override;
    bool HasAmmoItemBonus();
    bool OwnsWeaponInHand();

    // --- Reloads and what else a client reports of its weapons. Bodies: weapon_state.cpp

    void OnAmmoReload(const GAMEPROTO_CS_AMMORELOAD& request);
    void OnAmmoReloadCanceled(const GAMEPROTO_CS_AMMORELOAD_CANCELED& request);
    void OnReloadFinish(const GAMEPROTO_CS_RELOAD_FINISH& request);
    void OnSetWeaponSlot(const GAMEPROTO_CS_SET_WEAPONSLOT& request);
    virtual bool OnSetWeaponSlotReq(MessageReader message);
    void OnChangeVScope(const GAMEPROTO_CS_CHANGE_VSCOPE& request);
    void SendLaserSight(const GAMEPROTO_CS_SPECIALWEAPON_LASERSIGHT& request);
    void OnDroppedWeaponQuery(const GAMEPROTO_CS_DROPPEDWEAPON_REQ& request);
    virtual bool OnDroppedWeaponReq(const CWeapon& /*weapon*/) { return true; }  ///< may the client hear of it

    bool m_bReloadAttachment = false;  ///< of a weapon that reloads in steps

    // --- The bomb. Bodies: bomb.cpp

    bool OnMsgFire(std::string_view key) override;  ///< the model has reached "Shoot" or "Plant"
    virtual void OnStartSetupC4(const GAMEPROTO_CS_START_SETUP_C4& request);
    virtual bool OnCancelSetupC4(MessageReader message);
    virtual void SendStartSetupC4(std::uint8_t player, float setupTime);
    virtual void SendCancelSetupC4(std::uint8_t player);
    void SendBombInfoToIntruder();  ///< to a late joiner
    void OnDefuseStart(const GAMEPROTO_CS_REQ_CANDEFUSEC4& request);
    void OnDefuseSuccess(const GAMEPROTO_CS_DEFUSEC4_SUCCESS& request);
    void OnDefuseCancel(const GAMEPROTO_CS_CANCELDEFUSEC4& request);
    void OnBombQuery(const GAMEPROTO_CS_C4HOBJECT_REQ& request);
    void CancelDefuse();  ///< and tells all

    // --- Purchases and armour. Bodies: buy_requests.cpp, armor.cpp

    void OnBuyWeapon(const GAMEPROTO_CS_BUYWEAPON& request);
    void OnBuyAmmo(const GAMEPROTO_CS_BUYAMMO& request);
    virtual bool OnSetArmorReq(MessageReader message);
    int GetArmorValue() override;

    // --- What items do, lasting or used up. Bodies: items.cpp, function_items.cpp

    void ClearItemEffectList() override;
    void BuildItemEffectList() override;
    int GetItemEffectValue(int ability, int weaponClass) override;  ///< or kAnyWeaponClass
    bool HasItemFlag(int ability, std::uint16_t itemId) override;
    bool TryItemEffect15() override;
    int GetVVIPRateWord2() override { return m_nItemEffectMark; }
    virtual std::uint16_t FindItemEffect(int ability) const;  ///< weapon id, kNoWeapon for none
    void ApplyExtraLifeItems();

    bool OnUseFuncItemReq(MessageReader message);  ///< not even read at a mounted weapon
    void OnApplyFuncItemEffect(const GAMEPROTO_CS_APPLY_FUNCITEMEFFECT_REQ& request);
    virtual bool AddHealthCapped(int amount);          ///< up to 100
    virtual bool OnUseFuncItem(const ItemBute& item);  ///< may it be used, and on whom
    float GetFuncItemEffect(int useKind, int value);
    void RecordFuncItemEffect(std::uint8_t player, const OwnedItem& entry);

    std::vector<std::uint16_t> m_ItemEffects;  ///< ids of the items that have any
    int m_nItemEffectMark = 0;                 ///< kAbilityMatchEnd when its draw has chosen him
    float m_fScoreBoardTime = 0;               ///< seconds since the last usual update
    float m_fFuncItemDuration = 0;
    int m_nReviveArgument = 0;           ///< of the revive last used
    std::int8_t m_nFuncItemTarget = -1;  ///< player to revive

    // --- Score and notices. Bodies: notices.cpp, ace.cpp

    void SendAIScore() override;  ///< health, armour, points, deaths and money to the own client
    void OnScoreInfoOnOff() override;
    void SendMissionState() override;
    void SendPlayerLevelUp() override;
    void SendAntiNanoShieldCount() override;
    void SendNano3NanoStep() override;
    void SendNanoMaxHp() override;
    virtual void SendBuyTimeEnd();         ///< once the freeze time is over
    virtual int SelectAceUser();           ///< user number
    virtual int GetRoomTimeValue() const;  ///< seconds shown to a dead player without lives

    // --- Kills. Bodies: kills.cpp

    void CountKill(const KillRecord& kill) override;
    void UpdateEnergyStealCount(const KillRecord& kill);
    void BroadcastEnergyStealCount();
    void CountGhostMatchKill(CCharacter* victim);
    void SetWeaponKillRecords(const WeaponKillRecords& records);
    void AddWeaponKill(int bag);

    std::uint8_t m_nEnergySteals = 0;  ///< 0 to 3
    int m_nGhostMatchKills = 0;        ///< kGameTypeGhostElimination, of the match: early or from afar
    int m_anBagKills[kBagCount] = {};  ///< super soldiers
    int m_anBagDeaths[kBagCount] = {};
    WeaponKillRecords m_WeaponKills;

    // --- Mutants, skills and supply boxes. Bodies: nano.cpp, nano_skills.cpp, supply_box.cpp

    virtual bool OnNanoRegainHpStart(MessageReader message);
    virtual bool OnNanoTransformReq(MessageReader message);
    virtual void OnNanoReportActiveSkill(const GAMEPROTO_CS_NANO_REPORT_ACTIVE_SKILL& report);
    virtual bool OnNanoReportEndSkill(MessageReader message);
    virtual bool HandleNanoReportEndSkill(MessageReader message);
    virtual bool OnNanoSpecialWeaponReq(MessageReader message);
    virtual bool OnTouchDistributionBox(MessageReader message);
    void OnNanoRegainHpCancel(const GAMEPROTO_CS_NANO_REGAIN_HP_CANCEL& request);
    void OnAbsorbDeadNanoReq(const GAMEPROTO_CS_ABSORB_DEAD_NANO& request);
    void OnGameRuleCheck(const GAMEPROTO_CS_GAMERULE_CHECK& request);
    bool OnTransformHumanBoss(MessageReader message);
    bool OnIncreaseDecideNano(MessageReader message);
    bool OnNanoTransformVvipSkill(MessageReader message);
    void StartTimedNanoSkill(int skill);
    virtual bool CheckUseNanoSkill(int skill);  ///< true: it may be used now, and the cool-down starts anew
    void StartSkillMoveWindow();
    bool IsSkillMoveWindowOpen();         ///< a mutant's movement skill runs
    void ClearSkillWeaponState();         ///< when the player leaves
    void SetBoostingDamageAI(int skill);  ///< starts `m_Boost` from 9000 points on
    bool SendUsedSkill(int skill, bool flag);
    void SendNanoTransformVvipSkillActive(bool active);

    TimeController m_SkillMoveTimer;
    bool m_bSkillMoveArmed = false;
    bool m_bSkillMoveStarted = false;
    TimeController m_NanoSkillTimer;  ///< cool-down

    // --- Connection, chat, votes, sprays. Bodies: social.cpp

    void OnChat(const GAMEPROTO_CS_CHAT& request);
    virtual bool OnRadioMsg(MessageReader message);
    void OnScoreInfoSwitch(const GAMEPROTO_CS_SCOREINFO_ONOFF& request);
    void OnHeartBeatAck(const GAMEPROTO_CS_HEARTBEAT_ACK& request);
    void OnPing(const GAMEPROTO_CS_PING& request);
    void OnGoDecision(const GAMEPROTO_CS_GO_DECISION& request);
    bool OnForceLeaveRequest(MessageReader message);  ///< not even read where the room forbids it
    void OnForceLeavePollSelect(const GAMEPROTO_CS_FORCELEAVE_POLLSELECT& request);
    void On3rdPlayerIndex(const GAMEPROTO_CS_3RDPLAYER_INDEX& request);
    void OnSpray(const GAMEPROTO_CS_SPRAY& request);
    void OnUccSpray(const GAMEPROTO_CS_UCCSPRAY& request);
    void OnAttachFx(const GAMEPROTO_CS_ATTACH_FX_REQ& request);
    void OnDetachFx(const GAMEPROTO_CS_DETACH_FX_REQ& request);
    void OnStunPlayer(const GAMEPROTO_CS_STUN_PLAYER& request);
    void OnEditHackCheck(const GAMEPROTO_CS_CHECK_TEX& request);

    // --- Tackle and round kick of the AI modes. Bodies: tackle.cpp, round_kick.cpp

    void InitSlidingAndRoundKick();
    void SendInitTackle(std::uint8_t shownCost);
    void OnReqTackle(const GAMEPROTO_CS_REQ_TACKLE& request);
    void StartTackle();
    void EndTackle(bool flag);
    void UpdateTackleGauge(float seconds);
    void FillTackleGauge();
    void OnReqRoundKick(const GAMEPROTO_CS_REQ_ROUNDKICK& request);
    void SendRoundKickResult(int amount, bool setUp);  ///< without set-up it kicks
    void FillRoundKickGauge();

    TackleState m_Tackle;
    bool m_bRoundKickArmed = false;  ///< MSG_CS_REQ_ROUNDKICK: an end without a start drops the client
    bool m_bRappelSlide = false;     ///< on a sliding wall; nothing hurts him, as during a round kick
    int m_nSlidingWall = -1;         ///< at which he was last; none once he has left it
    float m_fProtectedTime = 0;      ///< seconds left of both
    int m_nRoundKickWeapon = -1;     ///< weapon id
    float m_fRoundKickGauge = 0;     ///< follows the points of `m_Boost`
    float m_fRoundKickCost = 10000.0f;
    float m_fRoundKickAngle = 0;  ///< this and the next five stand in this order in host table 68
    float m_fRoundKickRange = 0;
    float m_fRoundKickDamage = 0;
    float m_fKnockDistance = 0;
    float m_fKnockAngle = 0;
    float m_fKnockHeight = 0;
    int m_nRoundKickHits = 0;

    // --- Objects of levels and modes. Bodies: mode_objects.cpp, boss_requests.cpp, soccer.cpp, vvip.cpp

    void OnTrigger(MessageReader message, std::uint32_t objectMessage);
    void OnInitMountedWeapon(const GAMEPROTO_CS_INIT_MOUNTED_WEAPON_REQ& request);
    void OnUseMountedWeapon(const GAMEPROTO_CS_MOUNTED_WEAPON_SITE_REQ& request);
    void OnReleaseMountedWeapon();
    void OnRappelInteractive(const GAMEPROTO_CS_RAPPEL_INTERACTIVE_REQ& request);
    void OnRappelVelAndRot(const GAMEPROTO_CS_RAPPEL_VELANDROT& request);
    void NoteWhetherHeLeftTheWall();  ///< at each report of his place
    void OnEndSlidingWall(const GAMEPROTO_CS_END_SLIDINGWALL& request);
    void OnInterruptSkill(const GAMEPROTO_CS_INTERRUPT_SKILL_REQ& request);
    void OnEndSkill(const GAMEPROTO_SC_ENDSKILL_REQ& request);
    void OnPassiveWeaknessDestroy(const GAMEPROTO_SC_PASSIVEWEAKNESS_DESTORY_REQ& request);
    void OnCatapultSocket(const GAMEPROTO_CS_CATAPULT_SOCKET& request);
    void OnFragmenSocket(const GAMEPROTO_CS_FRAGMEN_SOCKET& request);
    void OnEventCatapultSocket(const GAMEPROTO_CS_GET_EVENT_SOCKET& request);
    void OnFragmenCatapultBoom(const GAMEPROTO_CS_FRAGMEN_CATAPULT_BOOM& request);
    void OnBossDive(const GAMEPROTO_SC_ZUMABOSS_DODIVE_REQ& request);
    void OnBossDestroyObject(const GAMEPROTO_SC_ZUMABOSS_DESTROYOBJECT_REQ& request);
    virtual bool Slot162(MessageReader /*message*/) { return true; }  ///< decoys; for the boss arena
    void OnHoldPunchDamage(MessageReader message);
    void OnAttachSensor(const GAMEPROTO_CS_SPECIALWEAPON_ATTACHSENSOR& request);

    void OnCreateSoccerBall();
    void OnSoccerPickUpBall(const GAMEPROTO_CS_SOCCER_PICKUP_BALL& request);
    void OnSoccerDropBall(const GAMEPROTO_CS_SOCCER_DROP_BALL& request);
    void OnSoccerMoveBall(const GAMEPROTO_CS_SOCCER_DROP_BALL_MOVE_POS& request);
    void OnSoccerBallRests(const GAMEPROTO_CS_SOCCER_DROP_BALL_LAST_POS& request);
    void OnSoccerGoal(const GAMEPROTO_CS_SOCCER_BALLGOAL_IN& request);

    void OnVvipScan(const GAMEPROTO_CS_VVIP_SCAN& request);
    void OnVvipThere(const GAMEPROTO_CS_VVIP_THERE& request);
    int GetVvipScanLimit();
    std::uint32_t GetVvipScanWindow();      ///< ms
    std::uint32_t GetVvipMarkerInterval();  ///< ms

    // --- Computer players and monsters that this client drives or asks for. Bodies: ai_host.cpp,
    // monster_requests.cpp

    CCharacter* FindDriven(int slot) const;  ///< null unless it is a computer player, and this client drives them
    void OnAIVelAndRot(const GAMEPROTO_CS_AI_VELANDROT& request);
    void OnAIAnim(const GAMEPROTO_CS_AI_ANIM& request);
    void OnAIChangeWeapon(const GAMEPROTO_CS_AI_REQ_CHANGEWEAPON& request);
    void OnAIGunDirRot(const GAMEPROTO_CS_AI_GUNDIRROT& request);
    void OnAIClientFire(const GAMEPROTO_CS_AI_CLIENTFIRE& request);
    void OnAIAmmoReload(const GAMEPROTO_CS_AI_AMMORELOAD& request);
    void OnAIDamage(const GAMEPROTO_CS_AI_DAMAGE& request);
    void OnAIBuyWeapon(const GAMEPROTO_CS_AI_BUYWEAPON& request);
    void OnAIAddReq(const GAMEPROTO_CS_AI_REQ& request);
    void OnAIBurrowSiteReq(MessageReader message);
    void OnAICompensationReload();
    void ApplySlowToAI(const GAMEPROTO_CS_SET_SLOW_AI& request);
    void OnMoveAIToCamera(const GAMEPROTO_CS_MOVEAI_TOCAMERA& request);
    void OnAIForcePos(const GAMEPROTO_CS_AI_DEAD_POS& request);
    void OnAICollision(const GAMEPROTO_CS_AI_COLLISION& request);
    void OnCutSceneStop(const GAMEPROTO_SC_AI_CUT_SCENE_ALLSTOP_FLAG& request);
    void OnAICombineAck(MessageReader message);

    std::vector<ReqAIData> m_PendingAIRequests;  ///< oldest first; the update answers them
    int m_nCutSceneAck = -1;                     ///< byte of the latest acknowledgement, -1 for none

    // --- Kept here for the Wave modes

    TechCardRecord m_TechCard;
    int m_nTechCardUses = 0;
    int m_nWaveKills = 0;
};

/// Fills the score board. The spectator feed passes null and gets no ace. Body: notices.cpp
void BuildScoreTable(GAMEPROTO_SC_ALLSCORES& board, CPlayerObj* asker);

/// The rule's replacement for a weapon, or the weapon itself. Body: bag_change.cpp
std::uint16_t ConvertWeaponIdForRule(std::uint16_t weaponId, bool keep);

/// Body: weapon_change.cpp
bool IsWeaponAllowedInGhostMatch(std::uint16_t weaponId);

/// Tells the client how often to report its ping; true when it shall. Body: join.cpp
bool SendPingSet(CPlayerObj* player);

/// One line into the day's file. Body: integrity.cpp
void WriteDamageValidCheckLog(std::string_view text);
