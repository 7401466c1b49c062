#pragma once

#include <optional>

#include "engine/base/Color.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"
#include "engine/sound/AudioClip.h"

class Image;
class Label;
class Selectable;

/// How a plate of one rank looks and sounds. A template names it by its style: "gold".
struct PlateDress {
    SpritePtr sprite;
    SpritePtr pressedSprite;
    Color rivetColor;
    Color captionColor;
    float captionEdge = 0;
    AudioClip sound;
};
void ReadField(JsonView json, PlateDress& dress);

/// The plate of a title belt that shows the state of the widget around it: it sinks when pressed, springs back,
/// rises under the mouse, and shakes when it has to refuse. Its caption and icon fit themselves to its size.
class Plate : public Component {
public:
    void Describe(Fields& f) override;

    /// Changes its rank: "gold", "teal", "paper", "green" or "red".
    void SetStyle(std::string_view style);
    /// A key that begins with "!!" is translated. Empty for none.
    void SetCaption(std::string_view text);
    void SetIcon(SpritePtr sprite);
    /// What it wears in the widget's present state.
    const PlateDress& GetDress() const;

    void OnCreate() override;
    void OnEnable() override { Rest(); }
    void OnRectChanged() override;

private:
    void Arrange();
    void Dress();
    void Rest();
    void FollowWidget();
    void Knock();
    void Refuse();
    void StartMoving();
    Routine Move();
    /// False once all has come to rest.
    bool Advance(float seconds);
    void Pose();

    PlateDress dress;
    /// Worn in its stead by a toggle that is on.
    std::optional<PlateDress> chosenDress;
    PlateDress disabledDress;
    /// 0 lets it follow the plate's height.
    float captionSize = 0;
    /// Off where pictures at the plate's ends would half cover them.
    bool showsRivets = true;
    Ref<RectTransform> body;
    Ref<Image> metal;
    Ref<RectTransform> face;
    std::array<Ref<Image>, 2> rivets;
    Ref<Image> icon;
    Ref<Label> caption;

    Ref<Selectable> widget;
    RoutineHandle moving;
    bool isPressed = false;
    bool isHovered = false;
    bool hasRoomForRivets = false;
    /// Shares of their whole way: how far it is sunk and risen, and what is left of a bounce and of a shake.
    float sunk = 0;
    float risen = 0;
    float bounce = 0;
    float shake = 0;
};
