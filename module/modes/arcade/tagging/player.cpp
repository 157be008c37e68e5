/*
 * Turns most deadly blows into a timed state in which the player stays alive with 1 health.
 * OnDeath chooses between real death and FallDown; from then on Update checks the clocks until he
 * dies through the base class or StandUp ends the state. OnTagRequest begins, gives up or
 * completes the help, which is stored in the m_Tag of the player who is down, not in the
 * rescuer's. The remaining handlers turn down client requests while he is down, and measure
 * pick-ups and the sight of the GPS from the server's own position of the player.
 */
#include "modes/arcade/tagging/player.h"

#include "character/damage_types.h"
#include "character/find_character.h"
#include "character/weapon_steps.h"
#include "cheat/checks.h"
#include "equipment/weapon.h"
#include "modes/arcade/tagging.h"
#include "modes/arcade/tagging/rule.h"
#include "player/dispatch.h"
#include "player/slot_weapon.h"
#include "protocol/arcade.h"
#include "protocol/items.h"
#include "protocol/player_requests.h"
#include "protocol/weapon.h"
#include "rules/ep_mgr.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/bomb_sites.h"

#include <cmath>

namespace {

constexpr float kUpdateInterval = 0.1f;  // seconds, while he is down
constexpr float kProtection = 1;         // seconds, once he stands again

constexpr float kSight = 4000;                                      // cm
constexpr float kEyeHeight = 60;                                    // above his middle
constexpr float kTagHeight = 1000;                                  // cm, between the two
constexpr float kPickUpDistance = 250, kLoosePickUpDistance = 500;  // cm

// These values travel to the clients as m_nState of MSG_SC_TAGGING, so changing the order changes
// the protocol.
enum TagState : std::uint8_t { kTagStarts = 1, kTagRefused, kTagCancelled, kTagDone };

// OnMessage tries this table before the base class. New entries must keep the order that the
// assertion below checks.
constexpr ClientRequest kRequests[] = {
    {MSG_CS_REQ_CANDEFUSEC4, Answer<&GamePlayer_TM2::OnDefuseRequest>, kPlayed},
    {MSG_CS_PICKUPWEAPONREQ, Answer<&GamePlayer_TM2::OnSafePickUp>, kPlayed | kSkipBroken},
};
static_assert(IsInOrder(kRequests));

std::uint32_t GetTagTime() { return ToMilliseconds(GameRule_TM2::GetInstance().m_Settings.m_fTagTime); }

// Bounds the magnitude below 2^31, so that Decode's conversion to a signed 32-bit integer doesn't
// overflow. Fractions pass, whatever the name says: 12.5 is accepted.
bool IsWhole(const LTVector& place) {
    constexpr float kEnd = 2147483648;
    return std::max({std::abs(place.x), std::abs(place.y), std::abs(place.z)}) < kEnd;
}
// XOR with the same key undoes itself: a client that hides 1000 with key 7 sends 1007, and 1007 ^
// 7 is 1000 again.
float Decode(float value, std::uint32_t key) {
    return static_cast<float>(static_cast<std::int32_t>(static_cast<std::uint32_t>(TruncateToInt32(value)) ^ key));
}
LTVector Decode(const LTVector& place, std::uint32_t key) {
    return {Decode(place.x, key), Decode(place.y, key), Decode(place.z, key)};
}

}  // namespace

REGISTER_CLASS(GamePlayer_TM2);

bool IsGroggy(const CCharacter* character) {
    const auto* const player = dynamic_cast<const GamePlayer_TM2*>(character);
    return player && player->IsDown();
}

bool IsGroggyTimeOver(const CCharacter* victim) {
    const auto* const player = dynamic_cast<const GamePlayer_TM2*>(victim);
    return player && player->IsTimeOver();
}

// --- Down and dead

void GamePlayer_TM2::ResetForRound() {
    CPlayerObj::ResetForRound();
    // Assigning to the base part alone clears m_Groggy and m_Tag and leaves the rest of the player
    // as it is.
    static_cast<TaggingPlayerLife&>(*this) = {};
    m_Round = {};
}

void GamePlayer_TM2::Respawn(bool nano, std::uint32_t option, int respawnCode) {
    // Cleared before the base class respawns him, so that nothing called from there finds him
    // still down.
    static_cast<TaggingPlayerLife&>(*this) = {};
    CPlayerObj::Respawn(nano, option, respawnCode);
    if (m_hClient) GameRule_TM2::GetInstance().SendGpsSpotted(m_hClient);
}

