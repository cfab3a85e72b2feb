#pragma once

#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "app/Names.h"
#include "base/Task.h"
#include "engine/ui/Label.h"
#include "engine/web/Json.h"
#include "platform/logic/SessionFlow.h"

namespace Zuvo::Platform
{
class SessionCoordinator;
class UiRoot;
struct InboxItemDto;
struct InviteDto;
struct RewardDto;
struct UserCard;
}

namespace Zuvo::Shell
{

class HomeScreen;
class LoginScreen;

/// Which screen stands outside games: loading, sign-in, home, offline or the demand for an update. It also shows how far the way
/// into a game has got, passes on what friends and the backend want, and obeys the back key.
class HomeFlow : public Tracked
{
public:
    static constexpr float InviteSeconds = 20.0f;    ///< An invitation is offered inside a game for this long.

    HomeFlow(App& app, UiRoot& ui, SessionCoordinator& session);
    ~HomeFlow();

    void ShowLoading();
    void ShowLogin();
    void ShowOffline(std::function<void()> retry);
    /// Home, or whatever has to come first. Ends when everything it shows has been asked for.
    Task<> EnterHome();
    HomeScreen* Home() const { return _home.get(); }

    /// This build is too old. That never changes again, but a game is played to its end.
    void RequireUpdate();
    bool UpdateRequired() const { return _updateRequired; }

    /// Each frame.
    void Tick();

private:
    using Places = std::map<std::string, std::string>;    ///< Each party member's session, empty for none.

    void Listen();
    bool InSession() const;
    void ShowUpdate();
    /// Shows a screen through which the camp is seen.
    void ShowOverCamp(std::shared_ptr<Element> screen);
    void ShowRewardsOnce(const RewardDto* rewards);

    // The strip that says how far the way into a game has got
    void EnsureStatusOverlay();
    void ShowStatus(std::string_view text, bool canCancel);
    void OnFlow(Logic::FlowState from, Logic::FlowState to);
    void ShowWayIn(Logic::FlowState state);
    void ShowSearch();
    void TickQueue();
    bool IsSearching() const;
    /// News of a search that goes on while the player is in a social space.
    void OnSearchBeside(const std::string& type, const std::string& gameId);
    Task<> CancelSearch();
    /// The backend ends the search of whoever is cut off for long, and nobody hears it.
    Task<> CheckSearchBeside();
    void EndSearchBeside();
    Task<> TellRoomCode();

    /// The back key, pressed while nothing is open that it could close.
    void OnBack();
    void Ask(const char* title, const char* yes, std::function<void()> act);

    void OnError(const std::string& reason);
    void OnEvent(const std::string& type, const Json& data);
    void OnPartyWaiting(const UserCard& leader);
    void CloseSettledWait();
    void TellLeaderOnceReady();
    /// Keeps where the party's members are now, and returns where they were.
    Places NotePlaces();
    void TellWhoLeft(const Places& before);
    void OnInvite(const InviteDto& invite);
    /// One dialog after the other.
    void ShowNextInvite();
    void ShowInvite(const InviteDto& invite);
    bool IsInviteOpen() const { return _inviteQuestion && _inviteQuestion->GetPanel(); }
    void CloseUsedInvite();
    void OnInboxItem(const InboxItemDto& item);

    App& _app;
    UiRoot& _ui;
    SessionCoordinator& _session;
    std::vector<Subscription> _listening;

    std::unique_ptr<LoginScreen> _login;
    std::unique_ptr<HomeScreen> _home;
    bool _updateRequired = false;
    Ref<Element> _updateScreen;

    Element* _status = nullptr;
    Label* _statusText = nullptr;
    Button* _statusCancel = nullptr;
    double _queueSince = 0.0;
    double _nextQueueText = 0.0;
    std::string _searchBeside;       ///< The game that is searched for from a social space.

    std::string _invite;                             ///< The invitation that was offered last.
    Ref<Element> _inviteQuestion;                    ///< Its question.
    std::deque<std::string> _nextInvites;            ///< Invitations that wait until the question before them is gone.
    Ref<Element> _partyWaits;                        ///< The question that `OnPartyWaiting` has asked.
    std::string _waitingLeader;                      ///< The leader who waits for the answer.
    bool _awaitsMembers = false;                     ///< The user leads a party with friends who aren't ready yet.
    Places _places;                                  ///< As the party was last heard of.
    std::string _rewardsShownFor;                    ///< The session whose rewards were shown last.
};

}
