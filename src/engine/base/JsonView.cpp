/*
 * Reads Boost.JSON values through light views and parses the text behind them. A view is one
 * pointer, null for an absent value: lookups pass absence on, while conversions throw an error
 * that quotes what was found. Parsing checks the syntax first and then looks for repeated keys,
 * and the views point into the value tree that the document shares.
 */
#include "engine/base/JsonView.h"

#include <algorithm>
#include <boost/json.hpp>

#include "engine/base/DuplicateKey.h"
#include "engine/base/Log.h"

namespace json = boost::json;

namespace {

[[noreturn]] void ThrowExpected(std::string_view kind, JsonView found) {
    // Keeps the message short when the value found is a large object or array.
    constexpr size_t shownLength = 60;
    Throw("Expected {}, found {}", kind, found ? found.Serialize().substr(0, shownLength) : "nothing");
}

template <class Vector>
Vector ReadVector(JsonView view) {
    // One number fills all parts: 2 read as a `Vec3` becomes (2, 2, 2).
    if (view.IsNumber()) return Vector(view.AsFloat());
    if (!view.IsArray() || view.GetSize() != size_t{Vector::length()}) {
        ThrowExpected(fmt::format("{} numbers", Vector::length()), view);
    }
    Vector vector;
    for (int i = 0; i < Vector::length(); ++i) vector[i] = view[i].AsFloat();
    return vector;
}

}  // namespace

// A JSON null is present, unlike an absent value, so the fallbacks in the header do not serve it.
bool JsonView::IsNull() const {
    return value && value->is_null();
}

bool JsonView::IsBool() const {
    return value && value->is_bool();
}

bool JsonView::IsNumber() const {
    return value && value->is_number();
}

bool JsonView::IsText() const {
    return value && value->is_string();
}

bool JsonView::IsArray() const {
    return value && value->is_array();
}

bool JsonView::IsObject() const {
    return value && value->is_object();
}

// A missing key or a value that is no object gives an absent view, so `view["a"]["b"]` can be
// chained without checks.
JsonView JsonView::operator[](std::string_view key) const {
    return JsonView(IsObject() ? value->get_object().if_contains(key) : nullptr);
}

JsonView JsonView::operator[](size_t index) const {
    return JsonView(IsArray() ? value->get_array().if_contains(index) : nullptr);
}

size_t JsonView::GetSize() const {
    if (IsArray()) return value->get_array().size();
    return IsObject() ? value->get_object().size() : 0;
}

std::vector<JsonView> JsonView::GetElements() const {
    if (!value) return {};
    if (!IsArray()) ThrowExpected("an array", *this);
    std::vector<JsonView> elements;
    for (const json::value& element : value->get_array()) elements.emplace_back(&element);
    return elements;
}

std::vector<JsonView::Member> JsonView::GetMembers() const {
    if (!value) return {};
    if (!IsObject()) ThrowExpected("an object", *this);
    std::vector<Member> members;
    for (const auto& member : value->get_object()) members.push_back({member.key(), JsonView(&member.value())});
    return members;
}

bool JsonView::AsBool() const {
    if (!IsBool()) ThrowExpected("true or false", *this);
    return value->get_bool();
}

int JsonView::AsInt() const {
    json::error_code error;
    // The conversion sets `error` for a value that is no number, has a fraction or does not fit an
    // `int`: 2.5 fails, while 2.0 gives 2.
    const int number = value ? value->to_number<int>(error) : 0;
    if (!value || error) ThrowExpected("a whole number", *this);
    return number;
}

double JsonView::AsDouble() const {
    if (!IsNumber()) ThrowExpected("a number", *this);
    return value->to_number<double>();
}

// The result points into the document's own string and must not outlive it.
std::string_view JsonView::AsText() const {
    if (!IsText()) ThrowExpected("a text", *this);
    return value->get_string();
}

Vec2 JsonView::AsVec2() const {
    return ReadVector<Vec2>(*this);
}

Vec3 JsonView::AsVec3() const {
    return ReadVector<Vec3>(*this);
}

Vec4 JsonView::AsVec4() const {
    return ReadVector<Vec4>(*this);
}

std::string JsonView::Serialize() const {
    return value ? json::serialize(*value) : "";
}

JsonDocument JsonDocument::Parse(std::string_view text, std::string_view source) {
    json::parse_options options;
    options.allow_comments = true;
    options.allow_trailing_commas = true;
    // Deeper nesting is a parse error.
    options.max_depth = 64;
    json::stream_parser parser({}, options);
    json::error_code error;
    const std::string_view read = text.substr(0, parser.write(text.data(), text.size(), error));
    // Text that merely stops too early, such as an unclosed array, shows up only here.
    if (!error) parser.finish(error);
    if (error) Throw("{}, line {}: {}", source, std::ranges::count(read, '\n') + 1, error.message());
    // Comes after the syntax check because the search relies on closed quotes and matching braces.
    if (const std::optional<std::string_view> key = FindDuplicateKey(read)) {
        // The key points into `text`, so the newlines between the start and the key give its line.
        Throw("{}, line {}: the key \"{}\" is there twice", source, std::count(read.data(), key->data(), '\n') + 1,
              *key);
    }

    JsonDocument document;
    document.root = std::make_shared<json::value>(parser.release());
    return document;
}
