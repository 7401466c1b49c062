// Small parts of effect templates that choose among variants, or play them in turn.

#include "core/util/QelRandom.h"
#include "engine/canvas/Image.h"
#include "engine/templates/Fields.h"
#include "resources/quality/QelLODManager.h"

namespace {

/// Empty where there is nothing to choose from.
template <class Item>
Item PickAtRandom(const std::vector<Item>& items) {
    return items.empty() ? Item() : items[QelRandom::GetRandomIndex(static_cast<int>(items.size()))];
}

/// Switches one of its objects on, by chance.
class FX_RandomEnable : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, ObjectsList);
    }

    void OnFirstFrame() override {
        if (const Ref<SceneObject> chosen = PickAtRandom(ObjectsList)) chosen->SetActive(true);
    }

private:
    std::vector<Ref<SceneObject>> ObjectsList;
};

/// Gives the `Image` beside it one of its pictures, by chance.
class FX_RandomTextureSwap : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, logos);
    }

    void OnCreate() override { GetComponent<Image>()->SetSprite(PickAtRandom(logos)); }

private:
    std::vector<SpritePtr> logos;
};

/// Shows one of its objects at a time and keeps changing it by chance, like the screen above a stage.
class FX_BannerControl : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, movieFX, firstWait, interval);
    }

    void OnEnable() override { playing = StartRoutine(RandomPlay()); }
    void OnDisable() override { playing.Stop(); }

private:
    Routine RandomPlay() {
        for (float wait = firstWait;; wait = interval) {
            const Ref<SceneObject> chosen = PickAtRandom(movieFX);
            for (const Ref<SceneObject> movie : movieFX) movie->SetActive(movie == chosen);
            co_await Seconds(wait);
        }
    }

    std::vector<Ref<SceneObject>> movieFX;
    float firstWait = 1;
    float interval = 1.5f;

    RoutineHandle playing;
};

/// Shows `fx2` and `fx3` in turn, and plays `fx1` anew at each change.
class FX_DelayControl : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, fx1, fx2, fx3, delayTime1, delayTime2);
    }

    void OnEnable() override { playing = StartRoutine(Alternate()); }
    void OnDisable() override { playing.Stop(); }

private:
    Routine Alternate() {
        for (bool isFirst = true;; isFirst = !isFirst) {
            fx1->SetActive(false);
            fx1->SetActive(true);
            fx2->SetActive(isFirst);
            fx3->SetActive(!isFirst);
            const float wait = isFirst ? delayTime1 : delayTime2;
            co_await Seconds(wait);
        }
    }

    Ref<SceneObject> fx1;
    Ref<SceneObject> fx2;
    Ref<SceneObject> fx3;
    float delayTime1 = 1;
    float delayTime2 = 1;

    RoutineHandle playing;
};

/// Has a prized tile glimmer now and then: for a moment it shows one of its two objects, by chance. A weak device is
/// spared this.
class FX_RandomControl : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, obj1, obj2, maskHideTime, randomMin, randomMax);
        ACTIONS(f, ForceDisableGlimmer);
    }

    void OnEnable() override { ForceDisableGlimmer(false); }
    void OnDisable() override { playing.Stop(); }

    void ForceDisableGlimmer(bool isOff) {
        playing.Stop();
        Show(nullptr);
        if (!isOff && !QelLODManager::IsLowEndDevice()) playing = StartRoutine(Glimmer());
    }

private:
    void Show(const Ref<SceneObject>& chosen) {
        for (const Ref<SceneObject>& object : {obj1, obj2}) object->SetActive(object == chosen);
    }

    Routine Glimmer() {
        constexpr int latestStart = 4;
        const float interval = QelRandom::GetValue(randomMin, randomMax);
        co_await Seconds(static_cast<float>(QelRandom::GetValue(0, latestStart)));
        while (true) {
            Show(QelRandom::GetRandomIndex(2) == 0 ? obj1 : obj2);
            co_await Seconds(maskHideTime);
            Show(nullptr);
            const float rest = interval - maskHideTime;
            co_await Seconds(rest);
        }
    }

    Ref<SceneObject> obj1;
    Ref<SceneObject> obj2;
    float maskHideTime = 1;
    /// One time between two glimmers is drawn from these, in seconds.
    float randomMin = 6;
    float randomMax = 11;

    RoutineHandle playing;
};

}  // namespace

COMPONENT(FX_RandomEnable);
COMPONENT(FX_RandomTextureSwap);
COMPONENT(FX_BannerControl);
COMPONENT(FX_DelayControl);
COMPONENT(FX_RandomControl);
