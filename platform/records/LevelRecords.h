#pragma once

#include "platform/records/PeopleRecords.h"

// Courses that players build.
namespace Zuvo::Platform
{

struct LevelDto
{
    std::string LevelId;
    std::string Name;
    std::string Status = "DRAFT";    ///< "DRAFT", "SUBMITTED", "REJECTED", "PUBLISHED" or "REMOVED".
    std::optional<Json> Draft;    ///< A `UserMapJson`; none for those who may only play it.
    int DraftRevision = 0;
    std::optional<int> BeatenRevision;    ///< The last one that its author has finished.
    bool CanSubmit = false;
    bool Published = false;
    bool Listed = true;
    std::optional<std::string> ReviewNote;
    std::optional<std::string> PublishedName;
    int Plays = 0;
};
BOOST_DESCRIBE_STRUCT(LevelDto, (),
                      (LevelId, Name, Status, Draft, DraftRevision, BeatenRevision, CanSubmit, Published, Listed, ReviewNote, PublishedName, Plays))

struct MyLevelDto
{
    std::string LevelId;
    std::string Name;
    std::string Status = "DRAFT";
    bool Published = false;
    int Plays = 0;
};
BOOST_DESCRIBE_STRUCT(MyLevelDto, (), (LevelId, Name, Status, Published, Plays))

struct MyLevelsPage
{
    std::vector<MyLevelDto> Levels;
};
BOOST_DESCRIBE_STRUCT(MyLevelsPage, (), (Levels))

struct LevelAuthorDto
{
    std::string UserId;
    std::string DisplayName = "?";
    OptionalText ClanTag;
};
BOOST_DESCRIBE_STRUCT(LevelAuthorDto, (), (UserId, DisplayName, ClanTag))

struct PublishedLevelDto
{
    std::string LevelId;
    std::string Name;
    int Plays = 0;
    LevelAuthorDto Owner;
};
BOOST_DESCRIBE_STRUCT(PublishedLevelDto, (), (LevelId, Name, Plays, Owner))

struct PublishedLevelsPage
{
    std::vector<PublishedLevelDto> Levels;
};
BOOST_DESCRIBE_STRUCT(PublishedLevelsPage, (), (Levels))

/// A match on a level has begun.
struct LevelPlayDto
{
    std::string VersionId;
};
BOOST_DESCRIBE_STRUCT(LevelPlayDto, (), (VersionId))

/// A level as it stood when a match on it began.
struct LevelVersionDto
{
    Json Data;    ///< A `UserMapJson`.
    std::string VersionId;
    std::string Kind;    ///< "PLAYTEST" or "PUBLISHED".
    std::string LevelId;
    int Number = 0;
};
BOOST_DESCRIBE_STRUCT(LevelVersionDto, (), (Data, VersionId, Kind, LevelId, Number))

}
