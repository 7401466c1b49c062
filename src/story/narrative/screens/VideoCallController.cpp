#include "engine/canvas/Image.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "roster/tiles/Portraits.h"
#include "story/narrative/SpeechBubble.h"
#include "story/narrative/screens/NarrativeScreen.h"
#include "superstars/stage/CharacterLoader.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/SSGroupData.h"
#include "ui/framework/screens/UITemplates.h"

namespace {

/// The picture of one who takes part in a video call.
class VideoCallSlot : public Component {
public:
    /// The superstar's group id.
    std::string Name;
    Ref<CharacterLoader> figure;
    /// Lies around the picture while he speaks.
    Ref<SceneObject> speakingFrame;

    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, figure, speakingFrame);
    }
};

/// A scene as a video call. Under its name "narrative_facetime_incoming" it rings first, and waits until the player
/// takes the call.
class VideoCallController : public NarrativeScreen {
public:
    void Describe(Fields& f) override {
        NarrativeScreen::Describe(f);
        FIELDS(f, rings, incomingCallRoot, callerImage, callerName, slots, bubble);
    }

    void AddTags(StoryTagDictionary& tags) override {
        NarrativeScreen::AddTags(tags);
        tags.Add("SetCaller(name)", "Says who calls. An incoming call rings until the player takes it", this,
                 &VideoCallController::SetCaller);
        tags.Add("SetChar(name, place)", "A wrestler joins the call. The places are 0 to 2, from top to bottom", this,
                 &VideoCallController::SetChar);
        tags.Add("PlayAnim(name, animation)", "He does something while the line is spoken", this,
                 &VideoCallController::PlayAnim);
    }

private:
    Routine SetCaller(std::string name) {
        const PosterData* poster = PosterDataManager::Instance().GetPosterBySSGroupId(name);
        if (poster) ShowPortrait(callerImage, poster->PortraitTexture);
        callerName->SetText(SpeechBubble::GetSpeakerName(name));
        incomingCallRoot->SetActive(rings);
        while (incomingCallRoot->IsActiveSelf()) co_await NextFrame();
    }

    void SetChar(std::string name, int place) {
        VideoCallSlot& slot = *slots.at(place);
        slot.GetObject().SetActive(true);
        slot.Name = name;
        slot.figure->LoadSuperStarGroup(name);
        // A small wrestler holds his phone closer.
        const SSGroupData* group = SSGroupDataManager::Instance().GetData(name, AllowNull);
        const bool isSmall = group && group->BodyGroup == BodyGroup::Small;
        slot.figure->GetTransform().SetLocalScale(Vec3(isSmall ? 1.4f : 1));
    }

    void PlayAnim(std::string name, std::string animation) {
        if (const Ref<VideoCallSlot> slot = FindSlot(name)) slot->figure->SetTrigger(animation);
    }

    void ShowDialog(const std::string& speaker, const std::string& text) override {
        bubble->Say(speaker, text);
        const Ref<VideoCallSlot> speaking = FindSlot(speaker);
        for (const Ref<VideoCallSlot> slot : slots) slot->speakingFrame->SetActive(slot == speaking);
        if (speaking && !speaking->figure->IsBusy()) speaking->figure->SetTrigger("Narrative_Talk");
    }

    /// While it rings, a tap takes the call.
    bool FinishLine() override {
        if (incomingCallRoot->IsActiveSelf()) {
            incomingCallRoot->SetActive(false);
            return true;
        }
        return bubble->FinishWords();
    }

    Ref<VideoCallSlot> FindSlot(const std::string& name) const {
        const auto found = std::ranges::find_if(slots, [&](Ref<VideoCallSlot> slot) { return slot->Name == name; });
        return found == slots.end() ? nullptr : *found;
    }

    bool rings = false;
    Ref<SceneObject> incomingCallRoot;
    Ref<Image> callerImage;
    Ref<Label> callerName;
    std::vector<Ref<VideoCallSlot>> slots;
    Ref<SpeechBubble> bubble;
};

ScreenInfo MakeCallSample() {
    return ScreenInfo().Add("NarrativeID", "S_1_2_open");
}

}  // namespace

COMPONENT(VideoCallSlot);
SCREEN("narrative_facetime", VideoCallController, MakeCallSample);
SCREEN("narrative_facetime_incoming", VideoCallController, MakeCallSample);
