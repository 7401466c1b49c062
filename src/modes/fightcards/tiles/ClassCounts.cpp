#include "modes/fightcards/tiles/ClassCounts.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "superstars/rules/WrestlerItem.h"

COMPONENT(ClassCounts);

void ClassCounts::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, classIcons, counts);
}

void ClassCounts::Show(std::span<const WrestlerPtr> wrestlers) {
    constexpr std::array classes{GemType::Black, GemType::Purple, GemType::Green,
                                 GemType::Red,   GemType::Blue,   GemType::Yellow};
    for (size_t index = 0; index < classes.size(); ++index) {
        classIcons.at(index)->SetSprite(SharedSpritesHolder::Instance()->GetClassIcon(classes[index]));
        const auto count = std::ranges::count(wrestlers, classes[index], &WrestlerItem::GetMainGemType);
        counts.at(index)->SetText(std::to_string(count));
    }
}
