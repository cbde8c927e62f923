#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>

#include "engine/math/Vector2.h"

struct SandboxLayoutData;

// Does what a monkey decides. Each act is a line of text, so that whatever has broken the game can be played
// again, and shortened line by line. Points are in pixels from the lower left corner.
//
//   click x y button              also "double"
//   drag x y x y button
//   tap finger x y                also "swipe finger x y x y"
//   finger number x y             puts a finger there, or moves it there
//   lift number
//   pinch x y before after        two fingers around a point, that many pixels apart
//   wheel notches
//   key code [held code]          numbers of KeyCode
//   write text                    with the keys that a player would press for it
//   size width height             of the window
//   leave                         the player goes to another window or takes a call, and comes back
//   solve                         loads the bridge that the level's file holds, as a save slot would
//   furnish level [kind]          loads a shipped one into the editor, with its bridge, as a save; without a
//                                 budget if it is "unlimited", and "shared" ones are in the workshop already
//   wait frames milliseconds
class ActionPlayer {
  public:
    std::function<void()> m_AfterFrame = [] {};

    // The level that is open, as it was shipped, with the bridge in its file. Null if it isn't a shipped one.
    static std::shared_ptr<const SandboxLayoutData> Solution();

    void Do(const std::string& act);
    int NumFrames() const { return m_NumFrames; }
    bool HasFingersDown() const { return !m_Fingers.empty(); }
    // During the last act, in seconds of processor time.
    double SlowestFrame() const { return m_SlowestFrame; }

  private:
    using Vector2 = engine::Vector2;

    void Frame(double seconds = 1.0 / 60.0);
    void Click(Vector2 at, int button);
    void Drag(Vector2 from, Vector2 to, int button);
    void Swipe(int finger, Vector2 from, Vector2 to);
    void Touch(int finger, Vector2 at);
    void Lift(int finger);
    void Pinch(Vector2 middle, float before, float after);
    void PressKey(int key, int held);
    void Write(const std::string& text);
    void Leave();

    std::map<int, Vector2> m_Fingers;  // those on the screen, and where
    int m_NumFrames = 0;
    double m_SlowestFrame = 0.0;
};
