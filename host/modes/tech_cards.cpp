/*
 * Plays the tech card of each made-up player as a small state machine driven by the server's
 * messages. Hear keeps one Card per slot up to date, Act starts a use once the card is ready, and
 * GoOn takes it further step by step. What a client reports only after a flight or a blast is
 * queued with Later and said by SayReports. Act sends whatever is due for all players, not just
 * for the one who acts, so the queue moves as long as somebody gets that far.
 */
#include "host/modes/tech_cards.h"

#include "character/damage_types.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "protocol/player.h"
#include "protocol/throwing.h"
#include "protocol/wave.h"

#include <algorithm>
#include <utility>

namespace host {

namespace {

// Decides what GoOn does at each step, and how long a use lasts: Lasts, Throw and Shield are over
// after one step, Charge after two, and a Warhead fires until Act stops it.
enum class Use {
    Lasts,    ///< does its work by itself
    Shots,    ///< a gun, a flag
    Throw,    ///< an ampoule, a grenade
    Warhead,  ///< a launcher
    Charge,   ///< is thrown, then set off
    Shield,
};

struct CardKind {
    int type;
    const char* name;
    Use use;
    std::uint16_t weapon = 0;  ///< what is thrown
};
// A Warhead card needs its weapon too, since SeeWarhead puts it into the blast that it reports.
// Each type may stand here only once, because FindKind takes the first match.
constexpr CardKind kCards[] = {
    {kCardDemolition, "Demolition", Use::Charge},
    {kCardMedic, "Medic", Use::Throw, kCardWeaponAmpoule},
    {kCardMarksman, "Marksman", Use::Lasts},
    {kCardJuggernaut, "Juggernaut", Use::Lasts},
    {kCardBlaster, "Blaster", Use::Warhead, kCardWeaponBlaster},
    {kCardPanther, "Panther", Use::Warhead, kCardWeaponPanther},
    {kCardHunter, "Hunter", Use::Shots},
    {kCardShock, "Shock", Use::Shots},
    {kCardShield, "Shield", Use::Shield},
    {kCardGoldBlaster, "Gold blaster", Use::Warhead, kCardWeaponGoldBlaster},
    {kCardFuzzy, "Fuzzy", Use::Throw, kCardWeaponFuzzy},
    {kCardCommander, "Commander", Use::Shots},
    {kCardGoldShock, "Gold shock", Use::Shots},
    {kCardGoldFuzzy, "Gold fuzzy", Use::Throw, kCardWeaponGoldFuzzy},
    {kCardJoker, "Joker", Use::Shots},
};

// Null for a type that isn't in the table. Begin and SeeWarhead check for that; GoOn and Throw
// rely on Begin having done so.
const CardKind* FindKind(int type) {
    const auto kind = std::ranges::find(kCards, type, &CardKind::type);
    return kind == std::end(kCards) ? nullptr : kind;
}

// Starts a message with the slot in 8 bits and then the place. Callers append further fields, so
// this order is part of the message's layout.
MessageWriter At(MessageNumber number, const MadeUpPlayer& player, const LTVector& place) {
    MessageWriter message = Pack(number);
    message.WriteBits(player.Slot(), 8);
    message.WriteDirection(place);
    return message;
}

}  // namespace

// ---- What the server says

void TechCards::HearEverybody(std::uint32_t number, MessageReader message) {
    if (number == MSG_SC_FIRE_TECHCARDWARHEAD) SeeWarhead(message);
}

void TechCards::Hear(MadeUpPlayer& player, std::uint32_t number, MessageReader message) {
    Card& card = m_Cards[player.Slot()];
    switch (number) {
        case MSG_SC_TECHCARD_CHANGE:
            // Assigning a whole new Card also clears isReady and step. A use that is under way
            // ends with the old card, so GoOn doesn't meet a type that Begin hasn't looked up.
            if (message.ReadBits(8) == player.Slot()) card = {.type = static_cast<int>(message.ReadBits(16))};
            break;
        case MSG_SC_TECHCARD_ACTIVE_BEGIN: card.isReady = message.ReadBits(16) != 0; break;  // its charges
        case MSG_SC_TECHCARD_ACTIVE_END: card.isReady = false; break;
        // Only the use is dropped. A card that was ready before stays ready.
        case MSG_SC_RESPAWN: card.step = 0; break;
        case MSG_SC_YOUDEAD:  // some cards leave a grenade
            // His place is taken when the report is said, half a second later, not when it is
            // queued.
            Later(player, 0.5, [](MadeUpPlayer& dead) {
                dead.Say(At(MSG_CS_TECHCARD_PASSIVE_DESTINY_EXPLOSION, dead, dead.Middle()));
            });
            break;
    }
}

// ---- A use

bool TechCards::Act(MadeUpPlayer& player) {
    SayReports(player.Time());
    Card& card = m_Cards[player.Slot()];
    // Step 0 means that no use is going on. A ready card waits here until the round runs and he
    // has a target.
    if (card.step == 0) return card.isReady && m_Ground.isRoundRunning && player.Target() && Begin(player, card);
    // True while he waits between two steps, so that he counts as busy.
    if (player.Time() < card.next) return true;
    // For a use begun at 10 s, steps may come from 10.5 s on, at least 0.6 s apart and before 16
    // s, which makes ten at most. Losing his target or the weapon in this slot ends it sooner.
    const bool goesOn = player.Time() < card.end && player.Target() && player.HasWeapon(kTargetSlotThrowableC4);
    if (goesOn && GoOn(player, card)) return true;
    // Reached however the use has ended, so he takes his primary weapon again in each case.
    card.step = 0;
    player.TakeWeapon(kTargetSlotPrimary);
    return false;
}

bool TechCards::Begin(MadeUpPlayer& player, Card& card) {
    constexpr double kPreparation = 0.5, kPatience = 6;  // seconds
    const CardKind* const kind = FindKind(card.type);
    if (!kind) return false;
    card.step = 1;
    card.next = player.Time() + kPreparation;
    card.end = player.Time() + kPatience;
    // Cleared at once, so that one MSG_SC_TECHCARD_ACTIVE_BEGIN gives one use.
    card.isReady = false;
    player.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);
    m_Ground.tell(player.Who().name + " uses the " + kind->name + " card.");
    return true;
}

