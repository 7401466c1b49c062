#include "frontend/carousel/tables/EventCarouselData.h"

#include "core/time/ServerClock.h"
#include "profile/tables/Cells.h"

TABLE(EventCarouselDataManager);

namespace {

/// Empty pieces keep their places.
std::vector<std::string> LoadPieces(const JsonObject& row, std::string_view column, std::string_view folder = "") {
    const std::string text = Cells::LoadText(row, column);
    if (text.empty()) return {};
    std::vector<std::string> pieces = SplitTrimmed(text, ',');
    for (std::string& piece : pieces) {
        if (!piece.empty()) piece.insert(0, folder);
    }
    return pieces;
}

/// Reads "255,128,0", to which an alpha may be added. With fewer numbers there is no colour.
std::optional<Color> LoadBackgroundColor(const JsonObject& row) {
    const std::vector<std::string> parts = LoadPieces(row, "BGColor");
    if (parts.size() < 3) return std::nullopt;
    const auto channel = [&](size_t index) { return QZUtils::ParseInvariantDefault<float>(parts[index]) / 255; };
    return Color{channel(0), channel(1), channel(2), parts.size() > 3 ? channel(3) : 1};
}

std::vector<RewardEntry> LoadPrizes(const EventCarouselData& data, const JsonObject& row, std::string_view column) {
    std::vector<RewardEntry> prizes;
    for (const std::string& piece : LoadPieces(row, column)) {
        if (auto prize = CreateRewardEntry(data, piece)) prizes.push_back(std::move(*prize));
    }
    return prizes;
}

}  // namespace

void EventCarouselData::Populate(const JsonObject& row) {
    ID = Cells::LoadText(row, "ID");
    Title = Cells::LoadText(row, "Title");
    Description = Cells::LoadText(row, "Tagline");
    Template = Cells::LoadText(row, "PrefabTemplate");
    if (Template.empty()) Template = "frontEnd_live_event_advert";
    MiniTemplate = QZUtils::LoadString(row, "MiniPrefabTemplate", MiniTemplate);
    LinkUri = Cells::LoadText(row, "LinkUri");
    Priority = QZUtils::LoadInt(row, "Priority", lowestPriority);

    Logos = LoadPieces(row, "LogoTex", "UI/Advertisements/");
    BGColor = LoadBackgroundColor(row);
    Textures = LoadPieces(row, "Textures", "wrestlers/");
    ExtraImages = {Cells::LoadPath(row, "ExtraImage1", "UI/"), Cells::LoadPath(row, "ExtraImage2", "UI/")};
    // Only the first is used, and it may begin with the slash.
    const std::string inboxTexture = Split(Cells::LoadText(row, "TexturesForMiniPrefab"), ',').front();
    if (!inboxTexture.empty()) InboxTexture = (inboxTexture.front() == '/' ? "UI" : "UI/") + inboxTexture;
    PrizeSlotOption1 = LoadPrizes(*this, row, "PrizesSlotOption1");
    PrizeSlotOption2 = LoadPrizes(*this, row, "PrizesSlotOption2");
    StarburstText = LoadPieces(row, "StarburstText");
    StarburstNum = LoadPieces(row, "StarburstNum");

    StartDate = QZUtils::TryParseDateTime(Cells::LoadText(row, "StartDate"));
    EndDate = QZUtils::TryParseDateTime(Cells::LoadText(row, "EndDate"));
}

bool EventCarouselData::IsActive() const {
    const DateTime now = QZUtils::ServerTimeUtc();
    return (!StartDate || now >= *StartDate) && (!EndDate || now <= *EndDate);
}

EventCarouselDataManager::EventCarouselDataManager() : DataManager("db_EventCarousel.json") {
    AddRewardTables(*this);
}
