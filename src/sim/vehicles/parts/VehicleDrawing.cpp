/*
 * Requests a vehicle's drawing on first use and renders it as a mesh. Preload asks whether it is
 * ready without waiting, while WorldBounds and Draw wait for it.
 */
#include "sim/vehicles/parts/VehicleDrawing.h"

#include <chrono>

#include "engine/content/FieldValues.h"
#include "engine/render/Mesh.h"
#include "engine/render/gl/DrawList.h"
#include "sim/vehicles/ZedAxisVehicle.h"

FIELDS_OF_DERIVED(VehicleDrawing, engine::MeshRenderer)

const VehiclePortrait::Drawing& VehicleDrawing::Drawing() const {
    // Needs a ZedAxisVehicle among the parents, whose object selects the drawing.
    if (!m_Drawing.valid())
        m_Drawing = VehiclePortrait::DrawingOf(Object().GetInParents<ZedAxisVehicle>()->Object());
    return m_Drawing;
}

bool VehicleDrawing::Preload() const {
    return Drawing().wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

engine::Box VehicleDrawing::WorldBounds() const {
    return CurrentMatrix().BoundsOf(Drawing().get()->bounds);
}

void VehicleDrawing::Draw(engine::DrawList& list) const {
    list.AddMesh(*Drawing().get(), MaterialOrPlain(), values, CurrentMatrix(), CurrentMatrix());
}
