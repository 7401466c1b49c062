#include "net/features/GameFeatureServerController.h"

#include "engine/base/Log.h"
#include "net/features/GameFeature.h"

GameFeatureServerController::GameFeatureServerController(const GameFeature& feature)
    : prefix(std::string(feature.GetFeatureId()) + "/") {}

bool GameFeatureServerController::CheckMessageResponseError(MessageType type) {
    const YKMessageResponse* last = YKMultiplayer::Instance()->GetMessageResponse(type);
    return last && last->IsRefusal();
}

void GameFeatureServerController::RequestFromServer(const ServerOp& op, bool blocks,
                                                    OnShouldUnblockUI shouldUnblock) const {
    RequireOwnName(op->path);
    if (blocks) YKMultiplayer::Instance()->BlockTillMessage(op->awaitedType, std::move(shouldUnblock), op);
    op->Execute();
}

void GameFeatureServerController::Listen(MessageType type, MessageHandlers::Handler apply) {
    RequireOwnName(type);
    if (std::ranges::count(handledTypes, type) > 0) return;
    handledTypes.emplace_back(type);
    YKMultiplayer::Instance()->OnMessage(type).Connect(this, [apply](const YKMessageResponse& message) {
        if (!message.IsRefusal()) apply(message);
    });
}

void GameFeatureServerController::RequireOwnName(std::string_view name) const {
    if (!name.starts_with(prefix)) Throw("\"{}\" does not begin with its feature's \"{}\"", name, prefix);
}
