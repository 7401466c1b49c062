#include "modes/pve/rules/LeagueMap.h"

#include <algorithm>
#include <ranges>

#include "modes/pve/rules/CylinderView.h"
#include "modes/pve/tables/QuestData.h"

namespace {

using Node = LeagueMap::Node;

constexpr int roundingPasses = 3;
/// In the focus, one degree of the ground is about this many units long.
constexpr float unitsPerDegree = 17;
constexpr float pointSpacing = 10;

/// Cuts every corner off, and keeps both ends.
std::vector<Vec2> CutCorners(const std::vector<Vec2>& points) {
    std::vector<Vec2> cut{points.front()};
    for (size_t i = 1; i < points.size(); ++i) {
        cut.push_back(glm::mix(points[i - 1], points[i], 0.25f));
        cut.push_back(glm::mix(points[i - 1], points[i], 0.75f));
    }
    cut.push_back(points.back());
    return cut;
}

std::vector<Vec2> SpaceEvenly(const std::vector<Vec2>& points) {
    std::vector<Vec2> spaced;
    float along = 0;
    for (size_t i = 1; i < points.size(); ++i) {
        const float length = glm::length((points[i] - points[i - 1]) * Vec2(1, unitsPerDegree));
        for (; along < length; along += pointSpacing)
            spaced.push_back(glm::mix(points[i - 1], points[i], along / length));
        along -= length;
    }
    spaced.push_back(points.back());
    return spaced;
}

const Node* FindOpenNext(const Node& node) {
    const Node* best = nullptr;
    for (const LeagueMap::Road& road : node.roads) {
        if (road.to->ProgressionStatus != MapProgression::Unlocked) continue;
        if (!best || road.to->layout->PathType < best->layout->PathType) best = road.to;
    }
    return best;
}

const Node* FindMainNext(const Node& node) {
    for (const LeagueMap::Road& road : std::views::reverse(node.roads)) {
        if (road.to->layout->PathType == MapPathType::Main) return road.to;
    }
    return nullptr;
}

}  // namespace

void Node::SetProgress(std::optional<int> stars, bool canFight) {
    using enum MapProgression;
    StarCount = std::max(stars.value_or(0), 0);
    ProgressionStatus = !stars ? Locked : StarCount > 0 ? Completed : canFight ? Unlocked : UnlockedCantPlay;
}

float Node::GetAngleToFocus() const {
    return CylinderView::GetAngleToFocus(ground, layout->IsBoss);
}

LeagueMap::LeagueMap(const MapNodeTemplateData& layout, int difficulty) {
    for (const MapNodeClass& node : layout.Nodes) {
        const std::optional<Vec2> ground = CylinderView::GetGridPoint(node.Col, node.Row);
        const QuestData* quest = node.FindQuest(difficulty);
        if (ground && quest) nodes.push_back({&node, quest, *ground});
    }
    for (Node& node : nodes) {
        if (!node.layout->IsBoss && !node.layout->NextNode1.empty()) AddRoads(node, layout);
    }
}

void LeagueMap::AddRoads(Node& node, const MapNodeTemplateData& layout) {
    for (const int path : {0, 1}) {
        const MapNodeClass* end = layout.FindNextQuestNode(*node.layout, path, node.quest->Difficulty);
        const Node* to = end ? FindQuest(end->qid) : nullptr;
        if (!to) continue;

        std::vector<Vec2> points{node.ground};
        const MapNodeClass* corner = layout.FindNode(path == 0 ? node.layout->NextNode1 : node.layout->NextNode2);
        while (corner != end) {
            if (const auto ground = CylinderView::GetGridPoint(corner->Col, corner->Row)) points.push_back(*ground);
            corner = layout.FindNode(corner->NextNode1.empty() ? corner->NextNode2 : corner->NextNode1);
        }
        points.push_back(to->ground);
        for (int pass = 0; pass < roundingPasses; ++pass) points = CutCorners(points);
        node.roads.push_back({to, SpaceEvenly(points)});
    }
}

const Node* LeagueMap::FindQuest(std::string_view questId) const {
    const auto found = std::ranges::find_if(nodes, [&](const Node& node) { return node.quest->ID == questId; });
    return found == nodes.end() ? nullptr : &*found;
}

const Node* LeagueMap::FindLastBoss() const {
    for (const Node& node : std::views::reverse(nodes)) {
        if (node.layout->IsBoss) return &node;
    }
    return nullptr;
}

const Node* LeagueMap::GetPrevQuest(const Node& node) const {
    for (const Node& other : nodes) {
        if (std::ranges::count(other.roads, &node, &Road::to) > 0) return &other;
    }
    return nullptr;
}

const Node* LeagueMap::GetNextPrimalyQuest(const Node& cleared) const {
    const Node* node = &cleared;
    // A search of more steps than there are nodes runs in a circle.
    for (size_t steps = 0; node && steps < nodes.size(); ++steps) {
        if (const Node* open = FindOpenNext(*node)) return open;
        node = node->layout->PathType == MapPathType::Main ? FindMainNext(*node) : GetPrevQuest(*node);
    }
    return nullptr;
}
