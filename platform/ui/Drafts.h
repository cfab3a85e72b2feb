#pragma once

#include <optional>
#include <string>

namespace Zuvo
{
class TextField;
}

namespace Zuvo::Platform
{

class App;

/// What players have typed and not sent. It is back in its field when they come back, from another page or from a match that took them
/// away. Each user has their own, until the app ends. Never for passwords.
namespace Drafts
{

/// `place` names what the text is for: "post", "dm:" and an id.
std::optional<std::string> Read(const App& app, const std::string& place);
void Write(const App& app, const std::string& place, std::string text);
/// Forgets a text that was sent or saved.
void Drop(const App& app, const std::string& place);

/// For a field that serves one place as long as it lives: fills in what was left there, and keeps what is typed from now on.
void Keep(const App& app, const std::string& place, TextField& field);

}

}
