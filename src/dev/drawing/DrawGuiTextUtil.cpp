/*
 * Paints text labels over the picture at points of the world. The first LabelViewer to be enabled
 * registers one overlay, which calls OnGUI on each active viewer; DisplayGuiLabel_Slow then
 * projects the point through the main camera and draws there. InitGuiStyle has to come first if a
 * label is to have the given font size and background.
 */
#include "dev/drawing/DrawGuiTextUtil.h"

#include "dev/SceneViewer.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/Scene.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/TextLayout.h"
#include "engine/ui/Brush.h"

namespace KeloPhysics::Viewers {

void LabelViewer::Enabled() {
    constexpr int DebugLabelOrder = -80;
    // Captures nothing, so the overlay can outlast the viewer that registered it.
    const auto paintAll = [](engine::Painter& painter) {
        for (LabelViewer* viewer : engine::Scene::FindAll<LabelViewer>())
            if (viewer->IsActiveAndEnabled()) viewer->OnGUI(painter);
    };
    // Registered only once, because the painting covers all viewers.
    [[maybe_unused]] static const bool isPainted = (engine::AddOverlay(DebugLabelOrder, paintAll), true);
}

void DrawGuiTextUtil::InitGuiStyle(engine::Color backgroundColor, int fontSize) {
    style = {fontSize, CreateBackgroundTexture(backgroundColor)};
}

std::shared_ptr<engine::Texture> DrawGuiTextUtil::CreateBackgroundTexture(engine::Color backgroundColor) {
    // A single pixel is enough, because the label stretches it over its whole area.
    return std::make_shared<engine::Texture>(1, 1, backgroundColor);
}

void DrawGuiTextUtil::DisplayGuiLabel_Slow(engine::Painter& painter, engine::Vector3 posInWorld,
                                           const std::string& text) {
    const engine::Camera* camera = SceneViewer::MainCamera();
    if (!camera) return;
    // The spaces leave a margin at both sides, and without markup any tags show as plain text.
    const engine::TextLayout layout = engine::LayOutText(
        " " + text + " ", {.size = static_cast<float>(style.fontSize), .isBold = true, .hasMarkup = false});
    const engine::Vector2 middle = camera->WorldToScreen(posInWorld).XY(), half = layout.size * 0.5f;
    const engine::Brush brush{painter, middle};
    // The background goes first, so that the text lies on top.
    if (style.background)
        brush.Picture(style.background.get(), engine::Rect::FromCorners(-half, half),
                      {0.0f, 0.0f, 1.0f, 1.0f}, engine::Color::White());
    brush.Text(layout, {-half.x, half.y}, 1.0f);
}

}  // namespace KeloPhysics::Viewers
