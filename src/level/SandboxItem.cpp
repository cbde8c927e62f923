#include "level/SandboxItem.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/Collider.h"
#include "engine/render/Line.h"
#include "level/SandboxItems.h"

FIELDS_OF(SandboxItem, m_Type, m_Colliders)

void SandboxItem::Enabled() {
    SandboxItems::m_Items.push_back(this);
}
void SandboxItem::Disabled() {
    std::erase(SandboxItems::m_Items, this);
}

engine::Line* SandboxItem::CreateOutline(std::shared_ptr<const engine::Texture> texture, float width,
                                         int layer) {
    engine::SceneObject& object = engine::SceneObject::Make("Outline", &Object());
    object.layer = layer;
    engine::Line& line = object.Add<engine::Line>();
    line.m_Texture = std::move(texture);
    line.m_Width = width;
    m_Outlines.emplace_back(&line);
    return &line;
}

void SandboxItem::UpdateOutlineFromBounds() {
    if (m_Outlines.empty() || !m_Outlines.front()) return;
    const engine::Collider* collider =
        m_Colliders.empty() ? Object().GetBelow<engine::Collider>() : m_Colliders.front().Get();
    m_Outlines.front()->SetEnabled(collider && Object().IsActiveInTree());
    if (!collider) return;
    const engine::Box bounds = collider->WorldBounds();
    m_Outlines.front()->SetRectangle(bounds.Min(), bounds.Max());
}

void SandboxItem::DisableOutline() {
    for (const auto& outline : m_Outlines)
        if (outline) outline->SetEnabled(false);
}
