/*
 * Follows warheads from shot to impact and deals their damage. OnClientFire checks a shot and
 * calls Fire, which tells all clients the path and stores a CWarhead under a key; UpdateAll ages
 * it, and OnClientBoom takes it out and lets it explode. The server works out the point of impact
 * from the path and the elapsed time, while the position that the client reports only goes into
 * the notice. Flight values come from the scripts and belong to the kind that was loaded last.
 */
#include "equipment/warheads.h"

#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "character/character_mgr.h"
#include "character/damage_types.h"
#include "data/item_abilities.h"
#include "data/weapon_bute.h"
#include "equipment/weapon.h"
#include "protocol/read_request.h"
#include "protocol/warheads.h"
#include "script/script_host.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/object_list.h"
#include "shell/senders.h"
#include "shell/spline.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int kIceBazooka = 1;
constexpr int kInfraredRayBazooka = 2;

constexpr float kLeastDamage = 100;

/// The scripts have a flight for each kind, in metres and seconds.
void LoadFlight(int kind) { CallScriptFunction("SetWarheadData", kind); }

// Reads what the latest LoadFlight left behind, so the right kind must be loaded first.
float GetFlightValue(std::string_view name) {
    float value = 0;
    GetScriptFloat(name, value);
    return value;
}

// The offsets follow the shooter's own axes, so that a tilt moves the point as well: 70 units up
// and 100 ahead.
LTVector GetLaunchPoint(const LTVector& position, const LTRotation& rotation) {
    return position + 70 * QuaternionUpVector(rotation) + 100 * GetRotationForward(rotation);
}

/// How far all kinds reach is a value of the second one.
LTVector GetAttackPoint(const LTVector& start, const LTRotation& rotation) {
    // This replaces the flight that was loaded before, which is why Init loads its own kind again
    // afterwards.
    LoadFlight(kInfraredRayBazooka);
    std::int32_t range = 0;
    GetScriptInt("ResultWarheadInfo_AttackRange", range);
    return start + static_cast<float>(range) * kCentimetres * GetRotationForward(rotation);
}

}  // namespace

class CWarhead {
public:
    void Init(std::uint32_t key, std::uint8_t shooter, int kind, std::uint16_t weaponId, const LTVector& start,
              const LTVector& end);
    void Update(float seconds) { m_fElapsed += seconds; }
    void OnBoom(CCharacter& shooter, const LTVector& position);
    bool IsFrom(const CCharacter& character) const { return character.tCharacterIndex == m_nShooter; }

private:
    // From 0 at the start to 1 at the end, where it stays: 3 seconds into a flight of 2 is still
    // 1. Without a move time the warhead remains at its start.
    float GetProgress() const { return m_fMoveTime > 0 ? std::min(m_fElapsed / m_fMoveTime, 1.0f) : 0; }
    std::vector<HOBJECT> FindTargets(const LTVector& impact, float radius) const;
    bool Explode(CCharacter& shooter, const LTVector& impact);

    SplinePath m_Path;
    float m_fMoveTime = 0;  ///< seconds
    float m_fElapsed = 0;
    std::uint32_t m_nKey = 0;
    std::uint8_t m_nShooter = kNoPlayer;
    std::uint16_t m_nWeaponId = kNoWeapon;
};

void CWarhead::Init(std::uint32_t key, std::uint8_t shooter, int kind, std::uint16_t weaponId, const LTVector& start,
                    const LTVector& end) {
    m_nKey = key;
    m_nShooter = shooter;
    m_nWeaponId = weaponId;

    LoadFlight(kind);
    m_fMoveTime = GetFlightValue("ResultWarheadInfo_MoveTime");
    std::vector<LTVector> points{start, end};
    // It may fly straight for a while, and rise or sink from there to the end.
    const float straight = GetFlightValue("ResultWarheadInfo_StraightPointRange") * kCentimetres;
    if (straight > 0) {
        // Keeps the middle point from lying beyond the end: a straight part of 3000 units on a
        // path of 2000 is cut to 2000.
        const float distance = std::min(straight, VectorDistance(start, end));
        const LTVector lift{0, GetFlightValue("ResultWarheadInfo_CurveY") * kCentimetres, 0};
        // The lift applies to this point alone; start and end stay where the clients were told.
        points.insert(points.begin() + 1, start + distance * Normalized(end - start) + lift);
    }
    m_Path.m_eMode = SplinePath::Hermite;
    m_Path.Build(points, true, false);
}

