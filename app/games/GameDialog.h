#pragma once

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "app/games/StagedPlay.h"
#include "app/games/SurvivalDialogs.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{
struct GameCardDto;
}

namespace Zuvo::App
{

class HomeScreen;

/// What opens when a game's card is tapped: what it is, how far the player has got, and the ways into it.
class GameDialog
{
public:
    GameDialog(App& app, HomeScreen& home) : _app(app), _home(home), _survival(app, *this) {}

    void OpenGame(const GameCardDto& game);
    /// Nothing for a game that isn't in the catalogue.
    void OpenGameFor(std::string_view gameId);
    /// How it is played, with its buttons.
    void ShowGuide(const GameCardDto& game);

    /// Into the queue: "QUICK" with whoever is there, "PRIVATE" for the party alone.
    void Queue(std::string_view gameId, std::string_view mode, std::optional<std::string> mapId = {});

    /// Puts something above the buttons of a dialog.
    static void InsertAboveButtons(Element& modal, std::shared_ptr<Element> element);
    /// The same for a long list: the text above it keeps its room.
    static void InsertList(Element& modal, std::shared_ptr<Element> list);
    /// Shows the game's picture beside a dialog.
    static void AddArt(Element& modal, const GameCardDto& game);

private:
    using Choices = std::vector<Ui::Choice>;

    /// `friends`: people to share a private room with.
    Choices ChoicesFor(const GameCardDto& game, bool friends);
    Choices StagedChoices(const StagedPlay& play, bool friends);
    void AddRecords(Element& modal, const GameCardDto& game);

    void ShowStages(const StagedPlay& play);
    void PlayStage(const StagedPlay& play, int stage, std::string_view mode);
    void ShowScpFile(const GameCardDto& game);
    std::string TitleOf(const GameCardDto& game) const;
    std::function<void()> BackTo(std::string_view gameId);

    App& _app;
    HomeScreen& _home;
    SurvivalDialogs _survival;
};

}
