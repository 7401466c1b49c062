#pragma once

#include "engine/widgets/Selectable.h"

/// Does something when it is tapped. In a template: `{"button": "!!BUY", "style": "gold", "on": "OnClickBuy"}`.
class Button : public Selectable, public IClickHandler {
public:
    Event<> onClick;

    void OnPointerClick(PointerEvent& event) override;

protected:
    /// Tells the listeners and calls the action.
    void Click();
};
