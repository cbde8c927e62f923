/*
 * Finds the camera and the pointer's place in the world for developer tools, and adds tools to a
 * scene from templates. PointerInWorld and AddTool both ask MainCamera, so they follow the same
 * rule for choosing a camera. ToolNames cuts off the extension, and AddTool takes a name in that
 * form.
 */
#include "dev/SceneViewer.h"

#include "dev/drawing/GlDrawerComponent.h"
#include "engine/content/Content.h"
#include "engine/core/Files.h"
#include "engine/core/Time.h"
#include "engine/platform/Input.h"
#include "engine/render/Camera.h"
#include "engine/scene/SceneObject.h"
#include "view/Cameras.h"

namespace {

constexpr const char* ToolsFolder = "templates/dev/tools";

}  // namespace

engine::Camera* SceneViewer::MainCamera() {
    if (engine::Camera* camera = Cameras::MainCamera()) return camera;
    const std::vector<engine::Camera*> cameras = engine::Camera::All();
    return cameras.empty() ? nullptr : cameras.front();
}

engine::Vector2 SceneViewer::PointerInWorld() {
    const engine::Camera* camera = MainCamera();
    return camera ? camera->ScreenToWorld(engine::Input::PointerPosition()).XY() : engine::Vector2();
}

std::vector<std::string> SceneViewer::ToolNames() {
    std::vector<std::string> names = engine::ListFiles(engine::ContentPath(ToolsFolder), ".json");
    // Cuts at the last dot, so "a.b.json" gives "a.b".
    for (std::string& name : names) name.erase(name.rfind('.'));
    return names;
}

void SceneViewer::AddTool(const std::string& name) {
    using KeloPhysics::Viewers::GlDrawerComponent;
    // The template of the time tool sets a speed when it is created, but time has to stand still while a
    // level is being built.
    const float timeScale = engine::Time::Scale();
    engine::MakeFromTemplate(engine::JoinPath(ToolsFolder, name));
    engine::Time::SetScale(timeScale);
    const engine::Camera* camera = MainCamera();
    // The check keeps a second tool from adding another drawer to the same camera.
    if (camera && !camera->Object().Get<GlDrawerComponent>()) camera->Object().Add<GlDrawerComponent>();
}
