/*
 * Poses one four-legged mob that swells before it bursts. The hiss comes from the Fuse event, but
 * the swelling follows the Fuse state: Move counts _fuse up while that state lasts and down after
 * it, and size, trembling and glow all derive from it. The burst itself is not drawn here.
 */
#include "games/gloamforge/mobs/CreatureView.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

/// It creeps up, swells, flickers ever faster, and bursts.
class HisserView final : public CreatureView
{
public:
    HisserView(Surroundings& around, const MobNet& mob) : CreatureView(around, mob, {}, MobColors::MossDust) {}

    void Happens(const StageEventNet& event) override
    {
        if (event.Kind == CraftEventKind::Fuse)
            Voice.Cry(*Parts.Head, "hisser.hiss", 1.0f, {0.95f, 1.05f}, {2.0f, 36.0f});
        else
            CreatureView::Happens(event);
    }

private:
    float Move() override
    {
        Follow(6.0f, 10.0f);
        // The phase grows with the distance walked, so the legs keep pace with the ground: one
        // full swing takes 2 * Pi / 7, about 0.9 m.
        Gait = Wrap(Gait + Speed * Around.Dt * 7.0f, 2 * Pi);
        const float pace = Clamp01(Speed / 2.6f), swing = Speed > 0.08f ? std::sin(Gait) * (6.0f + 24.0f * pace) : 0.0f;
        // Legs 0 and 3 swing together, against the other ones.
        for (size_t leg = 0; leg < Parts.Legs.size(); ++leg)
            Turn(Parts.Legs[leg], leg == 0 || leg == 3 ? swing : -swing);
        Parts.Bones.front()->SetLocalPosition(-Up * Parted(Parts.Legs[0]->LocalPosition().y, swing));

        // An aborted fuse runs down one and a half times as fast. The cap of 1.8 lies above the
        // 1.5 that counts as fully lit, so it stays fully lit for another 0.2 seconds.
        _fuse = State() == MobState::Fuse ? std::min(_fuse + Around.Dt, 1.8f) : std::max(_fuse - 1.5f * Around.Dt, 0.0f);
        // The square holds the swelling back: after 0.75 seconds lit is 0.5 but swollen only 0.25,
        // which makes it 7.5 percent larger.
        const float lit = Clamp01(_fuse / 1.5f), swollen = lit * lit;
        const float size = 1.0f + 0.3f * swollen + 0.035f * lit * Around.Wave(47.0f);
        Size(Parts.Body, Vec3(1.0f + 0.05f * swollen, 1.0f - 0.04f * swollen, 1.0f + 0.05f * swollen) * size);
        SetBody({0.012f * lit * Around.Wave(31.0f) + Shake(0.05f), 0.025f * pace * std::abs(std::sin(Gait)), 0});
        Turn(Parts.Head, 2.0f * Sway(0.9f) - 12.0f * swollen + 3.0f * lit * Around.Wave(37.0f), 5.0f * Sway(0.47f), 2.5f * lit * Around.Wave(23.0f));
        return Glow(lit);
    }

    float Glow(float lit)
    {
        // The throb speeds up from 3 to 14 beats a second. Its phase is summed up, since sin(rate
        // * time) would leap as the rate changes.
        _throb = Wrap(_throb + 2 * Pi * Around.Dt * (Around.Calm ? 1.5f : 3.0f + 11.0f * lit * lit), 2 * Pi);
        const float rest = 0.4f + 0.1f * Sway(1.7f), depth = Around.Calm ? 0.1f : 0.28f;
        // The resting light has given way to the throb once lit is 0.25, after 0.375 seconds of
        // fuse.
        return Lerp(rest, (0.55f + 0.45f * lit) * (1.0f - depth + depth * std::sin(_throb)), 4.0f * lit);
    }

    float _fuse = 0.0f;     ///< Seconds
    float _throb = 0.0f;    ///< Radians
};

}

std::unique_ptr<MobView> Kinds::Hisser(Surroundings& around, const MobNet& mob)
{
    return std::make_unique<HisserView>(around, mob);
}

}
