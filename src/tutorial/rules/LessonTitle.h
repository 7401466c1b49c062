#pragma once

#include <string>
#include <string_view>

/// Breaks the title of a lesson between words into up to three lines, so that it can be shown in large letters.
std::string BreakLessonTitle(std::string_view title);
