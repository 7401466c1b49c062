#pragma once

#include <span>

#include "engine/scene/Component.h"
#include "superstars/rules/IWrestlerOwner.h"

class Image;
class Label;

/// How many wrestlers of each class there are: "fightcards/class-counts".
class ClassCounts : public Component {
public:
    void Describe(Fields& f) override;
    void Show(std::span<const WrestlerPtr> wrestlers);

private:
    std::vector<Ref<Image>> classIcons;
    std::vector<Ref<Label>> counts;
};
