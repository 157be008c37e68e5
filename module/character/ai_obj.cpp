/*
 * Runs a computer player on the server by extending the steps of CCharacter. The overrides mostly
 * let the base class do the work first and then report the resulting state to the client that
 * drives the bot, through TellController. That client's handle is set from outside, when a
 * controller is chosen. Update repeats at intervals to keep the bot on the ground and to run down
 * its protection, and it comes sooner when the protection ends sooner. Respawns are announced to
 * all clients, not just to the controller.
 */
#include "character/ai_obj.h"

#include "character/respawn_steps.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "player/launches.h"
#include "player/life_notices.h"
#include "protocol/ai.h"
#include "protocol/roles.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/log_messages.h"
#include "shell/utils.h"

#include <algorithm>
#include <utility>

REGISTER_CLASS(CAIObj);

namespace {

constexpr float kUpdateInterval = 2;  // seconds
constexpr float kHeightAboveGround = 140;
constexpr LTVector kFalling{0, -9.8f, 0};

/// Puts a character on the ground that the ray from `height` above it meets, and answers where it stands then.
LTVector StandOnGround(CCharacter& character, float height) {
    const auto isLevel = [](HOBJECT object) {  // also lifts and bridges
        return g_pPhysics->IsWorldObject(object) || g_pCommon->TypeOf(object) == ObjectType::WorldModel;
    };
    const LTVector position = character.GetPosition();
    const std::optional<CastHit> ground = CastDown(position, height, kCastObjects | kCastIgnoreNonSolid, isLevel);
    // With no ground below, the character stays where it is, and callers still get a valid
    // position to send.
    if (!ground) return position;
    // Only the height changes: ground at 100 puts the character at 240.
    const LTVector place{position.x, ground->point.y + kHeightAboveGround, position.z};
    g_pServer->SetPosition(character.m_hObject, place);
    return place;
}

}  // namespace

CAIObj::CAIObj() { m_nCharacterKind = kCharacterComputer; }

CAIObj::~CAIObj() = default;

void CAIObj::InitialUpdate(void* data, float value, bool aiObject) {
    CCharacter::InitialUpdate(data, value, aiObject);
    g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindBot, kKindBot);
}

void CAIObj::Update() {
    CheckFall(*this);
    SendVelocity(StandOnGround(*this, kHeightAboveGround), kFalling, false, false, true);
    // Asked for before the returns below, so the bot wakes again whichever of them is taken.
    // AskForProtectionEnd may replace it with a shorter wait.
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    // The clock moves on in each update, even between rounds. The time spent there is thus dropped
    // and not charged to the protection when the next round runs.
    const float now = g_pServer->GameTime(), passed = now - std::exchange(m_fProtectionClock, now);
    if (g_pRoundMgr && g_pRoundMgr->IsBetweenRounds()) return;
    if (!m_bSuperMode) return;
    m_fSuperModeTime -= passed;
    if (m_fSuperModeTime > 0) return AskForProtectionEnd();
    m_bSuperMode = false;
    PrintLogMsg(kLogSuperModeEnds);
}

void CAIObj::StartSuperModeFor(float seconds) {
    CCharacter::StartSuperModeFor(seconds);
    // Without this, the first update would also charge the time since the previous one, which can
    // be most of the update interval, and the protection would end early.
    m_fProtectionClock = g_pServer->GameTime();
    AskForProtectionEnd();
}

void CAIObj::AskForProtectionEnd() {
    constexpr float kSoon = 0.01f;
    // With 3 seconds left the bot wakes after 2, and then after the remaining 1. The lower bound
    // keeps the wait above zero when hardly anything is left.
    g_pServer->SetNextUpdate(m_hObject, std::clamp(m_fSuperModeTime, kSoon, kUpdateInterval));
}

void CAIObj::Respawn(bool nano, std::uint32_t option, int /*respawnCode*/) {
    // The caller's respawn code is not passed on; the base class gets -1 for each bot.
    CCharacter::Respawn(nano, option, -1);
    // The bot is placed before the announcement, so clients are told the corrected position and
    // not the spawn point's own height.
    const LTVector position = StandOnGround(*this, 0);
    AnnounceRespawn(position);
}

bool CAIObj::ResumedRespawn(bool nano) {
    if (!CCharacter::ResumedRespawn(nano)) return false;
    AnnounceRespawn(GetPosition());
    return true;
}

// The controller first gets health, weapons and ammunition, then all clients get the place and
// heading. Both ways of respawning end here, so they report the same things.
void CAIObj::AnnounceRespawn(const LTVector& position) {
    SendAIScore();
    SendWeaponSlotInfoToClient(0);
    SendAIShotInfo();
    GAMEPROTO_SC_AI_RESPAWN notice{.m_nPlayer = tCharacterIndex, .m_vPosition = position};
    g_pServer->GetRotation(m_hObject, notice.m_rRotation);
    g_pServer->SendToAllClients(Pack(MSG_SC_AI_RESPAWN, notice), Delivery::Guaranteed);
    PrintLogMsg(kLogBotRespawns, position.x, position.y, position.z);
}

bool CAIObj::OnMsgFire(std::string_view key) {
    // Afterwards it is no longer in his hand.
    const WeaponBute* const weapon = m_pWeapon ? m_pWeapon->m_pRecord : nullptr;
    const bool isBomb = weapon && weapon->TargetSlot == kTargetSlotBomb;
    // The base call stands first in the condition so that it runs for every weapon; only a bomb
    // that was really used changes the slots and needs the notices.
    if (CCharacter::OnMsgFire(key) && isBomb) {
        SendWeaponSlotInfoToClient(0);
        SendAIShotInfo();
    }
    return true;
}

