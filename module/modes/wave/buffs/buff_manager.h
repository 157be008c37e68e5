// Effects of the Wave mode that last for a while, on players and soldiers.
#pragma once

#include "engine/message.h"
#include "engine/types.h"
#include "shell/numbers.h"

#include <cstdint>
#include <map>
#include <memory>
#include <vector>

class CCharacter;

enum BuffKind : std::int32_t {
    kBuffTeamStatusAI,
    kBuffDamageOverTime,
    kBuffBind,
    kBuffTimeBomb,
    kBuffTarget,
    kBuffShock,
    kBuffCreepMedical,
    kBuffCreepArmor,
    kBuffFlagImmortal,
    kBuffFlagHeal,
    kBuffFlagAdvance,
    kBuffHitByJoker,
};

inline constexpr int kBuffKinds = kBuffHitByJoker + 1;

/// Why buffs are asked to stop. One that can't be dispelled outlives its target's death.
enum DispelMode { kDispelTargetDied = 1, kDispelOwnerLeft = 2, kDispelTargetGone = 4 };

class CBuffBase {
public:
    CBuffBase(std::uint32_t id, int kind, HOBJECT owner, HOBJECT target);
    virtual ~CBuffBase() = default;

    /// `parameters` is the kind's own structure, or null.
    virtual void SetParams(const void* parameters) {}
    virtual bool Reset();
    virtual bool Update(float seconds);  ///< true when it has ended
    virtual bool Dispel(HOBJECT target, int mode);
    virtual bool SendStateToPlayer(HCLIENT client, std::uint8_t player) { return true; }  ///< who joins late
    virtual bool UpdateHold(float seconds);
    virtual bool Run();
    virtual bool Start();
    virtual bool End();
    virtual void Release() {}  ///< before it is deleted, also without an end

    CCharacter* GetTargetObject() const;  ///< a player or a soldier, null when gone
    int GetTargetSlot() const;            ///< -1 when gone

    std::uint32_t m_nBuffId = 0;
    int m_nKind = 0;
    HOBJECT m_hOwner;  ///< who placed it, null for a team's
    HOBJECT m_hTarget;
    std::uint8_t m_nOwnerSlot = kNoPlayer;
    bool m_bStop = false;
    bool m_bDispellable = true;
    bool m_bTargetIsAI = false;
    float m_fDuration = 1;  ///< seconds, as all times here
    float m_fElapsed = 0;
    float m_fRunInterval = 1;
    bool m_bHold = false;
    float m_fHoldTime = 0;
    float m_fHoldElapsed = 0;
    float m_fPostDelay = 0;  ///< after its end, none of its kind for the same target
    float m_fRunElapsed = 0;

protected:
    // What a client hears: MSG_SC_BUFF_START (with the duration), MSG_SC_BUFF_RUN or MSG_SC_BUFF_END.

    MessageWriter MakeNotice(std::uint32_t number) const;
    MessageWriter MakeNoticeHead(std::uint32_t number) const;  ///< without the target's object, its last field
};

using BuffFactory = std::unique_ptr<CBuffBase> (*)(std::uint32_t id, int kind, HOBJECT owner, HOBJECT target);

class BuffRegistration {
public:
    BuffRegistration(BuffKind kind, BuffFactory factory);
};

template <class Buff>
std::unique_ptr<CBuffBase> MakeBuff(std::uint32_t id, int kind, HOBJECT owner, HOBJECT target) {
    return std::make_unique<Buff>(id, kind, owner, target);
}

/// A kind without a class of its own only tells the clients about itself.
#define REGISTER_BUFF(kind, Buff) static const BuffRegistration s_Registered##Buff(kind, MakeBuff<Buff>)

namespace WAVE_BUFF {

/// Which kinds of buff can't be placed on which targets for now.
class PostDelayAgent {
public:
    void Add(int kind, HOBJECT target, float seconds);
    bool Contains(int kind, HOBJECT target) const;
    void Update(float seconds);
    void Clear() { m_Delays.clear(); }

private:
    struct DelayObject {
        int m_nKind = 0;
        HOBJECT m_hTarget;
        float m_fDelay = 0;  ///< seconds
    };
    std::vector<DelayObject> m_Delays;
};

}  // namespace WAVE_BUFF

class CBuffManager {
public:
    static CBuffManager& GetInstance();

    /// Places a buff, or refreshes one. Null when it can't be placed now. `parameters`: CBuffBase::SetParams.
    CBuffBase* AddBuff(int kind, HOBJECT owner, HOBJECT target, const void* parameters, float duration,
                       float runInterval, bool refreshExisting, float postDelay);
    void Update(float seconds);
    void Clear();  ///< at world start too; no client is told
    void ResetIds() { m_nLastId = 0; }

    bool HasBuff(HOBJECT target, int kind) const;
    CBuffBase* FindBuffById(std::uint32_t id);  ///< null for one that has ended or has no owner
    bool StopBuffById(std::uint32_t id);
    void StopAllBuffs();
    void DispelAll(HOBJECT target, int mode);  ///< a DispelMode
    void StopBuffsOfPlayer(std::uint8_t player);
    void SendStateToPlayer(HCLIENT client, std::uint8_t player);

private:
    class Step;  ///< while a buff acts

    std::uint32_t NextBuffId();  ///< 0 when none is free
    CBuffBase* FindBuff(int kind, HOBJECT target) const;
    CBuffBase* FindAnyBuff(std::uint32_t id) const;

    std::uint32_t m_nLastId = 0;
    std::map<std::uint32_t, std::unique_ptr<CBuffBase>> m_Buffs;
    int m_nSteps = 0;
    std::vector<std::unique_ptr<CBuffBase>> m_Cleared;  ///< a buff may cause the end of all: it goes after its step
    WAVE_BUFF::PostDelayAgent m_PostDelay;
};
