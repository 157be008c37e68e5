// Mutants: how a player becomes one, changes his kind, and what his client says about it.

#include "protocol/nano.h"
#include "character/achievements.h"
#include "character/character_mgr.h"
#include "character/lookups.h"
#include "cheat/checks.h"
#include "data/character_type.h"
#include "data/item_abilities.h"
#include "data/nano_character_bute.h"
#include "player/player_obj.h"
#include "protocol/notices.h"
#include "protocol/player_requests.h"
#include "protocol/presence.h"
#include "protocol/roles.h"
#include "protocol/round.h"
#include "protocol/skills.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <array>
#include <cmath>

namespace {

constexpr std::uint32_t kFirstSkillDelay = 100;  // ms
// Height doesn't count towards this distance.
constexpr float kAbsorbReach = 400;              // cm, over the ground

// ---- Another kind by chance

constexpr int kDraws = 11;

/// The weakest kind of each family; the two after it are its higher grades.
constexpr std::array kFamilies{4, 7, 10, 13, 25};

/// 0 to 2. The three kinds of the first family stand in another order.
int GetGrade(int kind) {
    // Kind 2 has no case here and is in no range below, so it ends up with grade 0.
    switch (kind) {
        case 1: return 1;
        case 3: return 2;
        default: break;
    }
    // Each family covers three consecutive kinds: 14 lies in 13 to 15 and gets 14 - 13 = 1, while
    // 27 lies in 25 to 27 and gets 2.
    for (const int weakest : kFamilies)
        if (kind >= weakest && kind < weakest + 3) return kind - weakest;
    // Kinds outside the families, such as 20 or 34, count as grade 0.
    return 0;
}

/// Another one than now, unless chance is stubborn.
int DrawKind(int present) {
    // The draw keeps the grade and changes the family. Kind 8 has grade 1, so the results can be
    // 5, 8, 11, 14 or 26. If all eleven draws give 8, it stays 8. Kinds 1 to 3 are in no drawn
    // family, so for them the first draw already differs.
    int kind = present;
    for (int draw = 0; draw < kDraws && kind == present; ++draw)
        kind = GetGrade(present) + kFamilies[static_cast<std::size_t>(Rand()) % kFamilies.size()];
    return kind;
}

// What passes is everything up to 15, then 25 to 27, and 34.
constexpr bool IsOrdinaryKind(int kind) {
    return kind <= 34 && !(kind >= 16 && kind <= 24) && !(kind >= 28 && kind <= 33);
}

/// He has to grow into a higher grade than his own, and bosses are made by the rules.
bool MayChooseKind(const CCharacter& mutant, int kind) {
    // The comparison is with the kind he has now. As kind 5, of grade 1, he may choose 7 or 8 but
    // not 9, which has grade 2.
    return IsOrdinaryKind(kind) && GetGrade(kind) <= GetGrade(mutant.m_nNanoCharacterId);
}

/// Without a character type nothing speaks against it.
bool MayDrawKind(int slot) {
    const UserInfo* const user = GetPresentUser(slot);
    const CharacterTypeBute* const type = user ? GetCharacterTypeOfUser(user) : nullptr;
    return !type || ContainsByte10(type->VVIPCharBuffFlag, kAbilityTransform);
}

// The product is rounded to the nearest whole number, with halves going away from zero: a factor
// of 0.5 and 2001 health give 1000.5, which is kept as 1001.
void KeepHealthForReentry(CPlayerObj& player) {
    player.m_nReentryHealth =
        TruncateToInt32(std::round(double{GetRoomInfo()->tNano.fReentryFactor} * player.m_nHealth));
}

// The game type decides who is told: kGameTypeNano and the Zeda4 types always send, while
// kGameTypeNano3 leaves out kinds whose skill is kSilentSkill or that have no record. Only
// kGameTypeNano3 keeps the health, and it does so even when nothing was sent.
void TellAboutSkill(CPlayerObj& player, int kind) {
    const int type = GetGameType();
    if (type == kGameTypeNano || IsZeda4GameType(type)) player.SendNanoAbilityAndSkill(kind);
    if (type != kGameTypeNano3) return;
    const NanoCharacterBute* const form = GetNanoCharacterBute(kind);
    if (form && form->NanoSkill != kSilentSkill) player.SendNanoAbilityAndSkill(kind);
    KeepHealthForReentry(player);
}

}  // namespace

