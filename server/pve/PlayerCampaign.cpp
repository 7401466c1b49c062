/*
 * Applies the rules of the campaign to the asking player's stored progress. A fight passes through
 * Start, which checks league, plays and team, and then through Win or KeepOpponentHealth; Skip
 * charges tickets and calls Win repeatedly without a Start. Loot goes through GetLoot and Roll,
 * which grants at once through StoredPlayer. Quests of a fight card take their line-up, opponents
 * and loot from PlayerFightCards instead of the quest's own row. Checks come before charges and
 * records, and a refusal ends the request.
 */
#include "server/pve/PlayerCampaign.h"

#include "core/params/MiscParams.h"
#include "loot/rules/LootRolls.h"
#include "modes/lineup/rules/LineupRules.h"
#include "modes/pve/rules/CampaignAccess.h"
#include "modes/pve/tables/LeagueData.h"
#include "modes/pve/tables/QuestData.h"
#include "net/protocol/FightRecords.h"
#include "profile/tables/CurrencyData.h"
#include "server/factions/FactionChat.h"
#include "server/factions/Factions.h"
#include "server/fightcards/PlayerFightCards.h"
#include "server/frame/Call.h"
#include "server/frame/Deeds.h"
#include "server/profile/StoredPlayer.h"
#include "superstars/rules/WrestlerItem.h"

PlayerCampaign& PlayerCampaign::Of(Call& call) {
    return call.Use<PlayerCampaign>();
}

// The member progress refers into stored, so changes to it are changes to the stored state, and it
// must be declared after stored.
PlayerCampaign::PlayerCampaign(Call& call)
    : call(call), stored(call.State<StoredCampaign>()), progress(stored.progress) {
    progress.CorrectTimes();
    // Whoever is locked into a card must be free before its line-up is forgotten.
    PlayerFightCards::Of(call);
}

const QuestData& PlayerCampaign::RequireQuest(std::string_view questId, int difficulty) {
    const QuestData* quest = QuestDataManager::GetDataWithDifficulty(questId, difficulty);
    // The other methods use the quest's League without a null check and rely on this one.
    if (!quest || quest->IsTask || !quest->League || !quest->GetXvYMatchType().isValid()) Refuse(ErrorCode::UnknownId);
    return *quest;
}

void PlayerCampaign::RequireRunning(const QuestData& quest) {
    CampaignAccess::OpenDueLeagues(progress);
    if (!quest.League->IsActive()) Refuse(ErrorCode::QuestLocked);
}

// A count of 0 asks in effect only whether the quest is unlocked, which RefreshLimit needs when no
// play is left. Quests without a limit have no play info and pass the second check.
void PlayerCampaign::RequirePlays(const QuestData& quest, int count) const {
    if (!progress.IsQuestUnlocked(quest.Difficulty, &quest)) Refuse(ErrorCode::QuestLocked);
    const auto plays = progress.GetLimitedPlayInfo(quest.Difficulty, &quest);
    if (plays && plays->remaining < count) Refuse(ErrorCode::LimitReached);
    // A match of a fight card is won once.
    const int wins = progress.GetQuestStarCount(quest.Difficulty, &quest) > 0 ? 1 : 0;
    // One that is won already gives 1 + 1 = 2 and is refused, and so is a first attempt at two
    // matches at once.
    if (quest.League->IsFightCard && wins + count > 1) Refuse(ErrorCode::LimitReached);
}

void PlayerCampaign::CheckTeam(const QuestData& quest, std::span<const std::string> wrestlerIds) const {
    const StoredPlayer& player = StoredPlayer::Of(call);
    std::vector<WrestlerPtr> team;
    for (const std::string& id : wrestlerIds) {
        const WrestlerItem& wrestler = player.RequireWrestler(id);
        // The rules want the owning pointer, so it is found again by the address of the item. The
        // result is not compared with the end, which relies on RequireWrestler returning an item
        // of this same list.
        team.push_back(*std::ranges::find(player.GetWrestlers(), &wrestler, &WrestlerPtr::get));
    }
    LineupRules rules = LineupRules::Of(quest);
    if (quest.League->IsFightCard) rules.entrants = PlayerFightCards::Of(call).GetLineup(*quest.League);
    const LineupRules::Fault fault = rules.Check(team);
    if (fault == LineupRules::Fault::Injured) Refuse(ErrorCode::NotNow);
    if (fault != LineupRules::Fault::None) Refuse(ErrorCode::BadRequest);
}

