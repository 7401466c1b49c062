/*
 * Finds a template by its short name, fills it with its registered sample and shows it. Screens go
 * through UIManager's queue, while tab pages and tiles are copied into the preview itself and kept
 * in `part`. With the command line option, the name is checked during parsing and used later by
 * RunIfAsked.
 */
#include "ui/preview/ScreenPreview.h"

#include "core/language/Language.h"
#include "core/tables/ContentFolder.h"
#include "core/tables/Tables.h"
#include "engine/app/CommandLine.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "ui/framework/menus/UITabScreen.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/screens/UITemplates.h"

COMPONENT(ScreenPreview);

namespace {

// Empty as long as the option hasn't been given.
std::string askedName;

const UITemplates::Registration& GetRegistration(std::string_view shortName) {
    if (const UITemplates::Registration* found = UITemplates::FindRegistration(shortName)) return *found;
    std::string names;
    for (const auto& registration : UITemplates::GetRegistrations())
        names += fmt::format("\n  {}", registration.shortName);
    Throw("There is no screen or tile named {}. These are known:{}", shortName, names);
}

Ref<Component> FindComponent(const SceneObject& object, const ComponentClass& componentClass) {
    for (const auto& component : object.GetAllComponents()) {
        // Classes are compared by identity, so a component of a derived class doesn't count as a
        // match.
        if (&component->GetClass() == &componentClass) return *component;
    }
    Throw("The root of the template {} has no {}", object.GetName(), componentClass.name);
}

}  // namespace

void ScreenPreview::AddOption(CommandLine& commandLine) {
    commandLine.Add("--screen", "NAME", "show only this screen or tile, with its sample",
                    [](std::string_view name) { askedName = GetRegistration(name).shortName; });
}

bool ScreenPreview::RunIfAsked() {
    if (askedName.empty()) return false;
    // Language, tables and services must be in place before Open, since the sample and the screen
    // may draw on them.
    Language::ReloadLanguage();
    Tables::LoadAll(ContentFolder::Demo());
    for (const char* service : {"audio/Sound", "audio/Music", "ui/services"}) Instantiate(service);
    Open(askedName);
    return true;
}

Ref<ScreenPreview> ScreenPreview::Open(std::string_view shortName) {
    const Ref<ScreenPreview> preview = Instantiate<ScreenPreview>("ui/preview");
    preview->Show(shortName);
    return preview;
}

void ScreenPreview::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, room, column);
}

void ScreenPreview::Show(std::string_view name) {
    shortName = name;
    const UITemplates::Registration& registration = GetRegistration(name);
    const ScreenInfo sample = registration.makeSample ? registration.makeSample() : ScreenInfo();
    SceneObject& prototype = UITemplates::RequireTemplate(name);
    // `part` stays empty on this path, which is how GetShown knows to ask UIManager. The sample
    // travels with the push, and `fillSample` isn't called.
    if (prototype.GetComponent<UIScreen>()) return UIManager::Instance()->QueuePush(name, sample);

    const RectTransform& rect = prototype.GetRect();
    // Anchors from (0, 0) to (1, 1) differ by 1 on both axes, so the part stretches with its
    // parent and goes into the room. A tile anchored at a single point differs by 0 and goes into
    // the column.
    const bool fillsParent = rect.GetAnchorMax() - rect.GetAnchorMin() == Vec2(1);
    part = FindComponent(*Instantiate(prototype, fillsParent ? room : column), *registration.componentClass);
    if (const Ref<UITabScreen> tab = part.As<UITabScreen>()) {
        // A tab page isn't pushed here, so the preview itself takes it through these steps, in
        // this order.
        tab->Setup();
        tab->Populate(sample);
        tab->Intro();
    }
    // This runs last, so what it sets isn't overwritten by Populate.
    if (registration.fillSample) registration.fillSample(*part);
}

Ref<Component> ScreenPreview::GetShown() const {
    return part ? part : Ref<Component>(UIManager::Instance()->GetScreen(shortName));
}