bool CAIObj::OnReload() {
    if (m_pWeapon) {
        CCharacter::OnReload();
        SendAIShotInfo();
    }
    return true;
}

bool CAIObj::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    // A hit that the base class turns down sends nothing, yet the answer is true in either case.
    if (!CCharacter::ApplyDamage(attacker, hit)) return true;
    SendAIScore();
    // The flag silences only the damage notice. The new health has already gone out with the
    // score.
    if (hit.m_bNoDamageNotice) return true;
    // The field called a direction carries the source position of the hit.
    TellController(
        Pack(MSG_SC_AI_DAMAGE, GAMEPROTO_SC_AI_DAMAGE{.m_nPlayer = tCharacterIndex,
                                                      .m_vDirection = hit.m_vSourcePos,
                                                      .m_nDamage = TruncateToUInt8(hit.m_fDamageAmount),
                                                      .m_nDamageType = static_cast<std::uint8_t>(hit.m_eDamageType)}));
    return true;
}

void CAIObj::CountKill(const KillRecord& kill) {
    CCharacter::CountKill(kill);
    SendAIScore();
}

void CAIObj::OnAIDeath(CCharacter* killer, const DeathBlow& blow) {
    // Someone already dead is not killed again, so neither the base class's death steps nor the
    // notice are repeated.
    if (!m_bAlive) return;
    // A death without a killer goes out with an empty handle.
    const HOBJECT killerObject = killer ? killer->m_hObject : HOBJECT{};
    RememberGrenades(*this);
    CCharacter::OnDeath(killer, blow);
    if (m_bAlive) return;  // a rule may restart the round in place, with everybody alive
    TellController(
        Pack(MSG_SC_AI_YOUDEAD, GAMEPROTO_SC_AI_YOUDEAD{.m_nPlayer = tCharacterIndex, .m_hKiller = killerObject}));
    // Shrinks the body to almost nothing, and only after the check above, so a bot that was
    // revived in place keeps its size.
    g_pPhysics->SetDims(m_hObject, {0.1f, 0.1f, 0.1f});
}

void CAIObj::OnPlayerNoDie(CCharacter* killer, const DeathBlow& blow) {
    CCharacter::OnPlayerNoDie(killer, blow);
    // Health is restored before SendAIScore, which reads it for the notice.
    SetHealth(m_nMaxHealth);
    ShowHealing(*this);
    SendAIScore();
    StartSuperMode(tCharacterIndex);
}

// What its client is told.

void CAIObj::SendAIScore() {
    // Health, kills and deaths travel as unsigned 16-bit numbers and must lie between 0 and 65535
    // to arrive unchanged.
    TellController(
        Pack(MSG_SC_AI_SCORE, GAMEPROTO_SC_AI_SCORE{.m_nPlayer = tCharacterIndex,
                                                    .m_nHealth = static_cast<std::uint16_t>(m_nHealth),
                                                    .m_nKills = static_cast<std::uint16_t>(m_tScore[kScoreKills]),
                                                    .m_nDeaths = static_cast<std::uint16_t>(m_tScore[kScoreDeaths]),
                                                    .m_nGameMoney = m_nGameMoney}));
}

void CAIObj::SendAntiNanoShieldCount() {
    if (!IsPlayingPerson()) return;
    TellController(
        Pack(MSG_SC_ANTI_NANO_SHIELD_COUNT, GAMEPROTO_SC_ANTI_NANO_SHIELD_COUNT{.m_nCount = m_nAntiNanoShield}));
}

void CAIObj::SendAIShotInfo() {
    // With nothing in his hand there is no ammunition to report, and no notice goes out.
    if (!m_pWeapon) return;
    TellController(Pack(MSG_SC_AI_SHOTINFO, GAMEPROTO_SC_AI_SHOTINFO{.m_nPlayer = tCharacterIndex,
                                                                     .m_nWeaponHandle = m_pWeapon->m_nHandle,
                                                                     .m_nClip = m_pWeapon->m_nClip,
                                                                     .m_nMaxClip = m_pWeapon->GetMaxClip(),
                                                                     .m_nReserve = m_pWeapon->m_nReserve}));
}

void CAIObj::SendWeaponSlotInfoToClient(int /*option*/) {
    GAMEPROTO_SC_AI_SET_WEAPONSLOT notice{.m_nPlayer = tCharacterIndex,
                                          .m_nSlot = static_cast<std::uint8_t>(m_nCurrentWeaponSlot)};
    for (int slot = kTargetSlotPrimary; slot <= kTargetSlotThrowable2; ++slot) {
        const CWeapon* const weapon = GetWeapon(GetWeaponSlotItem(slot));
        if (!weapon) continue;
        // Only the first throwing slot is tested for ammunition. Once its clip and reserve can't
        // supply a shot, it is reported like an empty slot, with the notice's default id, although
        // the weapon is still held. Other slots are reported even without rounds.
        const bool isUsedUp =
            slot == kTargetSlotThrowable1 && !weapon->HasClipAmmoForShot() && !weapon->HasReserveAmmoForShot();
        if (!isUsedUp) notice.m_nWeaponIds[slot] = weapon->m_nWeaponId;
    }
    TellController(Pack(MSG_SC_AI_SET_WEAPONSLOT, notice));
}

void CAIObj::SendNanoMaxHp() {
    TellController(Pack(MSG_SC_NANO3_MAXHP,
                        GAMEPROTO_SC_NANO3_MAXHP{.m_nPlayer = tCharacterIndex,
                                                 .m_nMaxHealth = static_cast<std::int16_t>(m_nHealthCeiling)}));
}

void CAIObj::TellController(MessageReader message) const {
    g_pServer->SendToClient(message, m_hControllerClient, Delivery::Guaranteed);
}
