/*
 * Turns a writer's plain text into the JSON that a story is read from, and lists the texts of
 * several drafts for translation. ListTexts reads each draft with Read, and takes the keys from
 * NarrativeUtil, as the running story does.
 */
#include "story/narrative/rules/StoryDraft.h"

#include <fmt/format.h>

#include <set>

#include "core/util/Strings.h"
#include "story/narrative/rules/NarrativeUtil.h"

JsonObject StoryDraft::Read(const std::string& text) {
    JsonArray lines;
    JsonArray tags;
    for (const std::string& line : SplitTrimmed(text, '\n')) {
        if (line.starts_with("-> END")) break;
        // Empty lines and remarks leave the collected tags alone, so these still reach the next
        // spoken line.
        if (line.empty() || line.starts_with("//")) continue;
        // The exchange below hands the tags over and empties the list, so each belongs to one
        // line. Tags behind the last line are dropped.
        if (line.starts_with('#'))
            tags.emplace_back(Trim(line.substr(1)));
        else
            lines.push_back(JsonObject{{"tags", std::exchange(tags, {})}, {"text", line}});
    }
    return {{"lines", std::move(lines)}};
}

std::string StoryDraft::ListTexts(const std::map<std::string, std::string>& drafts) {
    std::set<std::string> keys;
    size_t wordCount = 0;
    std::string list;
    for (const auto& [fileName, text] : drafts) {
        list += fmt::format("*\n* {}\n*\n", fileName);
        const JsonObject story = Read(text);
        for (const JsonValue& line : story.at("lines").as_array()) {
            const auto [speaker, speech] = NarrativeUtil::SplitLine(line.at("text").as_string());
            const std::string words = NarrativeUtil::GetCleanText(speech, true);
            const std::string key = NarrativeUtil::GetLocIDForText(speaker, words);
            const std::string entry = fmt::format("{},\"{}\"\n", key, words);
            // The keys are shared by all drafts, so a line is also marked when it first stood in
            // another file. "Hi there, friend!" adds 3 words the first time and none after that.
            const bool isNew = keys.insert(key).second;
            if (isNew) wordCount += Split(words, ' ').size();
            list += isNew ? entry : "********\n* DUPE * " + entry + "********\n";
        }
        list += "\n\n";
    }
    return fmt::format("\n* Word Count: {}\n\n{}", wordCount, list);
}
