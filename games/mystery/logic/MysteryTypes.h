#pragma once

#include <cstdint>

#include <boost/describe/enum.hpp>

// The words that rules, server and clients share. Their values travel: never renumber them. Their names are parts of text keys.
namespace Zuvo::Games::Mystery::Logic
{

enum class MysteryRole : uint8_t { Crew, Saboteur };
BOOST_DESCRIBE_ENUM(MysteryRole, Crew, Saboteur)

enum class MysteryPhase : uint8_t
{
    Lobby,
    Roam,
    Discuss,    ///< The three phases of a meeting.
    Vote,
    Result,
    Ended
};
BOOST_DESCRIBE_ENUM(MysteryPhase, Lobby, Roam, Discuss, Vote, Result, Ended)

constexpr bool IsMeeting(MysteryPhase phase)
{
    return phase == MysteryPhase::Discuss || phase == MysteryPhase::Vote || phase == MysteryPhase::Result;
}

/// Nobody becomes active again. Players who are frozen or ejected go on as spirits.
enum class PlayerState : uint8_t { Active, Frozen, Ejected, Left };
BOOST_DESCRIBE_ENUM(PlayerState, Active, Frozen, Ejected, Left)

constexpr bool IsSpirit(PlayerState state) { return state == PlayerState::Frozen || state == PlayerState::Ejected; }

enum class MysteryOutcome : uint8_t { Running, CrewWin, SaboteurWin, Aborted };
BOOST_DESCRIBE_ENUM(MysteryOutcome, Running, CrewWin, SaboteurWin, Aborted)

constexpr bool Wins(MysteryRole role, MysteryOutcome outcome)
{
    return outcome == (role == MysteryRole::Crew ? MysteryOutcome::CrewWin : MysteryOutcome::SaboteurWin);
}

enum class EndReason : uint8_t { None, TasksDone, SaboteursOut, Parity, HeaterFailed, TimeUp, SaboteurLeft, TooFewPlayers };
BOOST_DESCRIBE_ENUM(EndReason, None, TasksDone, SaboteursOut, Parity, HeaterFailed, TimeUp, SaboteurLeft, TooFewPlayers)

enum class SabotageKind : uint8_t
{
    None,
    Lights,    ///< The crew sees little.
    Comms,     ///< Nobody sees how far the tasks are.
    Heater     ///< Has a deadline.
};
BOOST_DESCRIBE_ENUM(SabotageKind, None, Lights, Comms, Heater)

enum class MeetingReason : uint8_t { Report, Emergency };
BOOST_DESCRIBE_ENUM(MeetingReason, Report, Emergency)

enum class ClueKind : uint8_t
{
    SensorTripped,    ///< Where somebody was frozen.
    BreakerThrown     ///< Where a sabotage began.
};
BOOST_DESCRIBE_ENUM(ClueKind, SensorTripped, BreakerThrown)

/// The answer to every request. Nothing has changed unless it is Ok.
enum class MysteryResult : uint8_t
{
    Ok,
    NotAllowed,
    WrongPhase,
    NotAssigned,
    AlreadyDone,
    NotLongEnough,
    OnCooldown,
    InvalidTarget,
    AlreadyVoted,
    NothingToFix,
    Busy,
    Full
};
BOOST_DESCRIBE_ENUM(MysteryResult, Ok, NotAllowed, WrongPhase, NotAssigned, AlreadyDone, NotLongEnough, OnCooldown, InvalidTarget,
                    AlreadyVoted, NothingToFix, Busy, Full)

/// What happens in a match, with what subject and value mean for each.
enum class MysteryEventKind : uint8_t
{
    RoleAssigned,       ///< Subject: the player; value: the role.
    MatchStarted,       ///< Value: how many play.
    YouWereFrozen,      ///< Subject: the player; value: the zone.
    StatueReported,     ///< Subject: the victim; value: the zone.
    MeetingStarted,     ///< Subject: the caller; value: the reason.
    VoteCast,           ///< Subject: the voter. Whom they vote for stays secret.
    MeetingResult,      ///< Subject: the ejected, or −1; value: the role when it is revealed, or −1.
    SabotageStarted,    ///< Value: the kind.
    SabotageFixed,      ///< Subject: by whom, −1 by a meeting; value: the kind.
    TaskProgress,       ///< Value: percent.
    ClueAdded,          ///< Subject: the kind; value: the zone.
    PlayerLeft,         ///< Subject: the player.
    MatchEnded          ///< Subject: the reason; value: the outcome.
};
BOOST_DESCRIBE_ENUM(MysteryEventKind, RoleAssigned, MatchStarted, YouWereFrozen, StatueReported, MeetingStarted, VoteCast, MeetingResult,
                    SabotageStarted, SabotageFixed, TaskProgress, ClueAdded, PlayerLeft, MatchEnded)

enum class ChatChannel : uint8_t
{
    Meeting,    ///< The talk at the table.
    Spirits     ///< The frozen and ejected among themselves.
};
BOOST_DESCRIBE_ENUM(ChatChannel, Meeting, Spirits)

/// A vote for nobody, and no vote yet.
inline constexpr int SkipVote = -1, NoVote = -2;

}
