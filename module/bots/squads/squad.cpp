#include "bots/squads/squad.h"

#include "bots/squads/actions.h"
#include "bots/squads/squad_bot.h"
#include "character/find_character.h"
#include "shell/class_registration.h"

REGISTER_CLASS(CSquadAIServerObject);

CSquadAIServerObject::CSquadAIServerObject() : m_pThink(std::make_unique<CAction_SquadThink>(*this)) {}
CSquadAIServerObject::~CSquadAIServerObject() = default;

void CSquadAIServerObject::AssignBot(AIServerObject_Squad_Bot& bot) {
    m_nBotSlot = bot.tCharacterIndex;
    AddColleague(bot);
}

AIServerObject_Squad_Bot* CSquadAIServerObject::GetBot() const {
    return dynamic_cast<AIServerObject_Squad_Bot*>(GetCharacterInSlot(m_nBotSlot));
}

bool CSquadAIServerObject::IsBotAlive() const {
    const AIServerObject_Squad_Bot* const bot = GetBot();
    return bot && bot->IsAlive();
}

LTVector CSquadAIServerObject::GetLeaderPosition() const {
    AIServerObject_Squad_Bot* const bot = GetBot();
    return bot ? bot->GetPosition() : LTVector{};
}

void CSquadAIServerObject::Start(int id, int team, int order, int site, int phase) {
    m_nSquadId = id;
    m_nTeam = team;
    m_nOrder = order;
    m_nSite = site;
    m_nPhase = phase;
}

void CSquadAIServerObject::Update(float seconds) {}
void CSquadAIServerObject::Think(float seconds) {}
void CSquadAIServerObject::ResetForRound() {}
void CSquadAIServerObject::Notify(int slot, int event) {}

void CSquadAIServerObject::ReissueOrder(int order) { m_nOrder = order; }
void CSquadAIServerObject::AssignOrderAt(int order, const LTVector& position) { m_nOrder = order; }
void CSquadAIServerObject::AssignOrderAtAppend(int order, const LTVector& position) { m_nOrder = order; }
void CSquadAIServerObject::AssignOrderToC4Weapon(int order, const LTVector& position) { m_nOrder = order; }
void CSquadAIServerObject::AssignDefuseOrder(int order, const LTVector& position) { m_nOrder = order; }
void CSquadAIServerObject::AssignOrderStraight(int order, const LTVector& position) { m_nOrder = order; }

void CSquadAIServerObject::SetSubState(int subState) { m_nSubState = subState; }
void CSquadAIServerObject::ChooseCombatSubState() {}
bool CSquadAIServerObject::Pursue() { return false; }
bool CSquadAIServerObject::HasMovedSinceLastCheck() { return false; }
bool CSquadAIServerObject::IsAtLastPathPoint() const { return false; }
bool CSquadAIServerObject::IsAtPenultimatePathPoint() const { return false; }
bool CSquadAIServerObject::IsTargetLost() const { return false; }
