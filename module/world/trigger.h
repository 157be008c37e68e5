// A trigger: a switch, lever or push button that players operate, normally for doors.
#pragma once

#include "protocol/object_messages.h"
#include "world/level_object.h"

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

/// What a designer sets: trigger_setup.cpp
class Trigger : public LevelObject {
public:
    Trigger();
    ~Trigger() override;
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;
    bool IsSwitchedOn() const override { return m_nState == kOn; }

    /// The targets are 0 and 1, the linked trigger is 2. Null when there is none.
    HOBJECT GetLinkedObject(int key) const;

private:
    enum Type { kSwitch, kLever, kActuator };
    enum State : std::uint8_t { kOff, kTurningOn, kTurningOff, kOn };
    enum Model { kModelLever, kModelOn, kModelOff };
    static constexpr int kLinkedTrigger = 2;
    enum Sound { kSoundLever, kSoundOn, kSoundOff };

    struct Link {
        std::string m_sName;
        HOBJECT m_hObject;
    };

    void ReadProperties(ObjectCreateInfo& info);
    void ParseGuideIndex(std::string_view path);
    void OnAllObjectsCreated() override;
    void SendCreateMessage();

    void Update();
    void OnUse(HOBJECT user, bool forwards);
    void Use(HOBJECT user);
    void OnRelease(HOBJECT user, bool forwards);
    void Release();  ///< it falls back
    bool HasLostUser() const;
    void Reset();
    void SetEnabled(bool on);
    bool IsUseRefused() const;
    bool IsObjectInSite(HOBJECT user, Model model) const;  ///< a player has to be near that model

    void SwitchTargets(bool on);
    void TellLinkedTrigger(ObjectMessage number);
    void TurnLever(float degrees);
    void ApplyOnOff(bool on);
    void ShowModel(Model model, bool show);
    void PlaySound(Sound sound);
    MessageWriter PackInfo() const;

    std::uint8_t m_nState = kOff;
    int m_nType = kSwitch;
    bool m_bEnabled = true;
    bool m_bStartsEnabled = true;  ///< as the level has it; events may change it during a match
    bool m_bInUse = false;         ///< right now, by a call that hasn't returned
    HOBJECT m_hUser;               ///< holds the lever or the button

    // Degrees and seconds.
    float m_fAngle = 0;      ///< between off and on
    float m_fAngleLeft = 0;  ///< until it is on
    float m_fAngleStep = 0;  ///< in one update
    float m_fInterval = 0;
    LTVector m_vHingeOffset;
    LTVector m_vLeverAxis;
    LTVector m_vBasePosition;  ///< of the first target; the lever turns against it
    LTRotation m_rBaseRotation;

    std::array<Link, 3> m_Models;  ///< by Model
    std::array<Link, 3> m_Targets;
    std::array<std::string, 3> m_sSounds;  ///< by Sound
    std::int32_t m_nGuideIndex = 0;        ///< a picture that explains it
};
