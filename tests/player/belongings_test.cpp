// Two players who do all that can be done with weapons. None may be left behind in the table, and none may be in the
// hands of both.

#include "character/damage_types.h"
#include "character/weapon_steps.h"
#include "data/host_tables.h"
#include "data/item_bute.h"
#include "data/nano_character_bute.h"
#include "data/weapon_bute.h"
#include "equipment/special_weapons.h"
#include "player/client_talk.h"
#include "protocol/nano.h"
#include "protocol/purchase.h"
#include "protocol/throwing.h"
#include "rules/round_steps.h"
#include "tests/player/weapons_fixture.h"
#include "tests/support/settings.h"

#include <deque>
#include <functional>
#include <random>
#include <set>

namespace {

// Drives two players through weapon changes, first by a fixed script and then by random steps, and
// checks the whole weapon table after each one. A helper stands for one action, often sent as the
// client's message through Request. ExpectOrder then gathers the handles that can be reached from
// the players, from the weapons on the ground and from the one on offer. A held weapon outside
// that set has been left behind, and a weapon in a slot has to name that slot's player as its
// holder. SetUp builds the same two players for each kind of match listed at the end.
enum : std::uint16_t {
    kRifle = 1,
    kScopedRifle,
    kPistol,
    kKnife,
    kGrenade,
    kSniper,
    kCannon,
    kLauncher,
    kOwnPistol,
    kSkillWeapon,
    kFists,
    kSyringe,
    kPatch,
    kClaws,
    kSkull,  // that a mutant throws
    kHeroRifle
};

struct MatchKind {
    int gameType;
    bool keepsBags = false;
};

class Belongings : public WeaponsFixture, public testing::WithParamInterface<MatchKind> {
protected:
    // A row's position is the weapon's id. The rows refer to each other by it: kRifle links to 2
    // and 2 back to 1, its other links lead to 6 and 7, and its second part is 8, which kSniper
    // and kHeroRifle name as well. Inserting a row therefore means changing these numbers and the
    // enum together.
    Belongings()
        : WeaponsFixture({"",
                          "(WeaponClass 3) (WeaponPrice 1) (AmmoPerMagazine 30) (MaxAmmo 90) (LinkWeaponIndex 2 1 -1 0 "
                          "0) (LinkWeaponModeCheck1 1 6) (WhenFullChargingLinkWeapon 7) "
                          "(SubWeaponIndex 8)",
                          "(WeaponClass 3) (AmmoPerMagazine 30) (MaxAmmo 90) (LinkWeaponIndex 1 1 -1 0 0) "
                          "(SubWeaponIndex -1)",
                          "(TargetSlot 1) (WeaponPrice 1) (AmmoPerMagazine 7) (MaxAmmo 21)",
                          "(TargetSlot 2) (WeaponClass 7) (VVIPBuffFlag 53) (LinkWeaponModeCheck1 2 11)",
                          "(TargetSlot 3) (WeaponClass 6) (WeaponPrice 1) (AmmoPerMagazine 1) (MaxAmmo 1) "
                          "(NanoAmmoPerMagazine 1) (NanoMaxAmmo 1)",
                          "(WeaponClass 4) (AmmoPerMagazine 5) (MaxAmmo 15) (SubWeaponIndex 8)",
                          "(AmmoPerMagazine 9) (SpecialWeaponType 5)", "(AmmoPerMagazine 1) (MaxAmmo 3)",
                          "(TargetSlot 1) (SubType 16) (AmmoPerMagazine 3)",
                          "(AmmoPerMagazine 3) (SpecialWeaponType 7)", "(TargetSlot 2) (WeaponClass 7)",
                          "(TargetSlot 6)", "(TargetSlot 6)", "(TargetSlot 2) (WeaponClass 7)",
                          "(TargetSlot 3) (WeaponClass 6) (NanoAmmoPerMagazine 1) (NanoMaxAmmo 1)",
                          "(AmmoPerMagazine 50) (SubWeaponIndex 8)"}) {}

