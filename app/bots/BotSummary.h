#pragma once

#include <string>

#include "base/LogOutput.h"
#include "engine/web/Json.h"

namespace Zuvo::Shell
{

/// What became of a test bot, for whoever started it: its last line.
struct BotSummary
{
    static constexpr std::string_view Tag = "[bot-summary] ";

    std::string Game;             ///< The last one it queued for.
    bool Connected = false;       ///< Has been in a session.
    std::string Session;
    int Reconnects = 0;
    int RttMs = 0, RttMaxMs = 0, RttSamples = 0;
    std::string Reason;           ///< Why it ended. README.md lists them.
    std::string Outcome;
    std::string Played;
    int Coins = 0, Xp = 0;
    std::string Feed, Class, Voice, Cheats, FeedVoice;
    int FeedSeen = 0;
    std::string Level;
    int Players = 0;              ///< Seen at once.
    int Mispredict = 0, Snaps = 0, LateFrames = 0, InterpMs = 0;
    double MaxCorrection = 0.0;    ///< Metres.
    uint64_t EngineMb = 0;
    std::string RssAfterGames;
    uint64_t GcMb = 0;            ///< Memory that is allocated, out of all that the process holds.
    int Fps = 0;

    void Write() const;
};
BOOST_DESCRIBE_STRUCT(BotSummary, (),
                      (Game, Connected, Session, Reconnects, RttMs, RttMaxMs, RttSamples, Reason, Outcome, Played, Coins, Xp, Feed, Class, Voice,
                       Cheats, FeedVoice, FeedSeen, Level, Players, Mispredict, Snaps, LateFrames, InterpMs, MaxCorrection, EngineMb, RssAfterGames,
                       GcMb, Fps))

inline void BotSummary::Write() const { LogLine(LogLevel::Info, std::string(Tag) + ToJson(*this)); }

}
