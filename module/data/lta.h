// Tables as bracketed text: lists in parentheses, whose elements are words, quoted texts and further lists.
//
//     (Sound (SoundName "door open") (Volume 0.5))
//
// A list that begins with a text has that as its key. What follows are its values, counted from 1.
#pragma once

#include <deque>
#include <span>
#include <string>
#include <string_view>
#include <vector>

class DataStream;

/// A text or a list. It is good as long as its document.
class CLTAElement {
public:
    bool IsList() const { return m_bList; }
    std::span<const CLTAElement> Elements() const { return m_Elements; }  ///< of a list
    std::string_view Text() const { return m_Text; }                      ///< empty for a list
    int Line() const { return m_nLine; }                                  ///< where it begins; the first one is 1

    std::string_view Key() const { return m_Elements.empty() ? std::string_view() : m_Elements.front().m_Text; }
    int ValueCount() const { return m_Elements.empty() ? 0 : static_cast<int>(m_Elements.size()) - 1; }
    const CLTAElement* Value(int number) const;  ///< null unless a text stands at that place

private:
    friend class LTAParser;

    std::string_view m_Text;
    std::span<const CLTAElement> m_Elements;
    int m_nLine = 1;
    bool m_bList = false;
};

/// What is wrong with the brackets and quotes of a text. It has been read nevertheless, as well as it went.
struct LTAProblem {
    int m_nLine = 0;
    std::string m_Text;
    bool m_bSpreads = true;  ///< what follows may have been read in a wrong way, too
};

class CLTADocument {
public:
    CLTADocument() = default;
    CLTADocument(CLTADocument&&) = default;
    CLTADocument& operator=(CLTADocument&&) = default;

    const CLTAElement& Root() const { return m_Root; }  ///< the list of all that stands in no brackets
    const std::vector<LTAProblem>& Problems() const { return m_Problems; }
    void Complain(int line, std::string_view text, bool spreads = true) {
        m_Problems.push_back({line, std::string(text), spreads});
    }

private:
    friend class LTAParser;

    std::vector<char> m_Text;
    std::deque<std::vector<CLTAElement>> m_Lists;
    CLTAElement m_Root;
    std::vector<LTAProblem> m_Problems;
};

// Both leave the document alone when they answer false: the brackets are nested too deep, or the file isn't packed, or
// with another key.
bool ParseLTAText(std::string_view text, CLTADocument& out);
bool ParseLTAStream(DataStream& stream, bool packed, CLTADocument& out);

/// All lists with that key, whatever its letter case, from the list itself down to the innermost ones.
std::vector<const CLTAElement*> FindLTALists(const CLTAElement& list, std::string_view key);
/// The lists with exactly that key that stand directly in a list.
std::vector<const CLTAElement*> CollectLTAChildren(const CLTAElement& list, std::string_view key);
const CLTAElement* FindLTAChild(const CLTAElement& list, std::string_view key);  ///< the first of them, or null
