/*
 * Runs the side bar with the search options, which the tabs of levels and of campaigns share.
 * SearchFilterUpdate copies the controls into m_SearchFilter, while the search text gets there
 * separately through RefreshSearchText. UpdateLastSearchFilter keeps a copy of the filter, so that
 * a later change can be noticed, and m_ForceSearch asks for a search without any change. Init has
 * to run before the controls are used, so the entry points that may come first call it themselves.
 * The sort order and the two autoplay toggles are also kept in the profile.
 */
#include "ui/online/workshop/Panel_WorkshopSearch.h"

#include <algorithm>
#include <functional>
#include <span>

#include "engine/content/FieldValues.h"
#include "engine/math/Numbers.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/controls/DropDown.h"
#include "engine/ui/controls/Slider.h"
#include "engine/ui/controls/TextField.h"
#include "engine/ui/controls/Toggle.h"
#include "foundation/CommaList.h"
#include "foundation/Localize.h"
#include "foundation/utils/Utils.h"
#include "input/GameInput.h"
#include "online/workshop/WorkshopCaches.h"
#include "progress/Profile.h"
#include "ui/GameUI.h"
#include "ui/PanelHelpers.h"
#include "ui/menus/MenuKeys.h"
#include "ui/online/campaigns/Panel_WorkshopCampaign.h"
#include "ui/online/campaigns/WorkshopCampaignSlotGrid.h"
#include "ui/online/workshop/Panel_Workshop.h"
#include "ui/online/workshop/Panel_WorkshopBrowse.h"
#include "ui/online/workshop/WorkshopSlotGrid.h"
#include "view/audio/InterfaceAudio.h"

FIELDS_OF(Panel_WorkshopSearch, m_SortByDropdown, m_TimeframeDropdown, m_CreatedByDropdown,
          m_SearchInputField, m_FindByIdInputField, m_SearchSidebarCanvasGroup, m_DownloadedToggle,
          m_UndownloadedToggle, m_UnsolvedByMeToggle, m_AutoPlayOnlyToggle, m_ExcludeAutoPlayToggle,
          m_UnsolvedByAnyoneToggle, m_WinRateToggle, m_WinRateParent, m_EasyLabel, m_HardLabel, m_WinRateIcon,
          m_WinRateSlider, m_SearchForButton, m_FindByIdButton, m_ResetSearchOptionsButton)

