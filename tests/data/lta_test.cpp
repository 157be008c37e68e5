/*
 * Parses LTA text into a tree and checks the tree, the reported problems and the search by key.
 * Show turns a tree into text and Parse adds the line of each problem behind it, so one string
 * tells the whole result.
 */
#include "data/lta.h"

#include <gtest/gtest.h>

namespace {

/// The tree with quotes around all texts, and the problems behind it.
std::string Show(const CLTAElement& element) {
    if (!element.IsList()) return "'" + std::string(element.Text()) + "'";
    std::string text = "(";
    for (const CLTAElement& child : element.Elements()) text += Show(child);
    return text + ")";
}

std::string Parse(std::string_view text) {
    CLTADocument document;
    if (!ParseLTAText(text, document)) return "failed";
    std::string result = Show(document.Root());
    for (const LTAProblem& problem : document.Problems()) result += " " + std::to_string(problem.m_nLine);
    return result;
}

TEST(LTA, ReadsWordsQuotesAndLists) {
    const std::pair<std::string, std::string> cases[] = {
        {"(A (B 1 2) \"two words\")", "(('A'('B''1''2')'two words'))"},
        {"a(b)\"c\"d e\t\r\nf", "('a'('b')'c''d''e''f')"},
        {"(a \"\" (b\xA0"
         "c))",
         "(('a'''('b\xA0"
         "c')))"},
        {"(a (b 1)\n(c 2", "(('a'('b''1')('c''2'))) 2 1"},  // closed by the end
        {"(a)\n)(b)", "(('a')('b')) 2"},
        {"\n(a \"b", "(('a''b')) 2 2"},
        {"(a \"b)\n(c \"d\")", "(('a''b)\n(c ''d'')')) 1 1"},  // the first quote misses its end
        {"", "()"},
    };
    for (const auto& [text, tree] : cases) EXPECT_EQ(Parse(text), tree);
    // A word holds 1023 characters; the rest is dropped and reported.
    EXPECT_EQ(Parse("(" + std::string(2000, 'x') + " y)"), "(('" + std::string(1023, 'x') + "''y')) 1");
}

TEST(LTA, RefusesWhatIsNestedTooDeep) {
    CLTADocument document;
    EXPECT_TRUE(ParseLTAText(std::string(1023, '(') + "a" + std::string(1023, ')'), document));
    EXPECT_EQ(FindLTALists(document.Root(), "A").size(), 1u);
    // 1023 levels are accepted and 1024 refused, after which the document still has its former
    // tree.
    EXPECT_FALSE(ParseLTAText(std::string(1024, '('), document));
    EXPECT_EQ(FindLTALists(document.Root(), "A").size(), 1u);
}

TEST(LTA, FindsListsByTheirKey) {
    CLTADocument document;
    ASSERT_TRUE(ParseLTAText("(Item 1 (Name x) () (name y) (ITEM 2))\n(Other (item 3)) (Item 4)", document));
    std::string values;
    // This search ignores case and goes into nested lists, while CollectLTAChildren below finds
    // just the two at the top.
    for (const CLTAElement* item : FindLTALists(document.Root(), "item")) values += item->Value(1)->Text();
    EXPECT_EQ(values, "1234");

    const CLTAElement& first = *FindLTALists(document.Root(), "Item").front();
    // FindLTAChild goes by exact case, so (Name x) is passed over.
    EXPECT_EQ(FindLTAChild(first, "name")->Value(1)->Text(), "y");
    EXPECT_EQ(FindLTAChild(first, "NAME"), nullptr);
    EXPECT_EQ(CollectLTAChildren(document.Root(), "Item").size(), 2u);
    EXPECT_EQ(first.Value(2), nullptr);  // a list is no value
    EXPECT_EQ(first.Value(9), nullptr);
    EXPECT_EQ(document.Root().Elements().back().Line(), 2);
}

}  // namespace
