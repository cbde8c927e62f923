#pragma once

// Pop-ups that the player can do without. The numbers are stored in profiles.
enum class PopUpWarningCategory : int {
    NONE,
    SPLIT_JOINT_CREATION,
    UNSEEN_NOTIFICATIONS,
    OLDER_PHYSICS_ENGINE,
    APP_STORE_RATE,
};
