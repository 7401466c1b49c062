#include "battle/GameStateData.h"
#include "battle/fight/hud/FightShow.h"
#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/scene/NarrativeCast.h"
#include "story/narrative/StoryTagDictionary.h"

namespace {

/// Whom a scene before a wave of a fight brings into the ring. Elsewhere these tags do nothing. They name a wrestler by
/// the id of his form, since it matters how strong he is.
class FightGuests : public Component, public IStoryTags {
public:
    void AddTags(StoryTagDictionary& tags) override {
        tags.Add("JoinFight(form)", "A wrestler joins the player's team, if it has fewer than five", this,
                 &FightGuests::JoinFight);
        tags.Add("LeaveFight(form)", "He leaves it, unless nobody else can stand", this, &FightGuests::LeaveFight);
        tags.Add("SetBystander(form, place)", "A wrestler watches from the back of the ring. The places are 0 to 4",
                 this, &FightGuests::SetBystander);
        tags.Add("ClearBystanders", "They all go", this, &FightGuests::ClearBystanders);
    }

private:
    void JoinFight(std::string form) { ChangeTeam(&FightDirector::CharacterJoin, form); }
    void LeaveFight(std::string form) { ChangeTeam(&FightDirector::CharacterLeave, form); }

    static void ChangeTeam(bool (FightDirector::*change)(std::string_view), const std::string& form) {
        const Ref<FightShow> show = FightShow::Instance();
        const std::shared_ptr<FightDirector> fight = show ? show->GetFight() : nullptr;
        if (!fight || !(*fight.*change)(form)) return;
        // The report and the result screens read the pending battle's team.
        GameStateData::Team& team = GameStateData::Current().PlayerWrestlers;
        team = {};
        std::ranges::copy_if(fight->GetUsers(), team.begin(), [](const auto& member) { return member != nullptr; });
    }

    void SetBystander(std::string form, int place) {
        if (const Ref<NarrativeCast> cast = FindFirst<NarrativeCast>()) cast->LoadNarrativeCharacter(form, place);
    }

    void ClearBystanders() {
        if (const Ref<NarrativeCast> cast = FindFirst<NarrativeCast>()) cast->UnloadNarrativeCharacters();
    }
};

}  // namespace

COMPONENT(FightGuests);
