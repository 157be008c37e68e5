#include "ai/skills/phoenix_tornado.h"

#include "ai/skills/arena_skills.h"
#include "equipment/special_weapons.h"
#include "equipment/weapon.h"
#include "player/carry.h"
#include "player/player_obj.h"
#include "shell/math.h"
#include "shell/senders.h"

namespace {

constexpr std::uint16_t kHeldItem = 1142;  ///< in the hands of somebody in a tornado
constexpr LTVector kHeight{0, 10000, 0};   // cm, more than its client shows
constexpr float kAside = 1500;             // from where it catches

}  // namespace

// ---- A tornado

void PhoenixTornadoRecord::Init(int node, const LTVector& position) {
    *this = {.m_nNode = node, .m_nTimeStamp = g_pServer->Milliseconds(), .m_vPosition = position};
}

CPlayerObj* PhoenixTornadoRecord::GetCaptive() const {
    return m_nCaptive < 0 ? nullptr : dynamic_cast<CPlayerObj*>(FindCharacterById(m_hCaptive));
}

std::uint32_t PhoenixTornadoRecord::GetHoldTime() const { return ToSpan(m_nHoldBase) + ToSpan(m_nFlyTime); }

void PhoenixTornadoRecord::Update(std::uint32_t now) {
    constexpr std::uint32_t kWarningTime = 3500;
    if (m_bFinished) return;
    const std::uint32_t age = now - m_nTimeStamp;
    if (m_nCaptive < 0) {
        if (age > ToSpan(m_nStartTime) + ToSpan(m_nActivateTime)) {
            SendInfo(true, false, false);
            m_bFinished = true;
        } else if (age > ToSpan(m_nStartTime)) {
            TryCatch();
        }
        return;
    }
    if (!IsAliveTarget(GetCaptive())) return Release();  // or it would hurt him in his next life
    const std::uint32_t hold = GetHoldTime();
    if (!m_bWarned && age + kWarningTime > hold) {
        m_bWarned = true;
        SendInfo(false, true, true);
    }
    if (age > hold) {
        Release();
        DropDamage();
    }
}

void PhoenixTornadoRecord::SendInfo(bool finished, bool holding, bool warning) const {
    MessageWriter message = Pack(MSG_SC_PHOENIX_TORNADO_INFO);
    message.WriteBits(static_cast<std::uint32_t>(m_nPhoenix), 32);
    message.WriteBits(static_cast<std::uint32_t>(m_nCaptive), 32);
    message.WriteBits(holding, 1);
    message.WriteBits(warning, 1);
    message.WriteBits(static_cast<std::uint32_t>(m_nNode), 32);
    message.WriteBits(finished, 1);
    SendToClient(message, {});
    if (CPlayerObj* const captive = GetCaptive()) captive->RestoreSlotWeapon();
}

bool PhoenixTornadoRecord::TryCatch() {
    for (int slot = kFirstAIModeSlot; slot <= kLastAIModeSlot; ++slot) {
        auto* const player = dynamic_cast<CPlayerObj*>(GetCharacterInSlot(slot));
        if (!IsAliveTarget(player) ||
            HorizontalDistance(player->GetPosition(), m_vPosition) >= static_cast<float>(m_nRange))
            continue;
        m_nCaptive = slot;
        m_hCaptive = player->m_hObject;
        m_nTimeStamp = g_pServer->Milliseconds();
        const CWeapon* const weapon = player->m_pWeapon;
        if (weapon && weapon->m_nWeaponId != kHeldItem) m_nCaptiveWeapon = weapon->m_nWeaponId;
        g_pSpecialWeaponMgr->ReleaseOwnedBy(player->tCharacterIndex, player);
        SendInfo(false, true, false);
        player->ChangeToModeWeaponA(kHeldItem);
        player->m_bHeldByTornado = true;
        BeginCarry(
            *player,
            {.m_Points = {m_vPosition, m_vPosition + kHeight}, .m_fAside = static_cast<float>(m_nRange) + kAside},
            static_cast<float>(GetHoldTime()) / 1000);
        return true;
    }
    return false;
}

void PhoenixTornadoRecord::Release() {
    if (CPlayerObj* const captive = GetCaptive()) {
        if (captive->m_bAlive && captive->m_bModeWeapon) {
            int& saved = captive->m_SavedWeapon.m_nWeaponId;
            if (saved == kHeldItem && m_nCaptiveWeapon != 0) saved = m_nCaptiveWeapon;
            captive->ChangeToModeWeaponB();
        }
        captive->m_bHeldByTornado = false;
        EndCarry(*captive);
    }
    SendInfo(true, false, false);
    m_bFinished = true;
}

void PhoenixTornadoRecord::DropDamage() {
    const CPlayerObj* const captive = GetCaptive();
    m_hCaptive = {};  // another one may catch him at once
    if (IsAliveTarget(captive) && !captive->m_bSuperMode)
        ApplyArenaHit(m_hPhoenix, captive->m_hObject, static_cast<float>(m_nDamage));
}

// ---- All of a phoenix

void ArenaPhoenix::AddTornado(const PhoenixTornadoRecord& tornado) { m_Tornadoes.push_back(tornado); }

void ArenaPhoenix::UpdateTornadoes(std::uint32_t now) {
    m_bUpdating = true;
    for (PhoenixTornadoRecord& tornado : m_Tornadoes) tornado.Update(now);
    m_bUpdating = false;
    DiscardFinished();
}

void ArenaPhoenix::DiscardFinished() {
    if (m_bUpdating) return;
    for (PhoenixTornadoRecord& tornado : m_Tornadoes)
        if (tornado.m_bFinished) tornado.Release();
    std::erase_if(m_Tornadoes, [](const PhoenixTornadoRecord& tornado) { return tornado.m_bFinished; });
}

void ArenaPhoenix::ClearTornadoes() {
    for (PhoenixTornadoRecord& tornado : m_Tornadoes) tornado.m_bFinished = true;
    DiscardFinished();
}

bool ArenaPhoenix::HasTornadoOnNode(int node) const {
    return std::ranges::find(m_Tornadoes, node, &PhoenixTornadoRecord::m_nNode) != m_Tornadoes.end();
}

void ArenaPhoenix::ReleaseTornadoOfCaptive(int slot) {
    for (PhoenixTornadoRecord& tornado : m_Tornadoes)
        if (tornado.m_nCaptive == slot) tornado.m_bFinished = true;
    DiscardFinished();
}
