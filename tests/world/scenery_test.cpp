// Objects that only tell the clients about themselves: each message to the bit.
#include "protocol/scenery.h"
#include "ai/level/event_info.h"
#include "host/data_files.h"
#include "protocol/object_messages.h"
#include "shell/shell_state.h"
#include "tests/world/level_fixture.h"
#include "world/camera_point.h"
#include "world/district.h"
#include "world/stage_light.h"

#include <functional>

namespace {

/// What clients get together with an object.
struct Case {
    // Class, name and properties become one object in the level text of the test. Names have to
    // differ, because the test finds the object by its name.
    const char* objectClass;
    const char* name;
    const char* properties;
    // Writes the expected message. It gets the object's handle because some messages contain it,
    // and handles are known only once the level runs.
    std::function<void(MessageWriter&, HOBJECT)> write;
};

// Three floats of 32 bits without any packing, unlike WritePosition and WriteDirection.
void WriteRaw(MessageWriter& message, const LTVector& vector) { message.WriteRaw(&vector, 96); }
void WriteNumbers(MessageWriter& message, unsigned bits, std::initializer_list<std::uint32_t> numbers) {
    for (const std::uint32_t number : numbers) message.WriteBits(number, bits);
}
void WriteFloats(MessageWriter& message, std::initializer_list<float> values) {
    for (const float value : values) message.WriteFloat(value);
}
void WriteStrings(MessageWriter& message, std::initializer_list<const char*> texts) {
    for (const char* const text : texts) message.WriteString(text);
}

// Each entry starts with the message's number in 16 bits, followed by the fields in the order
// clients read them. Properties that an entry leaves out appear with their defaults, so a changed
// default fails here, too. Line breaks inside the properties carry the indentation that the level
// text needs.
const Case kCases[] = {
    {"ElectrixBox", "Box", "Height 2.5",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(385, 16);
         message.WriteFloat(2.5f);
     }},
    {"ElectricBoxActiveZone", "BoxZone", "Dims 1 2 3\n    ActiveNum 257",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(386, 16);
         // Only 8 bits are sent, so an ActiveNum of 257 arrives as 257 - 256 = 1.
         message.WriteBits(1, 8);
         WriteRaw(message, {1, 2, 3});
     }},
    {"Sprinkler", "Sprinkler", "LoopEffect a-name-that-is-longer-than-thirty-one-letters\n    EndSoundName hiss",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(575, 16);
         message.WriteObject({});
         WriteFloats(message, {1, 1000});
         // Names are cut to 31 characters, which leaves out the end of the long one. Texts that
         // are not set are still sent empty, so that hiss stays the sixth.
         WriteStrings(message, {"", "", "a-name-that-is-longer-than-thir", "", "", "hiss"});
     }},
    {"SoundPoint", "Wind", "Pos 1 2 3\n    SoundName wind",
     [](MessageWriter& message, HOBJECT object) {
         message.WriteBits(363, 16);
         message.WriteObject(object);
         message.WritePosition({1, 2, 3});
         message.WriteString("wind");
     }},
    {"DefaultCamera", "Camera", "Pos 1 2 3\n    DefaultCameraIndex 4",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(144, 16);
         WriteRaw(message, {1, 2, 3});
         // The identity rotation as four plain floats, as the camera has no Rotation of its own.
         WriteFloats(message, {0, 0, 0, 1});
         message.WriteBits(4, 32);
     }},
    {"StringOnTrigger", "String", "ActObject Target\n    TriggerEvent open",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(794, 16);
         message.WriteBits(1, 16);
         // Looked up when the message is written and not when the table is built, because there is
         // no level yet at that time.
         message.WriteObject(g_pServer->FindObjects("Target").at(0));
         message.WriteString("open");
     }},
    {"WorldActObject", "Carrier", "ModelType Carrier",
     [](MessageWriter& message, HOBJECT object) {
         message.WriteBits(785, 16);
         message.WriteBits(5, 16);
         WriteNumbers(message, 32, {object.id, 2});
     }},
    {"EffectPoint", "NoDeath1", "Pos 1 2 3",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(704, 16);
         message.WriteDirection({1, 2, 3});
     }},
    {"DynamicOccluderVolume", "Occluder", "OccluderName2 unknown\n    RenderGroup1 300\n    RenderGroup20 7",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(119, 16);
         // The unknown occluder name leaves no trace in the message. Render groups are sent in 8
         // bits, so 300 becomes 300 - 256 = 44, while 7 fits.
         WriteNumbers(message, 8, {0, 2, 44, 7});
     }},
    {"ScaleSprite", "Flare", "CreateSprite 1\n    SpriteFile flare.dtx\n    MinAngle 20",
     [](MessageWriter& message, HOBJECT object) {
         message.WriteBits(47, 16);
         message.WriteBits(31, 8);
         message.WriteObject(object);
         WriteNumbers(message, 8, {0, 1, 1, 0, 1});
         WriteFloats(message, {0, 20, 0, 1, 1, 1});
         message.WriteString("flare.dtx");
         message.WriteBits(0, 8);
         WriteFloats(message, {5, 90, 1, 10});
     }},
    {"SpecialFX", "Fire", "FxName Fire\n    SmoothShutdown 0\n    TargetObject Target",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(10000, 16);
         // The effect's name goes out in lower case, however the level spells it.
         message.WriteString("fire");
         message.WriteBits(3, 32);
         message.WriteBits(1, 8);
         message.WriteObject(g_pServer->FindObjects("Target").at(0));
         // Fire has no Pos of its own. This is the place of Target, which the test puts at 1 2 3.
         message.WritePosition({1, 2, 3});
     }},
    {"SpecialFX", "OtherFire", "FxName Fire\n    WaveRealityOption none\n    WaveRealityOptionEnd F",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(10002, 16);
         // With a WaveRealityOption the effect is told by a different message, 10002 instead of
         // 10000. The end option F reaches the clients as E.
         WriteStrings(message, {"none", "E", "fire"});
         message.WriteBits(1, 32);
         message.WriteObject({});
     }},
    {"CStageLight", "Light", "Index 70000\n    MaxRadius 50",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(350, 16);
         // The index has 16 bits on the wire: 70000 - 65536 = 4464.
         message.WriteBits(4464, 16);
         WriteFloats(message, {1, 1, 50});
         message.WriteDirection({255, 255, 255});
     }},
    {"WorldModel", "Gate_Barricade_02", "", [](MessageWriter& message, HOBJECT) { message.WriteBits(174, 16); }},
    {"WorldRealityModel", "Tree",
     "Pos 1 2 3\n    ObjectName tree\n    RealityOption B\n    Loop 0\n    ObjectEffect2 leaves\n    SoundEvent "
     "rustle\n    DelayTime 5",
     [](MessageWriter& message, HOBJECT object) {
         message.WriteBits(827, 16);
         message.WriteBits(object.id, 32);
         WriteNumbers(message, 1, {0, 1, 1});
         message.WriteBits(5, 32);
         WriteStrings(message, {"tree", "B"});
         message.WritePosition({1, 2, 3});
         message.WriteRotation({});
         // Effects are told by their position in the list, so leaves has to stay second and the
         // slots around it are sent as empty texts.
         WriteStrings(message, {"", "leaves", "", "", "", "rustle"});
     }},
    {"VolumeLightBorder", "Border", "Pos 1 2 3\n    Dims 4 5 6\n    Inner 0",
     [](MessageWriter& message, HOBJECT object) {
         message.WriteBits(47, 16);
         message.WriteBits(59, 8);
         message.WriteObject(object);
         WriteRaw(message, {1, 2, 3});
         WriteRaw(message, {4, 5, 6});
         message.WriteBits(0, 1);
     }},
    {"WorldEndPoint", "End", "Pos 1 2 3",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(128, 16);
         WriteRaw(message, {1, 2, 3});
     }},
    {"CNullObject", "Origin", "", [](MessageWriter& message, HOBJECT) { message.WriteBits(137, 16); }},
    {"PolyGrid", "Pond",
     "Dims 100 5 200\n    Color1 255 128 8\n    NumPoliesX 40000\n    EnvMapName sky\n    PolyGridType swamp",
     [](MessageWriter& message, HOBJECT object) {
         message.WriteBits(47, 16);
         message.WriteBits(1, 8);
         message.WriteObject(object);
         WriteRaw(message, {100, 5, 200});
         // Colours are packed into 16 bits, 5 for red, 6 for green and 5 for blue. 255 128 8 gives
         // 31, 32 and 1, which is 0xF800 + 0x0400 + 0x0001 = 0xFC01. The second colour is left at
         // white.
         WriteNumbers(message, 16, {0xFC01, 0xFFFF});
         WriteFloats(message, {15, 15, 15, 15, 10, 10, 10, 10, 0.7f, 1, 0.99f, 40, 10, 10, 0.5f, 1.33f, 0});
         WriteStrings(message, {"Tex\\Water\\Wa01\\Wa0001.dtx", "sky", ""});
         // 40000 polygons are more than a signed 16-bit number can hold, so the count is limited
         // to 32767 instead of wrapping. The other direction keeps its default of 16.
         WriteNumbers(message, 16, {32767, 16, 0});
         WriteNumbers(message, 1, {0, 0, 1, 1, 0, 0});
         WriteNumbers(message, 8, {1, 50, 10, 30, 20, 0});
         // All four modifiers are sent even if none is named, with a float and five numbers each.
         // Leaving out an empty one would shift the fields behind it.
         for (int modifier = 0; modifier < 4; ++modifier) {
             message.WriteFloat(0);
             WriteNumbers(message, 16, {0, 0, 0, 0, 0});
         }
         message.WriteObject({});
         message.WriteBits(1, 8);
     }},
};

