/*
 * Checks how a volume keeps its list of the objects inside it. The test's own volume overrides the
 * hooks, counts their calls and can refuse or drop one object. Characters are moved in and out,
 * with a frame after each move so that the volume can notice, and the tests compare the list with
 * the counts.
 */
#include "world/volume.h"
#include "tests/support/fighters.h"

#include <functional>

namespace {

struct Volume : WaveVolume {
    bool CanEnter(HOBJECT object) override { return object != m_hRefused; }
    bool KeepInside(HOBJECT object) override { return object != m_hDropped; }
    void OnEnter(HOBJECT object, float) override {
        // The object is already listed when this hook runs, and still listed during OnLeave, so
        // both may look it up.
        EXPECT_EQ(FindObject(object), object);
        ++m_nEntered;
    }
    void OnLeave(HOBJECT object) override {
        EXPECT_EQ(FindObject(object), object);
        ++m_nLeft;
        // Lets a test change the list from within the notice.
        if (m_OnLeave) m_OnLeave();
    }
    void OnClear(HOBJECT) override { ++m_nCleared; }

    HOBJECT m_hRefused, m_hDropped;
    int m_nEntered = 0, m_nLeft = 0, m_nCleared = 0;
    std::function<void()> m_OnLeave;
};

class Volumes : public FightFixture {
protected:
    void SetUp() override { StartFight(kGameTypeTeamMatch); }

    /// Away from the world's own geometry.
    Volume& Place(const LTRotation& rotation = {}) {
        ObjectCreateInfo info;
        info.position = {1000, 0, 0};
        info.rotation = rotation;
        auto& volume = Create<Volume>("BaseClass", info);
        // The size has to be known before creation is completed, since the corners are worked out
        // from it. 100 is half an edge: the volume reaches from 900 to 1100 along x.
        g_pPhysics->SetDims(volume.m_hObject, {100, 100, 100});
        g_pServer->CompleteCreation(volume.m_hObject);
        return volume;
    }
    CCharacter& AddAt(std::uint8_t slot, const LTVector& position) {
        CCharacter& character = Add(slot, 0);
        MoveTo(character, position);
        return character;
    }
    void MoveTo(const CCharacter& character, const LTVector& position) {
        g_pServer->SetPosition(character.m_hObject, position);
        engine.RunFrame(0.25f);
    }
};

TEST_F(Volumes, KnowWhoIsInside) {
    Volume& volume = Place();
    const CCharacter& character = AddAt(0, {1050, 0, 0});
    MoveTo(character, {1060, 0, 0});
    EXPECT_EQ(volume.m_Inside, std::vector{character.m_hObject});
    // A second move within the volume is no second entry.
    EXPECT_EQ(volume.m_nEntered, 1);

    MoveTo(character, {500, 0, 0});
    MoveTo(character, {501, 0, 0});
    EXPECT_TRUE(volume.m_Inside.empty());
    EXPECT_EQ(volume.m_nLeft, 1);
}

TEST_F(Volumes, LetTheDeadGoThoughTheyLieThere) {
    Volume& volume = Place();
    CCharacter& dead = AddAt(0, {1050, 0, 0});
    dead.m_bAlive = false;
    // He doesn't move, so the volume has to look at those inside by itself to find that he is
    // dead.
    RunFrames(15);
    EXPECT_TRUE(volume.m_Inside.empty());
    EXPECT_EQ(volume.m_nLeft, 1);
    MoveTo(dead, {1060, 0, 0});  // his client goes on reporting places
    EXPECT_EQ(volume.m_nEntered, 1);
}

TEST_F(Volumes, AskWhoMayEnterAndStay) {
    Volume& volume = Place();
    const CCharacter& refused = Add(0, 0);
    volume.m_hRefused = refused.m_hObject;
    MoveTo(refused, {1050, 0, 0});
    EXPECT_EQ(volume.m_nEntered, 0);

    // The handle is set after AddAt has returned, so he gets in first and is dropped by a later
    // look.
    volume.m_hDropped = AddAt(1, {950, 0, 0}).m_hObject;
    RunFrames(15);
    EXPECT_EQ(volume.m_nEntered, 1);
    EXPECT_TRUE(volume.m_Inside.empty());
    EXPECT_EQ(volume.m_nLeft, 0) << "whoever isn't kept goes without a notice";
}

TEST_F(Volumes, CanBeEmptiedWhileSomebodyLeaves) {
    Volume& volume = Place();
    const CCharacter& first = AddAt(0, {1050, 0, 0});
    AddAt(1, {950, 0, 0});
    ASSERT_EQ(volume.m_Inside.size(), 2u);
    volume.m_OnLeave = [&] { volume.ClearObjects(); };
    MoveTo(first, {500, 0, 0});
    MoveTo(first, {500, 0, 0});
    EXPECT_TRUE(volume.m_Inside.empty());
    EXPECT_EQ(volume.m_nLeft, 1);
    // The first was still listed during his own OnLeave, so clearing there reaches both. The
    // volume must then cope with a list that was emptied while it was at work on it.
    EXPECT_EQ(volume.m_nCleared, 2);
}

TEST_F(Volumes, TurnTheirCornersAboutTheOriginOfTheWorld) {
    const Volume& volume = Place({0, 1, 0, 0});  // half a turn about y
    // Unturned, this corner is at 900, -100, -100; half a turn about y negates x and z. It
    // therefore isn't the lower corner on those axes any more. The reference point below is left
    // unturned.
    EXPECT_EQ(volume.m_vFirstCorner, (LTVector{-900, -100, 100}));
    EXPECT_EQ(volume.m_vSecondCorner, (LTVector{-1100, 100, -100}));
    EXPECT_EQ(volume.m_vReference, (LTVector{1000, -100, 0}));
    EXPECT_EQ(volume.GetVolumeIndex(), -1);
}

}  // namespace
