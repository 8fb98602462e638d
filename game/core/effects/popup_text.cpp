#include "game/core/effects/popup_text.h"
#include "engine/base/random.h"
#include "engine/motion/tweens.h"
#include "engine/physics/between_steps.h"
#include "engine/ui/ui.h"
#include "game/core/effects/camera_shake.h"
#include "game/core/names.h"
#include "game/core/object_pool.h"
#include "game/data/program/app.h"
#include "game/data/tables/localization.h"
#include "game/run/board_builder.h"
#include "game/run/game_root.h"

#include <algorithm>

using Kind = HitDisplay::Kind;
using Style = HitDisplay::Style;

namespace {
// What each kind looks like: a word of the texts, or what stands before the number.
struct Look {
    Color color;
    const char* word = "";
    const char* prefix = "";
};
}

static const std::map<Kind, Look> looks = {
    {Kind::Dodged, {{255, 235, 4}, Texts::dodged}},
    {Kind::Hit, {{255, 255, 255}}},
    {Kind::Healed, {{0, 255, 0}, "", "+"}},
    {Kind::Blocked, {{0, 255, 0}, Texts::blocked}},
    {Kind::Poison, {{155, 224, 96}}},
    {Kind::Burn, {{255, 150, 50}}},
    {Kind::Lightning, {{249, 230, 95}}},
    {Kind::Frost, {{168, 226, 255}}},
    {Kind::Marked, {{238, 255, 93}}},
};
constexpr Color deepRed{187, 38, 25}, ink{0x2E, 0x22, 0x30}, cream{0xFF, 0xF3, 0xDC};

constexpr float usualSize = 0.9f, largeSize = 1.35f;
constexpr Vec2 slotSpread{3, 3};  // how far from a slot's middle a text may lie

void PopupText::Show(ValueBar& bar, const HitDisplay& shownDisplay, int shownNumber) {
    owner = bar;
    display = shownDisplay;
    number = shownNumber;
    Write();
    content->transform.localPosition = Vec3(0, 34, 0) + FindPlace();  // above the bar
    StayOnBoard();
    bar.popups.push_back(*this);
    if (display.style == Style::Lasting) return Linger();
    Rise(display.style == Style::Critical || display.style == Style::Lethal || display.style == Style::Execute);
}

void PopupText::Write() {
    Look look = looks.at(display.kind);
    const bool isCritical = display.style == Style::Critical;
    if (display.style == Style::Lethal) look = {deepRed, Texts::lethal};
    if (display.style == Style::Execute) look = {deepRed, Texts::executed};
    if (isCritical && (display.kind == Kind::Hit || display.kind == Kind::Marked)) look.color = deepRed;
    label->text = *look.word ? Localization::Get(look.word) : look.prefix + std::to_string(number);
    label->color = look.color;
    label->outlineColor = look.color == deepRed ? cream : ink;
    badge->gameObject.SetActive(isCritical);
    badge->color = look.color;
}

static Vec3 Near(float x, float y) {
    Random& random = Service<Random>();
    return {x + random.Range(-slotSpread.x, slotSpread.x), y + random.Range(-slotSpread.y, slotSpread.y), 0};
}

// Large numbers of the same length lie side by side, and none covers another.
Vec2 PopupText::SlotGap() const { return {std::max(64.0f, largeSize * label->PreferredSize().x), 44}; }

// The middle, if nobody is there; else any free slot; else somewhere at the sides.
Vec3 PopupText::FindPlace() {
    const Vec2 slotGap = SlotGap();
    const auto isMiddle = [](const PopupSlot& each) { return each.column == 0 && each.row == 0; };
    std::vector<PopupSlot>& slots = owner->popupSlots;
    std::vector<std::size_t> free;
    for (std::size_t i = 0; i < slots.size(); ++i)
        if (owner->sideSlotsOnly <= 0 || slots[i].column != 0) free.push_back(i);
    if (free.empty()) return Near(Service<Random>().Chance(0.5f) ? 1.3f * slotGap.x : -1.3f * slotGap.x, slotGap.y / 2);

    const auto middle = std::find_if(free.begin(), free.end(), [&](std::size_t i) { return isMiddle(slots[i]); });
    const std::size_t chosen = middle != free.end() ? *middle : Service<Random>().Pick(free);
    chosenSlot = slots[chosen];
    slots.erase(slots.begin() + chosen);
    const float column = slotGap.x + (owner->sideSlotsOnly > 0 ? 15 : 0);  // farther from what hangs in the middle
    return isMiddle(*chosenSlot) ? Vec3(0) : Near(column * chosenSlot->column, slotGap.y * chosenSlot->row);
}

void PopupText::StayOnBoard() {
    const float unit = gameObject.Get<Canvas>()->unitsPerPixel, middle = owner->transform.Position().x;
    const float room = BoardBuilder::columns * BoardBuilder::cellSize / 2 - SlotGap().x / 2 * unit;
    float& x = content->transform.localPosition.x;
    x = std::clamp(x, (-room - middle) / unit, (room - middle) / unit);
}

void PopupText::Rise(bool heavy) {
    const bool isLarge = heavy || display.kind == Kind::Marked;
    const float size = isLarge ? largeSize : usualSize, overshoot = heavy ? 0.4f : 0.3f;
    const float wait = heavy || display.kind == Kind::Healed ? 0.3f : 0.15f, fade = heavy ? 0.4f : 0.15f;
    const Ref<GameObject> body = content->gameObject;
    body->transform.localScale = Vec3(0);
    content->alpha = 0;
    Tweens::Start(gameObject)
        .Append(ScaleTo(body, size + overshoot).In(0.17f).With(Ease::Linear))
        .Join(FadeTo(content, 1).In(0.17f).With(Ease::Linear))
        .Callback([this] { ShakeCamera(); })
        .Append(ScaleTo(body, size).In(0.08f).With(Ease::Linear))
        .Interval(wait)
        .Append(ScaleTo(body, 0.75f * size).In(fade).With(Ease::Linear))
        .Join(FadeTo(content, 0).In(fade).With(Ease::Linear))
        .Join(MoveLocalYTo(body, body->transform.localPosition.y + 14).In(fade))
        .Callback([this] { ObjectPool::Recycle(gameObject); });
}

void PopupText::Linger() {
    content->alpha = 1;
    content->transform.localScale = Vec3(1);
    Tweens::Start(gameObject)
        .Append(ScaleTo(content->gameObject, 0.57f).In(0.5f).With(Ease::Linear))
        .Append(FadeTo(content, 0).In(1.5f).With(Ease::Linear))
        .Callback([this] { ObjectPool::Recycle(gameObject); });
}

void PopupText::ShakeCamera() const {
    const bool kills = display.style == Style::Lethal || display.style == Style::Execute;
    const bool isCritical = display.style == Style::Critical && !display.quiet;
    if (kills || isCritical) App::Haptic(kills ? 1 : 0);
    const Ref<CameraShake> camera = GameRoot::get_Instance().camera;
    if (!camera) return;
    if (kills || isCritical) camera->Shake(0.76f);
    else if (display.kind == Kind::Marked) camera->Shake(0.6f);
}

void PopupText::LateUpdate() {
    if (owner && owner->gameObject.IsActive()) transform.SetPosition(BetweenSteps::PlaceOf(owner->gameObject));
}

void PopupText::OnDisable() {
    Tweens::Kill(gameObject);
    if (owner) {
        std::erase(owner->popups, this);
        if (chosenSlot) owner->popupSlots.push_back(*chosenSlot);
    }
    chosenSlot.reset();
}
