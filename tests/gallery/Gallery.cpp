/*
 * Builds the menu from the template files it finds and swaps between that menu and one page at a
 * time. A file's stem is the only key: it names the button, gives the caption and leads back to
 * the template to open. OpenPage and OpenMenu both empty the stage first, so pages do not pile up.
 */
#include "gallery/Gallery.h"

#include "core/language/Language.h"
#include "engine/files/Assets.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Plate.h"

COMPONENT(Gallery);

namespace {

/// "health-bars" is "Health bars".
std::string ToTitle(std::string name) {
    std::ranges::replace(name, '-', ' ');
    // The name must not be empty, since its first letter is written in place.
    name.front() = static_cast<char>(std::toupper(name.front()));
    return name;
}

}  // namespace

void Gallery::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, stage, menu, plates, back, title, plate);
    ACTIONS(f, OpenPage, OpenMenu);
}

void Gallery::OnCreate() {
    Language::ReloadLanguage();
    for (const std::filesystem::path file : Assets::List("templates/gallery/pages", ".json")) {
        const std::string name = file.stem();
        const Ref<Button> button = plate.Instantiate(plates);
        button->GetObject().SetName("open-" + name);
        button->GetComponentInChildren<Plate>()->SetCaption(ToTitle(name));
        // The name is captured by value, because the click comes long after this turn of the loop.
        button->onClick.Connect(this, [this, name] { OpenPage(name); });
    }
    OpenMenu();
}

void Gallery::OpenPage(std::string name) {
    stage->DestroyChildren();
    back->SetActive(true);  // before the page comes, which may want the back key for itself
    Instantiate("gallery/pages/" + name, stage);
    title->SetText(ToTitle(name));
    menu->SetActive(false);
}

void Gallery::OpenMenu() {
    stage->DestroyChildren();
    title->SetText("Gallery");
    menu->SetActive(true);
    back->SetActive(false);
}
