/*
 * Sorts everybody whom the player owns or could get into lists by how he can be had, then cuts
 * these lists into the titled sections of the roster. Build fills a Candidates first and hands it
 * to a SectionBuilder, whose constructor makes the sections. The builder turns the wrestlers into
 * sorted entries and keeps them in three shared lists: main, loot and greyed. Its steps move
 * entries out of these lists, so the order of the steps decides under which heading a wrestler
 * ends up. SlotRules tells whether a slot bars a wrestler, which sets both the locks and the split
 * by requirement.
 */
#include "roster/rules/RosterListing.h"

#include <fmt/format.h>

#include <unordered_set>

#include "battle/fight/rules/buffs/BuffData.h"
#include "core/text/FillText.h"
#include "core/text/QelLocalization.h"
#include "profile/tables/CurrencyData.h"
#include "roster/rules/BoostSections.h"
#include "superstars/rules/WrestlerClass.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/EraAndStableData.h"
#include "superstars/tables/lineups/WrestlerLinksData.h"

namespace {

using Entries = std::vector<RosterEntry>;
using Wrestlers = std::vector<WrestlerPtr>;
using Kind = RosterTileKind;
using Mode = RosterMenuMode;
using Type = RosterSection::Type;

bool HasGroup(const Wrestlers& wrestlers, const SSGroupData* group) {
    return std::ranges::any_of(wrestlers, [&](const WrestlerPtr& one) { return one && one->Form->SSGroup == group; });
}

/// Moves the entries that `test` accepts out of the list. Both parts keep their order.
template <class Test>
Entries Take(Entries& entries, Test test) {
    // The negated test gathers the refused entries in front, and the returned range is the tail
    // with the accepted ones. One erase at the end of the list is then enough.
    const auto taken = std::ranges::stable_partition(entries, std::not_fn(test));
    Entries result(std::make_move_iterator(taken.begin()), std::make_move_iterator(taken.end()));
    entries.erase(taken.begin(), taken.end());
    return result;
}

Entries Join(Entries first, const Entries& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

// Builds the sort keys from the strongest to the weakest. Rarity gives {Rarity, Talent}, while
// Talent stands alone because a second talent key would decide nothing. GemFocus gets a third key,
// which brings its own comparison by the group's style. The direction is the same for all keys.
std::vector<SortEntry> MakeSortChain(SortTypeEnum sort, bool isReversed) {
    std::vector<SortEntry> chain{{sort, isReversed}};
    if (sort != SortTypeEnum::Talent) chain.push_back({SortTypeEnum::Talent, isReversed});
    if (sort == SortTypeEnum::GemFocus) {
        chain.push_back({SortTypeEnum::Count, isReversed, [](const WrestlerItem& a, const WrestlerItem& b) {
                             return a.Form->SSGroup->SuperstarStyle.compare(b.Form->SSGroup->SuperstarStyle);
                         }});
    }
    return chain;
}

/// Everybody who could be listed, by what the player has of them.
struct Candidates {
    Wrestlers owned, activatable, inLoot, greyed, secret;
    int collectionCount = 0;

    Candidates(const IWrestlerOwner& player, const RosterQuery& query) {
        if (query.onlyThese.empty()) {
            owned.assign(player.GetWrestlers().begin(), player.GetWrestlers().end());
            AddMissing(player, query);
        }
        // With a fixed list nobody missing is looked up, so activatable, inLoot and secret stay
        // empty and the count stays 0. Null entries are skipped. On a fight card the injured go to
        // greyed, which that mode puts under the heading for the defeated.
        for (const WrestlerPtr& wrestler : query.onlyThese) {
            if (wrestler)
                (query.slot.mode == Mode::FightCard && wrestler->IsInjured() ? greyed : owned).push_back(wrestler);
        }
    }

    void AddMissing(const IWrestlerOwner& player, const RosterQuery& query) {
        // Holds the groups that already have a place. Owned groups go in first, then those with a
        // poster, so a group is listed once even if the player has two posters of it or also has
        // its shards.
        std::unordered_set<const SSGroupData*> listed;
        for (const WrestlerPtr& wrestler : owned) listed.insert(wrestler->Form->SSGroup);
        for (const WrestlerData* form : query.posterForms) {
            if (listed.insert(form->SSGroup).second) activatable.push_back(std::make_shared<WrestlerItem>(*form));
        }
        for (const SSGroupData* group : SSGroupDataManager::Instance().GetDatabase()) {
            if (group->CharacterType == CharacterType::Zombie) continue;
            if (group->InventoryPortraitState == SSGroupData::PortraitState::Excluded) continue;
            // The count is raised before the test for listed groups, so it covers the owned groups
            // as well as the missing ones. Zombies and excluded groups have left the loop by then.
            ++collectionCount;
            if (!listed.contains(group)) AddMissingGroup(*group, player, query.lootEvents.contains(group->ID));
        }
    }

    void AddMissingGroup(const SSGroupData& group, const IWrestlerOwner& player, bool isInLoot) {
        const WrestlerDataManager& forms = WrestlerDataManager::Instance();
        // The form of the group's base rarity stands for the whole group, or else its lowest form.
        // A group without any form is left out here, though it has been counted.
        const WrestlerData* form = forms.GetForm(group.ID, group.BaseRarity);
        if (!form) form = forms.GetLowestForm(group.ID);
        if (!form) return;

        const auto wrestler = std::make_shared<WrestlerItem>(*form);
        // Enough shards outrank all that follows: with 50 held and a cost of 50 he can be
        // activated, even if his group is also in the loot or still unknown.
        if (form->ShardType && player.GetCurrencyAmount(form->ShardType->ID) >= form->UnlockShardCost)
            return activatable.push_back(wrestler);
        // An unknown portrait state outranks the loot, so such a group goes to secret even while
        // an event offers it.
        wrestler->IsComingSoon = group.InventoryPortraitState == SSGroupData::PortraitState::Unknown;
        (wrestler->IsComingSoon ? secret : isInLoot ? inLoot : greyed).push_back(wrestler);
    }
};

/// Cuts the candidates into sections. Each step takes those whom it lists out of the lists below.
class SectionBuilder {
public:
    std::vector<RosterSection> sections;

    // The lists are built through MakeEntries, which reads `query` and `comparer`, so these two
    // members must stay declared before the lists. The activatable and owned wrestlers are moved
    // in, but inLoot and greyed are copied because MergeCollection needs them again.
    SectionBuilder(Candidates candidates, const RosterQuery& query)
        : query(query),
          comparer(MakeSortChain(query.sort, query.isReversed)),
          main(Join(MakeEntries(std::move(candidates.activatable), Kind::New),
                    MakeEntries(std::move(candidates.owned), Kind::Owned))),
          loot(MakeEntries(candidates.inLoot, Kind::LootJump)),
          greyed(MakeEntries(candidates.greyed, Kind::Greyed)) {
        // The upgrades leave main before the missing groups are merged into it, so that section
        // draws on activatable and owned wrestlers alone. Nobody whom it takes shows up in the
        // tab's sections.
        if (query.upgradesFirst) AddUpgrades();
        if (query.sort == SortTypeEnum::CollectionID) MergeCollection(std::move(candidates.greyed), candidates.inLoot);
        // With an empty main no tab is built, and the loot keeps its own section below. Otherwise
        // the tab may empty or thin out `loot` first, and AddUnlessEmpty then lists what remains.
        if (!main.empty()) AddTab();
        AddUnlessEmpty(Type::Loot, "!!ROSTER_SEC_GET_IN_LOOT", std::move(loot));
        const bool isFightCard = query.slot.mode == Mode::FightCard;
        AddUnlessEmpty(Type::Find, isFightCard ? "!!ROSTER_SEC_DEFEATED" : "!!ROSTER_SEC_TO_BE_FOUND",
                       std::move(greyed));
        AddUnlessEmpty(Type::Coming, "!!ROSTER_SEC_COMING_SOON",
                       MakeEntries(std::move(candidates.secret), Kind::Secret));
    }

private:
    // Greyed tiles are locked in every mode. Owned ones are tested while a slot is being filled,
    // new ones in WrestlerSelect alone, and loot and secret tiles are never locked here.
    bool IsLocked(const WrestlerItem& wrestler, Kind kind) const {
        if (kind == Kind::Greyed) return true;
        const SlotRules& slot = query.slot;
        const bool isAsked =
            kind == Kind::Owned ? slot.IsPicking() : kind == Kind::New && slot.mode == Mode::WrestlerSelect;
        return isAsked && slot.IsLocked(wrestler);
    }

    /// Sorts the wrestlers, and puts the locked ones last.
    Entries MakeEntries(Wrestlers wrestlers, Kind kind) const {
        comparer.Sort(wrestlers);
        Entries entries;
        entries.reserve(wrestlers.size());
        for (WrestlerPtr& wrestler : wrestlers) {
            // This has to be known before the next line moves the pointer away.
            const bool isLocked = IsLocked(*wrestler, kind);
            entries.push_back({std::move(wrestler), kind, isLocked});
        }
        // Both halves keep the sorted order: A (locked), B, C (locked), D becomes B, D, A, C.
        std::ranges::stable_partition(entries, std::logical_not(), &RosterEntry::isLocked);
        return entries;
    }

    void AddUnlessEmpty(Type type, std::string title, Entries entries) {
        if (!entries.empty()) sections.push_back({type, std::move(title), std::move(entries)});
    }

    void AddUpgrades() {
        const auto isReady = [](const RosterEntry& entry) {
            return entry.kind == Kind::New || entry.wrestler->IsMoveUpgradeAvailable();
        };
        // This section is added even when nobody is ready, unlike those that go through
        // AddUnlessEmpty. As every new entry is taken, main holds just owned wrestlers afterwards.
        sections.push_back({Type::Upgrade, "!!ROSTER_SEC_UPGRADE", Take(main, isReady)});
    }

    // Those who are in the loot also keep their own section.
    void MergeCollection(Wrestlers missing, const Wrestlers& inLoot) {
        missing.insert(missing.end(), inLoot.begin(), inLoot.end());
        comparer.Sort(missing);
        for (const WrestlerPtr& wrestler : missing) {
            const bool isInLoot = std::ranges::count(inLoot, wrestler) > 0;
            main.push_back({wrestler, isInLoot ? Kind::LootJump : Kind::Greyed, !isInLoot});
        }
        greyed.clear();
    }

    // Exactly one branch runs. The boost and link tabs come before the slot's requirement, and the
    // requirement comes before the collection's heading.
    void AddTab() {
        if (query.tab == RosterTab::LT_Boost) return AddBoostTab();
        if (query.tab == RosterTab::SS_Link) return AddLinkTab();
        if (query.slot.HasRequirement()) return AddRequirementSections();
        if (query.sort == SortTypeEnum::CollectionID)
            return AddUnlessEmpty(Type::Available, "!!ROSTER_SEC_COLLECTION", std::move(main));
        AddUnlessEmpty(Type::Owned, "!!ROSTER_SEC_OWNED", std::move(main));
    }

    void AddRequirementSections() {
        const SlotRules& slot = query.slot;
        // The exchange leaves `loot` empty, so the constructor adds no loot section after this
        // one. Loot entries are split by the requirement like the rest.
        Entries rest = Join(std::move(main), std::exchange(loot, {}));
        const std::string title = QelLocalization::Get("!!ROSTER_SEC_REQUIREMENT_MET") + " " + slot.Describe();
        // The slot is asked anew instead of reading `isLocked`, since that flag is false for loot
        // tiles whether or not they meet the requirement.
        AddUnlessEmpty(Type::RequirementMet, title,
                       Take(rest, [&](const RosterEntry& entry) { return !slot.IsLocked(*entry.wrestler); }));
        for (RosterEntry& entry : rest) {
            // If the slot asks for 2 trainers, an owned wrestler with 1 trainer and 2 unlocked
            // trainer slots is sent to the manage tile. With 1 unlocked slot he stays as he was.
            // Rebuilding the entry also resets its lock to false.
            const bool lacksOnlyTrainers = entry.kind == Kind::Owned &&
                                           entry.wrestler->GetTrainerCount() < slot.trainerCount &&
                                           entry.wrestler->GetUnlockedTrainerSlotCount() >= slot.trainerCount;
            if (lacksOnlyTrainers) entry = {entry.wrestler, Kind::GoToManage};
        }
        sections.push_back({Type::RequirementNotMet, "!!ROSTER_SEC_REQUIREMENT_NOT_MET", std::move(rest)});
    }

    // In the collection's order main has taken in the loot already, so joining the two would list
    // those wrestlers twice. The result is a copy, and both lists stay whole.
    Entries GetMainAndLoot() const { return query.sort == SortTypeEnum::CollectionID ? main : Join(main, loot); }

    /// Adds sections whose members may stand in several of them, and nowhere else.
    void AddGroups(std::vector<RosterSection> groups) {
        std::unordered_set<WrestlerPtr> used;
        for (RosterSection& group : groups) {
            // The names are noted before the section is moved away. Main and loot are thinned out
            // after the loop, when all groups are known.
            for (const RosterEntry& entry : group.entries) used.insert(entry.wrestler);
            sections.push_back(std::move(group));
        }
        for (Entries* list : {&main, &loot})
            std::erase_if(*list, [&](const RosterEntry& entry) { return used.contains(entry.wrestler); });
    }

    void AddBoostTab() {
        AddGroups(ListBoosts(query.activeBoosts, GetMainAndLoot()));
        AddUnlessEmpty(Type::Owned, "!!ROSTER_SEC_OWNED", std::move(main));
    }

    // A wrestler belongs to one era, so each team-mate brings one link at most.
    RosterSection ListLinkOf(const SSGroupData& teamMate) const {
        const auto partners =
            WrestlerLinksDataManager::Instance().GetSSListForCategory(teamMate.ID, SSLinkCategory::Era);
        const auto* link =
            partners.empty() ? nullptr : EraAndStableDataManager::Instance().GetData(partners[0].linkID, AllowNull);
        if (!link) return {};

        Entries candidates = GetMainAndLoot();
        const auto isPartner = [&](const RosterEntry& entry) {
            return std::ranges::count(partners, entry.wrestler->Form->SSGroupID,
                                      &WrestlerLinksDataManager::Partner::groupID) > 0;
        };
        const std::string buff = BuffData::GetBuffDescription(*link).player;
        return {.type = Type::Link,
                .title = link->Name,
                .entries = Take(candidates, isPartner),
                .description = QelLocalization::Get(buff.empty() ? link->Description : buff),
                .link = link,
                .linkedWith = &teamMate};
    }

    // Team-mates of the same era share its section, which is there for whoever could join them.
    void AddLinkTab() {
        const std::vector<WrestlerPtr>& team = query.slot.teamMates;
        const auto isNewcomer = [&](const RosterEntry& entry) {
            return !HasGroup(team, entry.wrestler->Form->SSGroup);
        };
        std::vector<RosterSection> links;
        for (const WrestlerPtr& teamMate : team) {
            RosterSection link = ListLinkOf(*teamMate->Form->SSGroup);
            // A section that holds nobody but groups of the present team is dropped. If two
            // team-mates share an era, the first one brings the section and is the one named in
            // `linkedWith`.
            if (std::ranges::any_of(link.entries, isNewcomer) &&
                std::ranges::count(links, link.link, &RosterSection::link) == 0)
                links.push_back(std::move(link));
        }
        AddGroups(std::move(links));
        AddUnlessEmpty(Type::Owned, "!!ROSTER_SEC_NO_LINK", std::move(main));
    }

    // This is a reference, so the query must outlive the builder.
    const RosterQuery& query;
    const WrestlerComparer comparer;
    /// Those who can be activated, then the owned ones, the locked ones among them last.
    Entries main;
    Entries loot, greyed;
};

}  // namespace

void SlotRules::SetRequirements(std::vector<std::string> ids) {
    // A result below 0 counts as no trainer requirement. If the first id does ask for trainers, it
    // is taken off the list, so {"Trainer:2", "X"} gives a count of 2 and leaves "X".
    trainerCount = ids.empty() ? 0 : std::max(GetRequiredTrainerCountForMatch(ids[0]), 0);
    if (trainerCount > 0) ids.erase(ids.begin());
    std::erase(ids, "");
    requirements = std::move(ids);
}

std::string SlotRules::Describe() const {
    std::vector<std::string> parts;
    if (trainerCount > 0) parts.push_back(FillText("!!TRAINER_REQUIRED", {{"count", trainerCount}}));
    std::ranges::transform(requirements, std::back_inserter(parts), GetRequirementName);
    return fmt::format("{}", fmt::join(parts, " & "));
}

// A wrestler's other duties are settled first, and then the requirements. In PVP_DefenseSelect
// those duties bar nobody.
bool SlotRules::IsLocked(const WrestlerItem& wrestler) const {
    const bool mayDefend = mode == Mode::PVP_DefenseSelect;
    const bool isInOpenFeud = wrestler.InFactionFeud && isFeudOpen && mode != Mode::FactionFeud;
    // A fight card member is barred elsewhere, unless he is also in an open feud and another mode
    // than the feud's is picking.
    if (wrestler.InFightCard && mode != Mode::FightCard && !mayDefend) return !isInOpenFeud;
    // A feud member is barred from other modes until the feud is open. Both of these lines return
    // at once, so the requirements below are not asked for him.
    if (wrestler.InFactionFeud && mode != Mode::FactionFeud && !mayDefend) return !isFeudOpen;
    if (trainerCount > 0) return wrestler.GetTrainerCount() < trainerCount;
    return !CanHeFightThisMatch(wrestler, requirements, true);
}

RosterListing RosterListing::Build(const IWrestlerOwner& player, const RosterQuery& query) {
    Candidates candidates(player, query);
    // The count is read before the candidates are moved into the builder.
    const int collectionCount = candidates.collectionCount;
    return {SectionBuilder(std::move(candidates), query).sections, collectionCount};
}
