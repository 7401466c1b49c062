#include "server/feud/CastFighters.h"

#include "core/util/QelRandom.h"
#include "server/players/People.h"
#include "superstars/rules/Opponents.h"
#include "superstars/tables/lineups/BotConstructionData.h"

namespace {

WrestlerPtr BuildFeudBot(const WrestlerData& form, int talent) {
    const BotConstructionData* row = BotConstructionDataManager::Instance().FindRowFor("Bots_Default", talent);
    WrestlerPtr bot = Opponents::BuildBaseSuperStar(form.ID, row);
    Opponents::SetBotWrestler(*bot, talent, row ? row->GearPercentMod : 0);
    return bot;
}

double GetFeudPower(const CastMember* castMember, const FactionFeudMember::Lineup& lineup) {
    constexpr double skillOfPlayers = 0.5;
    double talent = 1;
    for (const WrestlerPtr& wrestler : lineup.GetUninjured()) talent += wrestler->Talent();
    return talent * (0.5 + (castMember ? castMember->Skill : skillOfPlayers));
}

void WoundAll(const FactionFeudMember::Lineup& lineup, double healthLeft, FeudScore& score) {
    for (const WrestlerPtr& wrestler : lineup.GetUninjured()) {
        const double health = static_cast<double>(wrestler->GetCurrentHP()) / wrestler->HP();
        WoundFeudWrestler(*wrestler, health * healthLeft, score);
    }
}

}  // namespace

FeudMemberRecord CastFighters::MakeMember(const CastMember& castMember, const FeudMemberRecord& model) {
    std::vector<const WrestlerData*> forms = WrestlerDataManager::Instance().GetDatabase();
    QelRandom::Shuffle(forms);
    std::set<std::string> usedGroups;
    const auto takeForm = [&] {
        const auto isNew = [&](const WrestlerData* form) { return usedGroups.insert(form->SSGroupID).second; };
        const auto found = std::ranges::find_if(forms, isNew);
        return found == forms.end() ? forms.front() : *found;
    };

    FeudMemberRecord member{.userId = castMember.ID, .name = castMember.Name, .warScore = 0, .lineups = {}};
    for (const FeudLineupRecord& source : model.lineups) {
        FactionFeudMember::Lineup lineup(source);
        lineup.id = FeudLineupRecord::MakeId(castMember.ID, member.lineups.size());
        for (WrestlerPtr& place : lineup.wrestlers) {
            if (place)
                place = BuildFeudBot(*takeForm(), static_cast<int>(place->Talent() * (0.8 + 0.3 * castMember.Skill)));
        }
        member.lineups.push_back(lineup.ToRecord());
    }
    return member;
}

FeudScore CastFighters::Fight(const CastMember& attacker, FactionFeudMember::Lineup& lineup, const CastMember* defender,
                              FactionFeudMember::Lineup& target) {
    const double own = GetFeudPower(&attacker, lineup);
    const double other = GetFeudPower(defender, target);
    const bool hasWon = QelRandom::GetValue() < own / (own + other);
    const double loserHitsBack = QelRandom::GetValue(0.4f, 0.9f);
    FeudScore score, ignored;
    WoundAll(target, hasWon ? 0 : loserHitsBack, score);
    WoundAll(lineup, hasWon ? loserHitsBack : 0, ignored);
    return score;
}

void WoundFeudWrestler(WrestlerItem& wrestler, double healthLeft, FeudScore& score) {
    const int before = wrestler.GetCurrentHP();
    const int after = static_cast<int>(std::clamp(healthLeft, 0.0, 1.0) * wrestler.HP());
    if (after >= before) return;
    wrestler.health.SetShown(after, wrestler.GetHealthRules());
    score.damage += before - after;
    if (after == 0) score.defeatedRarities.push_back(wrestler.Form->Rarity);
}
