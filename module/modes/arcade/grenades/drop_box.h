// A supply box of the match with grenades and knives. The level has its places; the rule says which of them have one.
#pragma once

#include "protocol/arcade.h"
#include "shell/timers.h"
#include "world/volume.h"

#include <cstdint>
#include <vector>

class CCharacter;

class GrenadeKnifeDropBox : public WaveVolume {
public:
    void OnAllObjectsCreated() override;
    bool CanEnter(HOBJECT object) override;
    void OnEnter(HOBJECT object, float force) override;
    void OnLeave(HOBJECT object) override;

    enum class State { Free, Announced, Open };
    State GetState() const { return m_eState; }
    void Announce(std::int32_t id);
    void Open(std::uint32_t lifetime);  ///< milliseconds
    void Close() { m_eState = State::Free; }
    bool HasExpired();

    GAMEPROTO_SC_CREATE_GRENADE_KNIFE_DROPBOX Describe(bool isLate) const;
    void SendDestroy(HCLIENT client, std::uint8_t taker, bool isTeammate) const;

private:
    State m_eState = State::Free;
    std::int32_t m_nId = -1;
    TimeController m_Lifetime;
    std::vector<HOBJECT> m_Barred;  ///< stood near when it opened: they have to leave it before they can take it
};
