#include "battle/fight/scene/WrestlerQuip.h"

#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(WrestlerQuip);

void WrestlerQuip::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, words);
}

void WrestlerQuip::Say(const std::string& text) {
    words->SetText(text);
    GetObject().SetActive(!text.empty());
}
