#include <set>

#include "battle/GameStateData.h"
#include "battle/fight/controller/FightController.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/WaveEvents.h"
#include "modes/pve/Campaign.h"
#include "modes/pve/GRPVEProgressionData.h"
#include "modes/pve/tables/QuestData.h"
#include "story/narrative/NarrativeQueue.h"
#include "story/narrative/StoryTagDictionary.h"
#include "story/narrative/rules/NarrativeUtil.h"
#include "story/narrative/tables/NarrativeData.h"

namespace {

/// Plays the scene that the story has for a wave of a campaign's fight, before its first turn: S_<quest>_<wave>, whose
/// waves count from 1. Who tries again after a defeat is not told the same story again, but still gets the guests that
/// it brings into the ring. A winner gets neither.
class FightScenes : public Component {
public:
    void OnCreate() override { FightController::OnFightMade().Connect(this, &FightScenes::Join); }

private:
    void Join(FightDirector& fight) {
        const auto& battle = GameStateData::Current().CurrentActiveQuest;
        const QuestData* quest = battle ? QuestDataManager::GetDataWithDifficulty(battle->ID, 0) : nullptr;
        if (!quest || Campaign::Progress().GetQuestStarCount(0, quest) > 0) return;
        fight.GetWaveEvents().OnPreWave.push_back([this, &fight, id = quest->ID](Completion done) {
            const std::string scene = fmt::format("S_{}_{}", id, fight.GetWave().wave + 1);
            if (shown.insert(scene).second) return NarrativeQueue::Instance()->Play(scene, std::move(done));
            BringGuests(scene);
            done.Done();
        });
    }

    /// Those stand in the scene's first line, since the player may skip the rest.
    void BringGuests(const std::string& scene) {
        const auto* script = NarrativeScriptDataManager::Instance().GetData(scene, AllowNull);
        Story story(script ? script->content : JsonObject());
        story.Continue();
        StoryTagDictionary guestTags;
        GetObject().GetComponent<IStoryTags>()->AddTags(guestTags);
        for (const std::string& text : story.GetTags()) {
            const TextMethodCall call(NarrativeUtil::GetCleanText(text, true));
            const StoryTagDictionary::Tag* tag = guestTags.Find(call.Name);
            if (tag) Guarded(this, text, [&] { tag->call(call); });
        }
    }

    /// The scenes that were shown in this session.
    std::set<std::string> shown;
};

}  // namespace

COMPONENT(FightScenes);
