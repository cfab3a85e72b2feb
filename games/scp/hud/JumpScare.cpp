#include "games/scp/hud/JumpScare.h"

#include "base/Random.h"
#include "engine/world/World.h"
#include "games/scp/hud/AnomalyHud.h"
#include "platform/audio/AudioDirector.h"
#include "platform/core/App.h"
#include "platform/core/DeviceSettings.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

constexpr float PopSeconds = 0.1f, SoftSeconds = 0.35f, Shake = 8;
constexpr float FaceStays = 0.58f, AllStays = 0.74f;    // shares of the time

}

void JumpScare::Show(AnomalyKind kind, const Fright& fright)
{
    AudioDirector::Stinger(fright.HasOwnSound ? AnomalyHud::Of(kind).ScareSound : "scp2006.boo", 1.0f);
    _app.Buzz();
    if (!_veil || _kind != kind)
        Build(kind);
    _since = Clock::Real();
    _until = _since + fright.Seconds;
    _veil->BringToFront();
    Update();
}

void JumpScare::Build(AnomalyKind kind)
{
    Remove();
    _kind = kind;
    _veil = Ui::Column("hud-vignette");
    _veil->SetPickable(false);
    _veil->Style().Background(Color(0, 0, 0, 0.95f)).AlignItems(Align::Center).JustifyContent(Justify::Center);
    Element& face = _veil->Add(Ui::Column());
    _face = face;
    face.SetPickable(false);
    face.Style().Width(ScareSheet::Size.x).Height(ScareSheet::Size.y).FlexShrink(0).Overflow(Overflow::Hidden).Radius(48);
    Draw(face, kind);
    _layer.Add(_veil);
}

void JumpScare::Draw(Element& on, AnomalyKind kind)
{
    const auto own = AnomalyHud::Of(kind).Face;
    (own ? own : AnomalyHud::Of(AnomalyKind::Sculpture).Face)(on);
}

void JumpScare::Remove()
{
    if (_veil)
        _veil->Remove();
    _veil.reset();
}

void JumpScare::Update()
{
    if (!IsShown())
        return;
    const double now = Clock::Real();
    const bool isOver = now >= _until;
    Ui::Toggle(*_veil, !isOver);
    if (isOver)
    {
        _until = 0;
        return;
    }
    const float since = static_cast<float>(now - _since), share = since / static_cast<float>(_until - _since);
    const auto fade = [&](float from, float to) { return 1 - Clamp01((share - from) / (to - from)); };
    const bool isCalm = _app.Settings.ReduceFlashing;
    const float comes = isCalm ? Clamp01(since / SoftSeconds) : 1;
    _veil->Style().Opacity(comes * fade(AllStays, 1));
    _face->Style().Opacity(fade(FaceStays, 0.9f));
    const float size = isCalm ? 1 : since < PopSeconds ? 1.6f - 0.6f * since / PopSeconds : 1 + 0.03f * std::sin(41 * since);
    const float shake = isCalm ? 0 : Shake;
    Random& random = Random::Shared();
    _face->Style().Scale(size).Translate(random.Range(-shake, shake), random.Range(-shake, shake));
}

}
