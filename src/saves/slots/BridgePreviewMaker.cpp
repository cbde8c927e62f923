/*
 * Builds a bridge from temporary scene objects, has a separate camera draw it, and copies the
 * result into a UI image. GeneratePreview places a dot for each usable joint, fits the camera to
 * the joints and then adds the edges, whose line widths depend on the camera. UpdateManual counts
 * down the frames until Capture draws the picture and removes the objects. The state is static, so
 * one preview can be pending at a time. Init must run first, because it makes the texture that the
 * camera draws to.
 */
#include "saves/slots/BridgePreviewMaker.h"

#include <algorithm>
#include <cmath>
#include <memory>

#include "bridge/BridgeMaterial.h"
#include "bridge/BridgeMaterials.h"
#include "engine/render/Camera.h"
#include "engine/render/Line.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"
#include "engine/ui/Image.h"
#include "engine/ui/Picture.h"
#include "foundation/Prefabs.h"
#include "foundation/utils/UtilsLayers.h"
#include "records/bridge/BridgeSaveData.h"
#include "view/Cameras.h"

using engine::Color;
using engine::SceneObject;
using engine::Vector2;

namespace {

// The camera is placed at depth 0, so the dots are nearer to it than the lines and lie in front of
// them.
constexpr float JointDepth = 4.0f;
constexpr float EdgeDepth = 5.0f;
constexpr float Margin = 1.0f;
constexpr Color AnchorColor = Color::FromBytes(255, 0, 0);
constexpr Color DotColor = Color::FromBytes(255, 235, 4);

struct LineStyle {
    Color color;
    float width;  // in pixels if the image shows a height of 5 metres; AddEdge scales it for other heights
};

LineStyle StyleOf(BridgeMaterialType material) {
    switch (material) {
        case BridgeMaterialType::WOOD:
            return {Color::FromBytes(209, 212, 36), 10.0f};
        case BridgeMaterialType::STEEL:
            return {Color::FromBytes(167, 43, 43), 15.0f};
        case BridgeMaterialType::HYDRAULICS:
            return {Color::FromBytes(135, 76, 221), 10.0f};
        case BridgeMaterialType::ROPE:
            return {Color::FromBytes(94, 71, 10), 7.0f};
        case BridgeMaterialType::CABLE:
            return {Color::FromBytes(26, 26, 26), 5.0f};
        case BridgeMaterialType::SPRING:
            return {Color::FromBytes(225, 225, 225), 10.0f};
        default:  // both kinds of road
            return {Color::Black(), 20.0f};
    }
}

}  // namespace

// The camera's object stays inactive; Capture asks for the one drawing that is needed with
// DrawNow.
void BridgePreviewMaker::Init() {
    CleanUp();
    m_NumFramesUntilCapture = 0;
    engine::Camera& camera = *Cameras::BridgePreviewCamera();
    camera.target = std::make_shared<engine::Texture>(m_Width, m_Height);
    camera.Object().SetActive(false);
}

// The count goes from 2 to 1 to 0, and the step to 0 captures. At 0 it stays there, so calls
// without a pending preview do nothing.
void BridgePreviewMaker::UpdateManual() {
    if (m_NumFramesUntilCapture > 0 && --m_NumFramesUntilCapture == 0) Capture();
}

// The bridge comes from another player, so positions may be infinite, and joints missing or listed twice.
void BridgePreviewMaker::GeneratePreview(const BridgeSaveData& savefile, engine::Image* image) {
    // A preview that is still pending is dropped here, and its image gets no picture.
    CleanUp();
    m_Image = image;
    m_BridgeCost = 0.0f;
    m_NumFramesUntilCapture = 0;
    for (const BridgeJointProxy& joint : savefile.m_BridgeJoints) AddJoint(joint);
    for (const BridgeJointProxy& anchor : savefile.m_Anchors) AddJoint(anchor);
    // Without a usable joint there is nothing to fit the camera to. The image then stays as it is
    // and the cost is 0.
    if (m_JointDictionary.empty()) return;
    // Must come after all joints and before the edges, because AddEdge divides by the camera size
    // that is set here.
    FitCameraToJoints();
    for (const BridgeEdgeProxy& edge : savefile.m_BridgeEdges) AddEdge(edge);
    m_NumFramesUntilCapture = 2;
}

