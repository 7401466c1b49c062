/*
 * Finds the first row of "auto-layout.json" that fits a class and a name, and returns its zone and
 * its node with the caption put in for "$name".
 */
#include "ui/framework/layout/FieldNodes.h"

#include "core/util/Strings.h"
#include "engine/files/Assets.h"
#include "engine/templates/FieldValues.h"

ENUM_NAMES(Zone, Text, Picture, Tile, Group, Control, Plate, Tabs, List, Unseen);

std::optional<FieldNode> FindFieldNode(std::string_view className, const Stem& name) {
    static const JsonDocument file = Assets::ReadJson("auto-layout.json");
    for (const JsonView row : file.GetRoot().GetElements()) {
        // A row without "when" fits every name, so rows of the same class below it are never
        // reached.
        if (row["for"].AsText() != className || (row["when"] && !name.Mentions(row["when"].AsText()))) continue;
        FieldNode node;
        ReadField(row["zone"], node.zone);
        node.json = ParseJson(ReplaceAll(row["node"].Serialize(), "$name", name.ToCaption())).value().as_object();
        return node;
    }
    return std::nullopt;
}
