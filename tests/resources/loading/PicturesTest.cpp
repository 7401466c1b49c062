#include "engine/app/LowMemory.h"
#include "engine/canvas/CanvasGroup.h"
#include "engine/canvas/Image.h"
#include "engine/canvas/RawImage.h"
#include "engine/graphics/Bitmap.h"
#include "engine/graphics/Material.h"
#include "engine/graphics/Texture.h"
#include "engine/text/Label.h"
#include "resources/ResourceTest.h"
#include "resources/loading/LoadingODLScript.h"
#include "resources/loading/QelMemoryManager.h"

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
    RunFrames(5);
    EXPECT_EQ(GetShown(), "gems/red");
    EXPECT_NEAR(image->GetColor().a, 0.5, 0.1);
    RunFrames(16);
    EXPECT_EQ(image->GetColor().a, 1);
    EXPECT_EQ(CountPlates(), 0u);
    EXPECT_FALSE(resources.IsODLLoading("gems/red", image));
    EXPECT_EQ(Load("gems/red"), 0);
}

TEST_F(PicturesTest, APlaceholderFromTheTemplateDoesNotCountAsLoaded) {
    image = Build(R"({"image": "gems/red", "active": false})")->GetComponent<Image>();
    Load("gems/red");
    RunFrames(2);
    EXPECT_EQ(heard, Names{"gems/red"});
    EXPECT_TRUE(image->IsActiveAndEnabled());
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
    Load("gems/blue");
    image->GetObject().SetActive(false);
    RunSeconds(0.6);
    EXPECT_FALSE(image->GetObject().IsActiveSelf()) << "a tile that is reused without a picture has switched it off";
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

TEST_F(PicturesTest, AReleaseFreesThePicturesThatNothingShows) {
    for (const char* name : {"shown", "inline", "replaced"}) {
        WriteAsset(fmt::format("art/{}.png", name), Bitmap(Int2(8)).ToPng());
    }
    const Ref<Label> label = Build(R"({"label": "<sprite=inline>", "box": [100, 100]})")->GetComponent<Label>();
    ASSERT_FALSE(label->GetMesh().GetQuads().empty());
    const std::weak_ptr inText = Sprite::Find("inline");
    Load("replaced");
    RunFrames(2);
    const std::weak_ptr replaced = image->GetSprite()->MakeTexture();
    Load("shown");
    RunFrames(2);
    const std::weak_ptr shown = image->GetSprite()->MakeTexture();

    QelMemoryManager::Instance()->UnloadUnusedAssetsAsync();
    RunFrames(3);
    EXPECT_TRUE(replaced.expired());
    EXPECT_FALSE(shown.expired());
    EXPECT_FALSE(inText.expired());

    Destroy(image->GetObject());
    RunFrames();
    WorldService<LowMemory>().reported.Raise();
    RunFrames(3);
    EXPECT_TRUE(shown.expired());
}

TEST_F(PicturesTest, AReleaseSparesDrawingsThatLieOnASharedPage) {
    const auto draw = [](const char* name, float side) {
        const SpritePtr sprite = Sprite::Load(name);
        sprite->GetPatch(Vec2(side));
        return std::weak_ptr(sprite);
    };
    const std::weak_ptr small = draw("gems/white", 32);
    // Earlier tests may have drawn a picture of the game smaller, on a shared page.
    WriteAsset("art/large.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="100" height="100"/>)");
    const std::weak_ptr large = draw("large", 1000);
    QelMemoryManager::Instance()->UnloadUnusedAssetsAsync();
    RunFrames(3);
    EXPECT_FALSE(small.expired());
    EXPECT_TRUE(large.expired());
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
