#pragma once

#include <map>
#include <memory>

#include "engine/base/Completion.h"

struct MailData;

/// The rewards for fame in the running tournament. Each lies in a letter of its own until the player takes it.
namespace FamePrizes {

using Letters = std::map<int, std::shared_ptr<MailData>>;

/// Those that wait, by the fame that they reward.
Letters Find();
/// Takes the reward and shows it. It fails, once the player has read why, if the server refuses.
void Claim(std::shared_ptr<MailData> letter, Completion claimed);

}  // namespace FamePrizes
