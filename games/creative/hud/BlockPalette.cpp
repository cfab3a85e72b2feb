#include "games/creative/hud/BlockPalette.h"

#include "engine/graphics/Camera.h"
#include "engine/graphics/Environment.h"
#include "engine/graphics/Light.h"
#include "engine/world/World.h"
#include "games/creative/logic/PlotRules.h"
#include "games/creative/world/BlockLook.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/ui/TouchControls.h"

namespace Zuvo::Games::Creative
{

using namespace Platform;
using namespace Logic;

namespace
{

constexpr Color Ground = Color::Hex(0x1D2750), Chosen{1.0f, 0.78f, 0.34f};
constexpr int PictureSide = 128;

/// Takes pictures of blocks by daylight, somewhere below the sea.
class BlockStudio
{
public:
    explicit BlockStudio(World& world) : _studio(world.Create("BlockStudio"))
    {
        _studio.SetLocalPosition({0, -300, 0});
        Object& eye = _studio.AddChild("Eye");
        const Vec3 from(1.5f, 1.45f, 2.2f);
        eye.SetLocalPose(from, LookRotation(-from));
        _camera = &eye.Add<Camera>();
        _camera->SetEnabled(false);
        _camera->FieldOfView = 29.0f;
        _camera->Background = Ground;
        Object& lamp = _studio.AddChild("Lamp");
        lamp.SetLocalPosition({0.9f, 2.6f, 2.4f});
        Light& light = lamp.Add<Light>();
        light.Range = 9.0f;
        light.Intensity = 0.9f;
    }
    ~BlockStudio() { _studio.DestroyNow(); }

    std::shared_ptr<Texture> Take(std::string_view kind)
    {
        Object& block = _studio.AddChild("Block");
        BlockLook::Dress(block, kind);
        const auto picture = MakeRenderTexture("Block", PictureSide, PictureSide);
        // The roof shows its slope
        block.SetLocalRotation(AngleAxis(kind == "roof" ? 180.0f : 0.0f, Up));
        _camera->Target = picture;
        const AmbientSettings ambient = std::exchange(Environment::Ambient, AmbientSettings(Color(0.62f, 0.62f, 0.66f)));
        const FogSettings fog = std::exchange(Environment::Fog, {});
        _camera->Render();
        Environment::Ambient = ambient;
        Environment::Fog = fog;
        block.DestroyNow();
        return picture;
    }

private:
    Object& _studio;
    Camera* _camera;
};

}

BlockPalette::BlockPalette(App& app, World& world, Element& hud, const TouchControls* touch, std::function<void(int slot)> choose)
    : _app(app), _box(hud.Add(Ui::Column())), _name(_box.Add(Ui::Label("", "badge")))
{
    _box.SetPickable(false);
    _box.Style().Position(Placement::Absolute).Bottom(12).Left(Percent(touch ? 23 : 18)).AlignItems(Align::Center);
    touch ? _box.Style().Right(TouchControls::Reach(3, touch->Scale())) : _box.Style().Right(Percent(18));
    Element& row = _box.Add(Ui::Panel("hud-panel"));
    row.Style().FlexDirection(FlexDirection::Row).Padding(4).Margin(0).JustifyContent(Justify::Center).FlexWrap(1);

    BlockStudio studio(world);
    const std::string digits = "1234567890";
    for (int kind = 0; kind < static_cast<int>(PlotRules::Kinds.size()); ++kind)
    {
        const std::string_view id = PlotRules::KindAt(kind);
        Element& slot = row.Add(Ui::Column("slot", touch ? "slot--small" : "", TouchControls::ControlClass));
        slot.Tooltip = app.Loc.T("creative.kind." + std::string(id));
        slot.SetImage(studio.Take(id));
        slot.On(UiEventKind::Click, [choose, kind](UiEvent&) { choose(kind); });
        if (!touch && kind < static_cast<int>(digits.size()))
            slot.Add(Ui::Label(digits.substr(static_cast<size_t>(kind), 1), "slot__count")).SetPickable(false);
        _slots.push_back(&slot);
    }
    Select(-1);
}

void BlockPalette::Select(int slot)
{
    if (std::exchange(_shown, slot) == slot)
        return;
    for (int i = 0; i < static_cast<int>(_slots.size()); ++i)
        _slots[static_cast<size_t>(i)]->Style().BorderColor(i == slot ? Chosen : Clear);
    const std::string_view kind = PlotRules::KindAt(slot);
    Ui::SetLine(_name, kind.empty() ? "" : _app.Loc.T("creative.kind." + std::string(kind)));
}

}