bool GamePlayer_TM2::ApplyDamage(HOBJECT attacker, DamageStruct& hit) {
    return !GameRule_TM2::GetInstance().m_bBombScene && CPlayerObj::ApplyDamage(attacker, hit);
}

void GamePlayer_TM2::OnDeath(CCharacter* killer, const DeathBlow& blow) {
    if (!m_bAlive) return;
    // Suicide, a hit on the head, a knife, a fall and a kick kill at once, even one who is already
    // down. Other blows end in FallDown, so a shot in the body never finishes him off.
    const bool isFinal = killer == this || IsHeadNode(blow.m_nHitNode) || blow.m_bKnifeAttack ||
                         IsOneOf(blow.m_nDamageType, kDamageLanding, kDamageFall, kDamageKick);
    if (!isFinal) return FallDown(killer, blow);
    CancelTag();
    CPlayerObj::OnDeath(killer, blow);
    m_Groggy.reset();
}

void GamePlayer_TM2::FallDown(CCharacter* attacker, const DeathBlow& blow) {
    // Stands before the test because a further blow on one who is down must leave him at 1 health
    // too. His timer and his attacker stay those of the first blow.
    SetHealth(1);
    if (IsDown()) return;
    m_nDeathClock = g_pServer->Milliseconds();  // what leaves his hand now still flies
    StopDefusing();
    LeaveGunAndRope(*this);
    SetCurrentWeapon(m_nCurrentWeaponSlot, kNewWeapon);
    if (m_hWeaponModel) g_pServer->Detach(std::exchange(m_hWeaponModel, {}));
    m_Groggy = Groggy{.m_hAttacker = attacker ? attacker->m_hObject : HOBJECT{}, .m_Blow = blow};
    m_Groggy->m_Blow.m_nDamage = 0;
    // A negative setting counts as 0; converted directly it would become a huge unsigned number.
    const auto seconds = static_cast<std::uint32_t>(std::max(GameRule_TM2::GetInstance().m_Settings.m_nGroggyTime, 0));
    m_Groggy->m_Timer.Start(seconds * 1000);
    if (auto* const player = dynamic_cast<GamePlayer_TM2*>(attacker)) {
        // Counts knock-downs among team mates as well, while points and EP below need an attacker
        // from another team.
        ++GameRule_TM2::GetInstance().m_nKnockDowns;
        if (GetTeamRecordOfCharacter(player) != GetTeamRecordOfCharacter(this))
            player->Book(player->m_Round.m_KnockedDown, *this, kEPTagging62);
    }
    SendGroggy({});
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
}

// Requires m_Groggy to be set. A single client is told kNoPlayer as the attacker; the call with an
// empty handle names the real one.
void GamePlayer_TM2::SendGroggy(HCLIENT client) const {
    const CCharacter* const attacker = client ? nullptr : FindCharacterById(m_Groggy->m_hAttacker);
    SendToClient(Pack(MSG_SC_GROGGY, GroggyNotice{.m_nAttacker = attacker ? attacker->tCharacterIndex : kNoPlayer,
                                                  .m_nPlayer = tCharacterIndex,
                                                  .m_nStart = m_Groggy->m_Timer.m_nStart,
                                                  .m_nGroggyPV = static_cast<std::int16_t>(
                                                      GameRule_TM2::GetInstance().m_Settings.m_nGroggyPV)}),
                 client);
}

void GamePlayer_TM2::DieFromGroggy(int damageType) {
    DeathBlow blow = m_Groggy->m_Blow;
    blow.m_nDamageType = damageType;
    // Calls the base class directly, since the OnDeath of this class would send an ordinary blow
    // back to FallDown.
    CPlayerObj::OnDeath(FindCharacterById(m_Groggy->m_hAttacker), blow);
    // Reset only after the death has been handled: until then IsGroggyTimeOver can still answer
    // true for this victim.
    m_Groggy.reset();
    SendAIScore();
}

void GamePlayer_TM2::EndRound() {
    // Dropped without the notice that CancelTag would send.
    m_Tag.reset();
    if (m_Groggy) DieFromGroggy(0);
    m_Round = {};
}

