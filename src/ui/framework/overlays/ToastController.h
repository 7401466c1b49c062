#pragma once

#include <deque>

#include "core/Singleton.h"
#include "engine/base/Hold.h"
#include "engine/canvas/Sprite.h"

class Image;
class Label;
class UITweenController;

/// Short news on a night pill, one after another; equal ones merge into one with a count. Toasts never interrupt: they
/// wait while input is locked, and news also for popups, shows and lessons. They are dropped until the first tutorial
/// is over. Without a controller in the scene the static operations do nothing.
class ToastController : public Singleton<ToastController> {
public:
    /// One kind of toast, as the template lists them.
    struct Config {
        std::string id;
        SpritePtr icon;
        float iconScale = 1;
        std::string titleTextRef;
        std::string descTextRef;
        /// For a count above 1, which stands in place of "{0}".
        std::string descTextMultiRef;
        float extraDelay = 0;
        /// It answers what the player has just done, or belongs to a show, and comes over popups and shows too.
        bool comesAtOnce = false;
        /// It rises from the foot of the screen.
        bool isLow = false;

        void Describe(Fields& f);
    };

    struct QueueItem {
        struct Progress {
            int done = 0;
            int target = 0;
        };

        std::string configName;
        int quantity = 1;
        /// A key or a text, in place of the kind's description.
        std::string text;
        /// Loaded on demand, in place of the kind's icon.
        std::string portrait;
        std::optional<Progress> progress;
        std::string onClickDeepLinkUri;
        /// The toast is dropped where this screen, which tells the same, is open.
        std::string toldBy;
    };

    /// Answers the player.
    static void ShowSimpleText(std::string text, std::string onClickDeepLinkUri = {});
    /// Tells him of something that he has not asked for.
    static void ShowNews(std::string text, std::string toldBy = {});
    static void ShowAllianceHelpReceived() { ShowInScene({.configName = "AllianceHelpReceived"}); }
    static void ShowRosterLockFC() { ShowInScene({.configName = "RosterLockFC"}); }
    static void ShowInjuredWrestler() { ShowInScene({.configName = "InjuredWrestler"}); }
    static void ShowSurvivorUnlocked(std::string_view name, std::string portrait);
    static void ShowMissionProgress(std::string_view missionID, int progress, int target);

    void Describe(Fields& f) override;
    void OnEnable() override;
    void OnDisable() override;

    void Show(QueueItem item);
    /// Takes away all toasts, or those of one kind.
    void Stop(std::string_view configName = {});
    /// No further toast comes while this is held.
    Hold Block();
    static bool CanShow();

private:
    static void ShowInScene(QueueItem item);
    const Config* FindConfig(std::string_view id) const;
    bool ComesAtOnce(const QueueItem& item) const;
    bool Merge(const QueueItem& item);
    void EnsurePlaying();
    Routine PlayQueue();
    Routine PlayCurrent();
    void ApplyConfig();
    void RefreshQuantity();
    void OnClickToast();

    std::vector<Config> configs;
    float idleDelay = 1.5f;
    Ref<SceneObject> root;
    Ref<Image> iconImage, portraitImage;
    Ref<Label> title, description, progress;
    Ref<SceneObject> goButtonRoot;
    Ref<UITweenController> showTween, hideTween, showLowTween, hideLowTween;

    std::deque<QueueItem> queue;
    /// From its coming until it begins to go.
    std::optional<QueueItem> current;
    RoutineHandle playing;
    int blockCount = 0;
};
