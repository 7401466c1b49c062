#include "engine/scene/LiveComponents.h"

#include <algorithm>
#include <deque>

namespace {

struct ListOfClass {
    bool (*accepts)(Component*);
    LiveComponents::List members;
};

/// The first one takes every component; a new list is filled from it.
std::deque<ListOfClass>& GetLists() {
    static std::deque<ListOfClass> lists = {{[](Component*) { return true; }, {}}};
    return lists;
}

}  // namespace

const LiveComponents::List& LiveComponents::AddList(bool (*accepts)(Component*)) {
    List members;
    std::ranges::copy_if(GetLists().front().members, std::back_inserter(members), accepts);
    return GetLists().emplace_back(accepts, std::move(members)).members;
}

const std::vector<size_t>& LiveComponents::GetListsOf(Component& component) {
    const ComponentClass& componentClass = component.GetClass();
    for (size_t& i = componentClass.testedLiveLists; i < GetLists().size(); ++i) {
        if (GetLists()[i].accepts(&component)) componentClass.liveLists.push_back(i);
    }
    return componentClass.liveLists;
}

void LiveComponents::Add(Component& component) {
    for (const size_t i : GetListsOf(component)) GetLists()[i].members.push_back(&component);
}

// From the back: what goes is mostly young. It may be gone already, if it destroyed its object on its way out.
void LiveComponents::Remove(Component& component) {
    for (const size_t i : GetListsOf(component)) {
        List& members = GetLists()[i].members;
        const auto found = std::find(members.rbegin(), members.rend(), &component);
        if (found != members.rend()) members.erase(found.base() - 1);
    }
}
