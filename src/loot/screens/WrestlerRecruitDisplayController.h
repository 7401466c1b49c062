#pragma once

#include "engine/scene/Component.h"

class Image;
class Label;
class RarityStarTileScript;
class UITweenController;
class WrestlerItem;

/// What a presentation says about its superstar: his stars above him, and his name, title, class and talent below.
/// All of it is hidden until it is asked for. The template is "loot/name-panel".
class WrestlerRecruitDisplayController : public Component {
public:
    void Describe(Fields& f) override;

    /// Fills in the texts.
    void Populate(const WrestlerItem& wrestler);
    /// Brings the lines in one after another.
    Routine EnterLines();
    /// Empties the row, and then stamps one star after another into it.
    Routine StampStars(const WrestlerItem* wrestler, float interval);
    void GlowStars();
    /// Puts the stars out, one after another.
    Routine FadeStars();
    SceneObject& GetStarRow() const { return *starRow; }
    /// Shows the lines and this wrestler's stars at once.
    void ShowAll(const WrestlerItem& wrestler);

private:
    Ref<SceneObject> starRow;
    std::vector<Ref<RarityStarTileScript>> stars;
    Ref<Label> wrestlerName;
    Ref<Label> wrestlerTitle;
    Ref<Image> wrestlerClass;
    Ref<Label> wrestlerClassName;
    Ref<Label> wrestlerTalent;
    /// Each switches one line on.
    std::vector<Ref<UITweenController>> showTweens;

    size_t shownLines = 0;
};
