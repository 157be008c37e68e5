/*
 * Carries out what a struck monster's attribute does to others: explosions hurt monsters within
 * range, hold attributes make the chains behind step back or stop, and one kind does nothing.
 * FindAIAttribute hands out one shared object per kind, on which callers use Trigger, Apply and
 * Resolve. These objects keep no state of a single monster; what lasts is written to the chains of
 * the global manager, which must exist before the calls. Resolve of a hold attribute undoes what
 * Apply did to the chains, provided a held-chain record of that monster is found.
 */
#include "ai/chains/attributes.h"

#include "ai/chains/chain_steps.h"
#include "ai/chains/chains.h"
#include "ai/fight_tools.h"
#include "ai/manager/object_manager.h"
#include "ai/server_object.h"
#include "ai/states/controller.h"
#include "character/damage_types.h"
#include "data/ai_tables.h"
#include "protocol/boss.h"
#include "shell/globals.h"
#include "shell/math.h"
#include "shell/senders.h"

#include <algorithm>

namespace {

// Lifts the end of the sight line above the target's position, so that it doesn't run along the
// floor.
constexpr float kChestHeight = 80;

AIServerObjectManager& Manager() { return *g_pAIServerObjectManager; }
AIChainGroups& Chains() { return *Manager().m_pChains; }

// Gives the walking command to the members only; both callers set the chain's moveState to 1
// beforehand.
void ResumeChain(int groupKey, std::size_t place) {
    Chains().ForEachMember(groupKey, place, [](AIServerObject& member) { Resume(Manager(), member); });
}

// --- Explosions

class BoomAttribute : public AIAttribute {
public:
    // The member pointers pick the two columns of the tuning row, so one class serves both kinds
    // of explosion.
    BoomAttribute(int kind, float AIChainRow::*range, float AIChainRow::*damage)
        : AIAttribute(kind), m_pRange(range), m_pDamage(damage) {}

    int Apply(AIServerObject& monster, std::uint16_t weaponId, AIServerObject* other, CCharacter* damager) override {
        // The exploding monster doesn't hurt itself. The result is 1 if damage was dealt and 0 if
        // not.
        if (!other || other->GetAIIndex() == monster.GetAIIndex()) return 0;
        float range = 0, maximum = 0;
        // Without a row both values stay 0, the falloff then yields less than 1 point, and nobody
        // is hurt.
        if (const std::optional<AIChainRow> row = FindRow(monster)) {
            // Faster targets are reached from farther away: a speed of 300 adds 50 to the range of
            // the row.
            range = other->GetMoveSpeed() / 6 + *row.*m_pRange;
            maximum = *row.*m_pDamage;
        }
        int damage = 0;
        if (!ComputeFalloffDamage(other->m_hObject, monster.GetPosition(), range, maximum, damage)) return 0;
        DamageStruct hit{.m_fDamageAmount = static_cast<float>(damage),
                         .m_tWeaponType = weaponId,
                         .m_eDamageType = kDamageExplosion,
                         .m_bNoDamageNotice = true,
                         .m_bShowHit = false};
        // Without a damager, as when called from Resolve, the hit is credited to a null object.
        other->ApplyDamage(damager ? damager->m_hObject : HOBJECT{}, hit);
        return 1;
    }

    int Trigger(AIServerObject&, const DamageStruct&) override { return 1; }

    int Resolve(AIServerObject& monster) override {
        const std::uint16_t weaponId = GetWeaponIdInHand(monster);
        ForEachMonster([&](AIServerObject& other) {
            // Monsters in the state kAIStateOneWayInChain don't pass this test, so the blast
            // leaves the chains alone.
            if (other.m_eBehaviorState == kAIStateOneWay && !other.m_bElectrocuted)
                Apply(monster, weaponId, &other, nullptr);
        });
        return 1;
    }

private:
    static std::optional<AIChainRow> FindRow(const AIServerObject& monster) {
        // The row depends on the phase of the group's head. A negative phase would become a huge
        // number here and fail the bounds check below.
        const auto phase = static_cast<std::size_t>(Manager().GetGroupHeadPhase());
        if (!monster.m_pCreateInfo || phase >= monster.m_pCreateInfo->anChainTuningIds.size()) return {};
        return FindAIChainRow(monster.m_pCreateInfo->anChainTuningIds[phase]);
    }

