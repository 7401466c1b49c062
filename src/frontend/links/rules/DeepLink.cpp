/*
 * Splits a link's host and path into words and reads from them the verb, the id to open, or a
 * quest with its possible leagues. The constructor fills verb and path, and the other methods only
 * read them.
 */
#include "frontend/links/rules/DeepLink.h"

#include <algorithm>

#include "core/json/TextValues.h"
#include "core/util/Strings.h"

namespace {

/// Takes the key off the text, and returns false if it is not there.
bool TakeKey(std::string& part, std::string_view key) {
    const size_t start = part.find(key);
    if (start != part.npos) part.erase(start, key.size());
    return start != part.npos;
}

}  // namespace

DeepLink::DeepLink(std::string_view host, std::string_view localPath) {
    const std::vector<std::string> words = Split(host, '.');
    // "dat.action.Store" gives "store". The lower case is needed because FindVerb compares exactly
    // with the table's names.
    if (words.size() >= 3 && EqualsIgnoringCase(words[1], "action")) verb = ToLower(words[2]);
    path = Split(localPath, '/');
    path.erase(path.begin());  // the text before the first slash
}

const DeepLinkVerb* DeepLink::FindVerb() const {
    const auto found = std::ranges::find(DeepLinkVerbs::all, verb, &DeepLinkVerb::name);
    return found == std::end(DeepLinkVerbs::all) ? nullptr : found;
}

std::string DeepLink::GetId() const {
    const DeepLinkVerb* row = FindVerb();
    if (!row || row->id != DeepLinkVerb::fromPath) return row ? std::string(row->id) : "";
    return path.empty() ? "" : path.front();
}

DeepLink::Quest DeepLink::ReadQuest() const {
    Quest quest;
    for (std::string part : path) {
        if (TakeKey(part, "quest=")) {
            quest.questId = part;
        } else if (TakeKey(part, "difficulty=")) {
            quest.difficulty = QZUtils::ParseInvariantDefault<int>(part);
        } else {
            // Whether the key was there does not matter: with or without it, the part is a
            // candidate for a league.
            TakeKey(part, "league=");
            if (!part.empty()) quest.leagueIds.push_back(part);
        }
    }
    return quest;
}
