#pragma once

#include "games/scp/hud/Briefing.h"
#include "games/scp/hud/FuseSearch.h"
#include "games/scp/hud/ScpNews.h"
#include "games/scp/hud/SiteBox.h"
#include "games/scp/hud/Tools.h"
#include "games/scp/hud/Veils.h"
#include "platform/ui/session/SessionChat.h"

namespace Zuvo::Games::Scp
{

class ScpResults;

/// What lies over a site: how the match stands, a map, the next thing to do, the tools, the news and what comes over the player's
/// eyes. In the end, the results.
///
/// It looks at the session five times a second and writes all its texts anew; elements ignore what they show already. Only what moves
/// is done each frame.
class ScpHud final : public Component
{
public:
    static constexpr double RefreshEvery = 0.2;

    /// The site must stand.
    ScpHud(ScpRunner& session, Platform::App& app);
    ~ScpHud() override;

    void Created() override;
    void Update() override;
    void Destroyed() override;

    /// At once; `Update` does it by itself.
    void Refresh();

private:
    ScpAgent* Me() const;
    ScpMoment Moment() const;
    ScpLocalControls* Hands() const;
    void BuildPrompt();
    void BuildCorner();
    void PlacePrompt();
    void RememberPlace(const ScpMoment& m);
    std::vector<Vec3> RouteThroughDoors(const Vec3& from, const Vec3& to) const;
    void ShowResults(const ScpMoment& m);

    ScpRunner& _session;
    Platform::App& _app;
    ScpWords _say;
    const std::shared_ptr<Element> _root = Platform::Ui::Column("hud");
    ScpMemory _memory;
    JumpScare _scare;
    PhonePhotos _photos;
    ScpNews _news;
    Platform::SessionChat _chat;

    std::optional<Veils> _veils;
    std::optional<SiteBox> _box;
    std::optional<Briefing> _briefing;
    std::optional<ToolButtons> _tools;
    std::unique_ptr<ScpResults> _results;
    Ref<Element> _bottom, _promptBox, _help;
    Ref<Label> _prompt, _promptAside;
    Subscription _listening;
    double _nextRefresh = 0;
    FuseSearch _search;
    Platform::WayFinder _way;
};

}
