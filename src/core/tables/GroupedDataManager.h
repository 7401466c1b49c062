#pragma once

#include "core/tables/DataManager.h"

/// A table in which neighbouring rows with the same id make up one `Group`; a "^" also repeats the id of the row above.
/// A group names its id's column in `groupColumn` and takes each row in `AddRow`. An id that comes again after another
/// one begins a new group, which is not found by id. A group whose rows are all refused is left out.
template <class Manager, class Group>
class GroupedDataManager : public DataManager<Manager, Group> {
protected:
    using DataManager<Manager, Group>::DataManager;

private:
    void ParseRows(const JsonArray& jsonRows) override {
        std::unique_ptr<Group> added;
        Group* group = nullptr;
        this->ForEachRow(jsonRows, [&](const JsonObject& row) {
            std::string id = QZUtils::LoadString(row, Group::groupColumn, "");
            if (!group || (group->ID != id && id != "^")) {
                added = std::make_unique<Group>();
                group = added.get();
                group->ID = std::move(id);
                this->SetParentOf(*group);
            }
            group->AddRow(row);
            if (added) this->AddToDatabase(std::move(added), row);
        });
    }
};
