/*
 * Turns bracketed text into a tree of elements and searches that tree by key. The parser walks the
 * text once, collects elements in one row and folds the end of the row into a list at each closing
 * bracket; what is left at the end becomes the root. Elements own nothing: their texts are views
 * into the document's copy of the text, their lists are spans into its m_Lists. Faulty brackets
 * and quotes are noted as problems and reading goes on; only nesting that is too deep makes it
 * fail.
 */
#include "data/lta.h"

#include "data/text_values.h"

#include <algorithm>

namespace {

constexpr std::size_t kDeepestLevel = 1023;
constexpr std::size_t kLongestText = 1023;
constexpr std::string_view kBlanks = " \t\n\r";
constexpr std::string_view kWordEnds = " \t\n\r()\"";

// Goes depth first, so an outer list comes before those inside it, and a match is itself searched
// further. Lists without a key never match, not even an empty key.
void AddLists(const CLTAElement& list, std::string_view key, std::vector<const CLTAElement*>& found) {
    if (!list.IsList()) return;
    if (!list.Key().empty() && EqualIgnoringCase(list.Key(), key)) found.push_back(&list);
    for (const CLTAElement& element : list.Elements()) AddLists(element, key, found);
}

}  // namespace

/// Keeps the elements whose list is still open in one row. A closing bracket takes those of its list out of it, and
/// puts the list in their place.
class LTAParser {
public:
    // The text is copied first because the views must point into the document. Moving a vector
    // leaves its characters in place, so the views survive the move into out; a std::string may
    // hold a short text inside itself.
    explicit LTAParser(std::string_view text) { m_Document.m_Text.assign(text.begin(), text.end()); }

    bool Parse(CLTADocument& out) {
        m_Rest = {m_Document.m_Text.data(), m_Document.m_Text.size()};
        m_Levels.push_back({0, 1});
        while (SkipBlanks()) {
            const char c = m_Rest.front();
            if (c == '(') {
                // The root counts as a level, so 1023 open brackets pass and the 1024th fails,
                // with out still untouched.
                if (m_Levels.size() > kDeepestLevel) return false;
                m_Levels.push_back({m_Pending.size(), m_nLine});
                Advance(1);
            } else if (c == ')') {
                Advance(1);
                if (m_Levels.size() > 1)
                    m_Pending.push_back(CloseLevel());
                else
                    m_Document.Complain(m_nLine, "a bracket is closed that was never opened", false);
            } else if (c == '"') {
                ReadQuoted();
            } else {
                // The character here is no blank, bracket or quote, so the length is at least 1
                // and the loop moves on.
                ReadText(std::min(m_Rest.find_first_of(kWordEnds), m_Rest.size()));
            }
        }
        // Innermost first, so that each unclosed list becomes an element of the one around it.
        while (m_Levels.size() > 1) {
            CLTAElement list = CloseLevel();
            Complain(list.m_nLine, "the bracket of \"" + std::string(list.Key()) + "\" is never closed");
            m_Pending.push_back(list);
        }
        m_Document.m_Root = CloseLevel();
        out = std::move(m_Document);
        return true;
    }

private:
    struct Level {
        std::size_t start;  ///< in the row
        int line;
    };

    void Complain(int line, std::string_view text) { m_Document.Complain(line, text); }

    void Advance(std::size_t length) {
        m_nLine +=
            static_cast<int>(std::count(m_Rest.begin(), m_Rest.begin() + static_cast<std::ptrdiff_t>(length), '\n'));
        m_Rest.remove_prefix(length);
    }

    /// False at the end.
    bool SkipBlanks() {
        Advance(std::min(m_Rest.find_first_not_of(kBlanks), m_Rest.size()));
        return !m_Rest.empty();
    }

    void ReadText(std::size_t length) {
        CLTAElement& element = m_Pending.emplace_back();
        element.m_Text = m_Rest.substr(0, std::min(length, kLongestText));
        element.m_nLine = m_nLine;
        // Of 1030 characters the first 1023 are kept, but all 1030 are skipped, so what follows is
        // read correctly.
        if (length > kLongestText) m_Document.Complain(m_nLine, "a text is too long and was cut", false);
        Advance(length);
    }

    void ReadQuoted() {
        const int line = m_nLine;
        Advance(1);
        const std::size_t end = m_Rest.find('"');
        ReadText(std::min(end, m_Rest.size()));
        // A missing quote makes its text run on to the next one, and from there inside and outside
        // are swapped. The fault shows only at the end of the text, so the first quoted text that
        // crossed a line is remembered as the likelier place.
        if (m_nLongQuote == 0 && m_nLine != line) m_nLongQuote = line;
        if (end == m_Rest.npos)
            Complain(m_nLongQuote > 0 ? m_nLongQuote : line, "a double quote is never closed");
        else
            Advance(1);
    }

    // For (A (B 1)) the row holds A, B and 1 at the first closing bracket, and the inner level
    // starts at 1. B and 1 move into m_Lists, the caller appends their list, and the row is A and
    // that list.
    CLTAElement CloseLevel() {
        const Level level = m_Levels.back();
        m_Levels.pop_back();
        const auto first = m_Pending.begin() + static_cast<std::ptrdiff_t>(level.start);
        CLTAElement list;
        list.m_bList = true;
        list.m_nLine = level.line;
        list.m_Elements = m_Document.m_Lists.emplace_back(first, m_Pending.end());
        m_Pending.erase(first, m_Pending.end());
        return list;
    }

    CLTADocument m_Document;
    std::string_view m_Rest;
    int m_nLine = 1;
    int m_nLongQuote = 0;  ///< line of the first quoted text that doesn't end there: mostly its end is missing
    std::vector<CLTAElement> m_Pending;
    std::vector<Level> m_Levels;
};

const CLTAElement* CLTAElement::Value(int number) const {
    if (number < 1 || number > ValueCount()) return nullptr;
    // The key is element 0, so the number of a value is also its index.
    const CLTAElement& element = m_Elements[static_cast<std::size_t>(number)];
    return element.IsList() ? nullptr : &element;
}

bool ParseLTAText(std::string_view text, CLTADocument& out) { return LTAParser(text).Parse(out); }

std::vector<const CLTAElement*> FindLTALists(const CLTAElement& list, std::string_view key) {
    std::vector<const CLTAElement*> found;
    AddLists(list, key, found);
    return found;
}

std::vector<const CLTAElement*> CollectLTAChildren(const CLTAElement& list, std::string_view key) {
    std::vector<const CLTAElement*> found;
    for (const CLTAElement& element : list.Elements()) {
        // An empty list has an empty key, and without the middle test it would match when an empty
        // key is asked for.
        if (element.IsList() && !element.Elements().empty() && element.Key() == key) found.push_back(&element);
    }
    return found;
}

const CLTAElement* FindLTAChild(const CLTAElement& list, std::string_view key) {
    for (const CLTAElement& element : list.Elements()) {
        if (element.IsList() && !element.Elements().empty() && element.Key() == key) return &element;
    }
    return nullptr;
}