namespace {

constexpr const char* MOST_RECENT_LOC_ID = "UI_WORKSHOP_MOST_RECENT";
constexpr const char* MOST_RECENTLY_PLAYED_LOC_ID = "UI_WORKSHOP_MOST_RECENTLY_PLAYED";
constexpr const char* MOST_SUBSCRIBED_LOC_ID = "UI_WORKSHOP_MOST_SUBSCRIBED";
constexpr const char* MOST_ENDORSED_LOC_ID = "UI_WORKSHOP_MOST_ENDORSED";
constexpr const char* TODAY_LOC_ID = "UI_WORKSHOP_TODAY";
constexpr const char* PAST_WEEK_LOC_ID = "UI_WORKSHOP_PAST_WEEK";
constexpr const char* PAST_MONTH_LOC_ID = "UI_WORKSHOP_PAST_MONTH";
constexpr const char* PAST_YEAR_LOC_ID = "UI_WORKSHOP_PAST_YEAR";
constexpr const char* ALL_TIME_LOC_ID = "UI_WORKSHOP_ALL_TIME";
constexpr const char* COMMUNITY_LOC_ID = "UI_WORKSHOP_COMMUNITY";
constexpr const char* FOLLOWING_LOC_ID = "UI_WORKSHOP_FOLLOWING";
constexpr const char* SELF_LOC_ID = "UI_WORKSHOP_SELF";

// The texts of each list's options, in the order of its enum.
using SearchOptionKeys = std::span<const char* const>;
constexpr const char* SortByKeys[] = {MOST_RECENT_LOC_ID, MOST_RECENTLY_PLAYED_LOC_ID, MOST_SUBSCRIBED_LOC_ID,
                                      MOST_ENDORSED_LOC_ID};
constexpr const char* TimeframeKeys[] = {TODAY_LOC_ID, PAST_WEEK_LOC_ID, PAST_MONTH_LOC_ID, PAST_YEAR_LOC_ID,
                                         ALL_TIME_LOC_ID};
// The option for a single author has no text here. PopulateCreatedByDropdown appends the author's
// name in its place.
constexpr const char* CreatedByKeys[] = {COMMUNITY_LOC_ID, FOLLOWING_LOC_ID, SELF_LOC_ID};

// The win rate buckets count down while the slider goes up, so this is the bucket at slider value
// 0.
constexpr int EasiestWinRateBucket = 5;

template <class Enum>
std::string SearchOptionText(SearchOptionKeys keys, Enum value) {
    // A negative value becomes a huge number in this cast, so the one comparison below catches
    // values outside the list on both sides.
    const auto index = static_cast<size_t>(value);
    return index < keys.size() ? Localize::Get(keys[index]) : "ERROR";
}

// Sets the options in the current language. The selected one stays selected.
void LocalizeSearchOptions(engine::DropDown& list, SearchOptionKeys keys, const std::string& last = {}) {
    std::vector<std::string> options;
    for (const char* key : keys) options.push_back(Localize::Get(key));
    // An empty text adds no option, which is the case until an author has been chosen.
    if (!last.empty()) options.push_back(last);
    list.SetOptions(options, list.Value());
}

void PlaySearchToggleSound() {
    InterfaceAudio::Play("ui_settings_toggle");
}

// While one toggle is on, it decides the state of another. Afterwards that one returns to what the player had
// chosen.
void ForceSearchToggle(bool isForced, engine::Toggle& other, bool forcedState, bool& restore) {
    // The player's choice has to be saved before the next line overwrites it. If the other toggle
    // was on and is forced off, true is stored here and comes back when the forcing toggle is
    // switched off.
    if (isForced) restore = other.IsOn();
    other.SetOn(isForced ? forcedState : restore);
    other.m_IsInteractable = !isForced;
    PlaySearchToggleSound();
}

// Switching one toggle on switches the opposite one off, but both may be off. std::exchange stores
// the new state and returns the old one, so the profile isn't written when the setting stays the
// same, as when Open copies it to the toggle.
void SaveAutoPlayToggle(bool on, engine::Toggle& opposite, bool& setting) {
    if (on) opposite.SetOn(false);
    if (std::exchange(setting, on) != on) Profile::Save();
    PlaySearchToggleSound();
}

}  // namespace

// Called at the first use rather than when first shown, because the tab reads the controls before that, and
// Panel_WorkshopItem may select an author.
void Panel_WorkshopSearch::Init() {
    // The flag is set before anything else happens, so further calls return at once and no handler
    // is connected twice.
    if (std::exchange(m_IsInitialized, true)) return;
    UpdateDropdownItemLoc();
    SetTimeframeFilter(WorkshopTimeframe::PAST_WEEK);
    // Connected after the list has been filled, so that the filling can't be mistaken for a choice
    // by the player.
    m_SortByDropdown->m_OnChange.Add(this, [this](int) { OnSortByChanged(); });

    ConnectToggles();
    Connect(*m_SearchForButton, this, &Panel_WorkshopSearch::ForceSearch);
    Connect(*m_FindByIdButton, this, &Panel_WorkshopSearch::OnFindById);
    Connect(*m_ResetSearchOptionsButton, this, &Panel_WorkshopSearch::OnResetSearchOptions);
    // The default value is set before the handler is connected, which keeps the slider's sound
    // from playing during the setup.
    m_WinRateSlider->SetValue(DEFAULT_WIN_RATE_SLIDER_VALUE);
    m_WinRateSlider->m_OnChange.Add(this, [this](float) { OnWinRateChanged(); });
    SetSliderActive(m_WinRateToggle->IsOn());

    // This edition doesn't offer these two filters.
    m_WinRateParent->SetActive(false);
    SetShown(*m_UnsolvedByAnyoneToggle, false);
    m_SearchFilter.Clear();
}

