/*
 * Packs files into archives in memory and reads them back, then feeds the reader cut, foreign and
 * damaged bytes. Unusable archives must be refused by the constructor, before a caller can read
 * any entry.
 */
#include "core/codecs/ZipArchive.h"

#include <gmock/gmock.h>

namespace {

using testing::ElementsAre;

const std::string longText(5000, 'x');

TEST(ZipArchive, GivesBackWhatWasPacked) {
    // The explicit length keeps the two bytes; without it the leading zero would end the text.
    const ZipArchive::Files files{{"b/empty.json", ""}, {"a.json", longText}, {"größe", std::string("\0\1", 2)}};
    const ZipArchive archive(ZipArchive::Pack(files));

    EXPECT_THAT(archive.GetNames(), ElementsAre("a.json", "b/empty.json", "größe"));
    for (const auto& [name, bytes] : files) EXPECT_EQ(archive.Read(name), bytes) << name;
    // Names are case-sensitive, and an unknown one gives no value instead of throwing.
    EXPECT_EQ(archive.Read("A.json"), std::nullopt);
    EXPECT_THAT(ZipArchive(ZipArchive::Pack({})).GetNames(), ElementsAre());
}

TEST(ZipArchive, RefusesWhatIsNoWholeArchiveOrLeadsOutOfItsFolder) {
    const std::string good = ZipArchive::Pack({{"a.json", longText}});
    const std::pair<const char*, std::string> cases[] = {
        {"nothing", ""},
        {"rubbish", "<html>The server is having a lie-down.</html>"},
        {"first half", good.substr(0, good.size() / 2)},
        {"second half", good.substr(good.size() / 2)},
        {"upwards", ZipArchive::Pack({{"../a.json", "1"}})},
        {"down and up", ZipArchive::Pack({{"a.json", "1"}, {"b/../../c.json", "1"}})},
        {"absolute", ZipArchive::Pack({{"/etc/a.json", "1"}})},
        {"backslashes", ZipArchive::Pack({{"..\\a.json", "1"}})},
    };
    // One bad name condemns the whole archive, even beside a good a.json. "b/../../c.json" goes
    // down one folder and up two, so it ends outside.
    for (const auto& [name, bytes] : cases) EXPECT_THROW(ZipArchive{bytes}, std::runtime_error) << name;
}

TEST(ZipArchive, NoChangedByteGivesOtherContent) {
    const std::string good = ZipArchive::Pack({{"a.json", "[1, 2, 3]"}, {"b.json", longText}});
    for (size_t i = 0; i < good.size(); ++i) {
        std::string damaged = good;
        // Flips a single bit, so the byte is sure to differ: '1' (0x31) becomes '!' (0x21).
        damaged[i] ^= 0x10;
        try {
            const ZipArchive archive(damaged);
            // Damage may get past the constructor. If Verify accepts the archive as well, both
            // files must still read back unchanged.
            archive.Verify();
            EXPECT_EQ(archive.Read("a.json"), "[1, 2, 3]") << i;
            EXPECT_EQ(archive.Read("b.json"), longText) << i;
        } catch (const std::runtime_error&) {
            // Refusing it is as good.
        }
    }
}

}  // namespace
