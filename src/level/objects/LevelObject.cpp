/*
 * Finds the editor item that belongs to a level object, and picks the line style of outlines by
 * the game state. Created must have run before m_SandboxItem is used, so classes that override it
 * call this one first.
 */
#include "level/objects/LevelObject.h"

#include "engine/content/FieldValues.h"
#include "engine/render/Line.h"
#include "foundation/GameStateManager.h"
#include "level/Blueprint.h"
#include "level/SandboxItem.h"
#include "view/GameUIBase.h"

FIELDS_OF(LevelObject)

void LevelObject::Created() {
    m_SandboxItem = Object().Get<SandboxItem>();
}

bool LevelObject::IsEditing() {
    return GameStateManager::GetState() == GameState::SANDBOX;
}

bool LevelObject::IsBuilding() {
    return GameStateManager::GetState() == GameState::BUILD;
}

void LevelObject::SetOutlineTexture(engine::Line& outline,
                                    const std::shared_ptr<const engine::Texture>& texture) {
    const bool isDashed = texture == GameUIBase::m_Instance->m_LineDashed;
    outline.m_Texture = texture;
    // Dashed lines get twice the texture scale of all others.
    outline.m_TextureScale = Blueprint::DEFAULT_BLUEPRINT_LINE_TEXTURE_SCALE * (isDashed ? 2.0f : 1.0f);
}

void LevelObject::DashWhileBuilding(engine::Line& outline) {
    const GameUIBase& ui = *GameUIBase::m_Instance;
    // Every state other than the build mode gets the chalk line, not just the editor.
    SetOutlineTexture(outline, IsBuilding() ? ui.m_LineDashed : ui.m_ChalkLine);
}
