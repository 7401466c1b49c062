/*
 * Turns the active boosts into one flat list of sections, heading by heading. Under each heading
 * come first the boosts for whole families of wrestlers, which carry a family title, and then the
 * individual ones, which list the candidates they help. Both kinds are merged by `BoostGroups`,
 * and a new one is made for each family and each heading, so boosts are never merged across them.
 */
#include "roster/rules/BoostSections.h"

#include "core/text/QelLocalization.h"
#include "inventory/tables/BoostData.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"

namespace {

using Boosts = std::vector<const BoostData*>;
using Type = RosterSection::Type;

struct Heading {
    const char* title;
    Boost_Event_Type matches;
};

// The order of the rows is the order of the headings in the list. `Both` has no row of its own, as
// `StandsUnder` spreads it over two of them.
constexpr Heading headings[] = {{"!!ALL_GAME_BUFF", Boost_Event_Type::All},
                                {"!!EVENT_BUFF", Boost_Event_Type::PVE},
                                {"!!BATTLE_BUFF", Boost_Event_Type::PVP},
                                {"!!WAR_GAMES_BUFF", Boost_Event_Type::FF}};

struct Family {
    const char* title;
    Boost_Character_Type members;
};

constexpr Family families[] = {{"!!ALL_CHARACTER", Boost_Character_Type::All},
                               {"!!ALL_VORN", Boost_Character_Type::All_Vorns_Hybrids},
                               {"!!ALL_GORRAN", Boost_Character_Type::All_Gorran}};

bool StandsUnder(const BoostData& boost, Boost_Event_Type matches) {
    using enum Boost_Event_Type;
    // A boost for both kinds of match is listed twice, once under each heading.
    if (boost.EventAffectType == Both) return matches == PVE || matches == PVP;
    if (boost.EventAffectType != matches) return false;
    // Under `All` only time-limited and trophy boosts are shown. One of any other duration appears
    // nowhere, because no other heading accepts `All`.
    return matches != All || boost.DurationType == Boost_Duration_Type::TimeLimited ||
           boost.DurationType == Boost_Duration_Type::Trophy;
}

/// Gathers boosts into sections: those of one era or stable together, and the others by what they give.
class BoostGroups {
public:
    std::vector<RosterSection> sections;

    // The returned reference points into `sections` and may dangle after the next `Add`, which can
    // make the vector grow. Use it at once.
    RosterSection& Add(const BoostData& boost) {
        const std::string benefit = QelLocalization::Get(boost.GetBoostDescriptionForceUpdate(true));
        const auto* membership = EraAndStableDataManager::Instance().GetData(boost.BoostType, AllowNull);
        // The map keeps an index, which stays right when the vector moves its elements.
        // `sections.size()` is the place that a new section is about to get; for a known key the
        // old index is kept. Two boosts of one era thus share a section with a line for each
        // benefit.
        const auto [place, isNew] = places.try_emplace(membership ? membership->ID : benefit, sections.size());
        if (isNew) sections.push_back({Type::Boost, membership ? membership->Name : boost.Name});

        RosterSection& section = sections[place->second];
        // Whole lines are compared, so "Health +5" is not taken for a repetition of "Health +50".
        if (std::ranges::count(Split(section.description, '\n'), benefit) > 0) return section;
        section.description += section.description.empty() ? benefit : "\n" + benefit;
        // A section ends with the earliest of its dated boosts, and those without an end do not
        // count: day 5, no end and day 3 give day 3.
        if (boost.EndTime > zeroDateTime)
            section.endTime = std::min(section.endTime.value_or(boost.EndTime), boost.EndTime);
        return section;
    }

private:
    StringMap<size_t> places;
};

void AddFamilyBoosts(std::vector<RosterSection>& sections, const Boosts& boosts) {
    for (const Family& family : families) {
        BoostGroups groups;
        for (const BoostData* boost : boosts) {
            if (boost->CharacterType == family.members) groups.Add(*boost).family = family.title;
        }
        std::ranges::move(groups.sections, std::back_inserter(sections));
    }
}

void AddIndividualBoosts(std::vector<RosterSection>& sections, const Boosts& boosts,
                         std::span<const RosterEntry> candidates) {
    BoostGroups groups;
    for (const BoostData* boost : boosts) {
        if (!BoostDataManager::IsIndividualBoostActive({boost})) continue;
        for (const RosterEntry& candidate : candidates) {
            if (!boost->IsBoostActive(*candidate.wrestler->Form)) continue;
            // `Add` is called only once a candidate fits, so a boost that helps none of them makes
            // no section. For the next candidate it finds the same section again and does not
            // repeat the text.
            std::vector<RosterEntry>& members = groups.Add(*boost).entries;
            // Several boosts of a group may help the same wrestler, who is still listed once.
            if (std::ranges::count(members, candidate.wrestler, &RosterEntry::wrestler) == 0)
                members.push_back(candidate);
        }
    }
    std::ranges::move(groups.sections, std::back_inserter(sections));
}

}  // namespace

std::vector<RosterSection> ListBoosts(std::span<const BoostData* const> activeBoosts,
                                      std::span<const RosterEntry> candidates) {
    std::vector<RosterSection> sections;
    for (const Heading& heading : headings) {
        Boosts boosts;
        for (const BoostData* boost : activeBoosts) {
            if (StandsUnder(*boost, heading.matches)) boosts.push_back(boost);
        }
        sections.push_back({Type::Section, heading.title});
        AddFamilyBoosts(sections, boosts);
        AddIndividualBoosts(sections, boosts, candidates);
        // The heading went in before its contents were known. If it is still the last element,
        // nothing came under it; the groups have the type `Boost`, so they are never removed here.
        if (sections.back().type == Type::Section) sections.pop_back();
    }
    return sections;
}
