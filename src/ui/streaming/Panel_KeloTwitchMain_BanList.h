/*
 * Declares a list tab in which each row stands for one shared ban, with a button that is usable
 * only while there are rows.
 */
#pragma once

#include <memory>

#include "ui/streaming/KeloTwitchListTab.h"

namespace engine {
class Button;
}
struct KeloTwitchBan;

// The tab that lists the muted viewers.
class Panel_KeloTwitchMain_BanList : public KeloTwitchListTab {
    FIELDS(Panel_KeloTwitchMain_BanList)
    engine::Ref<engine::Button> m_UnBanAllButton;

    void AddBan(const std::shared_ptr<KeloTwitchBan>& ban);
    void RemoveBan(const KeloTwitchBan& ban);

    void Created() override;
    void Update() override;

  private:
    void OnUnBanAll();
};
