/*
 * Fills the weapon's arrays, one slot for each attack, from the kind's tuning and then lets script
 * values replace these defaults. LoadTuning sets the damages first and has the virtual ReadDamages
 * override them, so a kind can add damage texts of its own. Last it binds the timer that lands the
 * blow.
 */
#include "modes/defence/monsters/common/claw_weapon.h"

#include "ai/scripted/inventory.h"

void ClawWeapon::LoadTuning() {
    const std::string kind = m_Tuning.kind + std::string("_");
    SetAttackCount(static_cast<int>(m_Tuning.attacks.size()));
    std::vector<ScriptValue> values;
    if (m_Tuning.damageRangeName)
        values.push_back({kind + m_Tuning.damageRangeName, &m_fDamageRange, m_Tuning.damageRange, m_Tuning.unit});
    for (std::size_t i = 0; i < m_Tuning.attacks.size(); ++i) {
        const ClawAttack& attack = m_Tuning.attacks[i];
        const std::string number = GetNumber(i);
        m_FireType[i] = kCustomFire;
        m_FireModeAnimName[i] = attack.animation;
        m_FireAnimIndex[i] = attack.shown;
        m_FireDamageAmount[i] = attack.damage;
        // An attack without a name of its own gets one from its number: the Crawler's second reads
        // "Crawler_Attack2_Interval".
        values.push_back({kind + (attack.intervalName ? attack.intervalName : "Attack" + number + "_Interval"),
                          &m_FireInterval[i], attack.interval});
        values.push_back({kind + "Weapon_FireRange" + number, &m_FireRange[i], attack.range, m_Tuning.unit});
        // With one delay only slot 0 is filled; HandleFireType2 passes the same flag to
        // StartSwing.
        if (i == 0 || !m_Tuning.hasOneDelay)
            values.push_back({kind + "Strike_Delay" + number, &m_StrikeDelay[i], attack.strikeDelay});
    }
    ReadScriptValues(values);
    ReadDamages(m_Tuning.kind);
    // Has to follow ReadScriptValues, so that it copies the range the scripts have set and not the
    // default.
    if (!m_Tuning.damageRangeName) m_fDamageRange = m_FireRange[0];
    m_pInventory->BindTimerCallback(kSwingTimer, [this] { Swing(m_Tuning.damageType); });
}

void ClawWeapon::ReadDamages(const std::string& kind) {
    std::vector<ScriptValue> values;
    for (std::size_t i = 0; i < m_Tuning.attacks.size(); ++i)
        values.push_back({kind + "_Weapon_Damage" + GetNumber(i) + m_Tuning.damageSuffix, &m_FireDamageAmount[i]});
    ReadScriptValues(values);
}

std::string ClawWeapon::GetNumber(std::size_t attack) const {
    const int number = m_Tuning.attacks[attack].number;
    return std::to_string(number > 0 ? number : static_cast<int>(attack) + 1);
}
