#pragma once

#include "engine/scene/Component.h"

class Label;

/// An object inside a screen that is switched on and off. It starts hidden.
class InternalPopup : public Component {
public:
    void Describe(Fields& f) override;
    void OnCreate() override { OnClose(); }
    virtual void OnClose() { GetObject().SetActive(false); }
    virtual void OnToggle() { GetObject().SetActive(!GetObject().IsActiveSelf()); }
};

/// An internal popup with a title, a body, or both.
class BasicInternalPopup : public InternalPopup {
public:
    void Describe(Fields& f) override;
    void Set(std::string_view titleKey, std::string_view bodyKey);

private:
    Ref<Label> titleText;
    Ref<Label> bodyText;
};
