/*
 * Makes a tile for each trunk template in the folder and lets taps step that trunk through a round
 * of five moves. The button holds the trunk and the click handler holds its progress, so the
 * trunks go forward independently.
 */
#include "engine/files/Assets.h"
#include "engine/scene/Transform.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/Button.h"
#include "loot/box/GachaBoxScript.h"

namespace {

/// The trunks side by side. Each tap shows the next move of one: it drops, opens, gives two prizes and is empty.
class BoxesPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, tile, tiles);
    }

    void OnCreate() override {
        for (const std::filesystem::path file : Assets::List("templates/Props/GachaBox", ".json")) AddTile(file.stem());
    }

private:
    void AddTile(const std::string& name) {
        const Ref<Button> button = tile.Instantiate(tiles);
        button->GetObject().SetName(name);
        const Ref<GachaBoxScript> box = Instantiate<GachaBoxScript>("Props/GachaBox/" + name, button->GetObject());
        box->GetTransform().SetLocalScale(Vec3(0.6f));
        // The count lives inside the handler, which is why the lambda is mutable.
        button->onClick.Connect(this, [box, move = 0]() mutable {
            // Taps 0 to 4 open, give a prize, give another, finish and show the trunk again; tap 5
            // is 5 % 5 = 0 and opens it once more.
            switch (move++ % 5) {
            case 0: box->StartRoutine(box->Open()); break;
            case 3: box->Finish(); break;
            case 4: box->StartRoutine(box->Show()); break;
            default: box->PopItem();
            }
        });
    }

    TemplateRef<Button> tile;
    Ref<SceneObject> tiles;
};
COMPONENT(BoxesPage);

}  // namespace
