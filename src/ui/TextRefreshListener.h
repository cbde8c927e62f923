#pragma once

// Interface of panels that word texts in code. RefreshTexts is called when the language or a key binding
// changes while the panel is active. Labels with a text key don't need this.
class TextRefreshListener {
  public:
    virtual ~TextRefreshListener() = default;
    virtual void RefreshTexts() = 0;
};
