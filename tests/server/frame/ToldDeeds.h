#pragma once

#include <map>

#include "server/frame/Deeds.h"

/// What handlers have told since this was made: the sum of the counts, by condition.
class ToldDeeds {
public:
    ToldDeeds() { counts.clear(); }

    int64_t operator[](const std::string& condition) const { return counts[condition]; }

private:
    static void Note(Call&, const Deed& deed) { counts[std::string(deed.condition)] += deed.count; }

    static inline std::map<std::string, int64_t> counts;
    static inline const bool isListening = (Deeds::GetListeners().push_back(Note), true);
};
