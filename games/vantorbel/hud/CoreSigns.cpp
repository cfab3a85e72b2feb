#include "games/vantorbel/hud/CoreSigns.h"

#include "engine/graphics/Camera.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/core/TapScreen.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Games::Vantorbel
{

using namespace Platform;

namespace
{

constexpr Color Struck = Color::Hex(0xFF8A7A);
constexpr float SignHeight = ClashArenas::CoreHeight + 1.2f;    ///< Metres above the ground.
/// Shares of the screen that signs keep to: the corners and the row of buttons at the top belong to other things.
constexpr float Leftmost = 0.08f, Rightmost = 0.92f, Highest = 0.14f;
constexpr Vec2 HalfSign{80, 20};       ///< Panel units.
constexpr Vec2 Apart{0.12f, 0.06f};    ///< Two signs keep this far from each other.
constexpr float InLine = 0.04f;        ///< Nearer to each other than this, one core hides the other.

/// With an arrow on the side where to turn; in sight, with what is left of it once it has been hit.
std::string Words(const Loc& loc, bool isOurs, int beyond, float left)
{
    const std::string words = loc.T(isOurs ? "clash.core.ours" : "clash.core.theirs");
    if (beyond == 0)
        return left < 1.0f ? loc.T("clash.core.left", {words, loc.Number(std::max(1, RoundToInt(left * 100.0f)))}) : words;
    const std::string arrow = beyond < 0 ? "←" : "→";
    const bool comesFirst = (beyond < 0) != loc.IsRtl();
    return comesFirst ? arrow + " " + words : words + " " + arrow;
}

}

CoreSigns::CoreSigns(App& app, Element& hud, const Element& corner, const Element& shop, bool isTouch)
    : _app(app), _hud(hud), _corner(corner), _shop(shop), _lowest(isTouch ? 0.48f : 0.68f)
{
    for (size_t team = 0; team < _signs.size(); ++team)
    {
        Label& sign = hud.Add(Ui::Label("", "badge"));
        sign.SetPickable(false);
        sign.Style().Position(Placement::Absolute).Translate(Percent(-50), Percent(-50)).Background(ClashMap::TeamColor[team]).TextColor(
            Color::Hex(0x141A33));
        Ui::Toggle(sign, false);
        _signs[team] = sign;
    }
}

void CoreSigns::Hide()
{
    for (const Ref<Label>& sign : _signs)
        Ui::Toggle(*sign, false);
}

void CoreSigns::Update(const ClashRunner& session, const ClashAgent& me, bool struck)
{
    const Camera* camera = TapScreen::CameraOf(_app.CurrentCamera());
    if (!camera)
        return Hide();
    std::array places{PlaceOf(*camera, session.Arena().Core(0) + Up * SignHeight), PlaceOf(*camera, session.Arena().Core(1) + Up * SignHeight)};
    // The farther core's sign stands on top: below, it would name the nearer core.
    Place& near = places[places[0].Away < places[1].Away ? 0 : 1];
    Place& far = places[&near == &places[0] ? 1 : 0];
    const Vec2 apart = glm::abs(near.At - far.At);
    const bool bothStand = session.CoreFraction(0) > 0.0f && session.CoreFraction(1) > 0.0f;
    const bool isHidden = apart.x < InLine && near.Beyond == 0 && far.Beyond == 0;
    if (bothStand && (isHidden || (apart.x < Apart.x && apart.y < Apart.y)))
    {
        near.At.y = std::max(near.At.y, far.Highest + Apart.y);
        far.At.y = near.At.y - Apart.y;
    }
    for (int team = 0; team < 2; ++team)
    {
        Label& sign = *_signs[static_cast<size_t>(team)];
        const Place& place = places[static_cast<size_t>(team)];
        const bool criesOut = struck && team == me.Team;
        sign.SetText(Words(_app.Loc, team == me.Team, place.Beyond, session.CoreFraction(team)));
        sign.Style().Left(Percent(place.At.x * 100.0f)).Top(Percent(place.At.y * 100.0f));
        sign.Style().Background(criesOut ? Struck : ClashMap::TeamColor[static_cast<size_t>(team)]);
        Ui::Toggle(sign, session.CoreFraction(team) > 0.0f);
    }
}

CoreSigns::Place CoreSigns::PlaceOf(const Camera& camera, const Vec3& point) const
{
    const Vec3 view = camera.WorldToViewport(point);
    const Vec2 at(view.x, 1.0f - view.y), panel = _hud->Layout().Size(), here = at * panel;
    const Rect column = UiRoot::Instance()->Column().Bounds();
    const bool isColumnLong = column.Bottom() > _lowest * panel.y - HalfSign.y;    // no room below it
    const bool isInSight = view.z > 0.0f && at.x >= Leftmost && at.x <= Rightmost && !(isColumnLong && here.x < column.Right() + HalfSign.x);
    const Vec3 way = point - camera.Owner().Position();
    const bool isRight = glm::dot(way, camera.Owner().Rotation() * Right) > 0.0f;
    const float left = isColumnLong ? std::max(Leftmost, (column.Right() + HalfSign.x + 12.0f) / panel.x) : Leftmost;
    const float x = isInSight ? at.x : isRight ? Rightmost : left, across = x * panel.x;

    float highest = Highest * panel.y;
    for (const Rect& covered : {column, _corner.WorldBound(), _shop.WorldBound()})
        if (across > covered.X - HalfSign.x && across < covered.Right() + HalfSign.x)
            highest = std::max(highest, covered.Bottom() + HalfSign.y);
    const float top = std::min(highest / panel.y, _lowest);
    if (isInSight)
        return {{x, std::clamp(at.y, top, _lowest)}, top, view.z};
    return {{x, _lowest}, top, glm::length(way), isRight ? 1 : -1};
}

}
