/*
 * Packs a text into a stream of bits in which a letter stands as itself or, where the text
 * repeats, as a place in a sliding window and a length. PackText walks through the text, asks
 * Finder for the longest earlier match, writes the result with BitWriter and then adds the passed
 * places to Finder. The finished bytes are scrambled last.
 */
#include "tools/pack_tables/pack.h"

#include <algorithm>
#include <unordered_map>

namespace {

constexpr std::size_t kMostTries = 32;  ///< earlier places that are compared for each repetition

class BitWriter {
public:
    // The highest bit of the value goes first, into the lowest free bit of the byte: a 1 and then
    // "A", 01000001, give the bytes 5 and 1.
    void Write(std::uint32_t value, int bits) {
        while (bits-- > 0) {
            if (m_nUsed % 8 == 0) bytes.push_back({});
            bytes.back() |= std::byte(value >> bits & 1) << m_nUsed++ % 8;
        }
    }

    std::vector<std::byte> bytes;

private:
    std::size_t m_nUsed = 0;
};

struct Repetition {
    std::size_t from = 0, length = 0;
};

/// Finds earlier places that begin with the same two letters.
class Finder {
public:
    explicit Finder(std::string_view text) : m_Text(text), m_Previous(text.size()) {}

    Repetition FindLongest(std::size_t at) const {
        Repetition best;
        std::size_t from = Newest(at);
        for (std::size_t tries = 0; tries < kMostTries && from != kNone && at - from < kPackWindow; ++tries) {
            // Place 0 is kept for the end mark, so a match that begins there isn't used.
            const bool isEndMark = WindowPlace(from) == 0;
            const std::size_t length = isEndMark ? 0 : CommonLength(from, at);
            if (length > best.length) best = {from, length};
            from = m_Previous[from];
        }
        return best;
    }

    void Add(std::size_t at) {
        if (at + 1 >= m_Text.size()) return;
        // Must read the newest place before the next line replaces it, or the chain would lead
        // back to itself.
        m_Previous[at] = Newest(at);
        m_Newest[Letters(at)] = at;
    }

    static std::size_t WindowPlace(std::size_t at) { return (at + 1) % kPackWindow; }

private:
    static constexpr std::size_t kNone = static_cast<std::size_t>(-1);

    int Letters(std::size_t at) const {
        return static_cast<unsigned char>(m_Text[at]) << 8 | static_cast<unsigned char>(m_Text[at + 1]);
    }
    std::size_t Newest(std::size_t at) const {
        if (at + 1 >= m_Text.size()) return kNone;
        const auto found = m_Newest.find(Letters(at));
        return found == m_Newest.end() ? kNone : found->second;
    }
    // A match may run into its own copy: in "aaaa" place 0 matches place 1 for 3 letters.
    std::size_t CommonLength(std::size_t from, std::size_t at) const {
        const std::size_t most = std::min(kLongestRepetition, m_Text.size() - at);
        std::size_t length = 0;
        while (length < most && m_Text[from + length] == m_Text[at + length]) ++length;
        return length;
    }

    std::string_view m_Text;
    std::unordered_map<int, std::size_t> m_Newest;
    std::vector<std::size_t> m_Previous;
};

}  // namespace

std::vector<std::byte> PackText(std::string_view text, const PackKey& key) {
    BitWriter out;
    out.Write(0, 32);
    Finder finder(text);
    for (std::size_t at = 0; at < text.size();) {
        const Repetition found = finder.FindLongest(at);
        const std::size_t length = found.length < kShortestRepetition ? 1 : found.length;
        if (length == 1) {
            out.Write(1, 1);
            out.Write(static_cast<unsigned char>(text[at]), 8);
        } else {
            out.Write(0, 1);
            out.Write(static_cast<std::uint32_t>(Finder::WindowPlace(found.from)), 12);
            out.Write(static_cast<std::uint32_t>(length - kShortestRepetition), 4);
        }
        // Letters inside a repetition are added too, but only after the search, or a place would
        // find itself.
        for (std::size_t end = at + length; at < end; ++at) finder.Add(at);
    }
    // A repetition at place 0 ends the text. An empty text makes 32 + 17 = 49 bits, so 7 bytes.
    out.Write(0, 1 + 12 + 4);
    Scramble(out.bytes, key);
    return std::move(out.bytes);
}

std::string BlankComments(std::string text) {
    bool quoted = false, inComment = false;
    // A quote inside a comment doesn't count, and a line break ends a comment but not a quote.
    for (char& c : text) {
        if (c == '\n')
            inComment = false;
        else if (!inComment && c == '"')
            quoted = !quoted;
        else if (!quoted && c == '#')
            inComment = true;
        if (inComment) c = ' ';
    }
    return text;
}
