/*
 * Reads test matches from JSON, plays them by computer and returns the results as comma-separated
 * text. `Read` fills the list of matches, `MakeSetup` deals a match's flat list of wrestlers out
 * to the teams, and `PlayAndLog` plays a fresh fight for each loop and adds its log as a row. The
 * order of the wrestlers carries meaning throughout: it decides their teams, what they inherit and
 * whose names go into the file name.
 */
#include "battle/fight/rules/sparring/AIvsAISettings.h"

#include <fmt/ranges.h>

#include "battle/fight/rules/FightDirector.h"
#include "battle/fight/rules/sparring/AIvsAILog.h"
#include "core/json/FieldReaders.h"
#include "engine/base/Log.h"

namespace {

using namespace QZUtils;

void ForEachObject(const JsonObject& object, std::string_view key, auto read) {
    if (const JsonArray* list = TryLoadList(object, key)) {
        for (const JsonValue& entry : *list) read(entry.as_object());
    }
}

OpponentSetup ReadWrestler(const JsonObject& entry, const OpponentSetup& last) {
    OpponentSetup wrestler{.wrestlerID = LoadString(entry, "wrestlerID", ""),
                           .level = LoadInt(entry, "wrestlerLevel", 1),
                           .aiLevel = LoadInt(entry, "aiLevel", 0),
                           .gearLevel = LoadInt(entry, "gearLevel", 1)};
    ForEachObject(entry, "abilities", [&](const JsonObject& move) {
        wrestler.moves.push_back({LoadString(move, "abilityID", ""), LoadInt(move, "abilityLevel", 1),
                                  LoadInt(move, "abilityPriority", -1)});
    });
    ForEachObject(entry, "trainers", [&](const JsonObject& trainer) {
        wrestler.trainers.push_back(Trainer{LoadString(trainer, "wrestlerID", ""), LoadInt(trainer, "talent", 0)});
    });
    // A list is inherited whole or not at all; the two are never merged. Levels are not inherited,
    // but fall back to the defaults above.
    if (wrestler.moves.empty()) wrestler.moves = last.moves;
    if (wrestler.trainers.empty()) wrestler.trainers = last.trainers;
    return wrestler;
}

}  // namespace

AIvsAISettings AIvsAISettings::Read(const JsonObject& file) {
    AIvsAISettings settings;
    // It lives outside the loop over the matches, so the first wrestler of a match can inherit
    // from the last one of the match before.
    OpponentSetup last;
    ForEachObject(file, "matches", [&](const JsonObject& entry) {
        MatchSetting& match = settings.matches.emplace_back();
        match.matchId = LoadString(entry, "matchId", "");
        match.matchType = {LoadInt(entry, "playerTeamSize", 1),
                           TryLoadList<int>(entry, "opponentWaveSizes").value_or(std::vector{1})};
        match.matchLoops = LoadInt(entry, "matchLoops", 1);
        ForEachObject(entry, "wrestlers", [&](const JsonObject& wrestler) {
            // `last` takes the wrestler after his gaps are filled, so one list of moves can pass
            // down through several entries that leave it out.
            match.wrestlers.push_back(last = ReadWrestler(wrestler, last));
        });
    });
    return settings;
}

FightSetup AIvsAISettings::MatchSetting::MakeSetup(std::shared_ptr<const LevelBoardDef> board, uint64_t seed) const {
    // Every call of `takeTeam` moves this on, so the users must be taken before the waves. With a
    // team of 1 and waves of 2 and 1, the first entry is the user's, the next two form the first
    // wave and the fourth the second.
    auto next = wrestlers.begin();
    const auto takeTeam = [&](int size) {
        // This is checked before any entry is read, so `next` cannot run past the end. Surplus
        // wrestlers are ignored.
        if (size > wrestlers.end() - next)
            Throw("The match {} lists too few wrestlers for {}", matchId, matchType.ToString());
        FightSetup::LineUp team;
        while (std::ssize(team) < size) team.push_back(Opponents::Build(*next++));
        return team;
    };
    FightSetup setup{.board = std::move(board),
                     .seed = seed,
                     .users = takeTeam(matchType.playerTeamSize),
                     .enableAIvsAILogging = true};
    for (const int size : matchType.opponentWaveSizes) setup.waves.push_back(takeTeam(size));
    return setup;
}

std::string AIvsAISettings::MatchSetting::PlayAndLog(const std::shared_ptr<const LevelBoardDef>& board) const {
    // This has to come before `max`, which needs at least one wave.
    if (!matchType.isValid()) Throw("The match {} has an empty side", matchId);
    // There is room for the largest wave, so that rows are equally wide whichever wave was logged
    // last. A team of 1 against waves of 2 and 3 gets 4 places.
    const int places = matchType.playerTeamSize + std::ranges::max(matchType.opponentWaveSizes);
    std::string text = "MatchId,MatchType,Run,GameTime,RealTime";
    for (int place = 0; place < places; ++place) text += "," + AIvsAILog::GetWrestlerColumnHeadings(place);
    for (int run = 0; run < matchLoops; ++run) {
        // The run's number is the seed, so the loops differ from each other, while playing the
        // match again uses the same seeds. The row shows the number plus 1.
        const std::unique_ptr<FightDirector> fight = PlayByComputer(MakeSetup(board, run));
        const AIvsAILog& log = *fight->GetLog();
        text += fmt::format("\n{},{},{},{},{}", matchId, log.matchType.ToString(), run + 1,
                            AIvsAILog::FormatTime(log.gameSeconds), AIvsAILog::FormatTime(log.realSeconds));
        for (int place = 0; place < places; ++place) text += "," + log.GetWrestlerColumnValues(place);
    }
    return text + "\n";
}

std::string AIvsAISettings::MatchSetting::GetFileName(std::string_view prefix) const {
    std::vector<std::string> ids;
    // All the wrestlers are passed on. The user's team stands first, which lets
    // `GetAIvsAIFileName` pick it out by its size.
    for (const OpponentSetup& wrestler : wrestlers) ids.push_back(wrestler.wrestlerID);
    return AIvsAILog::GetAIvsAIFileName(prefix, matchType, ids, matchId);
}
