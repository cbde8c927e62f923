/*
 * Checks the polygon helpers: winding, outline validity, cutting into chunks, convex partition and
 * triangulation, and also the packing of feature keys. Shared outlines and small generators feed
 * the tests. The partition and triangulation tests rely mainly on area: pieces that are wound one
 * way and add up to the outline's area have neither lost nor doubled any of it. Random outlines
 * come from a fixed seed, so a failure can be repeated with the index in its trace.
 */
#include "physics/math/Geometry.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <numeric>
#include <random>

#include "engine/core/Log.h"
#include "physics/math/shapes/ConvexDecomposer.h"
#include "physics/math/shapes/Feature.h"
#include "physics/math/shapes/PolygonUtil.h"
#include "physics/math/shapes/TriangulatorBridges.h"

using namespace Kelo::Geometry;
using namespace Kelo::Physics;
using Kelo::Math::Vec2;
using Vertices = std::vector<Vec2>;

namespace {

const Vertices Square = {{0, 0}, {1, 0}, {1, 1}, {0, 1}};
// The sides {0, 0}-{1, 1} and {1, 0}-{0, 1} cross at {0.5, 0.5}. The two loops wind in opposite
// ways and their signed areas cancel to 0, so the outline has no direction.
const Vertices BowTie = {{0, 0}, {1, 1}, {1, 0}, {0, 1}};
const Vertices Corner = {{0, 0}, {2, 0}, {2, 1}, {1, 1}, {1, 2}, {0, 2}};

Vertices Reversed(Vertices vertices) {
    std::reverse(vertices.begin(), vertices.end());
    return vertices;
}

// Returns vertices whose x is their index.
Vertices Numbered(int count) {
    Vertices vertices;
    for (int i = 0; i < count; ++i) vertices.emplace_back(static_cast<float>(i), 0.0f);
    return vertices;
}

// Grows an outline corner by corner on a small grid, so that many corners are on one line.
Vertices RandomOutline(std::mt19937& random, size_t corners) {
    // Steps are whole numbers from -3 to 3. Corners therefore stay on whole coordinates, and the
    // exact comparison below finds duplicates.
    const auto step = [&] { return static_cast<float>(random() % 7) - 3.0f; };
    Vertices outline = {{0, 0}, {2, 0}, {0, 2}};
    // Many tries are rejected, so the limit ends the loop even if no further corner fits. The
    // outline may then have fewer corners than asked for.
    for (int tries = 0; tries < 400 && outline.size() < corners; ++tries) {
        const size_t place = random() % outline.size();
        const Vec2 corner = outline[place] + Vec2{step(), step()};
        if (std::ranges::count(outline, corner) > 0) continue;
        outline.insert(outline.begin() + place, corner);
        // The new corner sits at `place`, so erasing there restores the last valid outline.
        if (!PolygonUtil::IsValid(outline)) outline.erase(outline.begin() + place);
    }
    return outline;
}

}  // namespace

TEST(Geometry, WindingDirection) {
    EXPECT_EQ(GetWindingDirection(Square), WindingDirection::CounterClockWise);
    EXPECT_EQ(GetWindingDirection(Reversed(Corner)), WindingDirection::ClockWise);
    EXPECT_EQ(GetWindingDirection(Vertices{{0, 0}, {1, 0}}), WindingDirection::CounterClockWise);
    engine::SetLogPrinted(false);
    // Empties the log, so that entry 0 below is the message about the bow tie.
    engine::TakeLog();
    EXPECT_EQ(GetWindingDirection(BowTie), WindingDirection::Invalid);
    EXPECT_EQ(engine::TakeLog().at(0).text, "Winding broken");
}

TEST(PolygonUtil, ValidOutlines) {
    // Corners 0.005 apart count as one, and a corner 0.005 from another side counts as touching
    // it. The second case is left with two distinct corners and fails, while the fourth still has
    // four and passes.
    const struct {
        const char* what;
        Vertices outline;
        bool valid;
    } cases[] = {
        {"triangle", {{0, 0}, {1, 0}, {0, 1}}, true},
        {"two distinct corners", {{0, 0}, {1, 0}, {1, 0.005f}}, false},
        {"corner", Corner, true},
        {"near-duplicate of the first corner", {{0, 0}, {1, 0}, {1, 1}, {0, 1}, {0, 0.005f}}, true},
        {"bow tie", BowTie, false},
        {"corner on another side", {{0, 0}, {2, 0}, {2, 2}, {1, 0.005f}, {0, 2}}, false},
        {"spike", {{0, 0}, {1, 0}, {0.5f, 0.005f}, {0.5f, 1}, {0, 1}}, false},
        {"nothing", {}, false},
    };
    for (const auto& [what, outline, valid] : cases) EXPECT_EQ(PolygonUtil::IsValid(outline), valid) << what;
}

// Shapes can have at most 32 vertices, so lists of 40 and 100 are cut into equal parts that share their cut.
TEST(PolygonUtil, LongConvexOutlinesAreCutIntoChunks) {
    std::vector<Vertices> lists = {Numbered(40), Numbered(5), Numbered(100)};
    PolygonUtil::SubdivideConvexShapeVertices_ForMultipleShapes(lists, 32);
    std::vector<size_t> sizes;
    for (const Vertices& list : lists) sizes.push_back(list.size());
    // The short list stays whole and comes first; the parts of the long ones follow. Each cut
    // repeats two vertices: 40 + 2 = 21 + 21, and 100 with three cuts gives 106 = 27 + 27 + 26 +
    // 26.
    EXPECT_EQ(sizes, (std::vector<size_t>{5, 21, 21, 27, 27, 26, 26}));

    const Vertices all = Numbered(40);
    // The cut runs between vertices 19 and 39, so both parts contain these two.
    Vertices first = {all[39]}, second(all.begin() + 20, all.end());
    first.insert(first.end(), all.begin(), all.begin() + 20);
    second.push_back(all[19]);
    EXPECT_EQ(lists[1], first);
    EXPECT_EQ(lists[2], second);
}

