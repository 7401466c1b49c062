#include "net/protocol/InventoryUpdate.h"

#include "engine/base/Log.h"
#include "net/protocol/WireFields.h"

namespace {

void ReadValue(InventoryUpdate::Item& item, const JsonValue& value) {
    const JsonArray* list = value.if_array();
    if (!list) {
        item.total = FromWire<int>(value);
        return;
    }
    if (!list->empty()) item.total = FromWire<int>(list->at(0));
    if (list->size() > 1) item.change = FromWire<int>(list->at(1));
    for (int gained = 0; gained < item.change && gained + 2 < std::ssize(*list); ++gained) {
        if (const JsonObject* record = list->at(gained + 2).if_object()) item.weapons.push_back(*record);
    }
}

JsonValue WriteValue(const InventoryUpdate::Item& item) {
    if (item.change == 0) return item.total;
    JsonArray list{item.total, item.change};
    for (const JsonObject& record : item.weapons) list.push_back(record);
    return list;
}

}  // namespace

InventoryUpdate InventoryUpdate::FromJson(const JsonObject& json) {
    InventoryUpdate update;
    for (const auto& [categoryName, values] : json) {
        if (!values.is_object()) continue;
        for (const auto& [id, value] : values.get_object()) {
            Item item{ParseEnum<Category>(categoryName).value_or(Category::Unknown), std::string(id)};
            try {
                ReadValue(item, value);
                update.items.push_back(std::move(item));
            } catch (const std::runtime_error& error) {
                Log::Warning("The inventory update's item {} is left out: {}", item.id, error.what());
            }
        }
    }
    return update;
}

JsonObject InventoryUpdate::ToJson() const {
    JsonObject json;
    for (const Item& item : items) {
        JsonValue& values = json[GetEnumName(item.category)];
        (values.is_object() ? values.get_object() : values.emplace_object())[item.id] = WriteValue(item);
    }
    return json;
}

InventoryUpdate::Item& InventoryUpdate::Note(Category category, std::string_view id, int total, int change) {
    const auto noted =
        std::ranges::find_if(items, [&](const Item& item) { return item.category == category && item.id == id; });
    Item& item = noted != items.end() ? *noted : items.emplace_back(Item{category, std::string(id)});
    item.total = total;
    item.change += change;
    return item;
}
