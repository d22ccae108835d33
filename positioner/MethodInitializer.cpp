#include "positioner/MethodInitializer.h"

#include "device_model/methods/HARTMethodEnvironment.h"
#include "device_model/methods/MethodFactory.h"
#include "device_model/methods/MethodStore.h"
#include "positioner/HARTParameterInitializer.h"
#include "positioner/methods/MethodTables.h"
#include "runtime/BaseException.h"

void CMethodInitializer::Initialize()
try {
    m_environment.createParameters = [](IVirtualMemory& memory) {
        CHARTParameterInitializer(memory, nullptr).Initialize();
    };
    for (const MethodTable* table : deviceMethods) {
        for (const MethodDefinition& definition : *table)
            m_environment.methods.AddMethod(CreateMethod(definition, m_environment));
    }
} catch (...) {
    LogCurrentException(u"");
}
