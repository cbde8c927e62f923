#pragma once

// Whether a button that is held acts again in this frame: for the first time after 0.3 s, then every 0.05 s.
// To be called once in each frame of the hold. Both times belong to the caller, who sets them to 0 when a
// hold begins.
bool IsRepeatDue(float& heldSeconds, float& secondsSinceRepeat);
