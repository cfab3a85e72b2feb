#include "games/gloamforge/hud/panels/AimMarks.h"

#include "engine/graphics/Camera.h"
#include "engine/ui/Panel.h"
#include "engine/ui/VectorPainter.h"
#include "games/gloamforge/hud/CraftColors.h"
#include "games/gloamforge/logic/stage/Projectile.h"
#include "games/gloamforge/logic/stage/shared/EyeThrow.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

namespace
{

constexpr Color Ring{0.87f, 0.76f, 1.00f, 0.95f}, Way{0.87f, 0.76f, 1.00f, 0.55f}, Refused{0.89f, 0.34f, 0.30f, 0.75f};
constexpr int RingPoints = 24, ArcPoints = 18;
constexpr float RingRadius = 0.42f, Behind = 0.05f;

/// On the panel; none behind the camera.
std::optional<Vec2> OnPanel(const Element& on, const Camera& camera, const Vec3& point)
{
    const Vec3 at = camera.WorldToViewport(point);
    if (at.z < Behind)
        return {};
    const Rect bound = on.WorldBound();
    return Vec2(at.x * bound.Width, (1.0f - at.y) * bound.Height);
}

}

AimMarks::AimMarks(Element& hud) : _marks(hud.Add(Ui::Column("hud-vignette")))
{
    _marks.SetPickable(false);
    _marks.SetDrawing([this](VectorPainter& painter) { Draw(painter); });
    Hide();
}

void AimMarks::Hide()
{
    Ui::Toggle(_marks, false);
}

void AimMarks::Update(const CraftMoment& m, const Camera* camera)
{
    const bool isShown = camera && m.Me && m.Sight.ThrowsEye && m.Sight.ThrowAim && Project(m, *camera);
    Ui::Toggle(_marks, isShown);
    if (isShown)
        _marks.Repaint();
}

bool AimMarks::Project(const CraftMoment& m, const Camera& camera)
{
    const CraftSight::Landing& aim = *m.Sight.ThrowAim;
    const Vec3 landing = EyeThrow::EyeLandingPoint(aim.Cell);
    _isValid = aim.Result == ActionResult::Ok;
    _ring.clear();
    _arc.clear();
    for (int i = 0; i < RingPoints; ++i)
    {
        const auto at = OnPanel(_marks, camera, landing + HeadingVector(360.0f * static_cast<float>(i) / RingPoints) * RingRadius + Up * 0.02f);
        if (!at)
            return false;
        _ring.push_back(*at);
    }
    if (!_isValid)
        return true;
    const EyeThrow::Arc arc = EyeThrow::EyeArc(m.Look.Eye, landing);
    for (int i = 0; i < ArcPoints; ++i)
    {
        const float t = arc.Seconds * static_cast<float>(i) / (ArcPoints - 1);
        if (const auto at = OnPanel(_marks, camera, m.Look.Eye + arc.Velocity * t - Up * (0.5f * Flight::Gravity * t * t)))
            _arc.push_back(*at);
    }
    return true;
}

void AimMarks::Draw(VectorPainter& painter) const
{
    if (_ring.size() < 3)
        return;
    painter.Join = LineJoin::Round;
    painter.Cap = LineCap::Round;
    painter.StrokeColor = _isValid ? Ring : Refused;
    painter.LineWidth = 4.0f;
    painter.BeginPath();
    painter.MoveTo(_ring.front());
    for (const Vec2& point : _ring)
        painter.LineTo(point);
    painter.ClosePath();
    painter.Stroke();

    painter.StrokeColor = Way;
    painter.LineWidth = 3.0f;
    painter.BeginPath();
    for (size_t i = 1; i < _arc.size(); i += 2)
    {
        painter.MoveTo(_arc[i - 1]);
        painter.LineTo(_arc[i]);
    }
    painter.Stroke();
}

std::shared_ptr<Element> MakeNoGroundSign()
{
    auto sign = Ui::Column("hud-center-ok");
    sign->SetPickable(false);
    sign->Style().Position(Placement::Absolute).Left(Percent(50)).Top(Percent(61)).Width(76).Height(76).Translate(Percent(-50), 0);
    sign->SetDrawing([](VectorPainter& painter)
    {
        const auto at = [&content = painter.Content](float x, float y)
        { return Vec2(content.X + content.Width * x, content.Y + content.Height * y); };
        painter.FillColor = painter.StrokeColor = CraftColors::Danger;
        painter.BeginPath();
        painter.MoveTo(at(0.38f, 0.04f));
        for (const Vec2& corner : {at(0.62f, 0.04f), at(0.62f, 0.46f), at(0.84f, 0.46f), at(0.5f, 0.84f), at(0.16f, 0.46f), at(0.38f, 0.46f)})
            painter.LineTo(corner);
        painter.ClosePath();
        painter.Fill();
        painter.LineWidth = std::max(2.0f, 0.07f * painter.Content.Height);
        painter.Cap = LineCap::Round;
        for (const float left : {0.04f, 0.7f})
        {
            painter.BeginPath();
            painter.MoveTo(at(left, 0.94f));
            painter.LineTo(at(left + 0.26f, 0.94f));
            painter.Stroke();
        }
    });
    Ui::Toggle(*sign, false);
    return sign;
}

}
