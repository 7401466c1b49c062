#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/Math.h"

/// One line of a robot's script, read word by word by the command that it names. Words are parted by blanks; quotes
/// hold several together (with \" \\ and \n inside); a # outside of them starts a comment.
class ScriptLine {
public:
    /// Throws when a quote is left open.
    explicit ScriptLine(std::string_view text);

    bool IsAtEnd() const { return next == words.size(); }
    /// These throw when the line has no such thing left; `what` names it in the message.
    std::string TakeWord(std::string_view what);
    float TakeNumber(std::string_view what);
    Vec2 TakeVec2(std::string_view what);
    /// All that is left, as it stands in the script.
    std::string TakeRest();
    /// Takes the next word only if it is `keyword`, without quotes.
    bool TakeIf(std::string_view keyword);
    bool HasNumberNext() const;
    /// Throws when words are left that nobody has taken.
    void ExpectEnd() const;

private:
    struct Word {
        std::string text;
        /// Where it begins in the script's line.
        size_t start = 0;
        bool quoted = false;
    };

    std::string source;
    std::vector<Word> words;
    size_t next = 0;
};
