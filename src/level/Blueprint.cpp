/*
 * Passes the update and the switching off of outlines on to the managers of the level's objects,
 * and gives them helpers to create, shape and size the lines. A new line is hidden and has no
 * points, so its owner has to set the points and enable it.
 */
#include "level/Blueprint.h"

#include "bridge/joints/BridgeJoints.h"
#include "bridge/tools/ToolLines.h"
#include "engine/render/Line.h"
#include "engine/scene/SceneObject.h"
#include "level/WorldBounds.h"
#include "level/objects/FlyingObjects.h"
#include "level/objects/Pillars.h"
#include "level/objects/Platforms.h"
#include "level/objects/Rocks.h"
#include "level/objects/SupportPillars.h"
#include "level/ramps/Ramps.h"
#include "level/shapes/CustomShapes.h"
#include "level/terrain/TerrainIslands.h"
#include "sim/checkpoints/Checkpoints.h"
#include "sim/checkpoints/VehicleStopTriggers.h"
#include "sim/vehicles/Vehicles.h"
#include "sim/vehicles/ZedAxisVehicles.h"
#include "sim/water/WaterBlocks.h"
#include "view/Cameras.h"

using engine::Line;
using engine::SceneObject;

// DisableOutlines has to cover the same managers, or outlines that are updated here would stay
// visible.
void Blueprint::ManualUpdate() {
    BridgeJoints::UpdateOutlines();
    Checkpoints::UpdateOutlines();
    CustomShapes::UpdateOutlines();
    FlyingObjects::UpdateOutlines();
    Pillars::UpdateOutlines();
    Platforms::UpdateOutlines();
    Ramps::UpdateOutlines();
    Rocks::UpdateOutlines();
    SupportPillars::UpdateOutlines();
    TerrainIslands::UpdateOutlines();
    Vehicles::UpdateOutlines();
    VehicleStopTriggers::UpdateOutlines();
    WaterBlocks::UpdateRulers();
    WorldBounds::UpdateOutline();
    ZedAxisVehicles::UpdateOutlines();
}

void Blueprint::DisableOutlines() {
    ZedAxisVehicles::DisableOutlines();
    BridgeJoints::DisableOutlines();
    Checkpoints::DisableOutlines();
    CustomShapes::DisableOutlines();
    FlyingObjects::DisableOutlines();
    Pillars::DisableOutlines();
    Platforms::DisableOutlines();
    Ramps::DisableOutlines();
    Rocks::DisableOutlines();
    SupportPillars::DisableOutlines();
    TerrainIslands::DisableOutlines();
    Vehicles::DisableOutlines();
    VehicleStopTriggers::DisableOutlines();
    WaterBlocks::DisableRulers();
    WorldBounds::DisableOutline();
}

// All lines hang under one parent object, which is made on the first call and again whenever the
// reference to it is empty.
Line* Blueprint::CreateVectorLine(std::shared_ptr<const engine::Texture> texture, float lineWidth,
                                  int layer) {
    static engine::Ref<SceneObject> container;
    if (!container) container = &SceneObject::Make("Outlines");
    SceneObject& object = SceneObject::Make("Outline", container);
    object.layer = layer;
    Line& line = object.Add<Line>();
    line.m_Texture = std::move(texture);
    line.m_TextureScale = DEFAULT_BLUEPRINT_LINE_TEXTURE_SCALE;
    line.m_Width = lineWidth;
    line.SetEnabled(false);
    return &line;
}

// The fifth point repeats the first to close the outline. A box from (0, 0) to (4, 2) gives (0,
// 0), (0, 2), (4, 2), (4, 0), (0, 0). The depth of the box itself is ignored.
void Blueprint::SetRectangle(Line& line, const engine::Box& box, float z) {
    const engine::Vector3 low = box.Min(), high = box.Max();
    line.m_Points = {
        {low.x, low.y, z}, {low.x, high.y, z}, {high.x, high.y, z}, {high.x, low.y, z}, {low.x, low.y, z}};
}

// A `lineWidth` of 3 becomes 6 at size 5 and 1.5 at size 20. A size of 0 or less returns it
// unchanged, which avoids dividing by zero.
float Blueprint::WidthAtZoom(float lineWidth) {
    const float size = Cameras::GetOrthographicSize();
    // `lineWidth` is meant for a camera with the orthographic size 10.
    return size > 0.0f ? 1.0f / size * 10.0f * lineWidth : lineWidth;
}

void Blueprint::SetWidth(Line& line, float wanted, float minWidth) {
    const float width = std::max(minWidth, wanted);
    line.m_Width = ToolLines::ScaleToScreen(width);
    // Dividing by the drawn width offsets the widening: 1 wanted with a minimum of 4 gives 0.5,
    // while a line that is wide enough anyway gets 2.
    line.m_WeldDistance = 2.0f * wanted / width;
}
