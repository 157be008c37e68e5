// Missions in which targets are thrown into the air, in waves, and everybody has a single shot for each wave.

#include "character/character.h"
#include "character/character_mgr.h"
#include "character/find_character.h"
#include "equipment/weapon.h"
#include "modes/kings/cards/mission_players.h"
#include "modes/kings/cards/scored_card.h"
#include "modes/kings/map_point.h"
#include "modes/kings/objects/object_manager.h"
#include "modes/kings/objects/target.h"
#include "script/script_host.h"
#include "shell/capped_sum.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/timers.h"

#include <algorithm>

namespace {

constexpr std::uint16_t kSingleShotGun = 1539;  // weapon id
constexpr int kLaunchPoint = 2001;
constexpr int kAimPoint = 2011;
constexpr int kWaves = 4;
constexpr int kWaveTime = 5000;  // that targets fly, ms

// StartMission starts a countdown, and Update launches a wave when it is done. Each launch starts
// the next countdown, until the one after the fourth wave finds nothing left to launch. Hits on
// targets add to the scores that ScoredCard keeps.
class CMissionCard_ShootFloatTarget : public ScoredCard {
public:
    CMissionCard_ShootFloatTarget() { m_Commander = m_Follower = MakeGunLoadout(kSingleShotGun); }

    void ReadScriptData() override;
    void ApplyCardWeapons(int player) override;
    void PlaceCardPlayers() override;
    void OnActivated() override;
    void StartMission() override;
    void Update(float seconds) override;
    void EndMission() override;
    // A hit is worth one point whatever its damage. A shooter who can't be found gets none.
    void OnTargetHit(HOBJECT shooter, const DamageStruct&) override {
        if (const CCharacter* const character = FindCharacterById(shooter)) AddScore(character->tCharacterIndex, 1);
    }
    // Unlimited ammo would undo the single shot for each wave.
    bool KeepsUnlimitedAmmo() const override { return false; }

private:
    void StartFloatCountdown();
    void LaunchFloatTargets();
    static void GiveFloatWeapon();
    static void SendFloatPosition(bool shown);

    TimeController m_Countdown;  // to the next wave
    int m_nWave = 0;             // waves so far

