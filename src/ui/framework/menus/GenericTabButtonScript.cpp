/*
 * Applies to one tab button what the bar tells it: its look, caption, icon, colours and badge. The
 * caption is put together again from stored texts whenever one of them is set, and the badge's
 * pulse is a routine that restarts when the badge comes or goes or the button is enabled.
 */
#include "ui/framework/menus/GenericTabButtonScript.h"

#include "engine/canvas/Graphic.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/TextLanguage.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/menus/UITabManager.h"
#include "ui/framework/tweens/UITweenController.h"

void GenericTabButtonScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, plate, selectTween, deselectTween, resetTween, stackSpawner, badgeTween, badgeTweenCooldown,
           colorizeBackground, colorizeGlow);
}
COMPONENT(GenericTabButtonScript);

void GenericTabButtonScript::AddClickListener(UITabManager& bar, int tabIndex) {
    const Ref<Button> button = GetComponent<Button>();
    for (Event<>* event : {&button->onClick, &button->refused}) {
        // The bar's earlier handler goes first, so a second call changes the index instead of
        // reporting each click twice.
        event->Disconnect(&bar);
        event->Connect(&bar, [&bar, tabIndex] { bar.OnClickTab(tabIndex); });
    }
}

void GenericTabButtonScript::ShowLook(Look look) {
    plate->SetStyle(look == Look::Selected ? "gold" : "teal");
    const auto tween = look == Look::Selected ? selectTween : look == Look::Deselected ? deselectTween : resetTween;
    if (tween) tween->Play();
}

void GenericTabButtonScript::SetLocked(bool isLocked) {
    GetComponent<Button>()->SetInteractable(!isLocked);
}

void GenericTabButtonScript::SetButtonName(std::string text) {
    buttonName = std::move(text);
    ShowText();
}

void GenericTabButtonScript::ChangeButtonText(std::string text, std::optional<std::string> prepend,
                                              std::optional<std::string> append) {
    // An empty text brings `buttonName` back, while an empty prefix or suffix that is passed in
    // clears the stored one.
    overriddenButtonString = std::move(text);
    prependText = prepend.value_or(prependText);
    appendText = append.value_or(appendText);
    ShowText();
}

// A key that stands alone is left to the label, which follows a change of language.
void GenericTabButtonScript::ShowText() {
    const std::string& name = overriddenButtonString.empty() ? buttonName : overriddenButtonString;
    if (prependText.empty() && appendText.empty()) return plate->SetCaption(name);
    // A key joined to other text is no key any more, so it is translated here and keeps that
    // language until the next call.
    plate->SetCaption(prependText + WorldService<TextLanguage>().Translate(name) + appendText);
}

void GenericTabButtonScript::SetIcon(SpritePtr icon) {
    plate->SetIcon(std::move(icon));
}

void GenericTabButtonScript::Colorize(Color background, Color glow) {
    for (const Ref<Graphic> graphic : colorizeBackground) graphic->SetColor(background);
    for (const Ref<Graphic> graphic : colorizeGlow) graphic->SetColor(glow);
}

void GenericTabButtonScript::UpdateStackCount(int count, bool showBang) {
    if (!stackSpawner) return;
    const bool hadBadge = std::exchange(hasBadge, count > 0);
    stackSpawner->SetCount(!hasBadge ? 0 : showBang ? StackBubbleController::attention : count);
    // A change from 2 to 3 lets the pulse run on; a restart at each update would put off the next
    // beat again and again.
    if (hadBadge != hasBadge) RestartPulse();
}

void GenericTabButtonScript::UpdateStackPositionOffset(Vec2 offset) {
    // Without a spawner the flag stays unset; after the first move, later offsets are ignored.
    if (!stackSpawner || std::exchange(isOffsetApplied, true)) return;
    RectTransform& spot = stackSpawner->GetRect();
    spot.SetAnchoredPosition(spot.GetAnchoredPosition() + offset);
}

void GenericTabButtonScript::PlayBadgeTween() {
    if (badgeTween) badgeTween->Play();
}

void GenericTabButtonScript::RestartPulse() {
    // Stopping first keeps it to one routine. An inactive object starts none, and `OnEnable` makes
    // up for it.
    pulse.Stop();
    if (hasBadge && GetObject().IsActiveInHierarchy()) pulse = StartRoutine(Pulse());
}

Routine GenericTabButtonScript::Pulse() {
    while (true) {
        // The wait comes first, so with a cooldown of 3 the badge first moves after three seconds.
        co_await Seconds(badgeTweenCooldown);
        PlayBadgeTween();
    }
}
