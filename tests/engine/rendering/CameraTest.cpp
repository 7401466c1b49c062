/*
 * Checks that a camera's point conversions match its own matrices and that the layer look-up
 * follows depth, mask and enabled state. The cameras are built from JSON keys, and nothing is
 * painted.
 */
#include "engine/rendering/Camera.h"

#include "support/SceneTest.h"

namespace {

struct CameraTest : SceneTest {
    static Ref<Camera> MakeCamera(std::string_view keys) {
        return Build(fmt::format(R"({{"class": "Camera", {}}})", keys))->GetComponent<Camera>();
    }
};

TEST_F(CameraTest, ScreenPointsAgreeWithWhatIsDrawnAndLeadBack) {
    const Vec3 point{3, -2, 1};
    for (const char* keys : {R"("at": [0, 0, 20], "orthographic": true, "orthographicSize": 8)",
                             R"("at": [9, 6, 20], "turn": [-15, 20, 5], "fieldOfView": 35)",
                             R"("at": [0, 0, 20], "scale": 3, "viewport": [0.25, 0.5, 0.5, 0.25])"}) {
        SCOPED_TRACE(keys);
        const Ref<Camera> camera = MakeCamera(keys);
        const Vec4 clip = camera->GetProjectionMatrix() * camera->GetViewMatrix() * Vec4(point, 1);
        // Does by hand what drawing does: dividing by w gives -1 to 1, which becomes 0 to 1 and
        // then a place in the camera's rectangle. So 0 lands in its middle, also with a viewport.
        const Vec2 drawnAt =
            camera->GetScreenRect().min + (Vec2(clip) / clip.w + 1.0f) / 2.0f * camera->GetScreenRect().size;

        const Vec3 screen = camera->WorldToScreenPoint(point);
        EXPECT_LT(glm::distance(Vec2(screen), drawnAt), 0.01f);
        EXPECT_LT(glm::distance(camera->ScreenToWorldPoint(screen), point), 0.001f);
        const Ray ray = camera->ScreenPointToRay(screen);
        // Going as far as the point is away reaches it only if the direction has length 1.
        EXPECT_LT(glm::distance(ray.origin + ray.direction * glm::distance(ray.origin, point), point), 0.01f);
    }
}

TEST_F(CameraTest, TheCameraOfALayerIsTheFirstEnabledOneThatDrawsIt) {
    // Bits stand for layers: 6 is layers 1 and 2, 2 is layer 1 alone. Both cameras draw layer 1,
    // where the lower depth wins although it was built later.
    const Ref<Camera> late = MakeCamera(R"("depth": 5, "cullingMask": 6)");
    const Ref<Camera> early = MakeCamera(R"("depth": 1, "cullingMask": 2)");
    EXPECT_EQ(Camera::FindForLayer(1), early);
    EXPECT_EQ(Camera::FindForLayer(2), late);
    EXPECT_FALSE(Camera::FindForLayer(0));
    early->SetEnabled(false);
    EXPECT_EQ(Camera::FindForLayer(1), late);
}

}  // namespace
