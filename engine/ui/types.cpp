#include "engine/picture/glyphs.h"
#include "engine/ui/controls.h"
#include "engine/ui/interface.h"

void RegisterInterface(Types& types) {
    types.Add<Shape>()
        .Fields<&Shape::radius, &Shape::top, &Shape::bottom, &Shape::border, &Shape::borderColor, &Shape::thickness,
                &Shape::edgeColor, &Shape::shadow, &Shape::shadowColor, &Shape::shine>();
    types.Add<Glyphs::Font>().Fields<&Glyphs::Font::file, &Glyphs::Font::thicker>();

    types.Add<RectTransform>()
        .Fields<&RectTransform::anchorMin, &RectTransform::anchorMax, &RectTransform::pivot,
                &RectTransform::sizeDelta>();
    types.Add<Canvas>().Fields<&Canvas::inWorld, &Canvas::onGround, &Canvas::unitsPerPixel, &Canvas::order>();
    types.Add<CanvasGroup>().Fields<&CanvasGroup::alpha, &CanvasGroup::interactable, &CanvasGroup::blocksTouches>();

    types.Add<Graphic>().Fields<&Graphic::color, &Graphic::blocksTouches>();
    types.Add<Image, Graphic>()
        .Fields<&Image::sprite, &Image::fill, &Image::fillAmount, &Image::keepsProportions, &Image::flipX,
                &Image::unit>();
    types.Add<Text, Graphic>()
        .Fields<&Text::text, &Text::size, &Text::align, &Text::verticalAlign, &Text::outline, &Text::outlineColor,
                &Text::wraps, &Text::smallestSize, &Text::spacing, &Text::grows>();

    types.Add<Button>()
        .Fields<&Button::onDown, &Button::onUp, &Button::onCancel, &Button::onClick, &Button::interactable,
                &Button::changesLook, &Button::sound>();
    types.Add<Toggle>().Fields<&Toggle::on, &Toggle::mark, &Toggle::group, &Toggle::onClick>();
    types.Add<ToggleGroup>().Fields<&ToggleGroup::allowsNone>();
    types.Add<Slider>().Fields<&Slider::value, &Slider::min, &Slider::max, &Slider::fill, &Slider::handle>();
    types.Add<ScrollView>()
        .Fields<&ScrollView::content, &ScrollView::horizontal, &ScrollView::vertical, &ScrollView::snap,
                &ScrollView::fitsUpTo>();
    types.Add<Mask>();
    types.Add<Layout>()
        .Fields<&Layout::kind, &Layout::spacing, &Layout::cell, &Layout::padding, &Layout::fitsContent,
                &Layout::centered>();
}
