/*
 * Packs text and unpacks it again, with and without a key, and checks the exact bits, the size
 * gained and what is left of damaged data. The last test covers the blanking of comments.
 */
#include "tools/pack_tables/pack.h"

#include <gtest/gtest.h>
#include <random>

namespace {

std::vector<std::byte> Bytes(std::initializer_list<int> values) {
    std::vector<std::byte> bytes;
    for (const int value : values) bytes.push_back(static_cast<std::byte>(value));
    return bytes;
}

const PackKey kKey = ParsePackKey("5b1e93c4a07f26d8813ae64dc9527fb0");

TEST(PackedText, HasTheAgreedBits) {
    // 32 zeros; 1 and "A"; 0, place 1 and length 2 + 1; 0 and place 0 for the end.
    const std::vector<std::byte> packed = Bytes({0, 0, 0, 0, 0x05, 0x01, 0x20, 0x02, 0, 0});
    EXPECT_EQ(UnpackText(packed, {}), "AAAA");
    EXPECT_EQ(PackText("AAAA", {}), packed);

    std::vector<std::byte> scrambled = packed;
    // The key is laid over the packed bytes with XOR, one key byte for one packed byte.
    for (std::size_t i = 0; i < scrambled.size(); ++i) scrambled[i] ^= std::byte{kKey[i]};
    EXPECT_EQ(PackText("AAAA", kKey), scrambled);
}

TEST(PackedText, ComesBackWhole) {
    std::mt19937 random(5);
    std::string noise, words;
    for (int i = 0; i < 9000; ++i) noise += static_cast<char>(random());
    for (int i = 0; i < 3000; ++i) words += "(Weapon (WeaponIndex " + std::to_string(random() % 300) + "))\n";
    for (const std::string& text : {std::string(), std::string("a"), std::string(20000, 'x'), noise, words}) {
        const std::vector<std::byte> packed = PackText(text, kKey);
        EXPECT_TRUE(UnpackText(packed, kKey) == text);
        EXPECT_FALSE(UnpackText(packed, ParsePackKey("00")));
    }
    EXPECT_LT(PackText(words, kKey).size(), words.size() / 3);
}

TEST(PackedText, EndsWhereTheDataIsDamaged) {
    const std::vector<std::byte> packed = PackText("(Sound (SoundName door))(Sound (SoundName bell))", {});
    // Without the last 8 bytes the end mark is gone, yet the text unpacked up to there is still
    // given back.
    const std::span start = std::span(packed).first(packed.size() - 8);
    EXPECT_TRUE(UnpackText(start, {}).value().starts_with("(Sound (SoundName door))"));
    // Three bytes are fewer than the 32 zero bits at the start, so there is no text at all.
    EXPECT_FALSE(UnpackText(Bytes({0, 0, 0}), {}));
}

// Blanks replace a comment one for one, so lines and columns keep their numbers; a # between
// quotes starts no comment.
TEST(BlankComments, KeepsLinesAndQuotes) { EXPECT_EQ(BlankComments("a # \"b\"\n\"#\" c#d"), "a      \n\"#\" c  "); }

}  // namespace
