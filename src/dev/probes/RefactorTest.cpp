/*
 * Builds its ropes through CreateRope as soon as it is enabled, and does nothing afterwards.
 */
#include "dev/probes/RefactorTest.h"

#include "dev/probes/WorldTest.h"
#include "engine/content/FieldValues.h"

FIELDS_OF(RefactorTest, createSceneObjects, justStrings)

void RefactorTest::Enabled() {
    using Kelo::Physics::Core::WorldTest::CreateRope;
    if (justStrings) {
        for (int i = 0; i < 20; i++)
            CreateRope({-50.0f, static_cast<float>(i) * 2.5f}, 50, createSceneObjects);
        return;
    }
    float y = 0.0f;
    // y is lowered before each call, so the ropes lie at -5, -10 and so on down to -25.
    for (const int numSegments : {10, 18, 25, 50, 100})
        CreateRope({0.0f, y -= 5.0f}, numSegments, createSceneObjects);
}
