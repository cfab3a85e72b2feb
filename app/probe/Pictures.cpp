#include "app/probe/Pictures.h"

#include <utility>

#include "base/LogOutput.h"
#include "engine/graphics/Camera.h"
#include "engine/world/Files.h"

namespace Zuvo::Shell
{

Pictures::OfPanel::OfPanel(Panel& panel) : Target(MakeRenderTexture("Picture", Width, Height)), _panel(panel), _before(panel.Settings)
{
    panel.Settings.Target = Target;
    panel.Settings.ClearTarget = false;
}

Pictures::OfPanel::OfPanel(Panel& panel, const Color& background) : OfPanel(panel)
{
    panel.Settings.ClearTarget = true;
    panel.Settings.ClearColor = background;
}

Pictures::OfPanel::~OfPanel()
{
    _panel.Settings = _before;
}

void Pictures::Render(Camera& camera, const std::shared_ptr<RenderTexture>& into)
{
    const auto before = std::exchange(camera.Target, into);
    camera.Render();
    camera.Target = before;
}

Picture Pictures::Of(Camera& camera)
{
    const auto target = MakeRenderTexture("Picture", Width, Height);
    Render(camera, target);
    return target->Read();
}

void Pictures::Save(const Picture& picture, const std::filesystem::path& folder, const std::string& name)
{
    WriteFile(folder / (name + ".png"), EncodePng(picture));
    LogLine(LogLevel::Info, "[zuvo] screenshot " + name + ".png");
}

}
