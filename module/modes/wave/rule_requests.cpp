// What clients ask of the Wave rule. It sees their messages before their players do.
#include "modes/wave/wave_rule.h"

#include "ai/states/controller.h"
#include "character/character_mgr.h"
#include "data/weapon_bute.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/replication.h"
#include "modes/wave/smoke_volume.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/strikes/air_support.h"
#include "modes/wave/surrender_poll.h"
#include "modes/wave/target_rules.h"
#include "modes/wave/wave_player.h"
#include "player/launches.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <cmath>

namespace {

// Takes in the messages of clients and carries out those that concern Wave. OnClientMessage shows
// each one to air support and the surrender poll, then passes the body, read up to its number, to
// the handler that fits. Handlers compare what the client says with what the server knows, such as
// his card, his charges or a line of sight, and drop the message without an answer if it doesn't
// fit. Grenades go through WaveHook33 to ExplodeGrenade. The Joker's shot goes from FireJoker to
// JokerHit, which exchanges the shooter's card.
constexpr std::uint32_t kSmokeTime = 20000;  // ms
constexpr float kStunRange = 1.5f;           // of the grenade's radius
// At level 4 a victim's card is left alone by StopCard, from level 5 on it is stopped.
constexpr int kLowestLevelWithSkill = 5;
constexpr float kMuzzleDistance = 30;

GamePlayer_Wave* FindPlayer(HCLIENT client) {
    // Null if the client has no character, or one of another class, so callers have to check.
    return dynamic_cast<GamePlayer_Wave*>(g_pCharacterMgr->GetCharacterByClient(client));
}

// ---- What is only passed on

void ForwardToSendBox(MessageReader whole, MessageReader body) {
    const HOBJECT box = body.ReadObject();
    // The client names the object, so its class is checked first. The box gets the whole message,
    // with the number still in front.
    if (IsObjectOfClass("Explode_SendBox", box)) g_pServer->SendToObject(whole, {}, box);
}

/// Everybody sees where a Panther card aims, and where it strikes.
void RelayPanther(const CCharacter& player, MessageReader message, MessageNumber answer) {
    const TechCard* const card = FindTechCard(player.m_hObject);
    if (!card || card->GetCardType() != kCardPanther || !player.m_bAlive) return;
    // The last shot leaves no charges, so HasJustFired lets through the notice that belongs to it.
    if (card->m_nCharges < 1 && !card->HasJustFired()) return;
    MessageWriter notice = Pack(answer);
    notice.WriteBits(message.ReadBits(8), 8);
    const LTVector point = message.ReadDirection();
    // Nothing has been sent yet, so a direction with NaN or infinity drops the whole notice.
    if (!IsFinite(point)) return;
    notice.WriteDirection(point);
    SendToClient(notice, {});
}

// ---- Grenades

void StunSoldiers(const LTVector& position, float radius) {
    // A radius of 200 searches a sphere of 300.
    for (const HOBJECT object : g_pServer->ObjectsInSphere(position, kStunRange * radius, kFindMonsters)) {
        const auto* const soldier = FindObject<AIServerObject_Wave>(object);
        LTVector target;
        if (!soldier || !soldier->m_pController || !g_pServer->GetPosition(object, target)) continue;
        // Being near is not enough: a soldier without a clear line to the grenade isn't stunned.
        if (HasClearLineToTarget(position, target, object)) soldier->m_pController->ChangeState(kWaveStateStun);
    }
}

/// A grenade of his own goes off, and reaches no further than it can.
void ExplodeGrenade(const CCharacter& thrower, MessageReader message) {
    const LTVector position = message.ReadPosition();
    const auto kind = static_cast<int>(message.ReadBits(16));
    const float radius = message.ReadFloat();
    // Has to come before the clamp below, which would let a NaN radius through unchanged.
    if (!IsFinite(position) || !std::isfinite(radius)) return;
    // The landing has to match a grenade of this thrower in kind and position, otherwise nothing
    // goes off.
    const WeaponBute* const grenade = TakeGrenadeLanding(thrower, kind, position);
    if (!grenade) return;
    // Smoke takes no notice of the radius sent. For the others it is held between 0 and the
    // grenade's range: 900 with a range of 400 counts as 400, and a negative one as 0.
    if (kind == kSmokeGrenade)
        CreateSmokeVolume(position, kSmokeTime);
    else
        StunSoldiers(position, std::clamp(radius, 0.0f, grenade->Range));
}

// ---- The Joker's shot

/// The level doesn't stop it: the first body on the line has to be the target.
bool HasLineOfSight(const CCharacter& shooter, HOBJECT target) {
    LTVector from, to;
    if (!g_pServer->GetPosition(shooter.m_hObject, from) || !g_pServer->GetPosition(target, to)) return false;
    from += kMuzzleDistance * GetRotationForward(shooter.m_rRotation);
    const auto isBody = [&](HOBJECT object) {
        return object != shooter.m_hObject && g_pCommon->TypeOf(object) == ObjectType::Model;
    };
    constexpr std::uint32_t kRayFlags = 3;
    const auto hit = g_pServer->CastSegment(from, to, kRayFlags, isBody);
    // Somebody else standing in between is hit first, and then the target doesn't count.
    return hit && hit->object == target;
}

bool AreTeamMates(HOBJECT a, HOBJECT b) {
    const PlayerReplicationInfo *const first = FindPlayerReplicationInfo(a), *const second =
                                                                                 FindPlayerReplicationInfo(b);
    // Without a record on either side the answer is false, and JokerHit then treats the target as
    // an enemy.
    return first && second && first->m_TeamIndex == second->m_TeamIndex;
}

void StopCard(HOBJECT victim, float duration) {
    TechCard* const card = FindTechCard(victim);
    const CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(victim);
    const PlayerReplicationInfo* const info = FindPlayerReplicationInfo(victim);
    if (!card || !character || !character->IsAlive() || !info || info->m_Level < kLowestLevelWithSkill) return;
    // The cool time is set on the card first, then its active and its continuous effect are ended.
    card->SetCoolTime(duration);
    StopTechCardActive(victim);
    EndTechCardContinuous(victim, kEndCardGone);
}

/// He gets the card of whom he has hit, for one use. An enemy can't use his own one for a while.
void JokerHit(WaveGameInfo& rule, CCharacter& shooter, HOBJECT target) {
    const TechCard* const joker = FindTechCard(shooter.m_hObject);
    if (!joker || !target || target == shooter.m_hObject || !HasLineOfSight(shooter, target)) return;
    // Copied now, because SwapToTemporaryCard replaces the shooter's card and the pointer to the
    // Joker must not be used after that.
    const float duration = joker->GetJokerDuration(), coolTime = joker->m_fCoolTime;
    const int enchantLevel = joker->m_nEnchantLevel;
    RemoveCardWeapon(&shooter, joker->m_wCardWeapon);
    if (!AreTeamMates(shooter.m_hObject, target)) {
        StopCard(target, duration);
        CBuffManager::GetInstance().AddBuff(kBuffHitByJoker, shooter.m_hObject, target, nullptr, 1, 1, false, 0);
    }

    MessageWriter notice = Pack(MSG_SC_JOKERSKILLSHOT_HIT);
    notice.WriteObject(shooter.m_hObject);
    notice.WriteObject(target);
    notice.WriteFloat(duration);
    SendToClient(notice, {});

    if (const TechCard* const card = FindTechCard(target)) {
        // The borrowed card is of the target's type but gets the enchant level of the Joker. For a
        // Panther, SetCardEnchantLevel also fills up the charges.
        SwapToTemporaryCard(&shooter, card->GetCardType(), card);
        rule.SetCardEnchantLevel(shooter.m_hObject, enchantLevel);
    } else {
        // A target without a card still gives him something to use.
        SwapToTemporaryCard(&shooter, kCardDemolition, nullptr);
    }
    // Looked up again, since this is the new card by now. It takes over the cool time the Joker
    // had.
    if (TechCard* const card = FindTechCard(shooter.m_hObject)) card->SetCoolTimeAndBase(coolTime);
}

void FireJoker(WaveGameInfo& rule, GamePlayer_Wave& shooter, MessageReader message) {
    TechCard* const card = FindTechCard(shooter.m_hObject);
    // TakeJokerShot stands last, so it is not called for a player who holds another card.
    if (!card || card->GetCardType() != kCardJoker || !shooter.TakeJokerShot()) return;
    // The Joker's effect ends with the shot, whether or not JokerHit then accepts the target.
    card->EndContinuous(kEndCardGone);
    JokerHit(rule, shooter, message.ReadObject());
}

}  // namespace

