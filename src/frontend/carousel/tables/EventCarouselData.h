#pragma once

#include "core/tables/DataManager.h"
#include "core/time/DateTime.h"
#include "engine/base/Color.h"
#include "loot/rules/RewardEntry.h"

/// How one kind of card looks in home's carousel, and where it leads. Whatever advertises itself there names its row.
/// Where a row has no text or picture, the card takes those of what it advertises.
class EventCarouselData : public LoadableData {
public:
    static constexpr int lowestPriority = 9999;

    // These two are text keys.
    std::string Title;
    std::string Description;
    /// The short name of the card's template.
    std::string Template;
    /// The same for the tile of a live event in the mailbox.
    std::string MiniTemplate = "frontEnd_mail_event_tile";
    /// The tile's picture; an empty one leaves the event's own.
    std::string InboxTexture;
    /// A link without its scheme.
    std::string LinkUri;
    /// Lower comes first.
    int Priority = lowestPriority;

    /// One path for each of the card's grounds. An empty one leaves its ground out.
    std::vector<std::string> Logos;
    /// The grounds are tinted with it.
    std::optional<Color> BGColor;
    /// One path for each of the card's portraits.
    std::vector<std::string> Textures;
    /// One path for each of the card's further pictures.
    std::array<std::string, 2> ExtraImages;
    std::vector<RewardEntry> PrizeSlotOption1;
    std::vector<RewardEntry> PrizeSlotOption2;
    /// Text keys. "<Percent>" in one stands for the `StarburstNum` of the same place.
    std::vector<std::string> StarburstText;
    std::vector<std::string> StarburstNum;

    std::optional<DateTime> StartDate;
    std::optional<DateTime> EndDate;

    void Populate(const JsonObject& row) override;

    /// By the server's clock; both dates belong to it.
    bool IsActive() const;
};

class EventCarouselDataManager : public DataManager<EventCarouselDataManager, EventCarouselData> {
public:
    EventCarouselDataManager();
};
