/*
 * Picks a bot's animations by putting names together from the movement or action and the weapon,
 * and plays them on two trackers, one for the upper body and one for the legs. Reloads, shots and
 * blows play once and start a busy timer that keeps idling and moving off the upper tracker. A
 * blow also plans strikes, which Update deals when their delays have passed, so Update has to be
 * called regularly. All of them share the state in m_Played.
 */
#include "bots/animation.h"

#include "bots/bot.h"
#include "bots/weapon_models.h"
#include "character/damage.h"
#include "data/weapon_bute.h"
#include "shell/globals.h"

#include <algorithm>
#include <array>

namespace {

std::string_view GetMoveName(bool crouch, bool walk) {
    // Running knows no crouch: a crouched bot that runs gets the upright animation.
    if (!walk) return "M-run";
    return crouch ? "M-c-walk" : "M-walk";
}

std::string_view GetSide(BotDirection direction) {
    switch (direction) {
        case BotDirection::Backwards: return "-Bside";
        case BotDirection::Right: return "-Rside";
        case BotDirection::Left: return "-Lside";
        default: return {};
    }
}

std::string_view FirstFilled(std::string_view first, std::string_view second) { return first.empty() ? second : first; }

std::string_view GetBlowName(int attackKind) {
    if (attackKind == kBigShot) return "M-bigshot_";
    return attackKind == kSecondBlow ? "M-combo2_" : "M-combo1_";
}

/// What the weapon's own animations of a blow are called.
std::string_view GetBlowSuffix(const WeaponBute& weapon, int attackKind, bool hasWindUp) {
    const std::string_view common = weapon.GViewKnifeAttackAnimName;
    // A weapon without a common name for blows uses its general one for every kind, and its
    // special names aren't looked at.
    if (common.empty()) return weapon.GViewAnimName;
    if (hasWindUp) return FirstFilled(weapon.BigShotGviewAnimName, common);
    // A big shot without a wind-up comes here too and takes the name of the first blow.
    return FirstFilled(
        attackKind == kSecondBlow ? weapon.NormalShot2GviewAnimName.View() : weapon.NormalShot1GviewAnimName.View(),
        common);
}

}  // namespace

// ---- Names and trackers

/// Steps and shots ask: it takes no memory.
int BotAnimationController::Find(std::string_view start, std::string_view middle, std::string_view end) const {
    std::array<char, 160> name;
    char* last = name.data();
    for (const std::string_view part : {start, middle, end}) {
        // The room shrinks with each part, so a name of more than 160 characters is cut off and
        // doesn't overrun the buffer.
        const std::size_t room = static_cast<std::size_t>(name.data() + name.size() - last);
        last = std::copy_n(part.data(), std::min(part.size(), room), last);
    }
    return g_pModel->FindAnimation(m_Bot.m_hObject, {name.data(), static_cast<std::size_t>(last - name.data())});
}

std::string_view BotAnimationController::GetSuffix() const {
    const WeaponBute* const weapon = m_Bot.GetWeaponRecord();
    return weapon ? weapon->GViewAnimName.View() : std::string_view();
}

/// A blow isn't over before it has hit, whatever the model shows.
bool BotAnimationController::IsBusy() const {
    const TimeController& timer = m_Played.m_BusyTimer;
    // The clock is compared directly, so nobody has to update this timer. Started at 5000 for 700
    // ms, it counts as busy up to 5699; the unsigned difference also holds when the clock wraps
    // around.
    return !m_Played.m_Strikes.empty() ||
           (timer.IsRunning() && g_pServer->Milliseconds() - timer.m_nStart < timer.m_nDuration);
}

bool BotAnimationController::IsShooting() const { return m_Played.m_bShot && IsBusy(); }

bool BotAnimationController::PlayOnce(int animation, std::uint8_t action, std::uint8_t clientValue) {
    if (animation == -1 || !m_Bot.StartAnimation(static_cast<std::uint16_t>(animation), m_Bot.m_nUpperTracker, false,
                                                 true, action, clientValue, 1))
        return false;
    // Remembering it here makes the next looping animation differ from what is played, so that
    // Play doesn't skip it.
    m_Played.m_nUpper = animation;
    m_Played.m_bOnce = true;
    return true;
}

void BotAnimationController::Play(int animation, std::uint8_t tracker, int& played, bool looping, bool inZone) {
    // A loop that already runs isn't started again, so callers may ask as often as they like.
    if (animation == -1 || animation == played) return;
    // A start that was refused isn't remembered, and the next call tries again.
    if (m_Bot.StartAnimation(static_cast<std::uint16_t>(animation), tracker, looping, inZone, 0, 0, 1))
        played = animation;
}

void BotAnimationController::PlayUpper(int animation, bool inZone) {
    Play(animation, m_Bot.m_nUpperTracker, m_Played.m_nUpper, true, inZone);
}

