#include "games/scp/hud/JumpScare.h"

#include "base/Random.h"
#include "engine/device/Device.h"
#include "engine/world/World.h"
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

void Buzz(const Platform::App& app)
{
    if (app.Settings.Vibration)
        Device::Vibrate();
}

const char* JumpScare::ScareSound(AnomalyKind kind)
{
    switch (kind)    // without default: the compiler asks for the sound of a new one
    {
    case AnomalyKind::Sculpture: return "scp173.snap";
    case AnomalyKind::ShyGuy: return "scp096.scream";
    case AnomalyKind::OldMan: return "scp106.pull";
    case AnomalyKind::Doctor: return "scp049.cure";
    case AnomalyKind::Patient:
    case AnomalyKind::Plague: return "zombie.hit";
    case AnomalyKind::Voices: return "scp939.bite";
    case AnomalyKind::SleepKiller: return "scp966.collapse";
    case AnomalyKind::Burning: return "scp457.roar";
    case AnomalyKind::Shadow: return "scp280.grab";
    case AnomalyKind::Reptile: return "scp682.roar";
    case AnomalyKind::Onlooker: return "scp178.buzz";
    case AnomalyKind::Jumper: return "scp372.flick";
    case AnomalyKind::Doorman: return "scp303.dread";
    case AnomalyKind::Ai: return "scp079.zap";
    case AnomalyKind::Staff: return "scp303.snatch";
    case AnomalyKind::Mask:
    case AnomalyKind::Mannequin: return "scp035.take";
    case AnomalyKind::Breeder: return "scp3199.screech";
    case AnomalyKind::Woods: return "scp860.roar";
    case AnomalyKind::Skeleton: return "scp250.snap";
    case AnomalyKind::Shroud: return "scp017.wrap";
    case AnomalyKind::Face: return "scp087.face";
    case AnomalyKind::Vase:
    case AnomalyKind::Potling: return "scp019.swarm";
    case AnomalyKind::Malo: return "scp1471.static";
    case AnomalyKind::Yarn: return "scp066.clash";
    case AnomalyKind::Startler: return "scp650.spook";
    case AnomalyKind::Prowler: return "scp432.roar";
    case AnomalyKind::Volga: return "scp265.rev";
    case AnomalyKind::Jar:
    case AnomalyKind::Chill: return "scp244.freeze";
    case AnomalyKind::Reflection: return "scp125.eye";
    case AnomalyKind::None:
    case AnomalyKind::Haunt:
    case AnomalyKind::Mimic:
    case AnomalyKind::Egg:
    case AnomalyKind::Bee: break;
    }
    return "silent.strike";
}

void JumpScare::Show(AnomalyKind kind, const Fright& fright)
{
    if (AudioDirector* audio = AudioDirector::Instance())
        audio->Stinger(fright.HasOwnSound ? ScareSound(kind) : "scp2006.boo", 1.0f);
    Buzz(_app);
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
    face.Style().Width(ScarePictures::Size.x).Height(ScarePictures::Size.y).FlexShrink(0).Overflow(Overflow::Hidden).Radius(48);
    ScarePictures::Draw(face, kind);
    _layer.Add(_veil);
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
