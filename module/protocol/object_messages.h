// Messages between game objects: their numbers, and what follows each. A number behind a field is its bits, H an object
// (WriteObject), 96 and 128 raw vectors and rotations. The sender is an argument of SendToObject and no field. What
// goes to the round manager reaches the game rule. These numbers have nothing to do with those of client messages.
//
//     g_pServer->SendToObject(Pack(kObjectMessageOn), m_hObject, target);
#pragma once

#include "engine/message.h"

#include <cstdint>

/// These travel in 32 bits.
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
    kObjectMessageEnable = 19,          ///< mounts; breakable links are restored
    kObjectMessageOn = 20,              ///< effects; a sprinkler goes off by this and on by 3
    kObjectMessageOff = 21,             ///< effects
    kObjectMessageToggle = 22,          ///< effects
    kObjectMessageAILevel = 23,  ///< level 32: it begins. To the round manager: it ends; a level only from characters
    kObjectMessageAIDied = 24,
    kObjectMessageDamageSiteOn = 25,
    kObjectMessageDamageSiteOff = 26,
    kObjectMessageDamageSiteOnFor = 27,  ///< seconds, float 32
    kObjectMessagePlayCamera = 28,       ///< record number 32
    kObjectMessageDestroyed = 29,        ///< to a breakable: be destroyed; from it: it was
    kObjectMessageArm = 30,              ///< breakables
    kObjectMessageSkillStarted = 31,     ///< skill type 32
    kObjectMessageSkillEnded = 32,       ///< skill type 32
    kObjectMessageGroupCreated = 33,     ///< control key 32
    kObjectMessageAIKindDied = 34,       ///< AI kind 32
    kObjectMessageDamageableOff = 35,    ///< breakables
    kObjectMessageDamageableOn = 36,     ///< breakables
    kObjectMessageSendState = 37,        ///< breakables, to all clients
    kObjectMessageCreepVolume = 38,      ///< volume H
    kObjectMessageCreepEntered = 39,     ///< volume H, or nothing
    kObjectMessageCreepLeft = 40,        ///< volume H, or nothing
    kObjectMessageTargetGone = 41,       ///< H
    kObjectMessageScoreEnded = 47,
    kObjectMessageStructureAdded = 48,  ///< own H, which nobody reads
    kObjectMessageStructureGone = 49,
    kObjectMessageTeamPoints = 50,         ///< team 8, points 8
    kObjectMessageOpenCamp = 51,           ///< team 8
    kObjectMessageOpenCampFor = 52,        ///< team 8, player slot 32 (8 are read)
    kObjectMessageAttackAreaEntered = 55,  ///< two texts
    kObjectMessageAttackAreaLeft = 56,
    kObjectMessageBurrowSite = 60,  ///< site 32
    kObjectMessageKnockDown = 64,   ///< to the attacker: KillRecord::KnockDownFields
    kObjectMessageDebuff = 65,      ///< on 1, kind 16, value float 32
    kObjectMessageScoreTable = 66,  ///< player H
    kObjectMessageNavigationPoint = 71,
    kObjectMessageActObject = 72,
    kObjectMessageDoorOpens = 2001,
    kObjectMessageDoorCloses = 2002,
};