void BotAnimationController::PlayLower(int animation, bool looping, bool inZone) {
    Play(animation, m_Bot.m_nLowerTracker, m_Played.m_nLower, looping, inZone);
}

// ---- Standing and moving. The legs needn't wait until arms and weapon are free.

void BotAnimationController::PlayIdle(bool crouch, bool force) {
    const int upper = Find(crouch ? "M-c-idle-" : "M-idle-", GetSuffix());
    if (force || !IsBusy()) PlayUpper(upper, true);
    // Standing, one animation serves both trackers; crouching, the legs have one that doesn't
    // depend on the weapon.
    PlayLower(crouch ? Find("M-c-idle") : upper, true, true);
}

void BotAnimationController::PlayMove(BotDirection direction, bool crouch, bool walk) {
    const std::string_view name = GetMoveName(crouch, walk), side = GetSide(direction);
    // The longest name, such as "M-c-walk-Lside", has 14 characters and fits. A new, longer move
    // or side must still fit into 32, as the copy doesn't check.
    std::array<char, 32> base;
    const char* const end = std::ranges::copy(side, std::ranges::copy(name, base.data()).out).out;
    const std::string_view whole(base.data(), static_cast<std::size_t>(end - base.data()));
    PlayLower(Find(whole), true, false);
    if (IsBusy()) return;
    // Clearing these keeps Update from putting idling in place of the step.
    m_Played.m_bOnce = m_Played.m_bShot = false;
    PlayUpper(Find(whole, "-", GetSuffix()), false);
}

void BotAnimationController::PlayJumpOrCrouch(bool crouch) {
    PlayLower(Find(crouch ? "M-c-idle" : "M-jump"), false, false);
}

// ---- Reloads and shots

int BotAnimationController::FindReload(const WeaponBute& weapon, int shellStep) const {
    const std::uint32_t flags = weapon.GunAttributes[kReloadFlags];
    const std::string_view name = weapon.ReloadGviewAnimName;
    if (flags & WeaponFlag::HasGV3Motion) {
        // The step has to be one digit: -1 for the whole magazine becomes 0, and 12 becomes 9.
        const std::array<char, 2> step{static_cast<char>('0' + std::clamp(shellStep, 0, 9)), '-'};
        return Find("M-reload_", {step.data(), step.size()}, name);
    }
    if (flags & WeaponFlag::RepeatReload) {
        if (!name.empty()) return Find("M-reload-", name);
        // The shotgun name is a whole animation name, so it gets no "M-reload-" in front.
        return Find(FirstFilled(weapon.ShotgunReloadGviewAnimName, "M-reload-shotgun"));
    }
    if (weapon.WeaponName == "RPK") return Find("M-reload-RPK");
    const std::string_view own = FirstFilled(name, weapon.GViewAnimName);
    return own.empty() ? -1 : Find("M-reload-", own);
}

void BotAnimationController::PlayReload(int shellStep) {
    constexpr int kOneShell = 500, kMagazine = 2000;  // ms, where the model has no animation for it
    m_Played.m_bOnce = m_Played.m_bShot = false;
    const WeaponBute* const weapon = m_Bot.GetWeaponRecord();
    const int animation = weapon ? FindReload(*weapon, shellStep) : -1;
    if (!PlayOnce(animation, 0, 5)) {
        // Without an animation the reload still takes time, but the busy timer isn't started for
        // it.
        m_Bot.SetReloadTime(shellStep >= 0 ? kOneShell : kMagazine);
        return;
    }
    const std::uint32_t length = g_pModel->AnimationLength(m_Bot.m_hObject, animation);
    // The reload lasts as long as its animation, so a model with a longer one makes the bot reload
    // more slowly.
    m_Bot.SetReloadTime(static_cast<int>(length));
    m_Played.m_BusyTimer.Start(length);
}

int BotAnimationController::FindShot(const WeaponBute& weapon) const {
    const std::string_view suffix = weapon.GViewAnimName;
    if (!weapon.LeftHandModelFileName.empty() && !suffix.empty()) {  // it has one in each hand
        const int animation = Find("M-shoot-", suffix, "-upper_L");
        // If the model lacks the left-hand animation, the search goes on with the ordinary one.
        if (animation != -1) return animation;
    }
    const std::string_view name = FirstFilled(weapon.ShotGviewAnimName, suffix);
    return name.empty() ? -1 : Find("M-shoot-", name, "-upper");
}

void BotAnimationController::PlayShot() {
    m_Played.m_bOnce = m_Played.m_bShot = false;
    const WeaponBute* const weapon = m_Bot.GetWeaponRecord();
    const int animation = weapon ? FindShot(*weapon) : -1;
    if (!PlayOnce(animation, 1, 3)) return;
    // Set only after the start has succeeded, since IsShooting takes any busy time with this flag
    // for a shot.
    m_Played.m_bShot = true;
    m_Played.m_BusyTimer.Start(g_pModel->AnimationLength(m_Bot.m_hObject, animation));
}

// ---- Blows

