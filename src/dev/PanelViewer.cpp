/*
 * Builds one panel from its template inside a fresh game_ui, optionally lets its animation play,
 * and optionally saves a picture. SaveScreenshot relies on Show, and Show on Open. The camera and
 * the ui are kept between calls.
 */
#include "dev/PanelViewer.h"

#include "engine/content/Content.h"
#include "engine/platform/Driver.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Renderer.h"
#include "engine/scene/SceneObject.h"
#include "engine/text/Texts.h"
#include "engine/ui/Animator.h"

using engine::SceneObject;

SceneObject* PanelViewer::Open(const std::string& name, int width, int height, const std::string& language) {
    static engine::Ref<SceneObject> camera, ui;
    if (!camera) (camera = &SceneObject::Make("Camera"))->Add<engine::Camera>();
    // Removes the ui of the previous call, so panels don't pile up. Don't keep using a panel from
    // an earlier call.
    if (ui) ui->DestroyNow();
    engine::Screen::SetSize(width, height);
    engine::Texts::SetLanguage(language);
    ui = engine::MakeFromTemplate("panels/game_ui");
    // The game_ui is itself a panel, so asking for it must not nest a second one inside the first.
    SceneObject* panel = name == "game_ui" ? ui.Get() : engine::MakeFromTemplate("panels/" + name, ui);
    if (!panel) return nullptr;
    panel->SetActive(true);
    if (auto* animator = panel->Get<engine::Animator>()) animator->SetBool("visible", true);
    return panel;
}

SceneObject* PanelViewer::Show(const std::string& name, int width, int height, const std::string& language) {
    SceneObject* panel = Open(name, width, height, language);
    if (panel) engine::Driver::RunSeconds(0.5);  // until the opening animation has ended
    return panel;
}

engine::FileResult PanelViewer::SaveScreenshot(const std::string& name, int width, int height,
                                               const std::string& language, const std::string& file) {
    // Without a panel no file is written, and the caller gets EIO.
    return Show(name, width, height, language) ? engine::SaveScreenshot(file) : engine::FileResult{EIO};
}
