#include "battle/board/view/marks/PZGameGemModifierIcon.h"

#include "battle/board/rules/core/BoardChange.h"
#include "battle/board/rules/level/BoardTemplate.h"
#include "battle/board/tables/GemModifierData.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

COMPONENT(PZGameGemModifierIcon);

namespace {

/// A level may give an obstacle more hits than its drawing has stages for.
bool HasUnseenHits(const BoardLook& look) {
    if (look.counter < 2) return false;
    const JsonObject& keys = look.boardTemplate->keys;
    const std::string picture = QZUtils::LoadString(keys, "picture", "");
    if (picture.find("{charge}") != std::string::npos || picture.find("{parts}") != std::string::npos) return false;
    return look.counter >
           std::max(QZUtils::LoadInt(keys, "pictureHits", 1), QZUtils::LoadInt(keys, "startingCounter", 1));
}

}  // namespace

bool PZGameGemModifierIcon::IsShownOn(const BoardLook& look) {
    if (look.modifier == GemModifier::None) return HasUnseenHits(look);
    return GemModifierDataManager::IsGemModifierVisible(look.modifier, look.modifierOwner);
}

void PZGameGemModifierIcon::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, frame, modifierIcon, counterPill, counterLabel, frameDrawing);
}

void PZGameGemModifierIcon::Show(const BoardLook& look) {
    const GemModifierData* row = GemModifierDataManager::GetDataByModifier(look.modifier);
    const std::optional<std::string> path = row ? row->GetTexturePath(look.modifierOwner, look.counter) : std::nullopt;
    SetSprite(path ? Sprite::Load(*path) : nullptr);
    const char* owner = look.modifierOwner < 0 ? "nobody" : look.modifierOwner == 0 ? "own" : "rival";
    frame->GetObject().SetActive(look.modifier != GemModifier::None);
    frame->SetSprite(Sprite::Load(fmt::format("{}#{} {}", frameDrawing, owner, GetEnumName(look.modifier))));
    counterPill->GetObject().SetActive(look.counter > 1);
    counterLabel->SetText(fmt::format("{}{}", look.modifier == GemModifier::Multiplier ? "×" : "", look.counter));
}

void PZGameGemModifierIcon::SetSprite(SpritePtr sprite) {
    modifierIcon->GetObject().SetActive(sprite != nullptr);
    modifierIcon->SetSprite(std::move(sprite));
}

void PZGameGemModifierIcon::SetAlpha(float alpha) {
    frame->SetAlpha(alpha);
    modifierIcon->SetAlpha(alpha);
    counterPill->SetAlpha(alpha);
    counterLabel->SetAlpha(alpha);
}
