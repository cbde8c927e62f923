#include "level/SandboxItemLabel.h"

#include <algorithm>
#include <array>

#include "bridge/edges/BridgeEdge.h"
#include "bridge/edges/BridgeEdges.h"
#include "bridge/joints/BridgeJoint.h"
#include "bridge/joints/BridgeJoints.h"
#include "engine/content/FieldValues.h"
#include "engine/picking/BoxCollider.h"
#include "engine/platform/Device.h"
#include "engine/render/Camera.h"
#include "engine/ui/Element.h"
#include "engine/ui/Fingertip.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "foundation/GameSettings.h"
#include "foundation/GameState.h"
#include "foundation/GameStateManager.h"
#include "game/GameStateSandbox.h"
#include "game/build/GameStateBuild.h"
#include "level/SandboxItems.h"
#include "physics/math/UtilsGeometry.h"
#include "progress/CampaignTutorial.h"
#include "ui/GameUI.h"
#include "ui/build/bars/Panel_TopBar.h"
#include "view/Cameras.h"
#include "view/PIP_Camera.h"
#include "view/ScreenMessage.h"

using engine::Vector2;
using engine::Vector3;

namespace {

bool CoversBridge(const engine::Rect& rect) {
    if (!BridgeJoints::CollectJointsInRect(rect).empty()) return true;
    return std::ranges::any_of(BridgeEdges::m_Edges, [&](const BridgeEdge* edge) {
        if (!edge->IsActive()) return false;
        const Vector2 a = edge->m_JointA->Position().XY(), b = edge->m_JointB->Position().XY();
        const bool isFar = std::max(a.x, b.x) < rect.x || std::min(a.x, b.x) > rect.Max().x;
        return !isFar && Utils::LineIntersectsRect(a, b, rect);
    });
}

// The top bar and the message at the upper left, which shows the level's name, are drawn over the labels.
bool IsCoveredByInterface(const engine::Rect& rect) {
    const auto toScreen = [](Vector2 corner) { return Cameras::MainCamera()->WorldToScreen(corner).XY(); };
    const engine::Rect onScreen = engine::Rect::FromCorners(toScreen(rect.Min()), toScreen(rect.Max()));
    const Panel_TopBar& bar = *GameUI::m_Instance->m_TopBar;
    return std::ranges::any_of(
        std::array{&bar.Object(), &bar.m_MessageTopLeft->Object()}, [&](const engine::SceneObject* cover) {
            return cover->IsActiveInTree() && cover->Get<engine::Element>()->PixelRect().Overlaps(onScreen);
        });
}

constexpr float CanvasScale = 0.025f;

// On a phone that shows a wide valley, letters grow until they can be read.
float ReadableScale() {
    constexpr float CapitalHeight = 0.33f;
    if (!engine::Device::IsPhone()) return 1.0f;
    const float pixel = Cameras::MainCamera()->PixelSize(GameSettings::CamDistFromPivot());
    const float needed = engine::CapitalMillimeters * engine::Device::PixelsPerMillimeter() * pixel;
    return std::max(needed / CapitalHeight, 1.0f);
}

}  // namespace

FIELDS_OF(SandboxItemLabel, m_Background, m_Text, m_TextColor, m_TextColorDesaturated, m_BackgroundColor,
          m_BackgroundColorDesaturated)

void SandboxItemLabel::Created() {
    m_Collider = Object().Get<engine::BoxCollider>();
    if (m_Collider) m_Collider->m_Size = {1.3f, 1.5f, 2.0f};
}

