#include "tutorial/TutorialTargets.h"

#include "engine/input/Things.h"
#include "engine/scene/SceneObject.h"

namespace {

TutorialTargets::Things FindAllNamed(const std::vector<std::string>& names) {
    TutorialTargets::Things found;
    for (const std::string& name : names) {
        const TutorialTargets::Things things = FindThings(name);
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
