// The mission cards of the Kings mode and their objects: there are none yet.
#include "modes/kings/cards/card_agent.h"
#include "modes/kings/objects/object_manager.h"

const char* GetMissionCardName(int kind) { return ""; }

CMissionCard::~CMissionCard() = default;
void CMissionCard::ReadScriptData() {}
void CMissionCard::ApplyCardWeapons(int player) {}
void CMissionCard::PlaceCardPlayers() {}
void CMissionCard::StartMission() {}
bool CMissionCard::IsMissionOver() { return false; }
void CMissionCard::AwardPoints() {}
void CMissionCard::EndMission() {}
void CMissionCard::ClearObjects() {}
bool CMissionCard::IsRestrictedHit(CCharacter* victim, HOBJECT attacker, const DamageStruct& hit) { return true; }
bool CMissionCard::IsConvertedHit(CCharacter* victim, HOBJECT attacker, const DamageStruct& hit) { return false; }
bool CMissionCard::IsStunHit(CCharacter* victim, HOBJECT attacker, const DamageStruct& hit) { return false; }
void CMissionCard::OnClientLogIn(HCLIENT client, std::uint8_t player) {}
void CMissionCard::OnClientLogOut(HCLIENT client, std::uint8_t player) {}
void CMissionCard::OnClientMessage(HCLIENT client, MessageReader message) {}
void CMissionCard::SetStage(int stage) {}
void CMissionCard::SendScoreInfo(int player, int score) const {}

CMissionCardAgent::~CMissionCardAgent() = default;
void CMissionCardAgent::InitCards() {}
void CMissionCardAgent::SetObjectManager(KingsServerObjectManager* objects) {}
void CMissionCardAgent::ReleaseCards() {}
void CMissionCardAgent::BeginMatch() {}
void CMissionCardAgent::NotifyRoundStart() {}
void CMissionCardAgent::SetCommander(const CCharacter* character) {}
void CMissionCardAgent::PrepareOffer() {}
int CMissionCardAgent::GetOfferedCardId(int index) const { return -1; }
int CMissionCardAgent::PickRandomOfferIndex() const { return 0; }
int CMissionCardAgent::ReplaceRandomCard(int index) { return -1; }
void CMissionCardAgent::ApplyOfferWeapons(int index) {}
void CMissionCardAgent::PlaceOfferPlayers(int index) {}
bool CMissionCardAgent::GetCardSwitchOf(int cardId, int index) { return false; }
void CMissionCardAgent::SendCardStateToClient(HCLIENT client, std::uint8_t player, int ruleStage) {}
CMissionCard* CMissionCardAgent::SetupCard(int cardId) { return nullptr; }
bool CMissionCardAgent::ActivateCard(int cardId) { return false; }
void CMissionCardAgent::ActivateOffered(int index) {}

void CKingsServerObjectBase::SetPosition(const LTVector& position) const {}
void CKingsServerObjectBase::SetRotation(const LTRotation& rotation) const {}

KingsServerObjectManager::~KingsServerObjectManager() = default;
bool KingsServerObjectManager::Init() { return true; }
void KingsServerObjectManager::Shutdown() {}
void KingsServerObjectManager::Update() {}
CKingsServerObjectBase* KingsServerObjectManager::GetCreateKingsObject(int kind) { return nullptr; }
void KingsServerObjectManager::RemoveObject(CKingsServerObjectBase* object) {}
void KingsServerObjectManager::RemoveAllObjects() {}
CKingsServerObjectBase* KingsServerObjectManager::FindObjectByHandle(HOBJECT object) const { return nullptr; }
void KingsServerObjectManager::OnClientMessage(HCLIENT client, MessageReader message) {}
void KingsServerObjectManager::OnClientLogIn(HCLIENT client, std::uint8_t player) {}
void KingsServerObjectManager::OnClientLogOut(HCLIENT client, std::uint8_t player) {}
