/*
 * Opens, sizes, places and closes the tip. Texts and templates both go through Open, which first
 * closes the tip before, then fill the paper and end in PlaceBody, since placing needs the
 * finished size. World positions count from the middle of the screen, so the sign of a coordinate
 * tells in which half the target lies. Timeout, press, back key and screen change all close
 * through OnClickClose, which starts the hide; Cleanup follows when that is done.
 */
#include "ui/framework/overlays/UIToolTipController.h"

#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "core/time/ServerClock.h"
#include "core/util/Strings.h"
#include "engine/graphics/Display.h"
#include "engine/input/InputModule.h"
#include "engine/layout/Layout.h"
#include "engine/layout/LayoutElement.h"
#include "engine/layout/LayoutGroup.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Templates.h"
#include "engine/text/Label.h"
#include "ui/framework/input/BackButtonManager.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"
#include "ui/framework/tweens/Tweens.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(UIToolTipController);

namespace {

using TailDirection = UIToolTipController::TailDirection;
using enum TailDirection;

constexpr float textPadding = 16;
constexpr float templatePadding = 4;
/// The tail stays this far from the paper's round corners.
constexpr float cornerRoom = 12;

/// `place` runs from -0.5 to 0.5 across the screen.
TailDirection Resolve(TailDirection wish, Vec2 place) {
    // The tail points to the nearer edge, so the paper lies towards the middle: a target at y 0.3
    // gives Up and a paper below it.
    if (wish == AutoUpDown) return place.y > 0 ? Up : Down;
    if (wish == AutoLeftRight) return place.x > 0 ? Right : Left;
    if (wish != Auto) return wish;
    // The two diagonals cut the screen into four triangles. At (0.4, 0.1) y is above -x but below
    // x, which gives Right.
    const bool isLowOrLeft = place.y < -place.x;
    if (place.y > place.x) return isLowOrLeft ? Left : Up;
    return isLowOrLeft ? Down : Right;
}

// Needs a resolved direction: an automatic one would give the zero vector.
Vec2 ToVector(TailDirection direction) {
    return {(direction == Right) - (direction == Left), (direction == Up) - (direction == Down)};
}

TailDirection GetOpposite(TailDirection direction) {
    if (direction == Left || direction == Right) return direction == Left ? Right : Left;
    return direction == Up ? Down : Up;
}

template <class Tween>
void CopyAndPlay(const UITweenController& tweens, SceneObject& target) {
    const Tween& original = *tweens.GetComponent<Tween>();
    // The tween of an earlier call goes first, so that copies do not pile up on the target.
    Destroy(target.GetComponent<Tween>());
    const Ref<Tween> copy = target.AddComponent<Tween>();
    copy->duration = original.duration;
    copy->animationCurve = original.animationCurve;
    copy->from = original.from;
    copy->to = original.to;
    copy->PlayForward();
}

}  // namespace

void UIToolTipController::Config::Describe(Fields& f) {
    FIELDS(f, tailDirection, fixedWidth, fixedHeight, timeout, maxWidth);
}

void UIToolTipController::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, root, body, tailTransform, text, showTween, hideTween, defaultMaxWidth);
    ACTIONS(f, OnClickClose);
}

void UIToolTipController::OnCreate() {
    Singleton::OnCreate();
    GetInputModule().pressed.Connect(this, &UIToolTipController::OnPress);
    UIManager::Instance()->onScreenChanging.Connect(this, &UIToolTipController::OnClickClose);
}

void UIToolTipController::OnFrame() {
    if (endTime) ShowCountdown();
}

void UIToolTipController::Show(SceneObject& target, Config& config, std::string tip, float maxWidth,
                               std::optional<DateTime> end) {
    Show(target.GetTransform().GetPosition(), config, std::move(tip), maxWidth, end);
}

void UIToolTipController::Show(Vec3 position, Config& config, std::string tip, float maxWidth,
                               std::optional<DateTime> end) {
    // Comes before endTime is set, because closing the previous tip clears it.
    Open(position, config, textPadding);
    textOrigin = QelLocalization::Get(tip);
    endTime = end;
    text->GetObject().SetActive(true);
    text->SetText(textOrigin);
    // Written before the measuring, so that the paper gets room for the countdown's lines.
    if (endTime) ShowCountdown();
    // The caller's width wins over the config's, and SizeText falls back to defaultMaxWidth when
    // neither is positive.
    SizeText(config, maxWidth > 0 ? maxWidth : config.maxWidth);
    PlaceBody();
    BackButtonManager::SetTakesBackKey({this, &UIToolTipController::OnClickClose}, true);
}

void UIToolTipController::ShowTemplate(SceneObject& target, Config& config, std::string_view templateName,
                                       const ScreenInfo& info) {
    ShowTemplate(target.GetTransform().GetPosition(), config, UITemplates::RequireTemplate(templateName), info);
}

void UIToolTipController::ShowTemplate(Vec3 position, Config& config, SceneObject& prototype, const ScreenInfo& info) {
    Open(position, config, templatePadding);
    text->GetObject().SetActive(false);
    screen = Instantiate(prototype, body->GetObject());
    // Populated before PlaceBody, which measures the content. A template without the component is
    // shown as it is.
    if (UIToolTipScreen* content = screen->GetComponent<UIToolTipScreen>()) content->Populate(info);
    PlaceBody();
}

