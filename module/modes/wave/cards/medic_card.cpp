// Ampoules: where one breaks, friends are healed and enemies poisoned for some seconds.

#include "ai/manager/object_manager.h"
#include "character/character.h"
#include "modes/wave/buffs/buff_manager.h"
#include "modes/wave/cards/card_weapon_ids.h"
#include "modes/wave/cards/tech_card.h"
#include "modes/wave/cards/tech_card_registry.h"
#include "modes/wave/replication.h"
#include "modes/wave/soldiers/soldier.h"
#include "modes/wave/target_rules.h"
#include "player/launches.h"
#include "player/player_obj.h"
#include "protocol/ai.h"
#include "protocol/throwing.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"

#include <algorithm>
#include <cstdint>
#include <memory>
#include <utility>
#include <vector>

namespace {

/// What an ampoule does, each time once to everybody near.
struct MedicDose {
    // Health for each friend, given once by one ampoule.
    int m_nHealHP = 0;
    float m_fRadius = 0;  ///< cm
    float m_fDoTDamage = 0;
    // How long the poison buff lasts, in contrast to the lifetime of the area.
    float m_fDoTTime = 0;
};

// The place where an ampoule broke. It keeps its own copy of dose and team, so a grade change
// doesn't alter an area that is already there. MedicTech calls Tick, which now and then runs
// Pulse; Pulse sorts those in reach into friends to heal and enemies to poison, and m_Touched
// keeps anybody from being served twice.
class MedicHealArea {
public:
    MedicHealArea(const PlayerReplicationInfo& owner, const MedicDose& dose, const LTVector& position,
                  const LTVector& direction)
        : m_hOwner(owner.m_hPlayer),
          m_nTeam(owner.m_TeamIndex),
          m_Dose(dose),
          m_vPosition(position),
          m_vEye(position - kEyeDistance * Normalized(direction)) {}

    /// False when its time is over.
    bool Tick(TechCard& card, float seconds) {
        constexpr float kLifeTime = 4;
        // Counts calls, not time: the first pulse comes with the tenth call. At 0.1 seconds a call
        // that is about one pulse each second until the area ends.
        constexpr int kTicksOfPulse = 10;
        ++m_nTickCount;
        if (m_fAge >= kLifeTime) return false;
        m_fAge += seconds;
        if (m_nTickCount < kTicksOfPulse) return true;
        m_nTickCount = 0;
        Pulse(card);
        return true;
    }

private:
    // The eye is moved back against the direction by this much, in cm. With a break at (0, 0, 0)
    // and direction (0, -1, 0) it lies at (0, 50, 0).
    static constexpr float kEyeDistance = 50;

    bool IsTouched(HOBJECT object) const { return std::ranges::find(m_Touched, object) != m_Touched.end(); }
    bool IsMarked(HOBJECT object) const { return CBuffManager::GetInstance().HasBuff(object, kBuffTarget); }
    void Pulse(TechCard& card);
    void HealPlayer(TechCard& card, HOBJECT object);
    void HealSoldier(AIServerObject_Wave& soldier, std::vector<GAMEPROTO_SC_HPINFO_AI::Target>& healed);
    void Poison(HOBJECT object);
    void TellOfSoldiers(const TechCard& card, std::vector<GAMEPROTO_SC_HPINFO_AI::Target> healed) const;

