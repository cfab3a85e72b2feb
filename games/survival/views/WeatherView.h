#pragma once

#include <array>
#include <vector>

#include "base/Event.h"
#include "engine/graphics/Renderer.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

/// Rain and snow around whoever looks, and lightning: its warning on the ground, the bolt, and thunder that takes as long as sound does.
class WeatherView final : public ForestView
{
public:
    WeatherView(SurvivalRunner& runner, Object& root);

    /// How bright a strike still makes everything, 1 to 0.
    float Flash() const { return _flash; }

    void Show(const Moment& now) override;

private:
    /// How it falls. Metres a second, and metres.
    struct Fall
    {
        int Count;
        Vec3 Speed;
        Vec3 Size;
        float Sway;
        Color Tint;
    };
    static std::optional<Fall> FallOf(const Moment& now);

    void OnLightning(const Vec3& at, bool strikes);
    void ShowLightning(const Moment& now);
    void Move(const Fall& fall, const Moment& now);

    static constexpr size_t Drops = 640;

    Subscription _lightning;
    Object& _root;
    Ref<Object> _ring;      ///< Around a warning.
    Ref<Object> _bolt;
    double _ringUntil = -1, _boltUntil = -1, _nextCrackle = 0;    // on the world's clock
    float _flash = 0;
    std::vector<double> _thunder;    ///< When it arrives.

    std::shared_ptr<Material> _wet, _cold;
    std::array<Vec3, Drops> _drops;
    std::vector<Mat4> _places;
};

}