void UIToolTipController::Open(Vec3 position, Config& config, float padding) {
    OnClickClose();
    // Cuts short a hide that is still running, perhaps begun by the line above; its Cleanup would
    // otherwise destroy the new content and switch the root off.
    hideTween->End();
    isOpen = true;
    root->SetActive(true);
    root->GetTransform().SetPosition(position);
    // The caller finds the resolved direction in the config; a later flip in PlaceBody changes
    // only tailDirection.
    tailDirection = config.tailDirection = Resolve(config.tailDirection, Vec2(position) / Display::GetUnitSize());
    body->GetComponent<LayoutGroup>()->SetPadding(Vec4(padding));
    if (config.timeout > 0) timeout = CallLater(config.timeout, [this] { OnClickClose(); });
    showTween->Play();
}

void UIToolTipController::SizeText(const Config& config, float maxWidth) {
    // The paper's width less the padding on both sides: 250 leaves 218 for the text.
    const float room = (maxWidth > 0 ? maxWidth : defaultMaxWidth) - 2 * textPadding;
    const float width = std::min(std::ceil(text->GetPreferredWidth()), room);
    const Ref<LayoutElement> size = text->GetObject().GetOrAddComponent<LayoutElement>();
    size->SetPreferred(Horizontal, config.fixedWidth >= 1 ? config.fixedWidth : width);
    size->SetPreferred(Vertical, config.fixedHeight >= 1 ? config.fixedHeight : -1);
}

// A paper that has no room between its target and the screen's edge goes to the other side of the target. One that is
// too long for that side as well covers the target.
void UIToolTipController::PlaceBody() {
    Layout::RebuildNow(body->GetObject());
    const Vec2 pointing = ToVector(tailDirection);
    // What paper and tail take up along the pointing axis. The tail's x size is its length, as it
    // points right when it is not turned.
    const float length = std::abs(glm::dot(body->GetSize(), pointing)) + tailTransform->GetSize().x;
    const float halfScreen = std::abs(glm::dot(Display::GetUnitSize(), pointing)) / 2;
    // How far the target stands from the middle towards the paper's side. With half a screen of
    // 400, a target at y 300 and the tail pointing down, a length of 150 would reach 450, so the
    // paper flips below the target.
    const float pastMiddle = -glm::dot(Vec2(root->GetTransform().GetPosition()), pointing);
    if (pastMiddle > 0 && pastMiddle + length > halfScreen) tailDirection = GetOpposite(tailDirection);
    PlaceBodyAtTail();

    // The side across the middle offers half a screen plus the target's distance. With 400 and 300
    // a length of 750 lacks 50, so the paper moves 50 over the target, and the tail is hidden.
    const float outside = std::max(std::ceil(length - std::abs(pastMiddle) - halfScreen), 0.0f);
    body->SetAnchoredPosition(body->GetAnchoredPosition() + ToVector(tailDirection) * outside);
    tailTransform->GetObject().SetActive(outside == 0);
}

// The paper slides along its tail as far as the target stands along the screen, which keeps it on the screen.
void UIToolTipController::PlaceBodyAtTail() {
    const Vec2 pointing = ToVector(tailDirection);
    const Vec2 tail = tailTransform->GetSize();
    tailTransform->GetTransform().SetLocalEulerAngles({0, 0, glm::degrees(std::atan2(pointing.y, pointing.x))});

    const Axis along = pointing.x == 0 ? Horizontal : Vertical;
    const float place = root->GetTransform().GetPosition()[along] / Display::GetUnitSize()[along] + 0.5f;
    // Keeps the tail off the corners: a tail 16 thick on a paper 200 wide gives 20 / 200 = 0.1.
    // The cap of 0.5 keeps the clamp's bounds in order on a very small paper.
    const float margin = std::min((tail.y / 2 + cornerRoom) / body->GetSize()[along], 0.5f);
    // Up gives (0.5, 1), the top edge, so the paper hangs below the target with the tail's length
    // between them. The other axis is then replaced by the target's place on the screen.
    Vec2 pivot = (pointing + 1.f) / 2.f;
    pivot[along] = std::clamp(place, margin, 1 - margin);
    body->SetPivot(pivot);
    body->SetAnchoredPosition(-pointing * tail.x);
}

// Runs each frame but sets the label only when the whole second changes; shownSeconds is empty for
// a new tip, which lets the first call through. Past the end it stays at 0, and the tip stays
// open.
void UIToolTipController::ShowCountdown() {
    const auto left = std::chrono::floor<std::chrono::seconds>(*endTime - QZUtils::ServerTimeUtc());
    const int64_t seconds = std::max<int64_t>(left.count(), 0);
    if (std::exchange(shownSeconds, seconds) == seconds) return;
    const std::string timer = QZUtils::DurationToString(seconds);
    text->SetText(textOrigin + "\n\n" + ReplaceAll(QelLocalization::Get("!!TIMER_COUNTDOWN"), "<timer>", timer));
}

void UIToolTipController::OnPress(const PointerEvent& event) {
    if (!event.hit || !event.hit->IsInside(*root)) OnClickClose();
}

void UIToolTipController::OnClickClose() {
    // Further calls are dropped, so the hide starts once for each tip. The root stays active until
    // Cleanup, so IsActive is still true while the hide plays.
    if (!std::exchange(isOpen, false)) return;
    endTime.reset();
    shownSeconds.reset();
    timeout.Stop();
    BackButtonManager::SetTakesBackKey({this, &UIToolTipController::OnClickClose}, false);
    hideTween->PlayWithCallback({this, &UIToolTipController::Cleanup});
}

void UIToolTipController::CopyAndPlayTweenController(const UITweenController& tweens, SceneObject& target) {
    target.SetActive(true);
    CopyAndPlay<TweenColor>(tweens, target);
    CopyAndPlay<TweenAlpha>(tweens, target);
}

void UIToolTipController::Cleanup() {
    // Destroyed only after the hide, so that the content stays on the paper while it plays.
    Destroy(screen);
    root->SetActive(false);
}
