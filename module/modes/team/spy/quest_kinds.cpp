/*
 * Turns what happens in a round into the success or failure of one player's task, and tells his
 * client. CreateQuest picks the class for a kind; the quest manager then calls Start and passes
 * events on, to which a class reacts by overriding the handlers it needs. Every ending goes
 * through SetResult, which stores the result, informs the rule and sends the client the new state.
 * A quest whose class doesn't decide otherwise fails at the end of the round. Tasks that also end
 * with their owner's death mostly derive from QuestOfTheLiving.
 */
#include "modes/team/spy/quest_kinds.h"

#include "character/damage.h"
#include "character/damage_types.h"
#include "character/find_character.h"
#include "equipment/weapon.h"
#include "modes/team/spy/rule.h"
#include "protocol/spy.h"
#include "rules/participants.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"

#include <utility>

namespace Quest {

// ---- What they have in common

void InGameQuest::SetResult(Result result) {
    // Stored before the rule is told, so that the quest no longer counts as running during that
    // call, and SendInfo below sends the new result.
    m_nResult = result;
    Spy::GameRule_Spy::GetInstance().OnQuestResult(m_hOwner, m_nKind, result);
    SendInfo();
}

void InGameQuest::EndBy(const CCharacter& killer) { SetResult(IsOwner(&killer) ? Result::Completed : Result::Failed); }

// Null is nobody's owner, so callers may pass a missing killer unchecked.
bool InGameQuest::IsOwner(const CCharacter* character) const { return character && character->m_hObject == m_hOwner; }

namespace {

void Tell(HOBJECT player, GAMEPROTO_SC_INGAME_QUEST notice) {
    // Without a client nothing may be sent: a message to a null client goes to everybody, and the
    // task is secret.
    if (const HCLIENT client = GetClientOf(FindCharacterById(player)))
        SendToClient(Pack(MSG_SC_INGAME_QUEST, notice), client);
}

}  // namespace

void InGameQuest::SendInfo() const {
    Tell(m_hOwner, {.m_bShown = true,
                    .m_nResult = static_cast<std::int32_t>(m_nResult),
                    .m_nKind = m_nKind,
                    .m_nParameter = GetParameter()});
}

void InGameQuest::SendClear() const { Tell(m_hOwner, {}); }

namespace {

/// Those that their owner has to live for.
class QuestOfTheLiving : public InGameQuest {
public:
    using InGameQuest::InGameQuest;

    // Final, so that no derived quest can miss its owner's death. That is tested before the
    // killer, and therefore also fails him when nobody killed him or he did it himself. Derived
    // quests get the other deaths through OnOtherKilled, with a killer who is certain to exist.
    void OnKill(const CCharacter* killer, const CCharacter& victim, const DamageStruct& hit) final {
        if (IsOwner(&victim)) return SetResult(Result::Failed);
        if (killer) OnOtherKilled(*killer, victim, hit);
    }
    virtual void OnOtherKilled(const CCharacter& /*killer*/, const CCharacter& /*victim*/,
                               const DamageStruct& /*hit*/) {}
};

// ---- For every spy

class InGameQuest_Kill : public InGameQuest {
public:
    using InGameQuest::InGameQuest;

    void OnKill(const CCharacter* killer, const CCharacter&, const DamageStruct& hit) override {
        if (!IsOwner(killer)) return;
        // A gun kill must be a shot and not a knife attack. A kill that is neither, such as by
        // another type of damage, leaves the quest running for either style.
        const bool isRight =
            m_nStyle == kKnife ? hit.m_bKnifeAttack : !hit.m_bKnifeAttack && hit.m_eDamageType == kDamageShot;
        if (isRight) SetResult(Result::Completed);
    }

private:
    // The client receives these values as the quest's parameter, so they can't be renumbered on
    // this side alone.
    enum Style { kGun = 1, kKnife = 2 };

    int GetParameter() const override { return m_nStyle; }

    // Drawn once when the quest is made: an odd number asks for the knife, an even one for the
    // gun.
    const int m_nStyle = Rand() % 2 != 0 ? kKnife : kGun;
};

/// Before anybody else does it.
class InGameQuest_KillEnemySpy : public InGameQuest {
public:
    using InGameQuest::InGameQuest;

