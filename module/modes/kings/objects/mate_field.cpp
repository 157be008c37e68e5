/*
 * Compares the number of players in a zone with a goal and tells clients the result. Each change
 * of members runs through OnMembersChanged, which first works out the status and then sends it.
 * The field of the jump also passes its status on to its members, as a flag on each player that
 * others can ask for.
 */
#include "modes/kings/objects/mate_field.h"

#include "character/find_character.h"
#include "modes/kings/player.h"
#include "protocol/kings_missions.h"
#include "shell/class_registration.h"
#include "shell/senders.h"

REGISTER_CLASS(CKingsServerObjectMate);
REGISTER_CLASS(CKingsServerObjectMateJump);

bool IsMateJumpExposed(CCharacter* character) {
    const GamePlayer_KingsMode* const player = FindKingsPlayer(character);
    // Who has no Kings player counts as exposed; SetMateJumpExposed does nothing for him.
    return !player || player->m_bMateJumpExposed;
}

void SetMateJumpExposed(CCharacter* character, bool exposed) {
    if (GamePlayer_KingsMode* const player = FindKingsPlayer(character)) player->m_bMateJumpExposed = exposed;
}

void MateField::SetFieldParams(float radius, int goal) {
    m_nGoal = goal;
    // A field from the pool may still have the status of its last use.
    m_nStatus = kTooFew;
    Open(radius);
}

void MateField::Reset() {
    ClearMembers();
    m_nStatus = kTooFew;
}

void MateField::OnMembersChanged() {
    EvaluateField();
    SendFieldSync();
}

void MateField::EvaluateField() {
    const auto count = static_cast<int>(m_Members.size());
    // With a goal of 3, two players are too few, three complete the field and a fourth spoils it.
    const Status status = count < m_nGoal ? kTooFew : count == m_nGoal ? kComplete : kTooMany;
    // The sound marks a change of status only: going from four to five players with a goal of 3
    // stays silent.
    if (status == m_nStatus) return;
    m_nStatus = status;
    const MessageWriter sound =
        Pack(MSG_SC_KINGS_PLAY_FMOD_EVENT,
             GAMEPROTO_SC_KINGS_PLAY_FMOD_EVENT{.m_Event = IsComplete() ? "KingModeSuccess" : "KingModeFail"});
    for (const HOBJECT member : m_Members)
        if (const HCLIENT client = GetClientOf(FindCharacterById(member))) SendToClient(sound, client);
}

// The sync goes to all clients, even when only one is being told of the field.
void MateField::OnAnnounced(HCLIENT) { SendFieldSync(); }

void MateField::SendFieldSync() const {
    SendToClient(
        Pack(MSG_SC_KINGS_OBJECT_MESSAGE, GAMEPROTO_SC_KINGS_OBJECT_MESSAGE{.m_nKind = m_nKind,
                                                                            .m_Field = {.m_hObject = m_hObject,
                                                                                        .m_nObjectId = m_nObjectId,
                                                                                        .m_nKind = m_nKind,
                                                                                        .m_nStatus = m_nStatus}}),
        {});
}

// ---- The jump with mates

void CKingsServerObjectMateJump::OnLeaveZone(CCharacter& character) { SetMateJumpExposed(&character, true); }

void CKingsServerObjectMateJump::OnMembersChanged() {
    // Has to come first, as IsComplete below must give the new status. The loop reaches members
    // only, so OnLeaveZone exposes the one who goes.
    MateField::OnMembersChanged();
    for (const HOBJECT member : m_Members) SetMateJumpExposed(FindCharacterById(member), !IsComplete());
}