void GamePlayer_TM2::Update() {
    CPlayerObj::Update();
    if (!m_Groggy) return;
    g_pServer->SetNextUpdate(m_hObject, kUpdateInterval);
    const std::uint32_t now = g_pServer->Milliseconds();
    if (m_Tag) {
        m_Tag->m_Timer.Update(now);
        if (!GoesOn(*m_Tag)) CancelTag();
    }
    m_Groggy->m_Timer.Update(now);
    // Help under way keeps him alive beyond his time. With 10 s on his own timer and a tag time of
    // 3 s, help begun at 9 s may last until 12.3 s; if it fails, CancelTag above clears m_Tag and
    // he dies in this same update.
    if (m_Groggy->m_Timer.m_bDone && !m_Tag) DieFromGroggy(m_Groggy->m_Blow.m_nDamageType);
}

// --- Helping somebody up

bool GamePlayer_TM2::CanBeHelpedBy(GamePlayer_TM2& rescuer) {
    if (!rescuer.m_bAlive || rescuer.IsDown()) return false;
    const LTVector place = GetPosition(), other = rescuer.GetPosition();
    return std::abs(place.y - other.y) <= kTagHeight &&
           VectorDistance(place, other) < GameRule_TM2::GetInstance().m_Settings.m_fTagDist;
}

bool GamePlayer_TM2::GoesOn(const Tag& tag) {
    // Looked up by handle each time, so a rescuer who is gone ends the help, just as one who dies,
    // falls or walks away does.
    auto* const rescuer = dynamic_cast<GamePlayer_TM2*>(FindCharacterById(tag.m_hRescuer));
    return rescuer && !tag.m_Timer.m_bDone && CanBeHelpedBy(*rescuer);
}

/// Only the rescuer begins. Both may give up, or say that it is done.
void GamePlayer_TM2::OnTagRequest(GamePlayer_TM2& rescuer, bool isByRescuer, std::uint32_t value) {
    // The one who is down can only answer a help that is running, and only with its own rescuer.
    if (!isByRescuer && (!m_Tag || m_Tag->m_hRescuer != rescuer.m_hObject)) return;
    GAMEPROTO_SC_TAGGING notice{
        .m_nState = kTagStarts, .m_nRescuer = rescuer.tCharacterIndex, .m_nPlayer = tCharacterIndex};
    if (!m_Tag) {
        if (IsTimeOver() || !CanBeHelpedBy(rescuer)) {  // nor does he keep others from it
            notice.m_nState = kTagCancelled;
            if (rescuer.m_hClient) SendToClient(Pack(MSG_SC_TAGGING, notice), rescuer.m_hClient);
            return;
        }
        m_Tag = Tag{.m_hRescuer = rescuer.m_hObject};
        // Until he has heard of it, and his answer is here.
        m_Tag->m_Timer.Start(static_cast<std::uint32_t>(GetTagTime() * 1.1));
        // The start on the server's clock. The client adds the tag time to it and sends the sum
        // back as value.
        notice.m_nTime = m_Tag->m_Timer.m_nStart;
        for (const HCLIENT client : {rescuer.m_hClient, m_hClient})
            if (client) SendToClient(Pack(MSG_SC_TAGGING, notice), client);
        return;
    }
    // Somebody else is helping already; only the latecomer hears of the refusal.
    if (m_Tag->m_hRescuer != rescuer.m_hObject) {
        if (rescuer.m_hClient)
            SendToClient(Pack(MSG_SC_TAGGING,
                              GAMEPROTO_SC_TAGGING{.m_nState = kTagRefused, .m_nRescuer = rescuer.tCharacterIndex}),
                         rescuer.m_hClient);
        return;
    }
    if (value == 0) return CancelTag();
    // The client works the moment out by itself, and its clock isn't quite the server's.
    const std::uint32_t start = m_Tag->m_Timer.m_nStart, time = GetTagTime();
    // With start 10000 and time 3000, values from 12999 to 13001 pass. Unsigned subtraction read
    // as signed keeps this right when the clock wraps around.
    const auto error = static_cast<std::int32_t>(value - (start + time));
    // The right sum isn't enough: at least nine tenths of the time, here 2700 ms, must have gone
    // by on the server. Any other value is ignored and the help runs on.
    if (std::abs(std::int64_t{error}) <= 1 && g_pServer->Milliseconds() - start >= time - time / 10) StandUp();
}

