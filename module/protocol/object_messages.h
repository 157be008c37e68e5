// Messages between game objects: their numbers, and what they carry. They have nothing to do with client messages.
//
//     TellRule(Pack(kObjectMessageCoreAdded), m_hObject);                      // a number alone
//     TellRule(Pack(CoreDamageMessage{.m_nDamage = 50}), m_hObject);           // one with fields
//     g_pServer->SendToObject(Pack(FuelOfferNotice{.m_nFuel = 20}), m_hObject, structure);
//
// The receiver reads the number, always in 32 bits, and what it wants of the rest:
//
//     switch (body.ReadBits(32)) {
//         case kObjectMessageCoreDamage: AddDamage(Unpack<CoreDamageMessage>(body).m_nDamage); break;
//         case kObjectMessageNotice: OnNotice(sender, body); break;  // there the code comes first, also in 32 bits
//     }
//
// kObjectMessageName carries a NameMessage, and kNoticeName a NameNotice, if one stands below. Some old messages have
// their layout beside the number instead: a number behind a field is its bits, H an object. The sender is an argument
// of SendToObject and no field. What goes to the round manager reaches the game rule.
#pragma once

#include "engine/message.h"
#include "engine/types.h"
#include "protocol/message_fields.h"
#include "shell/numbers.h"

#include <cstdint>

