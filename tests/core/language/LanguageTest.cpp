/*
 * Checks the path of a text from its language sheet to the screen, and what a change of language
 * does on the way. Most tests load sheets or switch the language and then look up a key, a picture
 * or a number format. Broken sheets and languages that cannot be used must leave the rest working.
 * The chosen language is shared state, so the fixture sets it before every test.
 */
#include "core/language/Language.h"

#include "core/tables/ContentFolder.h"
#include "core/text/LanguageSheets.h"
#include "core/text/LocalizationData.h"
#include "core/text/QelLocalization.h"
#include "engine/canvas/Image.h"
#include "engine/files/Assets.h"
#include "engine/files/AtomicFile.h"
#include "engine/files/TemporaryFolder.h"
#include "engine/templates/Fields.h"
#include "engine/text/TextLanguage.h"
#include "support/LogCapture.h"
#include "support/SceneTest.h"
#include "support/TextTables.h"

using enum LanguageCode;
using testing::ElementsAre;

namespace {

class LanguageTest : public SceneTest {
protected:
    // Expected texts are English unless a test switches, whatever language the test before it left
    // behind.
    LanguageTest() { Language::SwitchLanguage(EN); }

    static void LoadSheets(std::initializer_list<std::pair<const char*, const char*>> sheets) {
        JsonArray rows;
        for (const auto& [id, xml] : sheets) rows.push_back({{"ID", id}, {"XMLString", xml}});
        LocalizationDataManager::Instance().LoadText(WriteJson(rows));
    }

    TextTables cleanUp;
};

TEST_F(LanguageTest, LaterSheetsWinAndABrokenOneCostsOnlyItself) {
    const LogCapture log;
    LoadSheets({{"EN_Broken", R"(<a><entry name="!!LOST">lost</a>)"},
                {"EN_Shop", R"(<a><b><entry id="!!BUY"> &amp;lt;b&amp;gt;Buy </entry></b></a>)"},
                {"EN_Main", R"(<a><entry name="!!BUY">Get</entry><entry name="!!SELL">Sell</entry></a>)"},
                {"EN_GB_Main", R"(<a><entry name="!!SELL">Flog</entry></a>)"}});

    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("EN_Broken")));
    // Both sheets have this key, and EN_Shop wins although its row comes first. Its text is
    // unescaped twice, from &amp;lt; to &lt; to <, and trimmed.
    EXPECT_EQ(QelLocalization::Get("!!BUY"), "<b>Buy");
    // The EN_GB sheet has no say while the language is EN, or this would be "Flog".
    EXPECT_EQ(QelLocalization::Get("!!SELL"), "Sell");
    // None of the sheets loaded above has this key, so its text comes from elsewhere.
    EXPECT_EQ(QelLocalization::Get("!!LOADING"), "Loading");
    // An unknown key is shown as it is, unless the caller gives a fallback.
    EXPECT_EQ(QelLocalization::Get("!!LOST"), "!!LOST");
    EXPECT_EQ(QelLocalization::Get("!!LOST", "fallback"), "fallback");
}

