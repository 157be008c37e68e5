// A trigger that nobody sees: some time after a character has come by, it acts, once in a round.
#pragma once

#include "engine/object.h"
#include "protocol/message_numbers.h"
#include "shell/numbers.h"

#include <array>
#include <cstdint>
#include <string>
#include <vector>

class DelayTrigger : public BaseClass {
public:
    DelayTrigger();
    ~DelayTrigger() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

private:
    enum Action { kPlaySound, kOpenDoor, kShowMessage, kPlayEffect };
    static constexpr std::size_t kActionCount = 4;

    struct Countdown {
        float m_fSecondsLeft = 0;  ///< 0: it doesn't run
        std::uint32_t m_nLastUpdate = 0;

        void Start(float seconds);
        bool RunsOut();  ///< now
    };

    /// What an action waits for after the trigger has fired.
    struct Delay {
        float m_fSeconds = 0;
        Countdown m_Countdown;
        bool m_bOver = false;
    };

    void ReadProperties(const ObjectCreateInfo& info);
    void OnAllObjectsCreated();
    void Update();
    void Reset();
    void Fire();
    void Act(Action action);
    bool HasWhatItTakes(Action action) const;
    bool IsSomebodyThere() const;
    MessageWriter PackInfo(MessageNumber number) const;

    std::string m_sCollisionBox, m_sTargetDoor;
    HOBJECT m_hCollisionBox, m_hTargetDoor;
    LTVector m_vBoxPosition, m_vBoxDims;
    std::uint8_t m_nTargetTeam = kNoTeam;

    float m_fDelay = 0;  ///< seconds; with 0 it never fires
    Countdown m_Countdown;
    bool m_bFired = false;
    std::vector<Action> m_Actions;             ///< in their order; one can come twice
    std::array<Delay, kActionCount> m_Delays;  ///< by Action

    std::string m_sSound, m_sEffect;
    std::int32_t m_nMessage = -1;                ///< a text of the clients, -1 for none
    float m_fMessageTime = 0;                    ///< seconds
    std::uint32_t m_nMessageColor = 0xFFFFFFFF;  ///< alpha, red, green, blue
};
