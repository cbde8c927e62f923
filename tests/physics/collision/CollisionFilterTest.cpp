/*
 * Checks the table of a newly made collision filter as a whole first, by symmetry and by a count
 * for each layer, and then by single pairs of layers. Switching a pair off comes last, because the
 * earlier checks read the same filter and expect its initial table.
 */
#include "physics/collision/CollisionFilter.h"

#include <gtest/gtest.h>

#include "engine/core/EnumNames.h"

using namespace KeloPhysics;

TEST(CollisionFilter, TellsWhichLayersMeet) {
    CollisionFilter filter;
    // The number of layers with which each layer collides, in the order of the enum. A change here changes
    // how levels play, so it has to be intended.
    constexpr int numMet[] = {37, 0, 20, 2,  2,  20, 2,  19, 25, 1,  1,  6,  12, 8,  1,  10, 6, 1,  8,
                              6,  1, 5,  21, 20, 21, 19, 23, 21, 23, 23, 21, 23, 25, 22, 25, 3, 21, 2};
    // A layer added to the enum or taken from it stops the build here, instead of shifting the
    // counts against their layers.
    static_assert(std::size(numMet) == size_t(Layer::NumValues));
    for (size_t i = 0; i < std::size(numMet); i++) {
        std::string met;
        int count = 0;
        // The inner loop also visits layer i itself, so a layer that collides with its own kind
        // counts itself once.
        for (size_t other = 0; other < std::size(numMet); other++) {
            EXPECT_EQ(filter.IsColliding(Layer(i), Layer(other)), filter.IsColliding(Layer(other), Layer(i)));
            if (!filter.IsColliding(Layer(i), Layer(other))) continue;
            met += " " + engine::NameOf(Layer(other));
            count++;
        }
        EXPECT_EQ(count, numMet[i]) << engine::NameOf(Layer(i)) << " meets" << met;
    }

    using enum Layer;
    // A count stays the same if one layer is swapped for another, so these pairs pin down
    // particular answers.
    const struct {
        Layer a, b;
        bool meet;
    } cases[] = {
        {CollideEverything, CollideNothing, false},
        {RoadNode, CustomShape_vsNodeAndRoad, false},
        {NonRoadNode, CustomShape_vsNodeAndRoad, true},
        {Bridge, Terrain, false},
        {Bridge, CollideEverything, true},
        {SplitRoadNode, WaterBlock_Trigger, false},
        {DebrisRoadEdge, CustomShape_vsRoad, false},
        {DebrisRoadEdge, Fixed_CustomShape_vsRoad, true},
        {Vehicle, VisibilityArea_Trigger, true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(filter.IsColliding(c.a, c.b), c.meet) << int(c.a) << ", " << int(c.b);

    // Set in one order and asked in the other, since a change has to reach both directions of the
    // table.
    filter.EnableCollision(Vehicle, RoadEdge, false);
    EXPECT_FALSE(filter.IsColliding(RoadEdge, Vehicle));
}
