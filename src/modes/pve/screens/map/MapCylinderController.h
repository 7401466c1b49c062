#pragma once

#include <memory>

#include "core/Singleton.h"
#include "engine/sound/AudioClip.h"
#include "engine/templates/TemplateRef.h"
#include "modes/pve/rules/LeagueMap.h"

class DifficultyStrip;
class LeagueData;
class MapCylinderNodeScript;
class MapCylinderSpinWithMouse;
class MapPackage;
class MapPresentations;
class MapScenery;
class PVEQuestInfoTileScript;

/// The campaign's turning map of one league. It builds the map, derives each quest's state from the player's progress,
/// and keeps the selection. It is a part of the screen "frontEnd_cylinder", and exists while that is on the stack.
/// See docs/campaign-map.md.
class MapCylinderController : public Singleton<MapCylinderController> {
public:
    using NodeRef = Ref<MapCylinderNodeScript>;

    const LeagueData* CurrentLeague = nullptr;
    /// The map selects this quest by itself; without one, it selects the furthest.
    const QuestData* targetQuest = nullptr;
    /// In the order of the league's quests.
    std::vector<NodeRef> MapNodeScripts;
    /// The selected node, if there is one.
    NodeRef ClickedTile;

    Ref<MapCylinderSpinWithMouse> CylinderSpinScript;
    Ref<MapScenery> scenery;
    Ref<PVEQuestInfoTileScript> eventInfoScreen;
    Ref<DifficultyStrip> strip;
    Ref<MapPresentations> presentations;

    /// Opens the map's screen. Without a league it takes that of the quest.
    static void OpenCylinderMap(const QuestData* quest, int difficulty, const LeagueData* league = nullptr);

    void Describe(Fields& f) override;
    void OnFrame() override;

    /// Makes `difficulty` the player's, builds the map anew and starts its presentations. It returns false, and leaves
    /// the map empty, for a league without a map.
    bool Populate(const LeagueData& league, int difficulty, const QuestData* target);
    /// Shows the player's progress anew, and goes on with any presentation that another screen has interrupted.
    void Repopulate();
    /// Derives the states of all quests anew, and shows them.
    void RefreshMapVisualForAll();
    /// The map has been built.
    const LeagueMap& GetMap() const { return *map; }
    NodeRef GetQuestNode(std::string_view questId) const;

    /// Selects the node and turns to it. A fight card lets only the map itself select, and only the next match.
    void OnClickQuestNode(NodeRef node, bool isAutoSelecting);
    /// Selects the quest unless another one is selected. It returns whether the quest is selected then.
    bool ShowQuestInfo(std::string_view questId);

    /// The map is the top screen, and no other is on its way.
    static bool IsOnTop();

private:
    void CleanMap();
    void PlaceNodes(Ref<MapPackage> package);
    void UnlockFirstQuest();
    void UpdateQuestLockTile();
    void Select(NodeRef node);
    void ShowFrame(float seconds);
    void OnClickNode(NodeRef node) { OnClickQuestNode(node, false); }

    TemplateRef<MapCylinderNodeScript> QuestNode;
    TemplateRef<MapCylinderNodeScript> BossNode;
    AudioClip QuestClickSound;
    AudioClip QuestUnlockSound;

    int shownDifficulty = 0;
    std::unique_ptr<LeagueMap> map;
};