// ---- Health that comes back

bool CPlayerObj::OnNanoRegainHpStart(MessageReader message) {
    GAMEPROTO_CS_NANO_REGAIN_HP_START request;
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    // The timer starts only for a mutant in a mode that has them. Otherwise the message is still
    // taken as handled.
    if (HasMutants(GetGameType()) && m_bNano) StartLifeTimer();
    return true;
}

void CPlayerObj::OnNanoRegainHpCancel(const GAMEPROTO_CS_NANO_REGAIN_HP_CANCEL&) { EndNanoRegainHp(); }

// ---- Another kind

/// Once for each acknowledged respawn.
bool CPlayerObj::OnNanoTransformReq(MessageReader message) {
    GAMEPROTO_CS_NANO_TRANSFORM_REQ request;
    // False means that the message couldn't be read. A request that is read but refused returns
    // true.
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    const int kind = request.m_nNanoKind;
    if (HackItemAbuse::Check(this, ItemClaim::Nano, kind) || !m_bTransformAllowed || !m_bNano) return true;
    // The choice must be checked before NanoTransform runs, because the grade is compared with the
    // present kind. If either one refuses, the permission below isn't used up and he can ask
    // again.
    if (!MayChooseKind(*this, kind) || !NanoTransform(kind, true, 0)) return true;

    m_bTransformAllowed = false;
    TellAboutSkill(*this, kind);
    SendAIScore();
    // The timer is emptied first, so nothing of the former kind's cooldown is left.
    // CheckUseNanoSkill then refuses skills until these 100 ms are over.
    m_NanoSkillTimer = {};
    m_NanoSkillTimer.Start(kFirstSkillDelay);
    HackCheckUserPosition::Reset(this);
    return true;
}

bool CPlayerObj::OnNanoTransformVvipSkill(MessageReader message) {
    GAMEPROTO_CS_NANO_TRANSFORM_REQ request;
    if (!request.Read(message)) return false;
    CheckMessageSequence(request.m_nSequence);
    // The requested kind only has to be an ordinary one. It doesn't influence the result, which is
    // drawn below.
    if (!m_bAlive || !m_bNano || m_bTransformSkill || !IsOrdinaryKind(request.m_nNanoKind) ||
        !MayDrawKind(tCharacterIndex))
        return true;

    // The new kind is stored before the messages are built, as they read it from this member.
    m_nNanoCharacterId = DrawKind(m_nNanoCharacterId);
    SendToClient(Pack(MSG_SC_NANO_TRANSFORM,
                      GAMEPROTO_SC_NANO_TRANSFORM{.m_nPlayer = tCharacterIndex,
                                                  .m_nNanoId = static_cast<std::uint8_t>(m_nNanoCharacterId),
                                                  .m_nMaxHealth = static_cast<std::uint16_t>(m_nHealthCeiling)}),
                 {});
    SendNanoAbilityAndSkill(m_nNanoCharacterId);
    if (GetGameType() == kGameTypeNano3) KeepHealthForReentry(*this);
    // The time and the flag are set together. While the flag stands, further requests are refused
    // above, and the client is told that the skill isn't active.
    m_fTransformSkillTime = 0;
    m_bTransformSkill = true;
    SendNanoTransformVvipSkillActive(false);
    return true;
}

// Only the player's own client gets this single bit.
void CPlayerObj::SendNanoTransformVvipSkillActive(bool active) {
    MessageWriter notice = Pack(MSG_SC_NANO_TRANSFORM_VVIP_SKILL_ACTIVE);
    notice.WriteBits(active, 1);
    SendToClient(notice, m_hClient);
}

