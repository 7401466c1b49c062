/*
 * Reads path text from front to back into a list of corners. The helpers share one view of the
 * text and each cuts off what it has read, so the order of calls must match the order in the text.
 * Coordinates are absolute, and a command stays in force until another letter replaces it.
 */
#include "engine/clay/Outline.h"

#include <charconv>

#include "engine/base/Log.h"

namespace {

constexpr int linesInACurve = 6;

bool SkipGaps(std::string_view& text) {
    // With nothing but gaps left the search gives npos, which the minimum turns into the whole
    // length.
    text.remove_prefix(std::min(text.find_first_not_of(" ,"), text.size()));
    return !text.empty();
}

float TakeNumber(std::string_view& text) {
    SkipGaps(text);
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc()) Throw("An outline lacks a number before \"{}\"", text);
    text.remove_prefix(end - text.data());
    return number;
}

Vec2 TakePoint(std::string_view& text) {
    const float x = TakeNumber(text);
    return {x, TakeNumber(text)};
}

void TakeCurve(std::string_view& text, std::vector<Vec2>& corners) {
    // A copy, because adding corners can move the vector's storage.
    const Vec2 start = corners.back();
    const Vec2 first = TakePoint(text);
    const Vec2 second = TakePoint(text);
    const Vec2 end = TakePoint(text);
    for (int line = 1; line <= linesInACurve; ++line) {
        const float t = static_cast<float>(line) / linesInACurve;
        const float s = 1 - t;
        // The start is already in the list, so t begins at 1/6; at t = 1 only `end` is left.
        corners.push_back(s * s * s * start + 3 * s * s * t * first + 3 * s * t * t * second + t * t * t * end);
    }
}

}  // namespace

std::vector<Vec2> ReadOutline(std::string_view path) {
    if (!path.starts_with('M')) Throw("The outline \"{}\" does not begin with M", path);
    path.remove_prefix(1);
    std::vector<Vec2> corners{TakePoint(path)};
    // Bare pairs after M are lines: "M0 0 10 0 10 10" gives three corners.
    char command = 'L';
    while (SkipGaps(path) && path.front() != 'Z') {
        if (std::isalpha(static_cast<unsigned char>(path.front()))) {
            command = path.front();
            path.remove_prefix(1);
        }
        switch (command) {
        case 'L': corners.push_back(TakePoint(path)); break;
        case 'H': corners.push_back({TakeNumber(path), corners.back().y}); break;
        case 'V': corners.push_back({corners.back().x, TakeNumber(path)}); break;
        case 'C': TakeCurve(path, corners); break;
        default: Throw("An outline cannot hold the command {}", command);
        }
    }
    return corners;
}
