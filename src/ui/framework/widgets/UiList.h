#pragma once

#include <vector>

#include "engine/templates/Templates.h"

/// A short list of items, each a copy of one that stands in the screen as their pattern and is hidden.
template <class T>
class UiList {
public:
    std::vector<Ref<T>> items;

    UiList(Ref<T> itemTemplate, Ref<SceneObject> parent) : itemTemplate(itemTemplate), parent(parent) {
        itemTemplate->GetObject().SetActive(false);
    }

    Ref<T> Create() {
        const Ref<T> item = Instantiate(*itemTemplate, parent);
        items.push_back(item);
        item->GetObject().SetActive(true);
        return item;
    }

    void Clear() {
        for (const Ref<T> item : std::exchange(items, {})) {
            if (item) Destroy(item->GetObject());
        }
    }

private:
    Ref<T> itemTemplate;
    Ref<SceneObject> parent;
};
