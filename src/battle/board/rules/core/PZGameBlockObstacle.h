#pragma once

#include "battle/board/rules/core/PZGameBlock.h"

/// A piece that is worn down by hits. Plain obstacles are templates of this class; one with a rule of its own derives
/// from it and registers itself with `OBSTACLE`.
class PZGameBlockObstacle : public PZGameBlock {
public:
    Weaknesses weaknesses;
    /// Turns that it has lived through.
    int turnCount = 0;

    void ReadTemplate(const JsonObject& keys, const BoardContent& content) override;
    bool DestroyBlock(const Hit& hit) override;
    bool CanBeDestroyed(const Hit& hit) const override { return weaknesses.Allow(hit); }
    void OnEndTurn() override { ++turnCount; }
    /// Its colour is that of the adjacent matches that hurt it.
    BoardLook GetLook() const override;

protected:
    /// A blow that can hurt it has arrived, and `counter` has not gone down yet. False when the blow does not count.
    virtual bool OnObstacleDamage(const Hit&) { return true; }
    /// `name` is a literal that the template's picture knows; null is the usual pose.
    void Pose(const char* name);

private:
    const char* pose = nullptr;
};

/// Serves the templates whose "class" is `name`; without that key, those whose "obstacleType" is.
#define OBSTACLE(name, Class) \
    [[maybe_unused]] static const bool registered##name = BlockTemplate::Register<Class>(#name)
