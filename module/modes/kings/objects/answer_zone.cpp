/*
 * A zone that stands for one fixed answer. InitAnswerZone sets the answer and opens the zone;
 * after that, entering and leaving both end in SendZoneNotice, which tells only the player
 * concerned. OnAnnounced gives clients the answer together with the place.
 */
#include "modes/kings/objects/answer_zone.h"

#include "character/find_character.h"
#include "protocol/kings.h"
#include "shell/class_registration.h"
#include "shell/senders.h"

REGISTER_CLASS(CKingsServerObjectRockPaperScissors);

// Call it before the manager's next Update, which announces the zone: a zone from the pool still
// has the answer of its last use.
void CKingsServerObjectRockPaperScissors::InitAnswerZone(int answer, float radius) {
    m_nAnswer = answer;
    Open(radius);
}

/// The commander's answer is a secret.
void CKingsServerObjectRockPaperScissors::SendZoneNotice(const CCharacter& character, bool left) const {
    // Without this check a character that has no client would have his notice sent to everybody,
    // as a null client means all of them.
    if (const HCLIENT client = GetClientOf(&character))
        SendToClient(Pack(MSG_SC_KINGS_ROCK_PAPER_SCISSORS_CHANGE_ANSWER,
                          GAMEPROTO_SC_KINGS_ROCK_PAPER_SCISSORS_CHANGE_ANSWER{
                              .m_nCommanderAnswer = kNoAnswer, .m_nAnswer = m_nAnswer, .m_bLeft = left}),
                     client);
}

void CKingsServerObjectRockPaperScissors::OnAnnounced(HCLIENT client) {
    SendToClient(Pack(MSG_SC_KINGS_OBJECT_INIT_ROCK_PAPER_SCISSORS,
                      GAMEPROTO_SC_KINGS_OBJECT_CREATE_ROCK_PAPER_SCISSORS{.m_nHandle = m_hObject.id,
                                                                           .m_hObject = m_hObject,
                                                                           .m_nObjectId = m_nObjectId,
                                                                           .m_nAnswer = m_nAnswer,
                                                                           .m_vPosition = GetPosition(),
                                                                           .m_rRotation = GetRotation()}),
                 client);
}
