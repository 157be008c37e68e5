// Who takes part in the Vazu6 match, and what becomes of him.

#include "character/character_mgr.h"
#include "modes/nano/vazu6/player.h"
#include "modes/nano/vazu6/rule.h"
#include "modes/nano/vazu6/steps.h"
#include "protocol/nano.h"
#include "protocol/sender_notices.h"
#include "rules/player_records.h"
#include "rules/round_mgr.h"
#include "shell/globals.h"
#include "shell/random.h"
#include "shell/senders.h"
#include "world/mounted_object.h"
#include "world/rappel_area.h"

#include <algorithm>
#include <utility>

// ---- The list

GameRule_Vazu6::Controller GameRule_Vazu6::FindController(HOBJECT character) const {
    // Slots without a player are empty and get skipped. A null handle finds nobody, which matters
    // because OnPlayerDie passes one on as the killer. The result shares ownership, so it stays
    // valid when the slot is cleared.
    const auto found = std::ranges::find_if(m_Controllers, [=](const Controller& controller) {
        return character && controller && controller->GetObject() == character;
    });
    return found != m_Controllers.end() ? *found : nullptr;
}

GameRule_Vazu6::Controller GameRule_Vazu6::FindController(const CCharacter* character) const {
    return character ? FindController(character->m_hObject) : nullptr;
}

int GameRule_Vazu6::GetRegisteredCount() const {
    // Counts filled slots, whether or not their players are in the round or still alive.
    return static_cast<int>(std::ranges::count_if(m_Controllers, [](const Controller& player) { return !!player; }));
}

GameRule_Vazu6::Controller GameRule_Vazu6::RegisterPlayer(const RespawnInfo& record) {
    // Observers count as having no character and so never get a controller.
    const CCharacter* const character = record.m_bObserver ? nullptr : record.GetCharacter();
    if (!character) return nullptr;
    Controller& controller = m_Controllers[character->tCharacterIndex];
    // BeginRound registers everybody anew each round. The same object keeps its controller and
    // with it the score, while a different object in the slot replaces the old controller.
    if (controller && controller->GetObject() == character->m_hObject) return controller;
    controller = std::make_shared<Nano::GamePlayerController_Vazu6>(*character);
    return controller;
}

/// All are equally likely. A draw on the border between two is the next one's.
CCharacter* GameRule_Vazu6::PickPlayer() const {
    constexpr int kWeight = 1000;
    std::array<CCharacter*, kMaxPlayers> candidates{};
    int count = 0;
    ForEachController([&](const auto& controller) {
        CCharacter* const character = controller.GetOwner();
        // Mutants are left out, so DecideNano can call this repeatedly without getting somebody
        // who is infected already.
        if (character && controller.IsInRound() && controller.IsSurviving() && !controller.IsNano())
            candidates[count++] = character;
    });
    // With 3 candidates the draw is from 0 to 2999. 999 still gives index 0, and 1000 gives index
    // 1. Without candidates the result is null, and the modulo by zero is avoided.
    return count > 0 ? candidates[Rand() % (kWeight * count) / kWeight] : nullptr;
}

// ---- Newcomers and leavers

void GameRule_Vazu6::LogInClient(HCLIENT client, std::uint8_t player) {
    const RespawnInfo* const record = GetRespawnRecordOfSlot(player);
    if (!record || !record->GetCharacter()) return;
    const Controller newcomer = RegisterPlayer(*record);
    SendScoreTable(client);
    ForEachController([=](auto& controller) {
        controller.SendStateTo(client);
        controller.SendStiffAreasTo(client);
    });
    for (const CMountedObject* const mount : CMountedObjectMgr::GetInstance().GetMounts())
        if (mount->GetUser() != kNoPlayer) mount->AnnounceUser();

    // He only joins while the first mutants are undecided. Later he has to wait for the next
    // BeginRound.
    if (!newcomer || m_nState != Vazu6State::BeforeNanos || newcomer->IsInRound()) return;
    newcomer->OnRoundStart(false);
    // Credits him with the part of the wait that has already passed. If the wait were 20 seconds
    // with 5 left, he would get 15.
    newcomer->SetSoldierExperience(kDecisionWait - m_fTimer);
    // BeginRound took its count before he came, so he is added by hand.
    ++m_nSoldiers;
    SendVazu6Help(kHelpRoundStarts, m_fTimer, client);
}

