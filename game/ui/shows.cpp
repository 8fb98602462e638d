#include "game/ui/shows.h"
#include "engine/motion/animator.h"
#include "engine/motion/tweens.h"
#include "engine/ui/controls.h"
#include "game/core/sound_manager.h"
#include "game/data/tables/localization.h"
#include "game/data/tables/number_text.h"
#include "game/framework/event_bus.h"
#include "game/ui/names.h"

// The words before and after a mark; the second part is empty without it.
static std::pair<std::string, std::string> Split(std::string_view words, std::string_view mark) {
    const std::size_t at = words.find(mark);
    if (at == words.npos) return {std::string(words), ""};
    return {std::string(words.substr(0, at)), std::string(words.substr(at + mark.size()))};
}

void Shows::Awake() {
    if (!chosen.empty()) gameObject.Get<Toggle>()->onChange.Add(this, [this](bool isOn) { Choose(isOn); });
}

void Shows::ShowFacts() {
    bool changed = !std::exchange(isFresh, true) || edition != Localization::Edition();
    for (Fact& each : facts) changed |= each.Update();
    edition = Localization::Edition();
    if (changed) Apply();
}

void Shows::Apply() {
    if (!when.empty()) gameObject.SetActive(Holds(when));
    if (!gameObject.IsActiveSelf()) return;
    if (!text.empty() || !with.empty()) ShowText();
    if (!picture.empty()) {
        const auto image = gameObject.Get<Image>();
        image->sprite = Pick(picture, usualPicture, image->sprite).As<std::string>();
    }
    if (!color.empty()) {
        const auto graphic = gameObject.Get<Graphic>();
        Value now;
        Write(now, graphic->color);
        graphic->color = Pick(color, usualColor, now).As<Color>();
    }
    if (!share.empty()) ShowShare();
    if (!usable.empty()) gameObject.Get<Button>()->interactable = Holds(usable);
    if (!chosen.empty()) gameObject.Get<Toggle>()->Set(Holds(chosen), true);
    if (!pale.empty()) gameObject.Get<CanvasGroup>()->alpha = Holds(pale) ? 0.4f : 1;
    ShowMotion();
}

Fact& Shows::Know(const std::string& name) {
    for (Fact& each : facts)
        if (each.name == name) return each;
    return facts.emplace_back(gameObject, name);
}

static bool IsSomething(const Value& fact) {
    if (const auto* text = fact.Get<std::string>()) return !text->empty();
    if (const auto* flag = fact.Get<bool>()) return *flag;
    return fact.As<double>() != 0;
}

bool Shows::Holds(std::string_view condition) {
    if (condition.starts_with('!')) return !Holds(condition.substr(1));
    const auto [name, wanted] = Split(condition, "=");
    if (condition.size() == name.size()) return IsSomething(Know(name).value);
    return Know(name).Word() == Fill(wanted).As<std::string>();
}

Value Shows::Fill(const std::string& words) {
    std::string filled;
    for (std::size_t at = 0; at < words.size();) {
        const std::size_t open = std::min(words.find('{', at), words.size()), close = words.find('}', open);
        filled += words.substr(at, open - at);
        if (close == words.npos) break;
        const Fact& fact = Know(words.substr(open + 1, close - open - 1));
        if (open == 0 && close + 1 == words.size() && fact.value.Get<Value::List>()) return fact.value;  // a colour
        filled += fact.Word();
        at = close + 1;
    }
    return filled;
}

// The asset's name, or while its condition does not hold, what the prefab had there.
Value Shows::Pick(const std::string& words, std::optional<Value>& usual, const Value& now) {
    if (!usual) usual = now;
    const auto [name, condition] = Split(words, " when ");
    return condition.empty() || Holds(condition) ? Fill(name) : *usual;
}

static std::string Written(const Fact& fact, const std::string& look) {
    const auto number = [&] { return fact.value.As<double>(); };
    if (look == "time") return TimeText(static_cast<std::int64_t>(number()));
    if (look == "percent") return PercentText(number());
    if (look == "bonus") return BonusText(NumberText(number()));
    if (look == "bonus percent") return BonusText(PercentText(number()));
    if (!look.empty()) ThrowBadData("nothing is written as " + look);
    const bool isNumber = fact.value.Get<std::int64_t>() || fact.value.Get<double>();
    return isNumber ? NumberText(number()) : fact.Word();
}

