#pragma once

#include <optional>
#include <vector>

#include "engine/base/Math.h"
#include "modes/pve/tables/MapNodeTemplateData.h"

class QuestData;

/// `UnlockedCantPlay` is open and without a star, but the player's wrestlers do not meet its requirements.
NAMED_ENUM(MapProgression, Locked, Unlocked, UnlockedCantPlay, Completed);

/// The quests of one league as they lie on the map's cylinder, with the roads between them. Points are those of
/// `CylinderView`.
class LeagueMap {
public:
    struct Node;

    struct Road {
        const Node* to;
        /// The points are evenly spaced, and run in curves past the layout's corners.
        std::vector<Vec2> points;
    };

    struct Node {
        const MapNodeClass* layout;
        const QuestData* quest;
        Vec2 ground;
        std::vector<Road> roads = {};
        MapProgression ProgressionStatus = MapProgression::Locked;
        int StarCount = 0;

        /// A quest that is not unlocked has no stars; one that was never played has -1.
        void SetProgress(std::optional<int> stars, bool canFight);
        /// The angle of the cylinder at which it is in focus.
        float GetAngleToFocus() const;
    };

    /// In the order of the template's columns. A node without a quest is left out.
    std::vector<Node> nodes;

    LeagueMap(const MapNodeTemplateData& layout, int difficulty);
    /// Roads point at nodes, so a map cannot be copied.
    LeagueMap(const LeagueMap&) = delete;

    // These give null when there is no such node.
    const Node* FindQuest(std::string_view questId) const;
    const Node* FindLastBoss() const;
    const Node* GetPrevQuest(const Node& node) const;
    /// The open quest to offer after the first win of `cleared`. From a dead end it leads back to the main road.
    const Node* GetNextPrimalyQuest(const Node& cleared) const;

private:
    void AddRoads(Node& node, const MapNodeTemplateData& layout);
};