void Panel_WorkshopSearch::ConnectToggles() {
    using Self = Panel_WorkshopSearch;
    const std::pair<engine::Toggle*, void (Self::*)(bool)> toggles[] = {
        {m_DownloadedToggle, &Self::OnDownloadedChanged},
        {m_UndownloadedToggle, &Self::OnUndownloadedChanged},
        {m_UnsolvedByAnyoneToggle, &Self::OnUnsolvedByAnyoneChanged},
        {m_UnsolvedByMeToggle, &Self::OnUnsolvedByMeChanged},
        {m_AutoPlayOnlyToggle, &Self::OnAutoPlayOnlyToggleChanged},
        {m_ExcludeAutoPlayToggle, &Self::OnExcludeAutoPlayToggleChanged},
        {m_WinRateToggle, &Self::OnWinRateToggleChanged}};
    // The handlers are member functions. Binding this as their first argument leaves the toggle's
    // new state as the only one to be passed.
    for (const auto& [toggle, handler] : toggles)
        toggle->m_OnChange.Add(this, std::bind_front(handler, this));
}

void Panel_WorkshopSearch::Enabled() {
    Init();
    // Init fills the lists just once. Filling them again here brings them up to date if the
    // language has changed while the side bar was hidden.
    UpdateDropdownItemLoc();
}

// Return starts a search for the text in the field with the focus. By now, Return has already removed the
// focus, so the focus in the previous frame counts.
void Panel_WorkshopSearch::Update() {
    if (MenuKeys::Confirms() && m_SearchInputFieldWasFocused) RefreshSearchText();
    if (MenuKeys::Confirms() && m_FindByInputFieldWasFocused) OnFindById();
    // The focus is recorded after the checks above, so that these still see the state of the
    // previous frame.
    m_SearchInputFieldWasFocused = m_SearchInputField->HasFocus();
    m_FindByInputFieldWasFocused = m_FindByIdInputField->HasFocus();
}

void Panel_WorkshopSearch::LateUpdate() {
    // The timeframe can't be changed while the newest levels are listed. The recently played ones
    // aren't a web search, so the options in the side bar's group are locked and dimmed for them.
    m_TimeframeDropdown->m_IsInteractable = GetSortBy() != WorkshopSortBy::MOST_RECENT;
    const bool isWebSearch = GetSortBy() != WorkshopSortBy::MOST_RECENTLY_PLAYED;
    m_SearchSidebarCanvasGroup->m_IsInteractable = isWebSearch;
    m_SearchSidebarCanvasGroup->m_Alpha = isWebSearch ? 1.0f : 0.5f;
}

// The controls are set before SearchFilterUpdate reads them. In the opposite order the filter
// would hold the previous sort order and autoplay settings.
void Panel_WorkshopSearch::Open(WorkshopSortBy sortBy) {
    Init();
    Object().SetActive(true);
    m_AutoPlayOnlyToggle->SetOn(Profile::m_AutoPlayOnly);
    m_ExcludeAutoPlayToggle->SetOn(Profile::m_ExcludeAutoPlay);
    RefreshSliderHandle();
    SetSortFilter(sortBy);
    SearchFilterUpdate();
    ClearInputFields();
}

void Panel_WorkshopSearch::Close() {
    Object().SetActive(false);
}

// Brings the filter in line with the controls. The search text is left out on purpose of this
// copy: it changes through RefreshSearchText, so that typing doesn't alter the filter letter by
// letter.
void Panel_WorkshopSearch::SearchFilterUpdate() {
    Init();
    WorkshopSearchFilter& filter = m_SearchFilter;
    filter.m_AutoPlayOnly = m_AutoPlayOnlyToggle->IsOn();
    filter.m_ExcludeAutoPlay = m_ExcludeAutoPlayToggle->IsOn();
    filter.m_Downloaded = m_DownloadedToggle->IsOn();
    filter.m_ExcludeSubscribed = m_UndownloadedToggle->IsOn();
    filter.m_UnsolvedByAnyone = m_UnsolvedByAnyoneToggle->IsOn();
    filter.m_UnsolvedByMe = m_UnsolvedByMeToggle->IsOn();
    UpdateWinRateBucket();
    filter.m_SortBy = GetSortBy();
    filter.m_CreatedBy = GetCreatedBy();
    filter.m_Timeframe = GetTimeframe();
    filter.m_UserId =
        filter.m_CreatedBy == WorkshopCreatedBy::INDIVIDUAL ? m_UserNameIdMap[m_AuthorName] : "";
}

