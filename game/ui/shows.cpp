#include "game/ui/shows.h"
#include "engine/scene/prefab.h"
#include "engine/ui/controls.h"
#include "game/data/tables/localization.h"

#include <fmt/args.h>

void Read(const Value& from, TextKey& to, const Place&) {
    to.key = from.As<std::string>();
    if (!to.key.empty() && Localization::Get(to.key).empty()) ThrowBadData("there is no text " + to.key);
}

static Value Find(const GameObject& start, const std::string& name) {
    if (const Ref<Row> row = start.GetInParents<Row>())
        if (const Value* fact = row->facts.Find(name)) return *fact;
    for (Ref<Screen> screen = start.GetInParents<Screen>(); screen;
         screen = screen->gameObject.Parent()->GetInParents<Screen>()) {
        void* owner = dynamic_cast<void*>(screen.Get());
        const Type::Field* field = screen->type.FindField(owner, name);
        if (field && field->get) return field->get(owner);
    }
    ThrowBadData("nobody above knows " + name);
}

static bool Holds(const Value& fact) {
    if (const auto* list = fact.Get<Value::List>()) return !list->empty();
    if (const auto* text = fact.Get<std::string>()) return !text->empty();
    if (const auto* flag = fact.Get<bool>()) return *flag;
    return !fact.IsNull() && fact.As<double>() != 0;
}

static std::string Fill(const std::string& key, const std::vector<Value>& values) {
    if (key.empty()) return values.empty() ? "" : values[0].As<std::string>();
    fmt::dynamic_format_arg_store<fmt::format_context> arguments;
    for (const Value& each : values) arguments.push_back(each.As<std::string>());
    return fmt::vformat(Localization::Get(key), arguments);
}

void Shows::Refresh() {
    if (!when.empty()) {
        const bool unless = when[0] == '!';
        gameObject.SetActive(Holds(Find(gameObject, when.substr(unless))) != unless);
        if (!gameObject.IsActiveSelf()) return;
    }
    if (const auto label = gameObject.Get<Text>(); label && (!text.key.empty() || !with.empty())) {
        std::vector<Value> values;
        for (const std::string& each : with) values.push_back(Find(gameObject, each));
        label->text = Fill(text.key, values);
    }
    const auto image = gameObject.Get<Image>();
    if (!picture.empty()) image->sprite = Find(gameObject, picture).As<std::string>();
    if (!color.empty()) gameObject.Get<Graphic>()->color = Find(gameObject, color).As<Color>();
    if (share.empty()) return;
    const float part = Find(gameObject, share).As<float>();
    if (const auto slider = gameObject.Get<Slider>()) slider->Set(slider->min + part * (slider->max - slider->min));
    else image->fillAmount = part;
}

void Rows::Refresh() {
    const Value found = Find(gameObject, of);
    const auto& entries = *found.Get<Value::List>();
    for (std::size_t i = gameObject.Children().size(); i < entries.size(); ++i) {
        GameObject& made = gameObject.AddChild(std::to_string(i));
        made.Add<Row>();
        ApplyPrefab(made, cell);
        if (const auto button = made.GetInChildren<Button>(); button && onChoose.method)
            button->onClick.Add(this, [this, index = static_cast<int>(i)] {
                Guard(this, "onChoose", [&] { onChoose.method->Call(*onChoose.component, {index}); });
            });
    }
    for (std::size_t i = 0; i < gameObject.Children().size(); ++i) {
        GameObject& each = *gameObject.Children()[i];
        each.SetActive(i < entries.size());
        if (i >= entries.size()) continue;
        each.Get<Row>()->facts = *entries[i].Get<Value::Map>();
        each.Get<Row>()->facts["index"] = i;
    }
}

void Screen::Update() {
    Refresh();
    for (const auto& each : gameObject.GetAllInChildren<Rows>()) Guard(each.Get(), "Rows", [&] { each->Refresh(); });
    for (const auto& each : gameObject.GetAllInChildren<Shows>()) Guard(each.Get(), "Shows", [&] { each->Refresh(); });
}
