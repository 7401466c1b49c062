#pragma once

#include <functional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

/// The options that a program understands. Each one is declared once, with its help and the variable that it sets.
class CommandLine {
public:
    /// Throws if the value is not acceptable.
    using Reader = std::function<void(std::string_view value)>;

    void AddFlag(std::string name, std::string help, bool& target);
    void Add(std::string name, std::string valueName, std::string help, std::string& target);
    /// For whole numbers from 1 on.
    void Add(std::string name, std::string valueName, std::string help, int& target);
    void Add(std::string name, std::string valueName, std::string help, Reader read);

    /// Takes the arguments after the program's name. Throws with a sentence for the user.
    void Parse(std::span<const char* const> arguments) const;
    std::string GetHelp() const;

    static int ParseCount(std::string_view text);

private:
    struct Option {
        std::string name;
        /// Empty for a flag.
        std::string valueName;
        std::string help;
        Reader read;
    };

    std::vector<Option> options;
};
