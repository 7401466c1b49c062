/*
 * Measures two costs of text: giving a label its text and asking for its mesh, and turning the
 * outline of one ideograph into a distance field. The label must not allocate when its text stays
 * the same, and the field must take under 1 ms.
 */
#include "Figure.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"
#include "engine/text/DistanceField.h"
#include "engine/text/FontLibrary.h"
#include "engine/text/Label.h"

FIGURES(Labels) {
    const World world;
    const JsonDocument node = JsonDocument::Parse(R"({"label": "", "style": "title", "box": [300, 50]})");
    const Ref<Label> label = Templates::Build(node.GetRoot())->GetComponent<Label>();
    const auto show = [&](std::string_view text) {
        label->SetText(text);
        benchmark::DoNotOptimize(label->GetMesh());
    };
    bool isOdd = false;
    // The flag flips before each call, so the label gets a different text every time.
    const double changed = MeasureSeconds([&] { show((isOdd = !isOdd) ? "Score 48,250" : "Score 48,251"); }) * 1e6;
    const double same = MeasureSeconds([&] { show("Score 48,250"); }) * 1e6;
    // The line before has left this very text in the label, so only the unchanged case is counted.
    const bool allocates = CountAllocations([&] { show("Score 48,250"); }) > 0;
    Figure{"a label given the same text", same, "us", "a new text", changed, "no allocation", !allocates}.Print();
}

FIGURES(Glyphs) {
    constexpr int pixelsPerEm = 64;
    constexpr int spread = 12;
    constexpr uint32_t ideograph = 20000;
    const FontFace& face = *FontLibrary::Instance().Choose("display", false, "ja", U'勝').face;
    const auto rasterise = [&] { return face.GetOutline(ideograph, pixelsPerEm); };
    const double plain = MeasureSeconds([&] { benchmark::DoNotOptimize(rasterise()); }) * 1e3;
    // The outline is made again here, so the time includes the baseline's work, and the limit of 1
    // ms covers both.
    const double field = MeasureSeconds([&] { benchmark::DoNotOptimize(DistanceField(rasterise(), spread)); }) * 1e3;
    Figure{"an ideograph's distance field", field, "ms", "its outline and bitmap", plain, "under 1 ms", field < 1}
        .Print();
}
