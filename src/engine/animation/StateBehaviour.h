#pragma once

#include <memory>
#include <string_view>

class Animator;
class JsonView;

/// Where one layer of an animator stands.
struct AnimatorStateInfo {
    std::string_view name;
    size_t layer = 0;
    /// The clip's length in seconds.
    float length = 0;
    /// 1 at the clip's end, and counting on from there.
    float progress = 0;
};

/// Code that a controller's state names under "behaviours". Each animator has its own instance. It is called after
/// all models have moved, and may destroy them.
class StateBehaviour {
public:
    using Factory = std::shared_ptr<StateBehaviour> (*)();

    static bool Register(std::string_view name, Factory factory);
    /// `json` is a class's name, or an object with that under "class" and settings beside it. Throws for a name that
    /// has no `STATE_BEHAVIOUR` line.
    static std::shared_ptr<StateBehaviour> Create(JsonView json);

    virtual ~StateBehaviour() = default;
    virtual void Read(const JsonView& /*settings*/) {}
    virtual void OnEnter(Animator&, const AnimatorStateInfo&) {}
    /// Every frame between the two.
    virtual void OnUpdate(Animator&, const AnimatorStateInfo&) {}
    virtual void OnExit(Animator&, const AnimatorStateInfo&) {}
};

/// Lets controllers name a class of behaviours. Stands in the class's source file.
#define STATE_BEHAVIOUR(Class)                                                         \
    [[maybe_unused]] static const bool Class##IsRegistered = StateBehaviour::Register( \
        #Class, []() -> std::shared_ptr<StateBehaviour> { return std::make_shared<Class>(); })
