// Objects that only tell the clients about themselves: each message to the bit.
#include "protocol/scenery.h"
#include "shell/server_shell.h"
#include "tests/world/level_fixture.h"

#include <functional>

namespace {

/// What clients get together with an object.
struct Case {
    const char* objectClass;
    const char* name;
    const char* properties;
    std::function<void(MessageWriter&, HOBJECT)> write;
};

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

const Case kCases[] = {
    {"ElectrixBox", "Box", "Height 2.5",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(385, 16);
         message.WriteFloat(2.5f);
     }},
    {"ElectricBoxActiveZone", "BoxZone", "Dims 1 2 3\n    ActiveNum 257",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(386, 16);
         message.WriteBits(1, 8);
         WriteRaw(message, {1, 2, 3});
     }},
    {"Sprinkler", "Sprinkler", "LoopEffect a-name-that-is-longer-than-thirty-one-letters\n    EndSoundName hiss",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(575, 16);
         message.WriteObject({});
         WriteFloats(message, {1, 1000});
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
         WriteFloats(message, {0, 0, 0, 1});
         message.WriteBits(4, 32);
     }},
    {"StringOnTrigger", "String", "ActObject Target\n    TriggerEvent open",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(794, 16);
         message.WriteBits(1, 16);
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
         message.WriteString("fire");
         message.WriteBits(3, 32);
         message.WriteBits(1, 8);
         message.WriteObject(g_pServer->FindObjects("Target").at(0));
         message.WritePosition({1, 2, 3});
     }},
    {"SpecialFX", "OtherFire", "FxName Fire\n    WaveRealityOption none\n    WaveRealityOptionEnd F",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(10002, 16);
         WriteStrings(message, {"none", "E", "fire"});
         message.WriteBits(1, 32);
         message.WriteObject({});
     }},
    {"CStageLight", "Light", "Index 70000\n    MaxRadius 50",
     [](MessageWriter& message, HOBJECT) {
         message.WriteBits(350, 16);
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
         WriteNumbers(message, 16, {0xFC01, 0xFFFF});
         WriteFloats(message, {15, 15, 15, 15, 10, 10, 10, 10, 0.7f, 1, 0.99f, 40, 10, 10, 0.5f, 1.33f, 0});
         WriteStrings(message, {"Tex\\Water\\Wa01\\Wa0001.dtx", "sky", ""});
         WriteNumbers(message, 16, {32767, 16, 0});
         WriteNumbers(message, 1, {0, 0, 1, 1, 0, 0});
         WriteNumbers(message, 8, {1, 50, 10, 30, 20, 0});
         for (int modifier = 0; modifier < 4; ++modifier) {
             message.WriteFloat(0);
             WriteNumbers(message, 16, {0, 0, 0, 0, 0});
         }
         message.WriteObject({});
         message.WriteBits(1, 8);
     }},
};

struct Scenery : LevelFixture {};

TEST_F(Scenery, IsDescribedToClients) {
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
        ASSERT_EQ(sent->bitCount, expected.BitCount());
        std::vector<std::byte> bytes(sent->bytes.size());
        expected.Reader().ReadRaw(bytes.data(), sent->bitCount);
        EXPECT_EQ(sent->bytes, bytes);
    }
}

}  // namespace
