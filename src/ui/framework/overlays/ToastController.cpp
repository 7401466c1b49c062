/*
 * Queues toasts and plays them one at a time. The static functions build an item and hand it to
 * the controller of the scene; `Show` merges it with an equal one or queues it, and
 * `EnsurePlaying` starts the routine `PlayQueue` if it is not running. That routine picks the next
 * item that may come, moves it to `current` and lets `PlayCurrent` fill, show and hide the toast.
 * Items whose config has `comesAtOnce` pass by news that must wait. What is still queued when the
 * controller is disabled goes to the next one through `UntoldNews`.
 */
#include "ui/framework/overlays/ToastController.h"

#include "core/text/QelLocalization.h"
#include "core/util/Strings.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/layout/LayoutElement.h"
#include "engine/scene/RectTransform.h"
#include "engine/scene/Transform.h"
#include "engine/scene/World.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "resources/loading/ShowPicture.h"
#include "ui/framework/menus/IBottomBar.h"
#include "ui/framework/popups/PopupNeighbours.h"
#include "ui/framework/popups/SimplePopupController.h"
#include "ui/framework/screens/ITutorial.h"
#include "ui/framework/screens/ScreenNeighbours.h"
#include "ui/framework/screens/UIManager.h"
#include "ui/framework/tweens/UITweenController.h"

COMPONENT(ToastController);

namespace {

/// A toast is as wide as its text, which wraps at this width.
constexpr float longestLine = 420;
/// A toast that had to go sooner comes again.
constexpr float shortestReading = 1;
/// News come once nothing has been in their way for so long. One screen often leads straight to the next.
constexpr float restBeforeNews = 0.3f;
constexpr std::string_view missionsLink = "grindle://dat.Action.missions";

// A link outside this list leaves the toast without its button and lets taps pass through it.
bool LeadsAnywhere(std::string_view link) {
    return link == missionsLink || link == "grindle://dat.Action.alliance" ||
           link == "grindle://dat.Action.inventory" || link.find("grindle://dat.Action.rbe") != link.npos;
}

/// News that have found no moment yet are told in the next scene.
struct UntoldNews {
    std::deque<ToastController::QueueItem> items;
};

/// Whether a popup, a show or a lesson has the player's attention.
bool MustNewsWait() {
    const Ref<SimplePopupController> modal = SimplePopupController::Instance();
    const Ref<UIManager> screens = UIManager::FindInstance();
    const Ref<UIScreen> top = screens ? screens->TopScreen() : nullptr;
    return (modal && modal->IsActive()) || (top && (top->overlayPopup || top->hideTopBottomBar)) ||
           Neighbour<ITutorial>().IsAnyTutorialActive();
}

// Once the screen named in `toldBy` is open, the news needs no toast. An empty name never matches.
bool IsTold(const ToastController::QueueItem& item) {
    const Ref<UIManager> screens = UIManager::FindInstance();
    return !item.toldBy.empty() && screens && screens->IsOpen(item.toldBy);
}

void ShowText(Label& label, std::string_view text) {
    label.GetObject().SetActive(!text.empty());
    label.SetText(text);
    // Rounded up, so that a fraction of a unit does not wrap the last word: a text of 300.2 gets
    // 301, while one of 600 gets 420 and wraps.
    const float width = std::min(std::ceil(label.GetPreferredWidth()), longestLine);
    label.GetObject().GetOrAddComponent<LayoutElement>()->SetPreferred(Horizontal, width);
}

}  // namespace

void ToastController::Config::Describe(Fields& f) {
    FIELDS(f, id, icon, iconScale, titleTextRef, descTextRef, descTextMultiRef, extraDelay, comesAtOnce, isLow);
}

void ToastController::Describe(Fields& f) {
    Singleton::Describe(f);
    FIELDS(f, configs, idleDelay, root, iconImage, portraitImage, title, description, progress, goButtonRoot);
    FIELDS(f, showTween, hideTween, showLowTween, hideLowTween);
    ACTIONS(f, OnClickToast);
}

void ToastController::ShowSimpleText(std::string text, std::string onClickDeepLinkUri) {
    ShowInScene(
        {.configName = "SimpleText", .text = std::move(text), .onClickDeepLinkUri = std::move(onClickDeepLinkUri)});
}

void ToastController::ShowNews(std::string text, std::string toldBy) {
    ShowInScene({.configName = "News", .text = std::move(text), .toldBy = std::move(toldBy)});
}

