/*
 * Reports a core of the level to the rule and, on the Shipyard map, runs the tower that players
 * can man there. Once all objects exist it tells the rule whether it is the first core or the next
 * one, and makes the tower. After that, object messages set its state and pass the players' wishes
 * on to the tower. On other maps m_pTower stays null, so every use of it is checked first.
 */
#include "modes/defence/defense_core.h"

#include "modes/defence/rule.h"
#include "modes/defence/tower_controller.h"
#include "protocol/object_messages.h"
#include "rules/rule_selector.h"
#include "shell/class_registration.h"
#include "shell/globals.h"
#include "shell/map_kinds.h"
#include "shell/utils.h"
#include "world/level_object.h"

REGISTER_CLASS(DefenseCore);

// Both stand here because the header only declares DefenceTowerCycle, and unique_ptr needs the
// whole type to delete it.
DefenseCore::DefenseCore() = default;
DefenseCore::~DefenseCore() = default;

std::uint32_t DefenseCore::EngineMessageFn(EngineMessage message, void* data, float value) {
    // Less than a frame lasts, so the update comes again with the next one.
    constexpr float kNextFrame = 0.001f;
    // The base class goes first, and its answer is returned whatever happens below.
    const std::uint32_t answer = BaseClass::EngineMessageFn(message, data, value);
    switch (message) {
        case EngineMessage::PreCreate: {
            auto& info = *static_cast<ObjectCreateInfo*>(data);
            info.objectType = ObjectType::Model;
            info.flags = kFlagSolid;
            info.modelFile = "Models/character/AI_Boss_Arena/AI_PoisonScorpion_Tail.ltb";
            break;
        }
        case EngineMessage::AllObjectsCreated:
            // Flag and mask are the same, so the other bits of the word stay as they are.
            g_pCommon->SetFlags(m_hObject, FlagWord::Kind, kKindCore, kKindCore);
            OnAllObjectsCreated();
            // Only the tower needs updates; a core without one never asks for any.
            if (m_pTower) g_pServer->SetNextUpdate(m_hObject, kNextFrame);
            break;
        case EngineMessage::Update:
            if (!m_pTower) break;
            m_pTower->Update(g_pServer->FrameTime(m_hObject));
            g_pServer->SetNextUpdate(m_hObject, kNextFrame);
            break;
        default: break;
    }
    return answer;
}

/// A level may have two cores: the one that comes second is defended after a change of stage.
void DefenseCore::OnAllObjectsCreated() {
    const auto* const rule = dynamic_cast<const CGameRuleAI2Mode*>(GetGameRule());
    // The first core finds no handle in the rule and adds itself; the second finds the first one's
    // there and reports as the next. Under a rule of another class the cast gives null, and each
    // core adds itself.
    if (rule && rule->m_hCore) {
        TellRule(Pack(kObjectMessageNextCore), m_hObject);
    } else {
        TellRule(Pack(CoreAddedMessage{}), m_hObject);
    }
    if (GetCurrentMapKind() == kMapKindShipyard) m_pTower = MakeCoreTower(m_hObject);
}

std::uint32_t DefenseCore::ObjectMessageFn(HOBJECT sender, MessageReader message) {
    // Reads from a copy, so that the base class gets the message from its start.
    MessageReader body = message;
    switch (body.ReadBits(32)) {
        case kObjectMessageCoreState:
            m_nState = Unpack<CoreStateMessage>(body).m_nState;
            if (m_nState == kCoreWhole && m_pTower) m_pTower->Stop();  // a match begins
            break;
        case kObjectMessageTakeTower:
            if (m_pTower && IsPlayerObject(sender)) m_pTower->Equip(sender);
            break;
        case kObjectMessageFireTower:
            if (m_pTower) m_pTower->Fire(sender, Unpack<FireTowerMessage>(body).m_vPoint);
            break;
        case kObjectMessageLeaveTower:
            if (!m_pTower) break;
            // Cancel has to come before Sync, so that what is passed on already lacks the player
            // who left.
            m_pTower->Cancel(sender);
            m_pTower->Sync({});
            break;
        case kObjectMessageTowerClient:
            if (m_pTower) m_pTower->Sync(Unpack<TowerClientMessage>(body).m_hClient);
            break;
        default: break;
    }
    return BaseClass::ObjectMessageFn(sender, message);
}
