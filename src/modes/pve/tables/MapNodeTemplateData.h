#pragma once

#include "core/tables/DataManager.h"
#include "core/util/NamedEnum.h"

NAMED_ENUM(CylinderMapNodeType, Quest, Corner, Building8x8, Building8x4);
NAMED_ENUM(MapPathType, Main, Sub1, Sub2, Sub3, Sub4, Sub5);

class QuestData;

/// One place on a league's map: a quest, a bend of the path or a building.
struct MapNodeClass {
    std::string NodeIndex;
    CylinderMapNodeType NodeType = CylinderMapNodeType::Quest;
    /// Both are -1 until a layout places the node.
    int Col = -1;
    int Row = -1;
    /// The ids of the nodes to which the path goes on; either may be empty.
    std::string NextNode1 = {};
    std::string NextNode2 = {};
    std::string NextQuestNode1 = {};
    std::string NextQuestNode2 = {};
    /// The colour class of the path that leaves the node.
    MapPathType PathType = MapPathType::Main;
    bool IsBoss = false;
    /// The id of the quest that the template puts here, which is the same at every difficulty.
    std::string qid = {};

    void LoadMapCoordFromDict(const JsonObject& node);
    /// Null if the tables lack the quest or its league. The road then goes on past the node.
    const QuestData* FindQuest(int difficulty) const;
};

/// The map of a league: its theme, and the nodes of a layout file with the quests that stand on them.
class MapNodeTemplateData : public LoadableData {
public:
    /// The layout's file beside the tables, without its extension.
    std::string MapNodeJson;
    std::string BGTheme;
    /// The nodes with a quest come first, in the order of their columns; the others follow in the layout's order.
    std::vector<MapNodeClass> Nodes;
    bool HasLayout = false;

    void Populate(const JsonObject& row) override;
    /// A node that cannot be read is reported and left out.
    void ReadLayout(const JsonArray& nodes);

    // These give null when there is no such node.
    const MapNodeClass* FindNode(std::string_view nodeId) const;
    const MapNodeClass* FindNodeOfQuest(std::string_view questId) const;
    /// The next node with a quest on a node's path 0 or 1.
    const MapNodeClass* FindNextQuestNode(const MapNodeClass& node, int path, int difficulty) const;
};

class MapNodeTemplateDataManager : public DataManager<MapNodeTemplateDataManager, MapNodeTemplateData> {
public:
    MapNodeTemplateDataManager() : DataManager("db_MapNodeTemplates.json") {}
};
