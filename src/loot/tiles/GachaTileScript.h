#pragma once

#include "engine/base/Callback.h"
#include "engine/scene/Component.h"
#include "loot/tables/GachaEventData.h"

class Countdown;
class Image;
class Label;
class StackBubbleSpawner;

/// A gacha event as the list shows it.
struct GachaTileData {
    GachaEventStatus eventStatus;
    bool isNew = false;
    /// Its place in the list, from 0.
    int place = 0;
};

/// One event in the list of gacha events: a poster or a smaller card. The event's `PanelTemplate` names its template.
/// Each may leave out what it has no room for.
class GachaTileScript : public Component {
public:
    /// How many of these tiles stand side by side.
    int columns = 1;

    /// Shows the fewest and the most stars of the event's superstars. The label's parent, a pill, goes with them.
    static void ShowStarRange(Label& label, const GachaEventData& event);

    void Describe(Fields& f) override;

    /// `timeIsUp` runs when an upcoming event starts and when a running one ends.
    void Populate(const GachaTileData& tile, Callback<> timeIsUp = {});
    const GachaTileData& GetData() const { return data; }

private:
    /// The token of the box of the day is given away.
    bool IsFreeBox() const;
    /// Returns whether that token is there, or has been fetched already.
    bool IsFreeNow() const;
    void ShowTime(Callback<> timeIsUp);
    void ShowCurrency();

    Ref<Image> gachaArt, currencyIcon;
    /// Each of the second line stands on a pill or a sticker, which is there only while the label says something.
    Ref<Label> gachaName, gachaDesc;
    Ref<Label> currencyAmount, secondarySticker, rarityRange, superstar;
    Ref<Countdown> expirationTime;
    /// It counts the pulls that the player can claim, or draws attention to a new event.
    Ref<StackBubbleSpawner> stackSpawner;

    GachaTileData data;
};