// The created messages recorded by LevelFixture are the raw material here: a test starts a level,
// then looks up what was sent along with a certain object.
class Scenery : public LevelFixture {
protected:
    /// Another one, for the match that runs.
    void StartWorld(std::string_view level) {
        engine.SetLevel("next",
                        host::ParseLevel(level, "next", LinkModule(&SetMasterDatabase, &ObjectDLLSetup).classes));
        // Loading has to succeed before the world can start. The engine and its shell stay the
        // same ones as before, which lets a test see what is left over from the previous world.
        ASSERT_TRUE(engine.LoadWorld("next") && engine.StartWorld());
    }
    WaterSurface GetSurface(std::string_view name) const {
        WaterSurface surface;
        // The name must be that of a water surface in the running level, since the search for its
        // message is expected to succeed.
        MessageReader message = std::ranges::find(m_Created, Find(name), &SentMessage::object)->Reader();
        // Skips the message's number and kind, 16 + 8 bits, and then the object, as in the entry
        // for PolyGrid above. What follows is the surface itself.
        message.ReadBits(24);
        message.ReadObject();
        // An EXPECT and not an ASSERT, which could not be used in a function that returns a value.
        EXPECT_TRUE(surface.Read(message));
        return surface;
    }
};

TEST_F(Scenery, IsDescribedToClients) {
    // Target comes first and stands at 1 2 3. Several entries refer to it, and one takes its
    // position from it.
    std::string level = "CenterNaviPath\n    Name Target\n    Pos 1 2 3\n";
    for (const Case& entry : kCases)
        level += std::string(entry.objectClass) + "\n    Name " + entry.name + "\n    " + entry.properties + "\n";
    StartLevel(level);

    for (const Case& entry : kCases) {
        SCOPED_TRACE(entry.name);
        const HOBJECT object = Find(entry.name);
        const auto sent = std::ranges::find(m_Created, object, &SentMessage::object);
        ASSERT_NE(sent, m_Created.end());
        MessageWriter expected;
        entry.write(expected, object);
        // Checked before the contents, because the lengths must agree for reading sent->bitCount
        // bits out of the expected message below.
        ASSERT_EQ(sent->bitCount, expected.BitCount());
        // The buffer starts out as zeros and has the size of the sent bytes. Unused bits behind
        // the last field therefore compare as zero.
        std::vector<std::byte> bytes(sent->bytes.size());
        expected.Reader().ReadRaw(bytes.data(), sent->bitCount);
        EXPECT_TRUE(std::ranges::equal(sent->bytes, bytes));
    }
}

