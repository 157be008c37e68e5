/*
 * Collects the structures that one shot hits and sends them as a single message. Begin opens the
 * record for a shooter, Add appends hits while that same shooter's record is open, and Flush
 * writes the message and closes it. One shared record serves all shooters, so a new Begin drops
 * hits that haven't been flushed.
 */
#include "modes/wave/shot_record.h"

#include "character/character.h"
#include "character/damage.h"
#include "modes/wave/object_sets.h"
#include "shell/senders.h"

WaveShotRecord& WaveShotRecord::GetInstance() {
    static WaveShotRecord record;
    return record;
}

void WaveShotRecord::Begin(const CCharacter* shooter, const DamageStruct& shot) {
    if (!shooter) return;
    m_hShooter = shooter->m_hObject;
    m_nSlot = shooter->tCharacterIndex;
    m_byFireValue = shot.m_nNoticeShot;
    m_bActive = true;
    m_Hits.clear();
}

void WaveShotRecord::Add(const CCharacter* shooter, HOBJECT target, float damage) {
    // The list has a fixed capacity of 32, so a 33rd hit is left out instead of overrunning it.
    if (!m_bActive || !shooter || shooter->m_hObject != m_hShooter || m_Hits.size() == m_Hits.capacity()) return;
    if (WaveObjectSets::GetInstance().HasStructure(target)) m_Hits.push_back({target, damage});
}

void WaveShotRecord::Flush(const CCharacter* shooter) {
    if (!m_bActive || !shooter || shooter->m_hObject != m_hShooter || m_Hits.empty()) return;
    MessageWriter message = Pack(MSG_SC_WAVE_PLAYER_ATTACK_WAVEOBJECT_DAMAGE);
    message.WriteBits(m_nSlot, 8);
    message.WriteObject(m_hShooter);
    message.WriteBits(m_byFireValue, 8);
    // The count goes before the hits so that a reader knows how many pairs follow; 32 at most fits
    // in 8 bits.
    message.WriteBits(static_cast<std::uint32_t>(m_Hits.size()), 8);
    for (const Hit& hit : m_Hits) {
        message.WriteObject(hit.m_hTarget);
        message.WriteFloat(hit.m_fDamage);
    }
    SendToClient(message, {});
    m_bActive = false;
    m_Hits.clear();
}
