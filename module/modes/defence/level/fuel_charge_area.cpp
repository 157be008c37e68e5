// The ground in front of a fence or tower, where players pay fuel for it.
#include "character/find_character.h"
#include "modes/defence/level/defence_structure.h"
#include "protocol/defence_level.h"
#include "protocol/game_objects.h"
#include "protocol/object_messages.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/utils.h"
#include "world/object_property.h"
#include "world/volume.h"

namespace {

constexpr PropertyDef kProperties[] = {
    Text("ActivateOBJ", "", kPropertyObject),  // the structure
};

class AI2FuelChargeArea : public WaveVolume {
    void ReadProp(ObjectCreateInfo& info) override {
        WaveVolume::ReadProp(info);
        info.Read("ActivateOBJ", m_strStructure);
    }
    void OnAllObjectsCreated() override {
        m_hStructure = FindObjectByName(m_strStructure, m_hObject);
        SetDefenceObjectMessage(m_hObject, kObjectFuelChargeArea);
        WaveVolume::OnAllObjectsCreated();
    }
    const AI2DefenceStructure* FindStructure() const { return FindObject<AI2DefenceStructure>(m_hStructure); }

    /// Only the living come as far as this. Without a structure there is nothing to pay for.
    bool CanEnter(HOBJECT object) override { return IsPlayerObject(object) && FindStructure(); }
    void OnEnter(HOBJECT object, float) override {
        g_pServer->SendToObject(Pack(FuelAreaEnteredNotice{.m_hStructure = m_hStructure}), m_hObject, object);
        Tell(object, Pack(MSG_SC_AI2MODE_FUEL_CHARGE_AREA_TOUCH,
                          GAMEPROTO_SC_AI2MODE_FUEL_CHARGE_AREA_TOUCH{
                              .m_hArea = m_hObject, .m_nPrice = FindStructure()->GetFuelRequirement()}));
    }
    void OnLeave(HOBJECT object) override {
        if (!g_pServer->ObjectOf(object)) return;
        g_pServer->SendToObject(Pack(kNoticeFuelAreaLeft), m_hObject, object);
        Tell(object, Pack(MSG_SC_AI2MODE_FUEL_CHARGE_AREA_UNTOUCH,
                          GAMEPROTO_SC_AI2MODE_FUEL_CHARGE_AREA_UNTOUCH{.m_hArea = m_hObject}));
    }
    /// Computer players have no client, and a null one would be everybody.
    static void Tell(HOBJECT player, MessageReader message) {
        if (const HCLIENT client = GetClientOf(FindCharacterById(player))) SendToClient(message, client);
    }

    std::string m_strStructure;
    HOBJECT m_hStructure;
};
REGISTER_CLASS(AI2FuelChargeArea, kProperties);

}  // namespace
