#pragma once

#include "engine/base/EnumNames.h"
#include "engine/scene/Component.h"

/// Paints the picture or label beside it in a colour of the running feud: `{"image": "shapes/rounded", "style":
/// "feudPrimary1"}`, and so on for the other three. The opacity stays as the template has it.
class FeudTint : public Component {
public:
    enum class Tone { Primary1, Primary2, Secondary1, Secondary2 };

    Tone tone = Tone::Primary1;

    void Describe(Fields& f) override;
    void OnEnable() override;

private:
    void Paint();
};

ENUM_NAMES(FeudTint::Tone, Primary1, Primary2, Secondary1, Secondary2);
