/*
 * Keeps a mark for each player who withers or floats, with two shares from 0 to 1 that drive skin
 * tint, halo, smoke and motes. Update makes the marks, moves the shares toward their goals and
 * drops a mark once both are back at 0. Pose only reads the shares and loosens the limbs. It
 * blends from the rotations it finds in the bones, so the animation must have written them first.
 */
#include "games/gloamforge/mobs/PlayerMarks.h"

#include "games/gloamforge/creatures/EffectModels.h"
#include "games/gloamforge/mobs/MobView.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

void PlayerMarks::Update(const Surroundings& around, const CraftRunner& runner)
{
    for (CraftAgent* agent : runner.Agents())
    {
        const bool withers = agent->Withering && !agent->Down, floats = agent->FloatingNow() && !agent->Down;
        auto mark = std::ranges::find(_marks, Ref<CraftAgent>(agent), &Mark::Agent);
        if (mark == _marks.end())
        {
            // Only a new mark needs an effect that runs; an existing one stays until its shares
            // have faded.
            if (!withers && !floats)
                continue;
            mark = _marks.insert(mark, Mark{.Agent = agent});
        }
        // Comes faster than it goes: a frame of 0.07 s adds 0.07 / 0.35 = 0.2 while withering, but
        // takes away less than 0.09 afterwards.
        mark->Wither = MoveTowards(mark->Wither, withers ? 1.0f : 0.0f, around.Dt / (withers ? 0.35f : 0.8f));
        mark->Float = MoveTowards(mark->Float, floats ? 1.0f : 0.0f, around.Dt / (floats ? 0.25f : 0.6f));
        // Must come before the marks are erased: in the frame where both shares reach 0, this is
        // what gives the skin its own colours back.
        Tint(*mark);
        ShowHalo(*mark, around);
        Shed(*mark, around, withers, floats);
    }
    std::erase_if(_marks, [](const Mark& mark)
    {
        const bool isOver = !mark.Agent || (mark.Wither <= 0.0f && mark.Float <= 0.0f);
        // The halo hangs below the surroundings' root and not below the player, so it wouldn't go
        // with them.
        if (isOver && mark.Halo)
            mark.Halo->Owner().Destroy();
        return isOver;
    });
}

void PlayerMarks::Tint(const Mark& mark)
{
    const AvatarRig* rig = mark.Agent->Player()->Rig();
    if (!rig || !rig->Skin)
        return;
    // Floating lies over withering: with Wither 1 and Float 0.5 the skin is halfway between the
    // two tints.
    if (mark.Wither <= 0.0f && mark.Float <= 0.0f)
        rig->Skin->ClearColors();
    else
        rig->Skin->SetColor(Lerp(Lerp(White, MobColors::WitherTint, mark.Wither), MobColors::FloatTint, mark.Float));
}

void PlayerMarks::Shed(Mark& mark, const Surroundings& around, bool withers, bool floats)
{
    const Vec3 feet = mark.Agent->Owner().Position();
    if (!around.Near(feet, 30.0f))
        return;
    // Runs on below 0 while nothing floats, so the first mote comes at once. It is set anew rather
    // than added to, so a long frame still gives one mote and no burst.
    mark.Motes -= around.Dt;
    if (floats && mark.Motes <= 0.0f)
    {
        mark.Motes = 0.12f;
        CraftParticles::Emit(CraftFx::Motes, MobColors::FloatMote, feet + Up, 1);
    }
    mark.Smoke -= around.Dt;
    if (withers && mark.Smoke <= 0.0f)
    {
        mark.Smoke = 0.16f;
        CraftParticles::Emit(CraftFx::Smoke, MobColors::WitherSmoke, Scatter(feet, 0.3f, 0.4f, 1.7f), 1);
    }
}

/// Behind them, from wherever one looks.
void PlayerMarks::ShowHalo(Mark& mark, const Surroundings& around)
{
    constexpr float Behind = 0.35f;
    const bool shows = mark.Float > 0.01f && around.Eye;
    if (!mark.Halo && shows)
    {
        mark.Halo = Platform::Build::Part(around.Root, "Float halo", UnitMesh::Quad(), EffectModels::HaloMaterial(), Zero).Get<MeshRenderer>();
        mark.Halo->Casting = ShadowCasting::Off;
    }
    if (!mark.Halo)
        return;
    mark.Halo->SetEnabled(shows);
    if (!shows)
        return;
    const Vec3 middle = mark.Agent->Owner().Position() + Up;
    // Height is left out, so the quad stays upright even when the camera looks down from above.
    const Vec3 away = Normalize(Vec3(middle.x - around.Eye->x, 0, middle.z - around.Eye->z));
    const auto phase = static_cast<float>(mark.Agent->ObjectId() % 7);
    const float size = around.Calm ? 1.0f : 1.0f + 0.06f * around.Wave(2.2f, phase);
    const float shine = around.Calm ? 1.0f : 0.9f + 0.1f * around.Wave(3.1f, phase);
    mark.Halo->Owner().SetPose(middle + away * Behind, LookRotation(away));
    mark.Halo->Owner().SetLocalScale({1.5f * size, 2.6f * size, 1});
    // At Float 0.5 and full shine that is 0.3 × 0.5 = 0.15.
    mark.Halo->SetColor(MobColors::Halo.WithAlpha(0.3f * mark.Float * shine));
}

void PlayerMarks::Pose(const Surroundings& around) const
{
    for (size_t i = 0; i < _marks.size(); ++i)
    {
        const AvatarRig* rig = _marks[i].Agent ? _marks[i].Agent->Player()->Rig() : nullptr;
        if (!rig || !rig->HasBones() || _marks[i].Float <= 0.001f)
            continue;
        const auto at = static_cast<float>(i);
        const float arms = 4.0f * around.Wave(1.3f, at), legs = 5.0f * around.Wave(0.9f, 1.7f * at);
        // At share 0 the animated rotation stays as it is, at 1 the limb hangs entirely loose.
        const auto hang = [share = SmoothStep(_marks[i].Float)](const Ref<Object>& bone, float pitch, float roll)
        {
            if (bone)
                bone->SetLocalRotation(Slerp(bone->LocalRotation(), Euler(pitch, 0, roll), share));
        };
        hang(rig->ArmL, arms - 16, -34);
        hang(rig->ArmR, -16 - arms, 34);
        hang(rig->ForearmL, -18, 0);
        hang(rig->ForearmR, -18, 0);
        hang(rig->LegL, legs - 6, -4);
        hang(rig->LegR, 3 - legs, 4);
        hang(rig->ShinL, 16, 0);
        hang(rig->ShinR, 10, 0);
    }
}

}
