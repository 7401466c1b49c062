#include "roster/tiles/EnhanceRewardItemScript.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "icons/SharedSpritesHolder.h"
#include "roster/rules/EnhanceInfo.h"
#include "superstars/rules/WrestlerItem.h"
#include "ui/framework/screens/UITemplates.h"

void EnhanceRewardItemScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, icon, title, body);
}

void EnhanceRewardItemScript::Show(const EnhanceInfo& info) {
    Populate(SharedSpritesHolder::Instance()->GetSSEnhanceTypeIcon(static_cast<int>(info.Type)), info.Title, info.Body);
}

void EnhanceRewardItemScript::Populate(SpritePtr sprite, std::string_view text, std::string_view explanation) {
    icon->GetObject().SetActive(sprite != nullptr);
    icon->SetSprite(std::move(sprite));
    title->SetText(text);
    body->SetText(explanation);
}

namespace {

void FillSample(EnhanceRewardItemScript& row) {
    row.Show(GetSSEnhanceInfoAtNextRarity(WrestlerItem("CH_oma")).back());
}

}  // namespace

SCREEN("frontEnd_enhance_item", EnhanceRewardItemScript, FillSample);
