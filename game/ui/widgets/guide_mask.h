#pragma once

#include "engine/base/ordered_map.h"
#include "engine/ui/ui.h"

// Points out what the player can do for the first time: all is dark and deaf but a circle round the button that does
// it. The home screen queues steps as they become possible. Pressing its target ends a step for good; if the target
// goes or can't be pressed, the circle goes, too, and the step may come again.
class GuideMask : public Graphic {
public:
    OrderedMap<std::string, Ref<GameObject>> targets;  // by the step's name
    Ref<GameObject> hand;                              // points at the target; its up looks away from it

    void Queue(const std::string& step, bool isPossible);  // unless it is done
    void ShowNextDelayed();
    void ShowNext();
    void Highlight(Ref<GameObject> target);
    void PassClick();  // a finger somewhere on the mask

    static bool IsStepDone(const std::string& step);
    static void SetStepDone(const std::string& step, bool done);

    void LateUpdate() override;
    void Paint(CanvasPainter& painter, const Placed& at) const override;

private:
    std::vector<std::string> pendingSteps;
    std::string currentStep;
    Ref<GameObject> currentTarget;
    float radius = 0;  // of the circle
};
