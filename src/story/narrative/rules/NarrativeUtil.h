#pragma once

#include <string>
#include <string_view>

// How a line of a story becomes what the player reads. The words stand in the line in one pair of quotes, and are
// translated by a key that is made from the speaker and the words themselves.
namespace NarrativeUtil {

/// What a line says, and who says it: the part before the first colon, as it stands.
struct Speech {
    std::string speaker;
    std::string text;
};
Speech SplitLine(std::string_view line);

/// Reads "\u0022" as the character of that number, straightens curly quotes, and drops line breaks, tabs and the white
/// space at both ends.
std::string GetCleanText(std::string_view text, bool removeQuotes);
/// The words between the quotes, or else between "<" and ">", in the player's language. A line without either, or with
/// several, is shown as it is.
std::string GetLocalizedText(std::string_view speaker, std::string_view text);
/// "!!NAR_ANN_HI_THERE_FRIEND_5B5AB618" for Ann's "Hi there, friend!".
std::string GetLocIDForText(std::string_view speaker, std::string_view text);

}  // namespace NarrativeUtil
