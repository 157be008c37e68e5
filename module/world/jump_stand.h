// Jump stands: whoever stands on one can be thrown along a path. The clients do the flying.
#pragma once

#include "world/volume.h"

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

class CCharacter;
class CPlayerObj;

class JumpStand : public WaveVolume {
public:
    JumpStand();
    ~JumpStand() override;

    void OnPrecreate(ObjectCreateInfo& info, float createdFrom) override;
    void OnAllObjectsCreated() override;
    bool CanEnter(HOBJECT object) override;
    void OnEnter(HOBJECT object, float force) override;
    void OnLeave(HOBJECT object) override;
    virtual void Register();  ///< tells the rule, through the round manager
    virtual void SendCreateMessage();

    virtual bool IsOpen() const { return true; }
    bool CanThrow(CCharacter& character) const;  ///< it is open, and he stands on it
    void Throw(CPlayerObj& player) const;        ///< his client flies from now on

    int GetStandIndex() const { return m_nStandIndex; }
    bool FindUser(const CCharacter* character, bool remove);  ///< does he stand here
    void RemoveUser(std::uint8_t slot);

    std::int16_t m_nStandIndex = -1;
    std::int16_t m_nPathStartNode = -1;
    std::int16_t m_nPathEndNode = -1;
    int m_nNodeMovingTime = 0;
    int m_nMovingTime = 0;  ///< for the whole path
    LTRotation m_rRotation;
    LTVector m_vDims;
    std::vector<std::uint8_t> m_Users;  ///< player slots in the order of entry
};

JumpStand* FindJumpStand(HOBJECT object);  ///< null for anything else

/// A stand that is only open for some time. Times are seconds.
class AI3JumpStand : public JumpStand {
public:
    AI3JumpStand();
    ~AI3JumpStand() override;

    void OnPrecreate(ObjectCreateInfo& info, float createdFrom) override;
    void OnUpdate() override;
    void Register() override;
    void SendCreateMessage() override;

    /// Whoever has jumped just before it closed still flies.
    bool IsOpen() const override;

    void BeginMatch();                                         ///< as the level has it
    void SetEnabled(bool on);                                  ///< for everybody
    void StartUse(bool on, std::uint8_t slot, float seconds);  ///< warps the player here and opens it for him
    void SetToggleTimer(float seconds) { m_fToggleTimer = seconds; }
    void Update(float seconds);  ///< every frame, by the rule

    void Switch(bool on);

    struct Use {
        std::uint8_t m_nPlayer = 0;
        float m_fTimeLeft = 0;
    };

    bool m_bEnabled = false;
    bool m_bStartsEnabled = false;
    std::optional<std::uint32_t> m_nClosed;  ///< clock, ms: the last time
    std::string m_sEffectName;
    float m_fToggleTimer = 0;  ///< at 0 the stand opens or closes
    std::vector<Use> m_Uses;
};
