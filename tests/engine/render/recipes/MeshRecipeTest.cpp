/*
 * Builds meshes from short JSON recipes and checks their shape by bounds, vertices, draw order and
 * glow. MeshOf carries each text through the same steps: parsing, filling a MeshRecipe, making the
 * mesh. Its recipes are written without the surrounding list, so a test can put one part before
 * another by joining texts.
 */
#include "engine/core/Json.h"
#include "engine/render/recipes/MeshRecipe.h"

#include <gtest/gtest.h>

#include "engine/content/Content.h"
#include "engine/render/Mesh.h"

using namespace engine;

namespace {

// The text may hold several parts with commas between them. Errors in its fields fail the test,
// but the mesh is made all the same.
std::unique_ptr<Mesh> MeshOf(const std::string& parts) {
    FieldReader reader("recipe");
    MeshRecipe recipe;
    EXPECT_EQ(RecordFromJson(MeshRecipe::StaticType(), &recipe,
                             ParseContentJson(R"({"parts": [)" + parts + "]}", reader)),
              std::vector<std::string>());
    auto mesh = std::make_unique<Mesh>();
    recipe.Make(*mesh);
    return mesh;
}

}  // namespace

// Compares the lower and upper corner of what each recipe makes.
TEST(MeshRecipe, PartsAreShapedPosedAndRepeated) {
    // Boxes stand on y = 0 and are centered in x and z. So the first one reaches from (-1, 0, -2)
    // to (1, 1, 2) before its size doubles it. In the second case the last of 3 copies is moved by
    // 2 * 5, which puts its right side at 11. In the third, a box whose top is at y = 3 is turned
    // by 90 degrees for each copy and reaches 3 in all four directions.
    const struct {
        const char* part;
        Vector3 low, high;
    } cases[] = {
        {R"({"box": [2, 1, 4], "size": 2})", {-2, 0, -4}, {2, 2, 4}},
        {R"({"box": [2, 1, 2], "copies": 3, "step": [5, 0, 0]})", {-1, 0, -1}, {11, 1, 1}},
        {R"({"box": [1, 1, 1], "position": [0, 2], "copies": 4, "turn": 90})", {-3, -3, -0.5f}, {3, 3, 0.5f}},
        {R"({"box": [2, 1, 2], "position": [1], "at": [[0, 0, 0], [10, 0, 0, 2]]})", {0, 0, -2}, {14, 2, 2}},
        {R"({"parts": [{"box": [2, 1, 2], "position": [3]}], "rotation": 90})", {-1, 2, -1}, {0, 4, 1}},
        {R"({"outline": [[0, 0], [4, 0], [0, 4]], "rounding": 1, "depth": 0})", {0, 0, 0}, {3, 3, 0}},
        {R"({"outline": [[0, 0], [4, 0], [0, 4]], "corners": [0, 9, 0], "depth": 0, "sides": 200})",
         {0, 0, 0},
         {3, 4, 0}},
        {R"({"ball": 2, "scale": [1, 2, 1]})", {-2, -4, -2}, {2, 4, 2}},
        {R"({"path": [[0, 0], [3, 0], [3, 3]], "corner": 1, "radius": 0.5, "sides": 128})",
         {-0.5f, -0.5f, -0.5f},
         {3.5f, 3.5f, 0.5f}},
        {R"({"path": [[0, 0], [3, 0], [3, 3]], "width": 1, "depth": 2})", {0, -0.5f, -1}, {3.5f, 3, 1}},
        {R"({"rectangle": [1, 1, 1, 1], "depth": 2, "taper": [0.5, 3]})", {0.5f, 1, -1}, {2, 6, 1}},
        {R"({"tube": [[0, 0, 0, 1], [0, 3, 0, 0.5]], "sides": 64})", {-1, 0, -1}, {1, 3, 1}},
        {R"({"rectangle": [0, 0, 6, 4], "facet": 3, "ledges": [{"y": 0, "inset": 1}, {"y": 2, "inset": 1, "rough": 0.5}]})",
         {1, 0, 1},
         {5, 2, 3}},
    };
    for (const auto& [part, low, high] : cases) {
        const Box bounds = MeshOf(part)->bounds;
        // Adds the errors of both corners, so one small limit covers all six numbers. Rounded
        // shapes need many sides to come this close.
        EXPECT_LT((bounds.Min() - low).Length() + (bounds.Max() - high).Length(), 0.01f) << part;
    }
}

// Random placement must not change when other parts are added before.
TEST(MeshRecipe, ChanceFallsAlikeWhateverElseTheRecipeHolds) {
    const std::string wood =
        R"({"box": [1, 1, 1], "copies": 5, "scatter": [9, 0, 9], "vary": 0.3, "spin": 90})";
    // The circle draws random numbers too, so a sequence shared by the parts would move the boxes
    // after it.
    const auto alone = MeshOf(wood), second = MeshOf(R"({"circle": 1, "scatter": [1]}, )" + wood);
    // Makes sure that the copies are really scattered. If they all lay in one place, the
    // comparison would show little.
    EXPECT_GT(alone->bounds.extents.x, 2.0f);
    // Compares from the end, since the boxes come last in both meshes and the circle's vertices
    // only stand before them.
    EXPECT_TRUE(std::equal(alone->vertices.rbegin(), alone->vertices.rend(), second->vertices.rbegin()));
}

// Soft shadows ("blur") are transparent, so they have to be drawn after everything else.
TEST(MeshRecipe, ShadesComeLastAndGlowStaysWithItsPart) {
    // The blurred part is listed first on purpose, so that its triangles have to change places
    // with those of the box.
    const auto mesh = MeshOf(R"({"blur": 1, "sides": 8}, {"box": [1, 1, 1], "position": [0, 5], "glow": 1})");
    ASSERT_EQ(mesh->transparentIndexCount, 8u * 9u);  // 3 triangles for each side
    for (size_t i = 0; i < mesh->triangles.size(); i++) {
        const uint32_t corner = mesh->triangles[i];
        // The box stands at a height of 5 and the shade near 0, so the height tells which part a
        // corner belongs to.
        const bool isBox = mesh->vertices[corner].y > 4.0f;
        // Solid triangles fill the front of the index list, and the last transparentIndexCount
        // indices are the shade's.
        EXPECT_EQ(isBox, i < mesh->triangles.size() - mesh->transparentIndexCount);
        EXPECT_EQ(mesh->glows[corner], isBox ? 1.0f : 0.0f);
    }
}
