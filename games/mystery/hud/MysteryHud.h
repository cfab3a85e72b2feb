#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/world/Component.h"
#include "games/mystery/hud/MutedSeats.h"
#include "games/mystery/hud/StationGuide.h"
#include "games/mystery/session/MysteryWire.h"
#include "platform/ui/TouchControls.h"

namespace Zuvo::Games::Mystery
{

class ChatBox;
class EndScreen;
class MeetingPanel;
class MysteryAgent;
class MysteryClient;
class MysteryRunner;
class SabotageAlert;

/// What lies over the station: role, tasks and clues in the column, what can be done right here, the saboteur's tools, and the news.
/// Meetings, results and the alert are parts of their own.
///
/// It draws anew with each view, five times a second, and only what has changed.
class MysteryHud final : public Component
{
public:
    static constexpr std::string_view LobbyPin = "mystery.lobby";
    static constexpr size_t CompactClues = 5, WideClues = 3;
    static constexpr double SpiritSeconds = 8.0;         ///< How long new spirits see their banner.
    static constexpr double SpiritFadeMargin = 0.6;      ///< Gone this close to its end, it counts as read.

    MysteryHud(MysteryRunner& session, Platform::App& app);
    ~MysteryHud() override;

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    /// The prompt as last drawn.
    struct Prompt
    {
        std::string Key, Arg;
        bool Working = false;
        bool CanFreeze = false;
        bool IsNew = false;    ///< Not the chore that was just done.

        bool operator==(const Prompt&) const = default;
    };

    /// Something to do, and where.
    struct Errand
    {
        std::string Text;
        bool IsDone = false;
        std::optional<Vec3> Where;
        float Near = StationGuide::Here;    ///< Metres; no arrow leads nearer.

        bool operator==(const Errand&) const = default;
    };
    struct ErrandRow
    {
        const Errand* What;
        Ref<Label> Line;
        StationGuide Guide;
    };

    void BuildInfo();
    void BuildPrompt();
    void BuildTools();
    void IgnoreSwipes(Element& box);
    void BuildCorner();
    void BuildTouch();

    // With each view
    void Refresh(const MysteryViewNet& v, const MysteryAgent* me);
    void ShowMeeting(bool shown);
    void ShowClock(const MysteryViewNet& v);
    void ShowPlace(const MysteryAgent* me);
    std::vector<Errand> Errands(const MysteryViewNet& v, const MysteryAgent* me);
    std::vector<Errand> Chores() const;
    Errand AfterTasks(const MysteryViewNet& v, const MysteryAgent* me);
    std::optional<int> Alarm(const MysteryViewNet& v, const MysteryAgent* me);
    void ShowTasks(const MysteryViewNet& v, const MysteryAgent* me);
    void ShowProgress(const MysteryViewNet& v);
    void ShowClues(const MysteryViewNet& v);
    void ShowTools(const MysteryViewNet& v);
    void ShowEnd();

    // Each frame
    void ShowPrompt(const MysteryAgent* me);
    std::string PromptText(const Prompt& prompt) const;
    void SetPlaceSounds();

    void TellRole();
    void TellSpirit(const std::string& title);
    bool SpiritBannerUp() const;
    void KeepSpiritNews(bool meeting);

    void OnEvent(MysteryEventKind kind, int subject, int value);
    void OnResult(MysteryAction action, MysteryResult result);
    void Say(const std::string& text, bool danger = false, float seconds = 3.5f);

    void Sabotage(SabotageKind kind);
    void ToggleClues();
    void PlaceCluePanel();
    void ToggleSpiritChat();

    std::string ZoneName(int zone) const;
    std::string StationName();

    MysteryClient& _client;
    Platform::App& _app;
    const std::shared_ptr<Element> _root = Platform::Ui::Column("hud");
    bool _compact = false;    ///< Played by touch.
    MutedSeats _muted;

    Ref<Label> _head, _role, _zone, _partners, _tasksHead, _progressLabel;
    Ref<Element> _tasks, _progressFill, _clues, _log;
    Ref<Element> _promptBox, _work, _workFill;
    Ref<Label> _prompt;
    Ref<Element> _tools;
    Ref<Label> _freeze, _sabotageWait;
    Vec2 _pressedAt = Vec2(0.0f);    ///< Among the saboteur's tools.
    std::vector<Ref<Button>> _sabotages;
    Ref<Element> _corner, _cluePanel;
    Ref<Button> _clueToggle, _spiritChatToggle;

    std::unique_ptr<Platform::TouchControls> _touch;
    std::unique_ptr<SabotageAlert> _alert;
    std::unique_ptr<MeetingPanel> _meeting;
    std::unique_ptr<ChatBox> _spiritChat;
    std::unique_ptr<EndScreen> _end;
    std::vector<Subscription> _listening;

    // As last drawn
    int _drawn = -1;                     ///< The view; −1 asks for all anew.
    std::optional<Prompt> _promptShown;
    std::vector<Errand> _errands;
    std::vector<ErrandRow> _errandRows;
    std::string _lastChore;              ///< The key of its prompt.
    float _alarmSeen = -1.0f;            ///< Match time of the newest sensor that needs no look any more.
    std::vector<std::string> _cluesShown;
    std::string _mapShown, _mapName;

    std::optional<MysteryRole> _roleNews;    ///< Not told yet.
    double _roleAfter = 0.0;
    std::string _statueNews;                 ///< For the meeting that it calls; a sentence for each statue.
    bool _spiritTold = false;
    int _votedOut = -1;    ///< The seat that the last vote has sent out, until people walk again.
    double _spiritUntil = 0.0;           ///< 0 once the news was read.
    std::string _spiritTitle;
    std::optional<std::pair<std::string, std::string>> _place;    ///< Its song and ambience.
};

}
