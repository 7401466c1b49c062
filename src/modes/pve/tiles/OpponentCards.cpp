/*
 * Lays out a row of small cards, centred on its group and turned like a fan, and totals the talent
 * of the wrestlers on them. Each call of Show destroys the old cards and builds new ones from a
 * shared template. The spacing is worked out once, before the first card is made.
 */
#include "modes/pve/tiles/OpponentCards.h"

#include "core/text/FillText.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "roster/tiles/cards/CharacterBladeScript.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/UITemplates.h"

COMPONENT(OpponentCards);

namespace {

constexpr float cardGap = 14;

}  // namespace

void OpponentCards::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, PortraitBladeGroup, TalentLabel, cardScale, fanAngle);
}

void OpponentCards::Show(std::span<const WrestlerPtr> opponents, Color portraitTint) {
    auto& prototype = UITemplates::RequireTemplateComponent<CharacterBladeScript>("frontEnd_characterBlade_mini");
    const int count = opponents.size();
    const float width = prototype.GetRect().GetSize().x * cardScale;
    // With cards 100 wide in a group of 300, three cards take min(114, 200 / 2) = 100 and fill it
    // exactly, while two keep the full 114. The max avoids a division by zero for a single card.
    const float step = std::min(width + cardGap, (PortraitBladeGroup->GetSize().x - width) / std::max(count - 1, 1));

    PortraitBladeGroup->GetObject().DestroyChildren();
    int talent = 0;
    // The first opponent is made last, so that he lies on top.
    for (int slot = count - 1; slot >= 0; --slot) {
        const Ref<CharacterBladeScript> card = Instantiate(prototype, PortraitBladeGroup->GetObject());
        card->Populate(opponents[slot], true, slot, true);
        card->SetButtonsInteractable(false);
        card->SetPortraitTint(portraitTint);
        // Three cards get -1, 0 and 1, two get -0.5 and 0.5, so position and angle are symmetrical
        // about the middle.
        const float fromMiddle = slot - (count - 1) / 2.0f;
        card->GetRect().SetAnchoredPosition({fromMiddle * step, 0});
        card->GetTransform().SetLocalScale(Vec3(cardScale));
        card->GetTransform().SetLocalEulerAngles({0, 0, -fromMiddle * fanAngle});
        talent += opponents[slot]->Talent();
    }
    TalentLabel->SetText(FillText("{0}", {talent}));
}
