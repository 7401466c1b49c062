/*
 * Gives screens the colours, sprite names, pictures and texts for wrestlers and weapons. Colours
 * and sprite names start from a gem type, which the shared sprite holders translate. Pictures and
 * effect texts go straight into the image or labels that the caller passes in.
 */
#include "superstars/WrestlerDisplay.h"

#include "engine/canvas/Image.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "icons/SharedSpritesHolderDW.h"
#include "resources/loading/ShowPicture.h"
#include "superstars/rules/WeaponItem.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"

Color WrestlerDisplay::GetClassColor(const WrestlerItem& wrestler) {
    return SharedSpritesHolderDW::Instance()->GetGemColor(wrestler.GetMainGemType());
}

Color WrestlerDisplay::GetCharacterClassColor(const WrestlerData& form) {
    return SharedSpritesHolderDW::Instance()->GetGemColor(form.GetCharacterClass());
}

std::string WrestlerDisplay::GetClassGemSpriteName(const WrestlerItem& wrestler) {
    const int colorIndex = SharedSpritesHolder::GetGemTypeIndex(wrestler.GetMainGemType());
    return SharedSpritesHolder::GetClassIconNameFromEra(colorIndex, wrestler.Form->SSGroup->SuperstarStyle);
}

void WrestlerDisplay::LoadEraIconFromODL(const EraAndStableData& row, Ref<Image> image) {
    ShowPicture(row.LogoTexture, image);
}

void WrestlerDisplay::UpdateDescription(const WeaponItem& weapon, std::span<const Ref<Label>> labels) {
    for (int index = 0; index < std::ssize(labels); ++index) {
        // A null label still uses up its index, so the labels after it keep their effects.
        if (!labels[index]) continue;
        labels[index]->GetObject().SetActive(index < std::ssize(weapon.EffectItems()));
        // With two effects and three labels, index 2 hides the third label but still asks for its
        // text, so GetEffectDescription has to accept an index past the last effect.
        labels[index]->SetText(weapon.GetEffectDescription(index));
    }
}
