#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "app/games/GameDialog.h"
#include "app/home/HomePage.h"
#include "engine/ui/Label.h"

namespace Zuvo::Platform
{
struct RewardDto;
}

namespace Zuvo::Shell
{

class PartyPanel;

/// What a signed-in player sees between games: who they are, the tabs with their pages, and the party. The camp with the player's
/// figure stands in the gap between them.
class HomeScreen : public Tracked
{
public:
    explicit HomeScreen(App& app);
    ~HomeScreen();

    /// The whole screen anew, on its games or on the page that was kept.
    std::shared_ptr<Element> Build();
    bool IsShown() const { return _content && _content->GetPanel(); }

    // Tabs, by their ids
    /// The player wants to go there: the open page may ask about unsaved work first.
    void Select(std::string_view tab);
    bool OnGamesTab() const { return _tab == "games"; }
    const std::string& Tab() const { return _tab; }

    // Pages beyond the tabs
    /// The user's own house for an empty id.
    void VisitHome(std::string ownerId = {});
    void ShowLevels();
    /// The editor of a level that players make.
    HomePage* OpenLevelEditor(LevelDto level);
    /// The costumes; none while the user's profile is still loading.
    HomePage* ShowSkins();
    /// Where the look's parts can be changed one by one.
    void OpenAvatarEditor(Logic::AvatarConfig draft);
    /// Where the player was before such a page.
    void Back() { OpenTab(_returnTab); }
    /// A game begins: the open page may want to be there again afterwards.
    void KeepPlace();
    void ForgetPlace() { _kept.reset(); }
    /// A page needs the party's room as well.
    void Wide(bool on);

    /// Dialogs of single games.
    GameDialog& Games() { return _games; }

    /// Name, level, coins and gems.
    void RenderIdentity();
    void ShowRewards(const RewardDto& rewards);

private:
    std::shared_ptr<Element> SkinButton();
    void AddTabs(Element& screen);
    void UpdateInboxBadge();
    /// The tab's name, and how much waits behind it.
    void ShowUnread(std::string_view tab, int count);
    Task<> CountMessages();
    Task<> LoadMe();
    Task<> MarkInboxRead();

    // While it is on screen
    void Listen();
    void OnEvent(const std::string& type);
    void OnResynced();
    void OnCatalog();
    void OnParty();
    void OnFriends();
    void OnInbox();
    void OnMessages();
    void OnClans();
    void OnLanguage();
    void RefreshCards();
    Task<> ReloadCards();
    /// Tells the open page that its service has news, if it is one of these.
    void Tell(std::initializer_list<std::string_view> tabs);

    /// At once: unsaved work of the open page is lost.
    void OpenTab(std::string_view tab);
    /// Goes on at once, or after the open page has asked about unsaved work.
    void LeavePage(std::function<void()> go);
    /// Remembers where to go back to, unless the player came from another such page.
    void LeaveFor(std::string_view tab, std::initializer_list<std::string_view> passedBy);
    /// An empty content column with room for one page; `backing` puts a panel behind it.
    Element& NewPage(bool backing);
    HomePage* OpenPage(std::string_view name, bool backing, PageSubject subject = {});
    void LightTab(std::string_view tab);
    /// The open page, or one to open again.
    struct Place
    {
        std::string Tab;
        std::string Page;
        bool Backing = false;
        PageSubject Subject;
    };
    void Reopen(Place place);

    App& _app;
    GameDialog _games;
    std::vector<Subscription> _listening;

    // Parts of the screen as it was last built
    Ref<Element> _screen, _content;
    Ref<Label> _identity, _wallet;
    std::map<std::string, Ref<Button>, std::less<>> _tabButtons;
    int _messageCounts = 0;    ///< How often they were asked for: only the latest answer is shown.
    std::unique_ptr<PartyPanel> _party;
    std::shared_ptr<HomePage> _page;
    Place _place;                    ///< Of the open page, without its subject.
    std::optional<Place> _kept;
    std::string _tab = "games";
    std::string _returnTab = "games";
    bool _cardsWait = false;    ///< They will be loaded again in a moment.
    std::optional<Logic::AvatarConfig> _profileDraft;    ///< On its way from the costumes to the profile.
};

}
