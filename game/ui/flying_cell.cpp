#include "game/ui/flying_cell.h"
#include "engine/motion/tweens.h"
#include "engine/ui/ui.h"
#include "game/ui/panel_manager.h"

Vec3 MiddleOf(const GameObject& object) {
    const auto rect = object.Get<RectTransform>();
    const auto box = rect ? rect->Box() : RectTransform::Corners();
    return object.transform.ToWorld(Vec3(box.Middle(), 0));
}

void FlyCell(const Row& cell, GameObject& to, float delay, const std::function<void()>& landed) {
    Row& copy = cell.list->AddCell(*cell.gameObject.Parent(), cell.index);  // there it finds the same facts
    GameObject& flying = copy.gameObject;
    flying.Get<RectTransform>()->SetSize(cell.gameObject.Get<RectTransform>()->Size());
    flying.transform.localPosition = cell.transform.localPosition;
    copy.ShowFacts();
    flying.SetParent(PanelManager::NoticeLayer());
    flying.Add<CanvasGroup>().blocksTouches = false;
    Tweens::Start(flying)
        .Unscaled()
        .Interval(delay)
        .Append(MoveTo(flying, MiddleOf(to)).In(0.6f).With(Ease::InCubic))
        .Join(ScaleTo(flying, 0.3f).In(0.6f).With(Ease::InCubic))
        .Callback(landed)
        .Callback([object = Ref(flying)] { object->Destroy(); });
}
