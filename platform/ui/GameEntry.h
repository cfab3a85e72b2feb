#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/world/Ref.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{

class App;

/// The dialogs that games' cards open, as far as a game's own choices need them.
class GameDoor
{
public:
    virtual ~GameDoor() = default;

    virtual void OpenGameFor(std::string_view gameId) = 0;
    /// One of the app's own pages, such as "levels".
    virtual void OpenPage(std::string_view page) = 0;
    /// Shows the game's picture beside a dialog.
    virtual void AddArt(Element& modal, std::string_view gameId) = 0;
};

/// The ways into a game, and what its dialog says of the player. One is made for each game and lives as long as the home screen.
/// Most games need no other than this.
class GameEntry : public Tracked
{
public:
    using Choices = std::vector<Ui::Choice>;
    /// Adds a line to the dialog, whose text may change.
    using AddLine = std::function<Ref<Label>(const std::string& text)>;

    GameEntry(App& app, GameDoor& door, std::string gameId) : _app(app), _door(door), _gameId(std::move(gameId)) {}
    virtual ~GameEntry() = default;

    /// `friends`: there are people to share a private room with.
    virtual Choices Ways(bool friends);
    /// Buttons that follow those of `Ways`.
    virtual Choices More() { return {}; }
    /// Adds lines that say how far the player has got.
    virtual void AddRecords(const AddLine& add);

    /// Into the queue, by `Matchmaking::Quick` or `Private`. The player reads why when that is refused.
    static void Queue(App& app, std::string_view gameId, std::string_view mode, std::optional<std::string> mapId = {});

    /// The text of a dialog keeps its room: what is below it can scroll.
    static void KeepText(Element& modal);
    /// Puts something above the buttons of a dialog.
    static void InsertAboveButtons(Element& modal, std::shared_ptr<Element> element);
    /// Puts a long list above the buttons of a dialog. The text keeps its room.
    static void InsertList(Element& modal, std::shared_ptr<Element> list);

protected:
    /// `Queue` for this game, as what a button does.
    std::function<void()> ToQueue(std::string_view mode, std::optional<std::string> mapId = {}) const;

    App& _app;
    GameDoor& _door;
    const std::string _gameId;
};

}