/// False when he has done all that he does with it.
bool TechCards::GoOn(MadeUpPlayer& player, Card& card) {
    const CardKind& kind = *FindKind(card.type);
    // The first call sees step 1, as Begin has set it, while the card already holds the number of
    // the next one.
    const int step = card.step++;
    card.next = player.Time() + 0.6;
    switch (kind.use) {
        case Use::Lasts: return false;
        case Use::Shots:
            // Only steps 1 to 3 can bring another flag. From step 4 on he just shoots.
            if (card.type == kCardCommander && step < 4 && m_Ground.Chance(60)) {
                player.Say(MSG_CS_TECHCARD_ACTIVE_PLAY);  // the next flag
                return true;
            }
            player.ShootTarget();
            if (card.type == kCardJoker) {
                MessageWriter hit = Pack(MSG_CS_JOKERSKILL_SHOT);
                hit.WriteObject(player.Target());
                player.Say(hit);
            }
            // The hunter has a single shot and goes on to the end message below. The others keep
            // shooting until Act stops them.
            if (card.type != kCardHunter) return true;
            break;
        case Use::Throw: Throw(player, card); return false;
        case Use::Warhead: FireWarhead(player, card); return true;
        case Use::Charge: {
            // Said in both steps: the first throws the charge, the second sets it off. The report
            // that it has stuck is due after 0.5 s and the second step after 0.6 s, and Act says
            // due reports before it calls GoOn, so the order holds even if both fall into one
            // call.
            player.Say(MSG_CS_FIRE_TECHCARDWARHEAD, GAMEPROTO_SC_TECHCARDWARHEAD_FIRE{.m_nIndex = 0});
            if (step > 1) return false;
            MessageWriter stuck = Pack(MSG_CS_TECHCARD_ACTIVE_DEMOLITION_ADHERE);
            stuck.WriteBits(kNoPlayer, 8);
            stuck.WriteFloat(0.4f);  // the times of its flight between which it has met something
            stuck.WriteFloat(0.5f);
            stuck.WriteBits(1, 1);
            stuck.WriteDirection(player.TargetPlace());
            Later(player, 0.5, [stuck](MadeUpPlayer& thrower) { thrower.Say(stuck); });
            return true;
        }
        case Use::Shield: break;
    }
    // Only the hunter's shot and the shield get here; the other uses have returned above.
    MessageWriter end = Pack(MSG_CS_TECHCARD_ACTIVE_PLAY_ANIMATION_END);
    end.WriteBits(1, 1);
    player.Say(end);
    return false;
}

