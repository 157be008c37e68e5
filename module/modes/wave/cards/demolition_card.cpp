// A charge that its player throws and sets off. Where he dies, a grenade falls.

#include "character/character.h"
#include "modes/wave/cards/card_blast.h"
#include "modes/wave/cards/card_weapon.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/cards/demolition_c4.h"
#include "modes/wave/cards/tech_card.h"
#include "player/player_obj.h"
#include "protocol/throwing.h"
#include "protocol/wave.h"
#include "rules/round_mgr.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"

#include <cstdint>
#include <utility>

namespace {

// Sent to the clients as a number by SetState, so the order of the values is part of the protocol.
enum DemolitionState : std::uint8_t { kReady, kThrown, kStuck, kUsed };

// Runs in a circle: kReady until the first shot throws the charge, kThrown while it flies, kStuck
// once Adhere accepts a report, kUsed after it went off, and kReady again when Update finds the
// cool-down over. The charge is a separate object, known only by its handle, so each method looks
// it up anew and copes with its absence.
class DemolitionTech : public TechCard {
public:
    explicit DemolitionTech(CPlayerObj& owner) : TechCard(owner, kCardDemolition, kCardWeaponCharge) {}

    // Starts in kUsed, not kReady, so that the first Update without a cool-down goes through
    // SetState and tells the clients that the card is ready.
    void Init() override {
        RemoveCharge();
        m_nState = kUsed;
        TechCard::Init();
    }
    void Update(float seconds) override;
    void Release() override { RemoveCharge(); }
    void ReadCardScriptData() override;

    void Activate() override {
        // With a stuck charge, he gets the weapon again only if he doesn't hold it, as he needs it
        // to set the charge off. While the charge flies or the card cools down, nothing happens.
        if (m_nState == kReady || (m_nState == kStuck && !HoldsCardWeapon(GetOwner()))) GiveWeapon();
    }
    void OnWarheadFired() override;
    void OnAdhereRequest(MessageReader message) override {
        CDemolitionC4* const charge = FindCharge();
        // The state is checked before Adhere, which changes the charge. A refused report leaves
        // the state alone, so a later one can still succeed.
        if (charge && IsOneOf(m_nState, kReady, kThrown) && charge->Adhere(message)) SetState(kStuck);
    }
    void OnC4Damage(HOBJECT attacker, float amount) override {
        if (m_nState == kStuck) DamageCharge(attacker, amount);
    }
    void OnC4FlightReport(const LTVector& reference, MessageReader message) override;

    void OnOwnerDeath(CCharacter* character) override;
    void OnDestinyExplosion(CCharacter* player, MessageReader message) override;
    void OnOwnerRespawn() override {
        // The old charge vanishes without a blast. It is only inactive after this; the next Update
        // removes the object.
        if (CDemolitionC4* const charge = FindCharge()) charge->Detonate(false);
        m_nState = kUsed;
        ResetCoolDown();
    }

