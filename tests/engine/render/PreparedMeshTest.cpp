#include <gtest/gtest.h>

#include <chrono>
#include <thread>

#include "engine/core/Log.h"
#include "engine/render/Mesh.h"

using engine::Mesh;

TEST(PreparedMeshes, AreLikeThoseThatAreMadeAtOnce) {
    const std::string names[] = {"themes/savanna/meshes/bank_2", "themes/savanna/meshes/bank_3",
                                 "themes/zen_gardens/meshes/bank", "vehicles/van/body", "no/such/mesh"};
    for (const std::string& name : names) Mesh::Prepare(name);
    for (const std::string& name : names) {
        while (!Mesh::Prepare(name)) std::this_thread::sleep_for(std::chrono::milliseconds(1));
        const auto prepared = Mesh::Load(name), made = Mesh::Load(name);
        ASSERT_EQ(!prepared, !made) << name;
        if (!made) continue;
        EXPECT_EQ(prepared->vertices, made->vertices) << name;
        EXPECT_EQ(prepared->colors, made->colors) << name;
        EXPECT_EQ(prepared->triangles, made->triangles) << name;
    }
    EXPECT_EQ(engine::TakeLog().size(), 2u);  // of the missing one
}
