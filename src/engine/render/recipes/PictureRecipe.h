#pragma once

#include <memory>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"

namespace engine {

class Texture;

// One shape of a PictureRecipe. Positions are in pixels from the picture's lower left corner.
struct PictureShape {
    FIELDS(PictureShape)
    // The shape is one of these: a rectangle, a circle or an outline.
    Rect rectangle;
    float corner = 0.0f;  // radius of the rectangle's corners
    Vector2 center;       // center and radius of the circle
    float radius = 0.0f;
    std::vector<Vector2> outline;
    bool isOpen = false;  // the outline is a line, without an inside

    Color fill = Color::Clear();
    Color line = Color::Clear();
    float lineWidth = 0.0f;  // half of it lies on each side of the edge
    float softness = 1.0f;   // width of the transition at the edges in pixels: 1 is sharp, shadows use more
    bool cuts = false;       // makes everything below the shape transparent instead

    float DistanceTo(Vector2 point) const;  // negative inside
    Rect Bounds() const;                    // without the line's width
};

// A picture in content/ that is described by shapes. Each shape covers those before it in the list.
struct PictureRecipe {
    FIELDS(PictureRecipe)
    int width = 64;
    int height = 64;
    bool repeats = false;                 // for textures that are repeated, such as those of lines and floors
    bool hasMipmaps = false;              // for pictures that are shown in several sizes
    std::shared_ptr<const Texture> base;  // a picture of the same size, over which the shapes are drawn
    std::vector<PictureShape> shapes;

    std::shared_ptr<Texture> Blank() const;  // an empty texture; DrawOn() fills it when it is first used
    void DrawOn(Texture& blank) const;
};

}  // namespace engine