    void SetUp() override {
        StartFight(GetParam().gameType);
        GetRoomInfo()->fAIAmmoRate = 1;
        GetRoomInfo()->anFuncWeapon = {kSyringe, kPatch};
        SetAbilities("30 1 1 -1 0 0 0 9 9 0\n");
        engine.SetTable(kNanoWeaponTable, host::ParseHostTable("level:i weapon_1:i weapon_2:i\n0 14 14\n", "34"));
        engine.SetTable(kNano3SettingsTable, host::ParseHostTable("hero_weapon:i\n15\n", "36"));
        for (const int kind : {1, 2}) {
            auto& mutant = const_cast<NanoCharacterBute&>(*GetNanoCharacterBute(kind));
            mutant.NanoSkillWeaponIndex = kSkull;
            mutant.NanoSkill = kThrowSkill;
        }
        m_pOffered = GetWeapon(CreateWeapon(kCannon, kNoPlayer));
        for (const std::uint8_t slot : {8, 9}) {
            CPlayerObj& player = AddPlayer(slot, slot - 8);
            SetCharacterAbility(player, 30);
            UserInfo& user = *GetUserInfoSlot(slot);
            user.anWeapon = {kRifle, kPistol, kKnife, kNoWeapon, kNoWeapon};
            user.tBag[0].anWeapon = {kRifle, kPistol, kKnife, kGrenade, kNoWeapon, kNoWeapon};
            user.tBag[1].anWeapon = {kSniper, kNoWeapon, kKnife, kNoWeapon, kNoWeapon, kNoWeapon};
            if (GetParam().keepsBags) player.m_aInventory[0] = {.nId = 5, .nType = kUseKeepBags};
            player.m_nInventoryCount = GetParam().keepsBags;
            players.push_back(&player);
        }
    }

