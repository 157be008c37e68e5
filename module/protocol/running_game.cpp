/*
 * Lays out a whole match in progress field by field, so that another host can go on with it.
 * Fields walks the match state in a fixed order and hands teams, grenades and user slots to small
 * helpers, which in turn go through weapons and items. The same walk serves reading, writing,
 * printing and checking, depending on the archive. Nothing in the stream names a field, so order
 * and widths have to stay the same at both ends.
 */
#include "protocol/running_game.h"

#include "protocol/number_check.h"
#include "protocol/record_image.h"

namespace {

template <class Archive>
void Team(Archive& ar, ResumedTeam& team) {
    ar.Bits(team.nRoundWins, 32);
    ar.Bits(team.nWinStreak, 32);
    ar.Bits(team.nDeaths, 32);
    ar.Bits(team.nRoundDeaths, 32);
}

template <class Archive>
void Grenade(Archive& ar, ResumedGrenade& grenade) {
    ar.Bits(grenade.nWeapon, 16);
    ar.Raw(grenade.start);
    ar.Raw(grenade.velocity);
    ar.Float(grenade.fTime);
    ar.Bits(grenade.nThrower, 8);
}

template <class Archive>
void Weapon(Archive& ar, ResumedWeapon& weapon) {
    ar.Bits(weapon.nId, 16);
    ar.Flag(weapon.bOption);
    ar.Bits(weapon.nClip, 16);
    ar.Bits(weapon.nReserve, 16);
}

/// Serials don't travel.
template <class Archive>
void Item(Archive& ar, OwnedItem& item) {
    ar.Bits(item.nId, 32);
    ar.Bits(item.nType, 16);
    ar.Bits(item.nValue, 32);
    ar.Bits(item.nCount, 32);
    ar.Bits(item.nUses, 32);
}

template <class Archive>
void User(Archive& ar, ResumeRecord& user) {
    ar.Flag(user.bInUse);
    ar.Bits(user.nUserNumber, 32);
    ar.Bits(user.nHealth, 32);
    AllBits(ar, user.anScore, 32);
    ar.Flag(user.bDead);
    ar.Flag(user.bPresent);
    ar.Float(user.fRespawnTime);
    ar.Float(user.fBuyTime);
    ar.Bits(user.nWeaponSlot, 8);
    // Every weapon of the array travels, used or not, so its size is part of the layout.
    for (ResumedWeapon& weapon : user.tWeapon) Weapon(ar, weapon);
    AllBits(ar, user.anExtra, 32);
    ar.Raw(user.position);
    ar.Raw(user.rotation);
    // Takes the addresses so that a reader can store into the four members. They are 32 bits wide
    // but travel in 16, so larger values don't come through whole.
    for (std::int32_t* points : {&user.nEP, &user.nGP, &user.nBaseEP, &user.nBaseGP}) ar.Bits(*points, 16);
    AllBits(ar, user.anShotCount, 16);
    // The counters alternate: A0, B0, A1, B1 and so on. Two separate loops would give another
    // layout. The size of A bounds both, so B has to have at least as many entries.
    for (std::size_t i = 0; i < user.anCounterA.size(); ++i) {
        ar.Bits(user.anCounterA[i], 16);
        ar.Bits(user.anCounterB[i], 16);
    }
    AllBits(ar, user.anResult, 8);
    ar.Bits(user.nResult, 16);
    ar.Bits(user.nLastResult, 8);
    ar.Bits(user.nItemCount, 8);
    // The count before this doesn't shorten the list: with 2 items owned, all entries of tItem are
    // still sent.
    for (OwnedItem& item : user.tItem) Item(ar, item);
}

}  // namespace

template <class Archive>
void GAMEPROTO_SC_GAME_RUNNING_INFO::Fields(Archive& ar) {
    ar.Flag(m_Match.bResumed);
    for (ResumedTeam& team : m_Match.tTeam) Team(ar, team);
    ar.Flag(m_Match.bRoundInProgress);
    ar.Flag(m_Match.bRoundCounts);
    ar.Float(m_Match.fRoundTimeLeft);
    ar.Float(m_Match.fRoundPlayTime);
    ar.Float(m_Match.fWaitBetweenRounds);
    ar.Float(m_Match.fModeTime);
    ar.Flag(m_Match.bBombPlanted);
    ar.Float(m_Match.fBombTime);
    ar.Bits(m_Match.nBombPlanter, 32);
    ar.Flag(m_Match.bBombDropped);
    ar.Raw(m_Match.bombPosition);
    ar.Bits(m_Match.nGrenadeCount, 8);
    // As with the items, the whole array follows, whatever nGrenadeCount says.
    for (ResumedGrenade& grenade : m_Match.tGrenade) Grenade(ar, grenade);
    AllBits(ar, m_Match.anRoundEndReason, 8);
    for (ResumeRecord& user : m_Match.tSlot) User(ar, user);
}

// The body of Fields is in this file, so other files can link just against the archives listed
// here. A new kind of archive needs its own line.
template void GAMEPROTO_SC_GAME_RUNNING_INFO::Fields(FieldReader&);
template void GAMEPROTO_SC_GAME_RUNNING_INFO::Fields(FieldWriter&);
template void GAMEPROTO_SC_GAME_RUNNING_INFO::Fields(FieldPrinter&);
template void GAMEPROTO_SC_GAME_RUNNING_INFO::Fields(NumberCheck&);
