#pragma once

#include <functional>
#include <optional>
#include <string_view>

#include "app/home/HomePage.h"
#include "app/home/Redraw.h"
#include "engine/ui/ScrollView.h"
#include "engine/world/Ref.h"
#include "engine/world/Tasks.h"
#include "platform/core/ApiException.h"
#include "platform/ui/Refusals.h"

namespace Zuvo::Shell
{

/// What all pages of the tabs and editors have: their place, and calls of the backend that outlive them. A page is gone as soon as
/// the player looks at another one, so whatever waits asks a `Ref` to it afterwards.
class TabPage : public HomePage, public Tracked
{
protected:
    explicit TabPage(const PagePlace& place) : _app(place.App), _root(place.Root), _home(place.Home), _held(place.Root.shared_from_this()) {}

    /// Hears whether a button's call went well.
    using Then = std::function<void(bool done)>;
    /// Makes the call. The player reads `success`, the key of a text, or why it was refused. `then` only runs while the page is there.
    void Run(Task<> call, std::string_view success = {}, Then then = {}, float seconds = 3.5f, std::span<const RefusalText> texts = {});

    /// Draws the page anew, though never under a finger.
    void WhenFree(std::function<void()> draw) { RedrawWhenFree(_root, std::move(draw)); }

    /// For the choices of a dialog, which may stay when the page goes.
    std::function<void()> IfHere(std::function<void()> action)
    {
        return [page = Ref<TabPage>(this), action = std::move(action)]
        {
            if (page)
                action();
        };
    }

    App& _app;
    Element& _root;
    HomeScreen& _home;

private:
    const std::shared_ptr<Element> _held;    ///< A page may live a frame longer than its place on the screen.
};

/// A page beside which the player's figure stays in sight at the camp fire, to try things on. It wears the saved look again once the
/// page is left.
class HeroPage : public TabPage
{
protected:
    explicit HeroPage(const PagePlace& place);

    /// For everything on the page. It leaves the figure its room.
    static std::shared_ptr<ScrollView> MakeScroll();
};

/// Passing messages, also after the page is gone.
void Say(const App& app, std::string_view key);
void SayBad(std::string_view text, float seconds = 3.5f);
void SayBad(const App& app, const ApiException& refusal, float seconds = 3.5f);

/// How long ago, in words. `texts` is the family of their keys, `justNow` the one for less than a minute.
std::string Ago(const Loc& loc, UtcTime at, const std::string& texts, std::string_view justNow);

}
