/*
 * Pins down how JSON values are turned into typed fields, and how JSON text is parsed, written and
 * shown. Most tests are tables: a value is put under one key, a reader is called, and its result
 * or kind of error is compared as text. The readers differ on purpose in rounding, defaults and
 * strictness, so a case that holds for one cannot be assumed for its neighbour.
 */
#include "core/json/FieldReaders.h"

#include <fmt/ranges.h>
#include <gmock/gmock.h>

#include "core/json/DebugView.h"
#include "core/json/EnumReaders.h"

using namespace QZUtils;

namespace {

// The values are separate bits, so a combination of names has a number of its own: Red and Blue
// give 3.
enum class Corner { Red = 1, Blue = 2 };
ENUM_NAMES(Corner, Red, Blue);

/// An object whose key "k" holds `value`; without one, an empty object.
JsonObject Row(std::string_view value) {
    // Doubled braces are fmt's way of writing one, so the value 5 gives {"k": 5}.
    return ParseJson(value.empty() ? "{}" : fmt::format(R"({{"k": {}}})", value))->as_object();
}

template <class T>
std::string Show(const T& value) {
    return fmt::format("{}", value);
}

template <class T>
std::string Show(const std::optional<T>& value) {
    // Shows an absent result as "none", which keeps it apart from a null that was read as 0.
    return value ? Show(*value) : "none";
}

struct Case {
    const char* value;
    const char* expected;
};

template <class Reader>
void Check(const char* name, Reader read, std::initializer_list<Case> cases) {
    for (const auto& [value, expected] : cases) {
        std::string result;
        try {
            result = Show(read(Row(value)));
        } catch (const FieldError& error) {
            // Errors are compared in the same column as results. The words stand in the order of
            // the error kinds, so a change to that enum must be repeated here.
            result = std::array{"missing", "kind", "text", "range"}[static_cast<int>(error.GetKind())];
        }
        EXPECT_EQ(result, expected) << name << " of " << value;
    }
}

// The lambda captures nothing, so the call can use just the row and globals. Its source text
// becomes the name shown on failure.
#define CHECK_READER(call, ...) Check(#call, [](const JsonObject& row) { return call; }, {__VA_ARGS__})

// clang-format off
TEST(FieldReaders, Ints) {
    // Halves are rounded upward, so 2.5 gives 3 and -2.5 gives -2. Commas in a text are skipped as
    // grouping, but not after the decimal point, and a number too large is held at the largest
    // int.
    CHECK_READER(LoadInt(row, "k"), {"2.5", "3"}, {"-2.5", "-2"}, {"-2.6", "-3"}, {R"(" +2.5 ")", "3"}, {"true", "1"},
                 {R"("1,5")", "15"}, {R"("1e3")", "1000"}, {"null", "0"}, {"1e30", "2147483647"}, {"", "missing"},
                 {R"("")", "text"}, {R"("inf")", "text"}, {R"("1.5,0")", "text"}, {"[]", "kind"});
    // The default stands in for a missing key or an empty text. Null is still 0, and a text that
    // is no number is still an error.
    CHECK_READER(LoadInt(row, "k", 7), {"", "7"}, {R"("")", "7"}, {"null", "0"}, {R"("abc")", "text"});
    CHECK_READER(TryLoadInt(row, "k"), {"", "none"}, {"null", "0"}, {R"("")", "text"});
    CHECK_READER(TryLoadNullableInt(row, "k"), {"", "none"}, {"null", "0"}, {R"("x")", "none"}, {"2.5", "3"});
    // Stricter than the others: null is no value, and 5.0 is refused because it is written as a
    // fraction.
    CHECK_READER(LoadNullableInt(row, "k"), {"5", "5"}, {"null", "none"}, {"5.0", "kind"}, {"4294967297", "range"});
    CHECK_READER(LoadBoolAsInt(row, "k", true), {"", "true"}, {"null", "false"}, {R"("2")", "true"});
    // The result starts at 9, so a 9 means that the reader left it alone. 4294967297 is 2^32 + 1
    // and wraps to 1.
    CHECK_READER(([&] { int result = 9; TryLoadInt(result, row, "k"); return result; }()),
                 {"4294967297", "1"}, {"3.0", "9"}, {R"("3.0")", "9"}, {R"(" -12")", "-12"}, {"null", "9"}, {"", "9"});
}

TEST(FieldReaders, OtherWidths) {
    CHECK_READER(LoadUint(row, "k"), {"3.5", "4"}, {"4294967297", "range"}, {"-1", "range"}, {"", "missing"});
    // With a default, a number that is too large wraps, where the reader without one reports its
    // range. A negative number is refused by both.
    CHECK_READER(LoadUint(row, "k", 7), {"4294967297", "1"}, {"-1", "range"}, {R"("")", "7"});
    CHECK_READER(TryLoadUint(row, "k"), {"", "none"}, {"null", "0"});
    CHECK_READER(LoadNullableUInt(row, "k"), {"", "missing"}, {"null", "none"}, {"4", "4"});
    // The long text is 2^53 + 1, which a double cannot hold, so it has to be read as a whole
    // number all the way.
    CHECK_READER(LoadLong(row, "k"), {"", "0"}, {"2.5", "2"}, {R"("2.5")", "text"}, {"1e19", "range"},
                 {R"("9007199254740993")", "9007199254740993"});
    // Negative numbers and objects give the default here instead of an error. The last value is
    // the largest that fits into 64 bits.
    CHECK_READER(LoadULong(row, "k", 7), {"-1", "7"}, {"{}", "7"}, {"18446744073709551615", "18446744073709551615"});
    CHECK_READER(LoadShort(row, "k"), {"2.5", "2"}, {"40000", "range"});
    // Adding a default also changes the rounding: 2.5 gives 3 here but 2 without one.
    CHECK_READER(LoadShort(row, "k", 7), {"2.5", "3"}, {"", "7"});
}

TEST(FieldReaders, FractionsAndFlags) {
    // The default covers a missing key and an empty text; other unusable values give 0.
    CHECK_READER(LoadFloat(row, "k", 7), {"", "7"}, {R"("")", "7"}, {R"("abc")", "0"}, {"{}", "0"}, {R"(".5")", "0.5"});
    // Takes only numbers written as fractions, so 5 is of the wrong kind and 5.0 is not.
    CHECK_READER(TryLoadFloat(row, "k"), {"5", "kind"}, {"5.0", "5"}, {"", "none"}, {"null", "kind"});
    CHECK_READER(TryLoadNullableFloat(row, "k"), {"5", "5"}, {"null", "0"}, {R"("")", "none"});
    // The whole number 0 and the text "0" are false, but 0.0 is not.
    CHECK_READER(LoadBool(row, "k", true), {"0.0", "true"}, {R"("FALSE ")", "false"}, {R"("0")", "false"},
                 {"0", "false"}, {R"("no")", "true"}, {"null", "true"});
    CHECK_READER(LoadNullableBool(row, "k"), {"true", "true"}, {"null", "none"}, {"1", "kind"});
    // Reads the flag from text; a real JSON true gives no value.
    CHECK_READER(TryLoadNullableBool(row, "k"), {"true", "none"}, {R"("True")", "true"});
}

TEST(FieldReaders, TextsListsAndEnums) {
    // Null takes the default, but an empty text is a value and stays empty.
    CHECK_READER(LoadString(row, "k", "d"), {"", "d"}, {"null", "d"}, {R"("")", ""}, {"5", "kind"});
    CHECK_READER(LoadString(row, "k"), {"", "missing"}, {"null", ""});
    // List elements round halves to the even neighbour, so 2.5 gives 2 here, while LoadInt gives
    // 3.
    CHECK_READER(LoadList<int>(row, "k"), {R"([1.5, 2.5, "3"])", "[2, 2, 3]"}, {"[null]", "kind"}, {"null", "kind"});
    CHECK_READER(LoadList<std::string>(row, "k"), {"[1, 2.5, true]", R"(["1", "2.5", "True"])"}, {"[{}]", "kind"});
    CHECK_READER(TryLoadList<float>(row, "k"), {"", "none"}, {R"([1, "0.5"])", "[1, 0.5]"});
    // A number in a text is taken even if no name has it. Names must match in case, and several
    // are combined bit by bit.
    CHECK_READER(static_cast<int>(LoadEnum(row, "k", Corner::Blue)), {"", "2"}, {R"("Red")", "1"}, {R"("7")", "7"},
                 {R"("Red, Blue")", "3"}, {R"("red")", "text"}, {R"("")", "text"});
}
// clang-format on

TEST(FieldReaders, Vectors) {
    JsonObject row = Row(R"({"x": 1})");
    // The stored object has just an x, so y takes the default 5.
    EXPECT_EQ(LoadVector2(row, "k", 5), Vec2(1, 5));
    SaveVector3({1, 2, 3}, row, "k");
    EXPECT_EQ(LoadVector3(row, "k"), Vec3(1, 2, 3));
    // The value saved from three numbers is not accepted as a pair.
    EXPECT_ANY_THROW(LoadVector2(row, "k"));
}

TEST(FieldReaders, ConcatenationStopsAtTheFirstClash) {
    JsonObject destination{{"b", 0}};
    EXPECT_ANY_THROW(ConcatenateDictionaryInPlace(destination, {{"a", 1}, {"b", 2}, {"c", 3}}));
    // The entry before the clash has already been added and stays, the old value of "b" is kept,
    // and "c" is never reached.
    EXPECT_EQ(WriteJson(destination), R"({"b":0,"a":1})");
}

TEST(Json, WrittenTextKeepsOrderAndFractions) {
    const std::string text = R"({"z":2.0,"a":[1,0.1,1.0e+20,"\"ü\n"],"m":{},"n":null})";
    // A byte order mark before the text is skipped. Keys keep their order, and 2.0 does not shrink
    // to 2.
    EXPECT_EQ(WriteJson(ParseJson("\xEF\xBB\xBF" + text).value()), text);
    EXPECT_FALSE(ParseJson("[1,"));
}

