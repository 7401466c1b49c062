#pragma once

#include "core/Singleton.h"

class Image;
class Label;
class TipsData;
class UITweenController;
enum class TipsType;

/// Covers the screen with one tip after the other while something loads. It stays across scenes.
class SlideShowController : public Singleton<SlideShowController> {
public:
    /// Whoever starts a show waits so long before changing what lies behind it.
    static constexpr double coverSeconds = 0.5;

    void Describe(Fields& f) override;
    void OnCreate() override;

    /// Triggers the slide show, and makes it first if there is none.
    static void Start(TipsType type);
    /// Stops the slide show if there is one. `done` is answered in any case.
    static void Stop(Completion done = {});

    /// A show that is running or going out starts over.
    void TriggerSlideShow(TipsType type);
    /// `done` is answered when the panel has gone; it fails if a new show begins before that.
    void StopSlideShow(Completion done);
    /// Brings the panel in without a tip.
    void Show();
    void Populate(const TipsData& tip);
    bool IsNowShowing() const { return isNowShowing; }

private:
    Routine ShowTips(TipsType type);
    Routine Leave();
    Routine AnswerWhenGone(Completion done);
    std::string PickSuperstarPicture() const;

    Ref<Image> TipsImage;
    Ref<Image> SuperstarTexture;
    Ref<Label> title;
    Ref<Label> description;
    Ref<Label> tipNum;
    Ref<UITweenController> showPanelTween;
    Ref<UITweenController> showTipTween;
    Ref<UITweenController> hidePanelTween;
    Ref<UITweenController> hideTipTween;
    float SlideShowInterval = 10;
    /// One of these groups stands beside a tip that names no superstar.
    std::vector<std::string> superstarGroups;

    bool isNowShowing = false;
    size_t mCurrentTipIdx = 0;
    RoutineHandle showing;
    RoutineHandle leaving;
};
