#include "games/scp/hud/Briefing.h"

#include "engine/world/World.h"
#include "games/scp/session/ScpPlay.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

// Seconds
constexpr double WorthChanging = 0.5;    // that must be left
constexpr double TakesToRead = 2.5;
constexpr float TipAgainFor = 7;

}

Briefing::Briefing(HudColumn& column, const ScpWords& say, const SiteSpec& spec)
    : _column(column), _tip(say.T(say.Brief(std::string(say.Game.Id) + ".tip"))), _until(Clock::Real() + (say.Touch ? OnTouch : OnDesktop)),
      _legibleSince(Clock::Real())
{
    const std::string place = say.PlaceName(spec), flavor = say.FlavorName(spec);
    const auto both = [&](std::string first, std::string_view second)
    {
        say.Join(first, second);
        return first;
    };
    if (!say.Touch)
        _versions = {{both(say.T("scp.banner.start", {ScpPlay::NumberOf(say.L, say.Game)}), place), _tip}};
    else if (flavor.empty())
        _versions = {{place, _tip}};
    else
        _versions = {{both(place, flavor), _tip}, {place, both(flavor, _tip)}, {place, flavor}};
    Show();
}

void Briefing::Show() const
{
    _column.Banner(_versions.front().Title, _versions.front().Text, static_cast<float>(_until - Clock::Real()));
}

bool Briefing::Fits() const
{
    Label* title = _column.BannerArea.Find<Label>("hud-col__banner-title");
    const Label* text = _column.BannerArea.Find<Label>("hud-col__banner-text");
    if (!title || !text || title->Text() != _versions.front().Title || title->ContentRect().Width < 1)
        return true;
    return title->MeasureText(title->Text()).x <= title->ContentRect().Width + 1.5f &&
           text->WorldBound().Bottom() <= _column.Box.WorldBound().Bottom() + 0.5f;
}

void Briefing::NoticeReading()
{
    const double now = Clock::Real();
    const Label* title = _column.BannerArea.Find<Label>("hud-col__banner-title");
    const Label* text = _column.BannerArea.Find<Label>("hud-col__banner-text");
    if (!title || title->Text() != _versions.front().Title || !text->IsShown())
        _legibleSince = now;
    _isRead |= now - _legibleSince >= TakesToRead;
    if (_isRead || now < _until || _column.BannerShown())
        return;
    _isRead = true;
    _column.Message(_tip, false, TipAgainFor);
}

void Briefing::Refresh()
{
    if (!_isRead)
        NoticeReading();
    if (_versions.size() < 2 || _until - Clock::Real() < WorthChanging || Fits())
        return;
    _versions.erase(_versions.begin());
    Show();
}

}