void WaveGameInfo::OnClientMessage(HCLIENT client, MessageReader message) {
    // A copy with a reading position of its own: body moves past the number, while message stays
    // at the start for those who read it whole.
    MessageReader body = message;
    const std::uint32_t number = body.ReadBits(16);
    if (IsOneOf(number, MSG_CS_VELANDROT, MSG_CS_GUNDIRROT)) return;  // most of all messages, and none of them for it
    WaveAirSupport::GetInstance().OnClientMessage(client, message);
    WaveSurrenderPoll::GetInstance().OnClientMessage(client, message);
    GamePlayer_Wave* const player = FindPlayer(client);
    // Air support and the poll have had the message by now, even from a client without a Wave
    // player.
    if (!player) return;
    switch (number) {
        case MSG_CS_SENDBOX_CREATE: return ForwardToSendBox(message, body);
        case MSG_CS_TECHCARD_CHANGE: return WaveHook32(client, body);
        case MSG_CS_TECHCARD_ACTIVE_PLAY: return WaveHook30(client);
        case MSG_CS_TECHCARD_ACTIVE_PLAY_ANIMATION_END:
            // Asked on arrival, since the animation ran at the client and he may no longer be able
            // to fire.
            if (CanFireCardWeapon(player)) WaveHook31(client, body);
            return;
        case MSG_CS_TECHCARD_PASSIVE_DESTINY_EXPLOSION:
            if (player->TakeDeathExplosion()) WaveHook35(client, body);
            return;
        case MSG_CS_TECHCARD_ACTIVE_MEDIC_AMPULE_BROKEN: return WaveHook34(client, body);
        case MSG_CS_GRENADEBOOM_INFO: return WaveHook33(client, body);
        case MSG_CS_WAVE_MARKSMAN_FIRE_SECURITY_CHECK: return OnMarksmanSecurityCheck(client, body);
        case MSG_CS_WAVE_PANTHER_TARGGETING_REQ: return RelayPanther(*player, body, MSG_SC_WAVE_PANTHER_READY_ACK);
        case MSG_CS_WAVE_PANTHER_FIRE_REQ: return RelayPanther(*player, body, MSG_SC_WAVE_PANTHER_FIRE_ACK);
        case MSG_CS_DAMAGEFAILBYSHIELD: return WaveHook71(client, body);
        case MSG_CS_COLLIDE_FUZZY_GRENADE: return OnFuzzyPlaceRequest(client, body);
        case MSG_CS_BOOM_FUZZYATTACH: return OnFuzzyTargetRequest(client, body);
        case MSG_CS_TECHCARD_ACTIVE_STOP:
            if (TechCard* const card = FindTechCard(player->m_hObject)) card->OnActiveStop();
            return;
        case MSG_CS_JOKERSKILL_SHOT: return FireJoker(*this, *player, body);
        default: return;
    }
}

void WaveGameInfo::WaveHook33(HCLIENT client, MessageReader message) {
    if (const CCharacter* const thrower = FindPlayer(client)) ExplodeGrenade(*thrower, message);
}