    // Sends the message through OnMessage, as if it came from the player's client. While he still
    // speaks of his old life the respawn is acknowledged first, at most 100 times, so that a
    // player who stays in that state cannot hang the test.
    template <class Message>
    void Request(CPlayerObj& player, MessageNumber number, Message message) {
        // His client has answered at once.
        for (int i = 0; i < 100 && SpeaksOfOldLife(player); ++i) TakeRespawnAck(player);
        // The number has to follow the last one; the cast lets it wrap, so that 0 comes after 255.
        message.m_nSequence = static_cast<std::uint8_t>(player.m_nLastSequence + 1);
        player.OnMessage({}, Pack(number, message));
    }
    void Wear(CPlayerObj& player, int bag, bool links = false) {
        Request(player, MSG_CS_WEAR_SACK_REQ,
                GAMEPROTO_CS_WEAR_SACK_REQ{
                    .m_nBag = static_cast<std::int8_t>(bag), .m_bLinkSlot2 = links, .m_bLinkSlot0 = links});
    }
    // Money is set to 1, the price of the rifle, the pistol and the grenade, and ten units of
    // buying time are given, so that a purchase does not depend on what earlier steps have used
    // up.
    void Buy(CPlayerObj& player, std::uint16_t weaponId) {
        player.m_nGameMoney = 1;
        g_pRoundMgr->GetRespawnInfo(player.tCharacterIndex)->m_fBuyTimeLeft = 10;
        Request(player, MSG_CS_BUYWEAPON, GAMEPROTO_CS_BUYWEAPON{.m_nWeaponId = weaponId});
    }
    // With an empty hand the weapon is given as -1, so random steps can send this at such a time
    // too.
    void Link(CPlayerObj& player) {
        const auto slot = static_cast<std::uint8_t>(player.m_nCurrentWeaponSlot);
        const int weaponId = player.m_pWeapon ? player.m_pWeapon->m_nWeaponId : -1;
        Request(player, MSG_CS_REQ_LINKWEAPON, GAMEPROTO_CS_REQ_LINKWEAPON{.m_nSlot = slot, .m_nWeaponId = weaponId});
    }
    void Force(CPlayerObj& player) {
        const auto slot = static_cast<std::uint8_t>(player.m_nCurrentWeaponSlot);
        Request(player, MSG_CS_REQ_FORCECHANGEWEAPON,
                GAMEPROTO_CS_REQ_FORCECHANGEWEAPON{.m_nForceValue = 1, .m_nSlot = slot});
    }
    void Charge(CPlayerObj& player) {
        GAMEPROTO_CS_REQ_SUBLINKWEAPON request;
        request.m_nSlot = request.m_nOldSlot = static_cast<std::uint8_t>(player.m_nCurrentWeaponSlot);
        Request(player, MSG_CS_REQ_SUBLINKCHANGEWEAPON, request);
    }
    static void Wish(CPlayerObj& player) { player.OnSetWeaponSlot({.m_nSlot = 0, .m_nWeaponId = kRifle}); }
    // Does nothing for the dead, or for a player who already has a lent weapon or a mode weapon.
    // Both players are offered the same m_pOffered.
    void Lend(CPlayerObj& player) {
        if (player.m_bAlive && !player.m_bLentWeapon && !player.m_bModeWeapon)
            player.TakeSpecialWeapon({}, *m_pOffered);
    }
    // The leftovers go before the players come back, so that the cleaning does not touch what the
    // new round gives them.
    void StartRound() {
        RemoveRoundLeftovers();
        for (CPlayerObj* const player : players) player->Respawn(false, 0, -1);
    }
    void Select(CPlayerObj& player, int slot) {
        Request(player, MSG_CS_REQ_CHANGEWEAPON,
                GAMEPROTO_CS_REQ_CHANGEWEAPON{.m_nSlot = static_cast<std::uint8_t>(slot)});
    }
    // The grenade has to be in hand for the throw, hence slot 3 first. Going on to the knife in
    // slot 2 afterwards does what a client does, for the thrown grenade would otherwise stay in
    // hand.
    void Throw(CPlayerObj& player) {
        Select(player, 3);
        Request(player, MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_nWeaponId = kGrenade});
        Select(player, 2);
    }
    void SwapPart(CPlayerObj& player) { Request(player, MSG_CS_REQ_SWAPSUBWEAPON, GAMEPROTO_CS_REQ_SWAPSUBWEAPON{}); }
    // The clip of 99 is more than the largest magazine in the table, which is 50, so the request
    // also claims more rounds than the weapon can hold.
    void Drop(CPlayerObj& player, int slot) {
        Request(player, MSG_CS_REQ_DROPWEAPON,
                GAMEPROTO_CS_REQ_DROPWEAPON{.m_nSlot = static_cast<std::uint8_t>(slot), .m_nClip = 99});
    }
    /// First what he has dropped himself.
    void PickUpAll(CPlayerObj& player) {
        // The first pass takes what the player dropped, the second what others did. In the script
        // both rifles lie on the ground when the first player picks up, and this order gives him
        // his own. The table is read afresh at each handle, since a pick up can change it.
        for (const bool own : {true, false})
            for (int handle = 0; handle < GetWeaponTableSize(); ++handle) {
                const CWeapon& weapon = *GetWeapon(static_cast<std::uint16_t>(handle));
                if (weapon.m_bDropped && (weapon.m_nDropper == player.tCharacterIndex) == own)
                    Request(player, MSG_CS_PICKUPWEAPONREQ,
                            GAMEPROTO_CS_PICKUPWEAPONREQ{.m_nWeaponHandle = weapon.m_nHandle});
            }
    }
    static void TakeSpecialWeapon(CPlayerObj& player) {
        g_pSpecialWeaponMgr->AddSpecialWeapon(1, "box", {.m_nWeaponId = kCannon});
        g_pSpecialWeaponMgr->GiveToPlayer(1, player.tCharacterIndex);
    }
    static void LeaveSpecialWeapon(CPlayerObj& player) {
        g_pSpecialWeaponMgr->ReleaseOwnedBy(player.tCharacterIndex, &player);
    }
    void UseSkillWeapon(CPlayerObj& player) {
        player.m_Boost.m_bActive = true;
        Request(player, MSG_CS_JUMA_CHANGEWEAPON,
                GAMEPROTO_CS_JUMA_CHANGEWEAPON{.m_nPlayer = player.tCharacterIndex, .m_nSkill = kWeaponSkill});
    }
    static bool MayChange(const CPlayerObj& player) {
        return IsTransformationGameType(GetGameType()) && player.m_bAlive && !player.m_bNano;
    }
    // A hero has to stop being one before he changes. The bag request afterwards is what a client
    // sends next, and it goes through the path that gives a mutant his own weapons instead of the
    // bag's.
    void BecomeMutant(CPlayerObj& player) {
        if (!MayChange(player)) return;
        player.m_bHero = false;
        player.BecomeNano(3000, kNanoUsual, kNoPlayer, true, 0);
        Wear(player, 0);
    }
    static void Grow(CPlayerObj& player) {
        if (player.m_bNano) player.NanoTransform(1, false, 0);
    }
    static void BecomeHero(CPlayerObj& player) {
        if (MayChange(player)) player.BecomeHero(100, 1, kHeroRifle);
    }
    // The message is written by hand as three values of eight bits: the player, a zero and his
    // kind of mutant. It does not go through Request, so it has no sequence number and waits for
    // no respawn.
    static void AskForMutantsWeapon(CPlayerObj& player) {
        MessageWriter message = Pack(MSG_CS_NANO3_CHANGEWEAPON);
        message.WriteBits(player.tCharacterIndex, 8);
        message.WriteBits(0, 8);
        message.WriteBits(static_cast<std::uint32_t>(player.m_nNanoCharacterId), 8);
        player.OnMessage({}, message);
    }
    // Sent whatever he is at that moment, so the handler also gets it from players who are no
    // mutants.
    void ThrowAsMutant(CPlayerObj& player) {
        Request(player, MSG_CS_THROWGRENADE, GAMEPROTO_CS_THROWGRENADE{.m_nWeaponId = kSkull});
    }
    // Super mode is switched off first, so that it cannot stand in the way of the death expected
    // below. Calling this for a dead player is allowed: he merely has to stay dead.
    void Die(CPlayerObj& player) {
        player.m_bSuperMode = false;
        DamageStruct{.m_fDamageAmount = 9999, .m_eDamageType = kDamageFall}.Send({}, player.m_hObject, true);
        EXPECT_FALSE(player.m_bAlive);
    }

