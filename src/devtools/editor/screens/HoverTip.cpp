/*
 * Shows its tip once the mouse has stayed on the object for half a second, and on leaving stops
 * the wait or closes the tip.
 */
#include "engine/input/PointerEvent.h"
#include "engine/scene/Component.h"
#include "engine/templates/Fields.h"
#include "ui/framework/overlays/ToolTip.h"
#include "ui/framework/overlays/UIToolTipController.h"

namespace {

/// Says what a plate does while the mouse rests on it.
class HoverTip : public Component, public IHoverHandler {
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, tip);
    }

    void OnPointerEnter(PointerEvent& event) override {
        if (event.pointerId != PointerEvent::mouseId) return;
        waiting = CallLater(0.5, [this] { ToolTip::Show(GetObject(), tip); });
    }

    void OnPointerExit(PointerEvent&) override {
        const Ref<UIToolTipController> tips = UIToolTipController::Instance();
        // While the wait is still running this object has not shown its tip, so one that is open
        // then is not closed.
        if (!waiting.IsActive() && tips && tips->IsActive()) tips->OnClickClose();
        waiting.Stop();
    }

    std::string tip;
    RoutineHandle waiting;
};

}  // namespace

COMPONENT(HoverTip);
