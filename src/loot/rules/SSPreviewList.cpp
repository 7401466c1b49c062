/*
 * Builds the lists of superstars to advertise, where an entry joins a preview row with a skin from
 * a gacha event, if there is one. GetAdvertised takes a whole set of rows from the table, or three
 * configured wrestlers during the tutorial, and drops entries without a form. GetFeatured starts
 * from an event's featured posters instead, generates the rows and borrows the sales texts of a
 * matching advert.
 */
#include "loot/rules/SSPreviewList.h"

#include "core/params/MiscParams.h"
#include "core/text/QelLocalization.h"
#include "core/time/ServerClock.h"
#include "core/util/Strings.h"
#include "loot/tables/GachaEventData.h"
#include "loot/tables/GachaWeightTable.h"
#include "superstars/rules/WrestlerItem.h"
#include "superstars/tables/PosterData.h"
#include "superstars/tables/WrestlerData.h"
#include "superstars/tables/looks/SkinData.h"
#include "superstars/tables/looks/SkinVisualData.h"

namespace {

/// Returns the event that a deep link such as "dat.action.gacha/PremiumGacha" leads to, or null.
const GachaEventData* FindEvent(const SSPreviewData& row) {
    const std::vector<std::string> parts = Split(row.DeeplinkUri, '/');
    // A link without a slash has no second part and so leads to no event.
    return parts.size() > 1 ? GachaEventDataManager::Instance().GetData(parts[1], AllowNull) : nullptr;
}

const SkinData* FindSkin(const GachaEventData* event, std::string_view groupId) {
    if (!event || !event->WeightTable) return nullptr;
    // The first match wins, even if the table can give several skins for the group.
    for (const RewardEntry& reward : event->WeightTable->AllPossibleRewards) {
        const SkinData* skin = reward.ItemRewarded.Skin;
        if (skin && skin->SSGroupID == groupId) return skin;
    }
    return nullptr;
}

/// Finds what is said about a superstar now.
const SSPreviewData* FindAdvert(std::string_view groupId) {
    const std::vector<const SSPreviewData*> running = SSPreviewDataManager::Instance().GetActivePreviewData();
    return SSPreviewDataManager::Instance().Find([&](const SSPreviewData& row) {
        // Rows of the default set count at any time, others only while a row of their set is
        // active.
        const bool isShown =
            row.SetID == SSPreviewData::defaultSet || std::ranges::count(running, row.SetID, &SSPreviewData::SetID) > 0;
        return row.WrestlerGroupID == groupId && isShown;
    });
}

std::vector<SSPreviewEntry> MakeSet(std::string_view setId) {
    std::vector<SSPreviewEntry> entries;
    for (const SSPreviewData* row : SSPreviewDataManager::Instance().GetDatabase()) {
        if (row->SetID == setId) entries.push_back({*row, FindSkin(FindEvent(*row), row->WrestlerGroupID)});
    }
    return entries;
}

std::vector<SSPreviewEntry> MakeRunningSet() {
    // The first active row outside the default set decides, and its whole set is taken, including
    // rows that are not active themselves. The default set is the fallback.
    for (const SSPreviewData* row : SSPreviewDataManager::Instance().GetActivePreviewData()) {
        if (row->SetID != SSPreviewData::defaultSet) return MakeSet(row->SetID);
    }
    return MakeSet(SSPreviewData::defaultSet);
}

std::vector<SSPreviewEntry> MakeTutorialList() {
    std::vector<SSPreviewEntry> entries;
    const std::pair<std::string_view, int> shown[] = {
        {MiscParams::FtueCharacter1(), 2}, {MiscParams::FtueCharacter2(), 2}, {MiscParams::FtueCharacter3(), 3}};
    for (const auto& [wrestlerId, stars] : shown) {
        const WrestlerData* form = WrestlerDataManager::Instance().GetData(wrestlerId, AllowNull);
        if (!form) continue;
        // The generated row's stars are overwritten, so FindForm later looks for the group's form
        // of 2 or 3 stars, which need not be the form that the parameter names.
        entries.push_back({SSPreviewData::GeneratePreviewDataFromSSID(*form)});
        entries.back().row.Stars = stars;
    }
    return entries;
}

}  // namespace

const WrestlerData* SSPreviewEntry::FindForm() const {
    for (const WrestlerData* form : WrestlerDataManager::Instance().GetDatabase()) {
        // With 0 stars any rarity fits and the group's first form in table order is returned; with
        // 3, only a form of rarity 3 fits.
        if (form->SSGroupID == row.WrestlerGroupID && (row.Stars == 0 || form->Rarity == row.Stars)) return form;
    }
    return nullptr;
}

std::shared_ptr<WrestlerItem> SSPreviewEntry::MakeWrestler() const {
    // Needs an entry for which FindForm gives a form, as those from GetAdvertised do.
    const auto wrestler = std::make_shared<WrestlerItem>(*FindForm());
    if (skin) wrestler->EquipSkin(skin->SkinVisual->ID);
    return wrestler;
}

std::string SSPreviewEntry::GetSalesText() const {
    std::string joined;
    for (const std::string& key : {row.SalesText1, row.SalesText2, row.SalesText3}) {
        // The line break is added only after earlier text, so an empty second key leaves a single
        // break between the first and third texts.
        if (!key.empty()) joined += (joined.empty() ? "" : "\n") + QelLocalization::Get(key);
    }
    return joined;
}

std::vector<SSPreviewEntry> SSPreviewList::GetAdvertised(bool isTutorialComplete) {
    std::vector<SSPreviewEntry> entries = isTutorialComplete ? MakeRunningSet() : MakeTutorialList();
    std::erase_if(entries, [](const SSPreviewEntry& entry) { return !entry.FindForm(); });
    return entries;
}

std::vector<SSPreviewEntry> SSPreviewList::GetFeatured(const GachaEventData& event) {
    std::vector<SSPreviewEntry> entries;
    for (int i = 0; i < event.GetFeaturedItemCount(); ++i) {
        const GachaFeaturedItem featured = *event.GetFeaturedItem(i);
        const PosterData* poster = featured.item.Poster;
        // Anything but a poster that recruits a superstar is passed over, so the list can be
        // shorter than the event's.
        if (!poster || !poster->WrestlerToRecruit) continue;
        const WrestlerData& form = *poster->WrestlerToRecruit;
        SSPreviewEntry& entry = entries.emplace_back();
        entry.row = SSPreviewData::GeneratePreviewDataFromSSID(form);
        entry.skin = FindSkin(&event, form.SSGroupID);
        entry.features = featured.feature_list;
        const SSPreviewData* advert = FindAdvert(form.SSGroupID);
        // Without an advert the entry stays in the list with the texts of its generated row.
        if (!advert) continue;
        entry.row.SalesText1 = advert->SalesText1;
        entry.row.SalesText2 = advert->SalesText2;
        entry.row.SalesText3 = advert->SalesText3;
    }
    return entries;
}
