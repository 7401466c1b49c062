#pragma once

#include "engine/scene/Component.h"
#include "loot/rules/SSPreviewList.h"

class CharacterLoader;
class Image;
class Label;
class Stars;
class UITweenController;
class WrestlerItem;

/// Advertises superstars, on the page of a loot machine and above the list of them all. Each makes his entrance beside
/// what there is to say about him, and several take turns. A tap leads to his poster.
class SSPreviewController : public Component {
public:
    void Describe(Fields& f) override;
    /// Whoever was last shown begins anew.
    void OnEnable() override { Restart(); }

    /// Shows those whom the event features, and returns whether there are any.
    bool ShowFeatured(const GachaEventData& event);
    void Show(std::vector<SSPreviewEntry> newEntries);

private:
    void Restart();
    Routine TakeTurns();
    void ShowFigure(const WrestlerItem& wrestler, Completion shown);
    void Perform(std::string_view act);
    void ShowPanel(const SSPreviewEntry& entry, WrestlerItem& wrestler);
    void OnClickPoster();

    Ref<CharacterLoader> figure;
    /// It takes the figure's place on a weak device, or when he could not be loaded.
    Ref<SceneObject> poster;
    Ref<Image> characterTexture;
    Ref<Label> superstarName, nickname, talent, salesText, facts, firstMove;
    Ref<Stars> stars;
    Ref<Image> classIcon;
    std::vector<Ref<Image>> classColored;
    Ref<Image> skinIcon;
    Ref<UITweenController> showTween, hideTween;
    float previewDelay = 10;

    std::vector<SSPreviewEntry> entries;
    size_t currentIndex = 0;
    RoutineHandle turns;
};