TEST_F(Scenery, IsSwitchedByOtherObjects) {
    StartLevel(R"(
LightGroup
    Name        Lights
    StartOn     0
    StartColor  255 0 51
Sprinkler
    Name        Sprinkler
SpecialFX
    Name        Smoke
    StartOn     0
SpecialFX
    Name        Flash
    FxName      flash
    Loop        0
    StartOn     0
    OneTime     1
CStageLight
    Name        Spot
    Index       3
CStageLight
    Index       3
)");
    /// Three values of what everybody hears of the lights.
    const auto getColor = [&] {
        // Reads the first message since the last call and then forgets it, so each call needs
        // exactly one change of the lights before it. With no message at(0) throws and the test
        // fails.
        LTVector color;
        MessageReader message = Heard({}, MSG_SC_OBJSFX_MESSAGE).at(0);
        EXPECT_EQ(message.ReadBits(8), 45u);
        EXPECT_EQ(message.ReadBits(32), g_pServer->LightGroupId("Lights"));
        message.ReadRaw(&color, 96);
        ForgetMessages();
        return color;
    };
    const auto send = [](const char* object, const MessageWriter& message) {
        g_pServer->SendToObject(message, {}, Find(object));
    };
    RunFor(2);
    EXPECT_EQ(getColor(), LTVector{});
    send("Lights", Pack(kObjectMessageUse));
    // Colours are sent as parts of 255: the StartColor 255 0 51 becomes 1, 0 and 0.2.
    EXPECT_EQ(getColor(), (LTVector{1, 0, 0.2f}));
    send("Lights", Pack(kObjectMessageToggleSwitch));
    EXPECT_EQ(getColor(), LTVector{});
    MessageWriter color = Pack(kObjectMessageColor);
    // The new colour comes as three bytes. It is kept while the lights are off and shows only
    // after the next switch, with 128 as 128 / 255.
    WriteNumbers(color, 8, {255, 128, 0});
    send("Lights", color);
    EXPECT_EQ(getColor(), LTVector{}) << "they stay off";
    send("Lights", Pack(kObjectMessageToggleSwitch));
    EXPECT_EQ(getColor(), (LTVector{1, 128.0f / 255, 0}));

    send("Sprinkler", Pack(kObjectMessageReset));
    send("Sprinkler", Pack(kObjectMessageOn));
    std::vector<MessageReader> states = Heard({}, MSG_SC_SPRINKLER_STATE);
    ASSERT_EQ(states.size(), 2u);
    for (const std::uint32_t state : {1u, 0u}) {
        // The loop runs over the states 1 and 0, so 1 - state picks the messages 0 and 1 in turn.
        // Fields must be read in this order: object, state, name.
        EXPECT_EQ(states[1 - state].ReadObject(), Find("Sprinkler"));
        EXPECT_EQ(states[1 - state].ReadBits(8), state);
        EXPECT_EQ(states[1 - state].ReadString(99), "Sprinkler");
    }

    // Clients learn of a running effect from this bit of the user flags, not from a message, so
    // the flag is what has to change.
    const auto smokes = [&] { return (g_pCommon->Flags(Find("Smoke"), FlagWord::User) & 0x800000) != 0; };
    EXPECT_FALSE(smokes());
    send("Smoke", Pack(kObjectMessageToggle));
    EXPECT_TRUE(smokes());
    send("Smoke", Pack(kObjectMessageOff));
    EXPECT_FALSE(smokes());
    // The handle is fetched beforehand, because the object removes itself once it is switched on
    // and could not be found by name afterwards.
    const HOBJECT flash = Find("Flash");
    send("Flash", Pack(kObjectMessageOn));
    EXPECT_EQ(g_pServer->ObjectOf(flash), nullptr) << "it is shown once";

    EXPECT_EQ(FindStageLight(3), Find("Spot"));
    // Two lights share the index 3, and the search returned the first. Removing it must not leave
    // the number pointing at an object that is gone.
    g_pServer->RemoveObject(Find("Spot"));
    EXPECT_TRUE(FindStageLight(3)) << "the other one of that number";
    EXPECT_FALSE(FindStageLight(4));
}

