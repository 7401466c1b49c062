#pragma once

#include <map>
#include <memory>

#include "engine/base/Completion.h"
#include "engine/base/Ref.h"

class SceneObject;
struct MailData;

/// The rewards for fame in the running tournament. Each lies in a letter of its own until the player takes it.
namespace FamePrizes {

using Letters = std::map<int, std::shared_ptr<MailData>>;

/// Those that wait, by the fame that they reward.
Letters Find();
/// Takes the reward. What a counter of the top bar shows flies there from `source`, and a popup lists the rewards if
/// there are several. It fails, once the player has read why, if the server refuses.
void Claim(std::shared_ptr<MailData> letter, Ref<SceneObject> source, Completion claimed);

}  // namespace FamePrizes
