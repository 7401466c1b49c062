#include "modes/lineup/tiles/CardEmblem.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "resources/loading/ShowPicture.h"

COMPONENT(CardEmblem);

void CardEmblem::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, trimShade, trim, ground, rays, emblem);
}

void CardEmblem::Show(const std::string& picture, Color rayColor, Color groundColor, Color trimColor,
                      Color trimShadeColor) {
    trimShade->SetColor(trimShadeColor);
    trim->SetColor(trimColor);
    ground->SetColor(groundColor);
    rays->SetColor(rayColor);
    ShowPicture(picture, emblem);
}