TEST_F(Scenery, OfWaterHasWavesWhereItsModifiersAre) {
    StartLevel(R"(
PolyGrid
    Name          Pond
    Dims          100 5 200
    Modifier1     Centre
    Modifier2     Everywhere
    Modifier3     Outside
    Modifier4     Puddle
PolyGrid
    Name          Turned
    Rotation      0 90 0
    Dims          100 5 100
    Modifier1     AlongX
PolyGrid
    Name          Puddle
    Modifier1     Centre
PolyGridModifier
    Name          Centre
    Dims          25 5 50
    StartEnabled  0
PolyGridModifier
    Name          Everywhere
    Dims          1000 5 1000
    AccelAmount   20
PolyGridModifier
    Name          Outside
    Pos           1000 0 0
    Dims          25 5 25
PolyGridModifier
    Name          AlongX
    Pos           50 0 0
    Dims          10 5 10
)");
    using Cells = std::array<std::uint16_t, 4>;
    const WaterSurface pond = GetSurface("Pond");
    // The surface reaches from -100 to 100 in x and -200 to 200 in z, with 16 cells each way, 12.5
    // and 25 wide. Centre covers -25 to 25 and -50 to 50: (100 - 25) / 12.5 = 6 and (100 + 25) /
    // 12.5 = 10, and the same numbers in z. Lower bounds come first, then upper ones.
    EXPECT_EQ(pond.m_Modifiers[0].m_nCells, (Cells{6, 6, 10, 10}));
    EXPECT_EQ(pond.m_Modifiers[0].m_nPoints, 10);
    // Though the modifier is far larger than the water, its cells are held between 1 and 15, which
    // keeps the outermost rim still.
    EXPECT_EQ(pond.m_Modifiers[1].m_nCells, (Cells{1, 1, 15, 15}));
    EXPECT_EQ(pond.m_Modifiers[1].m_fAcceleration, 20);
    // A modifier that doesn't touch the water gets no points. Neither does the fourth, since
    // Puddle is a surface and no modifier.
    EXPECT_EQ(pond.m_Modifiers[2].m_nPoints, 0);
    EXPECT_EQ(pond.m_Modifiers[3].m_nPoints, 0);
    EXPECT_EQ(pond.m_nModifiersOn, 2);
    // Cells are 12.5 wide. Across, -10 to 10 gives 7.2 and 8.8, so 7 and 9; the offset of 50 in
    // world x lands in the second axis, where 40 to 60 gives 11.2 and 12.8, so 11 and 13.
    EXPECT_EQ(GetSurface("Turned").m_Modifiers[0].m_nCells, (Cells{7, 11, 9, 13})) << "its z looks along the world's x";
    EXPECT_EQ(GetSurface("Puddle").m_Modifiers[0].m_nPoints, 0) << "it has no size";
}

