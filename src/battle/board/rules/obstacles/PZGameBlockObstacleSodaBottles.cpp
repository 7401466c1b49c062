/*
 * Keeps the bottles in a list whose places do not change once the level is read. A hit picks a
 * place, by colour or at random, and writes `None` there. The place promised to an ability
 * therefore stays valid while other bottles break, and the drawing can tell which places are
 * empty.
 */
#include "battle/board/rules/obstacles/PZGameBlockObstacleSodaBottles.h"

#include "battle/board/rules/flow/PZGame.h"
#include "core/json/EnumReaders.h"

OBSTACLE(SodaBottles, PZGameBlockObstacleSodaBottles);

namespace {

/// The places in the drawing of the rack. A seventh bottle stands behind the first, and is seen once that is broken.
constexpr size_t frontPlaces = 6;

}  // namespace

std::optional<int> PZGameBlockObstacleSodaBottles::GetTargetBottleForAbility() {
    // The choice is remembered so that OnObstacleDamage breaks the same bottle that the caller was
    // told about. A new call replaces it.
    return targetBottleIndex = PickBottle();
}

void PZGameBlockObstacleSodaBottles::Deserialize(const JsonObject& keys) {
    PZGameBlockObstacle::Deserialize(keys);
    // The number in the key is the length of the list, so reading ends at the first gap and a
    // `None` has to stay in the list until the loop is over. Red, None, Blue is read as three
    // entries and leaves two bottles and a counter of 2.
    const auto nextKey = [&] { return fmt::format("_BlockObstacleSodaBottles_bottleColor{}", bottleColors.size()); };
    while (keys.contains(nextKey())) bottleColors.push_back(QZUtils::LoadEnum(keys, nextKey(), GemType::None));
    std::erase(bottleColors, GemType::None);
    counter = startingCounter = static_cast<int>(bottleColors.size());
    std::erase_if(bottleColors, std::not_fn(IsColoredGem));
}

BoardLook PZGameBlockObstacleSodaBottles::GetLook() const {
    BoardLook look = PZGameBlockObstacle::GetLook();
    for (size_t place = 0; place < bottleColors.size(); ++place) {
        uint8_t& shown = look.partColors[place % frontPlaces];
        // Places 0 and 6 share one spot. The lower place is met first, so the seventh bottle shows
        // only when the first is `None`.
        if (shown == 0) shown = static_cast<uint8_t>(bottleColors[place]);
    }
    return look;
}

bool PZGameBlockObstacleSodaBottles::OnObstacleDamage(const Hit& hit) {
    std::optional<int> bottle;
    if (hit.type == DestroyType::AdjacentMatch_Orthogonal) {
        bottle = FindBottle(hit.matchGemType);
        if (!bottle) return false;
    } else {
        bottle = hit.type == DestroyType::Ability && targetBottleIndex ? targetBottleIndex : PickBottle();
    }
    if (bottle) bottleColors[*bottle] = GemType::None;
    // Any hit may break the promised bottle, and the promise then ends; the next ability without a
    // new one takes a random bottle.
    if (bottle == targetBottleIndex) targetBottleIndex.reset();
    return true;
}

std::optional<int> PZGameBlockObstacleSodaBottles::FindBottle(GemType color) const {
    const auto found = std::ranges::find(bottleColors, color);
    // Broken bottles are `None` too, so a search for that colour would find one of them.
    if (color == GemType::None || found == bottleColors.end()) return std::nullopt;
    return static_cast<int>(found - bottleColors.begin());
}

std::optional<int> PZGameBlockObstacleSodaBottles::PickBottle() const {
    std::vector<int> places;
    for (int place = 0; place < std::ssize(bottleColors); ++place) {
        if (bottleColors[place] != GemType::None) places.push_back(place);
    }
    if (places.empty()) return std::nullopt;
    return GetBoard().random.Pick(places);
}
