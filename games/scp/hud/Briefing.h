#pragma once

#include "games/scp/hud/ScpWords.h"
#include "platform/ui/HudColumn.h"

namespace Zuvo::Games::Scp
{

/// The first words of a stage: where it plays, and the one thing to know. Small screens get as much of it as fits. Where other notes
/// took the room, as in somebody's first game of all, the one thing follows once the banners are gone.
class Briefing
{
public:
    static constexpr float OnTouch = 6, OnDesktop = 9;    ///< Seconds.

    Briefing(Platform::HudColumn& column, const ScpWords& say, const SiteSpec& spec);

    /// A few times a second.
    void Refresh();

private:
    struct Version
    {
        std::string Title, Text;
    };

    void Show() const;
    bool Fits() const;
    void NoticeReading();

    Platform::HudColumn& _column;
    std::vector<Version> _versions;    ///< The one that is shown first, then shorter ones.
    const std::string _tip;
    double _until;
    double _legibleSince;
    bool _isRead = false;
};

}
