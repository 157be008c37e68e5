// Effects of a level that its logic switches on and off.
#pragma once

#include "protocol/message_class.h"
#include "world/level_object.h"

#include <string>
#include <vector>

class SpecialFX : public LevelObject {
public:
    std::uint32_t EngineMessageFn(EngineMessage message, void* data, float value) override;
    std::uint32_t ObjectMessageFn(HOBJECT sender, MessageReader message) override;

private:
    /// What a saved match keeps.
    struct State : GAMEPROTO_SC_COMMON<State> {
        MessageText<63> m_Effect;  ///< in lower case
        std::uint32_t m_nFlags = 0;
        bool m_bStartOn = true;
        bool m_bLoop = false;
        bool m_bOn = false;
        bool m_bOneTime = false;  ///< removes itself once it has been shown
        MessageText<255> m_TargetName;
        HOBJECT m_hTarget;
        bool m_bRemoveTarget = false;

        template <class Archive>
        void Fields(Archive& ar) {
            ar.Text(m_Effect);
            ar.Bits(m_nFlags, 32);
            for (bool* flag : {&m_bStartOn, &m_bLoop, &m_bOn, &m_bOneTime}) ar.Flag(*flag);
            ar.Text(m_TargetName);
            ar.Object(m_hTarget);
            ar.Flag(m_bRemoveTarget);
        }
    };

    void OnPrecreate(ObjectCreateInfo& info, bool isFromLevel) override;
    void OnInitialUpdate() override;
    void OnAllObjectsCreated() override;

    void TurnOn();
    void TurnOff();
    void GoToDefault();  ///< as the level has it
    void ShowOnce();
    void StartLoop();
    void SetLoopFlags(bool on) const;

    State m_State;
    std::string m_sRealityOption = "None";
    std::string m_sRealityOptionEnd = "E";
};

/// The names of all effects in the clients' effect files below a folder, for a level editor. False for a file that
/// can't be read.
bool ListClientEffects(std::string_view resourcePath, std::vector<std::string>& names);
