#pragma once

#include "engine/scene/Component.h"

class Label;

/// The balloon with what a wrestler says at his entrance or after his win: `{"use": "battle/quip"}`. It grows with the
/// words, and is hidden while there are none.
class WrestlerQuip : public Component {
public:
    void Describe(Fields& f) override;
    void Say(const std::string& text);

private:
    Ref<Label> words;
};