TEST_F(Scenery, HoldsForTheWholeLevel) {
    StartLevel(R"(
CNullObject
    Pos  10 20 30
WorldEndPoint
    Pos  1 0 0
WorldEndPoint
    Pos  2 0 0
WorldEndPoint
    Pos  3 0 0
)");
    EXPECT_EQ(g_pSShell->m_vMapOffset, (LTVector{10, 20, 30}));
    // There is room for two end points. The first keeps its place and later ones overwrite the
    // second, so of three the middle one is lost.
    EXPECT_EQ(g_pSShell->m_WorldEndPoints, (std::array<LTVector, 2>{{{1, 0, 0}, {3, 0, 0}}}));
    m_Log.clear();
    Join();
    // The complaint comes when a client joins a level without a WorldProperties object, hence the
    // cleared log right before.
    EXPECT_NE(m_Log.find("Invalid WorldProps"), std::string::npos);

    StartWorld("WorldProperties\n");
    // The shell outlives the world, so the offset of the last level has to be taken back when the
    // next one has no CNullObject.
    EXPECT_EQ(g_pSShell->m_vMapOffset, LTVector{});
    m_Log.clear();
    Join();
    EXPECT_EQ(m_Log.find("Invalid WorldProps"), std::string::npos);
}

TEST_F(Scenery, OfSpritesCanLieOnTheWallBehind) {
    StartLevel("box  -10 -10 -60  10 10 -50\nScaleSprite\n    Name Poster\n    FlushWithWorld 1\n");
    // The near face of the box is at z -50. The sprite moves from the origin to 1 unit in front of
    // it, so that it isn't drawn inside the wall.
    EXPECT_FLOAT_EQ(PlaceOf(Find("Poster")).z, -49);
    EXPECT_TRUE(g_pCommon->Flags(Find("Poster"), FlagWord::Main) & kFlagVisible);
}

