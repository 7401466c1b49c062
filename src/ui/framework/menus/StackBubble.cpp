/*
 * Shows a count or a short text in a badge whose visibility is its canvas group's alpha, with
 * tweens for popping up, pulsing and popping down. The spawner builds the badge from a template in
 * its first frame; until then `SetCount` and `SetCountString` only store what they get, and the
 * later call wins. Afterwards they pass it on, and the badge compares it with its last value to
 * choose what to play.
 */
#include "ui/framework/menus/StackBubble.h"

#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/UITweenController.h"

namespace {

constexpr int highestCount = 5;
/// A spawner of this width shows its badge unscaled.
constexpr float spawnerWidth = 45;

// 5 gives "5", 6 gives " 5+", and a negative count other than `attention` gives "0".
std::string FormatCount(int count) {
    if (count == StackBubbleController::attention) return "!";
    return count > highestCount ? " 5+" : std::to_string(std::max(count, 0));
}

}  // namespace

void StackBubbleController::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, stackCounter, canvasGroup, popUpTween, popDownTween, popAttractTween);
}
COMPONENT(StackBubbleController);

void StackBubbleController::SetStackCount(int count, bool firstTime) {
    // Empty before the first call, so a first 0 hides the badge at once and a first other count is
    // taken as a change.
    const std::optional<int> before = std::exchange(lastKnownCount, count);
    stackCounter->SetText(FormatCount(count));
    count == 0 ? Hide(firstTime || !before) : Show(before != count);
}

void StackBubbleController::SetStackString(std::string text, bool firstTime) {
    if (std::exchange(lastKnownString, text) == text) return;
    stackCounter->SetTemplateText(text);
    text == "0" ? Hide(firstTime) : Show(true);
}

void StackBubbleController::Show(bool pulses) {
    popDownTween->End();
    // The alpha is read before it is set to 1 below, since it tells a hidden badge, which pops up,
    // from a full one, which at most pulses.
    if (canvasGroup->GetAlpha() < 1) {
        popUpTween->Play();
    } else if (pulses) {
        popAttractTween->Play();
    }
    canvasGroup->SetAlpha(1);
}

void StackBubbleController::Hide(bool atOnce) {
    popUpTween->End();
    popAttractTween->End();
    if (atOnce) {
        popDownTween->End();
        canvasGroup->SetAlpha(0);
    } else if (canvasGroup->GetAlpha() > 0 && !popDownTween->IsPlaying()) {
        // A repeated 0 does not restart a pop down that is under way.
        popDownTween->Play();
    }
}

void StackBubbleSpawner::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, templateName, newsTemplateName, autoSize, startingCount, startingString);
}
COMPONENT(StackBubbleSpawner);

void StackBubbleSpawner::OnFirstFrame() {
    stackBubble = MakeBubble(templateName);
    if (!stackBubble) return;
    if (!newsTemplateName.empty()) newsBubble = MakeBubble(newsTemplateName);
    // A spawner 90 wide gives a scale of 2; a width of 0 would make the badge vanish and is passed
    // over.
    const float scale = GetRect().GetSize().x / spawnerWidth;
    if (autoSize && scale > 0) GetTransform().SetLocalScale({scale, scale, 1});
    if (const Ref<Image> placeholder = GetComponent<Image>()) placeholder->SetEnabled(false);

    if (!startingCount && !startingString.empty()) {
        stackBubble->SetStackString(startingString);
    } else {
        SetCount(startingCount.value_or(0));
    }
    onInit.Raise();
}

Ref<StackBubbleController> StackBubbleSpawner::MakeBubble(std::string_view shortName) {
    const Ref<StackBubbleController> prototype = UITemplates::GetTemplateComponent<StackBubbleController>(shortName);
    if (!prototype) return nullptr;
    const Ref<StackBubbleController> bubble = Instantiate(*prototype, GetObject());
    bubble->GetTransform().SetLocalPosition(Vec3(0));
    return bubble;
}

void StackBubbleSpawner::SetCount(int count, bool firstTime) {
    if (!stackBubble) {
        startingCount = count;
        return;
    }
    // With a news badge, at least one of the two gets 0: `attention` gives 0 and -1, a count of 3
    // gives 3 and 0.
    const bool isNews = newsBubble && count == StackBubbleController::attention;
    stackBubble->SetStackCount(isNews ? 0 : count, firstTime);
    if (newsBubble) newsBubble->SetStackCount(isNews ? count : 0, firstTime);
}

void StackBubbleSpawner::SetCountString(std::string text, bool firstTime) {
    if (stackBubble) return stackBubble->SetStackString(std::move(text), firstTime);
    startingCount.reset();
    startingString = std::move(text);
}
