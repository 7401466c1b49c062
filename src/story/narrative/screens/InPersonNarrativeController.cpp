/*
 * Stages a conversation between wrestlers who stand side by side. Tags of the story bring them in,
 * send them away and animate them, while ShowDialog passes each line to the bubble and turns the
 * actors to whoever speaks. An actor's Name says who stands in a place, and an empty one means
 * that the place is free. Whatever changes who is there must call Arrange afterwards, since it
 * works out all the spots anew.
 */
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "story/narrative/NarrativeActor.h"
#include "story/narrative/SpeechBubble.h"
#include "story/narrative/screens/NarrativeScreen.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// A scene in person: up to four wrestlers on a stage, who come, talk with their hands, and go.
class InPersonNarrativeController : public NarrativeScreen {
public:
    void Describe(Fields& f) override {
        NarrativeScreen::Describe(f);
        FIELDS(f, actors, bubble);
    }

    void AddTags(StoryTagDictionary& tags) override {
        NarrativeScreen::AddTags(tags);
        tags.Add("SetChar(name, place)", "A wrestler comes in. The places are 0 to 3, from left to right", this,
                 &InPersonNarrativeController::SetChar);
        tags.Add("ClearChar(name)", "He leaves", this, &InPersonNarrativeController::ClearChar);
        tags.Add("PlayAnim(name, animation)", "He does something while the line is spoken", this,
                 &InPersonNarrativeController::PlayAnim);
    }

private:
    void ShowDialog(const std::string& speaker, const std::string& text) override {
        bubble->Say(speaker, text);
        const Ref<NarrativeActor> talking = FindActor(speaker);
        // A speaker who is not on the stage still gets his words in the bubble, but its tail and
        // the actors stay as they are.
        if (!talking) return;
        bubble->PointAt(talking->GetSpot().feet.x);
        talking->LookTo(0);
        talking->Talk();
        for (const Ref<NarrativeActor> actor : actors) {
            if (actor != talking) actor->LookTo(talking->GetSpot().feet.x);
        }
    }

    bool FinishLine() override { return bubble->FinishWords(); }

    void SetChar(std::string name, int place) {
        // A place outside the list throws. Of four places, 0 and 1 pass true as the left half.
        actors.at(place)->Enter(name, place < std::ssize(actors) / 2);
        Arrange();
    }

    // The loop relies on Leave changing the actor's Name at once, or FindActor would give the same
    // one again. He goes to the side on which he stands, and those who remain close the gap.
    void ClearChar(std::string name) {
        // A story may have put him into two places.
        while (const Ref<NarrativeActor> actor = FindActor(name)) actor->Leave(actor->GetSpot().feet.x < 0);
        Arrange();
    }

    void PlayAnim(std::string name, std::string animation) {
        for (const Ref<NarrativeActor> actor : actors) {
            if (!name.empty() && actor->Name == name) actor->Perform(animation);
        }
    }

    Ref<NarrativeActor> FindActor(const std::string& name) const {
        const auto found = std::ranges::find_if(actors, [&](Ref<NarrativeActor> actor) { return actor->Name == name; });
        // An empty name must find nobody, as it would otherwise match a free place.
        return found == actors.end() || name.empty() ? nullptr : *found;
    }

    /// Spreads those who are there over the stage. Of three or four, every second one stands further back.
    void Arrange() {
        const auto isThere = [](Ref<NarrativeActor> actor) { return !actor->Name.empty(); };
        const auto count = std::ranges::count_if(actors, isThere);
        constexpr std::array spreads{0.0f, 0.0f, 300.0f, 205.0f, 152.0f};
        constexpr std::array scales{1.0f, 1.0f, 0.94f, 0.82f, 0.7f};
        int index = 0;
        for (const Ref<NarrativeActor> actor : actors) {
            if (!isThere(actor)) continue;
            // The index counts only those who are there, so free places leave no gaps. Of four,
            // the second and the fourth stand behind.
            const bool isBehind = count > 2 && index % 2 == 1;
            // Centres the row on 0: two stand at -150 and 150, three at -205, 0 and 205, four at
            // -228, -76, 76 and 228.
            const float x = (static_cast<float>(index) - static_cast<float>(count - 1) / 2) * spreads[count];
            actor->SetSpot({{x, isBehind ? 56 : 0}, scales[count] * (isBehind ? 0.92f : 1)});
            // As the first sibling he is drawn before the others, who then cover him where they
            // overlap.
            if (isBehind) actor->GetObject().SetAsFirstSibling();
            ++index;
        }
    }

    // The order is that of the places from left to right. There may be at most four, because the
    // tables in Arrange end at a count of 4.
    std::vector<Ref<NarrativeActor>> actors;
    Ref<SpeechBubble> bubble;
};

ScreenInfo MakeInPersonSample() {
    return ScreenInfo().Add("NarrativeID", "S_1_1_open");
}

}  // namespace

SCREEN("narrative_in_person", InPersonNarrativeController, MakeInPersonSample);
