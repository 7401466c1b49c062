#pragma once

#include <vector>

#include "engine/scene/Component.h"

/// The components in the scene, in the order of their creation: one list for each class that anybody has searched
/// for. Searching is therefore a look at a list's first place. Transforms and rectangles are not listed.
class LiveComponents {
public:
    using List = std::vector<Component*>;

    template <class T>
    static const List& Of() {
        static const List& list = AddList([](Component* any) { return dynamic_cast<T*>(any) != nullptr; });
        return list;
    }

private:
    friend class Lifecycle;

    static const List& AddList(bool (*accepts)(Component*));
    static const std::vector<size_t>& GetListsOf(Component& component);
    static void Add(Component& component);
    static void Remove(Component& component);
};

/// The oldest component in the scene, active or not, that is a `T`, which may be an interface.
template <class T>
Found<T> FindFirst() {
    const LiveComponents::List& list = LiveComponents::Of<T>();
    if (list.empty()) return nullptr;
    if constexpr (std::is_base_of_v<Component, T>) {
        return static_cast<T*>(list.front());
    } else {
        return dynamic_cast<T*>(list.front());
    }
}

template <class T>
std::vector<Found<T>> FindAll() {
    std::vector<Found<T>> found;
    for (Component* component : LiveComponents::Of<T>()) found.push_back(dynamic_cast<T*>(component));
    return found;
}
