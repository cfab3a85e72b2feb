#pragma once

#include "engine/graphics/Camera.h"
#include "engine/graphics/Light.h"
#include "games/scp/hud/ScpMoment.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Scp
{

/// Takes a picture of the stalker where it stands in the site: one camera with a flash, and a figure that nobody else sees.
class ScpPhotos final : public Component
{
public:
    static constexpr int Width = 384, Height = 216;

    /// Always into the same texture.
    const std::shared_ptr<RenderTexture>& Take(const Vec3& figure, const Vec3& eye, const Vec3& look);

    void Created() override;

private:
    Ref<Camera> _camera;
    Ref<Light> _flash;
    Ref<Object> _figure;
};

/// The photos that the stalker sends to the player's phone.
class PhonePhotos
{
public:
    static constexpr double LiveSeconds = 7, Seconds = 5.5;

    /// Where a camera stands, and what it looks at.
    struct View
    {
        Vec3 Eye, Look;
    };
    /// Over the player's shoulder, towards the figure.
    static View Live(const ScpMoment& m, const Vec3& figure);
    /// A view of the figure, wherever there is room around it.
    static View Elsewhere(const ScpMoment& m, const Vec3& figure);

    PhonePhotos(const Platform::App& app, const ScpWords& say) : _app(app), _say(say) {}
    ~PhonePhotos();

    /// Only for games with a phone. Without a place, photos are heard but not seen.
    void BuildInto(Element& corner);
    void Show(const Vec3& figure, int kind, const ScpMoment& m);
    /// It goes by itself, and with the phone.
    void Update(double now, bool isPhoneOff);
    void Hide();

private:
    const Platform::App& _app;
    const ScpWords& _say;
    Ref<Element> _panel, _picture;
    Ref<Label> _caption;
    Ref<ScpPhotos> _studio;
    double _until = 0;
};

}
