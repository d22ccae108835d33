#include "device_model/CommonServices.h"
#include "device_model/VirtualMemory.h"
#include "positioner/HARTParameterInitializer.h"

#include <benchmark/benchmark.h>

static void FillBothDataSets(benchmark::State& state)
{
    for (auto _ : state) {
        CCommonServices services;
        CVirtualMemory online(services, u"OnlineParameters", DataSetKind::Online);
        CVirtualMemory offline(services, u"OfflineParameters", DataSetKind::Offline);
        CHARTParameterInitializer(online, &services).Initialize();
        CHARTParameterInitializer(offline, nullptr).Initialize();
    }
}
BENCHMARK(FillBothDataSets)->Unit(benchmark::kMicrosecond);

/// As for a method that works on a copy: it must not cost more than half of what both data sets do.
static void FillOneMoreDataSet(benchmark::State& state)
{
    CCommonServices services;
    for (auto _ : state) {
        CVirtualMemory copy(services, u"WorkingVM", DataSetKind::Online);
        CHARTParameterInitializer(copy, nullptr).Initialize();
    }
}
BENCHMARK(FillOneMoreDataSet)->Unit(benchmark::kMicrosecond);