enum ObjectMessage : std::uint32_t {
    kObjectMessageDamage = 1,        ///< the damage record; to the AI event object: a breakable's state 32
    kObjectMessageKill = 2,          ///< to the killer: KillRecord, see character/kill_record.h
    kObjectMessageReset = 3,         ///< the round starts: nothing. Between breakable links: 18 or 19 in 32
    kObjectMessageStateRequest = 4,  ///< the state goes to the sender's client alone
    kObjectMessageUse = 5,      ///< door: state 8 (1 opens, 2 closes); trigger, mount: 1; light, switch: nothing (on)
    kObjectMessageRelease = 6,  ///< trigger: 1; mount: ammunition 16; light, switch: nothing (off)
    kObjectMessageDisableTrigger = 7,
    kObjectMessageEnableTrigger = 8,
    kObjectMessageToggleSwitch = 9,     ///< light, switch
    kObjectMessageColor = 11,           ///< red 8, green 8, blue 8
    kObjectMessageSnapDoor = 12,        ///< yes 1
    kObjectMessageMultiKill = 13,       ///< shooter H, kills 8
    kObjectMessageTellParentDoor = 14,  ///< 0 in 32, state 8
    kObjectMessageWeaponTouched = 14,   ///< to a spy player: 1 in 32, weapon handle 16, weapon id 16
    kObjectMessageFollowDoor = 15,      ///< 0 in 32, state 8; mount: nothing (starts its updates)
    kObjectMessageLinkDoor = 16,        ///< the sender wants to hear of the door
    kObjectMessageSetOwner = 17,        ///< breakable links
    kObjectMessageDisable = 18,         ///< mounts; breakable links break
    kObjectMessageEnable = 19,          ///< mounts: the team that a mortar serves 8; breakable links are restored
    kObjectMessageOn = 20,              ///< effects; a sprinkler goes off by this and on by 3
    kObjectMessageOff = 21,             ///< effects
    kObjectMessageToggle = 22,          ///< effects
    kObjectMessageAILevel = 23,
    kObjectMessageAIDied = 24,
    kObjectMessageDamageSiteOn = 25,
    kObjectMessageDamageSiteOff = 26,
    kObjectMessageDamageSiteOnFor = 27,
    kObjectMessagePlayCamera = 28,
    kObjectMessageDestroyed = 29,  ///< to a breakable: be destroyed; from it: it was
    kObjectMessageArm = 30,        ///< breakables
    kObjectMessageSkillStarted = 31,
    kObjectMessageSkillEnded = 32,
    kObjectMessageGroupCreated = 33,
    kObjectMessageAIKindDied = 34,
    kObjectMessageDamageableOff = 35,  ///< breakables
    kObjectMessageDamageableOn = 36,   ///< breakables
    kObjectMessageSendState = 37,      ///< breakables, to all clients
    kObjectMessageCreepVolume = 38,    ///< volume H
    kObjectMessageCreepEntered = 39,   ///< volume H, or nothing
    kObjectMessageCreepLeft = 40,      ///< volume H, or nothing
    kObjectMessageTargetGone = 41,
    kObjectMessageScoreEnded = 47,
    kObjectMessageStructureAdded = 48,  ///< own H, which nobody reads
    kObjectMessageStructureGone = 49,
    kObjectMessageTeamPoints = 50,         ///< team 8, points 8
    kObjectMessageOpenCamp = 51,           ///< team 8
    kObjectMessageOpenCampFor = 52,        ///< team 8, player slot 32 (8 are read)
    kObjectMessageAttackAreaEntered = 55,  ///< two texts
    kObjectMessageAttackAreaLeft = 56,
    kObjectMessageCheckpointAdded = 57,
    kObjectMessageFinishLine = 58,
    kObjectMessageCheckpoint = 59,
    kObjectMessageBurrowSite = 60,
    kObjectMessageSkyBox = 61,
    kObjectMessageCourseSpeed = 62,
    kObjectMessageDeathReport = 63,
    kObjectMessageKnockDown = 64,  ///< to the attacker: KillRecord::KnockDownFields
    kObjectMessageDebuff = 65,
    kObjectMessageScoreTable = 66,  ///< player H
    kObjectMessageJumpStandAdded = 67,
    kObjectMessageAIPhase = 68,
    kObjectMessageNavigationPoint = 71,
    kObjectMessageActObject = 72,
    kObjectMessageMonsterDied = 75,
    kObjectMessageCoreDamage = 78,
    kObjectMessageCoreState = 79,
    kObjectMessageCoreAdded = 80,
    kObjectMessagePlacedWeaponGone = 81,
    kObjectMessageJump = 82,
    kObjectMessageFinishReached = 83,
    kObjectMessageFence = 84,
    kObjectMessageWayPointAdded = 86,
    kObjectMessageStartPointAdded = 87,
    kObjectMessageTakeTower = 88,
    kObjectMessageFireTower = 89,
    kObjectMessageLeaveTower = 90,
    kObjectMessageTowerLeft = 91,
    kObjectMessageTowerClient = 92,
    kObjectMessagePathPointAdded = 94,
    kObjectMessageNextCore = 95,
    kObjectMessageMonsterAnnounced = 96,
    kObjectMessageRespawnPointAdded = 97,
    kObjectMessageEliteKilled = 98,
    kObjectMessageHunterBoxItem = 99,
    kObjectMessageLift = 100,
    kObjectMessageLiftHook = 101,
    kObjectMessageLiftDoor = 102,
    kObjectMessageNotice = 103,  ///< code 32, then what the code carries
    kObjectMessageWeaponInHand = 104,
    kObjectMessageGasLanded = 105,
    kObjectMessageEventVolume = 107,
    kObjectMessageWallCoreAdded = 108,
    kObjectMessageWallCoreGone = 109,
    kObjectMessageWallCoreHit = 110,
    kObjectMessageAI3JumpStandAdded = 111,
    kObjectMessageLaunchMissile = 112,
    kObjectMessageTowerOpensStand = 113,
    kObjectMessageMissionState = 114,
    kObjectMessageMatchStart = 115,  ///< to what hears of rounds: whatever events have changed is as the level has it
    kObjectMessageDoorOpens = 2001,
    kObjectMessageDoorCloses = 2002,
};

/// The code behind kObjectMessageNotice.
enum Notice : std::uint32_t {
    kNoticeOwnerGone = 1,
    kNoticePartLost = 2,
    kNoticeScriptsReloaded = 3,
    kNoticePlacedWeaponHidden = 4,
    kNoticePlacedWeaponPickedUp = 5,
    kNoticeFuelOffer = 6,
    kNoticeFuelReply = 7,
    kNoticeFuelAreaEntered = 8,
    kNoticeFuelAreaLeft = 9,
    kNoticeSwitchOff = 10,
    kNoticeLevel = 11,
    kNoticeSpecialWeapon = 13,
    kNoticeTowerTaken = 14,
    kNoticeStageChange = 15,
    kNoticeCoreDamage = 16,
    kNoticeAttackBonus = 17,
    kNoticeFuelRate = 19,
    kNoticeDefenceWeaponExpired = 21,
    kNoticeFuelReset = 22,
    kNoticePenguin = 23,
    kNoticeDamageRideTowers = 25,
};

