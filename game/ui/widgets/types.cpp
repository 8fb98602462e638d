#include "game/ui/widgets/guide_mask.h"
#include "game/ui/widgets/loop_scroll_list.h"
#include "game/ui/widgets/number_popup.h"
#include "game/ui/widgets/object_scatter.h"
#include "game/ui/widgets/pentagon_graphic.h"
#include "game/ui/widgets/repeat_button.h"
#include "game/ui/widgets/scroll_snap_list.h"
#include "game/ui/widgets/small_widgets.h"
#include "game/ui/widgets/text_lines.h"

void RegisterWidgets(Types& types) {
    types.Add<TextUnderline, Graphic>()
        .Fields<&TextUnderline::kind, &TextUnderline::usesTextColor>()
        .Methods<&TextUnderline::Dim, &TextUnderline::Restore>();
    types.Add<LinkText, Graphic>().Fields<&LinkText::onLink>();
    types.Add<PentagonGraphic, Graphic>()
        .Fields<&PentagonGraphic::corners, &PentagonGraphic::border, &PentagonGraphic::borderColor>();
    types.Add<GuideMask, Graphic>()
        .Fields<&GuideMask::targets, &GuideMask::hand>()
        .Methods<&GuideMask::ShowNext, &GuideMask::PassClick>();
    types.Add<ScrollSnapList>()
        .Fields<&ScrollSnapList::pageCount, &ScrollSnapList::itemWidth, &ScrollSnapList::page>()
        .Methods<&ScrollSnapList::SnapTo, &ScrollSnapList::JumpTo>();
    types.Add<LoopScrollList, CellList>()
        .Fields<&LoopScrollList::size, &LoopScrollList::paddingStart, &LoopScrollList::paddingEnd,
                &LoopScrollList::spacing, &LoopScrollList::columns>()
        .Methods<&LoopScrollList::ScrollTo>();
    types.Add<RepeatButton>().Fields<&RepeatButton::repeatInterval, &RepeatButton::once, &RepeatButton::onRepeat>();

    types.Add<BlackTint>();
    types.Add<PullStretch>().Fields<&PullStretch::maxPull, &PullStretch::movedObjects>();
    types.Add<RandomSway>().Fields<&RandomSway::amplitude>();
    types.Add<Oscillator>()
        .Fields<&Oscillator::amplitude, &Oscillator::speed, &Oscillator::offset, &Oscillator::backward>()
        .Methods<&Oscillator::Reset>();
    types.Add<BackgroundScroller>().Fields<&BackgroundScroller::speed>();
    types.Add<NumberPopup>();
    types.Add<NumberPopupPool>().Methods<&NumberPopupPool::Show>();
    types.Add<PrefabHolder>()
        .Methods<&PrefabHolder::SpawnUnderSelf, &PrefabHolder::SpawnUnderCanvas, &PrefabHolder::SetActive,
                 &PrefabHolder::DestroyAttached>();
    types.Add<PanelOpener>().Fields<&PanelOpener::panel>().Methods<&PanelOpener::Open>();
    types.Add<SliderStep>().Fields<&SliderStep::slider>().Methods<&SliderStep::Add>();
    types.Add<TextReplaceFilter>();
    types.Add<RotationTestKey>();
    types.Add<SceneReloadKey>().Fields<&SceneReloadKey::key>();
    types.Add<VisibilityFlag>();
    types.Add<ObjectScatter>().Fields<&ObjectScatter::prefabs, &ObjectScatter::count, &ObjectScatter::inView>();
}
