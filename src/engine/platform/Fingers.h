#pragma once

#include <optional>
#include <vector>

#include "engine/platform/Input.h"

namespace engine {

// Tracks all fingers on the screen and decides which of them act. One is the pointer, and at most one other
// can pinch with it. All others rest, such as a thumb that holds the phone. A resting finger has no effect on
// the pointer, even if it landed first. It acts only after it has clearly moved, more than by trembling.
class Fingers {
  public:
    // How far a finger may move and still tap: 10 pixels, or more on a screen that is higher than 720.
    static float Slip();

    bool Has(int id) const;
    bool HasJustMoved(int id) const;  // since BeginFrame
    bool HasPointer() const { return m_Pointer.has_value(); }
    bool IsPointer(int id) const { return m_Pointer == id; }
    bool PointerRests() const;
    bool PointerHasMoved() const;  // further than a resting finger trembles
    void PutPointerToRest();
    // Another finger has acted since the pointer landed, so what the pointer has pressed doesn't count.
    bool HavePinched() const { return m_HavePinched; }

    // `pointerCarries` means that the pointer is dragging something, which no other finger can take over.
    void BeginFrame(bool pointerCarries);
    void Land(int id, Vector2 place);  // becomes the pointer if there is none
    void Move(int id, Vector2 place);
    void Lift(int id);

    void CollectActing(std::vector<Touch>& touches) const;  // the pointer comes first

  private:
    struct Finger {
        Touch touch;
        // Where the finger has stayed, except for trembling, and since when on Time::HandNow().
        Vector2 restPlace;
        float restsSince = 0.0f;
        float joinsUntil = 0.0f;  // if it moves before this time, the press of the pointer turns into a pinch
        bool hasMoved = false;
        bool acts = false;
    };
    Finger* Find(int id);
    const Finger* Pointer() const;
    bool IsInStroke() const;
    bool Rests(const Finger& finger) const;
    int CountActing() const;

    std::vector<Finger> m_Fingers;
    std::optional<int> m_Pointer;
    bool m_PointerCarries = false;
    bool m_HavePinched = false;
};

namespace Input {

bool IsStill();  // the finger that presses has hardly moved until now, so it may be a resting one
bool IsPinch();  // a second finger has joined the first, which therefore presses nothing

}  // namespace Input

}  // namespace engine
