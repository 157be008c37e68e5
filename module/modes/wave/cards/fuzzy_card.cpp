// A grenade that sticks and goes off several times. Besides, the next hit on its player does no harm.

#include "character/character.h"
#include "character/damage_types.h"
#include "modes/wave/cards/card_blast.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/replication.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/throwing.h"
#include "script/script_host.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"
#include "shell/timers.h"
#include "shell/utils.h"
#include "world/level_object.h"

#include <algorithm>
#include <cstdint>
#include <optional>
#include <utility>
#include <vector>

// Runs a sticky grenade that goes off several times, and a passive that cancels one hit and then
// has to cool down. A throw adds a Grenade entry; after that the thrower's client reports where it
// sticks (CreateAttachObject, which puts this model there) and where each blast happens (Explode),
// and the reports are checked against the entries before damage is dealt. An entry goes with its
// final blast, with Release, or when too many are open. The passive is switched by
// MakePassiveReady and UsePassive, which also send notices, while Update waits for its timer.
class FuzzyAttachObject : public LevelObject {
    void OnPrecreate(ObjectCreateInfo& info, bool /*isFromLevel*/) override {
        info.objectType = ObjectType::Model;
        info.flags = kFlagVisible;
        info.scale = {5, 5, 5};
        info.modelFile = "Models/weapons/c4-setup.ltb";
        info.skins = {"ModelTextures/weapons/l-c4.dtx", "ModelTextures/weapons/l-c4-disp.dtx"};
    }
};
// CreateAttachObject looks the class up by this name as a string, so a new name has to be changed
// there too.
REGISTER_CLASS(FuzzyAttachObject);

namespace {

// What Explode gets as kind for the last blast. Other values count as ordinary blasts.
constexpr int kFinalBoom = 1;

class FuzzyTech : public TechCard {
public:
    explicit FuzzyTech(CPlayerObj& owner) : FuzzyTech(owner, kCardFuzzy, kCardWeaponFuzzy) {}

    void Init() override {
        m_PassiveTimer = {};
        TechCard::Init();
        // With a dead owner nothing is announced here; OnOwnerRespawn does it later.
        if (IsOwnerAlive()) MakePassiveReady();
    }
    void Update(float seconds) override {
        TechCard::Update(seconds);
        if (m_bPassiveReady) return;
        m_PassiveTimer.Update(g_pServer->Milliseconds());
        // A wait that runs out while he is dead leaves the passive off until he is alive again.
        if (m_PassiveTimer.m_bDone && IsOwnerAlive()) MakePassiveReady();
    }
    // RemoveGrenade takes the stuck model out of the world too, so no model outlives its entry.
    void Release() override {
        while (!m_Grenades.empty()) RemoveGrenade(m_Grenades.begin());
    }
    void ReadCardScriptData() override;

    // Only hands over the grenade. TechCard::Activate runs from OnThrowGrenade, once it has really
    // been thrown.
    void Activate() override { GiveWeapon(); }
    void OnThrowGrenade(CCharacter* player, const GAMEPROTO_SC_THROWGRENADE& grenade) override;
    bool CreateAttachObject(const LTVector& position, const LTRotation& rotation) override;
    void Explode(int kind, const LTVector& point) override;

    void OnOwnerDeath(CCharacter* character) override {
        TechCard::OnOwnerDeath(character);
        // Only the notice goes out: m_bPassiveReady keeps its value, and OnOwnerRespawn makes the
        // passive ready in either case.
        if (m_bPassiveReady) SendPassive(MSG_SC_TECHCARD_PASSIVE_END);
    }
    void OnOwnerRespawn() override { MakePassiveReady(); }
    void OnOwnerLogOut(HCLIENT /*client*/, CCharacter* /*character*/) override {
        if (m_bPassiveReady) SendPassive(MSG_SC_TECHCARD_PASSIVE_END);
    }
    void OnDamaged(HOBJECT attacker, DamageStruct& hit) override {
        // A hit that IsHurtBy turns down doesn't use up the passive.
        if (!m_bPassiveReady || !IsHurtBy(attacker, hit)) return;
        hit.m_fDamageAmount = 0;
        UsePassive(m_fPassiveCoolTime);
    }
    float GetPassiveCoolDown() const override {
        if (m_bPassiveReady) return 0;
        // Unsigned subtraction stays right when the millisecond clock wraps. The min below keeps
        // the rest from going under 0: of 10000 ms, 4000 passed gives 6 seconds, and 12000 passed
        // gives 0.
        const std::uint32_t passed = g_pServer->Milliseconds() - m_PassiveTimer.m_nStart;
        return static_cast<float>(m_PassiveTimer.m_nDuration - std::min(passed, m_PassiveTimer.m_nDuration)) / 1000;
    }
    // Waits for the seconds passed in, not for m_fPassiveCoolTime.
    void ResumePassiveCoolDown(float seconds) override { UsePassive(seconds); }
    void SendStateToClient(HCLIENT client) override {
        TechCard::SendStateToClient(client);
        // Wanted for its message as well: it ends by sending the blast count and the interval.
        ReadCardScriptData();
        if (m_bPassiveReady) SendPassive(MSG_SC_TECHCARD_PASSIVE_BEGIN, client);
    }

protected:
    FuzzyTech(CPlayerObj& owner, TechCardType type, std::uint16_t grenade) : TechCard(owner, type, grenade) {}

private:
    struct Boom {
        float m_fDamage = 0;
        float m_fRange = 0;  ///< cm
    };
    /// One that he has thrown. It is used up with its last blast.
    struct Grenade {
        // Copied from m_nBoomCount at the throw, so a later script read doesn't change it. With 3
        // there are three ordinary blasts and then the final one.
        int m_nBoomsLeft = 0;  ///< before the last one
        HOBJECT m_hObject;     ///< once it sticks
        LTVector m_vPlace;
        // Empty until a first report is accepted, be it of sticking or of a blast. Land sets it
        // together with m_vPlace.
        std::optional<std::uint32_t> m_Landing;  ///< clock, ms
    };

