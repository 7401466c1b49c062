/*
 * Wraps a function as a notice, so that it runs only when its turn comes and ends on return unless
 * the caller completes it.
 */
#include "ui/framework/notices/FunctionNoticeNode.h"

void FunctionNoticeNode::CreateGenericFunctionNotice(std::string_view name, std::function<void()> function,
                                                     bool callerCompletes) {
    if (!function) return;
    const auto node = std::make_shared<FunctionNoticeNode>(std::move(function), callerCompletes);
    node->PopulateAndContinue({.ID = fmt::format("FunctionNoticeNode+{}", name)});
}

bool FunctionNoticeNode::VerifyShowNotice() {
    function();
    if (!callerCompletes) NoticeComplete();
    return true;
}
