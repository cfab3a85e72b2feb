#pragma once

#include <span>

#include "games/scp/logic/match/SiteEvent.h"

// How players hear of what happens in a match. What needs more than a row here is in ScpNews.
namespace Zuvo::Games::Scp
{

using Logic::SiteEventKind;

/// Which players hear of an event, depending on whom it is about.
enum class Audience : uint8_t
{
    All,
    Me,        ///< It is about the player at this device,
    Others,    ///< about somebody else,
    Nobody     ///< or about no player.
};

struct Notice
{
    enum Form : uint8_t
    {
        Toast,
        Banner    ///< Its text has the same key with "_text".
    };

    SiteEventKind Kind;
    Audience For;
    /// "scp." keys are the game's own where it has them. {0} is the event's value, or for others the player's name, then {1}.
    const char* Key;
    bool IsBad;
    float Seconds;
    Form How = Toast;
    float Near = 0;    ///< Metres; 0 for anywhere.
};

struct Cue
{
    SiteEventKind Kind;
    Audience For;
    const char* Sound;
    float Volume;
    bool IsStinger = true;    ///< Music makes room for it.
    bool Buzzes = false;
};

namespace Reactions
{

std::span<const Notice> Notices();
std::span<const Cue> Cues();

}

}
