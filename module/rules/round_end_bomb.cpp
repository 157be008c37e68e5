/*
 * Runs rounds that are fought over a bomb. At the round start the result is reset, the bombs of
 * the last round are taken back, and the players named by ChooseCarriers get new ones. A check
 * then asks in turn for the bomb's state, the vote, the survivors and the clock, and the later
 * steps matter only while the earlier ones leave the round open. The outcome is kept in m_Result,
 * which GetGameMoney reads afterwards to pay the players. All of it shares one bomb object,
 * g_pExplosive, and a null pointer counts as no bomb.
 */
#include "rules/round_end_bomb.h"

#include "character/character_mgr.h"
#include "data/tp_bute.h"
#include "data/weapon_bute.h"
#include "equipment/explosive.h"
#include "protocol/notices.h"
#include "rules/participants.h"
#include "rules/round_decision.h"
#include "rules/round_mgr.h"
#include "rules/round_steps.h"
#include "shell/capped_sum.h"
#include "shell/log.h"
#include "shell/log_messages.h"
#include "shell/random.h"
#include "shell/room_info.h"
#include "shell/senders.h"
#include "world/bomb_sites.h"

#include <algorithm>
#include <span>

namespace {

ObjectCreateInfo DescribeBomb(int gameType) {
    ObjectCreateInfo info;
    info.objectType = ObjectType::Model;
    info.flags = 0x2806000;
    info.flags2 = 640;
    if (gameType == kGameTypeTagging) {
        info.modelFile = "Models/weapons/Thigh_GPS.ltb";
        info.skins = {"ModelTextures/weapons/QV-GPS.dtx"};
    } else {
        info.modelFile = "Models/weapons/c4-setup.ltb";
        info.skins = {"ModelTextures/weapons/l-c4.dtx", "ModelTextures/weapons/l-c4-disp.dtx"};
    }
    return info;
}

// The bomb sits in the last entry of anWeapon, which OnRoundStart empties for all slots
// beforehand. A slot that is not in use is only logged, and no carrier is announced.
void GiveBomb(std::uint8_t slot) {
    UserInfo& user = *GetUserInfoSlot(slot);
    if (!user.bInUse) return PrintLogMsg(kLogBombGivenToNobody, slot);
    user.anWeapon.back() = FindBombWeapon();
    SendBombCarrier(slot);
    PrintLogMsg(kLogBombGiven, slot, user.szUserID);
}

bool HasLivingCharacter(const CRoundTeamTable& teams, std::uint8_t team) {
    return std::ranges::any_of(g_pCharacterMgr->GetSlots(), [&](const CCharacter* character) {
        return character && character->IsAlive() && teams.GetTeamOfPlayer(character->tCharacterIndex) == team;
    });
}

int SumHealth(const CRoundTeamTable& teams, std::uint8_t team) {
    int sum = 0;
    ForEachPerson(IsLiving, [&](const CCharacter& player) {
        if (teams.GetTeamOfPlayer(player.tCharacterIndex) == team) sum += player.m_nHealth;
    });
    return sum;
}

}  // namespace

std::uint16_t FindBombWeapon() {
    for (int id = 0; id < GetWeaponButeCount(); ++id) {
        const WeaponBute* const weapon = GetWeaponBute(id);
        // An id can be without an entry, so null is skipped. Both the slot and the class have to
        // fit.
        if (weapon && weapon->TargetSlot == kTargetSlotBomb && weapon->WeaponClass == kWeaponClassBomb)
            return static_cast<std::uint16_t>(id);
    }
    return kNoWeapon;
}

void SendBombCarrier(std::uint8_t slot) {
    SendToClient(Pack(MSG_SC_C4_CARRIEDBY, GAMEPROTO_SC_C4_CARRIEDBY{.m_nPlayer = slot}), {});
}