    HOBJECT m_hOwner;
    int m_nTeam;
    MedicDose m_Dose;
    LTVector m_vPosition;
    LTVector m_vEye;  ///< from where it sees whom it reaches
    float m_fAge = 0;
    int m_nTickCount = 0;
    // Those already healed or poisoned. Whoever was hidden, marked or refused isn't in it and gets
    // another chance at the next pulse.
    std::vector<HOBJECT> m_Touched;
};

void MedicHealArea::Pulse(TechCard& card) {
    bool hasSoldiers = false;
    std::vector<GAMEPROTO_SC_HPINFO_AI::Target> healed;
    for (const HOBJECT object :
         g_pServer->ObjectsInSphere(m_vPosition, m_Dose.m_fRadius, kFindMonsters | kFindPlayers | kFindBots)) {
        LTVector position;
        // The touched are dropped first, before the costlier test of the line of sight.
        if (IsTouched(object) || !g_pServer->GetPosition(object, position)) continue;
        if (!HasClearLineToTarget(m_vEye, position, object)) continue;
        if (HasObjectKindFlags(kKindPlayer, object)) {
            const PlayerReplicationInfo* const player = FindPlayerReplicationInfo(object);
            if (!player) continue;
            if (player->m_TeamIndex == m_nTeam)
                HealPlayer(card, object);
            else
                Poison(object);
        } else if (auto* const soldier = FindObject<AIServerObject_Wave>(object)) {
            if (soldier->m_nTeam == m_nTeam) {
                // Set even if this soldier then isn't healed; in that case the list may be empty,
                // and one notice without targets goes out.
                hasSoldiers = true;
                HealSoldier(*soldier, healed);
            } else {
                Poison(object);
            }
        }
    }
    if (hasSoldiers) TellOfSoldiers(card, std::move(healed));
}

void MedicHealArea::HealPlayer(TechCard& card, HOBJECT object) {
    // Returns without noting him, so he can still be healed if the mark ends before the area does.
    if (IsMarked(object)) return;
    card.HealOwner(FindObject<CCharacter>(object), m_Dose.m_nHealHP, 1);
    m_Touched.push_back(object);
}

void MedicHealArea::HealSoldier(AIServerObject_Wave& soldier, std::vector<GAMEPROTO_SC_HPINFO_AI::Target>& healed) {
    const HOBJECT object = soldier.m_hObject;
    if (soldier.m_nHealth <= 0 || !soldier.IsAlive() || IsMarked(object)) return;
    soldier.AddHealth(m_Dose.m_nHealHP);
    // Taken after AddHealth: clients get the resulting health, not the amount added.
    healed.push_back({object, soldier.m_nHealth});
    m_Touched.push_back(object);
}

void MedicHealArea::Poison(HOBJECT object) {
    // Only a buff that was accepted counts as touched; otherwise the next pulse tries again.
    if (CBuffManager::GetInstance().AddBuff(kBuffDamageOverTime, m_hOwner, object, &m_Dose.m_fDoTDamage,
                                            m_Dose.m_fDoTTime, 1, true, 0))
        m_Touched.push_back(object);
}

/// As many messages as it takes.
void MedicHealArea::TellOfSoldiers(const TechCard& card, std::vector<GAMEPROTO_SC_HPINFO_AI::Target> healed) const {
    const CPlayerObj* const owner = card.GetOwner();
    const UserInfo* const user = owner ? GetUserInfoSlot(owner->tCharacterIndex) : nullptr;
    if (!user) return;
    do {
        GAMEPROTO_SC_HPINFO_AI notice{.m_nAttacker = owner->tCharacterIndex, .m_nUserNumber = user->nUserNumber};
        // Each round takes a full load from the end of the list. If a message held 10, 23 soldiers
        // would go out as 10, 10 and 3. An empty list still makes one round.
        const std::size_t count = std::min(healed.size(), notice.m_Targets.capacity());
        notice.m_Targets.assign(healed.end() - static_cast<std::ptrdiff_t>(count), healed.end());
        healed.resize(healed.size() - count);
        SendToClient(Pack(MSG_SC_HP_INFO_AI, notice), {});
    } while (!healed.empty());
}

// Thrown ampoules are counted, and each one that breaks becomes a MedicHealArea. Update moves the
// areas forward and then the owner's own slow healing, which a derived class can hold back through
// IsHealing.
class MedicTech : public TechCard {
public:
    explicit MedicTech(CPlayerObj& owner) : TechCard(owner, kCardMedic, kCardWeaponAmpoule) {}

    void Init() override {
        m_HealAreas.clear();
        TechCard::Init();
    }
    void Update(float seconds) override {
        TechCard::Update(seconds);
        if (!GetReplication()) return;
        UpdateAreas(seconds);
        UpdateOwner(seconds);
    }
    void OnGradeChanged() override {
        // Has to come first, so that the message below carries the radius of the new grade.
        ReadCardScriptData();
        const CPlayerObj* const owner = GetOwner();
        if (!owner) return;
        MessageWriter message = Pack(MSG_SC_TECHCARD_ACTIVE_MEDIC_ACTION);
        message.WriteBits(owner->tCharacterIndex, 8);
        message.WriteFloat(m_fRadius);
        SendCardMessage(message, false);
    }
    void ReadCardScriptData() override;

    void Activate() override { GiveWeapon(); }
    void OnThrowGrenade(CCharacter* player, const GAMEPROTO_SC_THROWGRENADE& grenade) override {
        if (!player->IsAlive() || grenade.m_nWeaponId != m_wCardWeapon) return;
        if (!IsActiveUnlocked()) return PutAwayThrown();  // he had it only to show
        // OnAmpuleBroken takes one off again, so a throw can't give more than one area.
        ++m_nInTheAir;
        TechCard::Activate();
        PutAwayThrown();
    }
    void OnAmpuleBroken(CCharacter* player, MessageReader message) override;

protected:
    /// Whether the owner heals by himself now. He is alive, and hurt.
    virtual bool IsHealing(float /*seconds*/) { return true; }

    std::vector<std::shared_ptr<MedicHealArea>> m_HealAreas;
    int m_nHoTSelf = 0;  ///< health each second

private:
    void UpdateAreas(float seconds);
    void UpdateOwner(float seconds);

