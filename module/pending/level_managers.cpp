// Managers of level objects that nobody enters yet.
#include "ai/level/event_objects.h"
#include "modes/wave/buff_manager.h"


[[gnu::weak]] CBuffManager& CBuffManager::GetInstance() {
    static CBuffManager manager;
    return manager;
}
[[gnu::weak]] CBuffBase* CBuffManager::FindBuffById(std::uint32_t id) { return nullptr; }
[[gnu::weak]] void CBuffManager::DispelAll(HOBJECT target, int mode) {}
[[gnu::weak]] void CBuffManager::Clear() {}

CBuffBase::CBuffBase(std::uint32_t id, int kind, HOBJECT owner, HOBJECT target)
    : m_nBuffId(id), m_nKind(kind), m_hOwner(owner), m_hTarget(target) {}
bool CBuffBase::Reset() { return true; }
bool CBuffBase::Update(float) { return true; }
bool CBuffBase::Dispel(HOBJECT, int) { return false; }
bool CBuffBase::UpdateHold(float) { return true; }
bool CBuffBase::Run() { return true; }
bool CBuffBase::Start() { return true; }
bool CBuffBase::End() { return true; }