    /// Everything that a weapon leads to.
    static void Collect(std::uint16_t handle, std::set<std::uint16_t>& known) {
        const CWeapon* const weapon = GetHeldWeapon(handle);
        // The set also ends the recursion. The rifle links to the scoped rifle and that one back
        // to the rifle, so the second visit to the rifle finds its handle present and turns back.
        // Released and empty handles stop here as well.
        if (!weapon || !known.insert(handle).second) return;
        for (const std::uint16_t linked : weapon->m_LinkedHandles) Collect(linked, known);
        Collect(weapon->m_nSecondPart, known);
        for (const auto* const links : {&weapon->m_ModeLinks, &weapon->m_FlagLinks})
            for (const auto& [id, linked] : *links) Collect(linked, known);
    }
    // Has to name each place where a player can keep a weapon: slots, bags, single places for
    // weapons put aside, and the hand. A new field that holds a handle must be added here, or
    // ExpectOrder will report its weapon as left behind. Only the slot set in use is read.
    static std::set<std::uint16_t> GetKnown(const CPlayerObj& player) {
        std::set<std::uint16_t> known;
        for (const std::uint16_t handle : player.m_anWeaponSlot[player.m_nWeaponSlotSet]) Collect(handle, known);
        for (const std::uint16_t handle : player.m_anRealWeapon) Collect(handle, known);
        for (const std::uint16_t handle : player.m_anSpareWeapon) Collect(handle, known);
        for (const auto& bag : player.m_BagCache)
            for (const BagSlot& slot : bag) Collect(slot.m_nWeapon, known);
        for (const WeaponPlace* const place :
             {&player.m_nBagWeapon, &player.m_nCharacterWeapon, &player.m_nStowedWeapon, &player.m_nSpecialWeapon,
              &player.m_nBossSkillWeapon, &player.m_LevelWeapon.m_nWeapon, &player.m_SavedWeapon.m_nModeWeapon})
            Collect(*place, known);
        for (const auto& [id, weapons] : player.m_RandomWeapons)
            for (const RandomWeapon& weapon : weapons) Collect(weapon.m_nWeapon, known);
        if (player.m_pWeapon) Collect(player.m_pWeapon->m_nHandle, known);
        return known;
    }
    void ExpectOrder(const std::string& step) {
        // The offered weapon belongs to nobody, so it is known from the start.
        std::set<std::uint16_t> known{m_pOffered->m_nHandle};
        for (int handle = 0; handle < GetWeaponTableSize(); ++handle)
            if (GetWeapon(static_cast<std::uint16_t>(handle))->m_bDropped)
                Collect(static_cast<std::uint16_t>(handle), known);
        for (const CPlayerObj* const player : players) {
            for (const std::uint16_t handle : player->m_anWeaponSlot[player->m_nWeaponSlotSet]) {
                if (handle == kNoWeapon) continue;
                EXPECT_TRUE(GetHeldWeapon(handle)) << step << ": released, but in a slot: " << Describe(handle);
                // A weapon has one holder. If it lay in the slots of both players, this would fail
                // for at least one of them, which is how sharing is found.
                EXPECT_EQ(GetWeaponHolderSlot(handle), player->tCharacterIndex) << step << ": " << Describe(handle);
            }
            // A thrown grenade stays in hand until the client changes to another weapon.
            if (player->m_bAlive && player->m_pWeapon && player->m_pWeapon->m_nWeaponId != kGrenade) {
                const std::uint16_t hand = player->m_pWeapon->m_nHandle;
                EXPECT_EQ(GetOwnWeapon(*player, hand), player->m_pWeapon) << step << ": in hand: " << Describe(hand);
            }
            known.merge(GetKnown(*player));
        }
        // The opposite direction: from the table back to the players. Released entries stay in the
        // table for later use and are passed over, so only a weapon that is still held and that
        // nothing leads to counts as lost.
        for (int handle = 0; handle < GetWeaponTableSize(); ++handle)
            if (GetHeldWeapon(static_cast<std::uint16_t>(handle)) &&
                !known.contains(static_cast<std::uint16_t>(handle)))
                ADD_FAILURE() << step << ": left behind: " << Describe(static_cast<std::uint16_t>(handle));
    }
    // Reads the entry with GetWeapon, so that a released weapon can be described too. The handle
    // must be one of the table's, not kNoWeapon.
    static std::string Describe(std::uint16_t handle) {
        return "handle " + std::to_string(handle) + ", weapon " + std::to_string(GetWeapon(handle)->m_nWeaponId) +
               ", player " + std::to_string(GetWeaponHolderSlot(handle));
    }

