#pragma once

#include <vector>

#include "engine/render/Camera.h"
#include "engine/render/Drawable.h"
#include "engine/render/gl/DrawList.h"
#include "engine/scene/SceneObject.h"
#include "foundation/utils/UtilsLayers.h"

// Returns the meshes of all edges as they are sent to the graphics device, seen by a camera that sees
// everything.
inline std::vector<engine::DrawList::Instance> DrawnEdges() {
    engine::SceneObject& eye = engine::SceneObject::Make("Eye");
    eye.transform.SetPosition({0.0f, 0.0f, -100.0f});
    engine::DrawList list;
    list.Begin(eye.Add<engine::Camera>([](engine::Camera& camera) { camera.m_OrthographicSize = 1000.0f; }));
    for (const engine::Drawable* drawable : engine::Drawable::All())
        if (drawable->Object().layer == Utils::EDGE_LAYER) drawable->Draw(list);
    list.SortAndBatch();
    eye.DestroyNow();
    return list.Instances();
}
