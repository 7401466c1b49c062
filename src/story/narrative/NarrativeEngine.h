#pragma once

#include <optional>

#include "engine/base/Event.h"
#include "engine/base/Hold.h"
#include "engine/scene/Component.h"
#include "story/narrative/StoryTagDictionary.h"
#include "story/narrative/rules/Story.h"

/// Plays one story on the screen around it. Whoever presents the story asks for each line; its tags have then done
/// their work before its words are announced. The `IStoryTags` at and below its object say what the tags can do.
class NarrativeEngine : public Component {
public:
    /// A line's speaker, a superstar's group id, and what he says in the player's language.
    Event<const std::string&, const std::string&> onDialog;
    /// Raised once the last line is out.
    Event<> onStoryPreComplete;
    /// Raised when another line is asked for after the last one.
    Event<> onStoryComplete;

    /// Shows the first line. A story without any is complete at once.
    void BeginStory(const JsonObject& content);
    /// Shows the next line. Those that only have tags are passed on the way. While a line's tags are still at work,
    /// this hurries them instead.
    void ContinueStory();

    bool HasStarted() const { return story.has_value(); }
    /// Does at once what these tags say.
    void RunTags(const std::vector<std::string>& texts);
    /// What a story can do, ask and set here.
    StoryTagDictionary CollectTags();

private:
    Routine PlayLine();
    RoutineHandle RunTag(const std::string& text) const;

    std::optional<Story> story;
    StoryTagDictionary tags;
    Hold hurry;
    RoutineHandle lineStep;
};