void Panel_WorkshopSearch::RefreshSearchText() {
    m_SearchFilter.m_SearchText = Utils::Trim(m_SearchInputField->Text());
}

// To be called once the current filter has been used for a search. It also ends a request made by
// ForceSearch, which would otherwise stay in effect.
void Panel_WorkshopSearch::UpdateLastSearchFilter() {
    m_LastSearchFilter = m_SearchFilter;
    m_ForceSearch = false;
}

bool Panel_WorkshopSearch::IsInputFieldFocused() const {
    return m_SearchInputField->HasFocus() || m_FindByIdInputField->HasFocus();
}

void Panel_WorkshopSearch::ClearInputFields() {
    m_SearchInputField->SetText("");
    m_FindByIdInputField->SetText("");
}

WorkshopSortBy Panel_WorkshopSearch::GetSortBy() const {
    // The position in the list is the enum's value. The order of SortByKeys must therefore match
    // the enum, and the same holds for the two getters below with their lists.
    return static_cast<WorkshopSortBy>(m_SortByDropdown->Value());
}

WorkshopTimeframe Panel_WorkshopSearch::GetTimeframe() const {
    return static_cast<WorkshopTimeframe>(m_TimeframeDropdown->Value());
}

WorkshopCreatedBy Panel_WorkshopSearch::GetCreatedBy() const {
    return static_cast<WorkshopCreatedBy>(m_CreatedByDropdown->Value());
}

void Panel_WorkshopSearch::SetSortFilter(WorkshopSortBy sortBy) {
    // A stored -1, for example, selects the first option. Numbers that are too large are passed on
    // unchanged.
    m_SortByDropdown->SetValue(std::max(static_cast<int>(sortBy), 0));  // the profile may contain any number
}

void Panel_WorkshopSearch::SetTimeframeFilter(WorkshopTimeframe timeframe) {
    m_TimeframeDropdown->SetValue(static_cast<int>(timeframe));
}

void Panel_WorkshopSearch::SetCreatedByFilter(WorkshopCreatedBy createdBy) {
    m_CreatedByDropdown->SetValue(static_cast<int>(createdBy));
}

std::string Panel_WorkshopSearch::GetSortByText(WorkshopSortBy sortBy) {
    return SearchOptionText(SortByKeys, sortBy);
}

std::string Panel_WorkshopSearch::GetTimeframeText(WorkshopTimeframe timeframe) {
    return SearchOptionText(TimeframeKeys, timeframe);
}

std::string Panel_WorkshopSearch::GetCreatedByText(WorkshopCreatedBy createdBy) {
    return SearchOptionText(CreatedByKeys, createdBy);
}

void Panel_WorkshopSearch::UpdateDropdownItemLoc() {
    PopulateSortByDropdown();
    PopulateTimeframeDropdown();
    PopulateCreatedByDropdown(m_AuthorName);
}

void Panel_WorkshopSearch::PopulateSortByDropdown() {
    // While this is set, OnSortByChanged ignores the list, so replacing its texts can't write a
    // sort order to the profile.
    m_IsRefreshing = true;
    LocalizeSearchOptions(*m_SortByDropdown, SortByKeys);
    m_IsRefreshing = false;
}

void Panel_WorkshopSearch::PopulateTimeframeDropdown() {
    LocalizeSearchOptions(*m_TimeframeDropdown, TimeframeKeys);
}

void Panel_WorkshopSearch::PopulateCreatedByDropdown(const std::string& username) {
    // Remembered because UpdateDropdownItemLoc fills the list again with this name, and
    // SearchFilterUpdate looks up the author's ID by it.
    m_AuthorName = username;
    LocalizeSearchOptions(*m_CreatedByDropdown, CreatedByKeys, username);
}

