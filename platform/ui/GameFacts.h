#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <vector>

#include "platform/audio/AudioDirector.h"
#include "platform/core/social/StagedPlay.h"
#include "platform/records/ProgressRecords.h"
#include "platform/scenery/Pieces.h"
#include "platform/ui/GameEntry.h"

namespace Zuvo::Platform
{

/// A button in a game's guide.
struct GuideControl
{
    IconId Icon;             ///< None: only computers have it.
    std::string Word;        ///< Its text key.
    std::string Pressed;     ///< On a computer: what is printed on the key, or the text key of a mouse button. Empty: only phones have it.
    std::string OwnWord;     ///< A text key to use in place of `Word` where the language has it.
};

/// Buttons that many games have.
namespace GuideControls
{

inline constexpr std::string_view Click = "keys.click", HoldClick = "keys.hold_click", RightClick = "keys.right_click",
                                  MiddleClick = "keys.middle_click", Wheel = "keys.wheel";
inline const GuideControl Interact{IconId::Interact, "touch.interact", "E"}, Jump{IconId::Jump, "touch.jump", "Space"},
    Strike{IconId::Strike, "touch.strike", std::string(Click)}, Tap{IconId::Tap, "touch.tap_legend"}, Run{IconId::Sprint, "touch.sprint", "Shift"};

}

/// A game that is played stage by stage.
struct GameStages
{
    StagedPlay Play;
    /// Over the list of all stages.
    std::function<std::string(const Loc&)> Title;
    /// What makes a stage special, in a word; empty for most.
    std::function<std::string(const Loc&, int stage)> Mark;
    int GroupSize = 0;    ///< 0: the list isn't divided.
    std::function<std::string(const Loc&, int first, int last)> GroupTitle;
};

/// The gate to a game on the plaza.
struct PlazaGate
{
    int Place = 0;        ///< 0 to 5, around the plaza.
    uint32_t Tint = 0;    ///< 0xRRGGBB.
    std::span<const Piece> Emblem;    ///< About 1 m high on its foot.
};

/// What the rest of the app shows of a game. Each game registers its own while the program loads, in `<Game>Facts.cpp`, beside
/// the `GameModule` that servers know it by:
///
///     const bool Registered = GameFacts::Register({
///         .GameId = std::string(Platform::Logic::GameIds::Parkour),
///         .Sign = IconId::Sprint,
///         .Controls = {GuideControls::Jump, GuideControls::Run},
///         .Sounds = {"song.parkour", "amb.carnival"},
///     });
struct GameFacts
{
    std::string GameId;
    IconId Sign = IconId::Blink;    ///< Stands for the game until there is a picture of it.
    std::vector<GuideControl> Controls;
    AudioDirector::Sounds Sounds = AudioDirector::HomeSounds();
    std::string_view Stat;          ///< The one number of its own in the record line, by its name in `GameProgressDto::Stats`.
    std::string_view NeverPlayed = "record.none";    ///< Text key of the record line until then.
    std::optional<GameStages> Stages;
    std::optional<PlazaGate> Gate;
    /// For a game whose dialog offers more than to play.
    std::function<std::unique_ptr<GameEntry>(App&, GameDoor&, std::string gameId)> Entry;

    /// The picture of any game, 16:9, on cards and while it loads. Whoever has the pictures sets it; none before.
    inline static std::shared_ptr<Texture> (*PictureOf)(std::string_view gameId) = nullptr;

    /// Makes a `T`, as `Entry` does for a game that has a class of its own.
    template <typename T>
    static std::unique_ptr<GameEntry> Make(App& app, GameDoor& door, std::string gameId)
    {
        return std::make_unique<T>(app, door, std::move(gameId));
    }

    /// A second record of the same id takes the place of the first.
    static bool Register(GameFacts facts);
    /// None for a game this program doesn't have.
    static const GameFacts* Of(std::string_view gameId);
    /// In the order of their ids.
    static std::vector<const GameFacts*> All();
};

namespace RecordText
{

/// One line: how often played and won, the best time or stage, the game's own number.
std::string For(const Loc& loc, std::string_view gameId, const GameProgressDto* progress);

}

}
