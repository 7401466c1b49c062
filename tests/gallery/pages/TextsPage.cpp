#include <fmt/chrono.h>

#include "core/language/Language.h"
#include "core/loading/LoadingManager.h"
#include "core/params/MiscParams.h"
#include "core/tables/ContentFolder.h"
#include "core/text/LocalizationData.h"
#include "core/text/ProfanityFilterData.h"
#include "core/text/QelLocalization.h"
#include "core/text/TextFormat.h"
#include "core/time/ServerClock.h"
#include "engine/canvas/Image.h"
#include "engine/files/Assets.h"
#include "engine/templates/Fields.h"
#include "engine/text/Label.h"
#include "engine/widgets/Toggle.h"

namespace {

enum class Mishap { None, BrokenRow, MissingTable };
ENUM_NAMES(Mishap, None, BrokenRow, MissingTable);

struct SampleData : LoadableData {
    std::string name;
    int damage = 0;

    void Populate(const JsonObject& row) override {
        ID = QZUtils::LoadString(row, "ID");
        name = QZUtils::LoadString(row, "Name");
        damage = QZUtils::LoadInt(row, "Damage");
    }
};

/// The table to which the page's mishaps happen.
struct SampleDataManager : DataManager<SampleDataManager, SampleData> {
    SampleDataManager() : DataManager("db_Samples.json", {.required = true}) {}
    bool IsWanted() const override;
};
TABLE(SampleDataManager);

/// The demo content, with the gallery's own texts and sample table.
class GallerySource : public TableSource {
public:
    explicit GallerySource(Mishap mishap) : mishap(mishap) {}

    std::optional<std::string> ReadTable(std::string_view fileName) const override {
        if (fileName == SampleDataManager::Instance().GetFileName()) return ReadSamples(fileName);
        if (fileName == LocalizationDataManager::Instance().GetFileName()) return ReadFromBoth(fileName);
        return demo.ReadTable(fileName);
    }

private:
    std::optional<std::string> ReadSamples(std::string_view fileName) const {
        if (mishap == Mishap::MissingTable) return std::nullopt;
        const std::string text = own.ReadTable(fileName).value();
        return mishap == Mishap::BrokenRow ? ReplaceAll(text, "80", "lots") : text;
    }

    std::string ReadFromBoth(std::string_view fileName) const {
        JsonArray rows;
        for (const ContentFolder& folder : {demo, own}) {
            const JsonValue sheets = ParseJson(folder.ReadTable(fileName).value()).value();
            rows.insert(rows.end(), sheets.as_array().begin(), sheets.as_array().end());
        }
        return WriteJson(rows);
    }

    Mishap mishap;
    ContentFolder demo = ContentFolder::Demo();
    ContentFolder own{Assets::GetProjectFolder() / "tests/gallery/content"};
};

}  // namespace

/// Loads the tables, well and badly, and shows amounts and times in the language that is chosen.
class TextsPage : public Component {
public:
    void Describe(Fields& f) override {
        Component::Describe(f);
        FIELDS(f, loader, languageTabs, prize, shortPrize, price, place, offer, refill, refillDate, chat);
        FIELDS(f, progressBar, progress, report, errorPopup, errorTitle, errorBody, errorButton);
        ACTIONS(f, OnLanguageTab, OnClickLoad, ChangedLanguage);
    }

    void OnCreate() override {
        loader->dataFailed.Connect(this, &TextsPage::ShowDataError);
        loader->LoadOneDirect(LocalizationDataManager::Instance(), std::make_shared<GallerySource>(Mishap::None));
    }

    void OnFirstFrame() override {
        for (size_t i = 0; i < languageTabs.size(); ++i) {
            if (languages.at(i) == Language::CurrentLanguage()) languageTabs[i]->SetOnWithoutNotify(true);
        }
        OnClickLoad(Mishap::None);
        StartRoutine(CountDown());
    }

private:
    static constexpr std::array languages = {LanguageCode::EN, LanguageCode::DE, LanguageCode::JA};

    void OnLanguageTab(int index) {
        if (languageTabs.at(index)->IsOn()) Language::SwitchLanguage(languages.at(index));
    }

    void OnClickLoad(Mishap mishap) {
        loading.Stop();
        loading = StartRoutine(Load(mishap));
    }