void ToastController::ShowSurvivorUnlocked(std::string_view name, std::string portrait) {
    ShowInScene({.configName = "SurvivorUnlocked",
                 .text = ReplaceAll(QelLocalization::Get("!!TOAST_SURVIVOR_UNLOCK_DESC"), "<val1>", name),
                 .portrait = std::move(portrait),
                 .onClickDeepLinkUri = "grindle://dat.Action.survivorStoryLeague"});
}

void ToastController::ShowMissionProgress(std::string_view missionID, int progress, int target) {
    const auto text = Neighbour<IMissionTexts>().FindMissionDescription(missionID);
    if (!text) return;
    ShowInScene({.configName = "MissionProgress",
                 .text = *text,
                 .progress = QueueItem::Progress{progress, target},
                 .onClickDeepLinkUri = std::string(missionsLink)});
}

void ToastController::ShowInScene(QueueItem item) {
    // In a scene without a controller the item is lost; it is not kept for later.
    if (const auto controller = Instance()) controller->Show(std::move(item));
}

void ToastController::OnEnable() {
    // The store is emptied first, so the same news is not told again at the next enabling.
    for (QueueItem& item : std::exchange(WorldService<UntoldNews>().items, {})) Show(std::move(item));
}

void ToastController::OnDisable() {
    // Toasts that come at once belong to their moment and are not carried over, nor is the one
    // being shown.
    std::erase_if(queue, std::bind_front(&ToastController::ComesAtOnce, this));
    // The queue is moved out before `Stop`, which would clear it. With nothing queued, `Stop` also
    // starts no new routine.
    WorldService<UntoldNews>().items = std::exchange(queue, {});
    Stop();
}

void ToastController::Show(QueueItem item) {
    // Nothing enters the queue without a known config, so the lookups further on can use the
    // result without a check. `Merge` stands last because it changes the item it finds.
    if (!IsActiveAndEnabled() || !FindConfig(item.configName) || Merge(item)) return;
    queue.push_back(std::move(item));
    EnsurePlaying();
}

const ToastController::Config* ToastController::FindConfig(std::string_view id) const {
    const auto found = std::ranges::find(configs, id, &Config::id);
    return found == configs.end() ? nullptr : &*found;
}

bool ToastController::ComesAtOnce(const QueueItem& item) const {
    return FindConfig(item.configName)->comesAtOnce;
}

// A mission's toast merges only with a waiting one that it overtakes.
bool ToastController::Merge(const QueueItem& item) {
    const auto takesIn = [&item](const QueueItem& other) {
        if (other.configName != item.configName || other.text != item.text) return false;
        // A waiting toast at 2 of 5 takes in one at 3 of 5 and then shows 3. One at 1 of 5 is not
        // taken in and gets a place of its own.
        return !item.progress || (other.progress && other.progress->done < item.progress->done);
    };
    // The toast on screen only counts repeats. Progress is left out, so a further step gets a
    // toast of its own.
    if (current && !item.progress && takesIn(*current)) {
        ++current->quantity;
        RefreshQuantity();
        return true;
    }
    const auto waiting = std::ranges::find_if(queue, takesIn);
    if (waiting == queue.end()) return false;
    ++waiting->quantity;
    waiting->progress = item.progress;
    return true;
}

void ToastController::Stop(std::string_view configName) {
    // An empty name means all toasts.
    const auto isMeant = [&](const QueueItem& item) { return configName.empty() || item.configName == configName; };
    std::erase_if(queue, isMeant);
    // When another toast is on screen, stopping by name only thins the queue.
    if (!configName.empty() && !(current && isMeant(*current))) return;
    playing.Stop();
    current.reset();
    for (const auto tween : {showTween, hideTween, showLowTween, hideLowTween}) tween->End();
    root->SetActive(false);
    // The stopped routine was also the one that played the queue, so the remaining items need a
    // new one.
    EnsurePlaying();
}

Hold ToastController::Block() {
    // A count, so that blocks may overlap: toasts start again when the last hold is released. One
    // that is already up is not cut short.
    ++blockCount;
    return Hold(Callback<>(this, [this] { --blockCount; }));
}

bool ToastController::CanShow() {
    return !InputLock::IsLocked() && !Neighbour<IWaitIndicator>().IsShown();
}

void ToastController::EnsurePlaying() {
    if (!queue.empty() && !playing.IsActive()) playing = StartRoutine(PlayQueue());
}

