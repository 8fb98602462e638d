#include "game/ui/toast.h"
#include "engine/motion/tweens.h"
#include "game/core/object_pool.h"
#include "game/framework/event_bus.h"
#include "game/ui/names.h"

void Toast::Awake() {
    EventBus::Listen(this, Events::toastReplaced, [this] {
        if (style == Loud) ObjectPool::Recycle(gameObject);
    });
    EventBus::Listen(this, Events::covered, [this] { ObjectPool::Recycle(gameObject); });
    EventBus::Listen(this, Events::pageTurned, [this] {
        if (style != Loud) ObjectPool::Recycle(gameObject);
    });
}

void Toast::Show(const std::string& message, Style newStyle) {
    style = newStyle;
    text->text = message;
    text->size = style == Loud ? 45 : 20;
    text->color = {};  // whoever asked for the last one may have changed it
    gameObject.Get<Image>()->SetEnabled(style == Loud);
    Vec2 room = text->PreferredSize();
    room.x = std::min(room.x, text->gameObject.Get<RectTransform>()->Size().x);
    gameObject.Get<RectTransform>()->SetSize(room + Vec2(72, 40));

    Tweens::Kill(this);  // it may have been called back early
    transform.localScale = Vec3(0.5f);
    Tweens::Start(this)
        .Unscaled()
        .Append(ScaleTo(gameObject, 1).In(0.1f))
        .Insert(0, MoveYTo(gameObject, transform.Position().y + 50).In(2))
        .Interval(0.3f)
        .Append(ScaleYTo(gameObject, 0.3f).In(0.1f))
        .Callback([this] { ObjectPool::Recycle(gameObject); });
}
