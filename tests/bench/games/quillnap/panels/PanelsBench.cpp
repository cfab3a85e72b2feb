#include <benchmark/benchmark.h>

#include "games/quillnap/panels/Customer.h"
#include "games/quillnap/panels/Farms.h"

// What panels cost a phone whose player owns everything. An open one is refreshed four times a second.
using namespace Zuvo;
using namespace Zuvo::Games::Quillnap;
using namespace Zuvo::Games::Quillnap::Testing;

namespace
{

constexpr const char* Names[EggPanels::Count] = {"Pen", "Shop",           "Index",  "Altar",       "BossShop",
                                                 "Lab", "ExperimentShop", "Shrine", "TicketBooth", "GiantPumpkin"};

Customer& Guest()
{
    static Customer& guest = *new Customer(Phone, MakeRich);    // ends with the program
    return guest;
}

EggPanelKind Kind(benchmark::State& state)
{
    const auto kind = static_cast<EggPanelKind>(state.range(0));
    state.SetLabel(Names[state.range(0)]);
    return kind;
}

/// Which only the benchmark refreshes.
EggPanels& Open(EggPanelKind kind)
{
    static EggPanels& panels = *new EggPanels(Guest().L(), *Guest().Hud, true);
    panels.Open(kind);
    return panels;
}

/// Nothing has changed.
void Refresh(benchmark::State& state)
{
    EggPanels& panels = Open(Kind(state));
    for (auto _ : state)
        panels.Refresh();
}

/// A second has passed: countdowns go on. Together with the layout that follows.
void RefreshNextSecond(benchmark::State& state)
{
    EggPanels& panels = Open(Kind(state));
    for (auto _ : state)
    {
        state.PauseTiming();
        Guest().Pass(1.0);
        state.ResumeTiming();
        panels.Refresh();
        Guest().Ui->Document().Panel.Update(0);
    }
}

/// Built, filled and laid out for the first time.
void FirstOpening(benchmark::State& state)
{
    Customer& guest = Guest();
    const EggPanelKind kind = Kind(state);
    for (auto _ : state)
    {
        EggPanels panels(guest.L(), *guest.Hud, true);
        panels.Open(kind);
        guest.Ui->Document().Panel.Update(0);
    }
}

}

BENCHMARK(Refresh)->DenseRange(0, EggPanels::Count - 1);
BENCHMARK(RefreshNextSecond)->DenseRange(0, EggPanels::Count - 1)->Iterations(20)->Unit(benchmark::kMicrosecond);
BENCHMARK(FirstOpening)->DenseRange(0, EggPanels::Count - 1)->Unit(benchmark::kMicrosecond);