    std::vector<CPlayerObj*> players;
    const CWeapon* m_pOffered = nullptr;
};

}  // namespace

TEST_P(Belongings, AreNeitherLostNorShared) {
    CPlayerObj& first = *players[0];
    CPlayerObj& second = *players[1];
    const int bagRifle = IsAIGameType(GetGameType()) ? kSniper : kRifle;  // its link for such matches
    first.m_bAlive = second.m_bAlive = false;
    // One story, in which each step starts from what the last one left: the pick up needs both
    // drops, and the way back needs the special weapon. A step put in between can change what
    // later ones find in hand. The value -1 leaves the hand unchecked, as after a death.
    const struct {
        const char* name;
        std::function<void()> run;
        int inHand;  // of the first player
    } steps[] = {
        {"come into play", [&] { StartRound(); }, kRifle},
        {"a bag", [&] { Wear(first, 1); }, kSniper},
        {"buy", [&] { Buy(first, kRifle); }, kRifle},
        {"link", [&] { Link(first); }, kScopedRifle},
        {"another bag", [&] { Wear(first, 0); }, bagRifle},
        {"drop", [&] { Drop(first, kTargetSlotPrimary); }, kPistol},
        {"the other one drops", [&] { Drop(second, kTargetSlotPrimary); }, kPistol},
        {"pick up", [&] { PickUpAll(first); }, bagRifle},
        {"the other one picks up", [&] { PickUpAll(second); }, bagRifle},
        {"special weapon", [&] { TakeSpecialWeapon(first); }, kCannon},
        {"and back", [&] { LeaveSpecialWeapon(first); }, bagRifle},
        {"special weapon again", [&] { TakeSpecialWeapon(first); }, kCannon},
        {"die", [&] { Die(first); }, -1},
        {"come back", [&] { first.Respawn(false, 0, -1); }, bagRifle},
    };
    for (const auto& step : steps) {
        step.run();
        ExpectOrder(step.name);
        if (step.inHand < 0) continue;
        ASSERT_TRUE(first.m_pWeapon) << step.name;
        EXPECT_EQ(first.m_pWeapon->m_nWeaponId, step.inHand) << step.name;
    }
}