void Panel_WorkshopSearch::FilterByUser(const ResponseData::User& user) {
    Init();
    // An author without a display name is listed under the ID.
    const std::string& name = user.displayName.empty() ? user.id : user.displayName;
    m_UserNameIdMap[name] = user.id;  // if two authors have the same name, the latest one counts
    // The author's option must exist before the next line can select it. An empty ID selects the
    // whole community instead.
    PopulateCreatedByDropdown(name);
    SetCreatedByFilter(user.id.empty() ? WorkshopCreatedBy::COMMUNITY : WorkshopCreatedBy::INDIVIDUAL);
    // Set at once, so that the filter already names the author before the next SearchFilterUpdate.
    m_SearchFilter.m_UserId = user.id;
}

void Panel_WorkshopSearch::OnFindById() {
    FindById(Utils::Trim(m_FindByIdInputField->Text()));
}

void Panel_WorkshopSearch::FindById(const std::string& id) {
    if (id.empty()) return;
    const Panel_Workshop& window = *GameUI::m_Instance->m_Workshop;
    // The side bar serves both tabs, so the active one decides whether the ID is looked up as a
    // campaign or as a level. If neither is active, nothing happens.
    if (window.m_WorkshopCampaignPanel->IsActiveAndEnabled())
        window.m_WorkshopCampaignPanel->m_WorkshopCampaignSlotGrid->DownloadSingleCampaignAsync(id);
    else if (window.m_WorkshopBrowsePanel->IsActiveAndEnabled())
        window.m_WorkshopBrowsePanel->m_WorkshopSlotGrid->DownloadSingleItemAsync(id);
}

// A late reply may open this side bar behind the other tab. Its changes aren't saved then.
void Panel_WorkshopSearch::OnSortByChanged() {
    if (m_IsRefreshing || !IsActiveAndEnabled()) return;
    // Campaigns and levels each have their own sort order in the profile, and the tab that is open
    // decides which one is stored.
    const bool isOfCampaigns = GameUI::m_Instance->m_Workshop->m_WorkshopCampaignPanel->IsActiveAndEnabled();
    (isOfCampaigns ? Profile::m_WorkshopCampaignsSortBy : Profile::m_WorkshopItemsSortBy) = GetSortBy();
    Profile::Save();
}

void Panel_WorkshopSearch::OnDownloadedChanged(bool on) {
    // A level can't be both downloaded and not downloaded. While one of these two toggles is on,
    // the other is off and locked.
    ForceSearchToggle(on, *m_UndownloadedToggle, false, m_UndownloadedToggleRestore);
}

void Panel_WorkshopSearch::OnUndownloadedChanged(bool on) {
    ForceSearchToggle(on, *m_DownloadedToggle, false, m_DownloadedToggleRestore);
}

void Panel_WorkshopSearch::OnUnsolvedByAnyoneChanged(bool on) {
    // A level that nobody has solved is also unsolved by the player, so that toggle is forced on
    // rather than off.
    ForceSearchToggle(on, *m_UnsolvedByMeToggle, true, m_UnsolvedByMeToggleRestore);
}

// There is nothing to store here, because SearchFilterUpdate reads the toggle's state itself.
void Panel_WorkshopSearch::OnUnsolvedByMeChanged(bool) {
    PlaySearchToggleSound();
}

void Panel_WorkshopSearch::OnAutoPlayOnlyToggleChanged(bool on) {
    SaveAutoPlayToggle(on, *m_ExcludeAutoPlayToggle, Profile::m_AutoPlayOnly);
}

void Panel_WorkshopSearch::OnExcludeAutoPlayToggleChanged(bool on) {
    SaveAutoPlayToggle(on, *m_AutoPlayOnlyToggle, Profile::m_ExcludeAutoPlay);
}

void Panel_WorkshopSearch::OnWinRateToggleChanged(bool on) {
    PlaySearchToggleSound();
    SetSliderActive(on);
    // If the toggle is on, UpdateWinRateBucket reads the slider in the next frame.
    m_SearchFilter.m_WinRateBucketIndex = WorkshopSearchFilter::AnyWinRate;
}

