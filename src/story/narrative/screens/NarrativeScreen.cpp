/*
 * Runs a story's scene from opening to closing. OnCreate connects the engine's events, PushRoutine
 * finds the scene and runs its entry tags, and PostTween begins the story once the screen has
 * settled. From then on taps drive it, until the engine's events swap the skip button for the end
 * button and close the screen, which runs the exit tags in PopRoutine.
 */
#include "story/narrative/screens/NarrativeScreen.h"

#include "engine/canvas/Image.h"
#include "engine/files/Assets.h"
#include "engine/templates/Fields.h"
#include "resources/loading/ShowPicture.h"

void NarrativeScreen::Describe(Fields& f) {
    UIScreen::Describe(f);
    FIELDS(f, engine, backgroundImage, tapHint, skipButton, endButton);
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
    scene.Background = info.TryGet<std::string>("Background");
    const std::string id = info.TryGet<std::string>("NarrativeID");
    // A row that is found replaces the whole scene, including the background from the caller,
    // which therefore counts only without a row.
    if (const NarrativeData* row = NarrativeDataManager::Instance().GetData(id, AllowNull)) scene = *row;
    if (!scene.Background.empty()) SetBackground(scene.Background);
    engine->RunTags(scene.EntryFunctionCalls);
    co_await UIScreen::PushRoutine(info);
}

Routine NarrativeScreen::PopRoutine() {
    engine->RunTags(scene.ExitFunctionCalls);
    co_await UIScreen::PopRoutine();
}

// The screen also settles when it is closed or destroyed early, and again after a popup above it has closed.
void NarrativeScreen::PostTween() {
    UIScreen::PostTween();
    // HasStarted keeps a popup that closes from beginning the story a second time.
    if (!engine->IsActiveAndEnabled() || IsClosing() || engine->HasStarted()) return;
    engine->RunTags(scene.DisplayFunctionCalls);
    const auto* script = NarrativeScriptDataManager::Instance().GetData(scene.ID, AllowNull);
    // A script in the data goes before the story that the caller passes along.
    engine->BeginStory(script ? script->content : GetInfoParam().TryGet<JsonObject>("Story"));
}

void NarrativeScreen::AddTags(StoryTagDictionary& tags) {
    tags.Add("SetBackground(picture)", "Another place, such as UI/Backgrounds/kitchen", this,
             &NarrativeScreen::SetBackground);
}

void NarrativeScreen::SetBackground(std::string picture) {
    scene.Background = picture;
    if (const SpritePtr place = Sprite::Find(picture)) return backgroundImage->SetSprite(place);
    const auto show = [this, picture](const SpritePtr& place) {
        if (!place) Assets::Report("The story stays where it is: there is no picture '{}'", picture);
        // Loading can take a while. If the story has asked for another place since, the late
        // picture is dropped and does not cover the newer one.
        if (place && scene.Background == picture) backgroundImage->SetSprite(place);
    };
    ShowPicture(picture, nullptr, {.loaded = {this, show}});
}

void NarrativeScreen::EndDialog() {
    tapHint->SetActive(false);
    skipButton->SetActive(false);
    endButton->SetActive(true);
}

void NarrativeScreen::OnTap() {
    // The first tap completes a line that is still being written, and only the next one goes on to
    // the following line.
    if (!FinishLine()) engine->ContinueStory();
}
