#pragma once

#include <optional>
#include <vector>

#include "engine/platform/Input.h"

namespace engine {

// The fingers on the screen, and which of them act: the pointer, and at most one more, which pinches with it.
// All others rest. A thumb that holds the phone, or the ball of the hand, takes nothing from the one that
// acts, whoever came first; it acts only once it moves, and to tremble is no movement.
class Fingers {
  public:
    // How far a finger may slip and still taps: 10 pixels, and more of them on a larger screen.
    static float Slip();

    bool Has(int id) const;
    bool HasPointer() const { return m_Pointer.has_value(); }
    bool IsPointer(int id) const { return m_Pointer == id; }
    bool PointerRests() const;
    bool PointerHasMoved() const;  // farther than one that rests
    void PutPointerToRest();
    // Another one has acted since the pointer landed, beside it or in its place: what it pressed isn't meant.
    bool HavePinched() const { return m_HavePinched; }

    // What the pointer carries is not for another finger to take.
    void BeginFrame(bool pointerCarries);
    void Land(int id, Vector2 place);  // as the pointer, if there is none
    void Move(int id, Vector2 place);
    void Lift(int id);

    void CollectActing(std::vector<Touch>& touches) const;  // the pointer first

  private:
    struct Finger {
        Touch touch;
        Vector2 restPlace;
        float restsSince = 0.0f;
        float joinsUntil = 0.0f;  // as long as it moves by then, it makes a pinch of what the pointer began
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

bool IsStill();  // the finger that presses has only trembled until now, so it may be one that rests
bool IsPinch();  // another has joined it, so that it presses nothing

}  // namespace Input

}  // namespace engine
