#include "modes/fightcards/rules/CardOpponents.h"

#include <cmath>

#include "modes/fightcards/tables/FightCardData.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "modes/pve/tables/QuestLoadoutData.h"
#include "superstars/rules/Opponents.h"
#include "superstars/tables/lineups/BotConstructionData.h"

namespace {

WrestlerPtr BuildCardOpponent(const QuestLoadoutData& loadout, std::string_view botTable, int talent) {
    const BotConstructionData* row = BotConstructionDataManager::Instance().FindRowFor(botTable, talent);
    const WrestlerPtr opponent = Opponents::BuildBaseSuperStar(loadout.WrestlerID, row);
    opponent->AILevel = loadout.AILevel;
    opponent->Trainers.assign(loadout.Trainers.begin(), loadout.Trainers.end());
    opponent->EquipSkin(loadout.GetSkinVisualID());
    Opponents::EquipOpponentAbilities(*opponent, loadout.Entries);
    opponent->WeaponSet = Opponents::BuildWeapons(loadout.WeaponID, loadout.WeaponLevel);
    Opponents::SetBotWrestler(*opponent, talent, row ? row->GearPercentMod : 0);
    return opponent;
}

}  // namespace

CardOpponents BuildCardOpponents(const FightCardData& card, std::span<const WrestlerPtr> lineup) {
    std::vector<int> talents;
    for (const WrestlerPtr& wrestler : lineup) {
        if (wrestler) talents.push_back(wrestler->Talent());
    }
    const LeagueData::QuestList& quests = card.League->GetQuests(0);
    int count = 0;
    for (const QuestData* quest : quests) count += static_cast<int>(quest->SetLoadouts.size());

    const std::vector<int> expected = card.Curve.GetTalents(std::move(talents), count);
    auto talent = expected.begin();
    CardOpponents opponents;
    for (const QuestData* quest : quests) {
        for (const QuestLoadoutData* loadout : quest->SetLoadouts)
            opponents[quest->ID].push_back(BuildCardOpponent(*loadout, card.BotConstructID, *talent++));
    }
    return opponents;
}

int GetOpponentTalent(std::span<const WrestlerPtr> opponents, bool average) {
    int sum = 0;
    for (const WrestlerPtr& opponent : opponents) sum += opponent->Talent();
    if (!average || opponents.empty()) return sum;
    return static_cast<int>(std::lrint(static_cast<double>(sum) / static_cast<double>(opponents.size())));
}
