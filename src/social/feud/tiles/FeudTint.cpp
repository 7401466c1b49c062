#include "social/feud/tiles/FeudTint.h"

#include "engine/canvas/Graphic.h"
#include "engine/templates/Fields.h"
#include "social/feud/FactionFeudManager.h"

COMPONENT(FeudTint);

void FeudTint::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, tone);
}

void FeudTint::OnEnable() {
    const Ref<FactionFeudManager> feuds = FactionFeudManager::Instance();
    if (!feuds) return;
    feuds->changed.Connect(this, &FeudTint::Paint);
    Paint();
}

void FeudTint::Paint() {
    const std::shared_ptr<const FactionFeudData> feud = FactionFeudManager::Instance()->GetFeud();
    if (!feud) return;
    const std::array tones{feud->primaryColor1, feud->primaryColor2, feud->secondaryColor1, feud->secondaryColor2};
    const Ref<Graphic> graphic = GetComponent<Graphic>();
    graphic->SetColor(tones.at(static_cast<size_t>(tone)).WithAlpha(graphic->GetColor().a));
}