TEST_F(Scenery, OfTheSampleLevelIsInPlace) {
    StartLevel(host::DataFiles({"sample"}).ReadText("worlds/arena.txt").value());
    // A name that leads nowhere is reported in the log at the start, so a single search covers the
    // references of the whole level.
    EXPECT_EQ(m_Log.find("there is no object"), std::string::npos) << m_Log;
    EXPECT_EQ(FindStageLight(1), Find("Spotlight"));
    EXPECT_EQ(CDistrictMgr::GetInstance().FindDistrictAt({0, 90, -2500}), 11001);
    EXPECT_EQ(GetSurface("PondSurface").m_nModifiersOn, 1);

    const CameraEventInfo flight{.params = {"FlightStart", "FlightEnd"}, .duration = 3};
    g_pCameraPointMgr->StartFromObject(&flight);
    const auto shot = HeardOnce<GAMEPROTO_SC_EVENT_CAMERA>({}, MSG_SC_EVENT_START_CAMERA);
    // The message has room for five points, given by number; unused places hold 255.
    EXPECT_EQ(shot.m_nPoints, (std::array<std::uint8_t, 5>{0, 1, 255, 255, 255}));
    // The flight takes 3 seconds, so its end must have been told once after 4.
    RunFor(4);
    EXPECT_EQ(Heard({}, MSG_SC_EVENT_END_CAMERA).size(), 1u);
}

TEST_F(Scenery, ComesBackFromASavedMatch) {
    StartLevel("SpecialFX\n    Name Fire\n    StartOn 0\n");
    BaseClass& fire = *g_pServer->ObjectOf(Find("Fire"));
    MessageWriter saved;
    // The fields have to be written in the order in which Load reads them: name, a 32-bit number,
    // four single bits, the target's name, an object and one last bit.
    saved.WriteString(std::string(128, 'x'));
    saved.WriteBits(0x1003, 32);
    WriteNumbers(saved, 1, {0, 1, 1, 0});
    saved.WriteString("Target");
    saved.WriteObject({});
    saved.WriteBits(1, 1);
    MessageReader load = saved;
    fire.EngineMessageFn(EngineMessage::Load, &load, 0);

    MessageWriter again;
    fire.EngineMessageFn(EngineMessage::Save, &again, 0);
    MessageReader state = again;
    // The saved name had 128 characters and is cut to 63 on loading, so the shorter one is what
    // gets saved again.
    EXPECT_EQ(state.ReadString(200), std::string(63, 'x')) << "clients know no longer names";
    EXPECT_EQ(state.ReadBits(32), 0x1003u);
    // The four bits 0, 1, 1, 0 read as one number: 2 + 4 = 6.
    EXPECT_EQ(state.ReadBits(4), 6u);
    EXPECT_EQ(state.ReadString(200), "Target");
    EXPECT_EQ(state.ReadBits(32), 0u);
    EXPECT_EQ(state.ReadBits(1), 1u);
}

}  // namespace