/// These travel in 16 bits. Whoever takes both kinds reads 16 bits first: they also find a number of the other kind,
/// whose fields begin 16 bits later.
enum ShortObjectMessage : std::uint16_t {
    kObjectMessageCheckpointAdded = 57,
    kObjectMessageFinishLine = 58,
    kObjectMessageCheckpoint = 59,   ///< to the round manager: bonus 32, volume H; to the AI event object: nothing
    kObjectMessageSkyBox = 61,       ///< index 32, name 8 a letter, no end mark
    kObjectMessageCourseSpeed = 62,  ///< float 32
    /// killer H, weapon id 16, hit node 32, damage 32, knife 1, no hit effects 1, damage type 32, attack kind 8,
    /// sub-weapon 1
    kObjectMessageDeathReport = 63,
    kObjectMessageJumpStandAdded = 67,
    kObjectMessageAIPhase = 68,      ///< phase 32, AI kind 32
    kObjectMessageMonsterDied = 75,  ///< killer H, at the finish 1, special kill 1, AI index 32
    kObjectMessageCoreDamage = 78,   ///< damage 32
    kObjectMessageCoreState = 79,    ///< state 32
    kObjectMessageCoreAdded = 80,    ///< withdrawn 1
    kObjectMessagePlacedWeaponGone = 81,
    kObjectMessageJump = 82,  ///< volume's position 96, half extents 96
    kObjectMessageFinishReached = 83,
    kObjectMessageFence = 84,  ///< monster H, entered 1
    kObjectMessageWayPointAdded = 86,
    kObjectMessageStartPointAdded = 87,
    kObjectMessageTakeTower = 88,
    kObjectMessageFireTower = 89,  ///< point 96
    kObjectMessageLeaveTower = 90,
    kObjectMessageTowerLeft = 91,
    kObjectMessageTowerClient = 92,  ///< client 32
    kObjectMessagePathPointAdded = 94,
    kObjectMessageNextCore = 95,
    kObjectMessageMonsterAnnounced = 96,  ///< AI index 32
    kObjectMessageRespawnPointAdded = 97,
    kObjectMessageEliteKilled = 98,    ///< killer H
    kObjectMessageHunterBoxItem = 99,  ///< item 16, value 32
    kObjectMessageLift = 100,          ///< to the lift: state 32; from it: nothing
    kObjectMessageLiftHook = 101,
    kObjectMessageLiftDoor = 102,
    kObjectMessageNotice = 103,         ///< code 32, then what the code carries
    kObjectMessageWeaponInHand = 104,   ///< player slot 8, weapon id 16
    kObjectMessageGasLanded = 105,      ///< point 96
    kObjectMessageEventVolume = 107,    ///< player slot 32, volume index 32
    kObjectMessageWallCoreAdded = 108,  ///< kind 16
    kObjectMessageWallCoreGone = 109,   ///< kind 16
    kObjectMessageWallCoreHit = 110,
    kObjectMessageAI3JumpStandAdded = 111,
    /// 0 in 32, owner 8, kind 32, target's AI index 32, start 96, aim 96, rotation 128, two floats 32, damage 32,
    /// radius float 32
    kObjectMessageLaunchMissile = 112,
    kObjectMessageTowerOpensStand = 113,  ///< stand index 32, player slot 8
    kObjectMessageMissionState = 114,     ///< mission 8, state 8
};

/// The code behind kObjectMessageNotice.
enum Notice : std::uint32_t {
    kNoticeOwnerGone = 1,
    kNoticePartLost = 2,  ///< AI index 32, part id 32
    kNoticeScriptsReloaded = 3,
    kNoticePlacedWeaponHidden = 4,
    kNoticePlacedWeaponPickedUp = 5,
    kNoticeFuelOffer = 6,        ///< fuel 32
    kNoticeFuelReply = 7,        ///< fuel 32, accepted 1
    kNoticeFuelAreaEntered = 8,  ///< structure H
    kNoticeFuelAreaLeft = 9,
    kNoticeSwitchOff = 10,      ///< to a structure: nothing; to the round manager: the tower H that is free
    kNoticeLevel = 11,          ///< level 32
    kNoticeSpecialWeapon = 13,  ///< player slot 8, kind 8, code 8, limited 1
    kNoticeTowerTaken = 14,
    kNoticeStageChange = 15,  ///< round 32
    kNoticeCoreDamage = 16,   ///< damage 32, in all 32, limit 32
    kNoticeAttackBonus = 17,
    kNoticeFuelRate = 19,  ///< rate float 32
    kNoticeDefenceWeaponExpired = 21,
    kNoticeFuelReset = 22,
    kNoticePenguin = 23,           ///< AI index 32
    kNoticeDamageRideTowers = 25,  ///< damage 32
};

/// Each begins a message; the fields are written behind it.
inline MessageWriter Pack(ObjectMessage number) {
    MessageWriter message;
    message.WriteBits(number, 32);
    return message;
}
inline MessageWriter Pack(ShortObjectMessage number) {
    MessageWriter message;
    message.WriteBits(number, 16);
    return message;
}
inline MessageWriter Pack(Notice code) {
    MessageWriter message = Pack(kObjectMessageNotice);
    message.WriteBits(code, 32);
    return message;
}
