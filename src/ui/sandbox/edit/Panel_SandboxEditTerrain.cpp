/*
 * Edits an island or a bank: its stretch, its position lock and its variant. VariantsOf picks the
 * prefabs that suit the kind of terrain, and showing, duplicating and cycling all use it. Cycling
 * replaces the terrain with a new object, so whatever the old one held or was referred to by has
 * to be carried over before it is destroyed.
 */
#include "ui/sandbox/edit/Panel_SandboxEditTerrain.h"

#include "engine/content/FieldValues.h"
#include "engine/core/Log.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Toggle.h"
#include "level/editor/SandboxUndo.h"
#include "level/terrain/TerrainIsland.h"
#include "level/terrain/TerrainIslands.h"
#include "level/themes/Theme.h"
#include "sim/water/WaterBlocks.h"
#include "ui/sandbox/edit/Variants.h"
#include "ui/sandbox/fields/SandboxInputField.h"

FIELDS_OF_DERIVED(Panel_SandboxEditTerrain, SandboxEditPanel, m_InputFieldStretch, m_LockPositionToggle,
                  m_CycleVariant, m_Duplicate, m_Delete, m_CycleVariantText, NUM_SECONDS_TO_DISPLAY_VARIANT)

namespace {

// Banks and middle islands have separate prefab lists, so cycling never turns one into the other.
Variants VariantsOf(const TerrainIsland& terrain) {
    const TerrainTemplates& templates = *Theme::Stub().m_TerrainTemplates;
    const auto& prefabs = terrain.IsBookend() ? templates.m_BookendPrefabs : templates.m_MiddleIslandPrefabs;
    return {{prefabs.begin(), prefabs.end()}, terrain};
}

}  // namespace

void Panel_SandboxEditTerrain::Created() {
    OnToggle(*m_LockPositionToggle, [](TerrainIsland& terrain, bool isOn) { terrain.m_LockPosition = isOn; });
    OnButton(*m_CycleVariant, "ui_menu_select", [this](TerrainIsland& terrain) { OnCycleVariant(terrain); });
    OnDuplicate(*m_Duplicate, TerrainPlaceSound, [](TerrainIsland& terrain) {
        // Current gives the prefab of the variant the terrain already has, so the copy looks the
        // same.
        return terrain.Duplicate(VariantsOf(terrain).Current(), {4.0f, 0.0f});
    });
    OnDelete(*m_Delete);
}

void Panel_SandboxEditTerrain::RefreshPosition(const engine::Component& object) const {
    SandboxEditPanel::RefreshPosition(object);
    // The stretch is refreshed here and not in Refresh, so it is also updated when only the
    // position is refreshed.
    RefreshFields(object, {m_InputFieldStretch});
}

void Panel_SandboxEditTerrain::Refresh(TerrainIsland& terrain) {
    // The buttons are set on every Refresh because the same panel serves both kinds: selecting an
    // island after a bank has to bring them back.
    m_Duplicate->Object().SetActive(!terrain.IsBookend());
    m_Delete->Object().SetActive(!terrain.IsBookend());
    VariantsOf(terrain).ShowOn(*m_CycleVariant, *m_CycleVariantText);
    m_LockPositionToggle->SetOn(terrain.m_LockPosition);
}

void Panel_SandboxEditTerrain::OnCycleVariant(TerrainIsland& terrain) {
    const TerrainIslandType type = terrain.m_TerrainIslandType;
    // VariantsOf treats everything that isn't a bank as a middle island, so other types are turned
    // away before it is asked.
    if (type != TerrainIslandType::Bookend && type != TerrainIslandType::Middle)
        return engine::LogWarning("Unexpected terrain island type " + engine::NameOf(type));
    TerrainIsland* copy = terrain.Duplicate(VariantsOf(terrain).Next(), {});
    if (!copy) return;
    // Duplicate doesn't copy these, but to the player this is still the same piece of terrain.
    copy->m_LockPosition = terrain.m_LockPosition;
    copy->m_RightEdgeWaterHeight = terrain.m_RightEdgeWaterHeight;
    // Water remembers its left terrain by pointer in the state from before an edit. Those pointers
    // must move to the copy while the old terrain still exists, or they would refer to a destroyed
    // one.
    for (WaterBlock* water : WaterBlocks::m_WaterBlocks)
        if (water->m_BeforeEdit && water->m_BeforeEdit->left == &terrain) water->m_BeforeEdit->left = copy;
    copy->m_DisplayVariantSeconds = NUM_SECONDS_TO_DISPLAY_VARIANT;
    // Select the copy first, then destroy the old terrain, then show the copy's values. The
    // snapshot comes last, so it covers the whole exchange.
    Select(*copy);
    TerrainIslands::DestroyTerrain(terrain);
    RefreshProperties(*copy);
    SandboxUndo::SnapShotIfChanged();
}
