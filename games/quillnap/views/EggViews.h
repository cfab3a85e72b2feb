#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/graphics/Camera.h"
#include "games/quillnap/views/EggView.h"

namespace Zuvo::Games::Quillnap
{

/// Everything that is seen of a living room. It sits on the runner's object wherever somebody looks, builds the valley
/// once the room has arrived, and each frame lets every view draw and every event reach them.
class EggViews final : public Component
{
public:
    using Maker = std::function<std::unique_ptr<EggView>(ViewStage&)>;
    /// `const bool Joined = EggViews::Join<KoiView>();` in the view's own file.
    template <typename View>
    static bool Join()
    {
        Makers().push_back([](ViewStage& stage) { return std::make_unique<View>(stage); });
        return true;
    }

    /// Builds the valley. Clients do so by themselves once the room has arrived.
    void Begin(EggRunner& room);

    /// After figures are posed and before the valley shows what it was told.
    void LateUpdate() override;
    void Destroyed() override;

private:
    static std::vector<Maker>& Makers();

    void TakeCamera();
    void GiveBackCamera();
    void ReadMoment();
    void LightValley();
    void Look();
    void OnEvent(const EggEvent& e);

    EggRunner* _room = nullptr;
    EggValleyArt* _art = nullptr;
    std::unique_ptr<ViewStage> _stage;
    std::vector<std::unique_ptr<EggView>> _views;
    Subscription _events, _shots;

    Moment _now;
    double _startedAt = 0.0;    ///< A phone left on for days has no small steps left in a float.
    float _bloom = 0.0f;

    Ref<Camera> _camera;
    float _cameraFar = 0.0f;      // as they were
    Color _cameraBackground;
};

}
