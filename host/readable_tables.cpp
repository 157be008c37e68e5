/*
 * Reads a text table into a document, with its comments blanked before parsing, and fetches fields
 * of a record by key. A missing field gives an empty text.
 */
#include "host/readable_tables.h"

#include "tools/pack_tables/pack.h"

#include <cstdlib>
#include <fstream>
#include <iterator>

namespace host {

CLTADocument ReadReadableTable(const std::filesystem::path& file) {
    std::ifstream stream(file, std::ios::binary);
    CLTADocument table;
    ParseLTAText(BlankComments({std::istreambuf_iterator<char>(stream), {}}), table);
    return table;
}

std::string FieldText(const CLTAElement& record, std::string_view key) {
    const CLTAElement* const field = FindLTAChild(record, key);
    const CLTAElement* const value = field ? field->Value(1) : nullptr;
    return value ? std::string(value->Text()) : "";
}

float FieldNumber(const CLTAElement& record, std::string_view key) {
    // Takes the number at the start of the text: "12cm" gives 12, and a missing field or one
    // without a number gives 0.
    return std::strtof(FieldText(record, key).c_str(), nullptr);
}

}  // namespace host
