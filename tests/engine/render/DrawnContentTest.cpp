/*
 * Loads the game's meshes and pictures and fails on missing triangles, normals that aren't of unit
 * length, or anything logged meanwhile.
 */
#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/core/Files.h"
#include "engine/core/Log.h"
#include "engine/render/Mesh.h"
#include "engine/render/Texture.h"

using namespace engine;

namespace {

// Turns files into asset names: "a.json" in "meshes" becomes "meshes/a", without the 5 characters
// of the ending.
std::vector<std::string> NamesIn(const std::string& folder) {
    std::vector<std::string> names;
    for (const std::string& file : ListFilesRecursive(ContentPath(folder), ".json"))
        names.push_back(folder + "/" + file.substr(0, file.size() - 5));
    return names;
}

}  // namespace

// Opens every mesh and picture of the game's content.
TEST(DrawnContent, MeshesAndPicturesAreWhole) {
    // Drops earlier log lines, so that those reported at the end come from this loading.
    TakeLog();
    for (const std::string& name : NamesIn("meshes")) {
        const auto mesh = LoadAsset<Mesh>(name);
        ASSERT_TRUE(mesh) << name;
        EXPECT_FALSE(mesh->triangles.empty()) << name;
        for (const Vector3 normal : mesh->normals) ASSERT_NEAR(normal.Length(), 1.0f, 1e-3f) << name;
    }
    for (const std::string& name : NamesIn("pictures")) EXPECT_TRUE(LoadAsset<Texture>(name)) << name;
    for (const LogLine& line : TakeLog()) ADD_FAILURE() << line.text;
}