TEST_F(LanguageTest, FaultsInASheetAreReportedAndStopNothing) {
    const LogCapture log;
    std::string deep;
    // First all opening tags, then all closing ones: well-formed, but nested 60,000 deep, which
    // could exhaust the stack of a reader that calls itself for each level.
    for (const char* tag : {"<entry>", "</entry>"}) {
        for (int i = 0; i < 60'000; ++i) deep += tag;
    }
    LoadSheets({{"EN_Deep", deep.c_str()},
                {"EN_Tags", R"(<a><entry name="!!WIN">Win <b>5</b> gems</entry></a>)"},
                {"DE_Latin",
                 "<a><entry name='!!WIN'>Gl\xFC"
                 "ck</entry></a>"}});
    // The tag inside the "!!WIN" entry is reported, yet its text is kept without the markup. The
    // German sheet adds no error.
    EXPECT_THAT(log.errors, ElementsAre(testing::HasSubstr("EN_Deep"), testing::HasSubstr("!!WIN")));
    EXPECT_EQ(QelLocalization::Get("!!WIN"), "Win 5 gems");
}

struct Flag : Component {
    // Nothing else here connects the component, so being listed as an action is what lets the
    // switch reach it.
    void Describe(Fields& f) override { ACTIONS(f, ChangedLanguage); }
    void ChangedLanguage(LanguageCode code) { heard.push_back(code); }
    std::vector<LanguageCode> heard;
};

TEST_F(LanguageTest, SwitchReachesLabelsAndComponentsUnlessRefused) {
    const auto flag = SceneObject::Create("Flag")->AddComponent<Flag>();
    const QelLocalizedString text("!!LOADING");
    EXPECT_EQ(text.GetLocalized(), "Loading");

    EXPECT_TRUE(Language::SwitchLanguage(JA));
    // A refused switch must leave no mark: the component hears of JA alone, and the code stays
    // "ja".
    EXPECT_FALSE(Language::SwitchLanguage(ZU));

    EXPECT_THAT(flag->heard, ElementsAre(JA));
    EXPECT_EQ(WorldService<TextLanguage>().GetCode(), "ja");
    EXPECT_EQ(WorldService<TextLanguage>().Translate("!!LOADING"), "読み込み中");
    // The string keeps the English text it gave before the switch, while a new lookup gives the
    // Japanese one.
    EXPECT_EQ(text.GetLocalized(), "Loading");
}

TEST_F(LanguageTest, LetteredPictureFollowsWhereTheLanguageHasItsOwn) {
    const TemporaryFolder folder;
    ASSERT_TRUE(WriteFileAtomically(folder.GetPath() / "art/localized/DE/logo.svg", Assets::ReadText("art/logo.svg")));
    // Declared after the folder, so the root is released before the folder is removed.
    const Hold root = Assets::AddRoot(folder.GetPath());
    const auto image = Build(R"({"image": "logo", "class": "LocalizedAsset"})")->GetComponent<Image>();

    Language::SwitchLanguage(DE);
    EXPECT_EQ(image->GetShownSprite()->GetName(), "localized/DE/logo");
    // There is no Japanese picture, so the plain one has to come back instead of the German one
    // staying.
    Language::SwitchLanguage(JA);
    EXPECT_EQ(image->GetShownSprite()->GetName(), "logo");
}

TEST_F(LanguageTest, StartUpTakesTheFirstWishThatCanBeMet) {
    // The order of the wishes decides, not that of the languages on offer: FR is not there, so JA
    // wins over EN. A wish for EN is also met by EN_GB, and if nothing fits, the first language on
    // offer is taken.
    EXPECT_EQ(Language::FindBestMatch({FR, JA, EN}, {DE, EN, JA}), JA);
    EXPECT_EQ(Language::FindBestMatch({EN, DE}, {DE, EN_GB}), EN_GB);
    EXPECT_EQ(Language::FindBestMatch({FR}, {DE, JA}), DE);
    // Codes are read regardless of case, "nb" counts as NO, and an unknown code falls back to EN.
    EXPECT_EQ(LocalizationSettings::GetLanguageEnum("pt_br"), PT_BR);
    EXPECT_EQ(LocalizationSettings::GetLanguageEnum("nb"), NO);
    EXPECT_EQ(LocalizationSettings::GetLanguageEnum("klingon"), EN);
    // Fixes the numbers behind the codes at compile time, so inserting or reordering a language by
    // mistake stops the build.
    static_assert(int(DE) == 37 && int(JA) == 109 && int(PT_BR) == 148 && int(RU) == 154 && int(ZU) == 204);
}

TEST_F(LanguageTest, OnlyThePlayersOwnChoiceIsRemembered) {
    Language::ChooseLanguage(JA);
    Language::SwitchLanguage(DE);
    EXPECT_FALSE(Language::ChooseLanguage(ZU));
    // Neither the plain switch to DE nor the refused choice of ZU replaces the remembered JA.
    EXPECT_EQ(Language::FindStartLanguage(), JA);
}

TEST_F(LanguageTest, NumbersFollowTheLanguage) {
    // 13 and 111 take "th" despite their last digit, while 1003 takes "rd". German uses the dot
    // both for grouping and as the ordinal sign, and Japanese adds no ending.
    const std::tuple<LanguageCode, int, const char*> cases[] = {
        {EN, 1, "1st"}, {EN, 13, "13th"},       {EN, 22, "22nd"},           {EN, 111, "111th"}, {EN, 1003, "1,003rd"},
        {DE, 1, "1."},  {DE, -1234, "-1.234."}, {JA, 1234567, "1,234,567"}, {JA, -123, "-123"}};
    for (const auto& [language, number, ordinal] : cases) {
        Language::SwitchLanguage(language);
        EXPECT_EQ(QelLocalization::GetOrdinalNumber(number), ordinal);
    }
}

TEST_F(LanguageTest, DemoTextsExistInEveryLanguage) {
    LocalizationDataManager::Instance().Load(ContentFolder::Demo());
    const auto readKeys = [](LanguageCode language) {
        std::set<std::string> keys;
        for (const auto& [key, text] : LanguageSheets::ReadTexts(language, {"Startup"})) keys.insert(key);
        return keys;
    };
    // Without this check the comparison below would also pass if no texts were read at all.
    EXPECT_TRUE(readKeys(EN).contains("!!TIMER_COUNTDOWN"));
    for (const LanguageCode language : Language::GetLanguages()) {
        // Compares whole sets, so a key that exists only in the other language fails as well as a
        // missing one.
        EXPECT_THAT(readKeys(language), testing::ContainerEq(readKeys(EN))) << GetEnumName(language);
    }
}

}  // namespace
