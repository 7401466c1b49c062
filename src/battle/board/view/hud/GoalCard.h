#pragma once

#include "battle/board/view/pieces/Gesture.h"
#include "engine/canvas/Sprite.h"
#include "engine/scene/Component.h"

class Image;
class Label;
class PZGame;

/// One goal of a level: what it asks for, and how many are still missing or a check mark.
class GoalCard : public Component {
public:
    /// What stands for a goal now; that of pieces in order changes as they are collected.
    static SpritePtr GetPicture(const PZGame& game, int goalIndex);

    void Describe(Fields& f) override;
    void OnFrame() override;

    void SetPicture(SpritePtr sprite);
    int GetRemaining() const { return remaining; }
    void SetRemaining(int newCount);
    void Bump();
    /// The middle of its picture, in the world.
    Vec2 GetTarget() const;

private:
    Ref<Transform> body;
    Ref<Image> icon;
    Ref<Label> count;
    Ref<SceneObject> check;

    int remaining = -1;
    Gesture gesture;
};
