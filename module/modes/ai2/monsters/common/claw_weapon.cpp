/*
 * Fills the weapon's per-attack lists from a fixed tuning table, with script values read over the
 * defaults, and sets what happens when the swing timer runs out. The lists get their size first,
 * because the script reader is handed pointers into them.
 */
#include "modes/ai2/monsters/common/claw_weapon.h"

#include "ai/inventory.h"

void ClawWeapon::LoadTuning() {
    const std::string kind = m_Tuning.kind + std::string("_");
    SetAttackCount(static_cast<int>(m_Tuning.attacks.size()));
    std::vector<ScriptValue> values;
    if (m_Tuning.damageRangeName)
        values.push_back({kind + m_Tuning.damageRangeName, &m_fDamageRange, m_Tuning.damageRange, m_Tuning.unit});
    for (std::size_t i = 0; i < m_Tuning.attacks.size(); ++i) {
        const ClawAttack& attack = m_Tuning.attacks[i];
        // An attack without a positive number takes its place in the table plus one, so the entry
        // at index 0 reads keys ending in 1.
        const std::string number = std::to_string(attack.number > 0 ? attack.number : static_cast<int>(i) + 1);
        m_FireType[i] = kCustomFire;
        m_FireModeAnimName[i] = attack.animation;
        m_FireAnimIndex[i] = attack.animationNumber;
        values.push_back({kind + (attack.intervalName ? attack.intervalName : "Attack" + number + "_Interval"),
                          &m_FireInterval[i], attack.interval});
        values.push_back(
            {kind + "Weapon_Damage" + number + m_Tuning.damageSuffix, &m_FireDamageAmount[i], attack.damage});
        values.push_back({kind + "Weapon_FireRange" + number, &m_FireRange[i], attack.range, m_Tuning.unit});
        if (i == 0 || !m_Tuning.hasOneDelay)
            values.push_back({kind + "Strike_Delay" + number, &m_StrikeDelay[i], attack.strikeDelay});
    }
    ReadScriptValues(values);
    // Without a range of its own the blow reaches as far as the first attack, whose range is final
    // only after the scripts are read.
    if (!m_Tuning.damageRangeName) m_fDamageRange = m_FireRange[0];
    m_pInventory->BindTimerCallback(kSwingTimer, [this] { Swing(m_Tuning.damageType); });
}
