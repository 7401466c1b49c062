#pragma once

#include "battle/board/rules/core/BoardChange.h"
#include "battle/board/view/pieces/Gesture.h"
#include "engine/scene/Component.h"

class BoardGeometry;
class Image;

/// The picture of a piece or a tile, and the gesture that it is making. Its `BoardView` poses it every frame.
class LookView : public Component {
public:
    void Describe(Fields& f) override;

    const BoardLook& GetLook() const { return look; }
    virtual void SetLook(const BoardLook& value);
    void Play(Gesture value) { gesture = value; }
    void Play(Gesture::Kind kind, double time) { gesture = Gesture::Start(kind, time); }
    /// It is making its last gesture, and the board no longer has it.
    bool IsLeaving() const { return gesture.kind >= Gesture::Kind::Pop; }
    bool IsGone(double time) const { return IsLeaving() && gesture.IsOver(time); }
    bool IsGesturing(double time) const { return !gesture.IsOver(time); }

protected:
    virtual std::string GetPicture() const;
    void ShowPicture();
    /// `scale` is on top of the gesture's.
    void Pose(const BoardGeometry& geometry, Vec2 place, float scale, double time);

    Ref<Image> image;

private:
    BoardLook look;
    Gesture gesture;
};
