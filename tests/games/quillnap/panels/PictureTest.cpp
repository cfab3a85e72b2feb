#include <cstdlib>
#include <filesystem>

#include <fmt/format.h>
#include <gtest/gtest.h>

#include "engine/graphics/Camera.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/Files.h"
#include "games/quillnap/panels/Customer.h"
#include "games/quillnap/panels/Farms.h"
#include "games/quillnap/valley/EggValleyArt.h"

// Every panel over the valley. ZUVO_PICTURES names the folder the pictures go to.
using namespace Zuvo;
using namespace Zuvo::Games::Quillnap;
using namespace Zuvo::Games::Quillnap::Testing;

namespace
{

constexpr std::string_view Names[EggPanels::Count] = {"pen", "shop",  "index",  "altar", "bossshop",
                                                      "lab", "xshop", "shrine", "booth", "pumpkin"};

/// Words have room, and buttons are large enough for a thumb.
void ExpectEasyToUse(Element& panel, const std::string& name)
{
    std::vector<TextElement*> texts;
    panel.FindAll(texts);
    for (TextElement* text : texts)
    {
        if (!text->IsShown() || text->Text().empty())
            continue;
        const Vec2 room = text->ContentRect().Size(), needs = text->MeasureContent(room.x);
        EXPECT_LE(needs.x, room.x + 1) << name << ": " << text->Text();
        EXPECT_LE(needs.y, room.y + 1) << name << ": " << text->Text();
        const bool pressed = text->Kind() == ElementKind::Button;
        EXPECT_TRUE(!pressed || std::min(text->Layout().Width, text->Layout().Height) >= 44) << name << ": " << text->Text();
    }
}

/// Walks from stall to stall and looks at their panels.
class Visit
{
public:
    explicit Visit(const Handset& handset) : Guest(handset, [](SimPlayer&) {}), _handset(handset), _drawing(Guest.Here())
    {
        _eye.IsMainCamera = true;
        Guest.Here().ForEach<Camera>([](Camera& camera) { camera.SetEnabled(false); });    // drawing the valley takes long here
    }

    void LookAtAll(const char* language, const char* farm)
    {
        Guest.Speak(language);
        for (int i = 0; i < EggPanels::Count; ++i)
        {
            const auto kind = static_cast<EggPanelKind>(i);
            Guest.GoTo(Guest.PlaceOf(kind));
            Guest.Panels->Open(kind);
            Guest.Pass(0.3);
            if (Guest.Find("quillnap.altar.auto"))
                Guest.Press("quillnap.altar.auto");
            const std::string name = fmt::format("panel-{}-{}-{}-{}", Names[i], _handset.Device, language, farm);
            ExpectEasyToUse(Guest.Panel(), name);
            if (std::getenv("ZUVO_PICTURES"))
                Photograph(name);
            EXPECT_TRUE(Guest.Press("quillnap.panel.close")) << name;
            EXPECT_FALSE(Guest.Panels->Shown()) << name;
        }
    }

    Customer Guest;

private:
    /// Page by page.
    void Photograph(const std::string& name)
    {
        const Vec3 feet = Guest.Body().Feet(), from = feet + Vec3(0, 3, -8);
        _eye.SetPose(from, LookRotation(feet + Up * 1.5f - from));
        _art.SetView(_eye.Rotation(), _camera.FieldOfView, _camera.CurrentAspect());
        _art.UpdateCamera(from);
        _camera.Background = _art.FogColor();
        _camera.Far = _art.FarClipNow();
        _camera.SetEnabled(true);
        const std::filesystem::path folder = std::getenv("ZUVO_PICTURES");
        ScrollView& body = *Guest.Panel().Find<ScrollView>("");
        for (int page = 0; page < 12; ++page)
        {
            Guest.Frame();
            WriteFile(folder / fmt::format("{}-{}.png", name, page), EncodePng(GraphicsDevice::ReadScreen()));
            if (body.Offset().y >= body.Range().y - 1)
                break;
            body.SetOffset({0, body.Offset().y + body.Layout().Height - 30});
            Guest.Frame();
        }
        _camera.SetEnabled(false);
    }

    const Handset _handset;
    GraphicsDevice _drawing;
    EggValleyArt& _art = EggValleyArt::Build(Guest.Here().Create("Valley"));
    Object& _eye = Guest.Here().Create("Eye");
    Camera& _camera = _eye.Add<Camera>();
};

}

class PanelPictures : public testing::TestWithParam<Handset>
{
};

TEST_P(PanelPictures, AreReadable)
{
    Visit visit(GetParam());
    visit.LookAtAll("fa", "new");
    visit.LookAtAll("en", "new");
    SimPlayer& farmer = visit.Guest.Farmer();
    MakeRich(farmer);
    constexpr EggKind Kinds[] = {EggKind::Nest, EggKind::Monster, EggKind::Rift, EggKind::Nest, EggKind::Lab, EggKind::Pumpkin};
    for (int slot = 0; slot < 6; ++slot)
    {
        const double ready = visit.Guest.Room.Sim().UtcNow + slot * 400 - 10;
        AddEgg(farmer.Farm, slot, SpeciesCatalog::Slot(slot + 2, slot + 1), ready, Kinds[slot], slot == 3);
    }
    visit.LookAtAll("en", "rich");
    visit.LookAtAll("fa", "rich");
}

INSTANTIATE_TEST_SUITE_P(On, PanelPictures, testing::Values(Phone, Desktop),
                         [](const auto& info) { return std::string(info.param.Device); });