void CWarhead::OnBoom(CCharacter& shooter, const LTVector& position) {
    // With no weapon record or no monster in reach there is no notice, though the warhead is gone
    // all the same.
    if (!Explode(shooter, m_Path.GetPoint(GetProgress()))) return;
    SendToClient(
        Pack(MSG_SC_WARHEADWEAPON_BOOM,
             GAMEPROTO_SC_WARHEADWEAPON_BOOM{.m_nKey = m_nKey, .m_nPlayer = m_nShooter, .m_vPosition = position}),
        {});
}

// Returns handles, not pointers, because a hit can remove a monster that is still waiting for its
// turn.
std::vector<HOBJECT> CWarhead::FindTargets(const LTVector& impact, float radius) const {
    std::vector<AIServerObjectBase*> monsters;
    if (g_pAIServerObjectManager)
        g_pAIServerObjectManager->FindAIObjectsInSphere(monsters, impact, radius, kFindMonsters);
    std::vector<HOBJECT> objects;
    for (const AIServerObjectBase* monster : monsters) objects.push_back(monster->m_hObject);
    return objects;
}

bool CWarhead::Explode(CCharacter& shooter, const LTVector& impact) {
    const WeaponBute* const weapon = GetWeaponBute(m_nWeaponId);
    if (!weapon) return false;
    const std::vector<HOBJECT> targets = FindTargets(impact, weapon->Range);
    // Both early returns come before the buff is added, so that each AddBuffId below meets its
    // RemoveBuffById.
    if (targets.empty()) return false;

    // Rolled once for the whole blast: either all its hits are critical or none is.
    const bool hasEffect = shooter.RollItemEffect(shooter, kAbilityShotEffect, true);
    bool isFirst = hasEffect;
    shooter.AddBuffId(m_nWeaponId);
    for (const HOBJECT target : targets) {
        auto* const monster = FindObject<AIServerObjectBase>(target);
        if (!monster || !monster->IsAlive()) continue;  // an earlier hit may have killed it
        float damage = weapon->AmmoDamage;
        auto* const large = AsMonster(monster);
        if (large && large->m_bBlastTest) {
            // Such a monster takes the full damage if the blast reaches it and none otherwise,
            // with no loss over distance.
            if (!large->IsInBlastRange(impact, 0)) continue;
        } else {
            const float distance = VectorDistance(monster->GetPosition(), impact);
            // Falls evenly to the edge, but not below kLeastDamage. With damage 1000 and range
            // 500, a distance of 250 gives 500, and 480 gives 40, raised to 100. The range counts
            // as at least 1 to avoid a division by zero.
            damage = std::max(damage * (1 - distance / std::max(weapon->Range, 1.0f)), kLeastDamage);
        }
        DamageStruct{.m_vSourcePos = impact,
                     .m_fDamageAmount = damage,
                     .m_tWeaponType = m_nWeaponId,
                     .m_eDamageType = kDamageSpecialWeapon,
                     .m_bVVIPCritical = hasEffect,
                     .m_bFirstHit = std::exchange(isFirst, false)}
            .Send(shooter.m_hObject, target, true);
    }
    shooter.RemoveBuffById(m_nWeaponId);
    return true;
}

WarheadRegistry& WarheadRegistry::GetInstance() {
    static WarheadRegistry registry;
    return registry;
}