TEST(ConvexDecomposer, PiecesAreConvexAndFillTheOutline) {
    const Vertices star = {{0, 3}, {-1, 1}, {-3, 0}, {-1, -1}, {0, -3}, {1, -1}, {3, 0}, {1, 1}};
    // The star has four inward corners. A cut between two of them can straighten both, so two cuts
    // and three pieces are enough.
    for (const auto& [outline, pieceCount] :
         {std::pair(Reversed(Square), 1u), std::pair(Corner, 2u), std::pair(star, 3u)}) {
        const auto pieces = ConvexDecomposer::ConvexPartition(outline);
        EXPECT_EQ(pieces.size(), pieceCount);
        float area = 0;
        for (const Vertices& piece : pieces) {
            area += ConvexDecomposer::GetSignedArea(piece);
            for (size_t i = 0; i < piece.size(); ++i) {
                const Vec2 a = piece[i], b = piece[(i + 1) % piece.size()], c = piece[(i + 2) % piece.size()];
                EXPECT_GE(Cross(b - a, c - b), 0);
            }
        }
        // Pieces are counterclockwise and have positive areas, but the reversed square's own area
        // is -1, hence the absolute value.
        EXPECT_FLOAT_EQ(area, std::fabs(ConvexDecomposer::GetSignedArea(outline)));
    }
    EXPECT_TRUE(ConvexDecomposer::ConvexPartition({}).empty());
    EXPECT_EQ(ConvexDecomposer::CollinearSimplify(Vertices{{0, 0}, {1, 0}, {2, 0}, {0, 2}}).size(), 3u);
}

// Moved and turned off the grid, corners aren't exactly on one line any more. Rounding must not lose any
// area.
TEST(ConvexDecomposer, NothingIsLostOfOutlinesThatWereDrawnOnAGridAndThenMovedAndTurned) {
    std::mt19937 random(1);
    for (int i = 0; i < 300; ++i) {
        SCOPED_TRACE(i);
        Vertices outline = RandomOutline(random, i % 50 == 0 ? 100 : 5 + i % 25);
        // Both choices of `right` are 0.22 long, so odd runs are turned but not scaled
        // differently. One grid square always has an area of 0.0484.
        const Vec2 right = i % 2 == 0 ? Vec2(0.22f, 0.0f) : Vec2(0.176f, 0.132f), up(-right.y, right.x);
        for (Vec2& corner : outline) corner = Vec2(5.1f, 3.3f) + right * corner.x + up * corner.y;

        float area = 0;
        for (const Vertices& piece : ConvexDecomposer::ConvexPartition(outline)) {
            ASSERT_GT(ConvexDecomposer::GetSignedArea(piece), 1e-5f);
            area += ConvexDecomposer::GetSignedArea(piece);
            for (size_t k = 0; k < piece.size(); ++k) {
                const Vec2 a = piece[k], b = piece[(k + 1) % piece.size()], c = piece[(k + 2) % piece.size()];
                ASSERT_GT(Cross(b - a, c - b), -1e-3f);
            }
        }
        // The smallest triangle between grid corners has an area of 0.0242, so losing even one
        // would exceed this tolerance.
        ASSERT_NEAR(area, std::fabs(ConvexDecomposer::GetSignedArea(outline)), 2e-3f);

        std::vector<engine::Vector2> points;
        for (const Vec2 corner : outline) points.emplace_back(corner.x, corner.y);
        // An outline of n corners needs n - 2 triangles, even with corners on a straight line: 100
        // corners give 294 indices.
        ASSERT_EQ(TriangulatorBridges(points).Triangulate().size(), 3 * (points.size() - 2));
    }
}

TEST(TriangulatorBridges, TrianglesFillTheOutline) {
    using engine::Vector2;
    const std::vector<Vector2> straightCorner = {{0, 0}, {1, 0}, {2, 0}, {2, 2}, {0, 2}};
    const std::vector<Vector2> clockwise = {{0, 0}, {0, 2}, {1, 2}, {1, 1}, {2, 1}, {2, 0}};
    for (const auto& [points, area] : {std::pair(straightCorner, 4.0f), std::pair(clockwise, 3.0f)}) {
        const std::vector<int> indices = TriangulatorBridges(points).Triangulate();
        ASSERT_EQ(indices.size(), 3 * (points.size() - 2));
        float sum = 0;
        for (size_t i = 0; i < indices.size(); i += 3) {
            const Vector2 a = points[indices[i]], b = points[indices[i + 1]], c = points[indices[i + 2]];
            // Triangles come out clockwise for either winding of the input, which is why the sum
            // subtracts. The strict comparison also rules out triangles without area, such as one
            // made of the three corners on the straight side.
            EXPECT_LT(Cross(b - a, c - a), 0);
            sum -= Cross(b - a, c - a) / 2;
        }
        EXPECT_FLOAT_EQ(sum, area);
    }
    EXPECT_TRUE(TriangulatorBridges(std::vector<Vector2>{{0, 0}, {1, 0}}).Triangulate().empty());
}

TEST(Feature, KeyHoldsTheTypeInItsLowestByte) {
    const KeloPhysics::Feature feature{KeloPhysics::Feature::Type::PointEdge, 2, 0, 5};
    // From the lowest byte up: 01 for the type, then 02, 00 and 05 in the order of the
    // initializer.
    EXPECT_EQ(feature.key(), 0x05000201u);
    EXPECT_EQ(KeloPhysics::Feature::invalid.key(), 0u);
}
