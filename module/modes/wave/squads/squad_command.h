// How a squad of the Wave mode and its soldiers talk: the orders, and what follows the number of each. H is an object
// (WriteObject), a number behind a field its bits.
#pragma once

#include "engine/message.h"

enum WaveSquadOrder : int {
    // To a soldier.
    kSquadOrderJoin = 0,          ///< squad H, place in the squad 32
    kSquadOrderMove = 1,          ///< along the squad's path
    kSquadOrderNewFormation = 2,  ///< it sees for itself
    kSquadOrderGather = 3,        ///< squad H, place in the formation 96
    kSquadOrderAttackFrom = 4,    ///< as the next one, and 32 bits that nobody reads
    kSquadOrderAttack = 5,        ///< state 32, kind of target 32, target H
    kSquadOrderOpenFire = 9,      ///< to those that are on their way to the attack
    kSquadOrderStandAttack = 10,
    kSquadOrderForgetTarget = 11,
    kSquadOrderTarget = 12,  ///< kind of target 32, target H

    // To the squad.
    kSquadNoticeLineClear = 7,        ///< soldier H: he can hit his target now
    kSquadNoticeLineBlocked = 8,      ///< soldier H: he can't
    kSquadNoticeTargetGone = 11,      ///< target H
    kSquadNoticeTargetLost = 13,      ///< from the squad to itself
    kSquadNoticeMemberDead = 14,      ///< soldier H
    kSquadNoticeTowerDestroyed = 17,  ///< tower H
};

class WaveSquadCommand {
public:
    virtual ~WaveSquadCommand() = default;
    virtual void OnCommand(int command, MessageReader message) = 0;
};

/// An order or notice whose only field is an object.
inline void SendSquadCommand(WaveSquadCommand& receiver, int command, HOBJECT object) {
    MessageWriter message;
    message.WriteObject(object);
    receiver.OnCommand(command, message);
}
