/*
 * Hands the position and normal of two planes to the mesh's shader. The values are copies, so
 * UpdateShaderProperties must run again whenever a plane is replaced or moved.
 */
#include "sim/vehicles/parts/TwoPlanesCuttingController.h"

#include "engine/content/FieldValues.h"
#include "engine/render/MeshRenderer.h"

FIELDS_OF(TwoPlanesCuttingController, plane1, plane2, rend)

void TwoPlanesCuttingController::UpdateShaderProperties() {
    constexpr engine::Vector3 Facing(0.0f, 0.0f, -1.0f), FarBehind(0.0f, 0.0f, 1000.0f);
    normal1 = plane1 ? plane1->transform.VectorToWorld(Facing) : Facing;
    position1 = plane1 ? plane1->transform.Position() : -FarBehind;
    normal2 = plane2 ? plane2->transform.VectorToWorld(Facing) : Facing;
    position2 = plane2 ? plane2->transform.Position() : FarBehind;
    if (!rend) rend = Object().Get<engine::MeshRenderer>();
    // Without a renderer, the positions above are still up to date, and ZedAxisVehicle reads
    // position2 for its fading.
    if (!rend) return;
    rend->values.SetVector("_Plane1Normal", normal1);
    rend->values.SetVector("_Plane1Position", position1);
    rend->values.SetVector("_Plane2Normal", normal2);
    rend->values.SetVector("_Plane2Position", position2);
}

void TwoPlanesCuttingController::SetPresence(float presence) {
    if (rend) rend->values.Set("_Presence", presence);
}
