/*
 * Turns a PopupData into the visible popup. OnCreate builds one frame and wires the widgets;
 * Populate reuses them for popup after popup, so it also resets the parts that the present one
 * does not use. What the player does goes back out through the two events and KeepTypedTexts.
 */
#include "ui/framework/popups/ModalPopupView.h"

#include "core/text/PlayerText.h"
#include "core/text/QelLocalization.h"
#include "engine/scene/LiveComponents.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/InputField.h"
#include "engine/widgets/ScrollView.h"
#include "engine/widgets/Toggle.h"
#include "ui/framework/popups/PopupData.h"
#include "ui/framework/popups/PopupFrameController.h"
#include "ui/framework/widgets/SubmitInputField.h"
#include "ui/framework/widgets/UIButtonArtSpawner.h"

COMPONENT(ModalPopupView);

namespace {

// Fills a hidden field too, so that the text of the previous popup does not stay in it.
void PopulateField(InputField& field, bool shown, const InputFieldConfig& config) {
    field.GetObject().SetActive(shown);
    field.SetCharacterLimit(config.characterLimit);
    field.SetText(config.defaultText);
    field.SetPlaceholder(config.hint);
}

// The popup's own text wins; otherwise a prompt gets yes, a warning continue and the other types
// OK. The result may point into the popup, so it must not outlive it.
std::string_view GetYesText(const PopupData& popup) {
    if (!popup.buttonText.empty()) return popup.buttonText;
    if (popup.type == PopupType::Prompt) return "!!YES";
    return popup.type == PopupType::Warning ? "!!CONTINUE" : "!!BUTTON_OK";
}

std::string_view GetNoText(const PopupData& popup) {
    if (!popup.noButtonText.empty()) return popup.noButtonText;
    return popup.type == PopupType::Prompt ? "!!NO" : "!!BUTTON_CANCEL";
}

/// Empty unless the popup has a price in a known currency.
std::string FindPriceIcon(const PopupData& popup) {
    if (popup.type != PopupType::Prompt || !popup.cost) return "";
    return Neighbour<ICurrencyIcons>().GetIconTexture(popup.cost->currencyID);
}

}  // namespace

void ModalPopupView::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, contentRoot, bodyScroll, body, inputField, secondaryInputField, toggleButton);
}

void ModalPopupView::OnCreate() {
    // One frame serves all popups; its title and close button are set by each Populate.
    frame = PopupFrameController::CreatePopupFrame(GetObject(), contentRoot, "", false, "frontEnd_popupFrame");
    inputField->validator = secondaryInputField->validator = PlayerText::KeepAllowed;
    toggleButton->onValueChanged.Connect(this, [this](bool isOn) { toggled.Raise(isOn); });
    inputField->GetComponent<SubmitInputField>()->onKeyboardDone.Connect(this, [this] { confirmed.Raise(); });
    // Enter in the second field leads to the first, where Enter confirms.
    secondaryInputField->GetComponent<SubmitInputField>()->onKeyboardDone.Connect(this,
                                                                                  &ModalPopupView::FocusFirstField);
}

void ModalPopupView::Populate(const PopupData& popup) {
    frame->ChangeTitleText(popup.title);
    frame->warningBG->SetActive(popup.type == PopupType::Warning);
    // A popup with a text field gets no close button, even with showClose set.
    frame->SetShowCloseButton(popup.showClose && !popup.TakesText());
    bodyScroll->SetOffset(Vec2(0));
    bodyScroll->GetObject().SetActive(!popup.TakesText() && !popup.body.empty());
    body->SetTemplateText(popup.body);
    PopulateField(*inputField, popup.TakesText(), popup.primaryInputConfig);
    // The second field needs both the type Input and a config; InputNoCancel ignores the config.
    // Without one, a default config replaces the old limit, text and hint.
    PopulateField(*secondaryInputField, popup.type == PopupType::Input && popup.secondaryInputConfig,
                  popup.secondaryInputConfig.value_or(InputFieldConfig()));
    toggleButton->GetObject().SetActive(popup.type == PopupType::Warning);
    // A warning that comes back hears that it is no longer ticked.
    if (popup.type == PopupType::Warning) toggleButton->SetOn(false);
    PopulateButtons(popup);
}

void ModalPopupView::PopulateButtons(const PopupData& popup) {
    // A single button is OK. Otherwise No stands beside Yes, or beside the purchase button when a
    // price icon is found. A cost in an unknown currency has no icon, so the prompt falls back to
    // a plain Yes.
    const std::string priceIcon = FindPriceIcon(popup);
    const bool hasPrice = !priceIcon.empty();
    PopupFrameController::ShowButton(frame->buttonOK, popup.HasOneButton(), GetYesText(popup));
    PopupFrameController::ShowButton(frame->buttonYes, !popup.HasOneButton() && !hasPrice, GetYesText(popup));
    PopupFrameController::ShowButton(frame->buttonNo, !popup.HasOneButton(), GetNoText(popup));
    frame->buttonPurchase->GetObject().SetActive(hasPrice);
    if (!hasPrice) return;
    // The cost is set here, since FindPriceIcon gives an icon only to a prompt that has one.
    frame->PopulatePurchaseButton(GetYesText(popup), QelLocalization::GetFormattedNumber(popup.cost->amount),
                                  priceIcon);
}

// Populate writes the default texts into the fields, so a popup kept this way comes back with what
// was typed.
void ModalPopupView::KeepTypedTexts(PopupData& popup) const {
    popup.primaryInputConfig.defaultText = inputField->GetText();
    if (popup.secondaryInputConfig) popup.secondaryInputConfig->defaultText = secondaryInputField->GetText();
}

void ModalPopupView::FocusFirstField() {
    inputField->Focus();
}
