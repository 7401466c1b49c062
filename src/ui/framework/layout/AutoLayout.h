#pragma once

#include "core/json/Json.h"

class CommandLine;
class ComponentClass;

/// Makes a template from a class's `Describe` list, so that a screen or a widget without a file can be opened, read
/// and clicked. docs/screens.md has the rules. The word `auto` does the same for what a file leaves out.
class AutoLayout {
public:
    /// The base class decides the frame. Without a title, the class's name serves.
    static JsonObject Generate(const ComponentClass& componentClass, std::string_view title = {});
    /// The generated template of a `SCREEN` line, set out as a person would write the file. Throws for other names.
    static std::string Write(std::string_view shortName);
    /// Adds `--dump-layout NAME`, which prints that text and ends the program.
    static void AddDumpOption(CommandLine& commandLine);
};