    void SendStateToClient(HCLIENT client) override {
        TechCard::SendStateToClient(client);
        const CDemolitionC4* const charge = FindCharge();
        // A client that gets the state later sees a stuck charge at its place of rest, through the
        // same message as a throw. One still in flight is not sent.
        if (charge && charge->IsActive() && charge->IsStuck())
            SendCharge(client, charge->GetRestPosition(), charge->GetLaunchRotation());
    }
    bool GetCardObjectPos(LTVector& position) const override {
        const CDemolitionC4* const charge = FindCharge();
        return charge && charge->IsActive() && g_pServer->GetPosition(m_hC4, position);
    }

private:
    CDemolitionC4* FindCharge() const { return FindObject<CDemolitionC4>(m_hC4); }
    void ThrowCharge(const CPlayerObj& owner);
    void DamageCharge(HOBJECT attacker, float amount) {
        CDemolitionC4* const charge = FindCharge();
        // Destroying the charge takes the same way as the second shot, so the weapon, the state
        // and the cool-down are dealt with there too.
        if (charge && charge->TakeDamage(attacker, amount)) OnWarheadFired();
    }
    void RemoveCharge() {
        // Detonate comes first, because it tells the clients that the charge vanishes and needs
        // the object for that. The handle is emptied along with the removal, so a second call
        // finds no charge.
        if (CDemolitionC4* const charge = FindCharge()) charge->Detonate(false);
        g_pServer->RemoveObject(std::exchange(m_hC4, {}));
    }
    // Changes the state and reports it. Init, ThrowCharge and OnOwnerRespawn set m_nState
    // directly, and so send no such message.
    void SetState(DemolitionState state) {
        m_nState = state;
        MessageWriter message = Pack(MSG_SC_TECHCARD_ACTIVE_DEMOLITION_ACTION);
        message.WriteBits(state, 8);
        SendCardMessage(message, false);
    }
    void SendCharge(HCLIENT client, const LTVector& position, const LTRotation& rotation) const;

