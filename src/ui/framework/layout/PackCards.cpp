#include "ui/framework/layout/PackCards.h"

#include "engine/scene/RectTransform.h"
#include "engine/scene/SceneObject.h"

CardGrid::CardGrid(int count, Vec2 card, Vec2 gap, Vec2 room) {
    for (int tried = 1; tried <= count; ++tried) {
        const int inRow = (count + tried - 1) / tried;
        const Vec2 fit = room / ((card + gap) * Vec2(inRow, tried) - gap);
        const float reached = std::min({fit.x, fit.y, 1.0f});
        if (reached > scale) std::tie(columns, rows, scale) = std::tuple(inRow, tried, reached);
    }
}

float PackCards(SceneObject& room, float gap, float alignment) {
    std::vector<SceneObject*> cards;
    for (const auto& child : room.GetChildren()) {
        if (child->IsActiveSelf()) cards.push_back(&*child);
    }
    if (cards.empty()) return 1;

    const Vec2 size = room.GetRect().GetSize();
    Vec2 card(0);
    for (SceneObject* one : cards) card = glm::max(card, one->GetRect().GetSize());
    const int count = static_cast<int>(cards.size());
    const auto [columns, rows, scale] = CardGrid(count, card, Vec2(gap), size);
    const Vec2 step = card + gap;

    const float left = size.x - (step.x * columns - gap) * scale;
    for (int place = 0; place < count; ++place) {
        const Vec2 cell(place % columns - (columns - 1) / 2.0f, (rows - 1) / 2.0f - place / columns);
        cards[place]->GetTransform().SetLocalScale(Vec3(scale));
        cards[place]->GetRect().SetAnchoredPosition(cell * step * scale + Vec2(left * (alignment - 0.5f), 0));
    }
    return scale;
}
