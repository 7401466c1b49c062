/*
 * Reads curves from JSON, as lists of keys or by name, and checks their values between, at and
 * beyond the keys, and that malformed ones are refused.
 */
#include "engine/animation/Curve.h"

#include <gtest/gtest.h>

#include "engine/base/JsonView.h"

namespace {

Curve Read(std::string_view text) {
    Curve curve;
    // The parsed document is gone after this statement, so the curve has to hold keys of its own.
    ReadField(JsonDocument::Parse(text).GetRoot(), curve);
    return curve;
}

TEST(CurveTest, RunsThroughItsKeys) {
    // Outside its keys a curve holds the nearest value, and of two keys at one time the later one
    // counts. A third number is the slope: 0 and 4 over two seconds give t * t, so 0.25 at 0.5.
    // With four numbers the slopes into and out of a key differ, and the outer 9s have no effect.
    const struct {
        const char* curve;
        float time;
        float value;
    } cases[] = {
        {"[]", 1, 0},
        {"[[1, 10], [3, 20]]", 0, 10},
        {"[[1, 10], [3, 20]]", 1.5f, 12.5f},
        {"[[1, 10], [3, 20]]", 9, 20},
        {"[[3, 20], [1, 10]]", 1.5f, 12.5f},
        {"[[0, 0], [1, 0], [1, 5], [2, 5]]", 1, 5},
        {"[[0, 0, 0], [2, 4, 4]]", 0.5f, 0.25f},
        {"[[0, 0, 9, 0], [2, 4, 4, 9]]", 1.5f, 2.25f},
        {"\"linear\"", 0.25f, 0.25f},
        {"\"easeInOut\"", 0.25f, 0.15625f},
    };
    for (const auto& [curve, time, value] : cases) EXPECT_FLOAT_EQ(Read(curve).Evaluate(time), value) << curve;
}

TEST(CurveTest, RefusesWhatIsNoCurve) {
    for (const char* text : {"\"wobbly\"", "[[1]]", "[1, 2]"}) EXPECT_THROW(Read(text), std::exception) << text;
}

}  // namespace
