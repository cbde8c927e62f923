#pragma once

namespace engine {

// Implemented by components that know how much room they need. An Element with m_Fit takes that size.
class SizedContent {
  public:
    virtual ~SizedContent() = default;
    virtual float PreferredWidth() const = 0;
    virtual float PreferredHeight(float width) const = 0;
};

}  // namespace engine
