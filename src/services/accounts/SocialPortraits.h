#pragma once

#include <deque>

#include "core/QelSingleton.h"
#include "engine/base/Callback.h"
#include "engine/canvas/Sprite.h"

/// Loads the portraits of social accounts, a few at a time, and keeps those that were asked for last.
class SocialPortraits : public QelSingleton<SocialPortraits> {
public:
    static constexpr size_t capacity = 100;
    static constexpr int mostLoadsAtOnce = 3;

    /// The answer is null if there is no such portrait. It comes at once for one that is kept.
    void Load(std::string name, Callback<SpritePtr> answer);

private:
    struct Request {
        std::string name;
        Callback<SpritePtr> answer;
    };
    struct Portrait {
        std::string name;
        SpritePtr picture;
    };

    void BeginLoads();
    SpritePtr Find(std::string_view name);
    void Keep(const std::string& name, SpritePtr picture);

    std::deque<Request> waiting;
    int loadsUnderWay = 0;
    /// The one that was asked for last stands first.
    std::deque<Portrait> kept;
};
