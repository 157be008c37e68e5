/*
 * Moves a rocket along its path in steps and lets it explode at the first hit. Whoever fires it
 * must set the path, the life timer, the owner and the damage, since OnUpdate only reads them.
 * Each step looks ahead, then either moves on or calls Explode, which passes everything in the
 * radius to Hurt. A rocket whose time runs out is removed without exploding.
 */
#include "modes/wave/strikes/war_head.h"

#include "ai/states/state_steps.h"
#include "character/character.h"
#include "character/damage.h"
#include "character/damage_types.h"
#include "modes/wave/structures/wave_object.h"
#include "modes/wave/target_rules.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"

void WaveWarHead::OnPrecreate(ObjectCreateInfo& info, bool /*isFromLevel*/) {
    info.objectType = ObjectType::Model;
    info.flags = 0x14003;
    info.scale = {5, 5, 5};
    info.modelFile = "Models/WAVE/RPG/RPG_Warhead.ltb";
    info.skins = {"ModelTextures/Wave/ETC/WarHead.dtx"};
}

void WaveWarHead::OnInitialUpdate() { g_pServer->SetNextUpdate(m_hObject, 0.1f); }

void WaveWarHead::OnUpdate() {
    m_Life.Update(g_pServer->Milliseconds());
    if (m_Life.m_bDone) return g_pServer->RemoveObject(m_hObject);

    const LTVector position = GetPosition(), next = m_Path.GetPoint(m_Life.m_fValue);
    // Checks the whole stretch up to the next point: at 3000 units a second a step of 0.2 s covers
    // 600, and a thin wall in between would be missed otherwise.
    if (const auto hit = g_pServer->CastSegment(position, next, kCastObjects | kCastIgnoreNonSolid)) {
        LTVector place = hit->point;  // the level's geometry is everywhere: there it explodes where it hits
        if (g_pCommon->TypeOf(hit->object) == ObjectType::Model) g_pServer->GetPosition(hit->object, place);
        // Has to come before Explode, which measures its radius from the rocket's position.
        g_pServer->SetPosition(m_hObject, place);
        return Explode();
    }
    // Without movement there is no direction to normalize, so the old rotation stays.
    if (next != position) g_pServer->SetRotation(m_hObject, MakeRotationFromForwardUp(Normalized(next - position)));
    g_pServer->SetPosition(m_hObject, next);
    g_pServer->SetNextUpdate(m_hObject, 0.2f);
}

void WaveWarHead::Explode() {
    if (g_pServer->ObjectOf(m_hOwner))
        for (const HOBJECT object : g_pServer->ObjectsInSphere(GetPosition(), m_fRadius, kFindWaveTargets))
            Hurt(object);
    g_pServer->RemoveObject(m_hObject);
}

void WaveWarHead::Hurt(HOBJECT object) const {
    // A fresh struct for each victim, so that a change to one hit doesn't carry over to the next.
    // The damage is the same at any distance within the radius.
    DamageStruct hit{.m_fDamageAmount = m_fDamage, .m_tWeaponType = m_nWeaponId, .m_eDamageType = kDamageWarHead};
    if (auto* const structure = FindObject<WaveObject>(object)) {
        if (!structure->IsTeam(m_nTeam)) structure->TakeDamage(m_hOwner, hit);
        return;
    }
    CCharacter* const fighter = FindFighter(object);
    if (fighter && fighter->IsAlive() && IsEnemyOf(m_nTeam, *fighter)) fighter->ApplyDamage(m_hOwner, hit);
}

REGISTER_CLASS(WaveWarHead);