void PlayerCampaign::Start(const QuestData& quest, std::span<const std::string> wrestlerIds) {
    RequireRunning(quest);
    RequirePlays(quest, 1);
    CheckTeam(quest, wrestlerIds);
    // Zero stars note the attempt without a win. The play is not counted here but in Win, so a
    // lost fight does not use up the limit.
    progress.RecordResult(quest.Difficulty, &quest, 0);
    stored.lastActiveQuest = quest.ID;
    if (quest.League->QuestLine == QuestLineEnum::Main) stored.lastActiveQuestMain = quest.ID;
}

QuestPrizes PlayerCampaign::Win(const QuestData& quest, int stars, int boxes) {
    // Since the fight began, skips may have used up the limit. A league that has closed meanwhile still pays, even if
    // its next window has come.
    RequirePlays(quest, 1);
    stars = std::clamp(stars, 1, MiscParams::QuestResultStarCount());
    // This must be read before RecordResult stores the new stars, or no win would count as the
    // first.
    const bool isFirstWin = progress.GetQuestStarCount(quest.Difficulty, &quest) < 1;
    progress.RecordResult(quest.Difficulty, &quest, stars);
    progress.CountPlays(quest.Difficulty, &quest, 1);
    if (quest.League->IsLimitedTime()) stored.lifetime.UpdateQuestStarCount(quest.Difficulty, &quest, stars);
    // Indexed by the quest's difficulty, so a further difficulty needs an entry here.
    constexpr const char* difficulties[] = {"difficulty:normal", "difficulty:hard", "difficulty:hell"};
    Deeds::Tell(call, {"win", {difficulties[quest.Difficulty], "league:" + quest.League->ID, "quest:" + quest.ID}});

    StoredPlayer& player = StoredPlayer::Of(call);
    QuestPrizes prizes{.rankXP = quest.XPReward};
    if (quest.XPReward > 0) player.Grant(CurrencyIds::PlayerRankXP, quest.XPReward);
    // Without a faction the prizes keep a faction XP of 0.
    if (StoredFaction* faction = Factions::Of(call).FindOf(call.playerId)) {
        prizes.factionXP = quest.FactionXP;
        Factions::Of(call).AddXP(*faction, quest.FactionXP);
        Deeds::Tell(call, {"factionXP", {}, quest.FactionXP});
        if (isFirstWin && quest.IsBoss)
            FactionChat::PostBossWin(call, *faction, quest, Factions::Of(call).GetMember(call.playerId).profile);
    }
    if (isFirstWin && quest.League->IsFightCard) {
        for (const WrestlerPtr& opponent : PlayerFightCards::Of(call).GetOpponents(quest))
            progress.FindQuest(0, &quest)->winnerIds.push_back(opponent->Form->ID);
    }
    const QuestLoot loot = GetLoot(quest);
    if (isFirstWin && loot.firstPrize) prizes.firstClearPrize = player.Grant(*loot.firstPrize);
    for (const GachaWeightTable* table : loot.baseTables) {
        // A roll may yield nothing, so there can be fewer base rewards than tables.
        if (const std::optional<RewardEntry> reward = Roll(*table)) prizes.baseRewards.push_back(*reward);
    }
    for (int box = 0; box < std::min(boxes, QuestData::MAX_LOOT_DROP); ++box) {
        if (const std::optional<RewardEntry> reward = RollBox(loot, box)) prizes.lootBoxes.push_back(*reward);
    }
    // This comes last because the opponents and the loot above are still read from the card.
    if (quest.League->IsFightCard) PlayerFightCards::Of(call).ForgetIfEnded(*quest.League);
    return prizes;
}

QuestLoot PlayerCampaign::GetLoot(const QuestData& quest) const {
    if (quest.League->IsFightCard) return PlayerFightCards::Of(call).GetLoot(quest);
    QuestLoot loot{quest.GuaranteedDrop, quest.BaseRewardWeightsTables, quest.WeightsTables};
    // Empty places go before any roll, because Roll takes a reference. Later tables move up: from
    // A, null, B, box 1 gets B.
    std::erase(loot.baseTables, nullptr);
    std::erase(loot.boxTables, nullptr);
    return loot;
}

std::optional<RewardEntry> PlayerCampaign::OpenLootBox(const QuestData& quest, int boxIndex) {
    return RollBox(GetLoot(quest), boxIndex);
}

// The last table also fills the boxes that have none of their own.
std::optional<RewardEntry> PlayerCampaign::RollBox(const QuestLoot& loot, int boxIndex) {
    // With no table, size() - 1 below would wrap around to a huge index. With 2 tables, box 4
    // takes index min(4, 1) = 1.
    if (loot.boxTables.empty()) return std::nullopt;
    return Roll(*loot.boxTables[std::min<size_t>(boxIndex, loot.boxTables.size() - 1)]);
}

