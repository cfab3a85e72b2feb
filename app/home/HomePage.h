#pragma once

#include <any>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "app/Names.h"
#include "platform/logic/AvatarConfig.h"
#include "platform/records/LevelRecords.h"

namespace Zuvo
{
class Element;
}

namespace Zuvo::Shell
{

class HomeScreen;

/// What some pages are opened on. The others leave it empty.
struct PageSubject
{
    std::string OwnerId;                               ///< The house's owner; empty for the player's own.
    std::optional<Logic::AvatarConfig> Draft;          ///< The look that is being made.
    LevelDto Level;                                    ///< The one to edit.
    std::any Unsaved;                                  ///< Whatever the page put there itself: see `HomePage::Resume`.
};

/// What a page gets when it is opened.
struct PagePlace
{
    Platform::App& App;
    Element& Root;       ///< An empty column: the page's own.
    HomeScreen& Home;    ///< Leads to the other pages.
    PageSubject Subject;
};

/// What fills the middle of home: a tab, or a page that one leads to. It lives from when it is opened until another one is, and
/// is built anew each time.
///
/// A page needs no more than a file of its own, which registers it under its name: "feed", "friends", "clan", "messages", "inbox",
/// "store", "profile", "settings", or "house", "levels", "level", "skins":
///
///     static const bool Registered = HomePages::Register<FeedTab>("feed");
///
/// with a constructor that takes the `PagePlace`.
class HomePage
{
public:
    virtual ~HomePage() = default;

    /// Builds everything into its place. Called once, right after it is made.
    virtual void Render() = 0;
    /// What the backend keeps for it has changed: the inbox, the friends, the clan, the games.
    virtual void Changed() {}
    /// Somebody wants to be elsewhere. A page with unsaved work asks before it calls `go`.
    virtual void Leave(std::function<void()> go) { go(); }
    /// A game is taking the player away, and nobody can be asked. What to open the page on when they are back, unsaved work included;
    /// none when home may begin with its games.
    virtual std::optional<PageSubject> Resume() { return std::nullopt; }
};

namespace HomePages
{

using Maker = std::function<std::unique_ptr<HomePage>(const PagePlace&)>;

bool Register(std::string name, Maker make);
template <typename Page>
bool Register(std::string name)
{
    return Register(std::move(name), [](const PagePlace& place) { return std::make_unique<Page>(place); });
}
/// None for a page that nobody has registered.
std::unique_ptr<HomePage> Make(std::string_view name, const PagePlace& place);

}

}
