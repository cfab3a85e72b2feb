#include "platform/ui/Drafts.h"

#include <map>

#include "engine/ui/TextField.h"
#include "platform/core/App.h"
#include "platform/core/account/AccountService.h"

namespace Zuvo::Platform
{

namespace
{

std::map<std::pair<std::string, std::string>, std::string> Texts;    ///< By user and place.

}

std::optional<std::string> Drafts::Read(const App& app, const std::string& place)
{
    const auto found = Texts.find({app.Account.UserId(), place});
    return found == Texts.end() ? std::nullopt : std::optional(found->second);
}

void Drafts::Write(const App& app, const std::string& place, std::string text)
{
    Texts[{app.Account.UserId(), place}] = std::move(text);
}

void Drafts::Drop(const App& app, const std::string& place)
{
    Texts.erase({app.Account.UserId(), place});
}

void Drafts::Keep(const App& app, const std::string& place, TextField& field)
{
    if (const auto text = Read(app, place))
        field.SetValueSilently(*text);
    field.ValueChanged.Always([&app, place](const std::string&, const std::string& text) { Write(app, place, text); });
}

}
