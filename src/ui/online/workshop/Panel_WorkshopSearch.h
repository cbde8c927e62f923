#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/scene/Component.h"
#include "online/client/ResponseData.h"
#include "online/workshop/WorkshopSearchFilter.h"

namespace engine {
class Button;
class CanvasGroup;
class DropDown;
class Image;
class Label;
class Slider;
class TextField;
class Toggle;
}  // namespace engine

// The side bar in the tabs of levels and of campaigns. Its controls write into `m_SearchFilter`, and the tab
// checks in every frame whether that has changed.
class Panel_WorkshopSearch : public engine::Component {
    FIELDS(Panel_WorkshopSearch)
    static constexpr float DEFAULT_WIN_RATE_SLIDER_VALUE = 3.0f;  // from 0 (easiest levels) to 5 (hardest)

    engine::Ref<engine::DropDown> m_SortByDropdown, m_TimeframeDropdown, m_CreatedByDropdown;
    engine::Ref<engine::TextField> m_SearchInputField, m_FindByIdInputField;
    // The controls that don't affect a list from this device.
    engine::Ref<engine::CanvasGroup> m_SearchSidebarCanvasGroup;
    engine::Ref<engine::Toggle> m_DownloadedToggle, m_UndownloadedToggle, m_UnsolvedByMeToggle,
        m_AutoPlayOnlyToggle, m_ExcludeAutoPlayToggle, m_UnsolvedByAnyoneToggle, m_WinRateToggle;
    engine::Ref<engine::SceneObject> m_WinRateParent;
    engine::Ref<engine::Label> m_EasyLabel, m_HardLabel;
    engine::Ref<engine::Image> m_WinRateIcon;
    engine::Ref<engine::Slider> m_WinRateSlider;
    engine::Ref<engine::Button> m_SearchForButton, m_FindByIdButton, m_ResetSearchOptionsButton;

    WorkshopSearchFilter m_SearchFilter;
    bool m_ForceSearch = false;

    void Enabled() override;
    void Update() override;
    void LateUpdate() override;

    void Open(WorkshopSortBy sortBy);
    void Close();

    void SearchFilterUpdate();  // reads all controls except the text, which RefreshSearchText reads
    void RefreshSearchText();
    bool SearchFilterChanged() const {
        return m_ForceSearch || m_LastSearchFilter.DifferentFrom(m_SearchFilter);
    }
    void UpdateLastSearchFilter();
    bool IsInputFieldFocused() const;

    WorkshopSortBy GetSortBy() const;
    WorkshopTimeframe GetTimeframe() const;
    WorkshopCreatedBy GetCreatedBy() const;
    void SetSortFilter(WorkshopSortBy sortBy);
    void SetTimeframeFilter(WorkshopTimeframe timeframe);
    void SetCreatedByFilter(WorkshopCreatedBy createdBy);
    static std::string GetSortByText(WorkshopSortBy sortBy);
    static std::string GetTimeframeText(WorkshopTimeframe timeframe);
    static std::string GetCreatedByText(WorkshopCreatedBy createdBy);

    void FilterByUser(const ResponseData::User& user);
    void FindById(const std::string& id);
    void ForceSearch();  // searches in the next frame, even if the filter hasn't changed
    int GetWinRateBucketIndexFromSliderValue() const;
    void ClearInputFields();
    static std::string FormatAsCommaDelimited(const std::vector<std::string>& tags);

  private:
    void Init();
    void ConnectToggles();
    void UpdateDropdownItemLoc();
    void PopulateSortByDropdown();
    void PopulateTimeframeDropdown();
    void PopulateCreatedByDropdown(const std::string& username);
    void SetSliderActive(bool active);
    void RefreshSliderHandle();
    void UpdateWinRateBucket();

    void OnSortByChanged();
    void OnDownloadedChanged(bool on);
    void OnUndownloadedChanged(bool on);
    void OnUnsolvedByAnyoneChanged(bool on);
    void OnUnsolvedByMeChanged(bool on);
    void OnAutoPlayOnlyToggleChanged(bool on);
    void OnExcludeAutoPlayToggleChanged(bool on);
    void OnWinRateToggleChanged(bool on);
    void OnWinRateChanged();
    void OnFindById();
    void OnResetSearchOptions();
    void ResetSearchText();
    void ResetFindByIdText();
    void ResetFilters();
    void ResetTags();
    void ResetWinRate();

    WorkshopSearchFilter m_LastSearchFilter;
    std::string m_AuthorName;  // the fourth entry of "created by"; empty if no author was selected
    std::map<std::string, std::string> m_UserNameIdMap;
    bool m_IsInitialized = false;
    bool m_IsRefreshing = false;  // new texts for a list must not count as a choice by the player
    bool m_SearchInputFieldWasFocused = false, m_FindByInputFieldWasFocused = false;
    // What these toggles return to when another one no longer decides about them.
    bool m_UnsolvedByMeToggleRestore = false, m_DownloadedToggleRestore = false,
         m_UndownloadedToggleRestore = false;
};
