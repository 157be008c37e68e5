/*
 * Holds the parts of reading a record that need no templates: looking up keys, checking how many
 * values there are, converting real numbers and wording complaints. Each lookup also tells the
 * TableReport that its key is expected. FindStrayFields relies on this, so it belongs after all
 * reads of a record.
 */
#include "data/record_reader.h"

#include "shell/globals.h"

#include <algorithm>
#include <numbers>

namespace {

constexpr int kMostComplaints = 20;

void Print(const std::string& text) { g_pServer->Print(PrintLevel::Error, text); }

}  // namespace

void TableReport::Complain(int line, std::string_view text) {
    // Counting goes on after the limit so that the destructor can tell the rest: 25 complaints
    // print 20 lines and "and 5 more".
    if (++m_nComplaints > kMostComplaints) return;
    Print(m_File + ":" + std::to_string(line) + ": " + std::string(text));
}

TableReport::~TableReport() {
    const int more = m_nComplaints - kMostComplaints;
    if (more > 0) Print(m_File + ": and " + std::to_string(more) + " more");
}

void TableReport::FindStrayFields(const CLTAElement& record) {
    // The views come from the element, not from the copy in key, which ends with each pass.
    std::set<std::string_view> seen;
    for (const CLTAElement& element : record.Elements()) {
        const std::string key(element.Key()), text(element.Text());
        // The first element is exempt, because the record's own name stands there without
        // brackets.
        if (!text.empty() && &element != &record.Elements().front())
            Complain(element.Line(), "\"" + text + "\" stands in no brackets: fields look like (Name value)");
        if (key.empty()) continue;
        // Inserting makes an unknown key known, so a misspelt field in hundreds of records is
        // reported as unknown once.
        if (m_Keys.insert(key).second)
            Complain(element.Line(), "\"" + std::string(record.Key()) + "\" has no field \"" + key + "\"");
        else if (!seen.insert(element.Key()).second && !m_Repeated.contains(key))
            Complain(element.Line(), "\"" + key + "\" is set twice");
    }
}

const CLTAElement* RecordReader::Find(std::string_view key) {
    if (!m_pRecord) return nullptr;
    // Expected even if this record lacks it: a field may be left out. Host rows have no report and
    // return before this.
    m_pReport->Expect(key);
    return FindLTAChild(*m_pRecord, key);
}

std::vector<const CLTAElement*> RecordReader::FindAll(std::string_view key) {
    if (!m_pRecord) return {};
    m_pReport->ExpectRepeated(key);
    return CollectLTAChildren(*m_pRecord, key);
}

// The factor comes before the change to radians: 90 with times 2 and degrees gives about 3.14. The
// field is written even when the text is no number; the result only tells the caller to complain.
bool RecordReader::Convert(std::string_view text, float& field, const FieldRule& rule) {
    field = static_cast<float>(ParseReal(text)) * rule.times;
    if (rule.degrees) field = static_cast<float>(field * double{std::numbers::pi_v<float>} / 180);
    return IsNumber(text);
}

/// Fields that share a key complain once: the one that takes its first value.
bool RecordReader::Suits(const CLTAElement& list, const FieldRule& rule) {
    // Too few values for needs only cause a complaint, while a wrong count for exactly also
    // refuses the list. Two values pass with needs 3, but with exactly 3 the field keeps what it
    // had.
    const int count = list.ValueCount();
    const bool isExact = rule.exactly == 0 || count == rule.exactly;
    if (rule.first == 1 && (count < rule.needs || !isExact)) {
        m_pReport->Complain(list.Line(), "\"" + std::string(list.Key()) + "\" needs " +
                                             std::to_string(std::max(rule.needs, rule.exactly)) + " values");
    }
    return isExact;
}

void RecordReader::Complain(const CLTAElement& list, const CLTAElement& value) {
    // A list is named by its key, since that is what the reader of the message finds in the file.
    const std::string_view text = value.IsList() ? value.Key() : value.Text();
    m_pReport->Complain(value.Line(), "\"" + std::string(list.Key()) + "\" can't hold \"" + std::string(text) + "\"");
}

void RecordReader::ComplainOfBlanks(const CLTAElement& list) {
    if (std::ranges::any_of(list.Elements(), &CLTAElement::IsList)) return;  // a bracket is missing, and this was told
    m_pReport->Complain(list.Line(),
                        "\"" + std::string(list.Key()) + "\" holds one text: with blanks it needs double quotes");
}