void TechCards::Throw(MadeUpPlayer& player, const Card& card) {
    // The velocity sent is the whole way to the target, which fits a flight of exactly one second.
    // With another value the way would have to be divided by it.
    constexpr double kFlight = 1;
    const LTVector place = player.TargetPlace(), way = place - player.Middle();
    player.Say(MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_vPosition = player.Eyes(),
                                                              .m_vVelocity = way,
                                                              .m_nWeaponId = FindKind(card.type)->weapon});
    if (card.type == kCardMedic) {
        MessageWriter broken = At(MSG_CS_TECHCARD_ACTIVE_MEDIC_AMPULE_BROKEN, player, place);
        broken.WriteDirection({0, -1, 0});
        return Later(player, kFlight, [broken](MadeUpPlayer& medic) { medic.Say(broken); });
    }
    // It sticks, and goes off some times.
    MessageWriter stuck = Pack(MSG_CS_COLLIDE_FUZZY_GRENADE);
    stuck.WritePosition(place);
    stuck.WriteRotation({});
    Later(player, kFlight, [stuck](MadeUpPlayer& thrower) { thrower.Say(stuck); });
    constexpr int kBlasts = 4;
    // The blasts come 2, 3, 4 and 5 s after the throw, and only the last one carries a 1.
    for (int i = 1; i <= kBlasts; ++i) {
        MessageWriter boom = Pack(MSG_CS_BOOM_FUZZYATTACH);
        boom.WriteBits(i == kBlasts ? 1 : 0, 8);
        boom.WriteDirection(place);
        Later(player, kFlight + i, [boom](MadeUpPlayer& thrower) { thrower.Say(boom); });
    }
}

void TechCards::FireWarhead(MadeUpPlayer& player, const Card& card) {
    constexpr float kCharged = 1;
    MessageWriter request = Pack(MSG_CS_REQ_FIRE_TECHCARDWARHEAD);
    request.WriteBits(static_cast<std::uint32_t>(card.type), 16);
    if (card.type == kCardPanther) {
        player.Say(At(MSG_CS_WAVE_PANTHER_TARGGETING_REQ, player, player.TargetPlace()));
        player.Say(At(MSG_CS_WAVE_PANTHER_FIRE_REQ, player, player.TargetPlace()));
        request.WriteFloat(kCharged);
    }
    player.Say(request);
    // The second position is the one that SeeWarhead takes as the centre of the blast.
    player.Say(MSG_CS_FIRE_TECHCARDWARHEAD, GAMEPROTO_SC_TECHCARDWARHEAD_FIRE{
                                                .m_nIndex = player.Slot(),
                                                .m_vPositions = {player.Eyes(), player.TargetPlace()}});
}

// ---- Blasts of warheads: each client reports what they do to its player, and the shooter's what else they hit

void TechCards::SeeWarhead(MessageReader message) {
    constexpr double kFlight = 0.7;
    const CardKind* const kind = FindKind(static_cast<int>(message.ReadBits(16)));
    const auto warhead = Read<GAMEPROTO_SC_TECHCARDWARHEAD_FIRE>(message);
    const MadeUpPlayer* const shooter = m_Ground.InSlot(warhead.m_nIndex);
    if (!kind || kind->use != Use::Warhead || !shooter) return;
    // The lambda runs after this call has returned, so it holds copies. The pointer to the kind
    // stays good because kCards lives as long as the program.
    const auto explode = [this, kind, warhead](MadeUpPlayer& player) {
        ReportBlast(player, warhead.m_vPositions[1],
                    {kind->weapon, warhead.m_fParameters[0], warhead.m_fParameters[1], kDamageTechCard});
    };
    Later(*shooter, kFlight, explode);
}

void TechCards::ReportBlast(MadeUpPlayer& shooter, const LTVector& centre, const Blast& blast) {
    // Players are told whatever their team is; only the monsters below are sifted by team.
    for (const auto& player : m_Ground.players) player->SufferBlast(centre, blast, shooter.Slot());
    for (const Monster& monster : m_Ground.monsters)
        if (monster.team != shooter.Who().team) shooter.ReportBlast(monster, centre, blast);
}

void TechCards::SayReports(double now) {
    for (std::size_t i = 0; i < m_Reports.size(); ++i) {
        if (m_Reports[i].time > now) continue;
        const Report report = std::move(m_Reports[i]);
        // Taken out before it is said, so that saying it may queue new reports without touching
        // this one. At index 0 the decrement wraps around and the loop's increment brings it back
        // to 0. Reports that are due together go out in the order in which they were queued.
        m_Reports.erase(m_Reports.begin() + static_cast<std::ptrdiff_t>(i--));
        for (const auto& player : m_Ground.players)
            if (player->Slot() == report.slot && player->IsInside()) report.say(*player);
    }
}

}  // namespace host
