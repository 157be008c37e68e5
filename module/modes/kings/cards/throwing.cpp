// Missions in which something is thrown: the commander's axes, or a bomb that goes from follower to follower.

#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "equipment/weapon.h"
#include "modes/kings/cards/mission_players.h"
#include "player/launches.h"
#include "player/slot_weapon.h"
#include "protocol/kings_missions.h"
#include "protocol/read_request.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "shell/timers.h"
#include "shell/utils.h"

#include <algorithm>
#include <limits>

namespace {

constexpr std::uint16_t kAxe = 1544;  // weapon ids
constexpr std::uint16_t kFineAxe = 1540;
constexpr std::uint16_t kOwnFineAxe = 1377;  // who has it gets the fine one

// ---- Axes

class CMissionCard_ThrowAxe : public CMissionCard {
public:
    CMissionCard_ThrowAxe() {
        m_Commander = m_Follower = kOnlyBlade;
        m_Commander.m_nItems[kTargetSlotMelee] = kAxe;
        m_Commander.m_bNoRandomKnife = true;
    }

    void ReadScriptData() override {
        CMissionCard::ReadScriptData();
        ReadScriptValues(
            {{"Kings_ThrowingAxe_BombDamage", &m_fBombDamage}, {"Kings_ThrowingAxe_BombRange", &m_fBombRange}});
    }
    void ApplyCardWeapons(int player) override;
    // The blast in OnAxeLanded goes out as kAxe, whichever axe was thrown, so its type is among
    // those accepted here.
    bool IsRestrictedHit(CCharacter* victim, HOBJECT attacker, const DamageStruct& hit) override {
        return !IsHitByCommander(victim, attacker) || !IsOneOf(hit.m_tWeaponType, kAxe, kFineAxe);
    }
    void JudgeResults() override { JudgeByLife(); }
    void OnClientMessage(HCLIENT client, MessageReader message) override;

private:
    void OnAxeLanded(const GamePlayer_KingsMode& commander, const LTVector& position);

    float m_fBombDamage = 0;
    float m_fBombRange = 0;
};
REGISTER_MISSION_CARD(kCardThrowAxe, CMissionCard_ThrowAxe);

// The axe is picked by what the commander holds before the base method deals the card's weapons.
// kFineAxe is accepted as well as kOwnFineAxe: after a first call he may already hold the card's
// fine axe, and a second call would otherwise give him the plain one.
void CMissionCard_ThrowAxe::ApplyCardWeapons(int player) {
    GamePlayer_KingsMode* const character = FindKingsPlayer(GetCharacterInSlot(player));
    if (character && character->m_nRole == kKingsCommander) {
        const CWeapon* const own = GetWeapon(character->GetWeaponSlotItem(kTargetSlotMelee));
        m_Commander.m_nItems[kTargetSlotMelee] =
            own && IsOneOf(own->m_nWeaponId, kOwnFineAxe, kFineAxe) ? kFineAxe : kAxe;
    }
    CMissionCard::ApplyCardWeapons(player);
}

void CMissionCard_ThrowAxe::OnClientMessage(HCLIENT client, MessageReader message) {
    CMissionCard::OnClientMessage(client, message);
    // The base method got a copy of the reader, so whatever it has read, the id is still ahead
    // here.
    if (message.ReadBits(16) != MSG_CS_KINGS_REQ_THROWINGAXE_BOMB) return;
    const auto landing = ReadRequest<GAMEPROTO_CS_KINGS_REQ_THROWINGAXE_BOMB>(message);
    const GamePlayer_KingsMode* const commander = FindCommandingPlayer(client);
    // The sender has to be the commander and to name his own slot; a landing in somebody else's
    // name is dropped.
    if (!landing || !commander || commander->tCharacterIndex != landing->m_nPlayer) return;
    OnAxeLanded(*commander, landing->m_vPosition);
}

/// One landing for each axe.
void CMissionCard_ThrowAxe::OnAxeLanded(const GamePlayer_KingsMode& commander, const LTVector& position) {
    if (!TakeLanding(commander, {kAxe, kFineAxe}, position)) return;
    HurtAllNear(position, m_fBombRange,
                {.m_fDamageAmount = m_fBombDamage, .m_tWeaponType = kAxe, .m_eDamageType = kDamageExplosion},
                GetKingsCharacters(kKingsFollower));
}

// ---- A bomb with a fuse. A person who has it may pass it on, a computer player does so by chance.

class CMissionCard_ThrowBomb : public CMissionCard {
public:
    CMissionCard_ThrowBomb() {
        m_Commander = kNoGrenades;
        m_Follower = kOnlyBlade;
    }

