/*
 * Times two jobs on an instance from the test framework: a round trip of its stored state through
 * a memory stream, and the filling and reading of a parameter document. The instance is set up
 * once before each loop, so the loops time only the repeated work.
 */
#include "runtime/StreamWrapper.h"
#include "tests/framework/TestInstance.h"

#include <benchmark/benchmark.h>

namespace {

/// As much as two data sets of a positioner, in hexadecimal digits.
const std::u16string DeviceData(16384, u'7');

void Publish(TestInstance& instance)
{
    instance.Persistence().Publish(CPersistenceManager::Serialise::Always, CPersistenceManager::SaveRequest::None);
}

void StoreAndLoad(benchmark::State& state)
{
    TestInstance instance;
    instance.data.SetValue(DeviceData);
    instance.InitNew();
    for (auto _ : state) {
        Publish(instance);
        const auto stream = CreateMemoryStream();
        instance.Persistence().Save(*stream.Get(), true);
        // Saving leaves the position behind the data just written, so without this step the load
        // would begin at the end.
        stream->Seek(0, IStream::Origin::Start, nullptr);
        instance.Persistence().Load(*stream.Get());
    }
}
BENCHMARK(StoreAndLoad);

void WriteParameterDocument(benchmark::State& state)
{
    TestInstance instance;
    instance.InitNew();
    CDTMBaseImpl& parts = *instance;
    CDTMParameterDocument document;
    for (auto _ : state) {
        // The document is made once and filled again in each pass, so from the second pass on the
        // template meets one that is already filled.
        document.FillTemplate(
            {parts.GetStatus(), parts.GetPersistenceManager(), parts.GetDeviceType(), parts.GetChannels(), instance});
        benchmark::DoNotOptimize(document.GetXML());
    }
}
BENCHMARK(WriteParameterDocument);

} // namespace
