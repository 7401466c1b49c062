/*
 * Drives a story line by line. BeginStory binds the story to the tags found on the screen and asks
 * for the first line. ContinueStory starts PlayLine, or speeds up the clock if that routine is
 * still active, which lineStep tells.
 */
#include "story/narrative/NarrativeEngine.h"

#include <ranges>

#include "engine/base/Log.h"
#include "engine/routines/Waits.h"
#include "engine/scene/World.h"
#include "story/narrative/rules/NarrativeUtil.h"

COMPONENT(NarrativeEngine);

namespace {

constexpr float hurriedTimeScale = 4;

}  // namespace

StoryTagDictionary NarrativeEngine::CollectTags() {
    StoryTagDictionary collected;
    for (IStoryTags* component : GetObject().GetComponentsInChildren<IStoryTags>()) component->AddTags(collected);
    return collected;
}

void NarrativeEngine::BeginStory(const JsonObject& content) {
    // The old routine reads the story that is about to be replaced, so it must end first. Once
    // stopped it can no longer release the faster clock, so that is done here.
    lineStep.Stop();
    hurry.Release();
    tags = CollectTags();
    story.emplace(content);
    // Of two functions with one name the first counts, so it is bound last.
    for (const auto& function : tags.GetFunctions() | std::views::reverse)
        story->BindFunction(TextMethodCall(function.signature).Name, function.call);
    for (const StoryTagDictionary::Field& field : tags.GetFields()) {
        // Fields take the story's starting values before its first line. A variable that the story
        // lacks leaves its field alone.
        if (const Story::Value* value = story->FindVariable(field.name)) field.set(*value);
    }
    // PlayLine never runs for a story without lines, so this event is raised here; ContinueStory
    // then raises onStoryComplete.
    if (!story->CanContinue()) onStoryPreComplete.Raise();
    ContinueStory();
}

void NarrativeEngine::RunTags(const std::vector<std::string>& texts) {
    // Collected afresh, since this may be called before any story has begun. The tags are started
    // one after another without waiting for their ends, unlike in PlayLine.
    if (!texts.empty()) tags = CollectTags();
    for (const std::string& text : texts) RunTag(text);
}

void NarrativeEngine::ContinueStory() {
    if (!story) return;
    if (lineStep.IsActive()) {
        if (!hurry) hurry = World::GetClock().HoldTimeScale(hurriedTimeScale);
        return;
    }
    if (!story->CanContinue()) return onStoryComplete.Raise();
    lineStep = StartRoutine(PlayLine());
}

Routine NarrativeEngine::PlayLine() {
    std::string line;
    // Lines without words run their tags, and the loop goes on to the next. If the story ends on
    // such a line, no dialog is raised.
    while (line.empty() && story->CanContinue()) {
        line = story->Continue();
        const std::vector<std::string> lineTags = story->GetTags();
        for (const std::string& tag : lineTags) co_await EndOf(RunTag(tag));
    }
    hurry.Release();
    const auto [speaker, text] = NarrativeUtil::SplitLine(line);
    if (!line.empty()) onDialog.Raise(speaker, NarrativeUtil::GetLocalizedText(speaker, text));
    // Listeners get the last line a frame before they hear that the story is ending.
    co_await NextFrame();
    if (!story->CanContinue()) onStoryPreComplete.Raise();
}

// A tag that fails is logged, and the story goes on.
RoutineHandle NarrativeEngine::RunTag(const std::string& text) const {
    const TextMethodCall call(NarrativeUtil::GetCleanText(text, true));
    const StoryTagDictionary::Tag* tag = tags.Find(call.Name);
    if (!tag) Log::Warning("This screen does not know the story's tag \"{}\"", text);
    // Stays empty if the tag is unknown or its call fails.
    RoutineHandle running;
    if (tag) Guarded(this, text, [&] { running = tag->call(call); });
    return running;
}
