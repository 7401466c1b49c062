/*
 * Colours the background from the four colours of a Look, derives the gradients from what is then
 * on screen, and loads the logo and edge art. The order matters, because shading reads the present
 * colour of a part instead of taking one from the Look. The top section moves to a parent that the
 * caller names.
 */
#include "modes/pve/tiles/PVEBackgroundScript.h"

#include "core/util/HSVColorUtility.h"
#include "engine/canvas/Image.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "resources/loading/ShowPicture.h"

COMPONENT(PVEBackgroundScript);

namespace {

constexpr float lightening = 0.666f;
constexpr float darkening = -0.72f;

void Paint(const std::vector<Ref<Graphic>>& parts, Color color) {
    for (const Ref<Graphic>& part : parts) part->SetColor(color);
}

void Shade(const std::vector<Ref<Graphic>>& parts, float amount) {
    // The last argument is true for lightening (0.666) and false for darkening (-0.72).
    for (const Ref<Graphic>& part : parts)
        part->SetColor(HSVColorUtility::PopLumHSV(part->GetColor(), amount, amount > 0));
}

}  // namespace

void PVEBackgroundScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, topSectionRoot, OTALogoImage, OTAEdges, BGColor1, BGColor2, AccentColor1, AccentColor2);
    FIELDS(f, LightGradients, DarkGradients);
}

void PVEBackgroundScript::Populate(SceneObject& topRoot, const Look& look) {
    topSectionRoot->SetParent(topRoot);
    // Set after the change of parent, so that the section sits at its anchor under the new one.
    topSectionRoot->GetRect().SetAnchoredPosition({0, 0});
    Paint(BGColor1, look.primary1);
    Paint(BGColor2, look.primary2);
    Paint(AccentColor1, look.secondary1);
    Paint(AccentColor2, look.secondary2);
    // Painting must be over by now, or it would cover the shade of a part that is in both kinds of
    // list.
    Shade(LightGradients, lightening);
    Shade(DarkGradients, darkening);
    ShowPicture(look.logoArt, OTALogoImage);
    for (const Ref<Image>& edge : OTAEdges) ShowPicture(look.edgeArt, edge);
}
