#pragma once

#include <memory>

#include "games/scp/hud/Instruments.h"
#include "games/scp/hud/Minimap.h"
#include "games/scp/hud/TeamList.h"
#include "platform/ui/HudColumn.h"

namespace Zuvo::Games::Scp
{

/// The HUD's part of the column at the top left: how the match stands, the player's bars, and the map or what a site has instead.
class SiteBox
{
public:
    SiteBox(Platform::HudColumn& column, Element& hud, const ScpWords& say, const SiteMap& map, bool isPhone);

    /// A few times a second.
    void Refresh(const ScpMoment& m);
    /// Each frame.
    void Update(const ScpMoment& m);

private:
    enum Line { Title, Status, NoMap, Extras, Carried, LineCount };

    void BuildChart(const SiteMap& map, float longest);
    void SetText(Line line, std::string_view text);
    void PlaceMeters();
    bool HasRoomForTeam() const;

    Platform::HudColumn& _column;
    const ScpWords& _say;
    const bool _isPhone;
    Element& _box;
    Ref<Label> _lines[LineCount];
    Ref<Element> _beside, _under, _slot, _meterBox, _team;
    std::optional<Meters> _meters;
    std::optional<TeamList> _players;
    // What the site has of these
    std::unique_ptr<Minimap> _map;
    std::unique_ptr<StairGauge> _stairs;
    std::unique_ptr<DoorRadio> _radio;
    std::unique_ptr<MotionTracker> _tracker;
    bool _isUnder = false, _isTeamShown = true;
};

}
