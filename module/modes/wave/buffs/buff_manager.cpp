/*
 * Owns the buffs of the match in a map by id and takes them through their lives. AddBuff makes or
 * finds one, resets it, sets its times and starts it. Update then steps them in the order of their
 * ids; one that reports its end may leave a delay for its kind and target, and is released and
 * erased. Stopping and dispelling leave a buff in the map for a later Update to remove. Since a
 * buff's own action may lead to Clear, a Step keeps the cleared ones alive until the outermost
 * call is through.
 */
#include "modes/wave/buffs/buff_manager.h"

#include "shell/utils.h"

#include <algorithm>
#include <array>
#include <utility>

namespace {

constexpr std::uint32_t kHighestId = 4294967294;
constexpr int kMostTries = 1000;

// Filled in by static registrations in several source files, whose order is not fixed between
// files. Constant initialisation makes sure that the table is there before the first of them.
constinit std::array<BuffFactory, kBuffKinds> g_Factories{};

std::unique_ptr<CBuffBase> CreateBuff(std::uint32_t id, int kind, HOBJECT owner, HOBJECT target) {
    if (kind < 0 || kind >= kBuffKinds) return nullptr;
    // A kind that nobody registered gets the plain base class, which just keeps time and sends
    // notices.
    const BuffFactory factory = g_Factories[kind] ? g_Factories[kind] : MakeBuff<CBuffBase>;
    return factory(id, kind, owner, target);
}

}  // namespace

BuffRegistration::BuffRegistration(BuffKind kind, BuffFactory factory) { g_Factories[kind] = factory; }

// ---- Delays

namespace WAVE_BUFF {

void PostDelayAgent::Add(int kind, HOBJECT target, float seconds) {
    const auto known = std::ranges::find_if(
        m_Delays, [&](const DelayObject& delay) { return delay.m_nKind == kind && delay.m_hTarget == target; });
    if (known == m_Delays.end())
        m_Delays.push_back({kind, target, seconds});
    else if (kind != kBuffShock)
        known->m_fDelay = seconds;
}

bool PostDelayAgent::Contains(int kind, HOBJECT target) const {
    return std::ranges::any_of(
        m_Delays, [&](const DelayObject& delay) { return delay.m_nKind == kind && delay.m_hTarget == target; });
}

void PostDelayAgent::Update(float seconds) {
    std::erase_if(m_Delays, [=](DelayObject& delay) {
        // Tested before the subtraction: a delay of 1 with steps of 0.5 reaches 0 in the second
        // update and goes in the third, so it still blocks in between.
        if (!(delay.m_fDelay > 0)) return true;
        delay.m_fDelay -= seconds;
        return false;
    });
}

}  // namespace WAVE_BUFF

// ---- All buffs

class CBuffManager::Step {
public:
    // Steps can nest, as when a buff adds another during Update. The count lets the outermost one
    // empty m_Cleared, when no buff is acting any more.
    explicit Step(CBuffManager& manager) : m_Manager(manager) { ++m_Manager.m_nSteps; }
    ~Step() {
        if (--m_Manager.m_nSteps == 0) m_Manager.m_Cleared.clear();
    }
    Step(const Step&) = delete;
    Step& operator=(const Step&) = delete;

private:
    CBuffManager& m_Manager;
};

CBuffManager& CBuffManager::GetInstance() {
    static CBuffManager manager;
    return manager;
}

CBuffBase* CBuffManager::AddBuff(int kind, HOBJECT owner, HOBJECT target, const void* parameters, float duration,
                                 float runInterval, bool refreshExisting, float postDelay) {
    // An id is drawn even for a refresh, which then keeps the old id of its buff.
    const std::uint32_t id = NextBuffId();
    if (id == 0 || m_PostDelay.Contains(kind, target)) return nullptr;
    // Comes before the search for one to refresh, so a running shock is not even refreshed.
    if (kind == kBuffShock && FindBuff(kind, target)) return nullptr;
    const Step step(*this);
    CBuffBase* buff = refreshExisting ? FindBuff(kind, target) : nullptr;
    if (!buff) {
        std::unique_ptr<CBuffBase> created = CreateBuff(id, kind, owner, target);
        if (!created) return nullptr;
        created->SetParams(parameters);
        // Must be set before Start, whose notices look up the target by it.
        created->m_bTargetIsAI = IsObjectOfClass("AIServerObject_Wave", target);
        buff = created.get();
        m_Buffs.emplace(id, std::move(created));
    }
    buff->Reset();
    buff->m_fDuration = duration;
    buff->m_fRunInterval = runInterval;
    buff->Start();
    // Start may have cleared the manager. The step still holds the buff then, so its id can be
    // read, but the caller must not get a pointer that is about to die.
    if (FindAnyBuff(buff->m_nBuffId) != buff) return nullptr;
    buff->m_fPostDelay = postDelay;
    return buff;
}

