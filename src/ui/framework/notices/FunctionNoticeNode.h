#pragma once

#include <functional>

#include "ui/framework/notices/BasicNoticeNode.h"

/// A notice that runs a function when its turn comes.
class FunctionNoticeNode : public BasicNoticeNode {
public:
    /// All notices of one type have the same id: a second one replaces the first while that waits.
    enum class FunctionType { Void, VoidWithParams, Type, TypeWithParams };

    /// With `callerCompletes` it lasts until the last screen that opens under it has left, or until
    /// `GameNoticeManager::GenericCompleteCallback`; otherwise only for the call.
    static void CreateGenericFunctionNotice(std::function<void()> function, bool callerCompletes = false,
                                            FunctionType type = FunctionType::Void);

    FunctionNoticeNode(std::function<void()> function, bool callerCompletes)
        : function(std::move(function)), callerCompletes(callerCompletes) {}

    bool VerifyShowNotice() override;
    bool LetsScreensIn() const override { return callerCompletes; }
    bool LastsWithScreen(std::string_view) const override { return callerCompletes; }

private:
    std::function<void()> function;
    bool callerCompletes;
};

ENUM_NAMES(FunctionNoticeNode::FunctionType, Void, VoidWithParams, Type, TypeWithParams);
