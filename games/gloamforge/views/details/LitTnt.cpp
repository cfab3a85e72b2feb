/*
 * Gives each lit TNT block a white shell that flashes and a fuse that hisses. Placed adds a
 * charge, Update switches its flash by its age, and Removed takes it away. When the game is over,
 * flashes and fuses stop.
 */
#include "games/gloamforge/views/details/LitTnt.h"

#include "games/gloamforge/views/CraftSounds.h"
#include "platform/audio/AudioDirector.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

LitTnt::LitTnt(IslandView& view) : IslandDetail(view), _white(ZuvoMaterials::NewFade(WhiteTexture(), Color(1.0f, 0.96f, 0.88f, 0.72f))) {}

void LitTnt::Placed(const Cell& cell, Block block)
{
    if (block != Block::TntLit)
        return;
    // 4 % larger than the block, so the white lies 0.02 m outside its faces and doesn't flicker
    // against them.
    Object& shell = Build::Part(View.Root, "LitTnt", PrimitiveType::Cube, _white, cell.Center(), Vec3(1.04f));
    MeshRenderer& flash = *shell.Get<MeshRenderer>();
    flash.SetEnabled(false);
    AudioSource* const fuse = CraftSounds::Attach("tnt.fuse", shell);
    if (fuse)
    {
        fuse->Volume = AudioDirector::EffectsVolume() * 0.6f;
        fuse->Pitch = Random::Shared().Range(0.94f, 1.06f);
        if (!View.Over)
            fuse->Play();
    }
    _charges.push_back({cell, &shell, &flash, fuse, View.Now});
}

void LitTnt::Removed(const Cell& cell, Block block)
{
    const auto gone = std::ranges::find(_charges, cell, &Charge::Cell);
    if (block != Block::TntLit || gone == _charges.end())
        return;
    // The fuse hangs on the shell and goes with it, so the charge that points to both is erased
    // here too.
    gone->Shell->SetActive(false);
    gone->Shell->Destroy();
    _charges.erase(gone);
}

bool LitTnt::Flashes(float age, bool calm)
{
    constexpr float Rush = 3.5f, White = 0.45f;    // seconds until it flashes fastest; of each period
    // At the start a period lasts 0.5 s with 0.225 s of white; after 3.5 s it lasts 0.25 s with
    // 0.1125 s. Calm keeps it at one second.
    const float period = calm ? 1.0f : Lerp(0.5f, 0.25f, age / Rush);
    return std::fmod(age, period) < White * period;
}

void LitTnt::Update()
{
    for (const Charge& charge : _charges)
    {
        charge.Flash->SetEnabled(!View.Over && Flashes(static_cast<float>(View.Now - charge.Since), View.Calm));
        if (View.Over && charge.Fuse)
            charge.Fuse->Stop();
    }
}

}
