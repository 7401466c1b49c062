#include "core/language/LocalizedAsset.h"

#include "core/language/Language.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"

void LocalizedAsset::Describe(Fields& f) {
    Component::Describe(f);
    ACTIONS(f, ChangedLanguage);
}
COMPONENT(LocalizedAsset);

void LocalizedAsset::ChangedLanguage() {
    Image& image = *GetComponent<Image>();
    if (!image.GetSprite()) return;
    const std::string_view language = GetEnumName(Language::CurrentLanguage());
    image.SetOverrideSprite(Sprite::Find(fmt::format("localized/{}/{}", language, image.GetSprite()->GetName())));
}
