#include "app/Usage.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/device/Device.h"
#include "platform/core/LaunchArgs.h"

namespace Zuvo::Shell
{

namespace
{

constexpr std::string_view Options = R"(zuvo: the game, its game servers and its test players. Without options it is the game.

The game
  -zuvo-backend URL            the backend to play on
  -zuvo-lang fa|en             starts in that language
  -zuvo-touch-ui               buttons and keyboard as on a phone
  -zuvo-compact-ui             sizes as on a phone
  -zuvo-touch-scale N          size of the touch buttons (0.7 to 1.5)
  -zuvo-no3d                   builds no scenery
  -zuvo-net-sim MS,JITTER,LOSS a bad network, each way (milliseconds, milliseconds, percent)
  -zuvo-voice-synth            speaks by itself, for want of a microphone
  -zuvo-version-code N         the version it says it is
  -zuvo-column-debug           logs how the column of messages is laid out
  -zuvo-craft-world-sync       gloamforge: fetches the server's island
  -zuvo-test-second-ticket     gets a second join ticket right after the first
  -zuvo-test-no-resume         doesn't go back to a session it is still part of

To look at it from outside
  -zuvo-probe                  answers questions about its screen
  -zuvo-probe-port N           there (7999)
  -zuvo-screenshot DIR         writes a picture of each screen and ends

Pictures and sounds: each writes into a folder and ends
  -zuvo-card-art DIR           posters of the games
  -zuvo-card-art-only NAMES    only these, with commas; "zones" and "zones-special" for places of anomalies
  -zuvo-card-art-ship          as they come with the program
  -zuvo-page-art DIR           the project's page, out of the posters
  -zuvo-skin-art DIR           costumes
  -zuvo-skin-art-only NAMES    only these
  -zuvo-avatar-studio DIR      people from all sides
  -zuvo-avatar-studio-skins    only in costumes
  -zuvo-audio-studio DIR       every sound
  -zuvo-icon-sheet DIR         every icon

A game server; it needs ZUVO_WORKER_SECRET
  -zuvo-worker                 waits for a match of the backend
  -zuvo-port N                 there (7777)
  -zuvo-public-host NAME       as players reach it (127.0.0.1)
  -zuvo-worker-name NAME       for the backend
  -zuvo-region NAME            for the backend (local)
  -zuvo-fast                   short lobbies, days and matches
  -zuvo-debug-commands         obeys the commands of gloamforge's test players

A test player
  -zuvo-bot                    plays, then says how it went
  -zuvo-bot-game ID            what (survival)
  -zuvo-bot-games ID,ID        several, one after the other
  -zuvo-bot-map ID             on that map
  -zuvo-bot-name NAME          as that guest
  -zuvo-bot-seconds N          at most so long in a session (90)
  -zuvo-bot-linger N           stays after the rewards
  -zuvo-bot-sessions N         waits for its party's leader to start the next game
  -zuvo-bot-rejoin             comes back once
  -zuvo-bot-rejoin-after N     after so many seconds (35)
  -zuvo-bot-pair DIR           plays with the other bot that has this folder
  -zuvo-bot-pair-role ROLE     host or guest
  -zuvo-bot-level              builds, beats and publishes a course
  -zuvo-bot-feed               posts, reacts and comments
  -zuvo-bot-cheat LIST         presses these of god,speed,items,finish
  -zuvo-bot-cheat-menu         in their menu
  -zuvo-bot-cheat-wait N       after so many seconds
  -zuvo-bot-cheat-finish-after N  "finish" so much later
  -zuvo-bot-ui                 with a screen
  -zuvo-shots DIR              and pictures of it
  -zuvo-shots-every N          so many seconds apart
  -zuvo-shots-max N            so many at most
  -zuvo-bot-voice              speaks
  -zuvo-bot-debug              says what it thinks
  -zuvo-bot-standby SLOT       keeps people company; it needs ZUVO_BOT_KEY

What test players do in single games
  survival     -zuvo-bot-camp, -zuvo-bot-class KEY, -zuvo-bot-camp-difficulty N, -zuvo-bot-camp-nights N, -zuvo-bot-camp-pause N,
               -zuvo-bot-scouts, -zuvo-bot-night-out, -zuvo-bot-shrine
  gloamforge   -zuvo-bot-pillar, -zuvo-bot-gates, -zuvo-bot-eye, -zuvo-bot-kit isles, -zuvo-bot-next-night, -zuvo-bot-last-night,
               -zuvo-bot-crystals-in, -zuvo-bot-hearts-left
  quillnap     -zuvo-bot-thief, -zuvo-bot-rebirth, -zuvo-bot-samples, -zuvo-bot-vault, -zuvo-bot-forest, -zuvo-bot-butterflies,
               -zuvo-bot-stars, -zuvo-bot-race, -zuvo-bot-dimension, -zuvo-bot-train, -zuvo-bot-echo, -zuvo-bot-pumpkins, -zuvo-bot-boost
               wishes that are only logged: -zuvo-bot-rich, -zuvo-bot-items, -zuvo-bot-tokens, -zuvo-bot-rift, -zuvo-bot-divines,
               -zuvo-bot-hill light|shadow|merged, -zuvo-bot-raid, -zuvo-bot-mech, -zuvo-bot-wisp, -zuvo-bot-forest-items, -zuvo-bot-candy
  anomalies    -zuvo-bot-stare, -zuvo-bot-phone-on
  mystery      -zuvo-bot-freeze-after N, -zuvo-bot-stroll-min N, -zuvo-bot-stroll-max N
  creative     -zuvo-bot-challenge
  vantorbel    -zuvo-bot-passive NAME
  spaces       -zuvo-bot-next GAME, -zuvo-bot-next-after N
)";

}

bool Usage::IsWanted(int count, const char* const* arguments)
{
    return std::any_of(arguments + 1, arguments + std::max(count, 1),
                       [](std::string_view argument) { return argument == "--help" || argument == "-h"; });
}

std::string Usage::Mistyped()
{
    // The text above is the list.
    const auto known = Platform::LaunchArgs::Split(Replace(Replace(std::string(Options), "\n", " "), ",", " "));
    bool mayBeValue = false;
    for (const std::string& word : Platform::LaunchArgs::All())
    {
        const bool isOption = word.starts_with("-zuvo-") && std::find(known.begin(), known.end(), word) != known.end();
        if (!isOption && (!mayBeValue || word.starts_with('-')))
            return word;
        mayBeValue = isOption;
    }
    return {};
}

std::string_view Usage::Text()
{
    return Device::IsDebugBuild() ? Options : "zuvo: the game. This build has no options.\n";
}

}