// --- What the messages carry. Indices and kinds are those of monsters; m_nPlayer is a player slot.

/// A level begins. To the round manager: it ends; the level then only counts from characters.
struct AILevelMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageAILevel;

    std::int32_t m_nLevel = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nLevel, 32);
    }
};

struct DamageSiteOnForMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageDamageSiteOnFor;

    float m_fSeconds = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fSeconds);
    }
};

struct PlayCameraMessage {
    static constexpr ObjectMessage kNumber = kObjectMessagePlayCamera;

    std::int32_t m_nRecord = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nRecord, 32);
    }
};

struct SkillStartedMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageSkillStarted;

    std::int32_t m_nSkill = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSkill, 32);
    }
};

struct SkillEndedMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageSkillEnded;

    std::int32_t m_nSkill = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSkill, 32);
    }
};

/// The last monster of a control row has come.
struct GroupCreatedMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageGroupCreated;

    std::int32_t m_nControlKey = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nControlKey, 32);
    }
};

struct AIKindDiedMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageAIKindDied;

    std::int32_t m_nAIKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIKind, 32);
    }
};

struct TargetGoneMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageTargetGone;

    HOBJECT m_hTarget;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hTarget);
    }
};

/// From the racer to the round manager. The AI event object gets the number alone.
struct CheckpointMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageCheckpoint;

    std::int32_t m_nBonus = 0;
    HOBJECT m_hVolume;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nBonus, 32);
        ar.Object(m_hVolume);
    }
};

struct BurrowSiteMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageBurrowSite;

    std::int32_t m_nSite = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nSite, 32);
    }
};

/// From the racer.
struct SkyBoxMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageSkyBox;

    std::int32_t m_nIndex = 0;
    MessageText<63> m_PostProcessor;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nIndex, 32);
        ar.Text(m_PostProcessor);
    }
};

/// From the racer.
struct CourseSpeedMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageCourseSpeed;

    float m_fSpeed = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fSpeed);
    }
};

/// From each fighter that dies, monsters too, to the round manager.
struct DeathReportMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageDeathReport;

    HOBJECT m_hKiller;
    std::uint16_t m_nWeaponId = kNoWeapon;
    std::int32_t m_nHitNode = 0;
    std::int32_t m_nDamage = 0;
    bool m_bKnifeAttack = false;
    bool m_bNoHitEffects = false;
    std::int32_t m_nDamageType = 0;
    std::uint8_t m_nAttackKind = 0;
    bool m_bSubWeaponShot = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hKiller);
        ar.Bits(m_nWeaponId, 16);
        ar.Bits(m_nHitNode, 32);
        ar.Bits(m_nDamage, 32);
        ar.Flag(m_bKnifeAttack);
        ar.Flag(m_bNoHitEffects);
        ar.Bits(m_nDamageType, 32);
        ar.Bits(m_nAttackKind, 8);
        ar.Flag(m_bSubWeaponShot);
    }
};

struct DebuffMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageDebuff;

    bool m_bOn = false;
    std::uint16_t m_nKind = 0;
    float m_fValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bOn);
        ar.Bits(m_nKind, 16);
        ar.Float(m_fValue);
    }
};

/// From a boss to the round manager.
struct AIPhaseMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageAIPhase;

    std::int32_t m_nPhase = 0;
    std::int32_t m_nAIKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPhase, 32);
        ar.Bits(m_nAIKind, 32);
    }
};

/// Once from each monster to the round manager; the rule reads it in OnAIDeathMessage.
struct MonsterDiedMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageMonsterDied;

    HOBJECT m_hKiller;
    bool m_bAtFinish = false;
    bool m_bSpecialKill = false;
    std::int32_t m_nAIIndex = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hKiller);
        ar.Flag(m_bAtFinish);
        ar.Flag(m_bSpecialKill);
        ar.Bits(m_nAIIndex, 32);
    }
};

/// To the round manager: a monster has reached the core.
struct CoreDamageMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageCoreDamage;

    std::int32_t m_nDamage = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nDamage, 32);
    }
};

