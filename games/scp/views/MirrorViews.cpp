#include "games/scp/views/MirrorViews.h"

#include <fmt/format.h>

#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Logic;
using namespace Platform;

MirrorViews::MirrorViews(SiteShell& shell) : _shell(shell), _broken(shell.Map().Mirrors.size())
{
    if (_broken.empty())
        return;
    _glass = ZuvoMaterials::NewLitTextured(SiteAtlas::Texture(), 0.85f);
    for (const SiteMirror& mirror : shell.Map().Mirrors)
        if (!_cells.contains(mirror.Cell))
            Build(mirror.Cell);
    if (shell.Map().Mirrors.front().Specimen)
        HangNet(shell.Map().Mirrors.front());
}

void MirrorViews::Build(int cell)
{
    FaceMesh& faces = _shell.Builder().Faces();
    for (const SiteMirror& mirror : _shell.Map().Mirrors)
    {
        if (mirror.Cell != cell)
            continue;
        const bool broken = _broken[static_cast<size_t>(mirror.Id)];
        if (!mirror.Steel)
            faces.Plate(mirror.Center + mirror.Normal * 0.01f, mirror.Along, mirror.Normal, mirror.HalfWidth + 0.07f,
                        SiteMirror::Bottom - 0.07f, SiteMirror::Top + 0.07f, SiteSurface::MirrorFrame);
        faces.Use(1);
        faces.Plate(mirror.Center + mirror.Normal * 0.02f, mirror.Along, mirror.Normal, mirror.HalfWidth, SiteMirror::Bottom,
                    SiteMirror::Top,
                    mirror.Steel ? (broken ? SiteSurface::SteelScratched : SiteSurface::Steel)
                    : broken     ? SiteSurface::MirrorCracked
                                 : SiteSurface::Mirror);
        faces.Use(0);
    }
    auto mesh = faces.Take(fmt::format("Mirrors {}", cell), true);
    if (MeshRenderer*& shown = _cells[cell])
        shown->Mesh = std::move(mesh);
    else
    {
        shown = &_shell.Show(_shell.CellRoot(cell), std::move(mesh));
        shown->Materials = {_shell.Lit(), _glass};
    }
}

void MirrorViews::Break(int id)
{
    if (id < 0 || id >= std::ssize(_broken) || _broken[static_cast<size_t>(id)])
        return;
    _broken[static_cast<size_t>(id)] = true;
    Build(_shell.Map().Mirrors[static_cast<size_t>(id)].Cell);
}

void MirrorViews::HangNet(const SiteMirror& mirror)
{
    constexpr float Drop = 1.18f, Thread = 0.007f;
    const float half = mirror.HalfWidth + 0.04f;
    FaceMesh& faces = _shell.Builder().Faces();
    for (int i = 0; i <= 12; ++i)
        faces.Plate(Right * (half * (static_cast<float>(i) / 6 - 1.0f)), -Right, Forward, Thread, -Drop, 0.0f, SiteSurface::Net);
    for (int j = 0; j < 8; ++j)
        faces.Plate(Zero, -Right, Forward, half, -Drop * static_cast<float>(j) / 7 - Thread,
                    -Drop * static_cast<float>(j) / 7 + Thread, SiteSurface::Net);
    _net = &_shell.Show(_shell.Site(), faces.Take("Specimen net")).Owner();
    _net->SetLocalPose(Vec3(mirror.Center.x, 2.09f, mirror.Center.z) + mirror.Normal * 0.035f, LookRotation(mirror.Normal));
}

void MirrorViews::Update(bool breached, float dt)
{
    if (!_net || !breached || _fall >= 1.0f)
        return;
    _fall = std::min(1.0f, _fall + dt / 0.7f);
    const Vec3 at = _net->LocalPosition();
    _net->SetLocalPosition({at.x, 2.09f - 1.97f * _fall * _fall, at.z});
    _net->SetLocalScale({1.0f, 1.0f - 0.9f * _fall * _fall, 1.0f});
}

}
