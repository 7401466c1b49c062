#include "battle/fight/hud/moves/AbilityTrayScript.h"

#include "battle/fight/rules/combat/PlayerState.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"

COMPONENT(AbilityTrayScript);

namespace {

constexpr int usualPlaces = 4;

}  // namespace

void AbilityTrayScript::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, FillTileTemplate, gap, studs, spacing);
}

void AbilityTrayScript::Populate(const PlayerState& owner, std::span<const MoveMeter> meters) {
    size_t count = 0;
    for (size_t slot = 0; slot < owner.AbilitySet.size(); ++slot) {
        const std::optional<AbilityState>& move = owner.AbilitySet[slot];
        if (!move) continue;
        if (count == TileScripts.size()) TileScripts.push_back(FillTileTemplate.Instantiate(GetObject()));
        TileScripts[count++]->Init(*move, owner.Type, slot < meters.size() ? meters[slot] : MoveMeter::Of(*move));
    }
    for (; TileScripts.size() > count; TileScripts.pop_back()) Destroy(TileScripts.back()->GetObject());
    Arrange();
}

void AbilityTrayScript::Arrange() {
    const int count = static_cast<int>(TileScripts.size());
    const int places = gap > 0 ? std::max(usualPlaces, count + count % 2) : count;
    const float scale = static_cast<float>(usualPlaces) / static_cast<float>(std::max(places, usualPlaces));
    // Fewer plates than places keep to the middle.
    const int firstPlace = (places - count) / 2;
    const auto getPosition = [&](int place) {
        const float fromMiddle = static_cast<float>(place) - static_cast<float>(places - 1) / 2;
        return Vec2(fromMiddle * spacing * scale + glm::sign(fromMiddle) * gap / 2, 0);
    };
    for (int i = 0; i < count; ++i) {
        TileScripts[i]->GetRect().SetAnchoredPosition(getPosition(firstPlace + i));
        TileScripts[i]->GetTransform().SetLocalScale(Vec3(scale));
    }
    for (int i = 0; i < std::ssize(studs); ++i) {
        const int place = i < firstPlace ? i : i + count;
        studs[i]->SetActive(place < places);
        studs[i]->GetRect().SetAnchoredPosition(getPosition(place));
    }
}

Ref<AbilityFillTileScript> AbilityTrayScript::FindTile(int slot) const {
    const auto found = std::ranges::find(TileScripts, slot, [](const auto& tile) { return tile->GetSlot(); });
    return found != TileScripts.end() ? *found : nullptr;
}

void AbilityTrayScript::Select(int slot) {
    for (const Ref<AbilityFillTileScript> tile : TileScripts) tile->Select(tile->GetSlot() == slot);
}
