#pragma once

#include <functional>

#include "engine/base/Color.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"

class Button;
class Image;
class Label;

/// One thing in the level editor's palette: a piece, a tile, or a goal that can be added.
class EditorBrushTile : public Component {
public:
    struct Item {
        SpritePtr picture;
        std::string name;
        bool isChosen = false;
        std::function<void()> choose;
    };

    void Describe(Fields& f) override;
    void Show(const Item& item);

private:
    void OnClickBrush();

    Ref<Image> picture;
    Ref<Label> nameLabel;
    Ref<SceneObject> chosenMark;
    std::function<void()> choose;
};

/// One line of the level editor's lists: something that can be made more or less, changed or taken out.
class EditorRow : public Component {
public:
    struct Item {
        SpritePtr picture;
        std::string name;
        std::string note;
        /// The note tells of a fault.
        bool isFaulty = false;
        std::string value;
        /// What a tap on the value does. With it, the value looks like a field.
        std::function<void()> tapValue;
        /// Gets -1 or 1. Without it the row has no such plates.
        std::function<void(int)> step;
        /// Without it the row has no plate with a pencil.
        std::function<void()> change;
        /// Without it the row has no plate for it.
        std::function<void()> remove;
    };

    void Describe(Fields& f) override;
    void Show(const Item& newItem);

private:
    void OnClickValue();
    void OnClickStep(int direction);
    void OnClickChange();
    void OnClickRemove();

    Ref<Image> picture;
    Ref<Label> nameLabel;
    Ref<Label> note;
    Ref<Label> value;
    Ref<Button> valueButton;
    Ref<SceneObject> valueField;
    std::array<Ref<Button>, 2> stepButtons;
    Ref<Button> changeButton;
    Ref<Button> removeButton;
    Color noteColor;
    Color faultColor;
    Item item;
};
