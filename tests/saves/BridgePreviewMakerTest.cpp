#include "saves/slots/BridgePreviewMaker.h"

#include "bridge/BridgeMaterial.h"
#include "bridge/BridgeMaterials.h"
#include "engine/render/Camera.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Picture.h"
#include "records/bridge/BridgeSaveData.h"
#include "tests/game/Game.h"
#include "view/Cameras.h"

namespace {

class BridgePreview : public Game {
  protected:
    static BridgeSaveData OneBeam(float width, float height, BridgeMaterialType material) {
        BridgeSaveData bridge;
        bridge.m_Anchors = {{{0.0f, 0.0f, 0.0f}, true, false, "a"}};
        bridge.m_BridgeJoints = {{{width, height, 0.0f}, false, false, "b"}};
        bridge.m_BridgeEdges = {{material, "beam", "a", "b"}};
        return bridge;
    }
};

TEST_F(BridgePreview, TheCostComesAtOnceAndThePictureWithTheSecondUpdate) {
    engine::Image& image = engine::SceneObject::Make("Preview").Add<engine::Image>();
    BridgePreviewMaker::GeneratePreview(OneBeam(3.0f, 4.0f, BridgeMaterialType::STEEL), &image);
    EXPECT_EQ(BridgePreviewMaker::m_BridgeCost,
              5.0f * BridgeMaterials::GetMaterial(BridgeMaterialType::STEEL)->m_PricePerMeter);
    engine::Driver::RunFrames();
    EXPECT_FALSE(image.m_Picture);
    engine::Driver::RunFrames();
    ASSERT_TRUE(image.m_Picture);
    const engine::Texture& picture = *image.m_Picture->texture;
    // The picture shows a red beam from the anchor in the lower left to the upper right. (256, 144) is its
    // middle.
    EXPECT_NEAR(picture.GetPixel(256, 144).r, 167 / 255.0f, 0.02f);
    EXPECT_NEAR(picture.GetPixel(256, 144).g, 43 / 255.0f, 0.02f);
    EXPECT_GT(picture.GetPixel(184, 48).r, 0.95f);  // the anchor
    EXPECT_LT(picture.GetPixel(184, 48).g, 0.05f);

    BridgePreviewMaker::GeneratePreview(OneBeam(3.0f, -4.0f, BridgeMaterialType::STEEL), &image);
    engine::Driver::RunFrames(2);
    const engine::Texture& next = *image.m_Picture->texture;
    // The place was on the first beam's line, and must now have the background's color.
    EXPECT_EQ(next.GetPixel(202, 264), next.GetPixel(0, 0))
        << "the first beam should not be visible any more";
}

TEST_F(BridgePreview, AnyRecordIsFramedAndCosted) {
    engine::Image& image = engine::SceneObject::Make("Preview").Add<engine::Image>();
    // Width and height of the beam, and the size of the camera that shows all of it.
    for (const auto& [width, height, size] :
         {std::tuple{32.0f, 4.0f, 10.0f}, {10.0f, 20.0f, 11.0f}, {0.0f, 0.0f, 1.0f}}) {
        BridgeSaveData bridge = OneBeam(width, height, static_cast<BridgeMaterialType>(77));
        // if two anchors have the same guid, the first one counts
        bridge.m_Anchors.push_back({{500.0f, 0.0f, 0.0f}, true, false, "a"});
        BridgePreviewMaker::GeneratePreview(bridge, &image);
        EXPECT_EQ(Cameras::BridgePreviewCamera()->m_OrthographicSize, size);
        EXPECT_EQ(BridgePreviewMaker::m_BridgeCost, 0.0f);
    }
    BridgePreviewMaker::GeneratePreview({}, &image);
    engine::Driver::RunFrames(3);
    EXPECT_FALSE(image.m_Picture);
}

}  // namespace
