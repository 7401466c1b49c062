#include "engine/figures/Prints.h"

#include <fmt/core.h>

#include <boost/algorithm/string/replace.hpp>

#include "engine/base/JsonView.h"

namespace {

constexpr std::string_view ink = "#22122b";
/// The radius at which the eyes' shapes are drawn.
constexpr float drawnEyeRadius = 8;
constexpr float usualBrowLength = 18;

std::string Replace(std::string_view text, std::string_view word, std::string_view replacement) {
    return boost::replace_all_copy(std::string(text), word, replacement);
}

std::string Frame(std::string_view content) {
    return fmt::format(
        "<svg xmlns='http://www.w3.org/2000/svg' width='96' height='96' viewBox='-48 -48 96 96' fill='none' "
        "stroke-linecap='round' stroke-linejoin='round'>{}</svg>",
        content);
}

/// Puts what is drawn for the left of the picture at its place there, and mirrored on the right.
std::string OnBothSides(Vec2 place, std::string_view content) {
    return fmt::format("<g transform='translate({0} {1})'>{2}</g><g transform='scale(-1 1) translate({0} {1})'>{2}</g>",
                       -place.x, place.y, content);
}

std::string DrawPupil(JsonView expression) {
    const Vec2 look = expression["look"].AsVec2();
    return fmt::format(
        "<g transform='translate({} {})'><circle r='{}' fill='{}'/><circle cx='-1.3' cy='-1.5' r='1.3' "
        "fill='#fff'/></g>",
        look.x, look.y, expression["pupil"].AsFloat(), ink);
}

std::string DrawEye(JsonView shapes, JsonView eyes, JsonView expression) {
    const std::string_view kind = expression["eyes"].AsText();
    const std::string_view shape = shapes["eyes"][kind].AsText();
    const std::string_view lid = shapes["lids"][kind].AsText("");
    const bool isOpen = static_cast<bool>(expression["pupil"]);
    if (eyes["lamp"]) return Replace(shape, isOpen ? "#fff" : ink, eyes["lamp"].AsText()) + Replace(lid, "LID", ink);
    if (!isOpen) return std::string(shape);
    if (eyes["bare"].AsBool(false)) return DrawPupil(expression);
    return std::string(shape) + DrawPupil(expression) + Replace(lid, "LID", eyes["lid"].AsText());
}

std::string DrawEyes(JsonView shapes, JsonView eyes, JsonView expression) {
    if (!eyes) return "";
    const float scale = eyes["r"].AsFloat() / drawnEyeRadius;
    return OnBothSides(eyes["at"].AsVec2(),
                       fmt::format("<g transform='scale({})'>{}</g>", scale, DrawEye(shapes, eyes, expression)));
}

std::string DrawBrows(JsonView brows, JsonView expression) {
    if (!brows) return "";
    const Vec2 tiltAndDrop = expression["brow"].AsVec2();
    const float half = brows["len"].AsFloat(usualBrowLength) / 2;
    const std::string brow = fmt::format("<path transform='rotate({})' d='M{} 0H{}' stroke='{}' stroke-width='{}'/>",
                                         tiltAndDrop.x, -half, half, brows["colour"].AsText(), brows["w"].AsFloat());
    return OnBothSides(brows["at"].AsVec2() + Vec2(0, tiltAndDrop.y), brow);
}

std::string DrawMouth(JsonView shapes, JsonView mouth, const JsonView::Member& expression) {
    if (!mouth) return "";
    const std::string_view kind = mouth[expression.key].AsText(expression.value["mouth"].AsText());
    return fmt::format("<g transform='translate(0 {}) scale({})'>{}</g>", mouth["at"].AsFloat(),
                       mouth["size"].AsFloat(1), shapes["mouths"][kind].AsText());
}

std::string DrawChest(JsonView file, JsonView figure) {
    const JsonView drawing = file["chests"][figure["chest"].AsText(figure["top"] ? "top" : "bare")];
    if (!drawing) return "";
    return Replace(drawing.AsText(), "TONE", figure["skin"].GetElements().at(1).AsText());
}

}  // namespace

std::vector<std::string> ComposePrints(JsonView file, JsonView figure) {
    std::vector<std::string> prints{Frame(DrawChest(file, figure))};
    const JsonView shapes = file["faces"];
    const JsonView face = figure["face"];
    for (const JsonView::Member& expression : shapes["expressions"].GetMembers()) {
        prints.push_back(
            Frame(fmt::format("{}{}{}{}{}", face["print"].AsText(""), DrawEyes(shapes, face["eyes"], expression.value),
                              face["over"].AsText(""), DrawBrows(face["brows"], expression.value),
                              DrawMouth(shapes, face["mouth"], expression))));
    }
    return prints;
}
