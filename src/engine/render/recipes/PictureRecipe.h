#pragma once

#include <memory>
#include <vector>

#include "engine/content/Fields.h"
#include "engine/math/Color.h"
#include "engine/math/Rect.h"

namespace engine {

class Texture;

// One shape of a drawn picture. Places are pixels from its lower left corner.
struct PictureShape {
    FIELDS(PictureShape)
    // One of these.
    Rect rectangle;
    float corner = 0.0f;  // radius of its corners
    Vector2 center;       // of a circle
    float radius = 0.0f;
    std::vector<Vector2> outline;
    bool isOpen = false;  // the outline is a path, not a shape

    Color fill = Color::Clear();
    Color line = Color::Clear();
    float lineWidth = 0.0f;  // half of it to each side of the edge
    float softness = 1.0f;   // pixels over which edges fade: 1 is sharp, a shadow takes more
    bool cuts = false;       // takes away what lies below instead

    float DistanceTo(Vector2 place) const;  // below 0 inside
    Rect Bounds() const;                    // without its line
};

// A picture in content/ that is drawn from shapes, the lowest first.
struct PictureRecipe {
    FIELDS(PictureRecipe)
    int width = 64;
    int height = 64;
    bool repeats = false;                 // for lines and floors
    bool hasMipmaps = false;              // for what is seen at many sizes
    std::shared_ptr<const Texture> base;  // a picture of the same size to draw on
    std::vector<PictureShape> shapes;

    std::shared_ptr<Texture> Blank() const;
    void DrawOn(Texture& blank) const;
};

}  // namespace engine
