#pragma once

#include <memory>
#include <string_view>
#include <vector>

#include "core/json/Json.h"

/// What the save tree knows of a feature's part. Features go by `Saved`.
class SavePart {
public:
    using Factory = std::unique_ptr<SavePart> (*)();

    /// The key of its section.
    const std::string_view section;

    explicit SavePart(std::string_view section) : section(section) {}
    virtual ~SavePart() = default;
    virtual JsonObject Write() const = 0;
    /// A part that cannot be read throws, and stays as it was.
    virtual void Read(const JsonValue& stored) = 0;

    /// Gives the place that the part has in every save tree.
    static size_t Register(Factory make);
    static std::vector<std::unique_ptr<SavePart>> MakeAll();
};
