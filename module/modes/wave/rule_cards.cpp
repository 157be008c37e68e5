// What clients ask of their tech cards, and the rule's words to creeps, air strikes and squads.
#include "modes/wave/wave_rule.h"

#include "character/character_mgr.h"
#include "character/find_character.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/creeps/creep_mgr.h"
#include "modes/wave/squads/squad_pair.h"
#include "modes/wave/strikes/air_support.h"
#include "player/player_obj.h"
#include "rules/participants.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <cmath>

namespace {

struct Sender {
    CCharacter* character;
    TechCard* card;  ///< both, or neither
};

// Goes from client to character to card. A character without a card gives two nulls, so the
// handlers need to test only the card before they use either.
Sender FindSender(HCLIENT client) {
    CCharacter* const character = g_pCharacterMgr->GetCharacterByClient(client);
    TechCard* const card = character ? FindTechCard(character->m_hObject) : nullptr;
    return card ? Sender{character, card} : Sender{};
}

}  // namespace

// --- Tech cards

void WaveGameInfo::WaveHook30(HCLIENT client) {
    const auto [character, card] = FindSender(client);
    // A dead character keeps his card but can't start it.
    if (card && character->IsAlive()) card->TryActivate();
}

void WaveGameInfo::WaveHook31(HCLIENT client, MessageReader message) {
    if (TechCard* const card = FindSender(client).card) card->OnActiveAnimationEnd(message.ReadBits(1) != 0);
}

void WaveGameInfo::WaveHook32(HCLIENT client, MessageReader message) {
    auto* const player = dynamic_cast<CPlayerObj*>(g_pCharacterMgr->GetCharacterByClient(client));
    // Besides a player object, the sender needs a place in the match; others can't change cards.
    if (!player || !PlaysInMatch(player->tCharacterIndex)) return;
    const auto type = static_cast<std::uint16_t>(message.ReadBits(16));
    // The check for permission applies to real card types only. Any other number passes and
    // reaches ReplaceTechCard, which is how a card is given up without a new one.
    if (IsCardType(type) && !MayTakeCard(*player)) return;  // otherwise he only puts his away
    const TechCard* const card = FindTechCard(player->m_hObject);
    // Asking again for the card he already holds leaves the card weapon in his hands, unless that
    // card is just activating. Every other request puts the weapon away first, while the old card
    // is still there. ReplaceTechCard runs in both cases.
    const bool onlyShowsIt = card && card->GetCardType() == type && !card->m_bActivating;  // as the match begins
    if (!onlyShowsIt) PutCardWeaponAway(*player);
    ReplaceTechCard(player, type);
}

void WaveGameInfo::WaveHook34(HCLIENT client, MessageReader message) {
    const auto [character, card] = FindSender(client);
    if (card) card->OnAmpuleBroken(character, message);
}

void WaveGameInfo::WaveHook35(HCLIENT client, MessageReader message) {
    const auto [character, card] = FindSender(client);
    if (card) card->OnDestinyExplosion(character, message);
}

void WaveGameInfo::WaveHook36() { ReloadTechCardScripts(); }

void WaveGameInfo::OnMarksmanSecurityCheck(HCLIENT client, MessageReader message) {
    TechCard* const card = FindSender(client).card;
    const float value = message.ReadFloat();
    // The client may send any bit pattern as a float. A NaN would make later comparisons false, so
    // only finite values reach the card.
    if (card && std::isfinite(value)) card->OnSecurityCheckValue(value);
}

void WaveGameInfo::OnFuzzyPlaceRequest(HCLIENT client, MessageReader message) {
    TechCard* const card = FindSender(client).card;
    // Only the two fuzzy cards place objects; the request is dropped for any other card before its
    // content is read.
    if (!card || !IsOneOf(card->GetCardType(), kCardFuzzy, kCardGoldFuzzy)) return;
    const LTVector position = message.ReadPosition();
    const LTRotation rotation = message.ReadRotation();
    // IsFinite takes three components, so the fourth of the rotation is tested by itself. One bad
    // number drops the whole request.
    if (IsFinite(position) && IsFinite({rotation.x, rotation.y, rotation.z}) && std::isfinite(rotation.w))
        card->CreateAttachObject(position, rotation);
}

void WaveGameInfo::OnFuzzyTargetRequest(HCLIENT client, MessageReader message) {
    TechCard* const card = FindSender(client).card;
    if (!card || !IsOneOf(card->GetCardType(), kCardFuzzy, kCardGoldFuzzy)) return;
    // The kind precedes the point in the message, so it must be read first even if the point is
    // then rejected.
    const auto kind = static_cast<int>(message.ReadBits(8));
    if (const LTVector point = message.ReadDirection(); IsFinite(point)) card->Explode(kind, point);
}

void WaveGameInfo::WaveHook71(HCLIENT client, MessageReader message) {
    // The sender needs a character, but no card and no record.
    if (!g_pCharacterMgr->GetCharacterByClient(client)) return;
    MessageWriter notice = Pack(MSG_SC_DAMAGEFAILBYSHIELD);
    notice.WriteBits(0, 8);
    // Copies three fields of 8, 16 and 1 bits from the request to the notice. Each is read and
    // written in the same step, so their order stays as it came; the byte 0 before them is added
    // here.
    for (const unsigned bits : {8u, 16u, 1u}) notice.WriteBits(message.ReadBits(bits), bits);
    const LTVector point = message.ReadDirection();
    // By now the notice is half written, but nothing has been sent, so returning simply discards
    // it.
    if (!IsFinite(point)) return;
    notice.WriteDirection(point);
    SendToClient(notice, {});
}

// --- Difficulty, creeps, air strikes, squads

void WaveGameInfo::WaveHook46(int difficulty) {
    // The difficulty is kept in m_nRespawnRoomValue, whatever that name suggests; the score for
    // air strikes is loaded anew after each change.
    m_nRespawnRoomValue = difficulty;
    WaveAirSupport::GetInstance().LoadActivationScore();
}

void WaveGameInfo::WaveHook47() { WaveCreepMgr::GetInstance().ShortenResetWaits(); }
void WaveGameInfo::WaveHook55(int team) { WaveAirSupport::GetInstance().OfferAirStrike(team); }
void WaveGameInfo::WaveHook56() { WaveAirSupport::GetInstance().CheckMarks(); }
void WaveGameInfo::WaveHook57(HOBJECT monster, int team) { WaveSquadPair::GetInstance().OnSquadCounter(team); }
void WaveGameInfo::WaveHook58(HOBJECT monster) { WaveSquadPair::GetInstance().OnSquadMemberEvent(monster); }
