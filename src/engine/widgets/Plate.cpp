/*
 * Shows the state of the `Selectable` around it as a plate. The widget's events set goals and
 * start one routine, whose frames bring four shares nearer to those goals, and `Pose` turns the
 * shares into offsets and a scale. Sprites and colours come from the dress that fits the widget's
 * state and change at once; only movement takes time. A change of size, caption or icon runs
 * `Arrange`, `Dress` and `Pose` in that order, because `Dress` needs the room for rivets that
 * `Arrange` has found.
 */
#include "engine/widgets/Plate.h"

#include <numbers>

#include "engine/base/Clock.h"
#include "engine/canvas/Image.h"
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/sound/AudioMixer.h"
#include "engine/templates/Fields.h"
#include "engine/templates/Theme.h"
#include "engine/text/Label.h"
#include "engine/widgets/Selectable.h"

namespace {

constexpr float sinkDepth = 5;
constexpr float sinkSeconds = 0.06f;
constexpr float bounceSeconds = 0.12f;
constexpr float bounceOvershoot = 0.04f;
constexpr float hoverRise = 2;
constexpr float hoverSeconds = 0.06f;
constexpr float shakeReach = 7;
constexpr float shakeSeconds = 0.3f;
// A whole number, so that the sine in `Pose` is zero at both the start and the end of a shake.
constexpr float shakeSwings = 3;

/// Below this height, cuts, ink and lip shrink with the plate.
constexpr float fullSizeHeight = 56;
constexpr float lipHeight = 7;
constexpr float narrowestWithRivets = 150;
/// Anything higher is a card, whose pictures would cover them.
constexpr float highestWithRivets = 100;
constexpr float marginWithRivets = 26;
constexpr float plainMargin = 10;
constexpr float captionShare = 26.0f / 60;
constexpr float largestCaption = 40;
constexpr float iconShare = 0.66f;

/// Tells whether there is way left.
bool Approach(float& value, float goal, float step) {
    // The last step lands exactly on the goal, so the value cannot swing around it and the
    // comparison below does become false.
    value = std::abs(goal - value) <= step ? goal : value + std::copysign(step, goal - value);
    return value != goal;
}

JsonView FindDress(std::string_view style) {
    const JsonView dress = Theme::FindStyle(style)["Plate.dress"];
    if (!dress) Throw("The theme has no style \"{}\" for plates", style);
    return dress;
}

}  // namespace

// A template may give a style's name or write the dress out; a name is first swapped for the
// theme's entry. `SetStyle` passes the entry itself and so skips that step.
void ReadField(JsonView json, PlateDress& dress) {
    if (json.IsText()) json = FindDress(json.AsText());
    ReadField(json["sprite"], dress.sprite);
    ReadField(json["pressedSprite"], dress.pressedSprite);
    ReadField(json["rivetColor"], dress.rivetColor);
    ReadField(json["captionColor"], dress.captionColor);
    ReadField(json["captionEdge"], dress.captionEdge);
    ReadField(json["sound"], dress.sound);
}

void Plate::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, dress, chosenDress, disabledDress, captionSize, showsRivets, body, metal, face, rivets, icon, caption);
}
COMPONENT(Plate);

// Replaces only the ordinary dress. While `disabledDress` or `chosenDress` is worn, the new style
// does not show yet.
void Plate::SetStyle(std::string_view style) {
    ReadField(FindDress(style), dress);
    Dress();
}

// An icon moves to the left end or back to the middle as the caption comes and goes, so the whole
// plate is laid out again.
void Plate::SetCaption(std::string_view text) {
    caption->SetTemplateText(text);
    OnRectChanged();
}

void Plate::SetIcon(SpritePtr sprite) {
    icon->SetSprite(std::move(sprite));
    OnRectChanged();
}

// Without a widget the plate is a still picture in its ordinary dress, and nothing ever sets it
// moving.
void Plate::OnCreate() {
    widget = GetComponentInParents<Selectable>();
    if (!widget) return;
    widget->lookChanged.Connect(this, &Plate::FollowWidget);
    widget->accepted.Connect(this, &Plate::Knock);
    widget->refused.Connect(this, &Plate::Refuse);
}

// Jumps to the unpressed pose without any movement. A routine that is still running finds every
// share at its goal and ends by itself.
void Plate::Rest() {
    isPressed = isHovered = false;
    sunk = risen = bounce = shake = 0;
    OnRectChanged();
}

void Plate::OnRectChanged() {
    Arrange();
    Dress();
    Pose();
}

// Disabled goes before chosen. The result refers to one of the plate's own members, and `Dress`
// relies on that.
const PlateDress& Plate::GetDress() const {
    if (widget && !widget->IsInteractable()) return disabledDress;
    return chosenDress && widget && widget->IsChosen() ? *chosenDress : dress;
}