void CRoundMgr::SetupC4Models(int gameType) {
    const ClassDef* const bombClass = g_pServer->FindClass("CExplosive");
    if (!bombClass) return;
    // An object that exists already is kept, so the game type chooses the model only when a new
    // one is made. The pointer is tested again below, since there may still be no bomb after this
    // call.
    if (!g_pExplosive) g_pServer->CreateObject(bombClass, DescribeBomb(gameType));
    if (g_pExplosive) {
        g_pExplosive->m_nWeaponId = FindBombWeapon();
        g_pServer->SetScale(g_pExplosive->m_hObject, {2.5f, 2.5f, 2.5f});
    }
    CBombSites::GetInstance().FillDefaultSites();
}

void CRoundMgr::RemoveC4Object() {
    if (g_pExplosive) g_pServer->RemoveObject(g_pExplosive->m_hObject);
    // Cleared so that a second call does nothing and CheckBomb sees no bomb.
    g_pExplosive = nullptr;
}

std::bitset<kMaxPlayers> CRoundEndEventC4::ChooseCarriers(std::bitset<kMaxPlayers> bombTeam) {
    const RoomInfo& room = *GetRoomInfo();
    // An empty team has to leave here: the remainder below would divide by zero, and the search
    // would run past the last slot.
    if (bombTeam.none() || IsOneOf(room.nGameType, kGameTypeLimitedWeapons, kGameTypeTagging)) return {};
    // The number of team members to pass over before the carrier is found. With slots 2, 5 and 7
    // in the team and a 1 here, slot 2 is passed over and slot 5 gets the bomb; empty slots do not
    // use up the number. With fixed starts it is 0, which gives the lowest slot.
    int others = room.bFixedStarts ? 0 : Rand() % static_cast<int>(bombTeam.count());
    std::size_t slot = 0;
    while (!bombTeam[slot] || others-- > 0) ++slot;
    return std::bitset<kMaxPlayers>().set(slot);
}

void CRoundEndEventC4::OnRoundStart() {
    // Resets m_Result, so that no winner or objective of the last round is carried over.
    IRoundEndEvent::OnRoundStart();
    if (g_pExplosive) g_pExplosive->Reset();
    if (!m_pOwner) return;
    std::bitset<kMaxPlayers> bombTeam;
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot) {
        // Done for all slots, also for those outside the world, so that no bomb is left from the
        // round before.
        GetUserInfoSlot(slot)->anWeapon.back() = kNoWeapon;
        bombTeam[slot] = IsInWorld(slot) && m_pOwner->m_TeamTable.GetTeamOfPlayer(slot) == GetRoomInfo()->nBombTeam;
    }
    const std::bitset<kMaxPlayers> carriers = ChooseCarriers(bombTeam);
    for (std::uint8_t slot = 0; slot < kMaxPlayers; ++slot)
        if (carriers[slot]) GiveBomb(slot);
}

bool CRoundEndEventC4::CheckRoundEnd() {
    if (!m_pOwner) return false;
    const bool isPlanted = IsC4Planted();
    bool isOver = CheckBomb();
    // The vote is asked even when the bomb has decided, and it is handed the same result.
    if (EndByVote(*m_pOwner, m_Result)) isOver = true;
    if (!isOver) isOver = CheckSurvivors(isPlanted);
    // A planted bomb suspends the clock: the round then waits for the explosion, the defusing or
    // the survivors.
    if (!isOver && !isPlanted && IsTimeUp(*m_pOwner)) {
        DecideByClock();
        isOver = true;
    }
    // Comes after all the decisions, because it is given both the answer and the result. Light
    // team matches leave it out.
    if (MayDecideMatch()) m_pOwner->CheckMatchDecided(isOver, m_Result);
    if (isOver) TellRoundOver(*m_pOwner);
    return isOver;
}