void WarheadRegistry::OnClientFire(HOBJECT sender, MessageReader message) {
    const auto request = ReadRequest<GAMEPROTO_CS_WARHEADWEAPON_SHOOT>(message);
    CCharacter* const character = g_pCharacterMgr->GetCharacterByHandle(sender);
    // The player named in the request must be the sender himself, and below, the weapon must be
    // the one in his hand.
    if (!request || !character || character->tCharacterIndex != request->m_nPlayer) return;
    CWeapon* const weapon = character->m_pWeapon;
    if (!weapon || weapon->m_nWeaponId != request->m_nWeaponId || !weapon->m_pRecord) return;
    // ConsumeShot comes last, so that a refused request costs no ammunition.
    if (!weapon->m_pRecord->IsWarheadWeapon || !weapon->ConsumeShot()) return;

    Fire(character, weapon->m_pRecord->WarheadIndex, weapon->m_nWeaponId);
    character->SendAIShotInfo();
}

bool WarheadRegistry::Fire(CCharacter* shooter, int kind, std::uint16_t weaponId) {
    // The clock serves as the key and moves on while it is taken: a second shot at 5000 gets 5001.
    // Clients send this key back with the impact.
    GAMEPROTO_SC_WARHEADWEAPON_SHOOT_ACK notice{
        .m_nKey = g_pServer->Milliseconds(), .m_nPlayer = shooter->tCharacterIndex, .m_nWeaponId = weaponId};
    notice.m_rRotation = shooter->m_rRotation;
    while (m_Warheads.contains(notice.m_nKey)) ++notice.m_nKey;  // two shots within a millisecond
    notice.m_vStart = GetLaunchPoint(shooter->GetPosition(), notice.m_rRotation);
    notice.m_vEnd = GetAttackPoint(notice.m_vStart, notice.m_rRotation);
    SendToClient(Pack(MSG_SC_WARHEADWEAPON_SHOOT_ACK, notice), {});

    // The clients hear of the shot even when the kind is unknown. It then has no warhead here, and
    // a report of its impact finds nothing.
    if (CWarhead* const warhead = Add(notice.m_nKey, kind))
        warhead->Init(notice.m_nKey, notice.m_nPlayer, kind, weaponId, notice.m_vStart, notice.m_vEnd);
    return true;
}

CWarhead* WarheadRegistry::Add(std::uint32_t shotKey, int kind) {
    if (!IsOneOf(kind, kIceBazooka, kInfraredRayBazooka)) return nullptr;
    // Enters an empty pointer first, so a taken key keeps its warhead. It must be filled at once,
    // since UpdateAll follows each pointer without a test.
    const auto [place, isNew] = m_Warheads.try_emplace(shotKey);
    if (!isNew) return nullptr;
    place->second = std::make_shared<CWarhead>();
    return place->second.get();
}

void WarheadRegistry::OnClientBoom(HOBJECT sender, MessageReader message) {
    const auto report = ReadRequest<GAMEPROTO_CS_WARHEADWEAPON_BOOM>(message);
    if (!report) return;
    CCharacter* const shooter = g_pCharacterMgr->GetCharacterByHandle(sender);
    if (!shooter || shooter->tCharacterIndex != report->m_nPlayer) return;
    const auto warhead = m_Warheads.find(report->m_nKey);
    // A report for another player's warhead is ignored and leaves it in flight. A second report
    // for the same key finds nothing, as the first one takes the warhead out.
    if (warhead == m_Warheads.end() || !warhead->second->IsFrom(*shooter)) return;
    // Its damage can end the match, which empties the registry.
    m_Warheads.extract(warhead).mapped()->OnBoom(*shooter, report->m_vPosition);
}

void WarheadRegistry::UpdateAll(float seconds) {
    // Only time passes here. A warhead at the end of its path waits there for its report or for
    // ReleaseAll.
    for (const auto& [key, warhead] : m_Warheads) warhead->Update(seconds);
}

void WarheadRegistry::ReleaseAll() { m_Warheads.clear(); }
