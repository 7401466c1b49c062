#pragma once

#include <string>
#include <vector>

class IWrestlerOwner;
class WrestlerItem;

/// One thing that a promotion brings, with its texts in the current language.
struct EnhanceInfo {
    /// The values index the icons of `SharedSpritesHolder::GetSSEnhanceTypeIcon`.
    enum class InfoType { None, MaxLevel, NewMove, NewMoveLevel, NewTrainerSkill, UpTalent, UpHealth };

    InfoType Type = InfoType::None;
    std::string Title;
    std::string Body;
};

/// The form's last level and, while the coach's rank allows less, that too: "30, now 20 (win stars for more)".
std::string DescribeMaxLevel(const WrestlerItem& wrestler, const IWrestlerOwner& coach);

/// The new level limit, and then the new moves or, if there are none, the moves' limit. A wrestler at his highest
/// rarity gains nothing.
std::vector<EnhanceInfo> GetSSEnhanceInfoAtNextRarity(const WrestlerItem& wrestler);
