#include "engine/platform/Screen.h"

namespace engine::Screen {
namespace {

int screenWidth = 1280;
int screenHeight = 720;

}  // namespace

int Width() {
    return screenWidth;
}
int Height() {
    return screenHeight;
}

void SetSize(int width, int height) {
    screenWidth = width;
    screenHeight = height;
}

}  // namespace engine::Screen