void BotAnimationController::PlayMelee(std::uint16_t weaponId, int attackKind) {
    const WeaponBute* const weapon = GetWeaponBute(weaponId);
    m_Played.m_bOnce = m_Played.m_bShot = false;
    m_Played.m_nWindUp = m_Played.m_nBlow = -1;
    // A new blow drops the hits of the last one that haven't landed yet.
    m_Played.m_Strikes.clear();
    if (!weapon) return;
    m_Played.m_nWeaponId = weaponId;
    m_Played.m_bMelee = true;

    const bool hasWindUp =
        attackKind == kBigShot && (weapon->KnifeAttributes[kRightClickFlags] & WeaponFlag::KnifeCriticalMode);
    const std::string_view suffix = GetBlowSuffix(*weapon, attackKind, hasWindUp);
    const int blow = Find(GetBlowName(attackKind), suffix);
    const int windUp = hasWindUp ? Find("M-bigidle_0-", suffix) : -1;
    const auto lengthOf = [this](int animation) {
        return animation != -1 ? g_pModel->AnimationLength(m_Bot.m_hObject, animation) : 0;
    };
    // The wind-up is worth playing only if the blow can follow it. Its strikes aren't planned yet:
    // their delays count from the start of the blow, so PlayBlowAfterWindUp plans them.
    if (windUp != -1 && blow != -1 && PlayOnce(windUp, 1, 3)) {
        m_Played.m_nWindUp = windUp;
        m_Played.m_nBlow = blow;
    } else {
        PlanStrikes(attackKind);
        PlayOnce(blow, 1, 3);
    }
    // Set even when no animation could start, so that a standing bot still goes back to idling.
    m_Played.m_bOnce = true;
    // A wind-up of 400 ms and a blow of 600 ms keep it busy for 1000 ms, so idling doesn't slip in
    // between the two.
    m_Played.m_BusyTimer.Start(lengthOf(blow) + (m_Played.m_nWindUp != -1 ? lengthOf(windUp) : 0));
}

/// The weapon's own model knows when its blows hit.
void BotAnimationController::PlanStrikes(int attackKind) {
    const char* const name = attackKind == kBigShot ? "bigshot" : attackKind == kSecondBlow ? "combo_2" : "combo_1";
    const std::uint32_t now = g_pServer->Milliseconds();
    for (const std::uint32_t time : GetStrikeTimes(m_Played.m_nWeaponId, name)) {
        // The list has a fixed room for 10 strikes; later ones are left out.
        if (m_Played.m_Strikes.size() == m_Played.m_Strikes.capacity()) break;
        // All strikes of a blow share one start, so each delay is counted from there and not from
        // the strike before.
        m_Played.m_Strikes.push_back({now, time, attackKind});
    }
}

void BotAnimationController::PlayBlowAfterWindUp() {
    if (m_Played.m_nWindUp == -1) return;
    const ILTModel::Playing playing = g_pModel->NowPlaying(m_Bot.m_hObject, m_Bot.m_nUpperTracker);
    // It waits until the wind-up has run to its end on the upper tracker. If something else plays
    // there, the blow doesn't follow.
    if (playing.animation != m_Played.m_nWindUp || playing.time < playing.length) return;
    // Cleared first, so that the next update doesn't start the blow again.
    m_Played.m_nWindUp = -1;
    PlayOnce(m_Played.m_nBlow, 1, 3);
    PlanStrikes(kBigShot);
}

/// A hit may end the bot's life, and with it all that it was doing.
void BotAnimationController::DealStrikes() {
    const std::uint32_t now = g_pServer->Milliseconds();
    // A strike planned at 5000 with a delay of 300 is due from 5300 on.
    const auto isDue = [now](const Strike& strike) { return now - strike.m_nStart >= strike.m_nDelay; };
    for (auto& strikes = m_Played.m_Strikes; m_Bot.IsAlive();) {
        // The search begins anew after each hit, because the hit may have changed the list and old
        // iterators can't be relied on.
        const auto due = std::ranges::find_if(strikes, isDue);
        if (due == strikes.end()) return;
        // The kind is copied and the strike removed before the hit: erasing ends the iterator's
        // use, and a strike still in the list could be dealt twice.
        const int attackKind = due->m_nAttackKind;
        strikes.erase(due);
        m_Played.m_bMelee = false;
        m_Bot.MeleeHit(attackKind);
    }
}

/// Who is on his way goes on with his next step.
void BotAnimationController::Update() {
    // Only a bot that stands still is sent back to idling here.
    if (m_Played.m_bOnce && !IsBusy() && m_Bot.m_Walk.m_vVelocity == LTVector{}) {
        m_Played.m_bOnce = m_Played.m_bShot = false;
        PlayIdle(m_Bot.IsCrouching(), false);
    }
    // This goes before the strikes, so that one without a delay lands in the same update in which
    // its blow begins.
    PlayBlowAfterWindUp();
    DealStrikes();
}
