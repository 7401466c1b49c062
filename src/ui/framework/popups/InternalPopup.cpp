/*
 * Lists the operations and labels that a template can bind for popups switched on and off inside a
 * screen.
 */
#include "ui/framework/popups/InternalPopup.h"

#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(InternalPopup);
COMPONENT(BasicInternalPopup);

void InternalPopup::Describe(Fields& f) {
    Component::Describe(f);
    ACTIONS(f, OnClose, OnToggle);
}

void BasicInternalPopup::Describe(Fields& f) {
    InternalPopup::Describe(f);
    FIELDS(f, titleText, bodyText);
}

void BasicInternalPopup::Set(std::string_view titleKey, std::string_view bodyKey) {
    // Either label may be missing, and its key is then dropped.
    if (titleText) titleText->SetTemplateText(titleKey);
    if (bodyText) bodyText->SetTemplateText(bodyKey);
}
