#pragma once

#include <string>
#include <vector>

#include "engine/web/Json.h"

// The forest-survival game between two sessions: the camp, and the classes that players own.
namespace Zuvo::Platform
{

struct CampSummaryDto
{
    int Night = 0;
    int Level = 1;
    int Completions = 0;
    bool Complete = false;
    int MaxNights = 99;
    int MaxLevel = 5;
    int Difficulty = 0;
};
BOOST_DESCRIBE_STRUCT(CampSummaryDto, (), (Night, Level, Completions, Complete, MaxNights, MaxLevel, Difficulty))

struct CampDifficultyDto
{
    int Difficulty = 0;
    int Night = 0;
    bool Restarted = false;
};
BOOST_DESCRIBE_STRUCT(CampDifficultyDto, (), (Difficulty, Night, Restarted))

struct ClassEntryDto
{
    int Id = 0;
    std::string Key;
    int Price = 0;    ///< Gems.
    bool Owned = false;
    int Level = 0;
    std::vector<int> Deeds;
    std::vector<std::string> DeedKeys;
    std::vector<int> Next;    ///< What each deed needs for the next level.
};
BOOST_DESCRIBE_STRUCT(ClassEntryDto, (), (Id, Key, Price, Owned, Level, Deeds, DeedKeys, Next))

struct ClassListDto
{
    int Gems = 0;
    OptionalText Picked;
    std::vector<ClassEntryDto> Classes;
};
BOOST_DESCRIBE_STRUCT(ClassListDto, (), (Gems, Picked, Classes))

struct ClassPurchaseDto
{
    std::string Key;
    int Gems = 0;
    bool Duplicate = false;    ///< Owned already.
};
BOOST_DESCRIBE_STRUCT(ClassPurchaseDto, (), (Key, Gems, Duplicate))

struct ClassPickDto
{
    OptionalText Picked;
};
BOOST_DESCRIBE_STRUCT(ClassPickDto, (), (Picked))

}
