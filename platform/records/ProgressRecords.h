#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/web/Json.h"

namespace Zuvo::Platform
{

/// A user's record in one game, as a session's rewards tell it.
struct GameRecordDto
{
    int Plays = 0;
    int Wins = 0;
    std::optional<int> BestTimeMs;
    bool NewBestTime = false;    ///< This session set it.
    bool FirstWin = false;
};
BOOST_DESCRIBE_STRUCT(GameRecordDto, (), (Plays, Wins, BestTimeMs, NewBestTime, FirstWin))

struct ClassProgressDto
{
    std::string Key;
    int Level = 0;
    int LevelBefore = 0;
    std::vector<int> Deeds;    ///< Counts of the class's two deeds.
};
BOOST_DESCRIBE_STRUCT(ClassProgressDto, (), (Key, Level, LevelBefore, Deeds))

/// What a session brought.
struct RewardDto
{
    std::string SessionId;
    std::string UserId;
    int Coins = 0;
    int Xp = 0;
    JsonObject Breakdown;
    int Balance = 0;       ///< Coins after it.
    int Gems = 0;
    int GemBalance = 0;    ///< Gems after it.
    int Level = 0;
    std::optional<GameRecordDto> Progress;
    std::optional<ClassProgressDto> ClassProgress;
    bool Cheated = false;
};
BOOST_DESCRIBE_STRUCT(RewardDto, (),
                      (SessionId, UserId, Coins, Xp, Breakdown, Balance, Gems, GemBalance, Level, Progress, ClassProgress, Cheated))

struct GameProgressDto
{
    std::string GameId;
    int Plays = 0;
    int Wins = 0;
    std::optional<int> BestTimeMs;
    std::optional<int> BestScore;    ///< The best stage in games that have stages.
    JsonObject Stats;                ///< The game's own counters.
};
BOOST_DESCRIBE_STRUCT(GameProgressDto, (), (GameId, Plays, Wins, BestTimeMs, BestScore, Stats))

struct ProgressResponse
{
    std::vector<GameProgressDto> Games;
    bool StagesOpen = false;
};
BOOST_DESCRIBE_STRUCT(ProgressResponse, (), (Games, StagesOpen))

}
