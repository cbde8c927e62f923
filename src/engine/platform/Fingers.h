#pragma once

#include <optional>
#include <vector>

#include "engine/platform/Input.h"

namespace engine {

// The fingers on the screen, and which of them act: the pointer, and at most one more, which pinches with it.
// All others rest. A thumb that holds the phone, or the ball of the hand, takes nothing from the one that
// acts, whoever came first; it acts only once it moves.
class Fingers {
  public:
    // How far a finger may slip and still taps or rests: 10 pixels, and more of them on a larger screen.
    static float Slip();

    bool Has(int id) const;
    bool HasPointer() const { return m_Pointer.has_value(); }
    bool IsPointer(int id) const { return m_Pointer == id; }
    bool PointerRests() const;
    void PutPointerToRest() { Find(*m_Pointer)->acts = false, m_Pointer.reset(); }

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
        bool hasMoved = false;
        bool acts = false;
    };
    Finger* Find(int id);
    bool Rests(const Finger& finger) const;
    bool HasRoomForAnother() const;

    std::vector<Finger> m_Fingers;
    std::optional<int> m_Pointer;
    bool m_PointerCarries = false;
};

}  // namespace engine
