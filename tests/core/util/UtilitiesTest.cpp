#include <gmock/gmock.h>

#include "core/util/HSVColorUtility.h"
#include "core/util/QelDictionary.h"
#include "core/util/QelRandom.h"
#include "core/util/Strings.h"
#include "core/util/XmlBypass.h"
#include "engine/base/Math.h"

using testing::ElementsAre;

namespace {

MATCHER_P(IsNear, expected, "") {
    const Vec4 actual(arg.r, arg.g, arg.b, arg.a);
    *result_listener << fmt::format("{} {} {} {}", arg.r, arg.g, arg.b, arg.a);
    return glm::distance(actual, expected) < 1e-4f;
}

TEST(HSVColorUtility, ConversionIsUndoneAllAroundTheWheel) {
    for (const Color& color : {Color{0.4f, 0.4f, 0.4f}, Color{1, 1, 0}, Color{0.9f, 0.2f, 0.5f},
                               Color{0.1f, 0.8f, 0.3f}, Color{0.3f, 0.2f, 0.7f}, Color::Black()}) {
        EXPECT_THAT(HSVColorUtility::HSVToRGB(HSVColorUtility::RGBToHSV(color)),
                    IsNear(Vec4(color.r, color.g, color.b, 1)));
    }
    EXPECT_FLOAT_EQ(HSVColorUtility::RGBToHSV({1, 1, 0}).hue, 1.0f / 6);
}

TEST(HSVColorUtility, AdjustmentsKeepOpacity) {
    const Color darkRed{0.5f, 0, 0, 0.3f};
    EXPECT_THAT(HSVColorUtility::AdjustLumHSV(darkRed, 1.5f), IsNear(Vec4(0.75f, 0, 0, 0.3f)));
    EXPECT_THAT(HSVColorUtility::AdjustSatHSV(darkRed, 0.5f), IsNear(Vec4(0.5f, 0.25f, 0.25f, 0.3f)));
    EXPECT_THAT(HSVColorUtility::PopLumHSV(darkRed, 0.75f, true), IsNear(Vec4(1, 0.25f, 0.25f, 0.3f)));
    EXPECT_THAT(HSVColorUtility::OffsetHue(darkRed, -1.0f / 3), IsNear(Vec4(0, 0, 0.5f, 0.3f)));
    EXPECT_THAT(HSVColorUtility::ColorMatchOnGrayTexture(darkRed, 0.625f), IsNear(Vec4(0.8f, 0, 0, 0.3f)));
    EXPECT_THAT(HSVColorUtility::MixColorHueSat(darkRed, {0, 1, 0}), IsNear(Vec4(0, 0.5f, 0, 0.3f)));
}

TEST(QelRandom, SeedRepeatsTheRollsAndBothEndsOccur) {
    const auto roll = [] {
        QelRandom::SetSeed(7);
        std::vector<int> rolls(200);
        std::ranges::generate(rolls, [] { return QelRandom::GetValue(-1, 2); });
        return rolls;
    };
    const std::vector<int> rolls = roll();
    EXPECT_EQ(rolls, roll());
    EXPECT_THAT(std::set(rolls.begin(), rolls.end()), ElementsAre(-1, 0, 1, 2));
    EXPECT_ANY_THROW(QelRandom::GetRandomIndex(0));
}

TEST(Strings, WordsAndScripts) {
    std::string_view text = " abc  def ghi";
    EXPECT_EQ(TakeFirstWord(text, " "), "abc");
    EXPECT_EQ(text, "def ghi");
    EXPECT_EQ(ReplaceAll("aXa", "a", "aa"), "aaXaa");
    EXPECT_FALSE(IsASCII("Zoë"));
    EXPECT_TRUE(IsLetterOrDigit("Zoë力7"));
    EXPECT_FALSE(IsLetterOrDigit("Zoë!"));
}

TEST(QelDictionary, KeepsOrderAndKnowsASuccessfulReply) {
    QelDictionary reply = QelDictionary::FromReply({{"ERROR_ID", "3"}, {"ERROR_MSG", 1}, {"count", "12abc"}});
    EXPECT_FALSE(reply.IsValid());
    EXPECT_TRUE(reply.ContainsKey("ERROR_MSG") && !reply.GetValue("ERROR_MSG"));
    EXPECT_EQ(reply.GetValueAsInt("count"), 0);

    reply.SetValue("ERROR_ID", 0);
    reply.SetValue("count", 1.5f);
    EXPECT_TRUE(reply.IsValid());
    EXPECT_EQ(reply.GetValue("count"), "1.5000000000000000");
}

TEST(XmlBypass, FallbackServesBadTextButNotAMissingNode) {
    const pugi::xml_document xml = XmlBypass::ParseString("<a>Yes</a><b>2</b><c>may<i>be</i></c>");
    EXPECT_TRUE(XmlBypass::GetBoolean(xml.child("a"), false) && XmlBypass::GetBoolean(xml.child("b"), false));
    EXPECT_EQ(XmlBypass::GetString(xml.child("c")), "maybe");
    EXPECT_EQ(XmlBypass::GetInt(xml.child("c"), 7), 7);
    EXPECT_EQ(XmlBypass::GetInt(xml.child("d"), 7), 0);
}

}  // namespace
