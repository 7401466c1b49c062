#pragma once

#include <functional>

#include "ui/framework/notices/BasicNoticeNode.h"

/// A notice that runs a function when its turn comes.
class FunctionNoticeNode : public BasicNoticeNode {
public:
    /// A second notice with the same `name` replaces the first while that waits. With `callerCompletes` the notice
    /// lasts until the last screen that opens under it has left, or until
    /// `GameNoticeManager::GenericCompleteCallback`; otherwise it lasts only for the call.
    static void CreateGenericFunctionNotice(std::string_view name, std::function<void()> function,
                                            bool callerCompletes = false);

    FunctionNoticeNode(std::function<void()> function, bool callerCompletes)
        : function(std::move(function)), callerCompletes(callerCompletes) {}

    bool VerifyShowNotice() override;
    bool LetsScreensIn() const override { return callerCompletes; }
    bool LastsWithScreen(std::string_view) const override { return callerCompletes; }

private:
    std::function<void()> function;
    bool callerCompletes;
};
