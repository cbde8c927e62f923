#include <gtest/gtest.h>

#include <cmath>
#include <memory>
#include <string>
#include <vector>

#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

namespace {

const char* const Pieces[] = {"road", "reinforced_road", "wood",   "steel",      "hydraulics_sleeve",
                              "rope", "cable",           "spring", "bungee_link"};
constexpr int PieceCount = 9, CellHeight = 20;

// Draws one piece of each material, 20 pixels high, one above the other. On a phone they are as small, so
// players only see the average color of a piece.
class StressLooks : public ::testing::Test {
  protected:
    void SetUp() override {
        Screen::SetSize(CellHeight, CellHeight * PieceCount);
        SceneObject& eye = SceneObject::Make("Eye");
        eye.transform.SetPosition({0.0f, PieceCount * 0.5f, -10.0f});
        eye.Add<Camera>([](Camera& camera) {
            camera.m_Clear = Camera::Clear::Color;
            camera.m_OrthographicSize = PieceCount * 0.5f;
        });
        for (int i = 0; i < PieceCount; i++) {
            SceneObject& piece = SceneObject::Make(Pieces[i]);
            piece.transform.SetPosition({0.0f, static_cast<float>(i) + 0.5f, 0.0f});
            m_Pieces.push_back(&piece.Add<MeshRenderer>([&](MeshRenderer& renderer) {
                renderer.m_Mesh = LazyAsset<Mesh>(std::string("meshes/bridge/") + Pieces[i]);
                renderer.m_Material = std::make_shared<Material>();
            }));
        }
    }

    // `palette` is 1 for the colors that color-blind players can choose, otherwise 0.
    std::shared_ptr<Texture> PictureAt(float stress, float palette) {
        for (MeshRenderer* piece : m_Pieces) {
            piece->values.Set("_Stress", stress);
            piece->values.Set("_ColorBlind", palette);
        }
        return TakeScreenshot();
    }

    // The average color in the middle of each piece.
    std::vector<Color> LooksAt(float stress, float palette) {
        const auto picture = PictureAt(stress, palette);
        std::vector<Color> looks;
        for (int i = 0; i < PieceCount; i++) {
            Color sum = Color::Black();
            float count = 0.0f;
            for (int y = i * CellHeight; y < (i + 1) * CellHeight; y++) {
                const Color pixel = picture->GetPixel(CellHeight / 2, y);
                if (pixel == Color::Black()) continue;
                sum = {sum.r + pixel.r, sum.g + pixel.g, sum.b + pixel.b};
                count++;
            }
            looks.emplace_back(sum.r / count, sum.g / count, sum.b / count);
        }
        return looks;
    }

    std::vector<MeshRenderer*> m_Pieces;
};

// How different two colors look. Color-blind players can't tell red from green. The weights of brightness are
// those of the eye.
float Difference(Color a, Color b, bool isColorBlind) {
    const float red = a.r - b.r, green = a.g - b.g, blue = a.b - b.b;
    const float brightness = 0.3f * red + 0.6f * green + 0.1f * blue, warmth = 0.5f * (red + green) - blue;
    return std::hypot(brightness, warmth, isColorBlind ? 0.0f : red - green);
}

}  // namespace

// Both limits are distances as returned by Difference. At ease, a piece stays close to its unstressed look,
// and never looks like a warning, not even like that of another material.
TEST_F(StressLooks, APieceAtEaseShowsWhatItIsMadeOfAndIsNeverTakenForAWarning) {
    const std::vector<Color> plain = LooksAt(0.0f, 0.0f);
    for (const bool isColorBlind : {false, true}) {
        const float palette = isColorBlind ? 1.0f : 0.0f;
        const std::vector<Color> atEase = LooksAt(0.01f, palette);
        for (int i = 0; i < PieceCount; i++) {
            const std::string piece = Pieces[i] + std::string(isColorBlind ? " for the color-blind" : "");
            EXPECT_LT(Difference(atEase[i], plain[i], false), 0.12f) << piece;
        }
        for (const float stress : {0.5f, 0.75f, 1.0f}) {
            const std::vector<Color> warnings = LooksAt(stress, palette);
            for (int i = 0; i < PieceCount; i++)
                for (int j = 0; j < PieceCount; j++)
                    EXPECT_GT(Difference(atEase[i], warnings[j], isColorBlind), 0.12f)
                        << Pieces[i] << " at ease, " << Pieces[j] << " at " << stress << ", " << isColorBlind;
        }
    }
}

// Yellow on half-covered asphalt would look like mud.
TEST_F(StressLooks, AWarningSpreadsOverAPieceWithoutMixingWithItsColor) {
    constexpr int Scale = 5;
    Screen::SetSize(CellHeight * Scale, CellHeight * PieceCount * Scale);
    const auto atEase = PictureAt(0.01f, 0.0f), covered = PictureAt(0.5f, 0.0f);
    for (const float stress : {0.2f, 0.3f, 0.4f, 0.5f}) {
        const auto picture = PictureAt(stress, 0.0f);
        float numPixels = 0.0f, numWarned = 0.0f, numMixed = 0.0f;
        for (int y = 0; y < picture->Height(); y++)
            for (int x = 0; x < picture->Width(); x++) {
                const Color own = atEase->GetPixel(x, y), warning = covered->GetPixel(x, y);
                if (Difference(own, warning, false) < 0.1f) continue;
                const Color pixel = picture->GetPixel(x, y);
                const bool isWarned = Difference(pixel, warning, false) < 0.05f;
                numPixels++;
                numWarned += isWarned;
                numMixed += !isWarned && Difference(pixel, own, false) > 0.05f;
            }
        EXPECT_LT(numMixed / numPixels, 0.05f) << "more than where the two colors meet, at " << stress;
        EXPECT_NEAR(numWarned / numPixels, (stress - 0.2f) / 0.3f, 0.1f) << stress;
    }
}
