#pragma once

#include <string>
#include <string_view>
#include <vector>

class Call;

/// Something that a player has done.
struct Deed {
    /// "win", "gacha". The point methods that count it name it as their `CompletionCondition`.
    std::string_view condition;
    /// What it was done with, such as an item, a wrestler, or a fact: "difficulty:hard".
    std::vector<std::string> types = {};
    int count = 1;
    /// The length of a match on the board; 0 for everything else.
    int comboLength = 0;
};

/// Whatever a handler lets a player do, it tells with one line:
///
///     Deeds::Tell(call, {"gacha", {event.ID}, pulls});
///
/// Features that count it register from their own source, so no handler knows them:
///
///     void CountForEvents(Call& call, const Deed& deed) { ... }
///     ON_DEED(CountForEvents);
namespace Deeds {

using Listener = void (*)(Call& call, const Deed& deed);

void Tell(Call& call, const Deed& deed);
std::vector<Listener>& GetListeners();

}  // namespace Deeds

#define ON_DEED(function) \
    [[maybe_unused]] static const bool function##IsAListener = (Deeds::GetListeners().push_back(function), true)
