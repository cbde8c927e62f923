/*
 * Edits a rock's scale, flip and variant. Flipping goes through Rock::Flip from both the toggle
 * and the key. Cycling the variant replaces the rock with a copy made from the next prefab, so
 * pointers to the old rock must not be kept across it.
 */
#include "ui/sandbox/edit/Panel_SandboxEditRock.h"

#include "engine/content/FieldValues.h"
#include "engine/picking/MeshCollider.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/Button.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/Prefabs.h"
#include "level/editor/SandboxUndo.h"
#include "level/objects/Rocks.h"
#include "ui/sandbox/edit/Variants.h"
#include "ui/sandbox/fields/SandboxInputField.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF_DERIVED(Panel_SandboxEditRock, SandboxEditPanel, m_InputFieldScaleX, m_InputFieldScaleY,
                  m_InputFieldScaleZ, m_FlipToggle, m_CycleVariant, m_Duplicate, m_Delete, m_CycleVariantText)

void Panel_SandboxEditRock::Created() {
    OnToggle(*m_FlipToggle, [](Rock& rock, bool isOn) { rock.Flip(isOn); });
    OnButton(*m_CycleVariant, nullptr, [this](Rock& rock) { OnCycleVariant(rock); });
    OnDuplicate(*m_Duplicate, TerrainPlaceSound, [](Rock& rock) {
        const float width = rock.m_MeshCollider->WorldBounds().Size().x;
        return rock.Duplicate(Prefabs::Instance().Find(rock.Object().name), {width, 0.0f});
    });
    OnDelete(*m_Delete);
}

void Panel_SandboxEditRock::Refresh(Rock& rock) {
    RefreshFields(rock, {m_InputFieldScaleX, m_InputFieldScaleY, m_InputFieldScaleZ});
    m_FlipToggle->SetOn(rock.IsFlipped());
    Variants(Prefabs::Instance().m_Rocks, rock).ShowOn(*m_CycleVariant, *m_CycleVariantText);
}

void Panel_SandboxEditRock::ProcessInput(Rock& rock) {
    if (!FlipKeyPressed()) return;
    InterfaceAudio::Play("ui_settings_toggle");
    // The toggle changes first and the rock follows it, so this relies on Refresh having set the
    // toggle from the rock.
    m_FlipToggle->SetOn(!m_FlipToggle->IsOn());
    rock.Flip(m_FlipToggle->IsOn());
    SandboxUndo::SnapShotIfChanged();
}

void Panel_SandboxEditRock::OnCycleVariant(Rock& rock) {
    // The empty offset leaves the copy where the old rock is, since it takes that rock's place.
    Rock* copy = rock.Duplicate(Variants(Prefabs::Instance().m_Rocks, rock).Next(), {});
    // Without a copy the old rock stays selected and no snapshot is taken.
    if (!copy) return;
    // The selection moves to the copy before the old rock is destroyed, so it isn't left on a
    // destroyed object.
    Select(*copy);
    Rocks::DestroyRock(&rock);
    RefreshProperties(*copy);
    SandboxUndo::SnapShotIfChanged();
}
