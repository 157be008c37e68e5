/*
 * Takes one box of the match through its states: free, announced, open and free again. The rule
 * drives these changes, while the volume's enter and leave calls sort out who may take the box. A
 * valid taker is passed to the rule's OnBoxTaken, which closes the box and hands out the grenades.
 * The notices for clients are built from the box's own id and place.
 */
#include "modes/arcade/grenades/drop_box.h"

#include "character/character.h"
#include "character/find_character.h"
#include "modes/arcade/grenades/rule.h"
#include "rules/participants.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

constexpr LTVector kHalfExtents{50, 50, 50};
constexpr float kNear = 400;  // cm

}  // namespace

REGISTER_CLASS(GrenadeKnifeDropBox);

void GrenadeKnifeDropBox::OnAllObjectsCreated() {
    g_pPhysics->SetDims(m_hObject, kHalfExtents);
    WaveVolume::OnAllObjectsCreated();
}

bool GrenadeKnifeDropBox::CanEnter(HOBJECT object) { return m_eState == State::Open && FindCharacterById(object); }

void GrenadeKnifeDropBox::OnEnter(HOBJECT object, float /*force*/) {
    CCharacter* const taker = FindCharacterById(object);
    // Somebody who stood near at the opening stays in m_Barred until OnLeave strikes him out, so
    // he has to go out and come in again.
    if (!taker || !IsLiving(*taker) || std::ranges::find(m_Barred, object) != m_Barred.end()) return;
    if (CGameRuleGrenadeKnife* const rule = GetGrenadeKnifeRule()) rule->OnBoxTaken(*this, *taker);
}

void GrenadeKnifeDropBox::OnLeave(HOBJECT object) { std::erase(m_Barred, object); }

void GrenadeKnifeDropBox::Announce(std::int32_t id) {
    m_eState = State::Announced;
    m_nId = id;
}

void GrenadeKnifeDropBox::Open(std::uint32_t lifetime) {
    m_eState = State::Open;
    m_Lifetime.Start(lifetime);
    LTVector position;
    g_pServer->GetPosition(m_hObject, position);
    m_Barred.clear();
    ForEachPlayer(IsLiving, [&](CCharacter& character) {
        // The limit itself is free: at 399 cm a player is barred, at 400 he isn't.
        if (VectorDistance(character.GetPosition(), position) < kNear) m_Barred.push_back(character.m_hObject);
    });
}

// The state is asked first, so the timer counts for nothing while the box is free or only
// announced.
bool GrenadeKnifeDropBox::HasExpired() { return m_eState == State::Open && HasJustEnded(m_Lifetime); }

GAMEPROTO_SC_CREATE_GRENADE_KNIFE_DROPBOX GrenadeKnifeDropBox::Describe(bool isLate) const {
    GAMEPROTO_SC_CREATE_GRENADE_KNIFE_DROPBOX notice;
    notice.m_nBoxId = m_nId;
    g_pServer->GetPosition(m_hObject, notice.m_vPosition);
    g_pServer->GetRotation(m_hObject, notice.m_rRotation);
    notice.m_bLate = isLate;
    return notice;
}

void GrenadeKnifeDropBox::SendDestroy(HCLIENT client, std::uint8_t taker, bool isTeammate) const {
    // Close() leaves the id alone, so this still names the right box after it, as OnBoxTaken
    // needs.
    const GAMEPROTO_SC_CREATE_GRENADE_KNIFE_DROPBOX box = Describe(false);
    GAMEPROTO_SC_DESTROY_GRENADE_KNIFE_DROPBOX notice;
    notice.m_nBoxId = box.m_nBoxId;
    notice.m_nPlayer = taker;
    notice.m_vPosition = box.m_vPosition;
    notice.m_rRotation = box.m_rRotation;
    notice.m_bTeammate = isTeammate;
    SendToClient(Pack(MSG_SC_DESTROY_GRENADEKNIFE_DROP_BOX, notice), client);
}