    void ChangedLanguage() {
        if (loader->IsBusy()) return;  // The texts arrive before the other tables; `Load` calls this again.
        constexpr int coins = 1'234'567;
        prize->SetText(QelLocalization::GetFormattedNumber(coins));
        shortPrize->SetText(EngineUtils::FormatTruncateLargeNum(coins));
        price->SetText(EngineUtils::FormatPriceFraction(20'000, 12'345));
        place->SetText(QelLocalization::GetOrdinalNumber(22));
        chat->SetText(ProfanityFilterDataManager::Instance().ReplaceProfanity(QelLocalization::Get("!!GALLERY_TAUNT")));
        ShowTimes();
        ShowReport();
    }

    Routine Load(Mishap mishap) {
        errorPopup->SetActive(false);
        errors.clear();
        const Hold ownLog = CollectErrors();
        Tables::UnloadAll();
        loader->LoadAll(std::make_shared<GallerySource>(mishap));
        while (loader->IsBusy()) {
            co_await NextFrame();
            ShowProgress();
        }
        ChangedLanguage();
    }

    /// The mishaps are meant, so what the log says of the sample table goes to the page and not to the terminal.
    Hold CollectErrors() {
        const Log::Sink terminal = Log::Redirect([](Log::Level, std::string_view) {});
        Log::Redirect([this, terminal](Log::Level level, std::string_view line) {
            if (!line.starts_with(SampleDataManager::Instance().GetFileName())) return terminal(level, line);
            errors += line;
        });
        return Hold([terminal] { Log::Redirect(terminal); });
    }

    Routine CountDown() {
        while (true) {
            co_await RealSeconds(1);
            ShowTimes();
        }
    }

    void ShowTimes() {
        const int64_t now = QZUtils::EpochTime();
        constexpr int64_t offerSeconds = 3600;
        const std::string offerLeft = QZUtils::DurationToString(offerSeconds - now % offerSeconds);
        offer->SetText(ReplaceAll(QelLocalization::Get("!!TIMER_COUNTDOWN"), "<timer>", offerLeft));
        if (!MiscParams::Instance().IsLoaded()) return;
        const DateTime restoreDate = MiscParams::FightCardTicketRestoreDate();
        refill->SetText(EngineUtils::FormatSecondsToHMS(QZUtils::EpochTime(restoreDate) - now));
        const auto wallClock = std::chrono::floor<std::chrono::seconds>(QZUtils::ToLocalTime(restoreDate));
        refillDate->SetText(fmt::format("{:%Y-%m-%d  %H:%M}", fmt::gmtime(wallClock.time_since_epoch().count())));
    }

    void ShowProgress() {
        const int count = loader->GetLoadProgress();
        const int total = loader->GetTotalLoadProgress();
        progressBar->SetFillAmount(static_cast<float>(count) / static_cast<float>(total));
        progress->SetText(fmt::format("{} / {} · {}", count, total, loader->GetCurrentLoadingJson()));
    }

    void ShowReport() {
        std::string rows;
        for (const SampleData* row : SampleDataManager::Instance().GetDatabase()) {
            rows += fmt::format("{}{} {}", rows.empty() ? "" : ", ", row->name, row->damage);
        }
        const std::string loaded = ReplaceAll(QelLocalization::Get("!!GALLERY_LOADED"), "<rows>", rows);
        report->SetText(errors.empty() ? loaded : fmt::format("{}\n<color=gold>{}</color>", loaded, errors));
    }

    void ShowDataError(const DataError& error) {
        errorTitle->SetText(error.title);
        errorBody->SetText(error.body);
        errorButton->GetComponentInChildren<Label>()->SetText(error.button);
        errorPopup->SetActive(true);
    }

    Ref<LoadingManager> loader;
    std::vector<Ref<Toggle>> languageTabs;
    Ref<Label> prize, shortPrize, price, place, offer, refill, refillDate, chat;
    Ref<Image> progressBar;
    Ref<Label> progress, report, errorTitle, errorBody;
    Ref<SceneObject> errorPopup, errorButton;

    RoutineHandle loading;
    std::string errors;
};
COMPONENT(TextsPage);

bool SampleDataManager::IsWanted() const {
    return static_cast<bool>(FindFirst<TextsPage>());
}
