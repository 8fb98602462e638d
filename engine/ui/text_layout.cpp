#include "engine/ui/text_layout.h"
#include "engine/base/utf8.h"
#include "engine/picture/glyphs.h"

static constexpr float lineHeight = 1.25f;  // em

// Chinese has no spaces; a line may end after any of its letters, but does not start with a closing mark.
static bool MayBreak(char32_t before, char32_t after) {
    constexpr std::u32string_view closing = U"、。〉》」』】！），．：；？,.!?:;)";
    return before == ' ' || before == '-' || (before >= 0x2E80 && closing.find(after) == closing.npos);
}

// The letters with their looks, without the tags. What is no known tag stays in the text.
static std::vector<TextLayout::Letter> ReadTags(const Text& text, float fontSize) {
    struct Look {
        float size;
        bool bold = false;
        std::optional<Color> color = {};
    };
    std::vector<std::pair<std::string, Look>> open = {{"", {fontSize}}};  // by tag; the last one counts
    const auto readTag = [&](const std::string& tag) {
        const std::string name = tag.substr(0, tag.find('=')),
                          value = tag.substr(std::min(name.size() + 1, tag.size()));
        if (open.size() > 1 && tag == '/' + open.back().first) return open.pop_back(), true;
        Look look = open.back().second;
        if (name == "b") look.bold = true;
        else if (name == "color") look.color = Value(value.substr(value.starts_with('#'))).As<Color>();
        else if (name == "link") look.color = Text::linkColor;
        else if (name == "size") look.size = Value(value).As<float>() * fontSize / text.size;
        else if (name != "i") return false;
        open.emplace_back(name, look);
        return true;
    };

    std::vector<TextLayout::Letter> letters;
    for (std::size_t at = 0; at < text.text.size();) {
        const std::size_t end = text.text[at] == '<' ? text.text.find('>', at) : std::string::npos;
        if (end != std::string::npos) try {
                if (readTag(text.text.substr(at + 1, end - at - 1))) {
                    at = end + 1;
                    continue;
                }
            } catch (const std::exception&) {  // a value that nobody can read: show it
            }
        const Look& look = open.back().second;
        const std::size_t start = at;
        const char32_t code = NextLetter(text.text, at);
        if (code != '\r') letters.push_back({code, start, 0, look.size, {0, 0}, 0, look.bold, look.color});
    }
    return letters;
}

TextLayout::TextLayout(const Text& text, float fontSize, float width) : letters(ReadTags(text, fontSize)) {
    Glyphs& glyphs = Service<Glyphs>();
    lines = {{0, 0, 0}};
    float pen = 0;
    std::size_t word = 0;  // its first letter
    for (std::size_t i = 0; i < letters.size(); ++i) {
        Letter& letter = letters[i];
        const bool startsLine = i == lines.back().first;
        if (!startsLine) pen += glyphs.Kerning(letters[i - 1].code, letter.code) * letter.size;
        letter.place.x = pen;
        if (letter.code == '\n') {
            lines.push_back({word = i + 1, 0, 0});
            pen = 0;
            continue;
        }
        const float wider = letter.bold ? 2 * bolder : 0;
        letter.advance = (glyphs.Find(letter.code).advance + wider) * letter.size + text.spacing;
        pen += letter.advance;
        if (width > 0 && pen - text.spacing > width + 0.01f && letter.code != ' ' && !startsLine) {
            const std::size_t first = word > lines.back().first ? word : i;  // a word that fills a line is broken
            const float start = letters[first].place.x;
            for (std::size_t each = first; each <= i; ++each) letters[each].place.x -= start;
            lines.push_back({first, 0, 0});
            pen -= start;
        }
        if (i + 1 < letters.size() && MayBreak(letter.code, letters[i + 1].code)) word = i + 1;
    }

    for (std::size_t i = 0; i < lines.size(); ++i) {
        Line& line = lines[i];
        const std::size_t end = i + 1 < lines.size() ? lines[i + 1].first : letters.size();
        line.height = line.first == end ? fontSize * lineHeight : 0;
        for (std::size_t each = line.first; each < end; ++each) {
            Letter& letter = letters[each];
            letter.line = int(i);
            line.height = std::max(line.height, letter.size * lineHeight);
            if (letter.code != ' ' && letter.code != '\n') line.width = letter.place.x + letter.advance - text.spacing;
        }
        size = {std::max(size.x, line.width), size.y + line.height};
    }
}

void TextLayout::Place(const Text& text, Vec2 box, Vec2 pivot) {
    const float sides[] = {0, 0.5f, 1};  // of Left, Center, Right and of Top, Middle, Bottom
    const float side = sides[int(text.align)];
    float top = (1 - pivot.y) * box.y - (box.y - size.y) * sides[int(text.verticalAlign)];
    for (std::size_t i = 0; i < lines.size(); ++i) {
        const Line& line = lines[i];
        const float left = (box.x - line.width) * side - pivot.x * box.x;
        const float foot = top - line.height / 2 - line.height / lineHeight * Glyphs::capitals / 2;
        for (std::size_t each = line.first; each < letters.size() && letters[each].line == int(i); ++each)
            letters[each].place += Vec2(left, foot);
        top -= line.height;
    }
}
