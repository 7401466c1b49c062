#include "tutorial/TutorialTargets.h"

#include <map>

#include "core/util/Strings.h"
#include "engine/input/Things.h"
#include "engine/scene/SceneObject.h"

namespace {

using FindByKeyword = TutorialTargets::Things (*)(std::string_view);

std::map<std::string, FindByKeyword, std::less<>>& Keywords() {
    static std::map<std::string, FindByKeyword, std::less<>> keywords;
    return keywords;
}

/// "<Ready_Move(2)>" is the keyword "ready_move".
std::string GetPlainName(std::string_view name) {
    const size_t open = name.find('<');
    const size_t close = name.rfind('>');
    if (close == name.npos || open > close) return std::string(Trim(name.substr(0, name.find(','))));
    const std::string_view call = name.substr(open + 1, close - open - 1);
    return ToLower(Trim(call.substr(0, call.find('('))));
}

TutorialTargets::Things FindNamed(std::string_view name) {
    const size_t colon = std::min(name.find(':'), name.size());
    const std::string_view target = Trim(name.substr(std::min(colon + 1, name.size())));
    const auto keyword = Keywords().find(Trim(name.substr(0, colon)));
    if (keyword != Keywords().end()) return keyword->second(target);
    // Any other word before the colon is a note of the lesson's writer, unless it belongs to a label's text.
    return FindThings(target.empty() || name.find("text:") != name.npos ? name : target);
}

// Of several things with one name, as in a list, the first is meant.
TutorialTargets::Things FindAllNamed(const std::vector<std::string>& names) {
    TutorialTargets::Things found;
    for (const std::string& name : names) {
        const TutorialTargets::Things things = FindNamed(GetPlainName(name));
        if (things.empty()) return {};
        found.push_back(things.front());
    }
    return found;
}

}  // namespace

TutorialTargets::TutorialTargets(std::vector<std::string> names)
    : search([names = std::move(names)] { return FindAllNamed(names); }) {}

const TutorialTargets::Things& TutorialTargets::Get() {
    const auto isThere = [](const Ref<SceneObject>& thing) { return thing && thing->IsActiveInHierarchy(); };
    if (found.empty() || !std::ranges::all_of(found, isThere)) found = search();
    return found;
}

TutorialTargetKeywords::TutorialTargetKeywords(std::initializer_list<Line> lines) {
    for (const Line& line : lines) Keywords().emplace(line.keyword, line.find);
}