// Needs both m_Tag and m_Groggy, and clears them only after the notice has been filled from them.
void GamePlayer_TM2::StandUp() {
    auto* const rescuer = dynamic_cast<GamePlayer_TM2*>(FindCharacterById(m_Tag->m_hRescuer));
    SetHealth(std::max(GameRule_TM2::GetInstance().m_Settings.m_nTagHP, 1));
    int slot = m_nCurrentWeaponSlot;
    // There is no break, so the last match wins: primary before secondary before melee. If he
    // still has m_pWeapon, the current slot stays.
    for (const int other : {kTargetSlotMelee, kTargetSlotSecondary, kTargetSlotPrimary})
        if (!m_pWeapon && GetWeapon(GetWeaponSlotItem(other))) slot = other;
    SendToClient(Pack(MSG_SC_TAGGING, GAMEPROTO_SC_TAGGING{.m_nState = kTagDone,
                                                           .m_nRescuer = rescuer ? rescuer->tCharacterIndex : kNoPlayer,
                                                           .m_nPlayer = tCharacterIndex,
                                                           .m_nWeaponSlot = static_cast<std::int16_t>(slot),
                                                           .m_nTime = m_Groggy->m_Timer.m_nStart}),
                 {});
    m_Tag.reset();
    m_Groggy.reset();
    HackAnim::Reset(this);  // for his client he may still lie there
    if (rescuer) {
        ++GameRule_TM2::GetInstance().m_nRescues;
        rescuer->Book(rescuer->m_Round.m_Rescued, *this, kEPTagging61);
    }
    SetCurrentWeapon(slot, kNewWeapon);
    StartSuperModeFor(kProtection);
    SendAIScore();
    SendPlayerInfoToObservers();
    SendThirdPlayerHpToAll();
}

void GamePlayer_TM2::CancelTag() {
    // Lets OnDeath call this without knowing whether anybody is helping.
    if (!m_Tag) return;
    const auto* const rescuer = dynamic_cast<CPlayerObj*>(FindCharacterById(m_Tag->m_hRescuer));
    GAMEPROTO_SC_TAGGING notice{.m_nState = kTagCancelled,
                                .m_nRescuer = rescuer ? rescuer->tCharacterIndex : kNoPlayer,
                                .m_nPlayer = tCharacterIndex};
    m_Tag.reset();
    for (const HCLIENT client : {m_hClient, rescuer ? rescuer->m_hClient : HCLIENT{}})
        if (client) SendToClient(Pack(MSG_SC_TAGGING, notice), client);
}

void GamePlayer_TM2::Book(std::bitset<kMaxPlayers>& known, const CCharacter& other, int event) {
    // Each other player counts once a round in each set: knocking the same one down twice gives
    // one point. The range test keeps the index inside the bitset.
    if (other.tCharacterIndex >= kMaxPlayers || known[other.tCharacterIndex]) return;
    known.set(other.tCharacterIndex);
    ++m_tScore[kScoreMode];
    if (CEPMgr* const book = GetRoundRecordBlock()) book->CalcEventEP(GetUserNumberOfCharacter(this), event);
}

void GamePlayer_TM2::BookGps() {
    CEPMgr* const book = GetRoundRecordBlock();
    // The book is tested first, so a call without one doesn't use up the round's single booking.
    if (book && !std::exchange(m_Round.m_bGpsBooked, true))
        book->CalcEventEP(GetUserNumberOfCharacter(this), kEPC4PickUp);
}

// --- What his client asks for

void GamePlayer_TM2::OnMessage(HOBJECT sender, MessageReader message) {
    // Reads from a copy, so that the base class gets the message from its beginning.
    MessageReader body = message;
    const auto number = static_cast<std::uint16_t>(body.ReadBits(16));
    if (HandleRequest(kRequests, *this, number, body)) return;
    CPlayerObj::OnMessage(sender, message);
    // Comes after the base class, to look from the position and rotation which that call leaves
    // behind.
    if (number == MSG_CS_VELANDROT) LookForGps();
}

