#pragma once

#include <string>
#include <string_view>

/// The one check of all that players write for others: names, walls, letters and chat. The game asks it before it sends
/// a text, and the server asks it again before it stores one.
namespace PlayerText {

/// The validator of an `InputField` in which players write to others. It refuses control characters, invisible ones,
/// among them the marks that turn the writing direction, and emoji and all others outside the basic plane.
char32_t KeepAllowed(std::string_view written, size_t place, char32_t typed);

/// `text` in one line and without the characters that `KeepAllowed` refuses. No two blanks follow each other, and none
/// stands at an end.
std::string Clean(std::string_view text);

/// In characters. A letter with its accent is one.
int GetLength(std::string_view text);

/// For a name, which is taken as it is or not at all: whether it is clean, long enough, short enough and not rude. It
/// stands in sentences of the game, so it must not hold tags or text keys either.
bool IsFitName(std::string_view name, int shortest, int longest);

/// Whether two names read alike: small and large letters, or wide and narrow ones, make no difference.
bool AreSameName(std::string_view first, std::string_view second);

/// For a message: `text` cleaned, cut to `longest` characters, and with asterisks for rude words. It may be empty.
std::string MakeFit(std::string_view text, int longest);

}  // namespace PlayerText