    HOBJECT m_hC4;
    DemolitionState m_nState = kReady;
    CDemolitionC4::Charge m_Charge;
    DeathExplosion m_DeathExplosion;
};

void DemolitionTech::ReadCardScriptData() {
    ReadActiveData("Demolition", {{"CoolTime_Demolition", &m_fBaseCoolTime},
                                  {"Damage_Demolition", &m_Charge.m_fDamage},
                                  {"Radius_Demolition", &m_Charge.m_fRadius, {}, kCentimetres},
                                  {"ObjectHP_Demolition", &m_Charge.m_nHP}});
    // Reads the same script names as above, but from the passive data and into the explosion at
    // death, so charge and grenade can differ.
    ReadPassiveData("Demolition", {{"Radius_Demolition", &m_DeathExplosion.m_fRadius, {}, kCentimetres},
                                   {"Damage_Demolition", &m_DeathExplosion.m_fDamage}});
    // Set first, so that modes other than kGameTypeSuperSoldierTM keep a ratio of 1.
    m_DeathExplosion.m_fReductionRatio = 1;
    if (GetGameType() == kGameTypeSuperSoldierTM) GetScriptFloat("ReuctionRatio", m_DeathExplosion.m_fReductionRatio);
}

void DemolitionTech::Update(float seconds) {
    TechCard::Update(seconds);
    // Comes after the base class's Update, so it goes by the cool-down as that leaves it.
    if (m_nState == kUsed && !m_bCoolingDown) SetState(kReady);
    // Detonate only makes a charge inactive; here the object goes. This also clears away a charge
    // whose Launch stopped early for want of replication info.
    if (const CDemolitionC4* const charge = FindCharge(); charge && !charge->IsActive()) RemoveCharge();
}

// ---- The charge

/// He shoots: the first shot throws the charge, the second one sets it off. So does whoever destroys it.
void DemolitionTech::OnWarheadFired() {
    CPlayerObj* const owner = GetOwner();
    if (!owner || m_nState == kUsed) return;
    if (m_nState == kReady) {
        // A charge that still exists blocks a new throw, so there is one at a time.
        if (!FindCharge()) ThrowCharge(*owner);
        return;
    }
    // Reached from kThrown and kStuck alike. If the charge is already gone, the rest still runs,
    // and the card is not held up in its old state.
    if (CDemolitionC4* const charge = FindCharge()) charge->Detonate(true);
    if (owner->m_nCurrentWeaponSlot == kTargetSlotThrowableC4) TakeWeaponBack();
    SetState(kUsed);
    // Names the base class on purpose: the override above would do nothing in kUsed.
    TechCard::Activate();
}

void DemolitionTech::ThrowCharge(const CPlayerObj& owner) {
    constexpr float kUp = 10, kAhead = 100;
    const LTRotation rotation = owner.m_rRotation;
    LTVector position;
    g_pServer->GetPosition(m_hOwner, position);
    // The charge starts 10 above and 100 ahead of the player's position, turned as he is.
    position += kUp * QuaternionUpVector(rotation) + kAhead * GetRotationForward(rotation);

    auto* const charge = dynamic_cast<CDemolitionC4*>(g_pServer->CreateObject(
        g_pServer->FindClass("CDemolitionC4"), {.objectType = ObjectType::Model,
                                                .flags = kFlagBoxPhysics | 0x1000,
                                                .position = position,
                                                .rotation = rotation,
                                                .scale = {3, 3, 3},
                                                .modelFile = "MODELS\\PLAYERVIEW\\AI_WAVE\\WAVE_C4\\QV-C4.ltb"}));
    // The cast gives null if no object was made or it is of another class. The state moves on to
    // kThrown even so, and the next shot then leads to kUsed.
    if (charge) {
        charge->Launch(*this, position, rotation, m_Charge);
        m_hC4 = charge->m_hObject;
    }
    SendCharge({}, position, rotation);
    m_nState = kThrown;
}

void DemolitionTech::SendCharge(HCLIENT client, const LTVector& position, const LTRotation& rotation) const {
    const CPlayerObj* const owner = GetOwner();
    if (!owner) return;
    SendToClient(Pack(MSG_SC_TECHCARD_ACTIVE_DEMOLITION_CREATE,
                      GAMEPROTO_SC_WAVE_TECHCARD_DEMOLITION_CREATE{
                          .m_nPlayer = owner->tCharacterIndex, .m_vPosition = position, .m_rRotation = rotation}),
                 client);
}

void DemolitionTech::OnC4FlightReport(const LTVector& reference, MessageReader message) {
    constexpr float kTolerance = 250;
    const LTVector position = message.ReadDirection(), velocity = message.ReadDirection();
    CDemolitionC4* const charge = FindCharge();
    // Takes a report only within 250 of the reference: 240 away passes, 260 is dropped. A position
    // that isn't finite fails this comparison by itself, so only the velocity needs its own check.
    if (charge && IsFinite(velocity) && VectorDistance(reference, position) <= kTolerance)
        charge->SetFlight(position, velocity);
}

// ---- The grenade of the dead

void DemolitionTech::OnOwnerDeath(CCharacter* character) {
    constexpr LTVector kDown{0, -2500, 0};
    // Only a message goes out, with the grenade thrown straight down from where he died; no object
    // is created for it here. The base class hears of the death even without a character.
    if (character)
        SendToClient(Pack(MSG_SC_THROWGRENADE,
                          GAMEPROTO_SC_THROWGRENADE{.m_vPosition = character->GetPosition(),
                                                    .m_vVelocity = kDown,
                                                    .m_nWeaponId = kCardWeaponDeathGrenade,
                                                    .m_nPlayer = character->tCharacterIndex,
                                                    .m_fRoundTime = g_pRoundMgr ? g_pRoundMgr->m_fRoundPlayTime : 0}),
                     {});
    TechCard::OnOwnerDeath(character);
}

/// It may also destroy his own charge.
void DemolitionTech::OnDestinyExplosion(CCharacter* player, MessageReader message) {
    const auto place = m_DeathExplosion.Explode(*this, player, message);
    const CDemolitionC4* const charge = FindCharge();
    // Needs a place from Explode and a charge that sticks within the radius. The charge then takes
    // the full damage, whatever the distance. The owner is passed as attacker, because TakeDamage
    // refuses his teammates.
    if (place && charge && charge->IsStuck() &&
        VectorDistance(*place, charge->GetRestPosition()) <= m_DeathExplosion.m_fRadius)
        DamageCharge(m_hOwner, m_DeathExplosion.m_fDamage);
}

REGISTER_TECH_CARD(kCardDemolition, DemolitionTech, DemolitionTech);

}  // namespace
