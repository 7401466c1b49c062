/*
 * Turns command-line arguments into values of the caller's variables. Each way of declaring an
 * option ends as one entry in a list, whose reader writes through a reference, so the target must
 * still exist when parsing runs. Parsing looks each name up in that list, and the help text is
 * built from the same entries.
 */
#include "engine/app/CommandLine.h"

#include "engine/base/Log.h"
#include "engine/base/ParseNumber.h"

void CommandLine::AddFlag(std::string name, std::string help, bool& target) {
    Add(std::move(name), "", std::move(help), [&target](std::string_view) { target = true; });
}

void CommandLine::Add(std::string name, std::string valueName, std::string help, std::string& target) {
    Add(std::move(name), std::move(valueName), std::move(help), [&target](std::string_view value) { target = value; });
}

void CommandLine::Add(std::string name, std::string valueName, std::string help, int& target) {
    Add(std::move(name), std::move(valueName), std::move(help),
        [&target](std::string_view value) { target = ParseCount(value); });
}

void CommandLine::Add(std::string name, std::string valueName, std::string help, Reader read) {
    options.push_back({std::move(name), std::move(valueName), std::move(help), std::move(read)});
}

void CommandLine::Parse(std::span<const char* const> arguments) const {
    for (size_t i = 0; i < arguments.size(); ++i) {
        const std::string_view name = arguments[i];
        const auto option = std::ranges::find(options, name, &Option::name);
        if (option == options.end()) Throw("There is no option {}", name);
        const bool takesValue = !option->valueName.empty();
        // The increment steps onto the value, and the loop's own increment then moves on to the
        // next name. For "--n 5", i goes from 0 to 1 and then to 2; for "--n" alone it reaches 1,
        // the size, and throws.
        if (takesValue && ++i == arguments.size()) Throw("{} needs {}", name, option->valueName);
        try {
            option->read(takesValue ? arguments[i] : "");
        } catch (const std::runtime_error& error) {
            // Puts the option's name before the reader's reason. Options handled earlier keep the
            // values they have set.
            Throw("{}: {}", name, error.what());
        }
    }
}

std::string CommandLine::GetHelp() const {
    std::string text;
    for (const Option& option : options) {
        text += fmt::format("  {:<20} {}\n", option.name + " " + option.valueName, option.help);
    }
    return text;
}

int CommandLine::ParseCount(std::string_view text) {
    // Unreadable text becomes 0, so it fails the same check as a number below 1.
    const int count = ParseNumber<int>(text).value_or(0);
    if (count < 1) Throw("\"{}\" is not a whole number from 1 on", text);
    return count;
}
