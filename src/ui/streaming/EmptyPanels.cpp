// The field lists of the panels here that have no source of their own yet.

#include "engine/content/FieldValues.h"
#include "engine/ui/controls/Toggle.h"
#include "ui/streaming/Panel_KeloTwitchAuthor.h"
#include "ui/streaming/Panel_KeloTwitchAutoPlay.h"
#include "ui/streaming/Panel_KeloTwitchBridge.h"
#include "ui/streaming/Panel_KeloTwitchMain.h"
#include "ui/streaming/Panel_KeloTwitchMain_History.h"
#include "ui/streaming/Panel_KeloTwitchMain_Settings.h"
#include "ui/streaming/Panel_SettingsTwitch.h"

FIELDS_OF(Panel_KeloTwitchAuthor)
FIELDS_OF(Panel_KeloTwitchAutoPlay)
FIELDS_OF(Panel_KeloTwitchBridge)
FIELDS_OF(Panel_KeloTwitchMain, m_SettingsPanel, m_HistoryPanel, m_AuthorPanel, m_AutoPlayPanel)
FIELDS_OF(Panel_KeloTwitchMain_History)
FIELDS_OF(Panel_KeloTwitchMain_Settings, m_AutoPlayToggle)
FIELDS_OF(Panel_SettingsTwitch)