void CBuffManager::Update(float seconds) {
    if (!m_Buffs.empty()) {
        const Step step(*this);
        for (auto place = m_Buffs.begin(); place != m_Buffs.end();) {
            const std::uint32_t id = place->first;
            CBuffBase* const buff = place->second.get();
            // The second test catches a buff that was cleared during its own update: it is
            // released already and must not be released twice.
            if (buff->Update(seconds) && FindAnyBuff(id) == buff) {
                if (buff->m_fPostDelay > 0) m_PostDelay.Add(buff->m_nKind, buff->m_hTarget, buff->m_fPostDelay);
                buff->Release();
                m_Buffs.erase(id);
            }
            place = m_Buffs.upper_bound(id);  // it may have added others, or ended the match
        }
    }
    m_PostDelay.Update(seconds);
}

void CBuffManager::Clear() {
    // The map is emptied first, so whatever Release calls finds no buffs here. Outside a step they
    // are deleted at the end of the loop.
    for (auto& [id, buff] : std::exchange(m_Buffs, {})) {
        buff->Release();
        if (m_nSteps > 0) m_Cleared.push_back(std::move(buff));
    }
    m_PostDelay.Clear();
}

// Goes on from the last id and starts again at 1 after 4294967294, passing over ids in use. After
// 1000 taken ones in a row it gives 0, and the next search begins at 1.
std::uint32_t CBuffManager::NextBuffId() {
    std::uint32_t id = m_nLastId;
    for (int tries = 0; tries < kMostTries; ++tries) {
        id = id >= kHighestId ? 1 : id + 1;
        if (!m_Buffs.contains(id)) return m_nLastId = id;
    }
    return m_nLastId = 0;
}

CBuffBase* CBuffManager::FindBuff(int kind, HOBJECT target) const {
    for (const auto& [id, buff] : m_Buffs)
        if (buff->m_nKind == kind && buff->m_hTarget == target) return buff.get();
    return nullptr;
}

CBuffBase* CBuffManager::FindAnyBuff(std::uint32_t id) const {
    const auto place = m_Buffs.find(id);
    return place != m_Buffs.end() ? place->second.get() : nullptr;
}

bool CBuffManager::HasBuff(HOBJECT target, int kind) const { return FindBuff(kind, target); }

CBuffBase* CBuffManager::FindBuffById(std::uint32_t id) {
    CBuffBase* const buff = FindAnyBuff(id);
    return buff && buff->m_hOwner ? buff : nullptr;
}

bool CBuffManager::StopBuffById(std::uint32_t id) {
    CBuffBase* const buff = FindAnyBuff(id);
    if (buff) buff->m_bStop = true;
    return buff;
}

void CBuffManager::StopAllBuffs() {
    for (const auto& [id, buff] : m_Buffs) buff->m_bStop = true;
}

void CBuffManager::DispelAll(HOBJECT target, int mode) {
    for (const auto& [id, buff] : m_Buffs) buff->Dispel(target, mode);
}

void CBuffManager::StopBuffsOfPlayer(std::uint8_t player) {
    // Buffs without an owner's slot carry this same value, so without the test they would all be
    // stopped.
    if (player == kNoPlayer) return;
    for (const auto& [id, buff] : m_Buffs) {
        if (buff->m_nOwnerSlot != player) continue;
        buff->Dispel(buff->m_hTarget, kDispelOwnerLeft);
        // Set whatever Dispel answers, so that an override can't keep the buff.
        buff->m_bStop = true;
    }
}

void CBuffManager::SendStateToPlayer(HCLIENT client, std::uint8_t player) {
    for (const auto& [id, buff] : m_Buffs) buff->SendStateToPlayer(client, player);
}
