/*
 * Wires a few menus into a tree and plays the bottom bar for them, so that their clicks come back
 * to this page. On the first frame it hangs two tabs under the store and two submenus under the
 * main menu, then shows the top layer. A click opens the layer below, going back hides it, and a
 * change of history rewrites the path text. Carousel, shelf, badges and the fading stage work
 * independently of that tree.
 */
#include "engine/routines/Waits.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "ui/framework/input/InputLock.h"
#include "ui/framework/lists/ScrollLoopController.h"
#include "ui/framework/lists/ScrollRectEnsureVisible.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/menus/MenuBaseScript.h"
#include "ui/framework/menus/StackBubble.h"
#include "ui/framework/tweens/CanvasFader.h"

/// Scroll helpers, fades and badges around a small tree of layered menus, for which it plays the bottom bar.
class MenusPage : public Component, public IBottomBar {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, carousel, shelf, menus, path, newsBadge, mailBadge, stage);
        ACTIONS(f, Centre, ShowLoot, AddMail, ReadMail, DimStage);
    }

    void OnFirstFrame() override {
        carousel->Init();
        AddMail();
        GetMenuBase(MenuType::Store)->AddTabMenu(MenuType::Gacha, true);
        GetMenuBase(MenuType::Store)->AddTabMenu(MenuType::Inventory, false);
        GetMain().AddSubMenu(MenuType::Store, true);
        GetMain().AddSubMenu(MenuType::News, true);
        GetMain().ShowMenuWithLayerDepth(0);
    }

    Ref<MenuBaseScript> GetMenuBase(MenuType type) override {
        // Gives null if no menu has the type. GetMain, GetPathTo and ShowLoot use the result
        // unchecked, so `menus` must hold each type they ask for.
        const auto found = std::ranges::find(menus, type, &MenuBaseScript::type);
        return found != menus.end() ? *found : nullptr;
    }

    void SetMenuHistory(MenuType type) override { path->SetText(GetPathTo(type)); }

    void OnClickButton(MenuType type) override {
        if (type == MenuType::News) newsBadge->SetCount(0);
        // The next call is told only a depth, so the chosen menu has to be set first.
        GetMain().currentMenu = type;
        GetMain().ShowMenuWithLayerDepth(1);
    }

    void BackToAboveLayerMenu() override {
        GetMain().HideChildren();
        GetMain().ShowMenuWithLayerDepth(0);
    }

private:
    static constexpr float fadeSeconds = 0.3f;
    static constexpr float darkSeconds = 0.8f;

    MenuBaseScript& GetMain() { return *GetMenuBase(MenuType::Main); }

    // Climbs through the parents until one is None and puts each name in front. If Gacha lies
    // under Store and Store under Main, the result is "Main › Store › Gacha". The chain must end
    // in None, or the recursion would not stop.
    std::string GetPathTo(MenuType type) {
        const MenuType parent = GetMenuBase(type)->parentType;
        const std::string name(GetEnumName(type));
        return parent == MenuType::None ? name : GetPathTo(parent) + " › " + name;
    }

    void Centre(Ref<SceneObject> item) { shelf->CenterOnItem(item->GetRect()); }
    void ShowLoot(bool isOn) { GetMenuBase(isOn ? MenuType::Gacha : MenuType::Inventory)->ShowTabMenu(); }
    void AddMail() { mailBadge->SetCount(++letters); }
    void ReadMail() { mailBadge->SetCount(letters = 0); }

    Routine DimStage() {
        // Lives as long as the routine, so the lock spans the wait and ends as soon as the fade
        // back has been started.
        const InputLock::Hold lock;
        const Ref<CanvasFader> fader = stage->GetOrAddComponent<CanvasFader>();
        fader->FadeStart(fadeSeconds);
        // Counts from the start of the fade, so of the 0.8 seconds about 0.5 are left for the
        // dark.
        co_await Seconds(darkSeconds);
        // Checked again after the wait, since the fader may have gone in the meantime.
        if (fader) fader->FadeBackIn(fadeSeconds);
    }

    Ref<ScrollLoopController> carousel;
    Ref<ScrollRectEnsureVisible> shelf;
    std::vector<Ref<MenuBaseScript>> menus;
    Ref<Label> path;
    Ref<StackBubbleSpawner> newsBadge;
    Ref<StackBubbleSpawner> mailBadge;
    Ref<SceneObject> stage;
    int letters = 0;
};
COMPONENT(MenusPage);