/// From the rule to the core.
struct CoreStateMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageCoreState;

    std::int32_t m_nState = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nState, 32);
    }
};

/// To the round manager.
struct CoreAddedMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageCoreAdded;

    bool m_bWithdrawn = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Flag(m_bWithdrawn);
    }
};

/// From a jump volume to the monster that enters it.
struct JumpMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageJump;

    LTVector m_vPosition;
    LTVector m_vDims;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPosition);
        ar.Raw(m_vDims);
    }
};

/// From a trigger volume to its fence.
struct FenceMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageFence;

    HOBJECT m_hMonster;
    bool m_bEntered = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hMonster);
        ar.Flag(m_bEntered);
    }
};

/// From the player to the core whose tower he has.
struct FireTowerMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageFireTower;

    LTVector m_vPoint;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPoint);
    }
};

/// To the core: a client has come or left.
struct TowerClientMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageTowerClient;

    HCLIENT m_hClient;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_hClient.id, 32);
    }
};

/// To the round manager: the clients know the monster now.
struct MonsterAnnouncedMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageMonsterAnnounced;

    std::int32_t m_nAIIndex = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
    }
};

/// From the monster to the round manager.
struct EliteKilledMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageEliteKilled;

    HOBJECT m_hKiller;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hKiller);
    }
};

struct HunterBoxItemMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageHunterBoxItem;

    std::uint16_t m_nItem = 0;
    std::int32_t m_nValue = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nItem, 16);
        ar.Bits(m_nValue, 32);
    }
};

/// To the lift. From it, when it comes into the level, the number alone.
struct LiftMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageLift;

    std::int32_t m_nState = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nState, 32);
    }
};

/// To the round manager.
struct WeaponInHandMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageWeaponInHand;

    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint16_t m_nWeaponId = kNoWeapon;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nWeaponId, 16);
    }
};

struct GasLandedMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageGasLanded;

    LTVector m_vPoint;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Raw(m_vPoint);
    }
};

/// To the round manager: a player has entered an AI3EventVolume.
struct EventVolumeMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageEventVolume;

    std::int32_t m_nPlayer = -1;
    std::int32_t m_nVolume = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 32);
        ar.Bits(m_nVolume, 32);
    }
};

/// To the round manager.
struct WallCoreAddedMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageWallCoreAdded;

    std::uint16_t m_nKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 16);
    }
};

/// To the round manager.
struct WallCoreGoneMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageWallCoreGone;

    std::uint16_t m_nKind = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nKind, 16);
    }
};

/// To the round manager: a missile starts.
struct LaunchMissileMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageLaunchMissile;

    std::uint8_t m_nOwner = kNoPlayer;
    std::int32_t m_nKind = 2;
    std::int32_t m_nTargetIndex = -1;
    LTVector m_vStart;
    LTVector m_vTarget;
    LTRotation m_rRotation;
    float m_fValue1 = 0;
    float m_fValue2 = 0;
    std::int32_t m_nDamage = 0;
    float m_fRadius = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nOwner, 8);
        ar.Bits(m_nKind, 32);
        ar.Bits(m_nTargetIndex, 32);
        ar.Raw(m_vStart);
        ar.Raw(m_vTarget);
        ar.Raw(m_rRotation);
        ar.Float(m_fValue1);
        ar.Float(m_fValue2);
        ar.Bits(m_nDamage, 32);
        ar.Float(m_fRadius);
    }
};

/// To the round manager: who takes this ride tower opens a jump stand.
struct TowerOpensStandMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageTowerOpensStand;

    std::int32_t m_nStand = 0;
    std::uint8_t m_nPlayer = kNoPlayer;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nStand, 32);
        ar.Bits(m_nPlayer, 8);
    }
};

/// To the round manager.
struct MissionStateMessage {
    static constexpr ObjectMessage kNumber = kObjectMessageMissionState;

    std::uint8_t m_nMission = 0;
    std::uint8_t m_nState = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nMission, 8);
        ar.Bits(m_nState, 8);
    }
};

// --- What notices carry, behind their code

/// From a part to its owner.
struct PartLostNotice {
    static constexpr Notice kNumber = kNoticePartLost;