TEST(Json, DebugViewIndentsNestedValues) {
    EXPECT_EQ(DebugDictToString(ParseJson(R"({"a": null, "b": {"c": ["x"]}})")->as_object()),
              "[Dictionary Debug View]\n{\na:,\nb:{\n  c:[\n    0:x,\n    ],\n  },\n}");
}

TEST(JsonTextTest, ABrokenCharacterCostsOnlyItself) {
    const std::pair<const char*, const char*> cases[] = {
        {"\"M\xFC"
         "ller\"",
         "M\uFFFDller"},
        {"\"cut \xE3\x81\"", "cut \uFFFD"},
        {R"("\ud83d!")", "\uFFFD!"},
        {R"("\ude00\ud83d\ude00")", "\uFFFD\U0001F600"},
        {R"("\\ud83d \ud83d")", "\\ud83d \uFFFD"},
    };
    // A stray byte, a cut sequence or half a surrogate pair becomes one replacement character, and
    // the text around it survives. A complete pair right after a lone half is still joined, and an
    // escaped backslash before "ud83d" starts no escape.
    for (const auto& [json, text] : cases) EXPECT_EQ(ParseJsonOrThrow(json).as_string(), text) << json;
    // Writing repairs broken bytes in the same way, in keys as well as in values.
    EXPECT_EQ(WriteJson(JsonObject{{"\xFF",
                                    "M\xFC"
                                    "ller"}}),
              "{\"\uFFFD\":\"M\uFFFDller\"}");
}

TEST(JsonTextTest, AnErrorGivesReasonAndPosition) {
    // The second line begins with a blank, so the unexpected 3 stands in column 4.
    EXPECT_THAT([] { ParseJsonOrThrow("[1,\n 2 3]"); },
                testing::ThrowsMessage<std::runtime_error>("line 2, column 4: syntax error"));
    // Nothing at all, an open list, text after the end, and a string that breaks off within an
    // escape.
    for (const char* text : {"", "[1", "{} x", "\"\\"}) EXPECT_FALSE(ParseJson(text)) << text;
}

}  // namespace
