#pragma once

#include "engine/base/Event.h"
#include "engine/scene/Component.h"
#include "superstars/rules/WrestlerItem.h"

class CharacterSelectItem;
class LevelData;
class TileList;
class UITweenController;

/// The drawer of the pre-battle popup in which the player picks an owned superstar for its third slot.
class CharacterSelect : public Component {
public:
    Event<const WrestlerPtr&> chosen;
    /// Raised when the player wants the slot empty.
    Event<> cleared;

    void Describe(Fields& f) override;

    /// Those whom the level blocks wear a lock. `picked` may be null.
    void Open(std::vector<WrestlerPtr> wrestlers, const LevelData& level, WrestlerPtr picked);
    void Close();
    bool IsOpen() const;

private:
    void OnSelectChar(Ref<CharacterSelectItem> item);
    void OnClickRemove();

    Ref<SceneObject> panel;
    Ref<TileList> list;
    Ref<SceneObject> removeButton;
    Ref<UITweenController> openTween;
};
