#include "device_model/methods/MethodFactory.h"

#include "device_model/DataMethods.h"
#include "device_model/methods/HARTMethod.h"
#include "device_model/methods/MethodDefinition.h"
#include "device_model/methods/MethodExceptions.h"
#include "device_model/methods/MethodMode.h"
#include "runtime/BaseException.h"

namespace {

/// Whoever requests data doesn't know the exceptions of methods, so they become a `CBaseException`.
template <typename Work>
void PassFailuresOn(Work work, const SourceLocation& location = SourceLocation())
try {
    work();
} catch (const CBuiltInAbortException& error) {
    throw CBaseException(location, error.GetText(), Text());
}

class CGraphTest final : public CHARTMethod, public IGraphTest
{
public:
    using CHARTMethod::CHARTMethod;

    void RunTest(ITestResposneCallback& callback, IVirtualMemory& dataSet) override
    {
        const CMethodMode methodMode(GetEnvironment().communication);
        PassFailuresOn([&] { GetAttributes().test(BeginDataRun(dataSet), callback); });
    }
};

class CHistogramReader final : public CHARTMethod, public IHistogramReader
{
public:
    using CHARTMethod::CHARTMethod;

    void ReadHistogram(IHistogramDataCallback& callback, IVirtualMemory& dataSet) override
    {
        const CMethodMode methodMode(GetEnvironment().communication);
        PassFailuresOn([&] { GetAttributes().readHistogram(BeginDataRun(dataSet), callback); });
    }
};

class CGridDataReader final : public CHARTMethod, public IGridDataReader
{
public:
    using CHARTMethod::CHARTMethod;

    void ReadGridData(IControlNotifier& controls, IVirtualMemory& dataSet) override
    {
        const CMethodMode methodMode(GetEnvironment().communication);
        PassFailuresOn([&] { GetAttributes().readGridData(BeginDataRun(dataSet), controls); });
    }
};

} // namespace

std::unique_ptr<IMethod> CreateMethod(const MethodDefinition& definition, CHARTMethodEnvironment& environment)
{
    if (definition.attributes.test)
        return std::make_unique<CGraphTest>(definition, environment);
    if (definition.attributes.readHistogram)
        return std::make_unique<CHistogramReader>(definition, environment);
    if (definition.attributes.readGridData)
        return std::make_unique<CGridDataReader>(definition, environment);
    return std::make_unique<CHARTMethod>(definition, environment);
}