void SandboxItemLabel::UpdateManual(const std::string& text) {
    const bool isFlyingBack =
        GameStateManager::GetPrevState() == GameState::SIM &&
        (GameStateBuild::m_CameraInTransition || GameStateSandbox::m_CameraInTransition);
    Object().SetActive(!isFlyingBack && !text.empty());
    if (!Object().IsActive()) return;

    engine::Transform& pose = GetTransform();
    pose.SetPositionAndRotation({pose.Position().XY(), SandboxItems::DEFAULT_FLOATING_TEXT_Z}, {});
    // Vehicles that face left are mirrored. Mirror their label once more, so that it stays readable.
    const engine::Vector3 scale = pose.LocalScale();
    if (pose.Scale().x < 0.0f) pose.SetLocalScale({-scale.x, scale.y, scale.z});
    m_Text->SetText(text);

    engine::SceneObject& plate = m_Background->Object();
    plate.SetActive(GameStateManager::GetState() == GameState::BUILD);
    // GetScaleX and Height are measured in steps of 0.32 m, the canvas in units of its own.
    constexpr float Height = 4.3f, Step = 0.32f / CanvasScale;
    plate.Get<engine::Element>()->SetSize({Step * GetScaleX(text.size()), Step * Height});
    plate.Parent()->transform.SetLocalScale(Vector3(1.0f, 1.0f, 1.0f) * (CanvasScale * ReadableScale()));

    // The plate is on a canvas, and canvases are drawn after all cameras. So hide a plate that would cover
    // the magnifier.
    const PIP_Camera* magnifier = Cameras::m_Instance ? Cameras::m_Instance->m_PIP_Camera.Get() : nullptr;
    plate.Parent()->SetActive(!magnifier || !magnifier->Covers(m_Background->GetElement()));
}

// Moves only the canvas with plate and letters. The label's own position, which keeps labels apart, stays.
// The canvas stays in its spot as long as that is free, so it doesn't jump back when the level's name fades.
// If no spot is free, the canvas goes back above the item.
void SandboxItemLabel::MoveToFreeSpot(const engine::Collider& collider) {
    constexpr float Gap = 0.2f;
    const engine::Box item = collider.Bounds();
    engine::Transform& canvas = m_Background->Object().Parent()->transform;
    const Vector2 size = m_Background->GetElement().Size() * canvas.Scale().y;
    // Letters that have grown stay above the item, not in it.
    const float grown = size.y * (1.0f - CanvasScale / canvas.LocalScale().y);
    const Vector3 above = GetTransform().Position() + Vector3(0.0f, grown / 2.0f);
    const float aside = item.extents.x + size.x / 2.0f + Gap;
    // Above, below, to the left and to the right of the item, and if all of these are taken, further above.
    const Vector3 spots[] = {above,
                             {above.x, 2.0f * item.center.y - above.y, above.z},
                             {item.center.x - aside, item.center.y, above.z},
                             {item.center.x + aside, item.center.y, above.z},
                             above + Vector3(0.0f, 0.7f),
                             above + Vector3(0.0f, 1.4f)};
    const auto isFree = [&](Vector3 spot) {
        const auto rectWithMargin = [&](float margin) {
            const Vector2 reach = size / 2.0f + Vector2(margin, margin);
            return engine::Rect::FromCorners(spot.XY() - reach, spot.XY() + reach);
        };
        return !IsCoveredByInterface(rectWithMargin(0.0f)) && !CoversBridge(rectWithMargin(Gap));
    };
    // The search is slow, because it looks at every piece of the bridge. The first frame of building includes
    // one, so that the label doesn't appear in one place and then jump to another.
    constexpr int FramesBetweenSearches = 16;
    const bool isBuilding = GameStateManager::GetState() == GameState::BUILD;
    const bool isSearchDue = m_FramesOfBuilding % FramesBetweenSearches == 0;
    m_FramesOfBuilding = isBuilding ? m_FramesOfBuilding + 1 : 0;
    // During a tutorial labels stay above their items, because its speech bubbles have fixed places.
    const bool mayMove = isBuilding && !CampaignTutorial::IsRunning();
    if (isSearchDue && (!mayMove || !isFree(spots[m_Spot]))) {
        const auto* spot = mayMove ? std::ranges::find_if(spots, isFree) : spots;
        m_Spot = spot == std::end(spots) ? 0 : spot - spots;
    }
    canvas.SetPosition(spots[m_Spot]);
}

float SandboxItemLabel::GetScaleX(size_t numChars) {
    constexpr float Short[] = {4.0f, 4.0f, 5.5f, 7.0f, 8.0f};
    return numChars < std::size(Short) ? Short[numChars] : 2.0f * static_cast<float>(numChars);
}

void SandboxItemLabel::SetDesaturated(bool desaturated) {
    m_Text->m_Color = desaturated ? m_TextColorDesaturated : m_TextColor;
    m_Background->m_Color = desaturated ? m_BackgroundColorDesaturated : m_BackgroundColor;
}
