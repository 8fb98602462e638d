#include "game/data/tables/sectioned_text.h"

Value SectionedText::Parse(const std::string& text) {
    OrderedMap<std::string, Value::Map> sections;
    Value::Map* section = nullptr;
    for (std::size_t start = 0; start < text.size();) {
        const std::size_t end = std::min(text.find_first_of("\n\r\f\v", start), text.size());
        const std::string line = text.substr(start, end - start);
        start = end + 1;
        const std::size_t equals = line.find('=');
        if (line.empty() || line.find('#') != line.npos) continue;
        if (equals == line.npos) section = &sections[line];
        else if (section) (*section)[line.substr(0, equals)] = line.substr(equals + 1);
    }
    Value::Map result;
    for (auto& [name, entries] : sections) result[name] = std::move(entries);
    return result;
}