    int m_nCountdownTime = 0;  // ms
    int m_nPowerMin = 0;
    int m_nPowerMax = 0;
    int m_nSpread = 0;  // degrees
    float m_fVelocityRatioMin = 1;
    float m_fVelocityRatioMax = 1;
};
REGISTER_MISSION_CARD(kCardShootFloatTarget, CMissionCard_ShootFloatTarget);

void CMissionCard_ShootFloatTarget::ReadScriptData() {
    ScoredCard::ReadScriptData();
    ReadScriptValues({{"Kings_ShootFloat_ShootCountDownTime", &m_nCountdownTime},
                      {"Kings_ShootFloat_ShootPowerMin", &m_nPowerMin},
                      {"Kings_ShootFloat_ShootPowerMax", &m_nPowerMax},
                      {"Kings_ShootFloat_ShootSpreadDegree", &m_nSpread},
                      {"Kings_ShootFloat_VelocityRatioMin", &m_fVelocityRatioMin},
                      {"Kings_ShootFloat_VelocityRatioMax", &m_fVelocityRatioMax}});
}

/// The gun is empty until the first wave.
void CMissionCard_ShootFloatTarget::ApplyCardWeapons(int player) {
    ScoredCard::ApplyCardWeapons(player);
    GamePlayer_KingsMode* const character = FindKingsPlayer(GetCharacterInSlot(player));
    // Other roles keep what the base call has given them. Only the commander and the followers
    // take part with the empty gun.
    if (!character || !IsOneOf(character->m_nRole, kKingsCommander, kKingsFollower)) return;
    SetAmmo(*character, kTargetSlotPrimary, 0);
    TakeNewWeaponInHand(*character, kTargetSlotPrimary);
    character->m_bUnlimitedAmmo = false;
}

/// Everybody looks at the place from which the targets come.
void CMissionCard_ShootFloatTarget::PlaceCardPlayers() {
    const LTVector launch = GetKingsPointPosition(kLaunchPoint);
    // The view is the vector from the player's place to the launch point, worked out for each
    // player. The clients are told the launch position even when this card places nobody.
    if (m_bPlacesPlayers)
        PlaceCommanderAndFollowers(m_nCommanderPoint, m_FollowerPoints, StoreView::No,
                                   [=](const CCharacter&, const LTVector& place) { return launch - place; });
    SendFloatPosition(true);
}

void CMissionCard_ShootFloatTarget::OnActivated() {
    BeginScores();
    // StartMission doesn't set the wave back. It relies on this, both for the number it sends and
    // for a first countdown without flying time.
    m_nWave = 0;
}

void CMissionCard_ShootFloatTarget::StartMission() {
    BeginScores();
    StartFloatCountdown();
    SendFloatPosition(true);
    ScoredCard::StartMission();
}

void CMissionCard_ShootFloatTarget::Update(float) {
    m_Countdown.Update(g_pServer->Milliseconds());
    // LaunchFloatTargets clears the countdown itself, so one finished countdown gives one wave.
    if (m_Countdown.m_bDone) LaunchFloatTargets();
}

void CMissionCard_ShootFloatTarget::EndMission() {
    // Stops the waves; a countdown still running must not launch one after the mission.
    m_Countdown = {};
    for (GamePlayer_KingsMode* const player : GetKingsPlayers()) player->SendShotInfo();  // with full guns
    BeginScores();
    SendFloatPosition(false);
    ScoredCard::EndMission();
}

// With a countdown time of 3000 the first wave comes after 3000 ms and later ones after 3000 +
// 5000 = 8000 ms, since the targets of the last wave fly first. A negative time counts as 0, and
// the sum is capped so that it can't overflow.
void CMissionCard_ShootFloatTarget::StartFloatCountdown() {
    const int time = CappedSum(std::max(m_nCountdownTime, 0), m_nWave > 0 ? kWaveTime : 0);
    m_Countdown.Start(static_cast<std::uint32_t>(time));
    MessageWriter message = Pack(MSG_SC_KIGNS_SHOOT_FIXED_TARGET_COUNTDOWN);
    // The number of waves launched so far: 0 before the first, 4 in the last message.
    message.WriteBits(static_cast<std::uint32_t>(m_nWave), 32);
    message.WriteBits(static_cast<std::uint32_t>(time), 32);
    SendToMissionPlayers(message);
}

void CMissionCard_ShootFloatTarget::LaunchFloatTargets() {
    // Without this the finished countdown would launch again at the next update. After the last
    // wave nothing starts a new one, and the card stays idle.
    m_Countdown = {};
    if (m_nWave >= kWaves) return;
    ++m_nWave;
    // Comes before the points and objects are checked, so everybody has his shot even when no
    // target can be launched.
    GiveFloatWeapon();
    const KingsMapPointRecord* const launch = FindKingsPoint(kLaunchPoint);
    const KingsMapPointRecord* const aim = FindKingsPoint(kAimPoint);
    // What is left of the previous wave goes before the new targets are created.
    if (m_pObjects) m_pObjects->RemoveAllObjects();
    // One target for each character in play, counted once for the wave. If the object manager or
    // either point is missing, there are none.
    for (int left = g_pCharacterMgr->CountCharactersInPlay(); m_pObjects && launch && aim && left > 0; --left) {
        auto* const target = m_pObjects->Create<CKingsServerObjectFloatTarget>(kKingsObjectFloatTarget);
        if (!target) break;
        // Each target draws its own values. The upper power is raised to the lower one if need be:
        // 200 and 150 give 200. A spread of 10 gives -10 to 0 degrees, a negative one gives 0.
        target->InitFloatTarget({.m_vStart = launch->m_vPosition,
                                 .m_vAim = aim->m_vPosition,
                                 .m_nPower = GetRandomInt(m_nPowerMin, std::max(m_nPowerMin, m_nPowerMax)),
                                 .m_nSpread = GetRandomInt(-std::max(m_nSpread, 0), 0),
                                 .m_fVelocityRatio = GetRandomFloat(m_fVelocityRatioMin, m_fVelocityRatioMax)});
    }
    // Runs even if no target was created, so the waves keep their rhythm.
    StartFloatCountdown();
}

void CMissionCard_ShootFloatTarget::GiveFloatWeapon() {
    const WeaponBute* const gun = GetWeaponBute(kSingleShotGun);
    // A gun that belongs in another slot is not given at all, since the ammo and the weapon in
    // hand below are set for the primary slot. Without a record for the gun, only the unlimited
    // ammo is turned off.
    if (gun && gun->TargetSlot != kTargetSlotPrimary) return;
    for (GamePlayer_KingsMode* const player : GetMissionPlayers()) {
        if (gun) {
            player->GiveSlotWeapon(kTargetSlotPrimary, kSingleShotGun, false);
            // Sets the ammo and doesn't add to it, so a shot saved from the last wave is lost: the
            // player has 1, not 2.
            SetAmmo(*player, kTargetSlotPrimary, 1);
            TakeNewWeaponInHand(*player, kTargetSlotPrimary);
        }
        player->m_bUnlimitedAmmo = false;
    }
}

// The position is written in either case, so the message keeps its form. The last bit is 1 only
// when the place is to be shown and the level has the point.
void CMissionCard_ShootFloatTarget::SendFloatPosition(bool shown) {
    MessageWriter message = Pack(MSG_SC_KINGS_FLOAT_POSITION);
    message.WriteDirection(GetKingsPointPosition(kLaunchPoint));
    message.WriteBits(shown && FindKingsPoint(kLaunchPoint), 1);
    SendToClient(message, {});
}

}  // namespace
