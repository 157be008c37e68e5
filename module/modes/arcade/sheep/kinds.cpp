/*
 * Defines the kinds of sheep and what each does for whoever carries it. The base class is given
 * the kind's number, which picks the class name and the prefix of its script values from one
 * table; kinds with further values read the common ones first and then their own. The effects hang
 * on hooks for being taken or released, for damage and for the carrier's kills. Some kinds add
 * nothing here but their number and so differ only in their tuning.
 */
#include "modes/arcade/sheep/kinds.h"

#include "character/damage.h"
#include "character/find_character.h"
#include "modes/arcade/sheep/notices.h"
#include "modes/arcade/sheep/player.h"
#include "script/script_host.h"
#include "shell/class_registration.h"

#include <algorithm>
#include <array>
#include <string>

namespace {

struct KindNames {
    const char* className;
    const char* tuning;  ///< before the names of the kind's script values
};
// Indexed by the kind's number, so the order here must follow that of the kinds.
constexpr std::array<KindNames, kSheepKinds> kNames{{{"CSheepNormal", "SheepMode_SheepNormal"},
                                                     {"CSheepScary", "SheepMode_SheepScary"},
                                                     {"CSheepRecovery", "SheepMode_SheepRecovery"},
                                                     {"CSheepSafeGuard", "SheepMode_SheepSafeGuard"},
                                                     {"CSheepStealth", "SheepMode_SheepStealth"},
                                                     {"CSheepGold", "SheepMode_SheepGold"},
                                                     {"CSheepCurse", "SheepMode_SheepCurse"}}};

constexpr int kFirstHeal = 1000;  // more than anybody has lost

}  // namespace

const char* GetSheepClass(int kind) {
    // A number outside the table, negative or too large, gives the first class instead of reading
    // past the end.
    return kNames[kind >= 0 && kind < kSheepKinds ? static_cast<std::size_t>(kind) : 0].className;
}

void Sheep::ReadTuning() {
    // For the gold sheep the names become SheepMode_SheepGold_PointPerSec and
    // SheepMode_SheepGold_TakeBonus.
    const std::string name = kNames[m_eKind].tuning;
    ReadScriptValues({{name + "_PointPerSec", &m_nPointsPerSecond}, {name + "_TakeBonus", &m_nTakeBonus}});
}

class CSheepNormal : public Sheep {
public:
    CSheepNormal() : Sheep(kSheepNormal) {}
};
REGISTER_CLASS(CSheepNormal);

class CSheepStealth : public Sheep {
public:
    CSheepStealth() : Sheep(kSheepStealth) {}
    void OnTaken() override {
        if (GamePlayer_SheepMode* const carrier = FindSheepPlayer(GetOwner())) carrier->SetHiddenIcon(true);
    }
};
REGISTER_CLASS(CSheepStealth);

class CSheepGold : public Sheep {
public:
    CSheepGold() : Sheep(kSheepGold) {}
};
REGISTER_CLASS(CSheepGold);

class CSheepCurse : public Sheep {
public:
    CSheepCurse() : Sheep(kSheepCurse) {}
};
REGISTER_CLASS(CSheepCurse);

class CSheepScary : public Sheep {
public:
    CSheepScary() : Sheep(kSheepScary) {}
    void ReadTuning() override {
        Sheep::ReadTuning();
        // Despite its name, the value is the share of damage that remains: 0.7 turns 100 into 70.
        // Until it is read, the factor of 1 changes nothing.
        ReadScriptValues({{"SheepMode_SheepScary_DamageDecrease", &m_fDamageFactor}});
    }
    void OnTaken() override {
        if (GamePlayer_SheepMode* const carrier = FindSheepPlayer(GetOwner())) carrier->TakeSheepWeapon();
    }
    void OnReleased() override {
        GamePlayer_SheepMode* const carrier = FindSheepPlayer(GetOwner());
        // The sheep being released still counts as carried, so 1 means that it is the last scary
        // one. With two of them, the first release leaves the weapon in his hands.
        if (carrier && carrier->CountCarried(kSheepScary) == 1) carrier->PutSheepWeaponAway();
    }
    void ModifyDamage(DamageStruct& hit) override { hit.m_fDamageAmount *= m_fDamageFactor; }

private:
    float m_fDamageFactor = 1;
};
REGISTER_CLASS(CSheepScary);

class CSheepRecovery : public Sheep {
public:
    CSheepRecovery() : Sheep(kSheepRecovery) {}
    void ReadTuning() override {
        Sheep::ReadTuning();
        ReadScriptValues({{"SheepMode_SheepRecovery_RecoveryPerKill", &m_nHealPerKill}});
    }
    void OnTaken() override { Heal(kFirstHeal); }
    void OnCarrierKills() override {
        Heal(m_nHealPerKill);
        // Reports the value set per kill, even if less was missing and so less was healed.
        SheepNotice(kNoticeHealed).Int(m_nHealPerKill).SendTo(GetClientOf(FindCharacterById(GetOwner())));
    }

private:
    void Heal(int health) const {
        GamePlayer_SheepMode* const carrier = FindSheepPlayer(GetOwner());
        if (!carrier) return;
        // Heals no more than is missing: at 80 of 100, a heal of 50 gives 20. Health above the
        // maximum makes the loss 0, which keeps the clamp's bounds in order and takes nothing
        // away.
        const int lost = std::max(carrier->m_nMaxHealth - carrier->m_nHealth, 0);
        carrier->SetHealth(carrier->m_nHealth + std::clamp(health, 0, lost));
        carrier->SendAIScore();
    }

    int m_nHealPerKill = 0;
};
REGISTER_CLASS(CSheepRecovery);

class CSheepSafeGuard : public Sheep {
public:
    CSheepSafeGuard() : Sheep(kSheepSafeGuard) {}
    void ReadTuning() override {
        Sheep::ReadTuning();
        ReadScriptValues({{"SheeoMode_SheepSafeGuard_Shield", &m_fShield}});  // the scripts spell it so
    }
    // Each taking restores the full shield, however much the last carrier used up.
    void OnTaken() override { m_fShieldLeft = m_fShield; }
    void ModifyDamage(DamageStruct& hit) override {
        // The exact comparison works because a hit that uses up the shield subtracts the very
        // value that was left.
        if (m_fShieldLeft == 0) return;
        // With 30 left, a hit of 50 loses 30, lets 20 through and empties the shield. The next hit
        // returns above, so the notice that the shield is gone goes out once per taking.
        const float damage = hit.m_fDamageAmount, absorbed = std::min(damage, m_fShieldLeft);
        hit.m_fDamageAmount -= absorbed;
        m_fShieldLeft -= absorbed;
        if (m_fShieldLeft == 0) SheepNotice(kNoticeShieldGone).Int(m_hObject.id).SendTo({});
        if (const HCLIENT client = GetClientOf(FindCharacterById(GetOwner())))
            SheepNotice(kNoticeShieldHit).Real(damage).Real(m_fShieldLeft).SendTo(client);
    }

private:
    float m_fShield = 0, m_fShieldLeft = 0;
};
REGISTER_CLASS(CSheepSafeGuard);
