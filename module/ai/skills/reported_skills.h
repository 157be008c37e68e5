// Skills of bosses for which a client has to say what it sees: where the model's sockets are, and what has broken.
#pragma once

#include "ai/skills/parked_monsters.h"
#include "ai/skills/server_skill.h"

#include <array>
#include <optional>
#include <span>
#include <vector>

class CParts;
struct GAMEPROTO_CS_CATAPULT_SOCKET;
struct GAMEPROTO_CS_FRAGMEN_SOCKET;

/// Opens some parts of its monster. They break when a client has seen them do so.
class ServerPassiveWeaknessSkill : public TunedSkill<PWeaknessSkillInfo> {
public:
    using TunedSkill::TunedSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool IsReady() override { return false; }  ///< it starts itself
    void Update() override;
    bool SetInfo(const SkillInfo& info) override;

    void OnPartBroken(const CParts& part);  ///< it has no health left
    void OnDestroyRequest();                ///< the weak points are destroyed

private:
    bool m_bTriggered = false;
    std::vector<HOBJECT> m_BrokenParts;
    std::uint32_t m_nBreakTime = 0;  ///< clock at the first of them
};

/// One that begins when a client has said where the sockets of its monster are.
template <class Info>
class SocketSkill : public TunedSkill<Info> {
public:
    using TunedSkill<Info>::TunedSkill;

protected:
    /// Nobody has told it in its time.
    bool IsReportOverdue() const {
        const TimeController* const timer = this->m_pDurationTimer;
        return this->m_nDuration > 0 ? timer && timer->m_bDone : this->HasWaitedTooLong();
    }
};

/// Clients can say anything.
bool AreSocketsOf(AIServerObject& owner, std::span<const LTVector> sockets);

/// Throws monsters at players, in bursts.
class ServerCatapultSkill : public SocketSkill<CatapultSkillInfo> {
public:
    using SocketSkill::SocketSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;
    bool SetInfo(const SkillInfo& info) override;
    void GiveBack() override;

    void SetSockets(const GAMEPROTO_CS_CATAPULT_SOCKET& message);

private:
    enum State { kWindUp, kBursts, kWindDown, kOver };

    void FillPool();
    void Enter(State state);
    void UpdateBursts();
    void Shoot();
    void ThrowAtSomebody(int socket);

    State m_nState = kWindUp;
    std::uint32_t m_nStateStart = 0;
    std::optional<std::uint32_t> m_nBurstStart;
    std::optional<std::uint32_t> m_nLastShot;  ///< none between two bursts
    int m_nShotsFired = 0;
    int m_nShot = 0;  ///< of this burst, and the socket that it leaves from
    bool m_bHasSockets = false;
    std::array<LTVector, 8> m_vSockets;
    ParkedMonsters m_Pool;
};

/// Throws a volley of monsters all over the arena. They explode where they land.
class ServerFragmenSkill : public SocketSkill<FragmentSkillInfo> {
public:
    using SocketSkill::SocketSkill;

    bool Reset() override;
    bool Start(bool announce) override;
    bool End() override;
    void Update() override;
    bool SetInfo(const SkillInfo& info) override;
    void GiveBack() override;
    void OnOwnerDeath() override;  ///< its fragments disappear

    void OnSocketReport(const GAMEPROTO_CS_FRAGMEN_SOCKET& message);
    void OnFragmentBoom(std::uint32_t aiIndex);  ///< of the fragment

private:
    enum State { kIdle = 0, kStarted = 1, kVolley = 3, kClosing = 4 };

    void FillPool();
    void CollectParked();
    void Launch(AIServerObject& fragment, const LTVector& socket, const LTRotation& rotation);
    void AnnounceVolley();
    void UpdateVolley();
    void Explode(AIServerObject& fragment);
    void Close();

    State m_nState = kIdle;
    std::uint32_t m_nVolleyStart = 0;
    ParkedMonsters m_Pool;
    SkillMonsters m_Launched;
    SkillMonsters m_Exploding;  ///< a client has seen them burst, but here they may still fly
};
