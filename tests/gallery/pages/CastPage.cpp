/*
 * Makes a tile for each wrestler in the cast file and starts them in different moods. The
 * animator's current state is the only record of a mood, so a tap reads it there and plays the
 * next.
 */
#include "engine/animation/Animator.h"
#include "engine/figures/Figure.h"
#include "engine/figures/FigureAsset.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Button.h"

namespace {

constexpr std::array moods{"victory", "guard", "stand"};

/// All the wrestlers side by side. A tap changes one's mood.
class CastPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, tile, tiles);
    }

    void OnCreate() override {
        size_t mood = 0;
        for (const std::string& name : FigureAsset::LoadFile("art/wrestlers/figures-3d.json")->GetCast()) {
            // Moves the start on by one after every three tiles: numbers 0 to 5 become 0, 1, 2, 4,
            // 5, 6, which are moods 0, 1, 2, 1, 2, 0.
            AddTile(name, mood + mood / moods.size());
            ++mood;
        }
    }

private:
    void AddTile(const std::string& name, size_t mood) {
        const Ref<Button> button = tile.Instantiate(tiles);
        button->GetObject().SetName(name);
        const Ref<Figure> figure = button->GetComponentInChildren<Figure>();
        // Comes before the title is read, since that belongs to the model.
        figure->SetModel(name);
        button->GetComponentInChildren<Label>()->SetText(std::string(figure->GetTitle()));

        const Ref<Animator> animator = figure->GetComponent<Animator>();
        animator->Play(moods[mood % moods.size()]);
        button->onClick.Connect(this, [animator] {
            const auto current = std::ranges::find(moods, animator->GetState().name);
            // Wraps from the last mood to the first. A state outside the list counts as index 3
            // and leads to (3 + 1) % 3 = 1, "guard".
            animator->Play(moods[(current - moods.begin() + 1) % moods.size()]);
        });
    }

    TemplateRef<Button> tile;
    Ref<SceneObject> tiles;
};
COMPONENT(CastPage);

}  // namespace
