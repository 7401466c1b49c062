/*
 * Scrolls a row of equal copies of one text and jumps back by one copy whenever the first has
 * passed the left edge, which looks like an endless band. `ResetText` only stores the text; the
 * next frame with a label measures and writes the copies. A period of 0 asks for that, also after
 * a resize.
 */
#include "ui/framework/widgets/ScrollTextObject.h"

#include "engine/scene/RectTransform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"

namespace {

constexpr std::string_view gap = "<alpha=#00>____________<alpha=#FF>";

}  // namespace

void ScrollTextObject::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, objText, marqueeSpeedPixelPerSec);
}
COMPONENT(ScrollTextObject);

void ScrollTextObject::ResetText(std::string newText) {
    text = std::move(newText);
    period = travel = 0;
    if (objText) objText->SetText("");
}

void ScrollTextObject::OnFrame() {
    if (!objText || text.empty()) return;
    if (period == 0) WriteCopies();
    travel += marqueeSpeedPixelPerSec * World::GetClock().GetRealFrameTime();
    const float width = GetRect().GetSize().x;
    // With width 200 and period 80, a travel of 285 becomes 205, so the label stands at -5 instead
    // of -85.
    if (travel > width) travel = width + std::fmod(travel - width, period);
    objText->GetRect().SetAnchoredPosition({width - travel, objText->GetRect().GetAnchoredPosition().y});
}

// So many that the rectangle is still full when the first has left it and all jump back by one.
void ScrollTextObject::WriteCopies() {
    const std::string copy = text + std::string(gap);
    objText->SetText(copy);
    const float widthOfOne = objText->GetPreferredWidth();
    std::string copies = copy + copy;
    objText->SetText(copies);
    // The difference between two copies and one is the true step from copy to copy. The minimum of
    // 1 keeps the loop below finite and `fmod` from dividing by 0.
    period = std::max(objText->GetPreferredWidth() - widthOfOne, 1.0f);
    // For width 200 and period 80 this adds two copies to the first two; three of them still cover
    // 240.
    for (float covered = period; covered < GetRect().GetSize().x; covered += period) copies += copy;
    objText->SetText(copies);
}
