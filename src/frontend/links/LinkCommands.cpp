/*
 * Lets a robot script request a link by command, always with the shade.
 */
#include "engine/robot/Robot.h"
#include "frontend/links/DeepLinkManager.h"

namespace {

void FollowLink(Robot&, ScriptLine& line) {
    DeepLinkManager::HandleOnDeepLinkRequested(line.TakeWord("the link"), true);
}
ROBOT_COMMAND("follow-link", FollowLink);

}  // namespace
