// Drums, boxes and generators of a Wave level. Each puts a box on the ground below it, which clients can call.

#include "character/damage.h"
#include "modes/wave/structures/wave_object.h"
#include "shell/choices.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "world/object_property.h"

namespace {

constexpr PropertyDef kProperties[] = {
    Text("ExpoldeType", "Drum", kPropertyChoices),  // all of them are for the level editor alone
    Real("RespawnTime"),
    LongInt("MaxHP"),
};

constexpr PropertyChoices kChoices[] = {{"ExpoldeType", kExplodeTypes}};

struct CExplodePlugIn : ChoicePlugin {
    CExplodePlugIn() : ChoicePlugin(kChoices) {}
};

}  // namespace

class CExplodeFactory : public WaveObject {
    void OnAllObjectsCreated() override {
        g_pCommon->SetFlags(m_hObject, FlagWord::User, 1, 0x7F);
        g_pServer->CreateObject(g_pServer->FindClass("Explode_SendBox"),
                                {.position = FindStructureGround(GetPosition()), .rotation = GetRotation()});
        WaveObject::OnAllObjectsCreated();
    }
};

class Explode_SendBox : public WaveObject {
    void TakeDamage(HOBJECT /*attacker*/, DamageStruct& /*hit*/) override {}
};

REGISTER_CLASS(CExplodeFactory, kProperties, MakePlugin<CExplodePlugIn>);
REGISTER_CLASS(Explode_SendBox);