// An icon stands in the middle, or at the left end when there is a caption too.
void Plate::Arrange() {
    const Vec2 size = GetRect().GetSize();
    const float side = std::min(size.x, size.y);
    // A plate 42 high gets a scale of 0.75 and a lip of 5.25; below 28 the scale stays at 0.5.
    const float scale = std::clamp(side / fullSizeHeight, 0.5f, 1.0f);
    metal->SetSliceScale(scale);
    face->SetSizeDelta({0, -lipHeight * scale});

    const bool hasIcon = icon->GetSprite() != nullptr;
    const float iconSize = side * iconShare;
    const bool isAtLeft = !caption->GetText().empty();
    const Vec2 iconAnchor(isAtLeft ? 0 : 0.5f, 0.5f);
    icon->SetEnabled(hasIcon);
    // With a caption, a side of 60 gives an icon of 39.6 whose centre lies 29.8 from the left end.
    icon->GetRect().Place(iconAnchor, iconAnchor, {isAtLeft ? plainMargin + iconSize / 2 : 0, 0}, Vec2(iconSize));

    hasRoomForRivets =
        showsRivets && size.x >= narrowestWithRivets && size.y <= highestWithRivets && !(hasIcon && isAtLeft);
    const float margin = hasRoomForRivets ? marginWithRivets : plainMargin;
    // The caption begins where the icon ends, and keeps only the margin on the right.
    caption->GetRect().SetOffsets({margin + (hasIcon ? iconSize : 0), 0}, {-margin, 0});
    // A height of 60 gives a size of 26; from a height of about 92 on, the limit of 40 holds.
    caption->SetFontSize(captionSize > 0 ? captionSize : std::min(size.y * captionShare, largestCaption));
}

void Plate::Dress() {
    const PlateDress& worn = GetDress();
    metal->SetSprite(isPressed ? worn.pressedSprite : worn.sprite);
    for (const Ref<Image> rivet : rivets) {
        rivet->SetColor(worn.rivetColor);
        rivet->SetEnabled(hasRoomForRivets && !isPressed);
    }
    // Compares addresses, not contents: a disabled dress that equals the ordinary one still greys
    // the icon.
    icon->SetEffect(&worn == &disabledDress ? PictureEffect::Grey : PictureEffect::None);
    caption->SetColor(worn.captionColor);
    caption->SetEdge(worn.captionEdge);
}

void Plate::FollowWidget() {
    // Once the widget is inactive the plate must not stay half sunk, so it goes to rest at once.
    if (!IsActiveAndEnabled() || !widget->IsActiveAndEnabled()) return Rest();
    const SelectionState state = widget->GetState();
    const bool wasPressed = std::exchange(isPressed, state == SelectionState::Pressed);
    // Any way out of the pressed state starts a bounce, even sliding off or being disabled; a new
    // press cuts a running bounce short.
    if (wasPressed != isPressed) bounce = wasPressed ? 1 : 0;
    isHovered = state == SelectionState::Highlighted;
    Dress();
    StartMoving();
}

// Plays the sound of the dress worn now, so a refused try sounds like `disabledDress`.
void Plate::Knock() {
    AudioMixer::Get().Play({.clip = GetDress().sound});
}

void Plate::Refuse() {
    Knock();
    shake = 1;
    StartMoving();
}

void Plate::StartMoving() {
    // A running routine reads the goals afresh each frame, so a second one is not needed and would
    // double the speed.
    if (!moving.IsActive()) moving = StartRoutine(Move());
}

// Real time, because buttons answer while the game is paused.
Routine Plate::Move() {
    while (Advance(World::GetClock().GetRealFrameTime())) co_await NextFrame();
}

bool Plate::Advance(float seconds) {
    // The flags serve as goals of 0 and 1. `|=` is used because `||` would skip the later shares
    // while an earlier one still moves. At 60 frames a second, sinking advances by about 0.28 a
    // frame and takes four frames.
    bool isMoving = Approach(sunk, isPressed, seconds / sinkSeconds);
    isMoving |= Approach(risen, isHovered, seconds / hoverSeconds);
    isMoving |= Approach(bounce, 0, seconds / bounceSeconds);
    isMoving |= Approach(shake, 0, seconds / shakeSeconds);
    Pose();
    return isMoving;
}

// The shake's reach shrinks along with its share. The bounce is zero at shares 1 and 0 and largest
// halfway, at a scale of 1.04. On a press the metal's upper edge starts 5 up and comes down to 0;
// on release it starts 5 down and rises.
void Plate::Pose() {
    constexpr float pi = std::numbers::pi_v<float>;
    body->SetAnchoredPosition({shakeReach * shake * std::sin(2 * pi * shakeSwings * shake), hoverRise * risen});
    body->GetTransform().SetLocalScale(Vec3(Vec2(1 + bounceOvershoot * std::sin(pi * bounce)), 1));
    // The pressed picture is drawn fully sunk; on the way, the upper edge makes up the difference.
    metal->GetRect().SetOffsets({0, 0}, {0, sinkDepth * (isPressed - sunk)});
    face->SetAnchoredPosition({0, -sinkDepth * sunk});
}