/// One player alone has nobody to play with.
void GameRule_Vazu6::LogOutClient(HCLIENT, std::uint8_t player) {
    const CCharacter* const character = g_pCharacterMgr->GetCharacter(player);
    const Controller leaver = FindController(character);
    if (!leaver) return;
    // The local pointer keeps the controller alive for the lines below. The slot is cleared first
    // so that the recount and the end of the round no longer include him.
    m_Controllers[player].reset();
    if (leaver->IsInRound() && leaver->IsSurviving()) --(leaver->IsNano() ? m_nNanos : m_nSoldiers);

    const bool isRunning = IsPlaying() || m_nState == Vazu6State::RoundOver;
    // With 3 users counted the match goes on, with 2 it ends.
    if (g_pRoundMgr->CountPresentUsers() > 2) {
        if (m_nState == Vazu6State::Round) LeaveJumpStands(player);
    } else if (isRunning || m_nState == Vazu6State::BetweenRounds) {
        // Between rounds the last round is booked already, so only the wait for the end of the
        // game is left to start.
        if (isRunning) {
            CheckRoundDecided();  // somebody who died behind his shield is still in the counts
            // EndRound takes the winner from m_nSoldiers, so the recount has to come before it.
            EndRound();
        }
        WaitForGameEnd();
    }
}

// ---- Infections

void GameRule_Vazu6::Infect(CCharacter* victim, const CCharacter* infector) {
    const Controller controller = FindController(victim);
    // DecideNano passes no infector, and then the controller gets null. If the infection is
    // refused, the counts below stay as they are.
    if (!controller || !controller->Infect(FindController(infector).get(), GetRegisteredCount())) return;
    // The first mutants are made while the state is still BeforeNanos. They neither use up the
    // first event of the round nor earn the soldiers experience.
    const bool isPlaying = m_nState == Vazu6State::Round;
    if (isPlaying && TakeFirstEvent()) {
        ForEachController([&](const auto& other) {
            const GamePlayer_Vazu6* const player = &other != controller.get() ? other.GetPlayer() : nullptr;
            if (player && player->m_hClient) SendVazu6Help(kHelpFirstVictim, 0, player->m_hClient);
        });
    }
    LetRopeGo(*victim);
    ++m_nNanos;
    --m_nSoldiers;
    const HostRow row = isPlaying ? GetPlayerCountRow(GetRegisteredCount()) : HostRow{};
    // The row is empty outside the round or without an entry for this number of players. The
    // infection stands, but nobody gets experience for it.
    if (!row) return;
    const auto experience = static_cast<float>(row.Int("soldier_experience"));
    ForEachController([=](auto& other) {
        if (!other.IsNano()) other.AddSoldierExperience(experience);
    });
}

// True for the first caller in a round only. Infections and deaths share the flag, and BeginRound
// clears it.
bool GameRule_Vazu6::TakeFirstEvent() { return !std::exchange(m_bFirstEvent, true); }

// ---- Deaths

void GameRule_Vazu6::OnCharacterKilled(HOBJECT killer, CCharacter* victim, DamageStruct& hit) {
    if (!victim || !IsPlaying()) return;
    const Controller winner = FindController(killer), loser = FindController(victim);
    // The kill is booked before HandleDeath changes the loser's state. Whoever kills himself gets
    // no kill.
    if (winner && loser && winner != loser) winner->OnKilledOther(*loser);
    HandleDeath(killer, *victim, hit);
    if (m_pMutator) m_pMutator->OnCharacterKilled(killer, victim, hit);
}

/// Also after a death by a hit, which is booked already.
void GameRule_Vazu6::OnPlayerDie(std::uint8_t victim, std::span<RespawnInfo> records, std::uint8_t, int) {
    CCharacter* const character = victim < records.size() ? records[victim].GetCharacter() : nullptr;
    const Controller controller = FindController(character);
    // A controller is only found for a character that exists, so the dereference below needs no
    // test of its own.
    if (!controller || !controller->IsSurviving()) return;
    DamageStruct unknown;
    HandleDeath({}, *character, unknown);
    // Here the mutator hears of soldiers only, while OnCharacterKilled tells it of mutants too.
    if (!controller->IsNano() && m_pMutator) m_pMutator->OnCharacterKilled({}, character, unknown);
}

/// A soldier is only out if he can't be infected, and a mutant if he doesn't come back.
void GameRule_Vazu6::HandleDeath(HOBJECT killer, CCharacter& victim, const DamageStruct& hit) {
    const Controller controller = FindController(&victim);
    // Both callbacks can come for one death. This test keeps it from being counted twice.
    if (!controller || controller->IsDead()) return;
    controller->OnDeath(hit);
    if (!controller->IsNano()) {
        // A soldier who can still be infected stays in m_nSoldiers although he is dead.
        // CheckRoundDecided corrects the number if one side turns out to be empty.
        if (!controller->IsTopLevel()) return;
        if (TakeFirstEvent()) SendVazu6Help(kHelpFirstVictim, 0, {});
        --m_nSoldiers;
    } else if (!controller->IsSurviving()) {
        if (TakeFirstEvent())
            SendToClient(
                Pack(MSG_SC_FIRSTKILL, GAMEPROTO_SC_FIRSTKILL{.m_hKiller = killer, .m_hVictim = victim.m_hObject}), {});
        --m_nNanos;
    }
}
