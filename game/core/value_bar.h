#pragma once

#include "engine/scene/component.h"

class Image;
class PopupText;
class Text;

// The number that floats up when something happens to a unit.
struct HitDisplay {
    enum class Kind { Dodged, Hit, Healed = 4, Blocked, Poison, Burn, Lightning, Frost, Marked };
    enum class Style { Plain = 1, Critical, Lethal, Execute, Heal, Status, Lasting };  // Lasting: no blow, time to read

    Kind kind = Kind::Hit;
    Style style = Style::Plain;
    bool quiet = false;  // a critical hit of a status does not shake the camera
};

// A place around a bar where a floating text finds room.
struct PopupSlot {
    int column = 0;  // -1 to 1
    int row = 0;     // 0 or 1
};

// The bar over a unit: health, the shield on top of it, gauges, the mark of the hero's target, and the floating
// numbers. Combat code tells it what is; the bar only keeps the shield itself.
class ValueBar : public Component {
public:
    // Its pictures; each may be missing.
    Ref<GameObject> root;  // all but the gauges and the mark
    Ref<GameObject> track;
    Ref<Image> valueFill, trailFill, extraFill, overflowFill;
    Ref<Text> valueText;
    Ref<Image> icon;       // tells whose it is
    Ref<GameObject> mark;  // bounces above the bar
    Ref<GameObject> timerObject, chargeObject;
    Ref<Image> timerFill, chargeFill;
    bool hidesWhenFull = false;
    int segments = 1;                 // it empties this many times, one after the other
    std::string valueFormat = "{0}";  // {0} the value, {1} the maximum, {2} percent

    int value = 0, maximum = 0;
    int extra = 0;      // the shield
    int peakExtra = 0;  // the shield as it stood after it last grew
    std::function<void()> onExtraGone;

    void SetValue(int newValue, int shownExtra, int newMaximum);
    void AddExtra(int amount);  // or takes it away

    // Floating texts. They outlive the bar, so that a last blow is seen, too.
    std::vector<Ref<PopupText>> popups;                                                   // the oldest first
    std::vector<PopupSlot> popupSlots{{0, 0}, {-1, 0}, {1, 0}, {0, 1}, {-1, 1}, {1, 1}};  // the free ones
    int sideSlotsOnly = 0;  // above 0: the middle stays free
    void ShowPopupText(const HitDisplay& display, int number);

    void ShowMark(bool show);
    void SetIcon(const std::string& picture);  // empty: none
    void SetRootActive(bool active);
    void SetTimerVisible(bool visible);
    void SetTimerFill(float share);
    void ShowChargeGauge();
    void SetChargeFill(float share);
    void SetChargeSprite(bool ready);

    void OnEnable() override;
    void Update() override;

private:
    float ShareOf(int amount) const;  // of the segment that it ends in
    void ShowExtra(int shown);

    bool initialised = false;
};
