/*
 * Times how long the view builder takes to answer a request for many controls with choices. It
 * fills an online and an offline data set, builds the request as XML text once, and then repeats
 * the same query on the online set. The three sizes show whether the time for one control stays
 * level as the page grows.
 */
#include "device_model/CommonServices.h"
#include "device_model/Parameters.h"
#include "device_model/VirtualMemory.h"
#include "device_model/methods/MethodStore.h"
#include "device_model/methods/Operations.h"
#include "device_model/ui/ParameterDescriptionBuilder.h"
#include "device_model/ui/ViewBuilder.h"
#include "platform/text/Format.h"
#include "positioner/HARTParameterInitializer.h"
#include "positioner/ParameterIds.h"

#include <benchmark/benchmark.h>
#include <stdexcept>

/// The values of the largest page: the choices of the status map, six for each condition. The cost of a control must
/// not grow with their number.
static void AnswerStatusMap(benchmark::State& state)
{
    CCommonServices services;
    CParameters parameters;
    CVirtualMemory online(services, u"OnlineParameters", DataSetKind::Online);
    CVirtualMemory offline(services, u"OfflineParameters", DataSetKind::Offline);
    parameters.AddVirtualMemory(online, DataSetId::Online);
    parameters.AddVirtualMemory(offline, DataSetId::Offline);
    CHARTParameterInitializer(online, &services).Initialize();
    const CMethodStore methods(services);
    const COperations operations(services, methods);
    const CParameterDescriptionBuilder descriptions;
    const CViewBuilder views(parameters, operations, descriptions);

    std::u16string controls = u"<ListOfControls>";
    // The tags repeat after 55, so the control at index 55 asks for the same parameter as the
    // first. With 5500 controls each of the 55 parameters is asked for a hundred times.
    for (int i = 0; i < state.range(0); ++i)
        controls += Format(u"<Control tag='%d'/>", ParameterIds::statusmap_variable_000 + i % 55);
    controls += u"</ListOfControls>";
    // Checked once before the timing: an answer without choices would leave out the very work to
    // be measured, and the result would look too good.
    if (views.GetViewData(online, controls).find(u"<Choice ") == std::u16string::npos)
        throw std::logic_error("The controls have no choices");

    for (auto _ : state)
        benchmark::DoNotOptimize(views.GetViewData(online, controls));
    // The flags turn the count into seconds per control: the count is multiplied by the passes,
    // divided by the time, and inverted. With 55 controls, a pass of 110 µs gives 2 µs.
    state.counters["per control"] =
        benchmark::Counter(static_cast<double>(state.range(0)),
                           benchmark::Counter::kIsIterationInvariantRate | benchmark::Counter::kInvert);
}
BENCHMARK(AnswerStatusMap)->ArgName("controls")->Arg(55)->Arg(550)->Arg(5500)->Unit(benchmark::kMicrosecond);
