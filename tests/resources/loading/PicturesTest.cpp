#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "resources/ResourceTest.h"
#include "resources/loading/LoadingODLScript.h"

namespace {

class PicturesTest : public ResourceTest {
protected:
    int Load(std::string path) { return resources.LoadOnDemandLooseTextureToImage(path, image, {.loaded = Listen()}); }
    std::string GetShown() const { return image->IsEnabled() ? image->GetSprite()->GetName() : "nothing"; }
    static size_t CountPlates() { return FindAll<LoadingODLScript>().size(); }

    Ref<Image> image = Build(R"({"image": "", "box": [100, 100]})")->GetComponent<Image>();
};

TEST_F(PicturesTest, APictureFadesInWhileTheGameIsPaused) {
    const Hold pause = World::GetClock().HoldTimeScale(0);
    Load("gems/red");
    EXPECT_EQ(GetShown(), "nothing");
    EXPECT_TRUE(resources.IsODLLoading("gems/red", image));
    RunFrames(16);
    EXPECT_EQ(GetShown(), "gems/red");
    EXPECT_NEAR(image->GetColor().a, 0.5, 0.05);
    RunFrames(16);
    EXPECT_EQ(image->GetColor().a, 1);
    EXPECT_EQ(CountPlates(), 0u);
    EXPECT_FALSE(resources.IsODLLoading("gems/red", image));
    EXPECT_EQ(Load("gems/red"), 0);
}

TEST_F(PicturesTest, AReusedImageEndsWithTheLastRequest) {
    const std::tuple<const char*, Names, const char*> cases[] = {
        {"gems/red", {"gems/blue", "gems/red"}, "gems/red"},
        {"gems/red", {"gems/blue", "gems/green"}, "gems/green"},
        {"shapes/star-empty", {"shapes/star"}, "shapes/star"},
        {"gems/red", {"gems/missing"}, "nothing"},
        {"gems/missing", {"gems/red"}, "gems/red"},
    };
    for (const auto& [before, requests, shown] : cases) {
        Load(before);
        RunFrames(5);
        heard.clear();
        for (const std::string& path : requests) Load(path);
        EXPECT_EQ(CountPlates(), 1u);
        RunSeconds(0.6);
        EXPECT_EQ(GetShown(), shown);
        EXPECT_EQ(image->GetColor().a, 1);
        EXPECT_EQ(heard.size(), 1u);
        EXPECT_EQ(CountPlates(), 0u);
    }
}

TEST_F(PicturesTest, AnInterruptedFadeLeavesTheNextPictureOpaque) {
    Load("gems/red");
    RunFrames(5);
    resources.LoadOnDemandLooseTextureToImage("gems/blue", image, {.fadeInTime = 0});
    RunFrames(2);
    EXPECT_EQ(GetShown(), "gems/blue");
    EXPECT_EQ(image->GetColor().a, 1);
}

TEST_F(PicturesTest, TheWaitingPlateShowsLateAndGoesHoweverTheLoadEnds) {
    FakeBundleSource& server = AddServer();
    const std::function<void()> endings[] = {
        [&] { resources.RemoveOdlLoadingIcon(image); },
        [&] { resources.ForceStopAllResourceRoutines(true); },
        [&] { server.downloads.clear(); },
        [&] { server.FinishDownloads(Outcome::Failed); },
    };
    for (const auto& end : endings) {
        Load("gems/missing");
        const Ref<CanvasGroup> plate = image->GetComponentInChildren<CanvasGroup>();
        RunSeconds(0.4);
        EXPECT_EQ(plate->GetAlpha(), 0);
        RunSeconds(0.3);
        EXPECT_EQ(plate->GetAlpha(), 1);
        end();
        RunSeconds(0.2);
        EXPECT_FALSE(plate);
        EXPECT_FALSE(resources.IsODLLoading("gems/missing", image));
    }
    EXPECT_EQ(heard, (Names{"none", "none"}));
}

TEST_F(PicturesTest, TheCallerHearsOfThePictureEvenWithoutAnImage) {
    Load("gems/red");
    Destroy(image->GetObject());
    Load("gems/blue");
    RunFrames(2);
    EXPECT_EQ(heard, (Names{"gems/red", "gems/blue"}));
}

TEST_F(PicturesTest, TemplatesRawImagesAndMaterialsGetPicturesToo) {
    image = Build(R"({"image": "", "class": "OdlImage", "odlPath": "gems/green"})")->GetComponent<Image>();
    const Ref<RawImage> raw = SceneObject::Create("Raw")->AddComponent<RawImage>();
    const auto material = std::make_shared<Material>(nullptr);
    resources.LoadOnDemandLooseTextureResourceToRawImage("gems/red", raw);
    resources.LoadOnDemandLooseTextureToMaterial("shapes/medal", material);
    RunFrames(3);
    EXPECT_EQ(GetShown(), "gems/green");
    EXPECT_EQ(raw->GetTexture()->GetSize(), Int2(256));
    EXPECT_EQ(material->Get<std::shared_ptr<Texture>>("mainTexture")->GetSize(), Int2(192));
}

}  // namespace
