/*
 * Keeps one card for each current event and a dot for each card. `FollowClock` looks once a second
 * and calls `PopulateEventAdvertisement` at a new minute or when a shown event is over; features
 * can ask for the same through `RefreshEventCarousel`. Populating reuses the cards of known
 * events, and only a changed set or order leads on to `PlaceTiles` and `ShowDots`. `OnLateFrame`
 * then colors the dot of the centred card.
 */
#include "frontend/carousel/EventCarousel.h"

#include "core/time/ServerClock.h"
#include "core/util/ElementAt.h"
#include "engine/canvas/Image.h"
#include "engine/scene/LiveComponents.h"
#include "engine/scene/RectTransform.h"
#include "engine/templates/Fields.h"
#include "engine/widgets/ScrollView.h"
#include "frontend/carousel/CarouselScroller.h"
#include "frontend/carousel/LimitedTimeEventList.h"
#include "frontend/carousel/tables/EventCarouselData.h"
#include "ui/framework/lists/ScrollLoopController.h"
#include "ui/framework/screens/UITemplates.h"

COMPONENT(EventCarousel);

void EventCarousel::Describe(Fields& f) {
    Component::Describe(f);
    FIELDS(f, dotTemplate, dotRow, restingColor, currentColor);
}

void EventCarousel::RefreshEventCarousel() {
    if (const Ref<EventCarousel> carousel = FindFirst<EventCarousel>()) carousel->PopulateEventAdvertisement();
}

void EventCarousel::OnEnable() {
    StartRoutine(FollowClock());
}

// Schedules begin with a minute, so a new one is the time to look for what has come. What follows an event that is over
// may be known only a moment later.
Routine EventCarousel::FollowClock() {
    int64_t seenMinute = 0;
    while (true) {
        const int64_t minute = QZUtils::EpochTime() / 60;
        const bool isEventOver = std::ranges::any_of(tiles, [](Tile tile) { return !tile->GetItem().IsEventActive(); });
        if (isEventOver || seenMinute != minute) PopulateEventAdvertisement();
        // Zero matches no current minute, so the pass after an ended event populates once more
        // even if every card is active by then.
        seenMinute = isEventOver ? 0 : minute;
        co_await Seconds(1);
    }
}

void EventCarousel::PopulateEventAdvertisement() {
    // Nothing is lost while disabled: `OnEnable` starts a new `FollowClock`, whose first pass
    // populates.
    if (!IsActiveAndEnabled()) return;
    // Read before the tiles change, because the cell number refers to the old order.
    const Tile centred = ElementAt(tiles, GetComponent<ScrollLoopController>()->GetCentredCell());
    std::vector<Tile> shown;
    for (const LimitedTimeEventItem& item : GetLimitedTimeEventList()) {
        if (const Tile tile = FindOrMakeTile(item)) shown.push_back(tile);
    }
    // Cards are compared by identity. Changed texts are already filled in by `FindOrMakeTile`, so
    // an equal list needs no new placing, which would interrupt a glide.
    if (shown == tiles) return;
    for (const Tile tile : tiles) {
        if (std::ranges::count(shown, tile) == 0) Destroy(tile->GetObject());
    }
    tiles = std::move(shown);
    const auto place = std::ranges::find(tiles, centred);
    // If the card in the middle has gone, the first one takes its place.
    PlaceTiles(place == tiles.end() ? 0 : static_cast<int>(place - tiles.begin()));
    ShowDots();
}

EventCarousel::Tile EventCarousel::FindOrMakeTile(const LimitedTimeEventItem& item) {
    const auto known = std::ranges::find_if(tiles, [&](Tile tile) { return tile->GetItem().IsSameEvent(item); });
    if (known != tiles.end()) {
        if ((*known)->GetItem() != item) (*known)->Populate(item);
        return *known;
    }
    using Card = LiveEventAdvertisementTileScript;
    Tile prototype = UITemplates::GetTemplateComponent<Card>(item.cardTemplate);
    if (!prototype) prototype = UITemplates::GetTemplateComponent<Card>(item.EventCarousel->Template);
    // Without either template the event gets no card, and the caller leaves it out.
    if (!prototype) return {};
    const Tile tile = Instantiate(*prototype, GetComponent<ScrollView>()->content->GetObject());
    tile->Populate(item);
    return tile;
}

void EventCarousel::PlaceTiles(int centred) {
    const Ref<ScrollLoopController> loop = GetComponent<ScrollLoopController>();
    const Ref<ScrollView> view = GetComponent<ScrollView>();
    const float pitch = loop->cellSize.x + loop->spacing.x;
    loop->objs.clear();
    for (const Tile tile : tiles) {
        tile->GetRect().SetAnchoredPosition({pitch * static_cast<float>(loop->objs.size()), 0});
        loop->objs.push_back(tile->GetObject());
    }
    loop->Init();
    view->SetEnabled(tiles.size() > 1);
    // Undoes the offset of the centred tile: with a pitch of 320, tile 2 stands at 640 and the
    // content at -640.
    view->content->SetAnchoredPosition({-pitch * static_cast<float>(centred), 0});
    // Comes after the content is placed, since `GlideTo` starts from where the content is.
    GetComponent<CarouselScroller>()->RestartScrollRoutine();
}

// A single card needs none.
void EventCarousel::ShowDots() {
    for (const Ref<Image> dot : std::exchange(dots, {})) Destroy(dot->GetObject());
    for (size_t i = 0; tiles.size() > 1 && i < tiles.size(); ++i) {
        dots.push_back(dotTemplate.Instantiate(dotRow));
        dots.back()->SetColor(restingColor);
    }
    // No cell has this number, so the next `OnLateFrame` colors a dot even if the middle is the
    // same.
    shownCell = -1;
}

void EventCarousel::OnLateFrame() {
    const int centred = GetComponent<ScrollLoopController>()->GetCentredCell();
    if (dots.empty() || centred == shownCell) return;
    if (const Ref<Image> before = ElementAt(dots, shownCell)) before->SetColor(restingColor);
    // When there are dots, there are as many as tiles, so a cell's number is also its dot's.
    dots.at(centred)->SetColor(currentColor);
    shownCell = centred;
}
