#include "story/narrative/screens/NarrativeScreen.h"

#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "story/narrative/tables/NarrativeData.h"

namespace {

std::string GetNarrativeID(const ScreenInfo& info) {
    return info.TryGet<std::string>("NarrativeID");
}

}  // namespace

void NarrativeScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, engine, backgroundImage, skipButton, endButton);
    ACTIONS(f, OnTap);
}

void NarrativeScreen::OnCreate() {
    UIScreen::OnCreate();
    engine->onDialog.Connect(this, &NarrativeScreen::ShowDialog);
    engine->onStoryPreComplete.Connect(this, &NarrativeScreen::EndDialog);
    engine->onStoryComplete.Connect(this, &NarrativeScreen::CloseScreen);
}

Routine NarrativeScreen::PushRoutine(ScreenInfo info) {
    endButton->SetActive(false);
    const auto* narrative = NarrativeDataManager::Instance().GetData(GetNarrativeID(info), AllowNull);
    if (narrative && !narrative->Background.empty()) SetBackground(narrative->Background);
    co_await UIScreen::PushRoutine(info);
}

// The screen also settles when it is closed or destroyed early, and again after a popup above it has closed.
void NarrativeScreen::PostTween() {
    UIScreen::PostTween();
    if (!engine->IsActiveAndEnabled() || IsClosing() || engine->HasStarted()) return;
    const auto* script = NarrativeScriptDataManager::Instance().GetData(GetNarrativeID(GetInfoParam()), AllowNull);
    engine->BeginStory(script ? script->content : JsonObject());
}

void NarrativeScreen::AddTags(StoryTagDictionary& tags) {
    tags.Add("SetBackground(picture)", "Another place, such as UI/Backgrounds/kitchen", this,
             &NarrativeScreen::SetBackground);
}

void NarrativeScreen::SetBackground(std::string picture) {
    if (const SpritePtr sprite = Sprite::Load(picture)) backgroundImage->SetSprite(sprite);
}

void NarrativeScreen::EndDialog() {
    skipButton->SetActive(false);
    endButton->SetActive(true);
}

void NarrativeScreen::OnTap() {
    if (!FinishLine()) engine->ContinueStory();
}