    // These are the script's values as last read; an ampoule takes them when it breaks, not when
    // it is thrown.
    int m_nHealHP = 0;
    float m_fRadius = 0;  ///< metres
    float m_fDoTDamage = 0;
    float m_fDoTHoldingTime = 0;
    float m_fRegenTimer = 0;
    int m_nInTheAir = 0;  ///< ampoules that he has thrown, and that haven't broken yet
};

void MedicTech::ReadCardScriptData() {
    ReadActiveData("Medic", {{"CoolTime_Medic", &m_fBaseCoolTime},
                             {"HealHP_Medic", &m_nHealHP},
                             {"Radius_Medic", &m_fRadius},
                             {"DoTDamage_Medic", &m_fDoTDamage},
                             {"DoTHoldingTime_Medic", &m_fDoTHoldingTime}});
    ReadPassiveData("Medic", {{"HoTSelf_Medic", &m_nHoTSelf}});
}

void MedicTech::OnAmpuleBroken(CCharacter* player, MessageReader message) {
    const PlayerReplicationInfo* const info = GetReplication();
    if (!player || player->m_hObject != m_hOwner || !info || m_nInTheAir < 1) return;
    // The index comes first in the message and must be read before the vectors, even though it
    // only serves as a check.
    if (message.ReadBits(8) != player->tCharacterIndex) return;
    // Two declarators in one line are still evaluated from left to right, so the position is read
    // first.
    const LTVector position = message.ReadDirection(), direction = message.ReadDirection();
    // Values such as NaN are turned away before they can reach TakeLanding or the distance tests.
    if (!IsFinite(position) || !IsFinite(direction) || !TakeLanding(*player, m_wCardWeapon, position)) return;
    // Stands after all the checks, so a report that is turned down doesn't cost him an ampoule.
    --m_nInTheAir;
    const MedicDose dose{.m_nHealHP = m_nHealHP,
                         .m_fRadius = m_fRadius * kCentimetres,
                         .m_fDoTDamage = m_fDoTDamage,
                         .m_fDoTTime = m_fDoTHoldingTime};
    m_HealAreas.push_back(std::make_shared<MedicHealArea>(*info, dose, position, direction));
}

/// Poison can kill, and a death can end the match and this card.
void MedicTech::UpdateAreas(float seconds) {
    // Goes through a copy, because m_HealAreas can be changed during a Tick. The shared pointers
    // in it keep each area alive until the loop is done.
    for (const std::shared_ptr<MedicHealArea>& area : std::vector(m_HealAreas)) {
        if (FindTechCard(m_hOwner) != this) return;
        if (!area->Tick(*this, seconds)) std::erase(m_HealAreas, area);
    }
}

void MedicTech::UpdateOwner(float seconds) {
    CPlayerObj* const owner = GetOwner();
    const PlayerReplicationInfo* const info = GetReplication();
    if (!owner || !info || info->m_Health == 0 || !owner->IsAlive()) return;
    if (owner->m_nHealth >= info->m_MaxHealth) {
        // At full health the count starts over, so after a new wound he has to wait again before
        // the first healing.
        m_fRegenTimer = 0;
        return;
    }
    // Asked only while he is alive and hurt, so a derived class that counts time in IsHealing
    // counts no other time.
    if (!IsHealing(seconds)) return;
    // The update that fills the timer doesn't heal; the next one does. At 0.25 seconds, four
    // updates reach 1 and the fifth heals.
    if (m_fRegenTimer < 1) {
        // While he is marked the timer stays full, so the healing comes with the first update
        // after the mark has gone.
        m_fRegenTimer += seconds;
    } else if (!CBuffManager::GetInstance().HasBuff(m_hOwner, kBuffTarget)) {
        HealOwner(owner, m_nHoTSelf, 0);
        m_fRegenTimer = 0;
    }
}

/// In game type 25 he heals only after some time without a hit.
class MedicTech_TM : public MedicTech {
public:
    using MedicTech::MedicTech;

    void ReadCardScriptData() override {
        // Must run first: it sets m_nHoTSelf too, and would otherwise overwrite the value read
        // below.
        MedicTech::ReadCardScriptData();
        ReadScriptValues({{"RecoveryHPPerSec", &m_nHoTSelf}, {"NoDamageInterval", &m_fNoDamageInterval}});
    }
    void OnOwnerRespawn() override { m_HealAreas.clear(); }
    void OnDamaged(HOBJECT attacker, DamageStruct& hit) override {
        // Hits that IsHurtBy doesn't accept leave the healing on and the clock running.
        if (!IsHurtBy(attacker, hit)) return;
        m_bRegenOn = false;
        m_fNoDamageTime = 0;
    }

private:
    bool IsHealing(float seconds) override {
        m_fNoDamageTime += seconds;
        // With an interval of 5 and updates of 1 second, the sixth call switches it on. It then
        // stays on until OnDamaged clears it.
        if (m_fNoDamageTime > m_fNoDamageInterval) {
            m_bRegenOn = true;
            m_fNoDamageTime = 0;
        }
        return m_bRegenOn;
    }

    float m_fNoDamageTime = 0;
    float m_fNoDamageInterval = 0;
    bool m_bRegenOn = false;
};

REGISTER_TECH_CARD(kCardMedic, MedicTech, MedicTech_TM);

}  // namespace