Routine ToastController::PlayQueue() {
    float rest = 0;
    while (!queue.empty()) {
        // Checked in every pass, because the screen may open while its news is waiting.
        std::erase_if(queue, IsTold);
        const bool mayShow = blockCount == 0 && CanShow();
        // One frame with something in the way sets the rest back to 0; at 60 frames per second it
        // takes about 18 free ones to reach 0.3 s. It is kept across toasts, so waiting news can
        // follow one another without a new pause.
        rest = mayShow && !MustNewsWait() ? rest + World::GetClock().GetFrameTime() : 0;
        const auto mayCome = [&](const QueueItem& item) { return rest >= restBeforeNews || ComesAtOnce(item); };
        // The first item that may come, not the first in line: after a rest of 0.1 s, news at the
        // front is passed over for a later toast that comes at once.
        const auto next = std::ranges::find_if(queue, mayCome);
        if (next == queue.end() || !mayShow) {
            co_await NextFrame();
        } else if (!Neighbour<ITutorial>().IsFTUEComplete()) {
            // Until `IsFTUEComplete` holds, toasts are thrown away when their moment comes, and
            // the routine ends with the empty queue.
            queue.clear();
        } else {
            current = std::move(*next);
            // Erased before the toast plays, because items may be added or removed meanwhile and
            // `next` would no longer be valid.
            queue.erase(next);
            co_await PlayCurrent();
        }
    }
}

Routine ToastController::PlayCurrent() {
    const Config& config = *FindConfig(current->configName);
    const Ref<UITweenController> show = config.isLow ? showLowTween : showTween;
    const Ref<UITweenController> hide = config.isLow ? hideLowTween : hideTween;
    const Vec2 edge(0.5f, config.isLow ? 0 : 1);
    root->GetRect().SetAnchors(edge, edge);
    root->SetActive(true);
    ApplyConfig();
    co_await show->PlayAndWait();
    for (float idle = 0; idle < idleDelay + config.extraDelay;) {
        co_await NextFrame();
        if (MustNewsWait() && !ComesAtOnce(*current)) {
            // Cut off after 0.6 s it goes back to the front with its quantity; after 1.4 s it
            // counts as read.
            if (idle < shortestReading) queue.push_front(*current);
            break;
        }
        // Time under an input lock or the wait indicator does not count as reading time.
        if (CanShow()) idle += World::GetClock().GetFrameTime();
    }
    // Emptied before the hiding tween, so that a tap no longer acts and an equal toast is queued
    // anew instead of merging with one that is leaving.
    current.reset();
    co_await hide->PlayAndWait();
    root->SetActive(false);
}

void ToastController::ApplyConfig() {
    const Config& config = *FindConfig(current->configName);
    const bool hasLink = LeadsAnywhere(current->onClickDeepLinkUri);
    root->GetComponent<CanvasGroup>()->SetBlocksRaycasts(hasLink);
    goButtonRoot->SetActive(hasLink);

    // A portrait takes the place of the icon.
    iconImage->GetObject().SetActive(config.icon && current->portrait.empty());
    iconImage->SetSprite(config.icon);
    iconImage->GetTransform().SetLocalScale({config.iconScale, config.iconScale, 1});
    portraitImage->GetObject().SetActive(!current->portrait.empty());
    if (!current->portrait.empty()) {
        ShowPicture(current->portrait, portraitImage);
    }

    ShowText(*title, QelLocalization::Get(config.titleTextRef));
    progress->GetObject().SetActive(current->progress.has_value());
    if (const auto steps = current->progress) {
        const auto text =
            ReplaceAll(QelLocalization::Get(config.descTextRef), "<progress>", std::to_string(steps->done));
        progress->SetText(ReplaceAll(text, "<target>", std::to_string(steps->target)));
    }
    RefreshQuantity();
}

// Also called by `Merge` while the toast is up, so it changes nothing but the description. With a
// quantity of 3 and a text for several, `{0}` becomes 3; otherwise the item's own text is used, or
// the config's if that is empty.
void ToastController::RefreshQuantity() {
    const Config& config = *FindConfig(current->configName);
    if (current->quantity > 1 && !config.descTextMultiRef.empty()) {
        const std::string count = std::to_string(current->quantity);
        return ShowText(*description, ReplaceAll(QelLocalization::Get(config.descTextMultiRef), "{0}", count));
    }
    ShowText(*description, QelLocalization::Get(current->text.empty() ? config.descTextRef : current->text));
}

void ToastController::OnClickToast() {
    if (!current || !HasNeighbour<IDeepLinkRouter>() || Neighbour<IBottomBar>().IsExpandLocked()) return;
    // A copy, because following the link may stop this toast and empty `current`.
    const std::string link = current->onClickDeepLinkUri;
    if (!Neighbour<IDeepLinkRouter>().IsTargetOpen(link)) Neighbour<IDeepLinkRouter>().HandleOnDeepLinkRequested(link);
}
