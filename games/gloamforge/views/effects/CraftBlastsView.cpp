/*
 * Shows explosions with three reusable flashes. Happens passes a blast to Burst, which plays the
 * boom, claims the next flash in turn and emits the particles of the first moment. Update then
 * ages each running flash, with Pose driving the light and the fireball and Smoke adding puffs. A
 * flash without an Age is at rest and costs nothing.
 */
#include "games/gloamforge/views/effects/CraftBlastsView.h"

#include "games/gloamforge/blocks/CraftParticles.h"
#include "games/gloamforge/blocks/atlas/BlockAtlas.h"
#include "games/gloamforge/views/CraftSounds.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;
using namespace Platform;

namespace
{

constexpr float BurnSeconds = 1.6f;
constexpr Color SmokeColor(0.18f, 0.17f, 0.16f);

}

void CraftBlastsView::Happens(const StageEventNet& event)
{
    constexpr float Unsaid = 3.0f;
    // An event without a positive radius is shown as a blast of radius 3.
    if (event.Kind == CraftEventKind::Exploded)
        Burst(event.At, event.Detail().BlastRadius() > 0.0f ? event.Detail().BlastRadius() : Unsaid);
}

std::vector<Block> CraftBlastsView::BlocksAround(const VoxelGrid& world, const Vec3& at, float radius)
{
    // Indexed by the value of the block, so Blocks::Count must be above every Block value.
    std::array<int, Blocks::Count> counts{};
    const int reach = static_cast<int>(std::ceil(radius));
    const Cell middle = Cell::Of(at);
    for (int y = -reach; y <= reach; ++y)
        for (int z = -reach; z <= reach; ++z)
            for (int x = -reach; x <= reach; ++x)
            {
                const Cell cell = middle.Offset(x, y, z);
                const Block block = world.Get(cell);
                // The loops walk a cube; the distance cuts it down to a ball. Blocks that resist
                // the blast are left out, since no pieces fly off them.
                if (glm::distance(cell.Center(), at) <= radius && Blocks::IsSolid(block) && !Blocks::ResistsBlast(block))
                    ++counts[static_cast<size_t>(block)];
            }
    std::vector<Block> found;
    // Takes the commonest kind and zeroes its count, so the next round finds the runner-up. On a
    // tie the lower Block value wins.
    while (found.size() < 3)
    {
        const auto most = std::ranges::max_element(counts);
        if (*most == 0)
            break;
        found.push_back(static_cast<Block>(most - counts.begin()));
        *most = 0;
    }
    // Fills up to exactly three kinds without repeats, even for a blast in empty air.
    for (const Block usual : {Block::Grass, Block::Dirt, Block::Stone})
        if (found.size() < 3 && std::ranges::find(found, usual) == found.end())
            found.push_back(usual);
    return found;
}

void CraftBlastsView::Burst(const Vec3& at, float radius)
{
    constexpr float Fireball = 1.3f;    // Has a sound of its own.
    const bool isFireball = std::abs(radius - Fireball) < 0.05f;
    radius = std::clamp(radius, 1.0f, 8.0f);
    // Bigger blasts sound deeper: the factor is 1.05 up to radius 2.5, 1.0 at radius 3, and 0.9
    // from radius 4 on.
    const float low = 1.05f - 0.15f * Clamp01((radius - 2.5f) / 1.5f);
    if (!isFireball)
        CraftSounds::At("hisser.boom", at, 1.0f, {0.94f * low, 1.04f * low});

    // Flashes are used in a ring, so a fourth blast within 1.6 seconds cuts the oldest one short.
    Flash& flash = _flashes[_next];
    _next = (_next + 1) % _flashes.size();
    if (!flash.Lamp)
        Make(flash);
    flash.At = at;
    flash.Age = 0.0f;
    flash.Radius = radius;
    flash.Spin = Random::Shared().Range(0.0f, 90.0f);
    flash.Smoke = 0.0f;
    flash.Lamp->Range = 5.5f * radius;
    flash.Lamp->Owner().SetPosition(at + Up * 0.5f);
    flash.Ball->SetPosition(at);

    // For radius 3 the commonest kind gets 19 pieces and the other two get 15 each.
    int pieces = RoundToInt(3.0f * radius + 6.0f) + 4;    // Most are of the first kind.
    for (const Block block : BlocksAround(View.World, at, radius))
    {
        CraftParticles::Emit(CraftFx::Debris, BlockAtlas::ColorOf(block, View.Spec.Biome), at, pieces);
        pieces = RoundToInt(3.0f * radius + 6.0f);
    }
    CraftParticles::Emit(CraftFx::Sparks, Color(1.0f, 0.72f, 0.3f), at, RoundToInt(3.0f * radius + 12.0f));
    CraftParticles::Emit(CraftFx::Puff, Color(0.45f, 0.41f, 0.36f), at, RoundToInt(4.0f * radius + 10.0f));
    CraftParticles::Emit(CraftFx::Smoke, SmokeColor, at + Up * 0.4f, RoundToInt(2.0f * radius + 6.0f));
}

