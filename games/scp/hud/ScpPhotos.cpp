#include "games/scp/hud/ScpPhotos.h"

#include "engine/world/World.h"
#include "games/scp/anomalies/Figures.h"
#include "games/scp/logic/anomalies/AnomalyTraits.h"
#include "games/scp/views/SiteView.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/App.h"
#include "platform/logic/Flat.h"
#include "platform/net/player/PredictedMotor.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;
using Platform::Logic::Flat::DirectionXZ;
using Platform::Logic::Flat::DistanceXZ;

namespace
{

constexpr float WallGap = 0.6f;

/// Nothing stands between, and no wall touches the lens.
bool ClearPhoto(const ScpMoment& m, const Vec3& from, const Vec3& to)
{
    for (const Vec3& aside : {Zero, Right, -Right, Forward, -Forward})
    {
        const Vec3 at = from + aside * WallGap;
        if (m.Map.At(SiteMap::TileOf(at.x), SiteMap::TileOf(at.z)) == Tile::Wall)
            return false;
    }
    return m.Map.ClearLine(from, to, [&](int door) { return m.IsDoorOpen(door); });
}

}

// The studio

void ScpPhotos::Created()
{
    Object& eye = Owner().AddChild("Camera");
    Camera& camera = eye.Add<Camera>();
    camera.SetEnabled(false);
    camera.FieldOfView = 58;
    camera.Far = 40;
    camera.Background = Color(0.02f, 0.02f, 0.025f);
    camera.Target = MakeRenderTexture("zuvo-scp-photo", Width, Height);
    _camera = camera;
    Light& flash = Owner().AddChild("Flash").Add<Light>();
    flash.Tint = Color(1, 0.97f, 0.92f);
    flash.Range = 11;
    flash.Intensity = 1.5f;
    flash.SetEnabled(false);
    _flash = flash;
    Object& figure = Owner().AddChild("Figure");
    MaloModel::Build(figure);
    figure.SetActive(false);
    _figure = figure;
}

const std::shared_ptr<RenderTexture>& ScpPhotos::Take(const Vec3& figure, const Vec3& eye, const Vec3& look)
{
    const Vec3 way = glm::distance(look, eye) > 0.01f ? glm::normalize(look - eye) : Forward;
    _figure->SetPose(figure, AngleAxis(HeadingOf(eye - figure), Up));
    _camera->Owner().SetPose(eye, LookRotation(way));
    _flash->Owner().SetPosition(eye - way * 0.4f + Up * 0.15f);
    SiteView* const site = InWorld().FindFirst<SiteView>();
    _figure->SetActive(true);
    _flash->SetEnabled(true);
    if (site && site->Built())
        site->ShowAround(eye, _camera->Far);
    _camera->Render();
    if (site && site->Built())
        site->EndShowAround();
    _figure->SetActive(false);
    _flash->SetEnabled(false);
    return _camera->Target;
}

// Where to stand

PhonePhotos::View PhonePhotos::Live(const ScpMoment& m, const Vec3& figure)
{
    const Vec3 back = DistanceXZ(m.Feet, figure) < 0.1f ? HeadingVector(m.Me->Motor()->Facing()) : DirectionXZ(figure, m.Feet);
    const Vec3 out = HeadingVector(HeadingOf(back) + 18), head = m.Feet + Up * 1.4f;
    float away = 1.2f;
    for (const float tried : {3.2f, 2.8f, 2.4f, 2.0f, 1.6f})
        if (ClearPhoto(m, head + out * tried, head))
        {
            away = tried;
            break;
        }
    Vec3 eye = head + out * away;
    eye.y = m.Feet.y + 1.55f;
    return {eye, head + 0.3f * (figure + Up * 1.7f - head)};
}

PhonePhotos::View PhonePhotos::Elsewhere(const ScpMoment& m, const Vec3& figure)
{
    const Vec3 look = figure + Up * 1.5f, above = figure + Up * 2.3f;
    for (const float away : {5.0f, 4.3f, 3.6f, 2.9f, 2.2f, 1.5f})
        for (const float way : {45, 135, 225, 315, 90, 180, 270, 0})
            if (const Vec3 eye = above + HeadingVector(way) * away; ClearPhoto(m, eye, look))
                return {eye, look};
    return {above + Vec3(0.9f, 0, 0.9f), look};
}

// On the phone

PhonePhotos::~PhonePhotos()
{
    if (_studio)
        _studio->Owner().Destroy();
}

void PhonePhotos::BuildInto(Element& corner)
{
    const Vec2 size = _say.Touch ? Vec2(224, 126) : Vec2(256, 144);
    Element& panel = corner.Add(Ui::Column("hud-panel"));
    _panel = panel;
    panel.SetPickable(false);
    panel.Style().MarginTop(6);
    Element& picture = panel.Add(Ui::Column());
    _picture = picture;
    picture.SetPickable(false);
    picture.Style().Width(size.x).Height(size.y).Radius(8);
    _caption = panel.Add(Ui::Paragraph("", "small"));
    _caption->Style().MaxWidth(size.x);
    Ui::Toggle(panel, false);
}

void PhonePhotos::Show(const Vec3& figure, int kind, const ScpMoment& m)
{
    AudioDirector::Play("scp1471.ding", 0.7f);
    if (!_panel || !m.Me)
        return;
    const bool isLive = kind == MaloTraits::LivePhoto;
    const View view = isLive ? Live(m, figure) : Elsewhere(m, figure);
    if (!_studio)
        _studio = World::Current().Create("ScpPhotos").Add<ScpPhotos>();
    _picture->SetImage(_studio->Take(figure, view.Eye, view.Look));
    _caption->SetText(_say.T(isLive                                  ? "scp1471.photo.live"
                             : kind == MaloTraits::RecentPhoto ? "scp1471.photo.recent"
                                                                     : "scp1471.photo.often"));
    Ui::Toggle(*_panel, true);
    _until = m.Now + (isLive ? LiveSeconds : Seconds);
    if (!isLive)
        return;
    AudioDirector::Stinger("scp1471.glitch", 0.6f);
    _app.Buzz();
}

void PhonePhotos::Update(double now, bool isPhoneOff)
{
    if (_until > 0 && (now > _until || isPhoneOff))
        Hide();
}

void PhonePhotos::Hide()
{
    _until = 0;
    if (_panel)
        Ui::Toggle(*_panel, false);
}

}
