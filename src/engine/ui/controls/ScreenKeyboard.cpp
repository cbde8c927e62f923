#include "engine/ui/controls/ScreenKeyboard.h"

#include <utility>

namespace engine::ScreenKeyboard {
namespace {

Result reported = Result::None;

}  // namespace

Result TakeResult() {
    return std::exchange(reported, Result::None);
}

void Report(Result result) {
    reported = result;
}

}  // namespace engine::ScreenKeyboard