    float AIChainRow::*m_pRange;
    float AIChainRow::*m_pDamage;
};

// --- Chains that step back or stop

class HoldAttribute : public AIAttribute {
public:
    using AIAttribute::AIAttribute;

    int Apply(AIServerObject& monster, std::uint16_t, AIServerObject*, CCharacter*) override {
        // A monster outside a chain has nobody to hold, so it is held alone and loses its rule
        // reward.
        if (!WalksInChain(monster.m_eBehaviorState)) {
            Hold(monster);
            monster.m_bRuleReward = false;
            return 0;
        }
        const int key = monster.m_nSpawnNodeId;
        if (!Chains().FindGroup(key)) return 1;
        if (monster.m_nLeftChainIndex != -1) {
            // The same number means two chains here: HoldFrom counts from 0 and ReleaseGroup from
            // 1. With 3, the places 3 and up are held, and place 2, just ahead of them, walks on.
            HoldFrom(key, monster.m_nLeftChainIndex);
            ReleaseGroup(key, monster.m_nLeftChainIndex);
        } else if (monster.m_nChainIndex == 0) {
            // For a monster in the foremost chain, that chain goes on and the ones from place 1
            // are held.
            ReleaseGroupOf(key, monster);
            HoldFrom(key, 1);
        } else if (monster.m_eChainLeave == 1) {
            // Releases the monster's own chain, as the group number is its place plus 1; nothing
            // is held in this case.
            ReleaseGroup(key, monster.m_nChainIndex + 1);
        } else {
            HoldFrom(key, monster.m_nChainIndex);
        }
        // Comes after the releases, since they may have set the monster walking along with its
        // chain.
        Hold(monster);
        return 1;
    }

    int Trigger(AIServerObject& monster, const DamageStruct&) override {
        Apply(monster, 0, nullptr, nullptr);
        return 1;
    }

    int Resolve(AIServerObject& monster) override {
        const int key = monster.m_nSpawnNodeId;
        if (!WalksInChain(monster.m_eBehaviorState) || !Chains().FindGroup(key)) return 1;
        std::vector<HeldChain>& all = Chains().m_vecHeldChains;
        const auto held = std::ranges::find_if(all, [&](const HeldChain& other) {
            return other.groupKey == key && other.aiIndex == monster.GetAIIndex();
        });
        // Stands before the early return, so the end of the effect is told even when no chain was
        // held.
        TellEnd(monster);
        if (held == all.end()) return 1;
        // Copied before the erase, which makes the iterator invalid.
        const auto first = static_cast<std::size_t>(held->chainIndex);
        all.erase(held);
        // Frees the chain noted in the record and the ones behind it, up to the first place
        // without a chain. Each is looked up anew, because resuming members may change the list.
        for (std::size_t place = first; AIChain* const chain = Chains().FindChain(key, place); ++place) {
            chain->moveState = 1;
            chain->hold = 0;
            ResumeChain(key, place);
        }
        return 1;
    }

private:
    virtual void Hold(AIServerObject& monster) = 0;
    virtual bool HoldChain(AIChain& chain) = 0;  ///< false when it goes on
    virtual void TellEnd(const AIServerObject&) {}

