#pragma once

// A panel that words a text in code is asked for it anew when the language or a key changes while it is on.
// Labels with a key follow by themselves.
class WordsTexts {
  public:
    virtual ~WordsTexts() = default;
    virtual void RefreshTexts() = 0;
};
