#pragma once

#include <optional>
#include <vector>

#include "engine/platform/Input.h"

namespace engine {

// Tracks all fingers on the screen and decides which of them are active. One is the pointer, and at most one
// other can pinch with it. All others rest, such as a thumb that holds the phone. A resting finger has no
// effect on the pointer, even if it landed first. It becomes active once it has clearly moved.
class Fingers {
  public:
    // How far a finger may move and still tap: 10 pixels, or more on a screen that is higher than 720.
    static float TapRadius();

    bool Has(int id) const;
    bool HasJustMoved(int id) const;  // since BeginFrame
    bool HasPointer() const { return m_Pointer.has_value(); }
    bool IsPointer(int id) const { return m_Pointer == id; }
    bool PointerRests() const;
    bool PointerHasMoved() const;  // further than a resting finger trembles
    void PutPointerToRest();
    // Another finger has been active since the pointer landed, so what the pointer has pressed doesn't count.
    bool HavePinched() const { return m_HavePinched; }

    // `pointerDrags` means that the pointer is dragging something, which no other finger can take over.
    void BeginFrame(bool pointerDrags);
    void Land(int id, Vector2 position);  // becomes the pointer if there is none
    void Move(int id, Vector2 position);
    void Lift(int id);

    void CollectActive(std::vector<Touch>& touches) const;  // the pointer comes first

  private:
    struct Finger {
        Touch touch;
        // Where the finger has stayed, except for trembling, and since when on Time::RealNow().
        Vector2 restPosition;
        float restsSince = 0.0f;
        float pinchDeadline =
            0.0f;  // if it moves before this time, the press of the pointer turns into a pinch
        bool hasMoved = false;
        bool isActive = false;
    };
    Finger* Find(int id);
    const Finger* Pointer() const;
    bool IsDragging() const;
    bool Rests(const Finger& finger) const;
    int CountActive() const;

    std::vector<Finger> m_Fingers;
    std::optional<int> m_Pointer;
    bool m_PointerDrags = false;
    bool m_HavePinched = false;
};

namespace Input {

bool IsStill();  // the finger that presses has hardly moved until now, so it may be a resting one
bool IsPinch();  // a second finger has joined the first, which therefore presses nothing

}  // namespace Input

}  // namespace engine