bool CPlayerObj::OnTransformHumanBoss(MessageReader message) {
    GAMEPROTO_CS_TRANSFORM_HUMANBOSS request;
    const bool isRead = request.Read(message);
    // Only a living human can become the boss, and not before the team table reports the stage
    // complete.
    if (m_bAlive && !m_bNano && g_pRoundMgr && g_pRoundMgr->m_TeamTable.IsStageComplete()) BecomeHumanBoss(0);
    return isRead;
}

// ---- Others

/// A player's chance to be chosen as the first mutant: he uses it once.
bool CPlayerObj::OnIncreaseDecideNano(MessageReader message) {
    GAMEPROTO_CS_INCREASE_DECIDE_NANO request;
    const bool isRead = request.Read(message);
    if (m_pAchieve->HasValue(kAchieveNanoPick) && !m_pAchieve->GetFlag(kAchieveNanoPick)) {
        SendToClient(Pack(MSG_SC_INCREASE_DECIDE_NANO, GAMEPROTO_SC_INCREASE_DECIDE_NANO{.m_nPlayer = tCharacterIndex}),
                     {});
        // With the flag set, a repeated request finds nothing to do and isn't announced again.
        m_pAchieve->SetFlag(kAchieveNanoPick, true);
    }
    return isRead;
}

void CPlayerObj::OnAbsorbDeadNanoReq(const GAMEPROTO_CS_ABSORB_DEAD_NANO& request) {
    if (!IsTransformationGameType(GetGameType()) || !m_bAlive || !m_bNano) return;
    CCharacter* const dead = g_pCharacterMgr->GetCharacter(request.m_nPlayer);
    // The other must be a dead mutant whom nobody has absorbed yet. His own index can't pass,
    // since he himself had to be alive one step earlier.
    if (!dead || dead->m_bAbsorbedDeadNano || dead->m_bAlive || !dead->m_bNano) return;
    const auto* const player = dynamic_cast<const CPlayerObj*>(dead);  // whose view moves on
    // A dead player is measured by the place where he died, since his position moves on with his
    // view. Other characters are measured where they are.
    const LTVector place = player ? player->m_vDeathPlace : dead->GetPosition();
    if (HorizontalDistance(GetPosition(), place) > kAbsorbReach) return;
    OnAbsorbDeadNano(true, false);
    // This mark belongs to the dead, so it shuts out every other mutant as well as a second
    // request from this one.
    dead->m_bAbsorbedDeadNano = true;
    SendToClient(
        Pack(MSG_SC_ABSORBED_DEAD_NANO_INDEX,
             GAMEPROTO_SC_ABSORBED_DEAD_NANO_INDEX{.m_nPlayer = tCharacterIndex, .m_nAbsorbed = request.m_nPlayer}),
        {});
}

/// What the client takes itself for, while the mutants have been chosen.
void CPlayerObj::OnGameRuleCheck(const GAMEPROTO_CS_GAMERULE_CHECK& claim) {
    constexpr int kWrongGameType = 6, kWrongSide = 7;
    constexpr int kAllowedMisses = 3;
    // Nothing is compared until the countdown has dropped below zero; at exactly zero the claim is
    // still ignored.
    if (!IsTransformationGameType(GetGameType()) || !g_pRoundMgr || !(g_pRoundMgr->m_fNanoCountdown < 0)) return;
    // Both checks share one counter, which isn't reset here. Three misses are let pass and the
    // fourth is reported: two claims that are wrong in both points reach it with the second one's
    // side check.
    const auto check = [this](bool isRight, int code) {
        if (!isRight && ++m_nRuleCheckMisses > kAllowedMisses) OnHackDetected(kBreaksRule, code, m_nMessage);
    };
    check(claim.m_nGameType == GetGameType(), kWrongGameType);
    check(claim.m_bMutant == m_bNano, kWrongSide);
}
