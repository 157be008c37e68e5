// What weakens a player of a Vazu6 match for as long as its senders say.
#pragma once

#include "engine/message.h"
#include "engine/types.h"

#include <map>

class CCharacter;

namespace Nano {

enum Debuff : int {
    kDebuffSlow = 0,
    kDebuffDisarm = 1,  ///< takes the primary weapon away
};

/// Several senders may add to one debuff; it ends when all have taken theirs back.
class DebuffManager {
public:
    explicit DebuffManager(CCharacter& owner) : m_Owner(owner) {}

    void OnObjectMessage(MessageReader message);  ///< acts on the debuff message only
    void Clear();

private:
    void Add(int kind, float value);
    void Reduce(int kind, float value);
    void TakePrimaryWeapon();
    void SendStart(int kind, float value) const;
    void SendEnd(int kind) const;

    CCharacter& m_Owner;
    std::map<int, float> m_Values;
};

/// Only characters send and have debuffs, but a debuff is taken back also when its sender has left.
void SendDebuff(HOBJECT sender, HOBJECT victim, bool apply, int kind, float value);

}  // namespace Nano