    bool IsOwnerAlive() const {
        const CPlayerObj* const owner = GetOwner();
        return owner && owner->IsAlive();
    }
    void RemoveGrenade(std::vector<Grenade>::iterator grenade) {
        // Goes before the erase, which makes the iterator invalid.
        g_pServer->RemoveObject(grenade->m_hObject);
        m_Grenades.erase(grenade);
    }
    bool Land(Grenade& grenade, const LTVector& place) const;
    static bool MayExplode(const Grenade& grenade, const LTVector& point);
    bool TakeBoom(bool isFinal, const LTVector& point);
    void MakePassiveReady() {
        m_bPassiveReady = true;
        m_PassiveTimer = {};
        SendPassive(MSG_SC_TECHCARD_PASSIVE_BEGIN);
    }
    void UsePassive(float coolTime) {
        // Update looks at the timer only while this is false, so flag and timer have to change
        // together.
        m_bPassiveReady = false;
        m_PassiveTimer.Start(ToMilliseconds(coolTime));
        SendPassive(MSG_SC_TECHCARD_PASSIVE_END);
    }
    void SendPassive(MessageNumber number, HCLIENT client = {}) const {
        MessageWriter notice = Pack(number);
        notice.WriteObject(m_hOwner);
        SendToClient(notice, client);
    }