void Panel_WorkshopSearch::OnWinRateChanged() {
    InterfaceAudio::Play("ui_settings_value_scroll");
    RefreshSliderHandle();
    UpdateWinRateBucket();
}

// Changes nothing while the slider is being dragged, because each step would start a search.
void Panel_WorkshopSearch::UpdateWinRateBucket() {
    // While the toggle is off, the index keeps the AnyWinRate that OnWinRateToggleChanged has set.
    if (m_WinRateToggle->IsOn() && !GameInput::GetMouseButton(0))
        m_SearchFilter.m_WinRateBucketIndex = GetWinRateBucketIndexFromSliderValue();
}

int Panel_WorkshopSearch::GetWinRateBucketIndexFromSliderValue() const {
    // The scale is reversed: slider value 0 gives bucket 5, 5 gives bucket 0, and 3.6 is rounded
    // to 4 and gives bucket 1.
    return EasiestWinRateBucket - engine::RoundToInt(m_WinRateSlider->Value());
}

void Panel_WorkshopSearch::SetSliderActive(bool active) {
    m_WinRateSlider->m_IsInteractable = active;
    m_EasyLabel->m_Color.a = m_HardLabel->m_Color.a = active ? 1.0f : 0.5f;
}

void Panel_WorkshopSearch::RefreshSliderHandle() {
    const auto bucket = static_cast<size_t>(GetWinRateBucketIndexFromSliderValue());
    // The bucket is used directly as an index, so the slider's range has to match the workshop's
    // list of sprites. A value above 5 would give a negative bucket, which the cast turns into a
    // huge index.
    m_WinRateIcon->m_Picture = GameUI::m_Instance->m_Workshop->m_Sprites.at(bucket);
}

// The three drop-down lists keep their selection.
void Panel_WorkshopSearch::OnResetSearchOptions() {
    ResetSearchText();
    ResetFindByIdText();
    ResetFilters();
    ResetTags();
    ResetWinRate();
    // Comes last, when all controls are back at their defaults. It starts a search even if the
    // reset has changed nothing.
    ForceSearch();
}

// Empties the caches, so that an earlier result isn't simply shown again, and requests a search
// even though the filter may be the same as before. UpdateLastSearchFilter clears the request.
void Panel_WorkshopSearch::ForceSearch() {
    WorkshopCaches::ClearAll();
    m_ForceSearch = true;
}

void Panel_WorkshopSearch::ResetSearchText() {
    m_SearchInputField->SetText("");
    // Needed because clearing the field alone leaves the old text in the filter.
    RefreshSearchText();
}

void Panel_WorkshopSearch::ResetFindByIdText() {
    m_FindByIdInputField->SetText("");
}

void Panel_WorkshopSearch::ResetTags() {
    m_AutoPlayOnlyToggle->SetOn(false);  // the only tag that has a toggle
}

void Panel_WorkshopSearch::ResetFilters() {
    // Has to come before the loop. Switching off a toggle that forces another one gives that one
    // its remembered state, which could switch it on again after the loop has passed it.
    m_DownloadedToggleRestore = m_UndownloadedToggleRestore = m_UnsolvedByMeToggleRestore = false;
    for (const auto& toggle : {m_AutoPlayOnlyToggle, m_ExcludeAutoPlayToggle, m_DownloadedToggle,
                               m_UndownloadedToggle, m_UnsolvedByAnyoneToggle, m_UnsolvedByMeToggle}) {
        toggle->SetOn(false);
        // A toggle may still be locked by another one that was on, so they are all unlocked here.
        toggle->m_IsInteractable = true;
    }
}

void Panel_WorkshopSearch::ResetWinRate() {
    // Switched off before the slider moves. UpdateWinRateBucket does nothing while the toggle is
    // off, so the default value doesn't end up in the filter as a bucket.
    m_WinRateToggle->SetOn(false);
    m_WinRateSlider->SetValue(DEFAULT_WIN_RATE_SLIDER_VALUE);
}

std::string Panel_WorkshopSearch::FormatAsCommaDelimited(const std::vector<std::string>& tags) {
    return CommaList(tags);
}
