#include "engine/graphics/Bitmap.h"

#include <gmock/gmock.h>

namespace {

constexpr std::string_view redOverHalfBlue = R"(<svg xmlns="http://www.w3.org/2000/svg" width="2" height="4">
    <rect width="2" height="2" fill="#f00"/><rect y="2" width="2" height="2" fill="#00f" opacity=".5"/></svg>)";

TEST(Bitmap, ADrawingIsScaledPremultipliedAndSurvivesAsPng) {
    const Bitmap bitmap = Bitmap::FromSvg(redOverHalfBlue, 3);
    ASSERT_EQ(bitmap.GetSize(), Int2(6, 12));
    EXPECT_EQ(bitmap.At({5, 0}), (Pixel{255, 0, 0, 255}));
    EXPECT_EQ(bitmap.At({0, 11}), (Pixel{0, 0, 128, 128}));
    EXPECT_TRUE(std::ranges::equal(Bitmap::FromPng(bitmap.ToPng()).GetPixels(), bitmap.GetPixels()));
}

TEST(Bitmap, RefusesBrokenData) {
    const std::string png = Bitmap({8, 8}).ToPng();
    EXPECT_ANY_THROW(Bitmap::FromPng(png.substr(0, png.size() / 2)));
    EXPECT_ANY_THROW(Bitmap::FromSvg("<svg"));
    EXPECT_ANY_THROW(Bitmap::FromSvg(redOverHalfBlue, 100000));
    EXPECT_ANY_THROW(Bitmap({8, 8}).Paste(Bitmap({4, 4}), {5, 0}));
}

}  // namespace
