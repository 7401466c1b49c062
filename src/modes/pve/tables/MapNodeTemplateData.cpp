/*
 * Builds a league's map from two sources and walks its paths. `Populate` turns the quest columns
 * of the row into nodes, then `ReadLayout` merges the layout file into them by node id, so places
 * and links come from the file and quest ids from the row. The Find methods scan the merged list
 * and return pointers into it, which hold only while `Nodes` stays unchanged.
 */
#include "modes/pve/tables/MapNodeTemplateData.h"

#include "core/json/EnumReaders.h"
#include "core/tables/RowReferences.h"
#include "core/tables/TableSource.h"
#include "engine/base/Log.h"
#include "modes/pve/rules/CylinderView.h"
#include "modes/pve/tables/QuestData.h"

TABLE(MapNodeTemplateDataManager);

namespace {

constexpr int questColumnCount = 30;

}  // namespace

void MapNodeClass::LoadMapCoordFromDict(const JsonObject& node) {
    using namespace QZUtils;
    // The id is read first so that `ReadLayout` can name the node in its error when a later field
    // fails.
    NodeIndex = LoadString(node, "nid", "");
    NodeType = LoadEnum<CylinderMapNodeType>(node, "nt");
    PathType = LoadEnum<MapPathType>(node, "pt");
    Col = LoadInt(node, "c", -1);
    Row = LoadInt(node, "r", -1);
    NextNode1 = LoadString(node, "n1", "");
    NextNode2 = LoadString(node, "n2", "");
    NextQuestNode1 = LoadString(node, "nq1", "");
    NextQuestNode2 = LoadString(node, "nq2", "");
    IsBoss = LoadBool(node, "b", false);
}

const QuestData* MapNodeClass::FindQuest(int difficulty) const {
    const QuestData* quest = QuestDataManager::GetDataWithDifficulty(qid, difficulty);
    return NodeType == CylinderMapNodeType::Quest && quest && quest->League ? quest : nullptr;
}

void MapNodeTemplateData::Populate(const JsonObject& row) {
    ID = QZUtils::LoadString(row, "MapNodeTemplateID", "");
    MapNodeJson = QZUtils::LoadString(row, "MapNodeJson", "");
    BGTheme = QZUtils::LoadString(row, "BGTheme", "");
    for (int number = 0; number < questColumnCount; ++number) {
        const std::string column = fmt::format("Q{}", number);
        const std::string questId = QZUtils::LoadString(row, column, "");
        // The node starts as a Quest at -1, -1, so `FindQuest` works on it even when no layout is
        // read.
        if (!questId.empty()) Nodes.push_back({.NodeIndex = column, .qid = questId});
    }

    const TableSource* source = TableSource::GetLoading();
    if (!source || MapNodeJson.empty()) return;
    const std::optional<std::string> layout = source->ReadTable(MapNodeJson + ".json");
    if (!layout) return ReportUnknownId(*this, MapNodeJson);
    ReadLayout(ParseJsonOrThrow(*layout).as_array());
}

void MapNodeTemplateData::ReadLayout(const JsonArray& nodes) {
    HasLayout = true;
    for (const JsonValue& json : nodes) {
        MapNodeClass node;
        try {
            node.LoadMapCoordFromDict(json.as_object());
        } catch (const std::exception& error) {
            Log::Error("{}.json, node \"{}\": {}", MapNodeJson, node.NodeIndex, error.what());
            continue;
        }
        // A layout node with the id Q4 takes over the node made from column Q4. An id that is not
        // in the list yet is added at the end.
        const auto assigned = std::ranges::find(Nodes, node.NodeIndex, &MapNodeClass::NodeIndex);
        if (assigned == Nodes.end()) {
            Nodes.push_back(std::move(node));
        } else {
            // `LoadMapCoordFromDict` reads no quest id, so it must be carried over before the node
            // is overwritten.
            node.qid = assigned->qid;
            *assigned = std::move(node);
        }
    }
    for (MapNodeClass& node : Nodes) {
        // A quest that the layout leaves out is still at -1, -1 and moves to 0, 0. Nodes without a
        // quest may stay off the grid.
        if (node.qid.empty() || CylinderView::GetGridPoint(node.Col, node.Row)) continue;
        Log::Error("{}.json has no place on the grid for {}, the quest {}", MapNodeJson, node.NodeIndex, node.qid);
        // The campaign goes on only once the quest is won, so it must be on the map.
        node.Col = std::clamp(node.Col, 0, CylinderView::columnCount - 1);
        node.Row = std::clamp(node.Row, 0, CylinderView::rowCount - 1);
    }
}

const MapNodeClass* MapNodeTemplateData::FindNode(std::string_view nodeId) const {
    const auto found = std::ranges::find(Nodes, nodeId, &MapNodeClass::NodeIndex);
    return nodeId.empty() || found == Nodes.end() ? nullptr : &*found;
}

const MapNodeClass* MapNodeTemplateData::FindNodeOfQuest(std::string_view questId) const {
    const auto found = std::ranges::find(Nodes, questId, &MapNodeClass::qid);
    // Nodes without a quest have an empty `qid`, so an empty id would otherwise find the first of
    // them.
    return questId.empty() || found == Nodes.end() ? nullptr : &*found;
}

const MapNodeClass* MapNodeTemplateData::FindNextQuestNode(const MapNodeClass& node, int path, int difficulty) const {
    // Only the first step depends on `path`; later steps prefer `NextNode1`. If A leads to B, B to
    // C and C back to B, and none has a quest, the walk from A checks B, C, B and gives null.
    const MapNodeClass* next = FindNode(path == 0 ? node.NextNode1 : node.NextNode2);
    // A path with more steps than there are nodes runs in a circle.
    for (size_t steps = 0; next && steps < Nodes.size(); ++steps) {
        if (next->FindQuest(difficulty)) return next;
        next = FindNode(next->NextNode1.empty() ? next->NextNode2 : next->NextNode1);
    }
    return nullptr;
}
