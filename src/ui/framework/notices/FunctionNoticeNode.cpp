#include "ui/framework/notices/FunctionNoticeNode.h"

void FunctionNoticeNode::CreateGenericFunctionNotice(std::function<void()> function, bool callerCompletes,
                                                     FunctionType type) {
    if (!function) return;
    const auto node = std::make_shared<FunctionNoticeNode>(std::move(function), callerCompletes);
    node->PopulateAndContinue({.ID = fmt::format("FunctionNoticeNode+{}_Run", GetEnumName(type))});
}

bool FunctionNoticeNode::VerifyShowNotice() {
    function();
    if (!callerCompletes) NoticeComplete();
    return true;
}
