// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "ui/menus/Panel_PopUpBinding.h"
#include "ui/menus/Panel_PopUpBindingConflict.h"
#include "ui/menus/Panel_PopUpVideoSettingsConfirm.h"
#include "ui/menus/Panel_Settings.h"
#include "ui/menus/Panel_SettingsControls.h"
#include "ui/streaming/Panel_SettingsTwitch.h"

FIELDS_OF(Panel_PopUpBinding)
FIELDS_OF(Panel_PopUpBindingConflict)
FIELDS_OF(Panel_PopUpVideoSettingsConfirm)
FIELDS_OF(Panel_Settings, m_ControlsPanel, m_TwitchPanel)
FIELDS_OF(Panel_SettingsControls)
