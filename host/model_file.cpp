/*
 * Reads a model's animations, keys, sockets and nodes from text, one line at a time. ParseLine
 * chooses a method by the first word, and each adds to the same ModelData. Order matters for keys
 * alone: they belong to the last animation above them.
 */
#include "host/model_file.h"

#include "host/text_file.h"

#include <algorithm>

namespace host {

namespace {

class ModelParser {
public:
    ModelParser(std::string_view text, std::string_view fileName) : m_File(text, fileName) {}

    // Moves the model out at the end, so it can be called only once for each parser.
    ModelData Parse() {
        for (const TextLine& line : m_File.lines) ParseLine(line);
        for (ModelAnimation& animation : m_Model.animations) {
            // Keys may stand in any order in the text. Those with the same time keep the order of
            // their lines, which a plain sort wouldn't promise.
            std::ranges::stable_sort(animation.keys, {}, &ModelKey::time);
        }
        return std::move(m_Model);
    }

private:
    void ParseLine(const TextLine& line) {
        const std::string& kind = line.words[0];
        if (kind == "animation") return ParseAnimation(line);
        if (kind == "key") return ParseKey(line);
        if (kind == "socket") return ParseSocket(line);
        if (kind == "node") return ParseNode(line);
        m_File.Fail(line, "\"" + kind + "\" is neither animation, key, socket nor node");
    }

    void ParseAnimation(const TextLine& line) {
        m_File.ExpectWords(line, 6, "animation NAME MILLISECONDS  X Y Z");
        const std::int32_t length = m_File.Int(line, line.words[2]);
        // With zero and less refused, the cast to unsigned below keeps the value.
        if (length <= 0) m_File.Fail(line, "an animation must last at least a millisecond");
        m_Model.animations.push_back({line.words[1], static_cast<std::uint32_t>(length), m_File.Vector(line, 3), {}});
    }

    void ParseKey(const TextLine& line) {
        if (line.words.size() < 3) m_File.Fail(line, "expected: key NAME MILLISECONDS...");
        if (m_Model.animations.empty()) m_File.Fail(line, "a key belongs below its animation");
        ModelAnimation& animation = m_Model.animations.back();
        for (std::size_t i = 2; i < line.words.size(); ++i) {
            const std::int32_t time = m_File.Int(line, line.words[i]);
            // Both ends belong to the animation: with a length of 1000, the times 0 and 1000 pass,
            // -1 and 1001 fail.
            if (time < 0 || static_cast<std::uint32_t>(time) > animation.length) {
                m_File.Fail(line, "key time " + line.words[i] + " lies outside animation \"" + animation.name + "\"");
            }
            // Each time makes a key of its own, so "key step 100 400" adds two with the name step.
            animation.keys.push_back({line.words[1], static_cast<std::uint32_t>(time)});
        }
    }

    void ParseSocket(const TextLine& line) {
        m_File.ExpectWords(line, 2, "socket NAME");
        m_Model.sockets.push_back(line.words[1]);
    }

    void ParseNode(const TextLine& line) {
        // The two vectors can be left out, but only together: a node has two words or eight.
        if (line.words.size() == 2) {
            m_Model.nodes.push_back({line.words[1], {}, {}});
            return;
        }
        m_File.ExpectWords(line, 8, "node NAME  X Y Z  X Y Z");
        m_Model.nodes.push_back({line.words[1], m_File.Vector(line, 2), m_File.Vector(line, 5)});
    }

    TextFile m_File;
    ModelData m_Model;
};

}  // namespace

ModelData ParseModel(std::string_view text, std::string_view fileName) { return ModelParser(text, fileName).Parse(); }

}  // namespace host
