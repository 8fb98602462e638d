#include "game/ui/widgets/small_widgets.h"
#include "engine/base/clock.h"
#include "engine/scene/prefab.h"
#include "engine/scene/scene.h"
#include "engine/system/input.h"

#include <algorithm>
#include <cmath>

void PullStretch::OnTouchDown(const Touch&) {
    savedPositions.clear();
    for (const auto& each : movedObjects) savedPositions.push_back(each->transform.localPosition);
}

void PullStretch::OnTouchDrag(const Touch& touch) {
    if (pulled >= maxPull || touch.delta.y <= 0) return;
    pulled += touch.delta.y / 4;
    for (const auto& each : movedObjects) each->transform.localPosition.y += touch.delta.y / 3;
}

void PullStretch::OnTouchUp(const Touch&) {
    pulled = 0;
    for (std::size_t i = 0; i < savedPositions.size(); ++i)
        movedObjects[i]->transform.localPosition = savedPositions[i];
}

void RandomSway::Update() {
    const float before = way;
    for (due += Service<Clock>().unscaledDelta; due >= Clock::fixedStep; due -= Clock::fixedStep) {
        const float pull = -velocity - way;  // back to its place, where it comes to rest
        velocity += Clock::fixedStep * wind.Range((pull - amplitude) / 3, (pull + amplitude) / 3);
        way += velocity;
    }
    transform.localPosition += transform.localRotation * Vec3(way - before, 0, 0);
}

void Oscillator::FixedUpdate() {
    offset += (backward ? -speed : speed) * DeltaTime();
    if (std::abs(offset) >= amplitude) {
        backward = offset > 0;
        offset = std::clamp(offset, -amplitude, amplitude);
    }
    transform.SetPosition(transform.Position() + transform.Rotation() * Vec3(offset, 0, 0));
}

void BackgroundScroller::Update() {
    Vec3& place = transform.localPosition;
    place += transform.localRotation * Vec3(0, -speed * DeltaTime(), 0);
    if (place.y >= height) place = {0, place.y - 2 * height, 0};
    if (place.y < -height) place = {0, place.y + 2 * height, 0};
}

void SliderStep::Add(int amount, int parts) {
    if (parts != 0) slider->Set(slider->value + static_cast<float>(std::int64_t{amount} / parts));
}

void TextReplaceFilter::LateUpdate() {
    static constexpr std::string_view breaks = " %", stays = "%";
    std::string& text = gameObject.Get<Text>()->text;
    for (std::size_t at = text.find(breaks); at != text.npos; at = text.find(breaks, at))
        text.replace(at, breaks.size(), stays);
}

static GameObject& SpawnBehind(const std::string& prefab, GameObject& parent) {
    GameObject& made = Spawn(prefab, parent);
    made.SetSiblingIndex(0);
    return made;
}

GameObject& PrefabHolder::SpawnUnderSelf(const std::string& prefab) {
    DestroyAttached();
    GameObject& made = SpawnBehind(prefab, gameObject);
    made.transform.localPosition = {0, 1, 0};
    return *(attachedInstance = made);
}

GameObject& PrefabHolder::SpawnUnderCanvas(const std::string& prefab) {
    if (canvasInstance) canvasInstance->Destroy();
    return *(canvasInstance = SpawnBehind(prefab, gameObject.GetInParents<Canvas>()->gameObject));
}

void PrefabHolder::SetActive(bool on) {
    if (attachedInstance && attachedInstance->IsActiveSelf() != on) attachedInstance->SetActive(on);
}

void PrefabHolder::DestroyAttached() {
    if (attachedInstance) attachedInstance->Destroy();
}

void RotationTestKey::Update() {
    if (!Input::WentDown("A")) return;
    transform.SetRotation(FromEuler({0, 0, 30}));
    LogNote("rotation: 0 0 30");
}

void SceneReloadKey::Update() {
    Scene& scene = Service<Scene>();
    if (Input::WentDown(key)) scene.Load(scene.current);
}