void BridgePreviewMaker::AddJoint(const BridgeJointProxy& joint) {
    const Vector2 position{joint.m_Pos.x, joint.m_Pos.y};
    // A single infinite position would make the size of the whole view infinite.
    if (!std::isfinite(position.x) || !std::isfinite(position.y)) return;
    // The first joint with a guid wins; later ones get neither a position nor a dot.
    if (!m_JointDictionary.try_emplace(joint.m_Guid, position).second) return;
    SceneObject& dot =
        SceneObject::CopyAt(*Prefabs::Instance().m_PreviewJoint, {position.x, position.y, JointDepth});
    dot.Get<engine::SpriteRenderer>()->m_Color = joint.m_IsAnchor ? AnchorColor : DotColor;
    m_PreviewJoints.emplace_back(&dot);
}

void BridgePreviewMaker::FitCameraToJoints() {
    Vector2 min = m_JointDictionary.begin()->second;
    Vector2 max = min;
    for (const auto& [guid, position] : m_JointDictionary) {
        min = {std::min(min.x, position.x), std::min(min.y, position.y)};
        max = {std::max(max.x, position.x), std::max(max.y, position.y)};
    }
    const Vector2 size = max - min;
    const Vector2 middle = min + size * 0.5f;
    engine::Camera& camera = *Cameras::BridgePreviewCamera();
    camera.Object().transform.SetPosition({middle.x, middle.y, 0.0f});
    // The orthographic size is half the height of the view. A bridge 16 wide and 4 high needs a
    // height of max(4, 16 * 288 / 512) = 9, which gives 4.5 + 1 = 5.5. The margin also keeps the
    // size above 0 for a single joint.
    camera.m_OrthographicSize = std::max(size.y, size.x * m_Height / m_Width) * 0.5f + Margin;
}

void BridgePreviewMaker::AddEdge(const BridgeEdgeProxy& edge) {
    // A missing joint counts as one at the origin, also for the cost.
    const auto positionOf = [](const std::string& guid) {
        const auto found = m_JointDictionary.find(guid);
        return found == m_JointDictionary.end() ? Vector2() : found->second;
    };
    const Vector2 a = positionOf(edge.m_NodeA_Guid);
    const Vector2 b = positionOf(edge.m_NodeB_Guid);
    const LineStyle style = StyleOf(edge.m_Material);
    SceneObject& object = SceneObject::Make("line");
    object.layer = Utils::BRIDGE_PREVIEW_LAYER;
    engine::Line& line = object.Add<engine::Line>();
    line.m_Points = {{a.x, a.y, EdgeDepth}, {b.x, b.y, EdgeDepth}};
    line.m_Color = style.color;
    // The widths in StyleOf are those for a camera size of 2.5.
    line.m_Width = style.width * 2.5f / Cameras::BridgePreviewCamera()->m_OrthographicSize;
    m_Lines.emplace_back(&object);
    // A material that isn't found adds nothing to the cost, but its line is drawn.
    if (const BridgeMaterial* material = BridgeMaterials::GetMaterial(edge.m_Material))
        m_BridgeCost += (b - a).Length() * material->m_PricePerMeter;
}

// Each image gets a texture of its own, because the camera's target is overwritten by the next preview.
void BridgePreviewMaker::Capture() {
    engine::Camera& camera = *Cameras::BridgePreviewCamera();
    // The image may have been destroyed while the preview was pending.
    if (m_Image && camera.DrawNow()) {
        const auto texture = std::make_shared<engine::Texture>(m_Width, m_Height);
        // Four bytes per pixel, which is 512 * 288 * 4 = 589824 bytes.
        std::copy_n(camera.target->Pixels(), m_Width * m_Height * 4, texture->Pixels());
        m_Image->m_Picture = std::make_shared<engine::Picture>(engine::Picture{texture, ""});
        m_Image->m_Color = Color::White();
    }
    CleanUp();
}

// Leaves m_Image, the cost and the countdown alone; Init and GeneratePreview reset the countdown
// themselves.
void BridgePreviewMaker::CleanUp() {
    for (auto* objects : {&m_Lines, &m_PreviewJoints}) {
        // The objects are destroyed at once, so that they can't show up in a preview that is
        // started right after this.
        for (const engine::Ref<SceneObject>& object : *objects)
            if (object) object->DestroyNow();
        objects->clear();
    }
    m_JointDictionary.clear();
}
