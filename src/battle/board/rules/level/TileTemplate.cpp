/*
 * Fills a tile template from its keys and keeps the map from class names to the functions that
 * make and copy tiles.
 */
#include "battle/board/rules/level/TileTemplate.h"

#include "battle/board/rules/core/Tile.h"
#include "core/json/FieldReaders.h"
#include "core/util/Strings.h"
#include "engine/base/Log.h"

namespace {

// Built on first use, so a registration during static initialization finds it ready. The empty
// name stands for a plain `Tile`.
StringMap<TileTemplate::Class>& GetTileClasses() {
    static StringMap<TileTemplate::Class> classes{{"", TileTemplate::Describe<Tile>()}};
    return classes;
}

}  // namespace

void TileTemplate::Read() {
    ReadSize("groupWidth", "groupHeight");
    forbidsMatching = QZUtils::LoadBool(keys, "forbidsMatching", false);
    forbidsMoving = QZUtils::LoadBool(keys, "forbidsMoving", false);
    forbidsSpawning = QZUtils::LoadBool(keys, "forbidsSpawning", false);
    forbidsDestroying = QZUtils::LoadBool(keys, "forbidsDestroying", false);

    const std::string className = QZUtils::LoadString(keys, "class", "");
    const auto found = GetTileClasses().find(className);
    if (found == GetTileClasses().end()) Throw("there is no tile class \"{}\"", className);
    tileClass = found->second;
    model = tileClass.create();
    // The model points back here, so the template must keep its address while the model is in use.
    model->tileTemplate = this;
}

// False if the name is taken; the earlier class then stays.
bool TileTemplate::Register(std::string_view className, Class tileClass) {
    return GetTileClasses().emplace(className, tileClass).second;
}