    void ReadScriptData() override;
    void StartMission() override;
    void Update(float seconds) override;
    void JudgeResults() override;
    void ClearObjects() override;

    // A hit has to pass IsHitByCommander first. After that the bomber can be hurt by any weapon,
    // the others only by the bomb's.
    bool IsRestrictedHit(CCharacter* victim, HOBJECT attacker, const DamageStruct& hit) override {
        return !IsHitByCommander(victim, attacker) || (!IsBomber(victim) && hit.m_tWeaponType != m_nBombWeapon);
    }
    // With a ratio of 0.5, a hit of 100 becomes 50, while the blast of the bomb keeps its full
    // power.
    void AdjustHit(CCharacter*, DamageStruct& hit) override {
        if (hit.m_tWeaponType != m_nBombWeapon) hit.m_fDamageAmount *= m_fDamageRatio;
    }
    void OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) override;

    void OnClientLogIn(HCLIENT client) override {
        CMissionCard::OnClientLogIn(client);
        SendBomberChanged(client);
    }
    void OnClientLogOut(HCLIENT client, std::uint8_t player) override;
    void OnClientMessage(HCLIENT client, MessageReader message) override;

private:
    static void GiveBomb(GamePlayer_KingsMode& player);

    bool IsBomber(const CCharacter* character) const { return character && character->m_hObject == m_hBomber; }
    void PickRandomBomber();
    void ChangeBomber(const CCharacter* from, const CCharacter& to);
    void SetBomber(const CCharacter& character);
    void SendBomberChanged(HCLIENT client) const;  // null: to all
    void ExplodeBomb();

    // The bomb moves in two steps. ChangeBomber puts the receiver into m_hPending and starts
    // m_HandOver; when that is done, Update moves him to m_hBomber. Until then the old one still
    // counts as the bomber, and m_Fuse burns on.
    HOBJECT m_hBomber;   // who has it
    HOBJECT m_hPending;  // who is getting it
    TimeController m_HandOver;
    TimeController m_Fuse;
    float m_fNextPass = 0;  // seconds that a computer player keeps it
    float m_fSincePass = 0;

    // From the scripts.
    float m_fDamageRatio = 1;  // of the commander's hits on the bomber
    float m_fBombDistance = 1;
    float m_fBombPower = 0;
    float m_fBombTime = 0;  // seconds
    std::uint16_t m_nBombWeapon = kNoWeapon;
};
REGISTER_MISSION_CARD(kCardThrowBomb, CMissionCard_ThrowBomb);

void CMissionCard_ThrowBomb::ReadScriptData() {
    CMissionCard::ReadScriptData();
    ReadScriptValues({{"Kings_ThrowBomb_BombDistance", &m_fBombDistance},
                      {"Kings_ThrowBomb_BombPower", &m_fBombPower},
                      {"Kings_ThrowBomb_BombWeaponType", &m_nBombWeapon},
                      {"Kings_ThrowBomb_BombTime", &m_fBombTime},
                      {"Kings_ThrowBomb_DamageRatio", &m_fDamageRatio}});
}

