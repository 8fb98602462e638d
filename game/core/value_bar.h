#pragma once

#include "engine/scene/component.h"

class Image;
class Text;

// The number that floats up when something happens to a unit.
struct HitDisplay {
    enum class Kind { Dodged, Hit, Healed = 4, Blocked, Poison, Burn, Lightning, Frost, Marked };
    enum class Style { Plain = 1, Critical, Lethal, Execute, Heal, Status };

    Kind kind = Kind::Hit;
    Style style = Style::Plain;
    bool quiet = false;  // a critical hit of a status does not shake the camera
};

// The bar over a unit: health, the shield on top of it, gauges, and the floating numbers. Combat code tells it what is;
// the bar only keeps the shield itself.
class ValueBar : public Component {
public:
    // Its pictures; each may be missing.
    Ref<Image> valueFill, trailFill, extraFill, overflowFill;
    Ref<Text> valueText;
    Ref<GameObject> popupContainer;
    Ref<GameObject> mark;  // bounces over the hero's target
    Ref<GameObject> timerObject, chargeObject;
    Ref<Image> timerFill, chargeFill;

    int value = 0, maximum = 0;
    int extra = 0;      // the shield
    int peakExtra = 0;  // as it stood after it last grew
    std::function<void()> onExtraGone;

    void SetValue(int newValue, int shownExtra, int newMaximum);
    void AddExtra(int amount);  // or takes it away
    void ShowPopupText(const HitDisplay& display, int number);

    void ShowMark(bool show);
    void SetTimerVisible(bool visible);
    void SetTimerFill(float share);
    void ShowChargeGauge();
    void SetChargeFill(float share);
    void SetChargeSprite(bool ready);

    void Update() override;

private:
    void ShowExtra(int shown);

    bool initialised = false;
};
