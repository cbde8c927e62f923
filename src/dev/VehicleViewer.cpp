/*
 * Builds a small scene of vehicle models in a grid and saves a picture of it. ChooseModelViews
 * decides which prefabs are shown and at what angles, PlaceModel fits each into a cell, and
 * SaveScreenshot sizes the grid, the screen and the camera to match those cells. The cell of 1.5
 * by 1 units is the measure that all these numbers share.
 */
#include "dev/VehicleViewer.h"

#include <algorithm>
#include <cmath>

#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "foundation/Prefabs.h"
#include "sim/vehicles/ZedAxisVehicle.h"

using engine::Quaternion;
using engine::SceneObject;
using engine::Vector3;

namespace {

struct ModelView {
    const SceneObject* prefab;
    float yaw;  // degrees, turned away from the side view
};

// One vehicle is shown from four directions. Without a name, each vehicle is shown once.
std::vector<ModelView> ChooseModelViews(const std::string& name) {
    std::vector<ModelView> views;
    for (const auto* kind : {&Prefabs::Instance().Vehicles(), &Prefabs::Instance().ZedAxisVehicles()}) {
        for (const SceneObject* prefab : *kind) {
            if (prefab && name.empty()) views.push_back({prefab, 24.0f});
            // Assigns instead of appending, so if two prefabs share a name, the later one is
            // shown.
            if (prefab && prefab->name == name)
                views = {{prefab, 0.0f}, {prefab, 28.0f}, {prefab, -28.0f}, {prefab, 90.0f}};
        }
    }
    return views;
}

// Scales the model to fit into a cell of 1.5 by 1 units, with some space around it.
void PlaceModel(const ModelView& view, Vector3 position) {
    SceneObject& model = SceneObject::Copy(*view.prefab);
    const float sideYaw = model.Get<ZedAxisVehicle>() ? -90.0f : 0.0f;
    // Views at 0 and 90 degrees stay level, while those at 24, 28 and -28 are tilted as well.
    const float tilt = std::fmod(view.yaw, 90.0f) == 0.0f ? 0.0f : -14.0f;
    model.transform.SetRotation(Quaternion::FromEuler({tilt, 0.0f, 0.0f}) *
                                Quaternion::FromEuler({0.0f, sideYaw + view.yaw, 0.0f}));
    // Measured after the rotation, because a turned model takes up a different width and height.
    engine::Box bounds;
    for (const auto* mesh : model.GetAllBelow<engine::MeshRenderer>()) bounds.Include(mesh->WorldBounds());
    // The tighter side decides: a model of 7 by 2.3 units gets min(0.2, 0.4) = 0.2 and fills the
    // width of 1.4.
    const float scale = std::min(1.4f / bounds.Size().x, 0.92f / bounds.Size().y);
    model.transform.SetLocalScale({scale, scale, scale});
    // Puts the middle of the bounds on the position, since a model's origin needn't be at its
    // middle.
    model.transform.SetPosition(position - bounds.center * scale);
}

}  // namespace

bool VehicleViewer::Has(const std::string& name) {
    return !ChooseModelViews(name).empty();
}

engine::FileResult VehicleViewer::SaveScreenshot(const std::string& name, const std::string& file) {
    const std::vector<ModelView> views = ChooseModelViews(name);
    if (views.empty()) return {ENOENT};
    const int count = static_cast<int>(views.size());
    // Seven views give 3 columns and (7 + 2) / 3 = 3 rows; the division rounds up so that a
    // part-filled row counts.
    const int columns = static_cast<int>(std::ceil(std::sqrt(count))), rows = (count + columns - 1) / columns;
    for (int i = 0; i < count; i++) {
        // Centres the grid on the origin: three columns lie at x = -1.5, 0 and 1.5, two rows at y
        // = 0.5 and -0.5.
        const Vector3 position(static_cast<float>(2 * (i % columns) + 1 - columns) * 0.75f,
                               static_cast<float>(rows - 1 - 2 * (i / columns)) * 0.5f);
        PlaceModel(views[static_cast<size_t>(i)], position);
    }
    // Keeps the cells at 3 to 2: with 3 columns and 2 rows the picture is 1800 by 800, which shows
    // 4.5 by 2 units.
    engine::Screen::SetSize(1800, 1200 * rows / columns);
    auto& camera = SceneObject::Make("Camera").Add<engine::Camera>();
    camera.GetTransform().SetPosition({0.0f, 0.0f, -10.0f});
    camera.m_OrthographicSize = static_cast<float>(rows) / 2.0f;
    return engine::SaveScreenshot(file);
}
