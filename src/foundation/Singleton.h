#pragma once

namespace Common::Base2 {

// The single instance of a class, created on first use. It is never destroyed, because scene objects still
// call it while the program ends.
template <class TClass>
class Singleton {
  public:
    static TClass& instance() {
        static TClass& instance = *new TClass();
        return instance;
    }
};

}  // namespace Common::Base2
