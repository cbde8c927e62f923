#pragma once

namespace engine {

// What can say how large it wants to be, for elements that take the size of their content.
class SizedContent {
  public:
    virtual ~SizedContent() = default;
    virtual float WantedWidth() const = 0;
    virtual float WantedHeight(float width) const = 0;
};

}  // namespace engine
