#pragma once

#include "engine/scene/Component.h"

class Label;

/// A marquee: runs a text through its rectangle from right to left, again and again. The template is "ui/marquee".
class ScrollTextObject : public Component {
public:
    void Describe(Fields& f) override;

    /// Takes a text that is translated already.
    void ResetText(std::string newText);

    void OnFrame() override;
    void OnRectChanged() override { period = 0; }

private:
    void WriteCopies();

    /// It has no width, and stands at the left edge.
    Ref<Label> objText;
    float marqueeSpeedPixelPerSec = 50;

    std::string text;
    /// The width of one copy with its gap; 0 while the copies are out of date.
    float period = 0;
    /// Of the first copy, from the right edge.
    float travel = 0;
};
