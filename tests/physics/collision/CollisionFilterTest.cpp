#include "physics/collision/CollisionFilter.h"

#include <gtest/gtest.h>

using namespace KeloPhysics;

TEST(CollisionFilter, TellsWhichLayersMeet) {
    CollisionFilter filter;
    int pairs = 0;
    int withThemselves = 0;
    for (int a = 0; a < int(Layer::NumValues); ++a) {
        withThemselves += filter.IsColliding(Layer(a), Layer(a));
        for (int b = 0; b <= a; ++b) {
            pairs += filter.IsColliding(Layer(a), Layer(b));
            EXPECT_EQ(filter.IsColliding(Layer(a), Layer(b)), filter.IsColliding(Layer(b), Layer(a)));
        }
    }
    EXPECT_EQ(pairs, 261);
    EXPECT_EQ(withThemselves, 16);

    using enum Layer;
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

    filter.EnableCollision(Vehicle, RoadEdge, false);
    EXPECT_FALSE(filter.IsColliding(RoadEdge, Vehicle));
}
