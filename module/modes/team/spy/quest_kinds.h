// The kinds of quests. Only for the quest manager: quests.h
#pragma once

#include "modes/team/spy/quests.h"

namespace Quest {

/// Hears of what happens for as long as it runs and its player is there. Most quests last until the end of the round,
/// and fail then.
class InGameQuest {
public:
    InGameQuest(HOBJECT owner, int kind) : m_hOwner(owner), m_nKind(kind) {}
    virtual ~InGameQuest() = default;

    virtual void Start() { SendInfo(); }
    virtual void Update(float /*seconds*/) {}
    virtual void OnRoundEnd(std::uint8_t /*winner*/) { SetResult(Result::Failed); }
    /// The killer may be null.
    virtual void OnKill(const CCharacter* /*killer*/, const CCharacter& /*victim*/, const DamageStruct& /*hit*/) {}
    virtual void OnObjectiveEvent(HOBJECT /*player*/, ObjectiveEvent /*event*/) {}
    virtual void OnPickUpWeapon(const CWeapon& /*weapon*/) {}
    virtual void OnExposed() {}

    void SendClear() const;  ///< takes it off the player's screen

    HOBJECT GetOwner() const { return m_hOwner; }
    bool IsRunning() const { return m_nResult == Result::Running; }

protected:
    virtual int GetParameter() const { return 0; }  ///< what the client is told besides
    void SetResult(Result result);
    void EndBy(const CCharacter& killer);  ///< completed if it was the owner, else failed
    void SendInfo() const;
    bool IsOwner(const CCharacter* character) const;

private:
    const HOBJECT m_hOwner;
    const int m_nKind;
    Result m_nResult = Result::Running;
};

/// Null for an unknown kind.
std::unique_ptr<InGameQuest> CreateQuest(HOBJECT owner, std::uint8_t team, int kind);

}  // namespace Quest
