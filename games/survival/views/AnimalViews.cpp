/*
 * Shows the runner's animals near the eye and gives them sound and movement. For each one, Show
 * compares the new state with the last one kept: changes set off sounds and start the timers for
 * lunge and hurt, which Animate then turns into a pose. A model is built when its animal first
 * comes near, and is hidden rather than destroyed when it goes out of sight. Howls come
 * afterwards, from the wolves then on show.
 */
#include "games/survival/views/AnimalViews.h"

#include "base/Random.h"
#include "games/survival/views/SurvivalClient.h"
#include "platform/audio/AudioDirector.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr float LungeSeconds = 0.3f, HurtSeconds = 0.35f, GrowlEvery = 5;
constexpr float HowlFrom = 0.6f;       // darkness
constexpr float HowlHeard = 90;        // metres

/// How a kind sounds and moves. Pitches are factors.
struct Manner
{
    AnimalKind Kind;
    const char *Bite, *Growl;
    float BitePitch, YelpPitch, FallPitch, GrowlPitch;
    float StrideRate;      ///< Radians a metre.
    float FullStride;      ///< Metres a second at which its legs swing farthest.
    float Bob, Reach;      ///< Metres up at each stride, and forward at a bite.
};
// The bunny has to stay first, as MannerOf falls back on that row for a kind that isn't listed.
// Each FallPitch is 0.8 of its YelpPitch, such as 1.36 for 1.7.
constexpr Manner Manners[] = {
    {AnimalKind::Bunny, "animal.bite", "", 1, 1.7f, 1.36f, 1, 6.5f, 5, 0.1f, 0.25f},
    {AnimalKind::Wolf, "animal.bite", "wolf.growl", 1, 1, 0.8f, 1, 3.2f, 5.6f, 0.03f, 0.25f},
    {AnimalKind::Alpha, "animal.bite", "wolf.growl", 0.85f, 0.85f, 0.68f, 0.8f, 3.2f, 5.6f, 0.03f, 0.25f},
    {AnimalKind::Bear, "bear.roar", "bear.roar", 0.8f, 0.6f, 0.48f, 1, 2.2f, 5, 0.03f, 0.35f},
    {AnimalKind::Fox, "animal.bite", "wolf.growl", 1.3f, 1.35f, 1.08f, 1.35f, 3.2f, 5.6f, 0.03f, 0.25f},
    {AnimalKind::PolarBear, "bear.roar", "bear.roar", 0.7f, 0.52f, 0.416f, 0.72f, 2.2f, 5, 0.03f, 0.25f},
};
const Manner& MannerOf(AnimalKind kind)
{
    const auto found = std::ranges::find(Manners, kind, &Manner::Kind);
    return found == std::end(Manners) ? Manners[0] : *found;
}

bool Hunts(AnimalState state)
{
    return state == AnimalState::Chase || state == AnimalState::Attack;
}

}

void AnimalViews::Show(const Moment& now)
{
    for (const AnimalNetState& state : _runner.Animals)
        Show(state, now);
    if (now.Darkness > HowlFrom && now.Time > _nextHowl)
        Howl(now);
}

std::optional<Vec3> AnimalViews::AnimalAt(int id) const
{
    // An entry in the map has a model, because Show builds it right after adding the entry; so
    // Root can be used here without a check.
    const auto found = _animals.find(id);
    return found == _animals.end() || !found->second.Model.Root->IsActiveSelf() ? std::nullopt : std::optional(found->second.Model.Root->Position());
}

/// One that nobody has been near yet has no body.
void AnimalViews::Show(const AnimalNetState& state, const Moment& now)
{
    const Vec3 place(state.X, 0, state.Z);
    const bool isSeen = !state.Gone && glm::distance(now.Eye, place) < DrawDistance;
    const auto known = _animals.find(state.Id);
    if (known == _animals.end() && !isSeen)
        return;
    AnimalView& animal = known != _animals.end() ? known->second : _animals[state.Id];
    const Quat turn = AngleAxis(state.YawDegrees(), Up);
    const bool isNew = !animal.Model.Root;
    if (isNew)
    {
        animal.Model = AnimalModels::Make(state.Kind, _root);
        // The random start keeps animals that appear together from all being ready to growl at the
        // same moment.
        animal.NextGrowl = now.Time + Random::Shared().Range(0.0f, 3.0f);
        animal.Last = state;
    }
    // Also done for an animal out of sight, so that bites and wounds from that time are not played
    // when it comes back.
    const AnimalNetState before = std::exchange(animal.Last, state);
    Object& root = *animal.Model.Root;
    // Has to be asked before SetActive below, which would hide that the animal was out of sight.
    // Fall starts again at 0, so one already dead is seen toppling over as it appears.
    if (isSeen && (isNew || !root.IsActiveSelf()))
    {
        animal.Way.Appear(root, place, turn);
        animal.Fall = 0;
    }
    root.SetActive(isSeen);
    if (!isSeen)
        return;
    if (!isNew)
        Sound(animal, before, now);
    animal.Way.Follow(root, place, turn, now.Delta);
    Animate(animal, now.Delta);
}

