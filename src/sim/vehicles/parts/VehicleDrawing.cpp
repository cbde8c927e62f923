#include "sim/vehicles/parts/VehicleDrawing.h"

#include "engine/content/FieldValues.h"
#include "engine/render/Mesh.h"
#include "engine/render/gl/DrawList.h"
#include "sim/vehicles/ZedAxisVehicle.h"
#include "sim/vehicles/parts/VehiclePortrait.h"

FIELDS_OF_DERIVED(VehicleDrawing, engine::MeshRenderer)

engine::Box VehicleDrawing::WorldBounds() const {
    if (!m_Drawing) m_Drawing = VehiclePortrait::DrawingOf(Object().GetInParents<ZedAxisVehicle>()->Object());
    return CurrentMatrix().BoundsOf(m_Drawing->bounds);
}

void VehicleDrawing::Draw(engine::DrawList& list) const {
    if (m_Drawing) list.AddMesh(*m_Drawing, MaterialOrPlain(), values, CurrentMatrix(), CurrentMatrix());
}
