#include "game/data/tables/localization.h"
#include "engine/base/assets.h"
#include "engine/base/log.h"
#include "engine/picture/glyphs.h"

#include <sstream>

static const std::string defaultLanguage = "English";
static const std::string missing = "TODO";  // stands where a translation is still to come

void Localization::SetUp(const std::string& ofSystem) {
    systemLanguage = ofSystem;
    Load(systemLanguage);
    const bool hasIt = languages.contains(systemLanguage);
    if (!hasIt && systemLanguage.starts_with("Chinese")) Load("ChineseSimplified");  // readers of one know the other
    if (language.empty()) Load(defaultLanguage);
}

void Localization::Reload() {
    if (!language.empty()) Load(std::string(language));
}

std::string Localization::Get(const std::string& key) {
    const std::string* text = Service<Localization>().texts.Find(key);
    return text ? *text : "";
}

// Takes {}, {0}, {1} … and nothing else, since a text may come from a server.
static std::string Insert(const std::string& text, const std::vector<std::string>& values) {
    std::string filled;
    std::size_t next = 0;
    for (std::size_t i = 0; i < text.size(); ++i) {
        const std::size_t end = text[i] == '{' ? text.find('}', i) : text.npos;
        const bool isNumbered = end == i + 2 && text[i + 1] >= '0' && text[i + 1] <= '9';
        const std::size_t place = isNumbered ? text[i + 1] - '0' : end == i + 1 ? next++ : values.size();
        if (place >= values.size()) {
            filled += text[i];
            continue;
        }
        filled += values[place];
        i = end;
    }
    return filled;
}

std::string Localization::FillWith(const std::string& key, const std::vector<std::string>& values) {
    const std::string one = !values.empty() && values[0] == "1" ? Get(key + "_one") : "";
    return Insert(one.empty() ? Get(key) : one, values);
}

static std::vector<std::string> Files() {
    std::istringstream manifest(Service<Assets>().LoadText("texts/manifest.txt"));
    std::vector<std::string> files;
    for (std::string name; manifest >> name;) files.push_back("texts/" + name + ".json");
    return files;
}

std::string Localization::FromChinese(const std::string& text) {
    std::string found = text;
    for (const std::string& file : Files())
        ForEach(Service<Assets>().Load(file), {file}, [&](const std::string& key, const Value& row, const Place&) {
            const auto* cells = row.Get<Value::Map>();
            const Value* chinese = cells ? cells->Find("ChineseSimplified") : nullptr;
            if (found == text && chinese && !chinese->IsNull() && chinese->As<std::string>() == text) found = Get(key);
        });
    return found;
}

void Localization::SetLanguage(const std::string& name) {
    Localization& all = Service<Localization>();
    if (name == all.language) return;
    if (all.languages.contains(name)) all.Load(std::string(name));
    else if (all.languages.contains(defaultLanguage)) all.Load(defaultLanguage);
}

const std::string& Localization::ShownLanguage() {
    return get_Languages().contains(get_Language()) ? get_Language() : defaultLanguage;
}

void Localization::Load(const std::string& name) {
    languages.clear();
    texts.Clear();
    ++edition;
    Guard(nullptr, "texts", [&] {
        for (const std::string& file : Files())
            Guard(nullptr, "texts", [&] { AddTexts(Service<Assets>().Load(file), file, name); });
    });
    std::string& ahead = Service<Glyphs>().ahead;
    ahead.clear();
    for (const auto& [key, text] : texts) ahead += text;
}

// The header of a language's column, or of the default one. A header may hold several names: "German|de".
std::string Localization::FindColumn(const Value& row, const std::string& name) {
    std::string found;
    ForEach(row, {"texts"}, [&](const std::string& header, const Value&, const Place&) {
        for (const Value& part : SplitText(header, '|')) {
            const std::string each = part.As<std::string>();
            if (each.empty() || each[0] < 'A' || each[0] > 'Z') continue;  // a short code
            languages.insert(each);
            if (each == name || (each == defaultLanguage && found.empty())) found = header;
        }
    });
    return found;
}

void Localization::AddTexts(const Value& rows, const std::string& file, const std::string& name) {
    ForEach(rows, {file}, [&](const std::string& key, const Value& row, const Place&) {
        const auto* cells = row.Get<Value::Map>();
        const std::string column = cells ? FindColumn(row, name) : "";
        if (column.empty()) ThrowBadData("expected its text by language");
        language = name;
        const auto read = [&](const std::string& header) {
            const Value* cell = cells->Find(header);
            return cell && !cell->IsNull() ? cell->As<std::string>() : "";
        };
        std::string text = read(column);
        if (text.empty() || text == missing) text = read(defaultLanguage);
        texts[key] = text;
    });
}
