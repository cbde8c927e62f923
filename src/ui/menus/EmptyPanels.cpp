// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "ui/menus/Panel_AchievementPopup.h"
#include "ui/menus/Panel_Achievements.h"
#include "ui/menus/Panel_Campaign.h"
#include "ui/menus/Panel_Credits.h"
#include "ui/menus/Panel_MainMenuNew.h"
#include "ui/menus/Panel_PauseMenu.h"
#include "ui/menus/Panel_PopUpBinding.h"
#include "ui/menus/Panel_PopUpBindingConflict.h"
#include "ui/menus/Panel_PopUpVideoSettingsConfirm.h"
#include "ui/menus/Panel_ReplayTutorial.h"
#include "ui/menus/Panel_Settings.h"
#include "ui/menus/Panel_SettingsControls.h"
#include "ui/streaming/Panel_SettingsTwitch.h"

FIELDS_OF(Panel_AchievementPopup)
FIELDS_OF(Panel_Achievements, m_LockedSprites, m_UnlockedSprites)
FIELDS_OF(Panel_Campaign)
FIELDS_OF(Panel_Credits)
FIELDS_OF(Panel_MainMenuNew)
FIELDS_OF(Panel_PauseMenu)
FIELDS_OF(Panel_PopUpBinding)
FIELDS_OF(Panel_PopUpBindingConflict)
FIELDS_OF(Panel_PopUpVideoSettingsConfirm)
FIELDS_OF(Panel_ReplayTutorial)
FIELDS_OF(Panel_Settings, m_ControlsPanel, m_TwitchPanel)
FIELDS_OF(Panel_SettingsControls)