void Shows::ShowText() {
    std::vector<std::string> values;
    for (const std::string& each : with) {
        const auto [name, look] = Split(each, " as ");
        values.push_back(Written(Know(name), look));
    }
    const std::string key = Fill(text).As<std::string>();
    if (!key.empty() && Localization::Get(key).empty()) ThrowBadData("there is no text " + key);
    const std::string first = values.empty() ? "" : values[0];
    gameObject.Get<Text>()->text = key.empty() ? first : Localization::FillWith(key, values);
}

void Shows::ShowShare() {
    const auto [done, target] = Split(share, "/");
    const auto number = [&](const std::string& name) { return Know(name).value.As<float>(); };
    const float whole = target.empty() ? 1 : number(target), part = whole > 0 ? number(done) / whole : 0;
    if (const auto slider = gameObject.Get<Slider>()) slider->Set(glm::mix(slider->min, slider->max, part));
    else gameObject.Get<Image>()->fillAmount = part;
}

void Shows::ShowMotion() {
    const auto animator = gameObject.Get<Animator>();
    if (!animator) return;
    for (const Clip& clip : animator->AllClips())
        for (const std::string& name : {clip.during, clip.speedBy})
            if (!name.empty()) {
                const Value& now = Know(name).value;
                animator->SetFloat(name, now.Get<bool>() ? *now.Get<bool>() : now.As<float>());
            }
}

void Shows::Choose(bool isOn) {
    const bool isNegated = chosen.starts_with('!');
    const auto [name, wanted] = Split(std::string_view(chosen).substr(isNegated), "=");
    if (wanted.empty()) Know(name).Set(isOn != isNegated);
    else Know(name).Set(Fill(wanted));
    isFresh = false;  // a finger on the chosen one has switched it off
}

void Row::ShowFacts() {
    if (!of.empty() && !std::exchange(isBound, true)) record.emplace(*gameObject.Parent(), of);  // complains only once
    Scope::ShowFacts();
}

Scope::Source Row::StandsFor() const {
    if (list) return list->Entries()->Entry(index);
    return record ? record->Entry(std::max(index, 0)) : Source();
}

std::size_t CellList::Count() {
    if (!std::exchange(isBound, true)) entries.emplace(gameObject, of);
    return entries ? entries->Count() : 0;
}

Row& CellList::AddCell(GameObject& parent, int index) {
    GameObject& made = parent.AddChild(std::to_string(index));
    Row& row = made.Add<Row>();
    row.list = this;
    row.index = index;
    ApplyPrefab(made, cell);
    return row;
}

void Rows::ShowFacts() {
    if (!gameObject.IsActive()) return;
    const std::size_t count = Count(), before = std::exchange(shown, count);
    if (cells.size() < count) cells.resize(count);
    for (std::size_t i = 0; i < count; ++i)
        if (!cells[i]) cells[i] = AddCell(gameObject, static_cast<int>(i));
    for (std::size_t i = count; i < before; ++i)
        if (cells[i]) cells[i]->gameObject.SetActive(false);
    const std::size_t firstNew = areNew ? 0 : before;
    for (std::size_t i = 0; i < count; ++i) {
        GameObject& each = cells[i]->gameObject;
        if (i >= before) each.SetActive(true);
        if (popIn > 0 && i >= firstNew) PopIn(each, i - firstNew, count - firstNew);
        cells[i]->ShowFacts();
    }
    areNew = false;
}

void Rows::PopIn(GameObject& cell, std::size_t place, std::size_t count) {
    constexpr std::size_t most = 20;  // more of them come faster, so that nobody waits longer
    const float start = popIn * static_cast<float>(place * most) / static_cast<float>(std::max(count, most));
    Tweens::Kill(cell);
    cell.transform.localScale = Vec3(0);
    Tweens::Start(cell)
        .Unscaled()
        .Interval(start)
        .Callback([] { SoundManager::PlaySound(Sounds::cell); })
        .Append(ScaleTo(cell, 1).In(0.28f).With(Ease::OutBack));
}

void Screen::Animate() {
    if (!Around()) ShowFacts();
}

void Screen::ShowFacts() {
    const auto own = gameObject.Get<Shows>();
    if (own && !gameObject.IsActive()) own->ShowFacts();  // it may be time to be seen
    if (!gameObject.IsActive()) return;
    const int before = std::exchange(edition, Localization::Edition());
    for (const auto& each : works)
        if (std::exchange(each->isDue, false) || edition != before) each->code();
    Guard(this, "Refresh", [this] { Refresh(); });
    Scope::ShowFacts();
}

void Screen::Watch(const std::vector<std::string>& events, std::function<void()> code) {
    const auto work = works.emplace_back(std::make_shared<Work>(std::move(code)));
    for (const std::string& each : events) EventBus::Listen(this, each, [work](BusEvent&) { work->isDue = true; });
}