void GamePlayer_TM2::LookForGps() {
    GameRule_TM2& rule = GameRule_TM2::GetInstance();
    if (rule.m_bGpsSpotted || !rule.m_StartDelay.m_bDone || !IsLiving(*this)) return;
    const auto spot = rule.GetGpsSpot();
    if (!spot) return;
    const LTVector eyes = GetPosition() + LTVector{0, kEyeHeight, 0};
    const LTVector way = *spot - eyes;
    // Only the sign of the product matters, so nothing is normalised: less than 90 degrees to
    // either side counts as in view, and exactly sideways gives 0 and doesn't. Both tests spare
    // the ray cast below.
    if (VectorLength(way) > kSight || DotProduct3(way, GetRotationForward(m_rRotation)) <= 0) return;
    if (!g_pServer->CastSegment(eyes, *spot, 0)) rule.SetGpsSpotted();
}

void GamePlayer_TM2::OnDefuseRequest(const GAMEPROTO_CS_REQ_CANDEFUSEC4& request) {
    if (IsDown()) return;
    GAMEPROTO_CS_REQ_CANDEFUSEC4 start = request;
    start.m_fDefuseTime = 0;  // the clients know it
    OnDefuseStart(start);
}

void GamePlayer_TM2::OnSafePickUp(const GAMEPROTO_CS_SAFE_PICKUPWEAPONREQ& request) {
    // Refused with an answer, unlike the defusing above, which is dropped silently.
    if (IsDown()) return SendCompletePickWeapon(kNoWeapon);
    GAMEPROTO_CS_PICKUPWEAPONREQ plain{.m_nWeaponHandle = request.m_nWeaponHandle, .m_nBag = request.m_nSlot};
    if (const CWeapon* const weapon = GetWeapon(request.m_nWeaponHandle)) {
        const GameRule_TM2& rule = GameRule_TM2::GetInstance();
        if (!rule.IsOneTimeValue(request.m_nPlayerKey) || !rule.IsOneTimeValue(request.m_nWeaponKey)) return;
        if (!IsWhole(request.m_vPlayer) || !IsWhole(request.m_vWeapon)) return;
        plain.m_vPosition = Decode(request.m_vPlayer, request.m_nPlayerKey);
        plain.m_vWeaponPosition = Decode(request.m_vWeapon, request.m_nWeaponKey);
        // A valid drop position on the server takes precedence over what the client says. Without
        // one the client's position has to do, with the wider reach of 500 instead of 250.
        const LTVector place = weapon->m_bDropValid ? weapon->m_vDropPosition : plain.m_vWeaponPosition;
        const float reach = weapon->m_bDropValid ? kPickUpDistance : kLoosePickUpDistance;
        // Written as a negated <= so that a distance that is not a number is refused as well.
        if (!(VectorDistance(GetPosition(), place) <= reach)) return;
    }
    OnPickUpWeaponReq(plain);
}

void GamePlayer_TM2::OnReqDropWeapon(const GAMEPROTO_CS_REQ_DROPWEAPON& request) {
    // The bomb is the exception: he may let go of it even while he is down.
    if (!IsDown() || request.m_nSlot == kTargetSlotBomb) CPlayerObj::OnReqDropWeapon(request);
}

void GamePlayer_TM2::OnMsgWearSackReq(const GAMEPROTO_CS_WEAR_SACK_REQ& request) {
    if (!IsDown()) CPlayerObj::OnMsgWearSackReq(request);
}

void GamePlayer_TM2::OnMsgClientFire(GAMEPROTO_CS_CLIENTFIRE& fire) {
    if (!IsDown()) CPlayerObj::OnMsgClientFire(fire);
}

void GamePlayer_TM2::OnSpecialKick(const GAMEPROTO_CS_SPECIAL_KICK& request) {
    if (!IsDown()) CPlayerObj::OnSpecialKick(request);
}

/// As often as it is asked for.
void GamePlayer_TM2::OnScoreInfoOnOff() {
    CPlayerObj::OnScoreInfoOnOff();
    m_nScoreBoardWait = 0;
}

/// No tool makes it faster here.
void GamePlayer_TM2::SendStartSetupC4(std::uint8_t player, float setupTime) {
    CCharacter* const planter = g_pCharacterMgr->GetCharacter(player);
    if (!planter) return;
    // The site is worked out from where the planter stands, not taken from the caller.
    const int site = CBombSites::GetInstance().GetNearestSiteIndex(planter->GetPosition());
    SendToClient(Pack(MSG_SC_START_SETUP_C4,
                      GAMEPROTO_SC_START_SETUP_C4{
                          .m_fTime = setupTime, .m_nPlayer = player, .m_nSite = static_cast<std::uint16_t>(site)}),
                 {});
}
