/*
 * Turns the short name of a screen or tile into a path, a title and a loaded prototype. Two
 * sources feed it: a registry that static initializers fill through `Add`, and the rows of a JSON
 * list. `GetPath` asks the list first and falls back to the registry, and `GetTemplate` loads what
 * that path names. Gates are asked anew on each call, so the path of one name can change while the
 * program runs.
 */
#include "ui/framework/screens/UITemplates.h"

#include "core/gates/FeatureGateManager.h"
#include "engine/base/Guard.h"
#include "engine/files/Assets.h"
#include "engine/scene/World.h"
#include "engine/templates/Templates.h"
#include "resources/loading/QelResourceManager.h"
#include "ui/framework/screens/UIScreen.h"

namespace {

constexpr std::string_view listFile = "Prefabs/prefabs_ui.json";

// A local static is built on first use, so `SCREEN` lines in other source files can register
// during static initialization in whatever order. The keys are views, so a short name must outlive
// the map, as a string literal does.
auto& GetRegistry() {
    static std::map<std::string_view, UITemplates::Registration> registrations;
    return registrations;
}

std::string GetDefaultPath(std::string_view shortName) {
    return fmt::format("screens/{}", shortName);
}

/// The rows of the list file.
class TemplateList {
public:
    struct GatedPath {
        std::string gate;
        std::string path;
    };
    struct Row {
        std::string path;
        std::string title;
        std::vector<GatedPath> gatedPaths;
    };

    // Without the file there are no rows, and `GetPath` then answers from the registry alone.
    TemplateList() {
        const std::optional<JsonDocument> file = Assets::TryReadJson(listFile);
        if (!file) return;
        for (const JsonView row : file->GetRoot().GetElements()) {
            Guarded(nullptr, fmt::format("The row {} of {}", row.Serialize(), listFile), [&] { Add(row); });
        }
    }

    static const Row* Find(std::string_view shortName) {
        const auto& rows = WorldService<TemplateList>().rows;
        const auto found = rows.find(shortName);
        return found == rows.end() ? nullptr : &found->second;
    }

private:
    void Add(JsonView json) {
        std::string shortName;
        Row row;
        for (const auto& [key, value] : json.GetMembers()) {
            if (key == "title") {
                row.title = value.AsText();
            } else if (key != "gate") {
                // A member that is neither `title` nor `gate` names the row: {"store":
                // "screens/shop"} gives the name store and the path screens/shop. Gates are read
                // only once this name is known.
                shortName = key;
                row.path = value.AsText();
            } else if (!shortName.empty()) {
                row.gatedPaths = ReadGates(value);
            }
        }
        if (shortName.empty()) Throw("It names no screen");
        if (!rows.emplace(shortName, std::move(row)).second) Throw("{} is listed already", shortName);
    }

    // Flattens the objects into one list and keeps their order, which decides in `GetPath` which
    // gate wins.
    static std::vector<GatedPath> ReadGates(JsonView json) {
        std::vector<GatedPath> gatedPaths;
        for (const JsonView gates : json.GetElements()) {
            for (const auto& [gate, path] : gates.GetMembers()) {
                gatedPaths.push_back({std::string(gate), std::string(path.AsText())});
            }
        }
        return gatedPaths;
    }

    // `std::less<>` lets `Find` look up a view without building a string.
    std::map<std::string, Row, std::less<>> rows;
};

}  // namespace

bool UITemplates::Add(Registration registration) {
    if (!GetRegistry().emplace(registration.shortName, registration).second) {
        Throw("Two screens are named {}", registration.shortName);
    }
    ComponentClass::Register(*registration.componentClass);
    return true;
}

const UITemplates::Registration* UITemplates::FindRegistration(std::string_view shortName) {
    const auto found = GetRegistry().find(shortName);
    return found == GetRegistry().end() ? nullptr : &found->second;
}

const UITemplates::Registration* UITemplates::FindRegistration(const ComponentClass& componentClass) {
    for (const auto& [shortName, registration] : GetRegistry()) {
        if (registration.componentClass == &componentClass) return &registration;
    }
    return nullptr;
}

std::vector<UITemplates::Registration> UITemplates::GetRegistrations() {
    std::vector<Registration> registrations;
    for (const auto& [shortName, registration] : GetRegistry()) registrations.push_back(registration);
    return registrations;
}

Ref<SceneObject> UITemplates::GetTemplate(std::string_view shortName) {
    const std::string path = GetPath(shortName);
    if (path.empty()) return nullptr;
    const auto prototype = QelResourceManager::LoadResource<Ref<SceneObject>>(path);
    const Registration* registration = FindRegistration(shortName);
    if (prototype || !registration) return prototype;
    if (registration->isScreen) return nullptr;
    return StandIns::GetPrototype(path, registration->componentClass->name);
}

SceneObject& UITemplates::RequireTemplate(std::string_view shortName) {
    const Ref<SceneObject> prototype = GetTemplate(shortName);
    if (!prototype && FindRegistration(shortName))
        Throw("The screen {} has no file templates/{}.json", shortName, GetPath(shortName));
    if (!prototype) Throw("Can't find prefab {}, check the prefabs json file.", shortName);
    return *prototype;
}

std::string UITemplates::GetPath(std::string_view shortName) {
    const TemplateList::Row* row = TemplateList::Find(shortName);
    if (!row) return GetRegistry().contains(shortName) ? GetDefaultPath(shortName) : "";
    std::string path = row->path;
    // Later gates override earlier ones: with gates a and b both on, the path of b is taken, and
    // with only a on, that of a.
    for (const auto& gated : row->gatedPaths) {
        if (!gated.path.empty() && FeatureGateManager::IsFeatureActive(gated.gate)) path = gated.path;
    }
    return path;
}

std::string UITemplates::GetTitle(std::string_view shortName) {
    const TemplateList::Row* row = TemplateList::Find(shortName);
    if (row && !row->title.empty()) return row->title;
    // This loads the prototype just to read its title, so it is done only for registered names
    // that have no title in the list.
    const Ref<UIScreen> screen = FindRegistration(shortName) ? GetTemplateComponent<UIScreen>(shortName) : nullptr;
    return screen ? screen->screenTitle : "";
}

// The name is taken by value because the coroutine reads it after its first suspension, when the
// text behind a view might be gone.
Routine UITemplates::PreloadTemplate(std::string shortName) {
    co_await NextFrame();
    GetTemplate(shortName);
}

void UITemplates::RemoveTemplate(std::string_view shortName) {
    Destroy(GetTemplate(shortName));
}
