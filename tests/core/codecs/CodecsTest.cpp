/*
 * Checks the codecs by encoding known values, comparing them with fixed results and decoding them
 * back. Malformed input must be refused, by an exception or, for a token of the wrong shape, by a
 * false result.
 */
#include <gmock/gmock.h>

#include "core/codecs/Base64.h"
#include "core/codecs/JsonWebToken.h"
#include "core/codecs/Md5.h"
#include "core/codecs/SwizzleCrypto.h"
#include "core/codecs/XorCrypto.h"
#include "engine/files/Gzip.h"

namespace {

std::string Token(std::string_view header, std::string_view payload) {
    return Base64Url::Encode(header) + "." + Base64Url::Encode(payload) + ".c2ln";
}

TEST(Codecs, Base64) {
    const std::pair<std::string, std::string> cases[] = {{"", ""}, {"f", "Zg=="}, {"fo", "Zm8="}, {"foo", "Zm9v"}};
    for (const auto& [bytes, text] : cases) {
        EXPECT_EQ(Base64::Encode(bytes), text);
        EXPECT_EQ(Base64::Decode(text), bytes);
    }
    // In turn: one padding sign short, one too many, data after padding, and a character outside
    // the alphabet.
    for (const char* text : {"Zg=", "Z===", "Zg=a", "Z!9v"}) EXPECT_ANY_THROW(Base64::Decode(text)) << text;
    // The bits regroup as 62, 63 and 60. The first two are the digits where the URL alphabet
    // differs, and no padding is added.
    EXPECT_EQ(Base64Url::Encode("\xFB\xFF"), "-_8");
    EXPECT_EQ(Base64Url::Decode("-_8"), "\xFB\xFF");
}

TEST(Codecs, WebTokenClaims) {
    JsonWebToken token;
    ASSERT_TRUE(token.Decode(" " + Token(R"({"alg":"RS256","kid":5})", R"({"sub":"ann","iat":60})") + "\n"));
    EXPECT_EQ(token.header.algorithm, "RS256");
    // The header's kid is a number, not a text, so it is left empty instead of failing the decode.
    EXPECT_EQ(token.header.keyID, "");
    EXPECT_EQ(token.payload.subject, "ann");
    EXPECT_EQ(QZUtils::EpochTime(token.payload.issuedAtTime), 60);

    JsonWebToken copy;
    ASSERT_TRUE(copy.Decode(token.ToString()));
    EXPECT_EQ(copy.payload.claims, token.payload.claims);

    // A wrong number of parts, an empty part, padding or a non-URL digit gives false. Well-encoded
    // parts whose JSON has the wrong type throw instead.
    for (const char* text : {"", "a.b", "a.b.c.d", "a..c", "a.b=.c", "a+.b.c"}) EXPECT_FALSE(token.Decode(text));
    EXPECT_ANY_THROW(token.Decode(Token("[]", "{}")));
    EXPECT_ANY_THROW(token.Decode(Token("{}", R"({"iat":1.5})")));
}

TEST(Codecs, XorRepeatsItsMask) {
    const XorCrypto crypto("\x01\x02\x04");
    // '0' is 0x30, so the mask turns it into '1', '2', '4', and the seventh character starts the
    // mask again.
    EXPECT_EQ(crypto.Xor("0000000"), "1241241");
    EXPECT_EQ(crypto.Decrypt(crypto.Encrypt("Grüße")), "Grüße");
    EXPECT_ANY_THROW(XorCrypto(""));
}

TEST(Codecs, SwizzlePutsEachBitWhereTheMapSays) {
    const SwizzleCrypto crypto({63, 30, 29, 28, 27, 26, 25, 24});
    // Bit 0 is mapped to 63, which lands on bit 31 of the result, and bit 1 goes to 30. Shifted
    // down by 24 they are bits 7 and 6.
    EXPECT_EQ(crypto.Encrypt(0b11) >> 24, 0b1100'0000u);
    EXPECT_EQ(crypto.DecryptByte(crypto.Encrypt(0xA7)), 0xA7);
}

TEST(Codecs, GzipRefusesACutStream) {
    for (const std::string& text : {std::string(), std::string(100'000, 'x')}) {
        const std::string gzip = Zip(text);
        EXPECT_TRUE(gzip.starts_with("\x1F\x8B"));
        EXPECT_EQ(Unzip(gzip), text);
        // Even the empty text has a header and trailer, so losing the last byte must be noticed
        // there too.
        EXPECT_ANY_THROW(Unzip(gzip.substr(0, gzip.size() - 1)));
    }
}

TEST(Codecs, Md5KeepsLeadingZeros) {
    EXPECT_EQ(Md5Sum("a"), "0cc175b9c0f1b6a831c399e269772661");
}

}  // namespace