    std::int32_t m_nAIIndex = -1;
    std::int32_t m_nPart = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
        ar.Bits(m_nPart, 32);
    }
};

/// From the player to a structure.
struct FuelOfferNotice {
    static constexpr Notice kNumber = kNoticeFuelOffer;

    std::int32_t m_nFuel = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nFuel, 32);
    }
};

/// From the structure back to the player. He pays only when it was accepted and the amount is above 0.
struct FuelReplyNotice {
    static constexpr Notice kNumber = kNoticeFuelReply;

    std::int32_t m_nFuel = 0;
    bool m_bAccepted = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nFuel, 32);
        ar.Flag(m_bAccepted);
    }
};

/// From a fuel charge area to the player. When he leaves it, the code alone.
struct FuelAreaEnteredNotice {
    static constexpr Notice kNumber = kNoticeFuelAreaEntered;

    HOBJECT m_hStructure;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hStructure);
    }
};

/// To a structure: its time is over. To the round manager: this tower is free again.
struct SwitchOffNotice {
    static constexpr Notice kNumber = kNoticeSwitchOff;

    HOBJECT m_hTower;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Object(m_hTower);
    }
};

/// From the rule to its sub-systems.
struct LevelNotice {
    static constexpr Notice kNumber = kNoticeLevel;

    std::int32_t m_nLevel = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nLevel, 32);
    }
};

/// To the round manager: who has a special weapon now, or none (the fields of MSG_SC_SPECIALWEAPON).
struct SpecialWeaponNotice {
    static constexpr Notice kNumber = kNoticeSpecialWeapon;

    std::uint8_t m_nPlayer = kNoPlayer;
    std::uint8_t m_nKind = 0;
    std::uint8_t m_nCode = 255;
    bool m_bAmmoLimited = false;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nPlayer, 8);
        ar.Bits(m_nKind, 8);
        ar.Bits(m_nCode, 8);
        ar.Flag(m_bAmmoLimited);
    }
};

/// From the rule to its sub-systems: the change is over.
struct StageChangeNotice {
    static constexpr Notice kNumber = kNoticeStageChange;

    std::int32_t m_nRound = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nRound, 32);
    }
};

/// From the rule to its sub-systems: this hit, all hits, and how many the core stands.
struct CoreDamageNotice {
    static constexpr Notice kNumber = kNoticeCoreDamage;

    std::int32_t m_nDamage = 0;
    std::int32_t m_nTotal = 0;
    std::int32_t m_nLimit = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nDamage, 32);
        ar.Bits(m_nTotal, 32);
        ar.Bits(m_nLimit, 32);
    }
};

/// To CAIFuelAutoCharging.
struct FuelRateNotice {
    static constexpr Notice kNumber = kNoticeFuelRate;

    float m_fSeconds = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Float(m_fSeconds);
    }
};

/// To the round manager: the target of the bonus stage.
struct PenguinNotice {
    static constexpr Notice kNumber = kNoticePenguin;

    std::int32_t m_nAIIndex = -1;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nAIIndex, 32);
    }
};

/// From a boss to the round manager.
struct DamageRideTowersNotice {
    static constexpr Notice kNumber = kNoticeDamageRideTowers;

    std::int32_t m_nDamage = 0;

    template <class Archive>
    void Fields(Archive& ar) {
        ar.Bits(m_nDamage, 32);
    }
};

// --- Writing and reading

/// A message without fields. The old ones write theirs behind it.
inline MessageWriter Pack(ObjectMessage number) {
    MessageWriter message;
    message.WriteBits(number, 32);
    return message;
}
inline MessageWriter Pack(Notice code) {
    MessageWriter message = Pack(kObjectMessageNotice);
    message.WriteBits(code, 32);
    return message;
}

/// A message with all its fields.
template <class Message>
requires requires { Message::kNumber; }
MessageWriter Pack(Message fields) {
    MessageWriter message = Pack(Message::kNumber);
    FieldWriter ar(message);
    fields.Fields(ar);
    return message;
}

/// The fields of a message whose number has been read, and of a notice also its code.
template <class Message>
Message Unpack(MessageReader message) {
    Message fields;
    FieldReader ar(message);
    fields.Fields(ar);
    return fields;
}
