#include "engine/ui/text_layout.h"
#include "engine/base/utf8.h"
#include "engine/picture/glyphs.h"

#include <unicode/ubrk.h>

#include <algorithm>
#include <limits>

static constexpr float lineHeight = 1.25f;  // em

static bool IsOneOf(std::u32string_view signs, char32_t code) { return signs.find(code) != signs.npos; }
static bool IsChinese(char32_t code) { return code >= 0x2E80; }
static bool Closes(char32_t code) { return IsOneOf(U"、。〉》」』】！），．：；？”’…,.!?:;)", code); }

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
        if (open.size() > 1 && tag == '/' + open.back().first) {
            open.pop_back();
            return true;
        }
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

// Chinese has no spaces between words, so a dictionary has to know where they end.
static std::vector<bool> FindWordEnds(const std::vector<TextLayout::Letter>& letters) {
    std::u16string text;
    for (const auto& each : letters) text += each.code > 0xFFFF ? u' ' : static_cast<char16_t>(each.code);
    UErrorCode error = U_ZERO_ERROR;
    UBreakIterator* words = ubrk_open(UBRK_WORD, "zh", text.data(), static_cast<int>(text.size()), &error);
    if (U_FAILURE(error)) return std::vector<bool>(text.size() + 1, true);
    std::vector<bool> ends(text.size() + 1);
    for (int at = ubrk_first(words); at != UBRK_DONE; at = ubrk_next(words)) ends[at] = true;
    ubrk_close(words);
    return ends;
}

namespace {
// Finds the best ends for the lines of a paragraph that is too long for one.
class LineBreaker {
public:
    LineBreaker(const std::vector<TextLayout::Letter>& letters, float width, const Text& text)
        : letters(letters),
          width(width),
          spacing(text.spacing),
          isCentered(text.align == Text::Align::Center) {}

    // The first letters of its lines.
    std::vector<std::size_t> Break(std::size_t first, std::size_t end) {
        if (wordEnds.empty()) wordEnds = FindWordEnds(letters);
        struct Way {
            float price = std::numeric_limits<float>::infinity();
            std::size_t from = 0;
        };
        std::vector<Way> ways(end - first + 1);  // the cheapest one up to each letter
        ways[0].price = 0;
        for (std::size_t to = first + 1; to <= end; ++to)
            for (std::size_t from = to; from-- > first;) {
                const float length = Length(from, to);
                if (length > width + 0.01f && from + 1 < to) break;
                const float price = ways[from - first].price + PriceOfLine(from, to, end, length);
                if (price < ways[to - first].price) ways[to - first] = {price, from};
            }
        std::vector<std::size_t> starts;
        for (std::size_t at = end; at > first; at = starts.back()) starts.push_back(ways[at - first].from);
        std::ranges::reverse(starts);
        return starts;
    }

    float Length(std::size_t from, std::size_t to) const {  // without the spaces at its end
        while (to > from && letters[to - 1].code == ' ') --to;
        return to == from ? 0 : letters[to - 1].place.x + letters[to - 1].advance - spacing - letters[from].place.x;
    }

private:
    // Few lines count most, then that they are full, or, when they are centred, that they are equal.
    float PriceOfLine(std::size_t from, std::size_t to, std::size_t end, float length) const {
        const float room = 1 - length / width;
        const float price = 100 + (isCentered || to < end ? room * room : 0);
        return price + (to < end ? PriceOfEnd(to) : IsLonely(from, to) ? 10 : 0);
    }

    // A line may end after any Chinese character, best after punctuation, or else a word, but never before a closing mark.
    float PriceOfEnd(std::size_t end) const {
        const char32_t before = letters[end - 1].code, after = letters[end].code;
        if (before == ' ' || before == '-') return 0;
        if (!IsChinese(before) || Closes(after) || after == ' ')
            return 10000;  // only a word that fills a line is broken
        return IsOneOf(U"，。！？；：、", before) ? 0 : wordEnds[end] ? 0.35f : 1;
    }

    bool IsLonely(std::size_t from, std::size_t to) const {  // a single character, apart from punctuation
        const auto isMark = [](const TextLayout::Letter& each) { return Closes(each.code) || each.code == ' '; };
        return IsChinese(letters[from].code) && std::all_of(&letters[from] + 1, &letters[0] + to, isMark);
    }

    const std::vector<TextLayout::Letter>& letters;
    std::vector<bool> wordEnds;  // by the letter behind each
    float width, spacing;
    bool isCentered;
};
}

// Each paragraph as one endless line.
void TextLayout::Measure(const Text& text) {
    Glyphs& glyphs = Service<Glyphs>();
    float pen = 0;
    for (std::size_t i = 0; i < letters.size(); ++i) {
        Letter& letter = letters[i];
        if (pen > 0) pen += glyphs.Kerning(letters[i - 1].code, letter.code) * letter.size;
        letter.place.x = pen;
        if (letter.code == '\n') {
            pen = 0;
            continue;
        }
        const float wider = letter.bold ? 2 * bolder : 0;
        letter.advance = (glyphs.Find(letter.code).advance + wider) * letter.size + text.spacing;
        pen += letter.advance;
    }
}

TextLayout::TextLayout(const Text& text, float fontSize, float width) : letters(ReadTags(text, fontSize)) {
    Measure(text);
    LineBreaker breaker(letters, width, text);
    for (std::size_t first = 0, end = 0; end <= letters.size(); first = ++end) {
        while (end < letters.size() && letters[end].code != '\n') ++end;
        std::vector<std::size_t> starts = {first};
        if (width > 0 && breaker.Length(first, end) > width + 0.01f) starts = breaker.Break(first, end);
        for (const std::size_t each : starts) lines.push_back({each, 0, 0});
    }

    for (std::size_t i = 0; i < lines.size(); ++i) {
        Line& line = lines[i];
        const std::size_t end = i + 1 < lines.size() ? lines[i + 1].first : letters.size();
        line.height = line.first == end ? fontSize * lineHeight : 0;
        const float start = line.first == end ? 0 : letters[line.first].place.x;
        for (std::size_t each = line.first; each < end; ++each) {
            Letter& letter = letters[each];
            letter.line = int(i);
            letter.place.x -= start;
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
