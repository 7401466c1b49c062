#include "social/feud/rules/FactionFeudMember.h"

#include <algorithm>

#include "core/params/MiscParams.h"
#include "engine/base/Tolerating.h"
#include "superstars/rules/WrestlerItem.h"

namespace {

/// Null for an empty place, and for a wrestler whom these tables do not know or whose record cannot be read.
WrestlerPtr ReadFeudWrestler(const std::optional<JsonObject>& record) {
    WrestlerPtr wrestler;
    Tolerating("A superstar of the feud", [&] {
        if (!record || !WrestlerDataManager::Instance().ContainsKey(QZUtils::LoadString(*record, "ID", ""))) return;
        wrestler = std::make_shared<WrestlerItem>(*record, nullptr);
        wrestler->InFactionFeud = true;
        wrestler->AILevel = MiscParams::FactionFeudAILevel();
    });
    return wrestler;
}

/// That of an opponent travels as a share of `fullHealth`, that of a mate as it is.
int ReadHealth(const JsonObject& record, bool isOpponent, int fullHealth) {
    constexpr char key[] = "health_pct";
    if (!isOpponent) return QZUtils::LoadInt(record, key, 0);
    return static_cast<int>(std::nearbyint(QZUtils::LoadFloat(record, key, 1) * static_cast<float>(fullHealth)));
}

int SumTalent(const std::vector<WrestlerPtr>& wrestlers) {
    int talent = 0;
    for (const WrestlerPtr& wrestler : wrestlers) talent += wrestler ? wrestler->Talent() : 0;
    return talent;
}

}  // namespace

FactionFeudMember::Lineup::Lineup(const FeudLineupRecord& record) : id(record.id) {
    std::ranges::transform(record.characters, std::back_inserter(wrestlers), ReadFeudWrestler);
}

FeudLineupRecord FactionFeudMember::Lineup::ToRecord() const {
    FeudLineupRecord record{.id = id, .characters = {}};
    for (const WrestlerPtr& wrestler : wrestlers)
        record.characters.push_back(wrestler ? std::optional(wrestler->ToServerRecord()) : std::nullopt);
    return record;
}

std::vector<WrestlerPtr> FactionFeudMember::Lineup::GetUninjured() const {
    std::vector<WrestlerPtr> uninjured = wrestlers;
    std::erase_if(uninjured, [](const WrestlerPtr& wrestler) { return !wrestler || wrestler->isDefeatedFF(); });
    return uninjured;
}

int FactionFeudMember::Lineup::GetTalent() const {
    return SumTalent(wrestlers);
}

void FactionFeudMember::ApplyProgress(const JsonObject* claims, const JsonObject* healths, bool isOpponent) {
    for (Lineup& lineup : lineups) {
        const JsonObject* record = claims ? QZUtils::TryLoadDict(*claims, lineup.id) : nullptr;
        lineup.claim = record ? std::optional(FromWire<FeudClaim>(*record)) : std::nullopt;
        if (lineup.claim && !lineup.claim->isClaimed) lineup.claim.reset();
        for (const WrestlerPtr& wrestler : lineup.wrestlers) {
            const JsonObject* health =
                wrestler && healths ? QZUtils::TryLoadDict(*healths, wrestler->Form->ID) : nullptr;
            if (health)
                wrestler->health.SetShown(ReadHealth(*health, isOpponent, wrestler->HP()), wrestler->GetHealthRules());
        }
    }
}

const FactionFeudMember::Lineup* FactionFeudMember::FindLineup(std::string_view lineupId) const {
    const auto found = std::ranges::find(lineups, lineupId, &Lineup::id);
    return found == lineups.end() ? nullptr : &*found;
}

const FactionFeudMember::Lineup* FactionFeudMember::FindLineupClaimedBy(std::string_view playerId) const {
    const auto found = std::ranges::find_if(
        lineups, [&](const Lineup& lineup) { return lineup.claim && lineup.claim->memberId == playerId; });
    return found == lineups.end() ? nullptr : &*found;
}

bool FactionFeudMember::CanBeClaimed() const {
    return std::ranges::any_of(lineups, &Lineup::CanBeClaimed);
}

int FactionFeudMember::GetUninjuredWrestlerCount() const {
    int count = 0;
    for (const Lineup& lineup : lineups) count += static_cast<int>(lineup.GetUninjured().size());
    return count;
}

int FactionFeudMember::GetTotalTalent() const {
    return SumTalent(GetWrestlers());
}

std::vector<WrestlerPtr> FactionFeudMember::GetWrestlers() const {
    std::vector<WrestlerPtr> all;
    for (const Lineup& lineup : lineups) all.insert(all.end(), lineup.wrestlers.begin(), lineup.wrestlers.end());
    std::erase(all, nullptr);
    return all;
}

WrestlerPtr FactionFeudMember::Find(std::string_view wrestlerId) const {
    for (const WrestlerPtr& wrestler : GetWrestlers()) {
        if (wrestler->Form->ID == wrestlerId) return wrestler;
    }
    return nullptr;
}

WrestlerPtr FactionFeudMember::GetNextPrevAvailableWrestler(const WrestlerItem* current, bool isNext) const {
    std::vector<WrestlerPtr> all = GetWrestlers();
    if (!isNext) std::ranges::reverse(all);
    const auto isCurrent = [&](const WrestlerPtr& wrestler) { return current && wrestler->Form == current->Form; };
    const auto found = std::ranges::find_if(all, isCurrent);
    if (found != all.end()) std::ranges::rotate(all, found + 1);
    const auto next = std::ranges::find_if(all, [](const WrestlerPtr& wrestler) { return !wrestler->isDefeatedFF(); });
    return next == all.end() ? nullptr : *next;
}