std::optional<RewardEntry> PlayerCampaign::Roll(const GachaWeightTable& table) {
    const std::optional<RewardEntry> rolled = LootRolls::Roll(table);
    // The caller gets what Grant returned rather than what was rolled, since a duplicate may have
    // been converted.
    return rolled ? std::optional(StoredPlayer::Of(call).Grant(*rolled)) : std::nullopt;
}

void PlayerCampaign::KeepOpponentHealth(const QuestData& quest, std::span<const float> fractions) {
    QuestStatus* status = progress.FindQuest(quest.Difficulty, &quest);
    if (!quest.League->IsFightCard || !status) return;
    // Opponents without a stored value start at 1, which is full health, and values from earlier
    // attempts stay.
    status->opponentDamage.resize(quest.SetLoadouts.size(), 1);
    for (size_t place = 0; place < std::min(fractions.size(), quest.SetLoadouts.size()); ++place) {
        // Nobody on a card is healed between two attempts.
        float& left = status->opponentDamage[place];
        // The stored value is the upper limit: with 0.6 left, a report of 0.8 keeps 0.6 and one of
        // 0.4 lowers it to 0.4.
        left = std::clamp(fractions[place], 0.0f, left);
    }
    // A fight can end while its last opponent lies on the mat without having been pinned.
    constexpr float sliver = 0.01f;
    // With everyone at 0, the next attempt would have no opponent left to beat, so the last one
    // keeps a little.
    if (std::ranges::max(status->opponentDamage) <= 0) status->opponentDamage.back() = sliver;
}

std::vector<QuestPrizes> PlayerCampaign::Skip(const QuestData& quest, int count) {
    RequireRunning(quest);
    // All matches are checked together before the tickets are charged. Win checks again for one
    // play each time, while the remaining plays go down.
    RequirePlays(quest, count);
    if (!CampaignAccess::CanSkip(quest, progress, stored.lifetime)) Refuse(ErrorCode::NotNow);
    StoredPlayer::Of(call).Charge(SimulateMatchRequest::ticketId, count);
    Deeds::Tell(call, {"battle", {"pve"}, count});
    std::vector<QuestPrizes> prizes;
    const int stars = MiscParams::QuestResultStarCount();
    // The star count is passed as the number of boxes too, and no boxes are left locked for sale
    // after a skip.
    for (int match = 0; match < count; ++match) prizes.push_back(Win(quest, stars, stars));
    return prizes;
}

void PlayerCampaign::RefreshLimit(const QuestData& quest) {
    RequireRunning(quest);
    RequirePlays(quest, 0);
    const auto plays = progress.GetLimitedPlayInfo(quest.Difficulty, &quest);
    // A quest without a limit is refused as well, so nobody pays for nothing.
    if (!plays || plays->remaining > 0) Refuse(ErrorCode::NotNow);
    StoredPlayer::Of(call).Charge(CurrencyIds::HardCurrency, quest.RefreshCost);
    QuestStatus& status = *progress.FindQuest(quest.Difficulty, &quest);
    status.played = 0;
    status.refreshTime = 0;
}

void PlayerCampaign::WinAllBefore(const QuestData& quest) {
    CampaignAccess::OpenDueLeagues(progress);
    for (int difficulty = 0; difficulty <= quest.Difficulty; ++difficulty) {
        for (const QuestData* earlier : QuestDataManager::Of(difficulty).GetDatabase()) {
            // The quest stands only in the table of its own difficulty, so easier tables are
            // walked to their end. For a quest of difficulty 1, that is all of table 0 and then
            // table 1 up to the quest.
            if (earlier == &quest) break;
            if (earlier->League && !earlier->IsTask)
                progress.RecordResult(difficulty, earlier, MiscParams::QuestResultStarCount());
        }
    }
    // The quest itself gets an entry but no win, so it is the next one to fight.
    progress.RecordResult(quest.Difficulty, &quest, QuestStatus::neverPlayed);
}

PVEProgressMessage PlayerCampaign::DescribeProgress() {
    // Leagues that are due must be opened before the record is taken, or the client would not see
    // them.
    CampaignAccess::OpenDueLeagues(progress);
    PVEProgressRecord record{.current = progress.ToRecord(), .lifetime = stored.lifetime.ToRecord()};
    // The cards add their part to the finished record, not to the stored progress.
    PlayerFightCards::Of(call).Describe(record.current);
    if (!stored.lastActiveQuest.empty()) record.lastActiveQuest = {stored.lastActiveQuest};
    if (!stored.lastActiveQuestMain.empty()) record.lastActiveQuestMain = {stored.lastActiveQuestMain};
    return {record};
}