void AnimalViews::Sound(AnimalView& animal, const AnimalNetState& before, const Moment& now)
{
    const AnimalNetState& state = animal.Last;
    const Manner& manner = MannerOf(state.Kind);
    const Vec3 mouth = animal.Model.Root->Position() + Up * 0.8f;
    const bool isDead = state.State == AnimalState::Dead;
    // Compares a count, so several bites between two calls give one lunge and one sound.
    if (state.Bites != before.Bites)
    {
        animal.Lunge = LungeSeconds;
        AudioDirector::Hit(manner.Bite, mouth, 0.9f, manner.BitePitch);
    }
    if (state.Health < before.Health)
        SurvivalClient::OnBlow(animal.Model.Root->Position() + Up * 0.6f);
    // The killing blow shows as a blow but brings no yelp; the fall below sounds instead.
    if (state.Health < before.Health && !isDead)
    {
        animal.Hurt = HurtSeconds;
        AudioDirector::Hit("animal.yelp", mouth, 0.7f, manner.YelpPitch);
    }
    if (isDead && before.State != AnimalState::Dead)
        AudioDirector::Hit("animal.fall", mouth, 0.8f, manner.FallPitch);
    // Growls on starting to hunt, not on going from chase to attack. If the five seconds aren't
    // over at that moment, this hunt passes without a growl.
    if (Hunts(state.State) && !Hunts(before.State) && state.Kind != AnimalKind::Bunny && now.Time > animal.NextGrowl)
    {
        animal.NextGrowl = now.Time + GrowlEvery;
        AudioDirector::Hit(manner.Growl, mouth, 0.85f, manner.GrowlPitch);
    }
}

/// Bunnies hop on both hind legs, all others trot.
void AnimalViews::Animate(AnimalView& animal, float dt)
{
    const Manner& manner = MannerOf(animal.Last.Kind);
    const bool isBunny = manner.Kind == AnimalKind::Bunny;
    animal.Fall = MoveTowards(animal.Fall, animal.Last.State == AnimalState::Dead ? 1.0f : 0.0f, 2.5f * dt);
    // The stride advances with the way covered, not with time, so the legs keep step with the
    // ground at any speed. At 3.2 radians a metre, a wolf's full cycle takes about 1.96 metres.
    animal.Gait += animal.Way.Speed * dt * manner.StrideRate;
    animal.Lunge = std::max(0.0f, animal.Lunge - dt);
    animal.Hurt = std::max(0.0f, animal.Hurt - dt);

    const float stride = Clamp01(animal.Way.Speed / manner.FullStride);
    // In degrees: a wolf at 2.8 metres a second has a stride of 0.5 and swings up to 23 degrees,
    // at full stride 38. At 0.15 or slower the legs hang straight.
    const float swing = animal.Way.Speed > 0.15f ? std::sin(animal.Gait) * (stride * 30 + 8) : 0.0f;
    for (size_t leg = 0; leg < 4; ++leg)
    {
        // Legs 0 and 3 are the front left and the hind right, the diagonal pair of a trot; for a
        // bunny the front pair moves against the hind pair.
        const bool isForward = isBunny ? leg < 2 : leg == 0 || leg == 3;
        animal.Model.Legs[leg]->SetLocalRotation(Euler(isForward ? swing : -swing, 0, 0));
    }
    // Half a sine wave over the time left: nothing at 0.3 seconds, the full Reach at 0.15, nothing
    // again at 0. Being thrown back by a blow follows the same curve over 0.35 seconds.
    const float lunge = animal.Lunge > 0 ? std::sin((1 - animal.Lunge / LungeSeconds) * Pi) * manner.Reach : 0;
    const float thrown = std::sin(Pi * animal.Hurt / HurtSeconds), shake = std::sin(animal.Hurt * 60) * 0.08f * thrown;
    // Bob, fall, lunge and blow add up in one pose, so they may overlap. A fallen animal lies 0.1
    // lower and rolled by 88 degrees.
    animal.Model.Body->SetLocalPose({shake, stride * std::abs(std::sin(animal.Gait)) * manner.Bob - 0.1f * animal.Fall + 0.15f * thrown,
                                     lunge - 0.4f * thrown},
                                    Euler(-30 * lunge - 20 * thrown, 0, 88 * animal.Fall));
}

/// One of the wolves near enough, each as likely as the others.
void AnimalViews::Howl(const Moment& now)
{
    Random& random = Random::Shared();
    // Set before the search, so if no wolf is near, the next try still waits 28 to 70 seconds.
    _nextHowl = now.Time + random.Range(28.0f, 70.0f);
    const AnimalView* howls = nullptr;
    int candidates = 0;
    for (const auto& [id, animal] : _animals)
    {
        const bool isWolf = animal.Last.Kind == AnimalKind::Wolf || animal.Last.Kind == AnimalKind::Alpha;
        // The first candidate is taken for certain, the second replaces it with a chance of 1/2,
        // the third with 1/3, which leaves each of three at 1/3. The draw has to stay last in the
        // condition, so that only wolves that qualify are counted.
        if (isWolf && animal.Last.State != AnimalState::Dead && animal.Model.Root->IsActiveSelf() &&
            glm::distance(now.Eye, animal.Model.Root->Position()) < HowlHeard && random.Below(++candidates) == 0)
            howls = &animal;
    }
    if (howls)
        AudioDirector::Hit("wolf.howl", howls->Model.Root->Position() + Up * 1.2f, 0.8f,
                           howls->Last.Kind == AnimalKind::Alpha ? 0.82f : random.Range(0.95f, 1.1f));
}

}