void CraftBlastsView::Make(Flash& flash)
{
    // The light has an object of its own because Pose switches the ball off after 0.24 seconds,
    // while the light fades until 0.42.
    flash.Lamp = &View.Root.AddChild("Blast light").Add<Light>();
    flash.Ball = &View.Root.AddChild("Blast");
    Object& fire = Build::Part(*flash.Ball, "Fire", PrimitiveType::Cube, ZuvoMaterials::Glow(Color(1.0f, 0.6f, 0.22f)), Zero);
    Object& heart = Build::Part(*flash.Ball, "Heart", PrimitiveType::Cube, ZuvoMaterials::Glow(Color(1.0f, 0.95f, 0.75f)), Zero, Vec3(0.66f),
                                Euler(45.0f, 0.0f, 45.0f));
    for (Object* const part : {&fire, &heart})
        part->Get<MeshRenderer>()->Casting = ShadowCasting::Off;
}

void CraftBlastsView::Update()
{
    for (Flash& flash : _flashes)
    {
        if (!flash.Age)
            continue;
        *flash.Age += View.Dt;
        // Posed before the end is checked, so the last frame still sets the light to zero and
        // hides the ball.
        Pose(flash);
        if (*flash.Age >= BurnSeconds)
            flash.Age.reset();
        else
            Smoke(flash);
    }
}

void CraftBlastsView::Pose(Flash& flash) const
{
    constexpr float FlashSeconds = 0.42f, BallSeconds = 0.24f, Shrinks = 0.55f;
    const float age = *flash.Age, cooled = Clamp01(age / FlashSeconds), grown = age / BallSeconds;
    // Squaring makes the light drop fast at first and then trail off. Calm lowers the peak and,
    // below, leaves out the ball.
    flash.Lamp->Intensity = (View.Calm ? 2.2f : 7.0f) * (1.0f - cooled) * (1.0f - cooled);
    flash.Lamp->Tint = Lerp(Color(1.0f, 0.95f, 0.8f), Color(1.0f, 0.55f, 0.2f), cooled);
    flash.Ball->SetActive(grown < 1.0f && !View.Calm);
    // The ball swells from 0.35 to about 0.83 of the radius, then shrinks from 55 percent of its
    // time on and ends near 0.24.
    float size = ((1.0f - (1.0f - grown) * (1.0f - grown)) * 0.6f + 0.35f) * flash.Radius;
    if (grown > Shrinks)
        size *= 1.0f - 0.75f * (grown - Shrinks) / (1.0f - Shrinks);
    flash.Ball->SetLocalScale(Vec3(std::max(size, 0.01f)));
    flash.Ball->SetLocalRotation(Euler(flash.Spin, 220.0f * age + 1.7f * flash.Spin, 0.6f * flash.Spin));
}

void CraftBlastsView::Smoke(Flash& flash) const
{
    constexpr float Each = 0.05f, Spread = 0.45f;
    // Time is saved up ever more slowly as the flash ages, so puffs start at 20 a second and thin
    // out to none, about 16 in all.
    flash.Smoke += View.Dt * (1.0f - *flash.Age / BurnSeconds);
    // At most three puffs come in one frame; after a long frame the rest waits in Smoke for the
    // next ones.
    for (int i = 0; i < 3 && flash.Smoke >= Each; ++i)
    {
        Random& random = Random::Shared();
        const float reach = Spread * flash.Radius;
        const Vec3 aside(random.Range(-reach, reach), random.Range(0.0f, 0.8f), random.Range(-reach, reach));
        CraftParticles::Emit(CraftFx::Smoke, SmokeColor, flash.At + aside, 1);
        flash.Smoke -= Each;
    }
}

}
