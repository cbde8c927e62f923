#include "level/objects/Platform.h"

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/picking/Collider.h"
#include "level/SandboxItem.h"
#include "level/objects/Platforms.h"
#include "level/ramps/Spline.h"

using engine::Vector3;

FIELDS_OF_DERIVED(Platform, StiltedObject, m_Collider, m_PlankPrefab, m_PlanksParent, m_Flipped)

void Platform::Created() {
    StiltedObject::Created();
    m_Width = Platforms::DEFAULT_WIDTH;
    m_Height = Platforms::DEFAULT_HEIGHT;
}

void Platform::Started() {
    RefreshMesh();
}

void Platform::Update() {
    m_PlanksParent->SetActive(!IsEditing());
    m_PolesParent->SetActive(!IsEditing() && !engine::Approximately(m_Height, 0.0f));
}

void Platform::Destroyed() {
    Platforms::Unregister(this);
}

void Platform::SetWidth(float width) {
    m_Width = engine::Clamp(width, Platforms::MIN_WIDTH, Platforms::MAX_WIDTH);
    RefreshMesh();
}

void Platform::SetHeight(float height) {
    m_Height = engine::Clamp(height, Platforms::MIN_HEIGHT, SandboxItem::MAX_HEIGHT);
    RefreshMesh();
}

void Platform::RefreshMesh() {
    PositionPlanks();
    PositionPoles();
    RefreshCollider();
}

// Uses a whole number of planks and stretches them to fill the width.
void Platform::PositionPlanks() {
    const auto count = static_cast<size_t>(std::max(engine::RoundToInt(m_Width / PLANK_WIDTH), 0));
    SetActiveCount(m_Planks, count, *m_PlankPrefab, *m_PlanksParent);
    const Vector3 middle = m_PlanksParent->transform.Position();
    for (size_t i = 0; i < count; i++) {
        const float plankWidth = m_Width / static_cast<float>(count);
        const float x = middle.x - m_Width * 0.5f + plankWidth * (static_cast<float>(i) + 0.5f);
        // The tiny deviations keep the planks from flickering through another deck in the same place.
        m_Planks[i]->transform.SetLocalScale({plankWidth / PLANK_WIDTH, 1.0f, 0.998f});
        m_Planks[i]->transform.SetPosition({x, middle.y - 0.0001f});
    }
}

void Platform::PositionPoles() {
    constexpr float Inset = PoleThickness * 0.5f + 0.01f;
    UsePolesFor(m_Width);
    const Vector3 middle = m_PolesParent->transform.Position();
    const float left = middle.x - m_Width * 0.5f;
    const float footY = m_Flipped ? middle.y : middle.y - m_Height;
    PlacePole(0, left + Inset, footY, m_Height);
    PlacePole(1, left + m_Width - Inset, footY, m_Height);
    const int between = GetNumMiddlePoles();
    for (int i = 1; i <= between; i++) {
        const float x = left + static_cast<float>(i) * m_Width / static_cast<float>(between + 1);
        PlacePole(static_cast<size_t>(i) + 1, x, footY, m_Height);
    }
}

// The collider's parent is upside down, so a positive local y is below the deck.
void Platform::RefreshCollider() {
    constexpr float Margin = 0.2f;
    const bool hasBody = m_Solid && !engine::Approximately(m_Height, 0.0f);
    const float offset = hasBody ? m_Height * 0.5f + Platforms::THICKNESS * 0.5f : 0.0f;
    engine::Transform& box = m_Collider->GetTransform();
    box.SetLocalScale({m_Width + Margin, (hasBody ? m_Height : Platforms::THICKNESS) + Margin, 1.0f});
    box.SetLocalPosition({box.LocalPosition().x, m_Flipped ? -offset : offset, box.LocalPosition().z});
}

Platform* Platform::Duplicate(Vector3 offset) const {
    Platform* copy = Platforms::CreatePlatform(GetTransform().Position() + offset, GetTransform().Rotation());
    if (copy) Platforms::ApplyProxyToPlatform(*copy, Platforms::MakeProxy(*this));
    return copy;
}

void Platform::UpdateOutline() {
    const Vector3 size(m_Width, Platforms::THICKNESS);
    m_SandboxItem->UpdateOutlineFromBounds(DeckOutline(), {GetTransform().Position(), size * 0.5f});
    DashWhileBuilding(DeckOutline());
    DisableStiltOutline();
    if (m_Height > 0.0f && IsEditing()) UpdateStiltsOutline();
}

// The outline of each pole ends at the deck's outline.
void Platform::UpdateStiltsOutline() {
    constexpr float Half = Platforms::THICKNESS / 2.0f;
    for (size_t i = 0; i < m_Poles.size() && m_Poles[i]->IsActive(); i++) {
        if (m_Flipped)
            UpdateStiltOutline(i, Half, m_Height, OpenSide::Bottom);
        else
            UpdateStiltOutline(i, 0.0f, m_Height - Half, OpenSide::Top);
    }
}

void Platform::DisableOutline() {
    m_SandboxItem->DisableOutline();
}

// Adds the deck to the physics and, for a solid platform, a frame around the poles. Physics edges are as
// thick as the deck and have round ends, so they are shorter than the deck by half its thickness at each end.
void Platform::AddToSimulation() const {
    const Vector3 reach((m_Width - Platforms::THICKNESS) * 0.5f, 0.0f);
    const Vector3 left = GetTransform().Position() - reach, right = GetTransform().Position() + reach;
    KeloPhysics::Node* deckLeft = Spline::AddPhysicsNode(left);
    KeloPhysics::Node* deckRight = Spline::AddPhysicsNode(right);
    Spline::AddPhysicsEdge(deckLeft, deckRight);

    const float depth = m_Height - Platforms::THICKNESS * 0.5f;
    if (!m_Solid || engine::Approximately(depth, 0.0f)) return;
    const Vector3 down(0.0f, m_Flipped ? depth : -depth);
    KeloPhysics::Node* footLeft = Spline::AddPhysicsNode(left + down);
    KeloPhysics::Node* footRight = Spline::AddPhysicsNode(right + down);
    Spline::AddPhysicsEdge(deckLeft, footLeft);
    Spline::AddPhysicsEdge(deckRight, footRight);
    Spline::AddPhysicsEdge(footLeft, footRight);
}