    void OnKill(const CCharacter* killer, const CCharacter& victim, const DamageStruct&) override {
        // Stands before the test for the owner, so the death of a computer player changes nothing
        // here, whoever he is.
        if (victim.IsComputerPlayer()) return;
        if (IsOwner(&victim)) return SetResult(Result::Failed);
        const auto* const spy = dynamic_cast<const SpyPlayerCtrlr*>(&victim);
        // An enemy spy who falls to a computer player, or without a killer, leaves the quest open.
        if (!killer || killer->IsComputerPlayer() || !spy || !spy->IsSpy()) return;
        // The death of a spy of the owner's own team doesn't count. For an enemy spy the killer
        // decides: the owner completes the quest, another person makes it fail.
        if (GetTeamOfCharacterHandle(GetOwner()) != GetTeamRecordOfCharacter(&victim)) EndBy(*killer);
    }
};

class InGameQuest_Alive : public QuestOfTheLiving {
public:
    using QuestOfTheLiving::QuestOfTheLiving;

    // Reached only while the owner hasn't died, as his death has already ended the quest. Staying
    // alive isn't enough: his team has to win as well.
    void OnRoundEnd(std::uint8_t winner) override {
        SetResult(GetTeamOfCharacterHandle(GetOwner()) == winner ? Result::Completed : Result::Failed);
    }
};

/// An enemy, before anybody else does it. Without one nothing is shown until it has failed.
class InGameQuest_TargetKill : public InGameQuest {
public:
    InGameQuest_TargetKill(HOBJECT owner, int kind, std::uint8_t team) : InGameQuest(owner, kind), m_nTeam(team) {}

    void Start() override {
        // All candidates weigh the same, so with four living enemies each has one chance in four.
        constexpr int kWeight = 100;
        WeightedVector<const CCharacter*> enemies;
        ForEachPlayer(IsLiving, [&](const CCharacter& player) {
            const std::uint8_t team = GetTeamRecordOfCharacter(&player);
            if (team != m_nTeam && team != kNoTeam) enemies.Add(kWeight, &player);
        });
        const CCharacter* const target = enemies.Pick();
        // The quest keeps running without a target, and its owner hears of it when the end of the
        // round makes it fail.
        if (!target) return;
        m_nTarget = static_cast<std::int8_t>(target->tCharacterIndex);
        m_hTarget = target->m_hObject;
        // Comes after the target is set, because it sends the target's index as the parameter.
        InGameQuest::Start();
    }
    void OnKill(const CCharacter* killer, const CCharacter& victim, const DamageStruct&) override {
        // Whoever kills the target ends the quest. If the target dies without a killer it stays
        // open, and so it does when the owner dies.
        if (killer && victim.m_hObject == m_hTarget) EndBy(*killer);
    }

private:
    int GetParameter() const override { return m_nTarget; }

    const std::uint8_t m_nTeam;
    std::int8_t m_nTarget = -1;
    HOBJECT m_hTarget;
};

/// One with ammunition: either before he is exposed, or after a kill with the knife.
class InGameQuest_PickUpWeapon : public InGameQuest {
public:
    using InGameQuest::InGameQuest;

    void OnKill(const CCharacter* killer, const CCharacter&, const DamageStruct& hit) override {
        // Remembered for the rest of the quest, so one knife kill is enough for a later pickup.
        // Kills with a gun don't count.
        if (IsOwner(killer) && hit.m_bKnifeAttack) m_bHasKilled = true;
    }
    void OnPickUpWeapon(const CWeapon& weapon) override {
        // Either part is enough: a clip of 0 with a reserve of 30 is loaded, 0 and 0 is not. An
        // empty weapon doesn't end the quest, and he may look for another.
        const bool isLoaded = weapon.m_nClip + weapon.m_nReserve != 0;
        if (isLoaded && (!m_bAfterKill || m_bHasKilled)) SetResult(Result::Completed);
    }
    void OnExposed() override {
        // The variant that asks for a knife kill first outlasts his exposure.
        if (!m_bAfterKill) SetResult(Result::Failed);
    }

private:
    int GetParameter() const override { return m_bAfterKill; }

    const bool m_bAfterKill = Rand() % 2 != 0;
    bool m_bHasKilled = false;
};

class InGameQuest_SpyUndetected : public InGameQuest {
public:
    using InGameQuest::InGameQuest;

    void Update(float seconds) override {
        // Counts from the start of the quest, not of the round. With a round of 180 seconds the
        // limit is 125; a quest that starts 30 seconds into it is completed at 155, if he is still
        // undetected.
        m_fElapsed += seconds;
        if (m_fElapsed >= m_fTimeLimit) SetResult(Result::Completed);
    }
    void OnExposed() override { SetResult(Result::Failed); }

private:
    static constexpr float kSpared = 55;  // seconds of the round

