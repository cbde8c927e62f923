#pragma once

#include <any>
#include <functional>
#include <string>

// One call of the web service. It knows only the actions that the game asks for so far, and none of their
// paths.
class Command {
  public:
    enum class Action { WorkshopDownload = 34 };
    using Response = std::any;  // the record of ResponseData that belongs to the action
    using Callback = std::function<void(const Command&, const Response&, long responseCode)>;

    Action m_Action;
    std::string m_UrlSuffix;
    Callback OnCommandFinished, OnCommandFailed;

    explicit Command(Action action) : m_Action(action) {}
    void AppendToUrl(const std::string& text) { m_UrlSuffix += text; }
};
