#include "modes/events/rules/PlaceholderStandings.h"

#include "core/util/QelRandom.h"
#include "net/protocol/EventRecords.h"

namespace {

std::string MakeRandomName() {
    constexpr std::string_view glyphs = "abcdefghijklmnopqrstuvwxyz0123456789";
    std::string name(QelRandom::GetValue(3, 9), ' ');
    for (char& glyph : name) glyph = glyphs[QelRandom::GetRandomIndex(glyphs.size())];
    return name;
}

}  // namespace

void PlaceholderStandings::FillUp(std::vector<EventStanding>& standings) const {
    if (!isOn) return;
    while (standings.size() < boardSize) standings.push_back({.name = MakeRandomName()});
    for (size_t line = 0; line < boardSize; ++line) standings[line].score = QelRandom::GetValue(0, 99);
    std::ranges::stable_sort(standings, std::greater(), &EventStanding::score);
}
