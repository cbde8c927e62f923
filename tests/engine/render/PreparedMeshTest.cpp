/*
 * Preloads several meshes, then loads each twice and compares the two results, both as data and as
 * drawn pictures. One renderer shows all the meshes in turn, so the pictures differ only by the
 * mesh. One name doesn't exist and has to fail in both ways.
 */
#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/core/Log.h"
#include "engine/platform/Screen.h"
#include "engine/render/Camera.h"
#include "engine/render/Mesh.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/Renderer.h"
#include "engine/render/Texture.h"
#include "engine/scene/SceneObject.h"

using namespace engine;

TEST(PreparedMeshes, AreLikeThoseThatAreMadeAtOnce) {
    Screen::SetSize(64, 36);
    SceneObject::Make("Camera").Add<Camera>().GetTransform().SetPosition({0.0f, 0.0f, -10.0f});
    MeshRenderer& shown = SceneObject::Make("Mesh").Add<MeshRenderer>();
    shown.m_Material = std::make_shared<Material>();
    const auto pictureOf = [&](const std::shared_ptr<const Mesh>& mesh) {
        shown.m_Mesh = mesh;
        return TakeScreenshot()->ToPng();
    };
    const std::string names[] = {"themes/savanna/meshes/bank_2", "themes/savanna/meshes/bank_3",
                                 "themes/zen_gardens/meshes/bank", "vehicles/van/body", "no/such/mesh"};
    // All are requested before any is awaited, so that several can be in preparation together.
    for (const std::string& name : names) Mesh::Preload(name);
    for (const std::string& name : names) {
        while (!Mesh::Preload(name)) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        // The order counts: the test relies on the first Load taking the preloaded mesh and the
        // second making its own.
        const auto prepared = Mesh::Load(name), made = Mesh::Load(name);
        ASSERT_EQ(!prepared, !made) << name;
        if (!made) continue;
        EXPECT_EQ(prepared->vertices, made->vertices) << name;
        EXPECT_EQ(prepared->colors, made->colors) << name;
        EXPECT_EQ(prepared->triangles, made->triangles) << name;
        EXPECT_EQ(pictureOf(prepared), pictureOf(made)) << name;
        // Guards the comparison above, which two empty pictures would pass as well.
        EXPECT_NE(pictureOf(made), pictureOf(nullptr)) << name;
    }
    EXPECT_EQ(TakeLog().size(), 2u);  // of the missing one
}