    int GetParameter() const override { return TruncateToInt32(m_fTimeLimit); }

    // Fixed when the quest is made, so later changes to the round's limit don't reach it. Without
    // a round manager it is 0, and the first update completes the quest.
    const float m_fTimeLimit = g_pRoundMgr ? g_pRoundMgr->m_fRoundTimeLimit - kSpared : 0;
    float m_fElapsed = 0;
};

// ---- Around the bomb

/// Whoever carries it, with a blow.
class InGameQuest_C4UserDie : public InGameQuest {
public:
    using InGameQuest::InGameQuest;

    void OnKill(const CCharacter* killer, const CCharacter& victim, const DamageStruct& hit) override {
        if (victim.IsComputerPlayer()) return;
        if (IsOwner(&victim)) return SetResult(Result::Failed);
        // Looks at the slot at the time of the call, so a kill has to be reported before the
        // victim's bomb is taken from him.
        const bool hasBomb = victim.GetWeaponSlotItem(kTargetSlotBomb) != kNoWeapon;
        if (hasBomb && IsOwner(killer) && hit.m_eDamageType == kDamageMelee) SetResult(Result::Completed);
    }
};

/// He does it himself.
template <ObjectiveEvent kDone>
class QuestForBomb : public QuestOfTheLiving {
public:
    using QuestOfTheLiving::QuestOfTheLiving;

    void OnObjectiveEvent(HOBJECT player, ObjectiveEvent event) override {
        // Other events, and the same event by another player, leave the quest running.
        if (player == GetOwner() && event == kDone) SetResult(Result::Completed);
    }
};
using InGameQuest_C4Install = QuestForBomb<ObjectiveEvent::Planted>;
using InGameQuest_C4Deactivate = QuestForBomb<ObjectiveEvent::Defused>;

/// Kills somebody who is busy with it.
template <ObjectiveEvent kBegins>
class QuestAgainstBomb : public QuestOfTheLiving {
public:
    using QuestOfTheLiving::QuestOfTheLiving;

    void OnObjectiveEvent(HOBJECT player, ObjectiveEvent event) override {
        // Any other event clears the actor: PlantingStarted by a player sets him for the planting
        // quest, and PlantingCancelled or Planted forgets him. A kill must therefore be reported
        // before the cancellation that it causes, or it no longer counts.
        m_hActor = event == kBegins ? player : HOBJECT{};
    }
    void OnOtherKilled(const CCharacter& killer, const CCharacter& victim, const DamageStruct&) override {
        if (IsOwner(&killer) && victim.m_hObject == m_hActor) SetResult(Result::Completed);
    }

private:
    HOBJECT m_hActor;
};
using InGameQuest_C4InstallUserDie = QuestAgainstBomb<ObjectiveEvent::PlantingStarted>;
using InGameQuest_C4DeactivateUserDie = QuestAgainstBomb<ObjectiveEvent::DefuseStarted>;

}  // namespace

// The team matters only to the quest with a target, which has to tell enemies from friends.
std::unique_ptr<InGameQuest> CreateQuest(HOBJECT owner, std::uint8_t team, int kind) {
    switch (kind) {
        case kQuestKill: return std::make_unique<InGameQuest_Kill>(owner, kind);
        case kQuestKillEnemySpy: return std::make_unique<InGameQuest_KillEnemySpy>(owner, kind);
        case kQuestAlive: return std::make_unique<InGameQuest_Alive>(owner, kind);
        case kQuestTargetKill: return std::make_unique<InGameQuest_TargetKill>(owner, kind, team);
        case kQuestPickUpWeapon: return std::make_unique<InGameQuest_PickUpWeapon>(owner, kind);
        case kQuestSpyUndetected: return std::make_unique<InGameQuest_SpyUndetected>(owner, kind);
        case kQuestC4UserDie: return std::make_unique<InGameQuest_C4UserDie>(owner, kind);
        case kQuestC4Install: return std::make_unique<InGameQuest_C4Install>(owner, kind);
        case kQuestC4InstallUserDie: return std::make_unique<InGameQuest_C4InstallUserDie>(owner, kind);
        case kQuestC4Deactivate: return std::make_unique<InGameQuest_C4Deactivate>(owner, kind);
        case kQuestC4DeactivateUserDie: return std::make_unique<InGameQuest_C4DeactivateUserDie>(owner, kind);
        default: return nullptr;
    }
}

}  // namespace Quest