    int m_nBoomCount = 0;
    float m_fBoomTime = 0;  ///< from one to the next, for the clients
    Boom m_Boom;
    Boom m_FinalBoom;
    float m_fPassiveCoolTime = 0;
    std::vector<Grenade> m_Grenades;  ///< oldest first
    TimeController m_PassiveTimer;
    bool m_bPassiveReady = true;  ///< the next hit does no harm
};

void FuzzyTech::ReadCardScriptData() {
    ReadActiveData("Fuzzy", {{"A_Cooltime_Fuzzy", &m_fBaseCoolTime},
                             {"A_BoomCount_Fuzzy", &m_nBoomCount},
                             {"A_BoomTime_Fuzzy", &m_fBoomTime},
                             {"A_BoomDamage_Fuzzy", &m_Boom.m_fDamage},
                             {"A_BoomRange_Fuzzy", &m_Boom.m_fRange, {}, kCentimetres},
                             {"A_FinalBoomDamage_Fuzzy", &m_FinalBoom.m_fDamage},
                             {"A_FinalBoomRange_Fuzzy", &m_FinalBoom.m_fRange, {}, kCentimetres}});
    // The call has to come first: it works out the value for this grade that GetScriptFloat then
    // fetches.
    CallScriptFunction("PassiveData_Fuzzy", m_nGrade, m_fEnchantFactor);
    GetScriptFloat("P_Cooltime_Fuzzy", m_fPassiveCoolTime);
    MessageWriter info = Pack(MSG_SC_TECHCARD_INFO);
    info.WriteObject(m_hOwner);
    info.WriteBits(GetCardType(), 8);
    // Eight bits hold a count of up to 255. Clients read the fields in this order.
    info.WriteBits(static_cast<std::uint32_t>(m_nBoomCount), 8);
    info.WriteFloat(m_fBoomTime);
    SendCardMessage(info, true);
}

void FuzzyTech::OnThrowGrenade(CCharacter* player, const GAMEPROTO_SC_THROWGRENADE& grenade) {
    if (!player || !player->IsAlive() || grenade.m_nWeaponId != m_wCardWeapon) return;
    if (!IsActiveUnlocked()) return PutAwayThrown();  // he had it only to show
    constexpr std::size_t kMostGrenades = 4;          // whose client doesn't tell of their end
    // A fifth throw pushes out the oldest entry and its model, so the list can't grow when final
    // blasts are never reported.
    if (m_Grenades.size() == kMostGrenades) RemoveGrenade(m_Grenades.begin());
    m_Grenades.push_back({.m_nBoomsLeft = m_nBoomCount});
    TechCard::Activate();
    PutAwayThrown();
}

/// His client says where it sticks.
bool FuzzyTech::CreateAttachObject(const LTVector& position, const LTRotation& rotation) {
    // The first entry without an object is the oldest grenade that hasn't stuck yet.
    const auto grenade = std::ranges::find(m_Grenades, HOBJECT{}, &Grenade::m_hObject);
    if (grenade == m_Grenades.end() || !Land(*grenade, position)) return false;
    const BaseClass* const object = g_pServer->CreateObject(g_pServer->FindClass("FuzzyAttachObject"),
                                                            {.position = position, .rotation = rotation});
    // The landing is already noted but the handle is still empty, so a further report finds the
    // same grenade, passes Land at once and can try again.
    if (!object) return false;
    grenade->m_hObject = object->m_hObject;
    return true;
}

bool FuzzyTech::Land(Grenade& grenade, const LTVector& place) const {
    const CPlayerObj* const owner = GetOwner();
    // A grenade lands once. Later calls succeed but keep the first place and time, from which
    // MayExplode measures.
    if (grenade.m_Landing) return true;
    if (!owner || !TakeLanding(*owner, m_wCardWeapon, place)) return false;
    grenade.m_vPlace = place;
    grenade.m_Landing = g_pServer->Milliseconds();
    return true;
}

/// It may stick to somebody who runs.
bool FuzzyTech::MayExplode(const Grenade& grenade, const LTVector& point) {
    constexpr float kMargin = 500, kFastest = 1;  // cm, and cm for each ms
    // Land must have succeeded before, or m_Landing would be empty here. A blast 200 ms after the
    // landing may be up to 500 + 200 = 700 cm away.
    const std::uint32_t age = g_pServer->Milliseconds() - *grenade.m_Landing;
    return VectorDistance(point, grenade.m_vPlace) <= kMargin + kFastest * static_cast<float>(age);
}

/// False when no grenade of his has such a blast left.
bool FuzzyTech::TakeBoom(bool isFinal, const LTVector& point) {
    // The order matters: an entry without ordinary blasts left is passed over before Land can
    // change it, and Land fills m_Landing before MayExplode reads it. If the sticking was never
    // reported, the blast's own point becomes the landing place.
    const auto grenade = std::ranges::find_if(m_Grenades, [&](Grenade& thrown) {
        return (isFinal || thrown.m_nBoomsLeft > 0) && Land(thrown, point) && MayExplode(thrown, point);
    });
    if (grenade == m_Grenades.end()) return false;
    // A final blast doesn't need the ordinary ones to be used up; those still left go with the
    // entry.
    if (isFinal)
        RemoveGrenade(grenade);
    else
        --grenade->m_nBoomsLeft;
    return true;
}

/// His client says when, and where.
void FuzzyTech::Explode(int kind, const LTVector& point) {
    const PlayerReplicationInfo* const info = GetReplication();
    const bool isFinal = kind == kFinalBoom;
    // The blast is taken from the entry before damage is dealt, so one entry can't pay twice for
    // it.
    if (!info || !TakeBoom(isFinal, point)) return;
    const Boom& boom = isFinal ? m_FinalBoom : m_Boom;
    CardBlast{.m_hSender = m_hOwner,
              .m_nTeam = info->m_TeamIndex,
              .m_Hit = {.m_vSourcePos = point, .m_tWeaponType = m_wCardWeapon, .m_eDamageType = kDamageExplosion},
              .m_bTellOfStructures = false}
        .Deal(FindBlastHits(point, boom.m_fRange, boom.m_fDamage));
}

class GoldFuzzyTech : public FuzzyTech {
public:
    // Differs from the plain card only in card type and weapon. It reads the same script values.
    explicit GoldFuzzyTech(CPlayerObj& owner) : FuzzyTech(owner, kCardGoldFuzzy, kCardWeaponGoldFuzzy) {}
};

REGISTER_TECH_CARD(kCardFuzzy, FuzzyTech, FuzzyTech);
REGISTER_TECH_CARD(kCardGoldFuzzy, GoldFuzzyTech, GoldFuzzyTech);

}  // namespace
