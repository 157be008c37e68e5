// A laser at players below the monster. It runs by itself from the first time that the monster could use a skill: it
// aims, fires and rests, and is never the skill in use.

#include "ai/server_object.h"
#include "ai/skills/living_players.h"
#include "ai/skills/server_skill.h"
#include "ai/skills/skill_routines.h"
#include "ai/states/state_steps.h"
#include "protocol/boss.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// The states go round from idle through aiming, firing and resting. `Update` drives them by the
// clock and by who is below, without looking at `m_bActive`.
class ServerLowerLaserSkill : public TunedSkill<LowerLaserSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    void Update() override;
    void GiveBack() override;

private:
    enum State : std::uint8_t { kIdle, kAims, kFires, kRests };

    void Enter(State state);
    // Leaves the skill's numbers at their defaults; only the notice at the end of a rest carries
    // them.
    void Announce(State state, int target) { Send({.m_nState = state}, target); }
    void Send(GAMEPROTO_SC_LOWERLASER_SET notice, int target);
    void Rest();
    void Aim(const LivingPlayers& players, bool hasTarget);
    static int Pick(const LivingPlayers& players);

    State m_eState = kIdle;
    std::uint32_t m_nStateStart = 0;  ///< clock
    bool m_bStarted = false;
    int m_nTarget = -1;  ///< character slot
};

bool ServerLowerLaserSkill::Reset() {
    m_eState = kIdle;
    // `Update` will wait for the skill timer and call `Start` once more.
    m_bStarted = false;
    m_nTarget = -1;
    return TunedSkill::Reset();
}

bool ServerLowerLaserSkill::Start(bool /*announce*/) {
    const bool started = ServerSkill::Start(true);
    // The base start marks the skill as active. Taking that back keeps it from counting as one in
    // use, while `Update` goes on with its states.
    m_bActive = false;
    return started;
}

/// The clients would go on showing it.
void ServerLowerLaserSkill::GiveBack() {
    if (HasOwner() && m_pOwner->m_bAlive && (m_eState == kAims || m_eState == kFires)) Announce(kIdle, -1);
    m_eState = kIdle;
}

void ServerLowerLaserSkill::Enter(State state) {
    m_eState = state;
    m_nStateStart = g_pServer->Milliseconds();
}

void ServerLowerLaserSkill::Send(GAMEPROTO_SC_LOWERLASER_SET notice, int target) {
    notice.m_nAIIndex = m_pOwner->GetAIIndex();
    // -1 for nobody goes out as 255.
    notice.m_nTarget = static_cast<std::uint8_t>(target);
    SendToClient(Pack(MSG_SC_LOWERLASER_SET, notice), {});
}

// The list must not be empty, or the range would end at -1. `Update` returns before this when
// nobody is below.
int ServerLowerLaserSkill::Pick(const LivingPlayers& players) {
    const int drawn = GetRandomInt(0, static_cast<int>(players.Get().size()) - 1);
    return players.Get()[static_cast<std::size_t>(drawn)]->tCharacterIndex;
}

void ServerLowerLaserSkill::Update() {
    if (!m_pOwner->m_bAlive) return;
    if (m_pOwner->m_pCurrentSkill == this) m_pOwner->m_pCurrentSkill = nullptr;  // the monster is free for others
    if (!m_bStarted) {
        if (!IsDone(m_pOwner->m_pTimer[kSkillTimer])) return;
        m_bStarted = true;
        Start(true);
        return;
    }
    // Resting comes before the search for players, so the cool-down runs out even with nobody
    // below.
    if (m_eState == kRests) return Rest();

    LivingPlayers players;
    const float height = m_pOwner->CCharacter::GetPosition().y;
    // A player at exactly the monster's height is not below it.
    players.Keep([=](CCharacter& player) { return player.GetPosition().y < height; });
    if (players.IsEmpty()) {
        if (m_eState == kIdle) return;
        Announce(m_eState == kAims ? kIdle : kRests, -1);
        m_eState = kIdle;
        return;
    }
    // False as well when the old target lives but has climbed out of reach, since the list is
    // already filtered.
    const bool hasTarget = std::ranges::any_of(
        players.Get(), [this](const CCharacter* player) { return player->tCharacterIndex == m_nTarget; });
    switch (m_eState) {
        case kIdle:
            Enter(kAims);
            m_nTarget = Pick(players);
            Announce(kAims, m_nTarget);
            break;
        case kAims: Aim(players, hasTarget); break;
        case kFires:
            // Losing the target ends the fire early. The time is in seconds, so 3 becomes 3000 ms;
            // the wide type keeps the product from overflowing.
            if (hasTarget && !HasPassed(m_nStateStart, std::int64_t{m_Info.m_nFireTime} * 1000)) return;
            Enter(kRests);
            Announce(kRests, -1);
            break;
        case kRests: break;
    }
}

void ServerLowerLaserSkill::Aim(const LivingPlayers& players, bool hasTarget) {
    // A new target does not restart the aiming time. If that time is over in the same call, only
    // the firing notice names him; otherwise the aiming notice is sent again.
    if (!hasTarget) m_nTarget = Pick(players);
    if (HasPassed(m_nStateStart, std::int64_t{m_Info.m_nAimTime} * 1000)) {
        Enter(kFires);
        Announce(kFires, m_nTarget);
    } else if (!hasTarget) {
        Announce(kAims, m_nTarget);
    }
}

void ServerLowerLaserSkill::Rest() {
    // Counted from the moment `Enter` set the resting state. The next update may aim again.
    if (!HasPassed(m_nStateStart, m_nCoolDown)) return;
    m_eState = kIdle;
    Send({.m_nState = kIdle,
          .m_nSkillId = static_cast<std::uint16_t>(m_nSkillId),
          .m_nSkillSet = static_cast<std::uint8_t>(m_pOwner->m_nCurrentSkillId)},
         -1);
}

const SkillRegistration<ServerLowerLaserSkill> kLowerLaser{kSkillLowerLaser};

}  // namespace
