/*
 * Lets a support pillar join the list in SupportPillars when it starts and leave it when it is
 * destroyed, and draws its outline from a curve. The mesh is hidden while editing, until
 * DisableOutline shows it again.
 */
#include "level/objects/SupportPillar.h"

#include "engine/content/FieldValues.h"
#include "engine/math/SplineCurve.h"
#include "foundation/utils/UtilsLayers.h"
#include "level/SandboxItem.h"
#include "level/objects/SupportPillars.h"

FIELDS_OF_DERIVED(SupportPillar, SolidObject, m_OutlineSplineComputer)

void SupportPillar::Started() {
    SupportPillars::Register(this);
}

void SupportPillar::Destroyed() {
    SupportPillars::Unregister(this);
}

void SupportPillar::UpdateOutline() {
    ShowMesh(!IsEditing());
    m_SandboxItem->UpdateOutlinePointsFromSpline(m_SandboxItem->ChalkOutline(Utils::OUTLINE_LAYER),
                                                 *m_OutlineSplineComputer);
}
