/*
 * Draws a plain health bar with its numbers, and the marks and loot icons of a fight's bar.
 * HealthBarScript holds two fills, of which Init shows one by side; SetHealth writes both, so a
 * change of side needs no new health. HealthBarNotchIcon works as a small state machine: Init
 * compares the new state with the stored one, then either sends an effect off or switches the
 * images and plays the matching tween.
 */
#include "roster/tiles/cards/HealthBarScript.h"

#include "battle/fight/hud/moves/BattleHudVFXController.h"
#include "battle/fight/hud/sides/HealthCountdownView.h"
#include "core/text/FillText.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "resources/audio/SoundEffect.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

void FillSample(HealthBarScript& bar) {
    bar.SetHealth(2500, 4000);
}

}  // namespace

SCREEN("all_healthBar", HealthBarScript, FillSample);
COMPONENT(HealthBarNotch);
COMPONENT(HealthBarNotchIcon);

Ref<HealthBarScript> HealthBarScript::CreateHealthBar(Ref<SceneObject> parent, bool isAlly, bool isShowIcon) {
    const auto bar = Instantiate(UITemplates::RequireTemplateComponent<HealthBarScript>("all_healthBar"), parent);
    bar->GetRect().Fill();
    bar->isAlly = isAlly;
    bar->isShowHealthIcon = isShowIcon;
    bar->Init();
    return bar;
}

void HealthBarScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, isAlly, isShowHealthIcon, allyBar, opponentBar, text, icon);
}

void HealthBarScript::Init() {
    allyBar->GetObject().SetActive(isAlly);
    opponentBar->GetObject().SetActive(!isAlly);
    icon->SetActive(isShowHealthIcon);
}

// A full health of zero or less gives an empty bar instead of a division by zero. 2500 of 4000
// fills 0.625 of it. Only the fill is clamped: 4500 of 4000 draws a full bar but still reads 4500
// / 4000.
void HealthBarScript::SetHealth(float current, float full, std::string_view overrideText) {
    const float fill = full > 0 ? std::clamp(current / full, 0.0f, 1.0f) : 0;
    allyBar->SetFillAmount(fill);
    opponentBar->SetFillAmount(fill);
    if (!overrideText.empty()) return text->SetText(overrideText);
    text->SetText(FillText("{0} / {1}", {std::lrint(current), std::lrint(full)}));
}

void HealthBarNotch::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, notchImage);
}

void HealthBarNotch::Init(bool notchInvisible) {
    notchImage->SetAlpha(notchInvisible ? 0 : 1);
}

void HealthBarNotchIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, iconImage, connectorImage, maxText, showTween, showMaxedTween, LootIconSound);
}

void HealthBarNotchIcon::Init(State newState, PlayerType newOwner, Options options) {
    owner = newOwner;
    // The state holds no value at first, so the first call gets past this check even for Hidden.
    if (std::exchange(state, newState) == newState) return;
    if (newState != State::Hidden && options.launchFX) {
        const Ref<HealthCountdownView> countdown = HealthCountdownView::Instance();
        // The exchange stands last, so the single launch is not used up while there is no
        // countdown view or when the state is Maxed. The icon's own images stay as they were.
        if (countdown && newState == State::Shown && !std::exchange(launchedFX, true))
            countdown->LaunchFXForLootIcon(*GetObject().GetParent(), owner);
        return;
    }

    iconImage->SetActive(newState != State::Hidden);
    maxText->SetActive(newState == State::Maxed);
    if (newState == State::Hidden) return connectorImage->SetActive(!options.hideConnector);
    if (newState == State::Maxed) return showMaxedTween->Play();
    showTween->Play();
    PlaySoundEffect(LootIconSound);
}

bool HealthBarNotchIcon::IsBusy() const {
    return showTween->IsPlaying() || showMaxedTween->IsPlaying();
}

bool HealthBarNotchIcon::IsVisible() const {
    // A maxed icon does not count as visible, because its text is active.
    return iconImage->IsActiveSelf() && !maxText->IsActiveSelf();
}

Transform& HealthBarNotchIcon::GetLootGemTransform() const {
    return iconImage->GetTransform();
}

void HealthBarNotchIcon::LaunchAddFX() {
    if (const Ref<BattleHudVFXController> effects = BattleHudVFXController::Instance())
        effects->LaunchAddFX(Vec2(GetLootGemTransform().GetPosition()), GemType::Loot);
}
