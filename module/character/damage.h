// A hit on its way from whoever causes it to its victim, and what a fatal one tells the dying.
#pragma once

#include "engine/message.h"
#include "engine/types.h"
#include "shell/numbers.h"

#include <cstdint>

struct WeaponBute;

/// The head, as a client reports it.
constexpr bool IsHeadNode(int hitNode) { return hitNode == 1 || hitNode == 2; }

/// Kinds of blows (`DamageStruct::m_nAttackKind`), as far as the code asks for them.
enum AttackKind : int {
    kFirstBlow = 0,
    kSecondBlow = 1,
    kBigShot = 3,  ///< see IsBigShot
    kBrokenNeckAttack = 7,
    kSelectedBlow = 8,  ///< what a blow of some weapons is instead
    kLinkedBlow = 9,
    kEnergyReleaseAttack = 13,
    kKickAttack = 46,
};
constexpr bool IsBigShot(int attackKind) { return attackKind >= kBigShot && attackKind <= 5; }

/// One hit. It travels as kObjectMessageDamage; who deals it is the sender of that message.
struct DamageStruct {
    LTVector m_vSourcePos;      ///< where it comes from; the sender's position replaces it when there is a sender
    float m_fDamageAmount = 0;  ///< points of health, or percent of a flash
    std::uint16_t m_tWeaponType = kNoWeapon;  ///< weapon id
    std::int32_t m_eDamageType = 0;           ///< a DamageType
    std::int32_t m_nHitNode = 0;              ///< part of the body
    bool m_bNoDamageNotice = false;           ///< the victim's client isn't told
    bool m_bNoHitEffects = false;             ///< accessories and the round manager's hit effects stay out of it
    bool m_bKnifeAttack = false;
    std::int32_t m_nAttackKind = -1;    ///< an AttackKind; none arrives as 255
    std::uint8_t m_bVVIPCritical = 0;   ///< the shot may carry the attacker's critical rate
    bool m_bFirstHit = false;           ///< first hit of a shot whose item effect applied
    bool m_bSubWeaponShot = false;      ///< fired by the second part of a weapon
    std::uint8_t m_nAttackVariant = 0;  ///< as the shot's client has it
    std::uint8_t m_nBurstCount = 1;     ///< the same
    bool m_bReportOnDeath = false;      ///< goes into the death message if this hit kills

    // Not sent: for the object that deals or takes the hit.
    bool m_bShowHit = true;          ///< Wave: the attacker's client sees the hit
    std::uint8_t m_nNoticeShot = 0;  ///< attack kind of a player's shot
    std::uint16_t m_nNoticeAmount = 0;
    std::uint8_t m_nNoticeKind = 0;
    bool m_bNoticeMark = false;
    std::uint32_t m_nNoticeFlags = 0;

    /// The victim takes it within the call. Outside the Wave modes only a forced hit reaches a victim that can't be
    /// damaged now. `sender` may be null. False when nothing was sent.
    bool Send(HOBJECT sender, HOBJECT victim, bool forced = false) const;
    /// From an object message whose number has been read.
    void ReadFromMessage(MessageReader message);
};

/// What the dying learns of the hit that killed it.
struct DeathBlow {
    const WeaponBute* m_pWeapon = nullptr;  ///< null without a weapon
    std::int32_t m_nHitNode = 0;
    std::int32_t m_nDamage = 0;
    bool m_bKnifeAttack = false;
    bool m_bNoHitEffects = false;
    std::int32_t m_nAttackKind = -1;
    std::int32_t m_nDamageType = 0;
    bool m_bSubWeaponShot = false;
};

/// Hurts or blinds everything in a sphere, the less the further away it is.
struct RadiusDamage {
    HOBJECT m_hSender;  ///< may be null
    LTVector m_vCenter;
    float m_fRadius = 0;
    float m_fDamage = 0;  ///< at the centre; a flash needs none
    bool m_bFlashMode = false;
    std::uint16_t m_tWeaponType = kNoWeapon;
    bool m_bIncludePlayers = false;

    /// False when the sphere is empty.
    bool Apply() const;
};

/// Whether a hit that isn't forced may reach the victim: a player's character must be known to the clients.
bool IsDamageableTarget(HOBJECT victim);

/// False while the round's start protects everybody; the refused hit is logged.
bool CheckTeamMatchDamageGuard(HOBJECT sender, const DamageStruct& hit);