    void HoldFrom(int groupKey, int first) {
        for (auto place = static_cast<std::size_t>(first); AIChain* const chain = Chains().FindChain(groupKey, place);
             ++place) {
            // A chain that refuses the hold keeps its old start time, and its members get no
            // command.
            if (!HoldChain(*chain)) continue;
            chain->holdStart = g_pServer->Milliseconds();
            Chains().ForEachMember(groupKey, place, [this](AIServerObject& member) { Hold(member); });
        }
    }
};

class AIBackStepAttr : public HoldAttribute {
public:
    AIBackStepAttr() : HoldAttribute(kAttributeBackStep) {}

private:
    void Hold(AIServerObject& monster) override { PullBack(Manager(), monster, monster.m_fPullSpeedRate); }
    // Accepts any chain, so stepping back also replaces a stop that is under way.
    bool HoldChain(AIChain& chain) override {
        chain.moveState = 2;
        chain.hold = kBackStepHold;
        return true;
    }
};

class AIStopAttr : public HoldAttribute {
public:
    AIStopAttr() : HoldAttribute(kAttributeStop) {}

private:
    void Hold(AIServerObject& monster) override { Stop(monster); }
    bool HoldChain(AIChain& chain) override {
        // Stepping back outranks stopping: a chain already held for it is left as it is.
        if (chain.hold == kBackStepHold) return false;
        chain.moveState = 0;
        chain.hold = kStopHold;
        return true;
    }
    void TellEnd(const AIServerObject& monster) override {
        SendToClient(Pack(MSG_SC_JUMA_STOPEFFECT, GAMEPROTO_SC_STOPEFFECT{.m_hObject = monster.m_hObject}), {});
    }
};

// Does nothing but report success, so callers needn't treat this kind as a special case.
class AINoneAttr : public AIAttribute {
public:
    AINoneAttr() : AIAttribute(kAttributeNone) {}

    int Apply(AIServerObject&, std::uint16_t, AIServerObject*, CCharacter*) override { return 1; }
    int Trigger(AIServerObject&, const DamageStruct&) override { return 1; }
    int Resolve(AIServerObject&) override { return 1; }
};

}  // namespace

AIAttribute::~AIAttribute() = default;

bool AIAttribute::ComputeFalloffDamage(HOBJECT target, const LTVector& origin, float range, float maximum,
                                       int& damage) {
    LTVector position;
    if (!g_pServer->GetPosition(target, position)) return false;
    // Comparing squares spares the root for targets out of range.
    const float distanceSqr = VectorDistanceSqr(origin, position);
    if (distanceSqr > range * range) return false;
    // The filter accepts world objects alone, so other monsters in between give no cover.
    const auto isWall = [](HOBJECT object) { return g_pPhysics->IsWorldObject(object); };
    if (g_pServer->CastSegment(origin, position + LTVector{0, kChestHeight, 0}, kCastSight, isWall)) return false;
    // The loss is linear and slight: at a distance of 1200 the factor is about 0.9, so a maximum
    // of 1000 gives about 900. Beyond some 12000 it is held at 0.
    const float score = std::max(0.0f, 1 - std::sqrt(distanceSqr) * 0.01f * 0.00833f) * maximum;
    // Anything below one whole point counts as a miss, and so does NaN, hence the negated test.
    // The caller's damage stays untouched then.
    if (!(score >= 1)) return false;
    damage = TruncateToInt32(score);
    return true;
}

void AIAttribute::ReleaseGroup(int groupKey, int group) {
    // Group 1 is the chain at place 0; a group of 0 or less finds none.
    AIChain* const chain = group >= 1 ? Chains().FindChain(groupKey, static_cast<std::size_t>(group) - 1) : nullptr;
    // A held chain stays held; it takes Resolve to clear its hold.
    if (!chain || IsHeld(*chain)) return;
    chain->moveState = 1;
    ResumeChain(groupKey, static_cast<std::size_t>(group) - 1);
}

void AIAttribute::ReleaseGroupOf(int groupKey, AIServerObject& monster) {
    ReleaseGroup(groupKey, monster.m_nChainIndex + 1);
}

AIAttribute* FindAIAttribute(int kind) {
    static BoomAttribute s_RangeBoom(kAttributeRangeBoom, &AIChainRow::fRangeBoomRange, &AIChainRow::fRangeBoomDamage);
    static AIBackStepAttr s_BackStep;
    static AIStopAttr s_Stop;
    static BoomAttribute s_GroupBoom(kAttributeGroupBoom, &AIChainRow::fGroupBoomRange, &AIChainRow::fGroupBoomDamage);
    static AINoneAttr s_None;
    // The order must follow AIAttributeKind, because the kind minus 1 is the index: kind 3 gives
    // s_Stop. The objects are static, so callers must not delete them.
    AIAttribute* const attributes[] = {&s_RangeBoom, &s_BackStep, &s_Stop, &s_GroupBoom, &s_None};
    return kind >= kAttributeRangeBoom && kind <= kAttributeNone ? attributes[kind - 1] : nullptr;
}
