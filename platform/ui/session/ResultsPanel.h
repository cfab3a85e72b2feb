#pragma once

#include "platform/core/social/ProgressClient.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{

class App;

/// The end of a match, over its HUD: the game's own words, what the match brought, and where to go now.
///
///     _panel.Root().Add(Ui::Label(loc.T("parkour.results"), "title"));
///     _panel.AddRewards();
///     _panel.AddButtons();
///
/// Making it ends the match for this player: passing messages go, the mouse is free, and the server may leave.
class ResultsPanel
{
public:
    /// `top`: percent of the screen above it. It grows down to the lower edge, and what scrolls in it gives way first.
    ResultsPanel(App& app, Element& hud, float top);

    Element& Root() const { return *_root; }

    /// A line for each player. Where there is no room for all, they scroll, with one's own in sight.
    void AddPlayer(std::string_view text, bool isMe);
    /// A line about the rewards, which come a little later. Without `into`, it is the panel's next line.
    Label& AddRewards(Element* into = nullptr);
    /// The game's own buttons first, such as the next stage; then sharing the result, and the ways on. A game with buttons of its
    /// own says itself how to play again. Returns the row.
    Element& AddButtons(const std::vector<Ui::Choice>& own = {}, bool playAgain = true, bool share = true);

    /// Of no use before the rewards are there. None outside a session.
    Button* ShareButton() const { return _share.Get(); }

    /// More to say about the rewards, below them.
    std::function<std::string(const RewardDto&)> MoreAbout;
    Event<const RewardDto&> Rewarded;

private:
    void Show(const RewardDto& rewards);

    App& _app;
    Ref<Element> _root;
    Ref<ScrollView> _players;
    Ref<Label> _rewards;
    Ref<Button> _share;
    Subscription _listening;
};

}
