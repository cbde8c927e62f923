#pragma once

// Kinds of pop-ups that the player can switch off ("never show again"). A pop-up with NONE always appears.
// The numeric values are stored in profiles.
enum class PopUpWarningCategory : int {
    NONE,
    SPLIT_JOINT_CREATION,
    UNSEEN_NOTIFICATIONS,
    OLDER_PHYSICS_ENGINE,
    APP_STORE_RATE,
};