void CMissionCard_ThrowBomb::StartMission() {
    CMissionCard::StartMission();
    // Drops what an earlier mission may have left. With m_hBomber empty, the first pick has no one
    // to take the bomb from, and ChangeBomber therefore lights the fuse.
    m_hBomber = m_hPending = {};
    m_HandOver = m_Fuse = {};
    for (GamePlayer_KingsMode* const player : GetMissionPlayers())
        if (player->m_nRole == kKingsFollower) GiveBomb(*player);
    PickRandomBomber();
}

// The bomb in their hands is only for show.

void CMissionCard_ThrowBomb::GiveBomb(GamePlayer_KingsMode& player) {
    // Without the charge nothing is given, and ClearObjects makes the same check, so that it
    // doesn't empty a slot this card didn't fill.
    if (!HasMissionCharge()) return;
    player.GiveSlotWeapon(kTargetSlotThrowableC4, kMissionCharge, false);
    player.TellWeapons();
}

void CMissionCard_ThrowBomb::ClearObjects() {
    if (!HasMissionCharge()) return;
    for (GamePlayer_KingsMode* const player : GetKingsPlayers()) EmptySlot(*player, kTargetSlotThrowableC4);
}

// Who has it.

void CMissionCard_ThrowBomb::PickRandomBomber() {
    std::vector<CCharacter*> candidates = GetKingsCharacters(kKingsFollower);
    // Only living followers other than the present bomber can be picked. If none is left, the bomb
    // stays where it is, and as m_fSincePass isn't reset, Update tries again for a computer player
    // each time.
    std::erase_if(candidates,
                  [this](const CCharacter* follower) { return !follower->IsAlive() || IsBomber(follower); });
    if (candidates.empty()) return;
    ChangeBomber(FindCharacterById(m_hBomber), *candidates[static_cast<std::size_t>(Rand()) % candidates.size()]);
    m_fNextPass = GetRandomFloat(4, 7);
    m_fSincePass = 0;
}

/// The fuse burns from the first one on, through whose hands it may go.
void CMissionCard_ThrowBomb::ChangeBomber(const CCharacter* from, const CCharacter& to) {
    constexpr std::uint32_t kHandOverTime = 1000;  // ms
    // Passing the bomb on doesn't touch the fuse, so nobody gains time by it. Only a bomb that
    // comes from no one starts anew, as after an explosion.
    if (!from) m_Fuse.Start(ToMilliseconds(m_fBombTime));
    // One hand-over at a time; a request during the second that it takes is lost.
    if (m_hPending) return;
    m_hPending = to.m_hObject;
    m_HandOver.Start(kHandOverTime);
    MessageWriter message = Pack(MSG_SC_KINGS_BOMBER_TARGET_CHANGING);
    message.WriteBits((from ? *from : to).tCharacterIndex, 8);
    message.WriteBits(to.tCharacterIndex, 8);
    // What is left of the fuse: started at 5000 for 30000 ms, it has 23000 left at 12000.
    message.WriteBits(m_Fuse.m_nStart + m_Fuse.m_nDuration - g_pServer->Milliseconds(), 32);
    SendToClient(message, {});
}

void CMissionCard_ThrowBomb::SetBomber(const CCharacter& character) {
    m_hBomber = character.m_hObject;
    SendBomberChanged({});
}

void CMissionCard_ThrowBomb::SendBomberChanged(HCLIENT client) const {
    const CCharacter* const bomber = FindCharacterById(m_hBomber);
    if (!bomber) return;
    MessageWriter message = Pack(MSG_SC_KINGS_BOMBER_TARGET_CHANGED);
    message.WriteBits(bomber->tCharacterIndex, 8);
    SendToClient(message, client);
}

