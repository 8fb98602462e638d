#include "game/ui/widgets/guide_mask.h"
#include "engine/motion/tweens.h"
#include "engine/system/input.h"
#include "engine/ui/canvas_painter.h"
#include "game/save/save_store.h"
#include "game/ui/panel_manager.h"

#include <glm/geometric.hpp>

static constexpr float everything = 3000;  // canvas units; wider than any window
static constexpr float handDistance = 150;

static std::string DoneKey(const std::string& step) { return step + "_done"; }

bool GuideMask::IsStepDone(const std::string& step) { return SaveStore::Load<bool>(DoneKey(step)); }

void GuideMask::SetStepDone(const std::string& step, bool done) { SaveStore::Save(DoneKey(step), done); }

void GuideMask::Queue(const std::string& step, bool isPossible) {
    if (!targets.Find(step)) throw std::logic_error("the spotlight has no step " + step);
    std::erase(pendingSteps, step);
    if (isPossible && !IsStepDone(step)) pendingSteps.push_back(step);
}

void GuideMask::ShowNextDelayed() {
    if (!pendingSteps.empty()) Tweens::Start(gameObject).Unscaled().Interval(0.3f).Callback([this] { ShowNext(); });
}

void GuideMask::ShowNext() {
    if (pendingSteps.empty()) return;
    currentStep = pendingSteps.front();
    pendingSteps.erase(pendingSteps.begin());
    Highlight(*targets.Find(currentStep));
}

static Vec2 MiddleOnCanvas(const GameObject& target) { return target.Get<RectTransform>()->OnCanvas().Middle(); }

// A target may lie on a page that isn't open, or below a panel. The mask is wider than the canvas.
static bool CanBeSeen(const Ref<GameObject>& target, const GameObject& mask) {
    if (PanelManager::Top()) return false;
    const auto canvas = mask.GetInParents<Canvas>()->gameObject.Get<RectTransform>();
    return target && target->IsActive() && canvas->Contains(MiddleOnCanvas(*target));
}

void GuideMask::Highlight(Ref<GameObject> target) {
    Tweens::Kill(gameObject);
    currentTarget = target;
    hand->SetActive(false);
    gameObject.SetActive(CanBeSeen(target, gameObject));
    if (!gameObject.IsActiveSelf()) return;
    const RectTransform::Corners box = target->Get<RectTransform>()->OnCanvas();
    const float around = glm::distance(box.min, box.max) / 2 + 30;
    radius = 1000;  // all that is on the canvas
    Tweens::Start(gameObject)
        .Unscaled()
        .Append(ValueTo(Ref<GuideMask>(this), &GuideMask::radius, around).In(0.2f).With(Ease::Linear))
        .Callback([this] { hand->SetActive(true); });
}

void GuideMask::LateUpdate() {
    if (!CanBeSeen(currentTarget, gameObject)) return gameObject.SetActive(false);
    const Vec2 target = gameObject.Get<RectTransform>()->ToLocal(MiddleOnCanvas(*currentTarget));
    const Vec2 away = glm::length(target) > 1 ? -glm::normalize(target) : Vec2(0, 1);  // towards the middle
    hand->transform.localPosition = Vec3(target + away * handDistance, 0);
    hand->transform.localRotation = FromEuler({0, 0, glm::degrees(std::atan2(-away.x, away.y))});
}

void GuideMask::PassClick() {
    if (!currentTarget->Get<RectTransform>()->Contains(Service<Input>().ended)) return;
    gameObject.SetActive(false);
    const auto button = currentTarget->GetInChildren<Button>();
    if (!button->IsInteractable()) return;
    if (!currentStep.empty()) SetStepDone(std::exchange(currentStep, ""), true);
    button->Press();
    button->Release();
}

// A dark disc with a border that is so wide that only the circle is left of it.
void GuideMask::Paint(CanvasPainter& painter, const Placed& at) const {
    if (!currentTarget) return;
    const Vec2 middle = at.plane.ToLocal(MiddleOnCanvas(*currentTarget));
    painter.Draw(at, {middle - everything, middle + everything},
                 {.radius = everything,
                  .top = {0, 0, 0, 0},
                  .bottom = {0, 0, 0, 0},
                  .border = everything - radius,
                  .borderColor = OpaqueColor()});
}
