/*
 * Draws figures through static calls and checks the lines and labels they leave in the queue. The
 * queue and the current colour are shared state, so the order of calls matters: Clear empties both
 * lists but keeps the colour, which is why green is set only once. The reference to the lines is
 * taken once and has to show what later calls add or remove.
 */
#include "physics/math/GlDrawer.h"

#include <gtest/gtest.h>

#include <cmath>

using engine::Color;
using engine::Quaternion;
using engine::Vector3;
using KeloPhysics::Viewers::GlDrawer;

TEST(GlDrawer, QueuesFiguresAsLines) {
    const Color green(0, 1, 0), red(1, 0, 0);
    GlDrawer::Clear();
    GlDrawer::SetColor(green);
    GlDrawer::DrawArrow({1, 1}, {4, 0}, red);
    GlDrawer::DrawArrow({}, {});  // has no length, so nothing is drawn
    const auto& lines = GlDrawer::Lines();
    ASSERT_EQ(lines.size(), 4u);
    // The arrow runs from (1, 1) by (4, 0) to its tip at (5, 1). The shaft stops 0.25 before the
    // tip, at the base of the head.
    EXPECT_EQ(lines[0].to, Vector3(4.75f, 1));
    EXPECT_EQ(lines[1].from, Vector3(5, 1));
    EXPECT_NEAR((lines[3].from - lines[3].to).Length(), 0.33f * 0.25f, 1e-6f);
    EXPECT_EQ(lines[3].color, red);

    struct Case {
        void (*draw)();
        size_t numLines;
        float totalLength;
        Vector3 middle;
    };
    for (const Case& c :
         {Case{[] {
                   GlDrawer::DrawCross({1, 2, 3}, 2, 30);
               },
               2,
               4,
               {1, 2, 3}},
          Case{[] {
                   // Each of the 24 chords is 2 * 0.5 * sin(7.5 degrees) = 0.13053 long, so the
                   // outline is a little shorter than pi.
                   GlDrawer::DrawCircle({1, 2, 3}, 0.5f, 30);
               },
               26,
               // The outline of 24 short lines, and a cross with lines of 1 metre.
               3.1326287f + 2,
               {1, 2, 3}},
          Case{[] {
                   // The size along z has no effect: 2 * (2 + 4) = 12.
                   GlDrawer::DrawWireSquareXY({1, 2, 3}, {2, 4, 9});
               },
               4,
               12,
               {1, 2, 3}},
          Case{[] {
                   // Four edges go along each axis, 4 * (2 + 4 + 9) = 60. Turning the box changes
                   // neither that sum nor its middle.
                   GlDrawer::DrawWireCube({1, 2, 3}, Quaternion::FromEuler({10, 20, 30}), {2, 4, 9});
               },
               12,
               60,
               {1, 2, 3}}}) {
        GlDrawer::Clear();
        c.draw();
        ASSERT_EQ(lines.size(), c.numLines);
        float totalLength = 0;
        Vector3 middle;
        for (const GlDrawer::Line& line : lines) {
            EXPECT_EQ(line.color, green);
            totalLength += (line.to - line.from).Length();
            middle += (line.from + line.to) * (0.5f / float(c.numLines));
        }
        EXPECT_NEAR(totalLength, c.totalLength, 1e-4f);
        EXPECT_EQ(middle, c.middle);
    }

    // Nothing was cleared since the cube, so its 12 lines come first and the frame's first axis
    // has index 12. Turned by 90 degrees, it goes from (1, 0) up to (1, 2).
    GlDrawer::DrawRefFrame({{1, 0, 0}, Quaternion::FromEuler({0, 0, 90})}, 2);
    EXPECT_EQ(lines[12].to, Vector3(1, 2));
    EXPECT_EQ(lines[13].color, green);
    GlDrawer::DrawLabel({1, 1}, "12 t");
    ASSERT_EQ(GlDrawer::Labels().size(), 1u);
    EXPECT_EQ(GlDrawer::Labels()[0].color, green);
    GlDrawer::Clear();
    EXPECT_TRUE(lines.empty());
    EXPECT_TRUE(GlDrawer::Labels().empty());
}