void CMissionCard_ThrowBomb::Update(float seconds) {
    const std::uint32_t now = g_pServer->Milliseconds();
    m_HandOver.Update(now);
    m_Fuse.Update(now);
    m_fSincePass += seconds;
    if (m_Fuse.m_bDone) {
        // Reset before the explosion, or the fuse would go off again at the next update if no new
        // bomber is found.
        m_Fuse = {};
        ExplodeBomb();
        PickRandomBomber();
    }
    if (m_fSincePass > m_fNextPass) {
        const CCharacter* const bomber = FindCharacterById(m_hBomber);
        // A person may keep the bomb until the fuse has burnt down. If the bomber can't be found
        // any more, somebody else is picked.
        if (!bomber || bomber->IsComputerPlayer()) PickRandomBomber();
    }
    if (m_hPending && m_HandOver.m_bDone) {
        // m_hPending is emptied even if the receiver is gone, because ChangeBomber starts no new
        // hand-over as long as it is set.
        if (const CCharacter* const next = FindCharacterById(std::exchange(m_hPending, {}))) SetBomber(*next);
    }
}

void CMissionCard_ThrowBomb::OnClientMessage(HCLIENT client, MessageReader message) {
    if (message.ReadBits(16) != MSG_CS_KINGS_REQ_BOMBER_CHANGE) return;
    const CCharacter* const bomber = g_pCharacterMgr->GetCharacterByClient(client);
    const CCharacter* const target = GetCharacterInSlot(static_cast<int>(message.ReadBits(8)));
    // Only the one who has the bomb now can send it on, and a message that ended before the slot
    // was read doesn't count.
    if (target && IsBomber(bomber) && !message.IsPastEnd()) ChangeBomber(bomber, *target);
}

// If the bomber leaves, the bomb goes straight to the follower nearest to him, without the
// hand-over, and the fuse burns on. Squared distances do for the comparison: 9 against 16 ranks as
// 3 against 4.
void CMissionCard_ThrowBomb::OnClientLogOut(HCLIENT client, std::uint8_t player) {
    CMissionCard::OnClientLogOut(client, player);
    CCharacter* const leaver = GetCharacterInSlot(player);
    if (!leaver || !IsBomber(leaver)) return;
    const LTVector place = leaver->GetPosition();
    const CCharacter* nearest = nullptr;
    float distance = std::numeric_limits<float>::max();
    for (CCharacter* const follower : GetKingsCharacters(kKingsFollower)) {
        const float other = VectorDistanceSqr(follower->GetPosition(), place);
        if (follower == leaver || !(other < distance)) continue;
        nearest = follower;
        distance = other;
    }
    if (nearest) SetBomber(*nearest);
}

// The end of it.

void CMissionCard_ThrowBomb::ExplodeBomb() {
    if (!m_hBomber) return;
    // The handle is taken out before the damage is dealt. If the blast kills the bomber,
    // OnCharacterKilled no longer finds him as such and can't set off a second explosion from
    // within the first.
    CCharacter* const bomber = FindCharacterById(std::exchange(m_hBomber, {}));
    m_hPending = {};
    if (!bomber) return;
    MessageWriter message = Pack(MSG_SC_KINGS_BOMBER_DEAD);
    message.WriteBits(bomber->tCharacterIndex, 8);
    SendToClient(message, {});
    HurtAllNear(bomber->GetPosition(), m_fBombDistance,
                {.m_fDamageAmount = m_fBombPower, .m_tWeaponType = m_nBombWeapon}, GetKingsCharacters());
}

void CMissionCard_ThrowBomb::OnCharacterKilled(HOBJECT, CCharacter* victim, DamageStruct& hit) {
    // A bomber who falls to another weapon sets the bomb off where he is, and a new one is picked.
    // Deaths by the bomb itself are left out, as they follow from an explosion.
    if (!IsBomber(victim) || hit.m_tWeaponType == m_nBombWeapon) return;
    m_Fuse = {};
    ExplodeBomb();
    PickRandomBomber();
}

void CMissionCard_ThrowBomb::JudgeResults() {
    // A bomb that somebody still has goes off first, so that its damage is dealt before the
    // judging.
    ExplodeBomb();
    JudgeByLife();
}

}  // namespace