bool CRoundEndEventC4::CheckBomb() {
    const BombState state = g_pExplosive ? g_pExplosive->m_nState : BombState::None;
    if (!IsOneOf(static_cast<int>(state), BombState::Exploded, BombState::Defused)) return false;
    const bool hasExploded = state == BombState::Exploded;
    // Whether team 0 has anybody alive changes only the reason that is reported, not the winner.
    const bool isFirstTeamLeft = HasLivingCharacter(m_pOwner->m_TeamTable, 0);
    if (hasExploded)
        m_Result.m_nReason = isFirstTeamLeft ? RoundEndReason::Exploded : RoundEndReason::ExplodedNobodyLeft;
    else
        m_Result.m_nReason = isFirstTeamLeft ? RoundEndReason::Defused : RoundEndReason::DefusedNobodyLeft;
    const bool isFirstTeamsBomb = GetRoomInfo()->nBombTeam == 0;
    // The bomb's team wins by the explosion, the other one by defusing. If team 1 has the bomb and
    // it is defused, both sides of the comparison are false, so team 0 wins.
    m_Result.m_nRoundWinner = hasExploded == isFirstTeamsBomb ? 0 : 1;
    m_Result.m_bObjective = true;
    return true;
}

bool CRoundEndEventC4::CheckSurvivors(bool isPlanted) {
    const auto living = CountLivingByTeam(*m_pOwner);
    const auto hasPlayers = [](int count) { return count > 0; };
    const auto teamsLeft = std::ranges::count_if(living, hasPlayers);
    const bool isCounted = m_pOwner->m_bCountedRound;
    if (teamsLeft == 0) {
        m_Result.m_nRoundWinner = isCounted && isPlanted ? 0 : kNoTeam;
    } else if (teamsLeft == 1 && isCounted) {
        // The index in the list of living players is the team number.
        const auto team = static_cast<std::uint8_t>(std::ranges::find_if(living, hasPlayers) - living.begin());
        // When the bomb team is the one left, it wins at once, without waiting for the explosion.
        if (isPlanted && team != GetRoomInfo()->nBombTeam) return false;  // they still have to defuse it
        m_Result.m_nRoundWinner = team;
    } else {
        return false;
    }
    if (isCounted && isPlanted) m_Result.m_nReason = RoundEndReason::EliminatedWhilePlanted;
    return true;
}

void CRoundEndEventC4::DecideByClock() {
    const std::uint8_t bombTeam = GetRoomInfo()->nBombTeam;
    const auto living = CountLivingByTeam(*m_pOwner);
    const CRoundTeamTable& teams = m_pOwner->m_TeamTable;
    // Time running out counts against the team that had to plant: bomb team 0 gives 1, and 1 gives
    // 0. With another value the team with more living players wins, and if these are even, the one
    // with more health in total.
    std::uint8_t winner = bombTeam <= 1 ? 1 - bombTeam : PickHigher(living[0], living[1]);
    if (winner == kNoTeam) winner = PickHigher(SumHealth(teams, 0), SumHealth(teams, 1));
    m_Result.m_nRoundWinner = winner;
    m_Result.m_nReason = RoundEndReason::BombTimeOver;
    m_Result.m_bTimeOver = true;
}

int CRoundEndEventC4::GetGameMoney(std::uint8_t team, bool dead) {
    const TPBute* const money = GetTPBute();
    if (!money) return 0;
    int amount = 0;
    if (team == m_Result.m_nRoundWinner) {
        // The extra for the objective is paid only if the bomb decided the round, as CheckBomb is
        // what sets the flag here.
        amount = CappedSum(money->WinTP, m_Result.m_bObjective ? money->C4WinTP : 0);
    } else if (dead) {
        const int streak = m_pOwner ? m_pOwner->m_TeamTable.GetWinStreak(team == 0 ? 1 : 0) : 0;
        // The table is read by the other team's wins in a row, from 1 on, and stays at its fifth
        // entry: a streak of 2 reads entry 1, a streak of 7 is cut to 5 and reads entry 4. Losers
        // who are still alive do not come here and get 0.
        amount = streak <= 0 ? money->WinTP : money->LoseTP[static_cast<std::size_t>(std::min(streak, 5) - 1)];
    }
    PrintLog(PrintLevel::Debug, "GetGameMoney : %d", amount);
    return amount;
}