/// A round may last for the whole match.
TEST_P(Belongings, AreUsedAgainOnceThrown) {
    CPlayerObj& player = *players[0];
    player.Respawn(false, 0, -1);
    int size = 0;
    for (int i = 0; i < 20; ++i) {
        Buy(player, kGrenade);
        // What the purchase has sent is thrown away, so that exactly one message of the throw can
        // be counted.
        ForgetMessages();
        Throw(player);
        EXPECT_EQ(Heard({}, MSG_SC_THROWGRENADE).size(), 1u);
        // Measured after the second throw, not the first, so the table may still grow by what one
        // thrown grenade holds back. The eighteen rounds that follow must manage with the entries
        // there are.
        if (i == 1) size = GetWeaponTableSize();
    }
    EXPECT_EQ(GetWeaponTableSize(), size);
}

/// For a long run, and for one with other steps:
///
///     WEAPON_STEPS=100000 WEAPON_SEED=7 ./test '*Belongings*'
TEST_P(Belongings, StayInOrderWhateverHappens) {
    using Step = std::function<void(CPlayerObj&)>;
    // The steps are run in whatever state the player is, dead or changed as well, so each has to
    // bear that or check for itself. The index is drawn from the length of the table: adding or
    // moving a row gives another run for the same seed.
    const std::pair<const char*, Step> steps[] = {
        {"bag 0", [&](CPlayerObj& player) { Wear(player, 0); }},
        {"bag 0 with links", [&](CPlayerObj& player) { Wear(player, 0, true); }},
        {"bag 1", [&](CPlayerObj& player) { Wear(player, 1); }},
        {"buy a rifle", [&](CPlayerObj& player) { Buy(player, kRifle); }},
        {"buy a pistol", [&](CPlayerObj& player) { Buy(player, kPistol); }},
        {"buy a grenade", [&](CPlayerObj& player) { Buy(player, kGrenade); }},
        {"wish", [&](CPlayerObj& player) { Wish(player); }},
        {"slot 0", [&](CPlayerObj& player) { Select(player, 0); }},
        {"slot 1", [&](CPlayerObj& player) { Select(player, 1); }},
        {"slot 2", [&](CPlayerObj& player) { Select(player, 2); }},
        {"throw", [&](CPlayerObj& player) { Throw(player); }},
        {"link", [&](CPlayerObj& player) { Link(player); }},
        {"force", [&](CPlayerObj& player) { Force(player); }},
        {"full charge", [&](CPlayerObj& player) { Charge(player); }},
        {"second part", [&](CPlayerObj& player) { SwapPart(player); }},
        {"drop 0", [&](CPlayerObj& player) { Drop(player, 0); }},
        {"drop 1", [&](CPlayerObj& player) { Drop(player, 1); }},
        {"pick up", [&](CPlayerObj& player) { PickUpAll(player); }},
        {"lend", [&](CPlayerObj& player) { Lend(player); }},
        {"give back", [&](CPlayerObj& player) { player.ReturnSpecialWeapon(); }},
        {"special weapon", [&](CPlayerObj& player) { TakeSpecialWeapon(player); }},
        {"special weapon ends", [&](CPlayerObj& player) { LeaveSpecialWeapon(player); }},
        {"mode weapon", [&](CPlayerObj& player) { player.ChangeToModeWeaponA(kFists); }},
        {"mode weapon ends",
         [&](CPlayerObj& player) {
             if (player.m_bModeWeapon) player.ChangeToModeWeaponB();
         }},
        {"skill weapon", [&](CPlayerObj& player) { UseSkillWeapon(player); }},
        {"skill weapon ends", [&](CPlayerObj& player) { player.JumaChangeWeapon(); }},
        {"mutant", [&](CPlayerObj& player) { BecomeMutant(player); }},
        {"grow", [&](CPlayerObj& player) { Grow(player); }},
        {"mutant's weapon", [&](CPlayerObj& player) { AskForMutantsWeapon(player); }},
        {"throw it", [&](CPlayerObj& player) { ThrowAsMutant(player); }},
        {"hero", [&](CPlayerObj& player) { BecomeHero(player); }},
        {"die", [&](CPlayerObj& player) { Die(player); }},
        {"respawn", [&](CPlayerObj& player) { player.Respawn(false, 0, -1); }},
        {"new round", [&](CPlayerObj&) { StartRound(); }},
    };
    std::minstd_rand random(static_cast<unsigned>(Setting("WEAPON_SEED", 1)));
    std::deque<std::string> history;
    // Stops at the first failure, so the last entry of the history is the step that broke the
    // order and the up to nineteen before it show how it came about.
    for (int i = Setting("WEAPON_STEPS", 1000); i > 0 && !HasFailure(); --i) {
        const auto& [name, run] = steps[random() % std::size(steps)];
        CPlayerObj& player = *players[random() % 2];
        history.push_back(player.m_szName + ": " + name);
        if (history.size() > 20) history.pop_front();
        run(player);
        ForgetMessages();
        ExpectOrder(name);
    }
    EXPECT_FALSE(HasFailure()) << testing::PrintToString(history);
    EXPECT_LT(GetWeaponTableSize(), 100) << "released weapons are used again";

    // The exchange empties the member before the first player is deleted. The last ExpectOrder
    // therefore looks at no deleted player, and a weapon that one of them still held has nobody
    // leading to it and is reported.
    for (CPlayerObj* const player : std::exchange(players, {}))
        g_pCharacterMgr->DeleteCharacter(player->tCharacterIndex);
    RemoveRoundLeftovers();
    ExpectOrder("all have left");
}

// The match against the computer is run twice, without and with the item that keeps the weapons of
// bags not worn, because the two go different ways when a bag is changed.
INSTANTIATE_TEST_SUITE_P(Matches, Belongings,
                         testing::Values(MatchKind{kGameTypeTeamMatch}, MatchKind{kGameTypeNano3},
                                         MatchKind{kGameTypeAI}, MatchKind{kGameTypeAI, true}));
